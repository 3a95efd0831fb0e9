#pragma once

#include "editor/core/project/scenario.h"
#include "editor/core/run/action_events.h"
#include "editor/core/values/secret_store.h"

#include <QDialog>

#include <memory>
#include <optional>
#include <string>

namespace tarvik {
class CloudClient;
}

namespace tarvik::editor {

class ScreenshotModel;
class TarvikService;
class VariableDict;

// The block that is created or edited, and what its fields need to know. All but the block may be missing.
struct ActionEditData
{
    BlockPtr action_model;
    std::optional<CreateEventData> create_event = {}; // nothing for a block that the scenario has already
    std::shared_ptr<TarvikService> tarvik_service = {};
    std::shared_ptr<CloudClient> cloud_client = {};
    std::shared_ptr<const SecretStore> secrets = {};
    ScreenshotModel* sc_model = nullptr;
    VariableDict* variables = nullptr;
    std::string locale_name = {};
    LocaleFormat locale_formats = {};
    bool additional_options_visible = false; // as the settings have it
};

// The parameters of one block. The block stays as it is until the user saves; then the dialog is accepted.
class ActionEditWizard : public QDialog
{
    Q_OBJECT

public:
    explicit ActionEditWizard(ActionEditData data, QWidget* parent = nullptr);
    ~ActionEditWizard() override;

    bool run_after_save() const; // the user asked for it
    bool may_leave();            // asks where something was changed

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    void fill_context();
    QLayout* create_status_row();
    QWidget* create_form();
    QWidget* create_buttons();
    void find_picked_element();
    std::optional<ParameterValues> values() const;
    bool refuses() const;
    void save(bool run_afterwards);

    struct Parts;
    const std::unique_ptr<Parts> parts_;
};

}
