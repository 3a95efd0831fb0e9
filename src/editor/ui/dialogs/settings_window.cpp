/*
 * Shows the editor's configuration in a dialog and writes it back on OK or Apply. The constructor
 * fills the combo boxes, then registers a pair of functions for each general setting: one puts the
 * value into its widget, the other reads it back. It then runs the show half of the pairs, and
 * apply() later runs the read half on a copy of the configuration. That copy is stored from the
 * callback given to the credentials check. Choices keep a language-independent value as item data,
 * so their visible texts can be translated again at any time.
 */
#include "editor/ui/dialogs/settings_window.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/questions.h"

#include <QEvent>

namespace tarvik::editor {

namespace {

// Qt::UserRole itself is taken: addItem() stores the choice's value there, and findData() and
// currentData() look there by default.
constexpr int SOURCE_TEXT = Qt::UserRole + 1; // of a choice, from which its translation is made

// The item shows its source text until retranslate() has run.
void add_choice(QComboBox* choices, const char* text, const std::string& value)
{
    choices->addItem(text, QString::fromStdString(value));
    choices->setItemData(choices->count() - 1, text, SOURCE_TEXT);
}

void choose(QComboBox* choices, const std::string& value)
{
    // A value that no item has gives index -1, which leaves the box without a selection; chosen()
    // then returns an empty string.
    choices->setCurrentIndex(choices->findData(QString::fromStdString(value)));
}

std::string chosen(const QComboBox* choices)
{
    return choices->currentData().toString().toStdString();
}

}

SettingsWindow::SettingsWindow(AppConfig& config, LanguageManager& languages, QWidget* parent)
    : QDialog(parent), config_(config), languages_(languages)
{
    setupUi(this);
    // Built here and not in the initializer list, so that the window it is given already has its
    // widgets.
    runtime_.emplace(this);
    add_categories();
    add_choices();
    add_config_options();
    retranslate();
    // The choices must be in their boxes by now, because choose() selects by searching the items.
    for (const ConfigWidgetItem& option : config_data_)
        option.show(config.data().general);
    runtime_->show(config.data().tarvik);

    // OK does not close the window by itself. apply() does that after the update, so unfinished
    // input keeps the window open.
    on(buttonBox->button(QDialogButtonBox::Ok), &QAbstractButton::clicked, this, [this] { apply(true); });
    on(buttonBox->button(QDialogButtonBox::Apply), &QAbstractButton::clicked, this, [this] { apply(false); });
    on(buttonBox, &QDialogButtonBox::rejected, this, &QDialog::reject);
}

// Category n belongs to page n; both the selection handler and retranslate() rely on this. The
// items get their texts in retranslate().
void SettingsWindow::add_categories()
{
    for (int page = 0; page < content_widget->count(); ++page)
        category_widget->addTopLevelItem(new QTreeWidgetItem);
    // Connected before the first category is selected, so that this selection already brings up
    // its page.
    on(category_widget, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem* category) {
        content_widget->setCurrentIndex(category_widget->indexOfTopLevelItem(category));
    });
    category_widget->setCurrentItem(category_widget->topLevelItem(0));
}

void SettingsWindow::add_choices()
{
    add_choice(theme_combo_box, "System", enum_text(StyleTheme::SYSTEM));
    add_choice(theme_combo_box, "Light", enum_text(StyleTheme::LIGHT));
    add_choice(theme_combo_box, "Dark", enum_text(StyleTheme::DARK));
    using Style = ToolbarIconTextVisibility;
    add_choice(button_text_visibility_combo, "Text only", enum_text(Style::TEXT_ONLY));
    add_choice(button_text_visibility_combo, "Icon only", enum_text(Style::ICON_ONLY));
    add_choice(button_text_visibility_combo, "Icon and text", enum_text(Style::ICON_WITH_TEXT));
    for (const LangItem& language : languages_.translations())
        language_combo_box->addItem(language.locale_name(), language.code);
    // Languages are stored by code and shown under their own locale name, which is why
    // retranslate() leaves this box out.
    language_combo_box->setCurrentIndex(language_combo_box->findData(languages_.current_language()));

    // A new locale is passed on to the three format widgets at once, before anything is stored.
    on(default_scenario_locale_combo, &LocaleComboBox::locale_changed, this, [this](const QString& name) {
        for (FormatWidget* format :
             std::initializer_list<FormatWidget*>{default_date_and_time_format_widget,
                                                  default_date_format_widget, default_decimal_format_widget})
            format->set_locale_name(name);
    });
}

template <class Field, class Show, class Read>
void SettingsWindow::add_config_option(Field General::*field, Show show, Read read)
{
    // Both lambdas copy the member pointer and the callables, because they stay in config_data_
    // and run after this call has returned.
    config_data_.push_back({[=](const General& config) { show(config.*field); },
                            [=](General& config) { config.*field = read(); }});
}

void SettingsWindow::add_config_options()
{
    const auto seconds = [this](int General::*field, WaitTimeCombo* combo) {
        add_config_option(
            field, [=](int seconds) { combo->set_value(seconds); }, [=] { return *combo->get_value(); });
    };
    // Works for an enum whose choices carry enum_text() as their value. StyleTheme::DARK selects
    // the item that add_choices() stored under enum_text(DARK), and enum_from() turns that same
    // text back into DARK.
    const auto choice = [this]<class E>(E General::*field, QComboBox* choices) {
        add_config_option(
            field, [=](E value) { choose(choices, enum_text(value)); },
            [=] { return tarvik::enum_from<E>(Value(chosen(choices))); });
    };
    seconds(&General::find_timeout, defaultFindTimeoutComboBox);
    seconds(&General::animation_timeout, defaultAnimationTimeoutComboBox);
    choice(&General::style_theme, theme_combo_box);
    choice(&General::toolbar_icon_visibility, button_text_visibility_combo);

    add_config_option(
        &General::default_projects_location,
        [this](const std::string& folder) {
            default_folder_widget->set_text(QString::fromStdString(folder));
        },
        [this] { return default_folder_widget->get_text().toStdString(); });
    add_config_option(
        &General::wait_after_timeout,
        [this](double seconds) { default_wait_after_combo_box->set_value(seconds); },
        [this] { return default_wait_after_combo_box->get_value(); });
    // Here the index is the enum's number, so the order of the items in the form must match the
    // order of the enumerators.
    add_config_option(
        &General::auto_load_cycle_iterable,
        [this](AutoLoadVariableOptions option) {
            cmb_auto_load_cycle_iterable->setCurrentIndex(static_cast<int>(option));
        },
        [this] {
            return static_cast<AutoLoadVariableOptions>(cmb_auto_load_cycle_iterable->currentIndex());
        });
    add_config_option(
        &General::always_show_additional_options,
        [this](bool shows) { alwaysShowAdditionalOptionsCheckBox->setChecked(shows); },
        [this] { return alwaysShowAdditionalOptionsCheckBox->isChecked(); });
    // Settings are shown in the order of registration. The locale comes before the formats, so if
    // showing it emits locale_changed, the stored formats are still set afterwards.
    add_config_option(
        &General::default_scenario_locale,
        [this](const std::string& name) {
            default_scenario_locale_combo->set_locale_name(QString::fromStdString(name));
        },
        [this] { return default_scenario_locale_combo->get_locale_name().toStdString(); });
    add_config_option(
        &General::default_scenario_formats,
        [this](const LocaleFormat& formats) {
            default_date_and_time_format_widget->set_format(formats.datetime.format);
            default_date_format_widget->set_format(formats.date.format);
            default_decimal_format_widget->set_format(formats.decimal);
        },
        [this] {
            return LocaleFormat{{default_date_and_time_format_widget->get_format()},
                                {default_date_format_widget->get_format()},
                                default_decimal_format_widget->get_format()};
        });
}

void SettingsWindow::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        // Goes first, because retranslate() copies the "category" property of the pages, which the
        // form may just have renewed.
        retranslateUi(this);
        retranslate();
    }
    QDialog::changeEvent(event);
}

void SettingsWindow::retranslate()
{
    for (int page = 0; page < content_widget->count(); ++page)
        category_widget->topLevelItem(page)->setText(
            0, content_widget->widget(page)->property("category").toString());
    // Translates from the stored source text, not from what is shown. After a switch from German
    // to French the lookup still starts from "Dark", not from the German word.
    for (QComboBox* choices : {theme_combo_box, button_text_visibility_combo})
        for (int index = 0; index < choices->count(); ++index)
            choices->setItemText(
                index, T("SettingsWindow", choices->itemData(index, SOURCE_TEXT).toString().toUtf8()));
}

void SettingsWindow::apply(bool closes)
{
    // Work on a copy: if a reader throws halfway, the settings already read are dropped with it
    // and the configuration stays as it was.
    ConfigModel tested = config_.data();
    try {
        for (const ConfigWidgetItem& option : config_data_)
            option.read(tested.general);
    } catch (const ValueError& error) {
        tell(this, windowTitle(), error.what(), QMessageBox::Warning);
        return;
    }
    tested.tarvik = runtime_->read(tested.tarvik);
    // The callback may run after apply() has returned, so it holds its own copy of the settings
    // and the language chosen at the time of the click.
    runtime_->check_auth_credentials_validity(
        [=, this, language = language_combo_box->currentData().toString()] {
            // Flags add up over several uses of Apply: if one update reports bit 1 and a later one
            // bit 4, status() gives 5.
            status_ |= config_.update(tested);
            if (closes)
                accept();
            if (language != languages_.current_language())
                languages_.set_language(language);
        });
}

}

#include "moc_settings_window.cpp"
