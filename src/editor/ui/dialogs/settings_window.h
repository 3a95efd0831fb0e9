#pragma once

#include "ui_settings.h"

#include "editor/core/settings/app_config.h"
#include "editor/core/texts/language_manager.h"
#include "editor/ui/dialogs/runtime_settings.h"

#include <QDialog>

namespace tarvik::editor {

// The editor's settings. They are stored when the credentials among them work.
class SettingsWindow : public QDialog, public Ui_SettingsDialog
{
    Q_OBJECT

public:
    SettingsWindow(AppConfig& config, LanguageManager& languages, QWidget* parent = nullptr);

    int status() const { return status_; } // what was changed, as ConfigChangeType

protected:
    void changeEvent(QEvent* event) override;

private:
    using General = GeneralConfig;
    struct ConfigWidgetItem // one setting and the widget that shows it
    {
        std::function<void(const General&)> show;
        std::function<void(General&)> read; // throws ValueError for what is unfinished
    };

    template <class Field, class Show, class Read>
    void add_config_option(Field General::*field, Show show, Read read);
    void add_config_options();
    void add_categories();
    void add_choices();
    void retranslate();
    void apply(bool closes);

    AppConfig& config_;
    LanguageManager& languages_;
    std::vector<ConfigWidgetItem> config_data_;
    std::optional<RuntimeSettings> runtime_;
    int status_ = changes::NONE;
};

}
