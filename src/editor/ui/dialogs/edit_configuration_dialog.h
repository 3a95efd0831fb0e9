#pragma once

#include "ui_configuration_editor.h"

#include "editor/core/settings/app_config.h"
#include "editor/ui/dialogs/runtime_settings.h"

#include <QDialog>

namespace tarvik::editor {

// Asks for the credentials of the cloud service before the editor first opens. It is accepted when they work
// and are stored.
class EditConfigurationDialog : public QDialog, public Ui_configuration_editor_dialog
{
    Q_OBJECT

public:
    explicit EditConfigurationDialog(std::filesystem::path folder = storage().editor);

protected:
    void changeEvent(QEvent* event) override;

private:
    void retranslate();
    void handle_accept();
    void handle_reject();

    AppConfig config_;
    std::optional<RuntimeSettings> fields_;
};

}
