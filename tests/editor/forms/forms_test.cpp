/*
 * Opens the forms of the editor one after the other and checks, in English, German and Czech, that
 * their texts are seen, that labels stand on the lines of their fields and that the tab key
 * follows the reading order. A table pairs a name with a function that builds the window, and one
 * parameterized test runs for each entry. The test sets language and scheme first, builds the
 * window afterwards and then turns its pages until there are no more.
 */
#include "ui_action_search_widget.h"
#include "ui_carousel.h"
#include "ui_commands_widget.h"
#include "ui_create_robot_with_profiles.h"
#include "ui_date_format_widget.h"
#include "ui_decimal_format_widget.h"
#include "ui_diagram_view.h"
#include "ui_exception_dialog.h"
#include "ui_execution_status_widget.h"
#include "ui_history_selector.h"
#include "ui_llm_widget.h"
#include "ui_log_detail_view.h"
#include "ui_main_window.h"
#include "ui_notification_list_widget.h"
#include "ui_project_view.h"
#include "ui_prompt_editor.h"
#include "ui_prompt_widget.h"
#include "ui_recent_runs_widget.h"
#include "ui_result_preview.h"
#include "ui_run_data_detail.h"
#include "ui_scenario_prompt_widget.h"
#include "ui_scenario_settings_dialog.h"
#include "ui_schedule_daily_widget.h"
#include "ui_schedule_hourly_widget.h"
#include "ui_schedule_manual_widget.h"
#include "ui_schedule_minutely_widget.h"
#include "ui_schedule_monthly_widget.h"
#include "ui_schedule_weekly_widget.h"
#include "ui_scheduled_scenarios_widget.h"
#include "ui_screen_frame.h"
#include "ui_settings.h"
#include "ui_variables_widget.h"
#include "ui_vault_dialog.h"

#include "editor/core/texts/language_manager.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/about_dialog.h"
#include "editor/ui/dialogs/edit_configuration_dialog.h"
#include "editor/ui/dialogs/input_form_dialog.h"
#include "editor/ui/dialogs/manual_dialog.h"
#include "editor/ui/look/theme.h"
#include "support/temporary_folder.h"
#include "support/window_checks.h"

#include <gmock/gmock.h>

#include <functional>

using namespace tarvik::editor;

namespace {

// Set TARVIK_PICTURES to a folder, and each form is painted there in all languages, light and dark.
const QString PICTURES = qEnvironmentVariable("TARVIK_PICTURES");

struct Form
{
    // Serves as the suffix of the test's name and as the start of the picture's file name, so it
    // has to be unique and may hold only letters, digits and underscores.
    const char* name;
    // Builds a new window at each call, so that it starts out in the language and scheme set just
    // before.
    std::function<std::unique_ptr<QWidget>()> open;
};

// For a bare form: a plain host widget is filled by the generated Ui class. That class only holds
// pointers, so it may go out of scope here; the widgets belong to the host.
template <class Host, class Ui>
Form form(const char* name)
{
    return {name, [] {
                auto host = std::make_unique<Host>();
                Ui ui;
                ui.setupUi(host.get());
                return host;
            }};
}

// For a form with a class of its own, which must have a constructor without arguments. A call with
// one template argument ends up here, because Ui cannot be deduced in the other overload.
template <class View>
Form form(const char* name)
{
    return {name, [] { return std::make_unique<View>(); }};
}

// Filled during static initialization, before main() runs. That works because an entry holds only
// a name and a function; a widget is built when the test calls open().
const std::vector<Form> FORMS{
    form<AboutDialog>("about_window"),
    form<QWidget, Ui_ActionSearchWidget>("action_search_widget"),
    form<QWidget, Ui_CarouselWidget>("carousel"),
    form<QWidget, Ui_CommandsWidget>("commands_widget"),
    form<EditConfigurationDialog>("configuration_editor"),
    form<QDialog, Ui_CreateRobotDialogWProfiles>("create_robot_with_profiles"),
    form<QWidget, Ui_DateFormatWidget>("date_format_widget"),
    form<QWidget, Ui_DecimalFormatWidget>("decimal_format_widget"),
    form<QWidget, Ui_DiagramViewWidget>("diagram_view"),
    form<QDialog, Ui_ExceptionDialog>("exception_dialog"),
    form<QWidget, Ui_ExecutionStatusWidget>("execution_status_widget"),
    form<ManualDialog>("help_manual"),
    form<QWidget, Ui_AIHistorySelector>("history_selector"),
    form<InputFormDialog>("input_form"),
    form<QWidget, Ui_LLMCompactWidget>("llm_widget"),
    form<QWidget, Ui_LogDetailView>("log_detail_view"),
    form<QMainWindow, Ui_MainWindow>("main_window"),
    form<QWidget, Ui_NotificationListWidget>("notification_list_widget"),
    form<QWidget, Ui_ProjectView>("project_view"),
    form<QWidget, Ui_PromptEditor>("prompt_editor"),
    form<QWidget, Ui_AIPromptWidget>("prompt_widget"),
    form<QWidget, Ui_RecentRunsWidget>("recent_runs_widget"),
    form<QWidget, Ui_AIResultPreview>("result_preview"),
    form<QWidget, Ui_RunDetailWidget>("run_data_detail"),
    form<QWidget, Ui_ScenarioPromptWidget>("scenario_prompt_widget"),
    form<QDialog, Ui_ScenarioSettingsDialog>("scenario_settings_dialog"),
    form<QWidget, Ui_DailyScheduleWidget>("schedule_daily_widget"),
    form<QWidget, Ui_HourlyScheduleWidget>("schedule_hourly_widget"),
    form<QWidget, Ui_ManualScheduleWidget>("schedule_manual_widget"),
    form<QWidget, Ui_MinutelyScheduleWidget>("schedule_minutely_widget"),
    form<QWidget, Ui_MonthlyScheduleWidget>("schedule_monthly_widget"),
    form<QWidget, Ui_WeeklyScheduleWidget>("schedule_weekly_widget"),
    form<QWidget, Ui_ScheduledScenariosWidget>("scheduled_scenarios_widget"),
    form<QWidget, Ui_ScreenFrame>("screen_frame"),
    form<QDialog, Ui_SettingsDialog>("settings"),
    form<QWidget, Ui_VariableWidget>("variables_widget"),
    form<QDialog, Ui_VaultDialog>("vault_dialog"),
};

// Turns to one page in everything that has pages; false when there is no such page.
bool turn_to(int page, const QWidget& window)
{
    // Page 0 counts even without a stack, so a plain window is checked once. With stacks of two
    // and three pages, the pages 0, 1 and 2 are turned to, and 3 ends the loop; on page 2 the
    // shorter stack stays at its page 1. The stack inside a QTabWidget is found too, so tabs are
    // turned as well.
    bool turned = page == 0;
    for (QStackedWidget* stack : window.findChildren<QStackedWidget*>())
        if (page < stack->count()) {
            stack->setCurrentIndex(page);
            turned = true;
        }
    QCoreApplication::processEvents(); // lays the page out
    return turned;
}

}

class Forms : public testing::TestWithParam<Form>
{
};

TEST_P(Forms, ShowTheirTextsInEachLanguage)
{
    const tarvik::TemporaryFolder folder;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    tarvik::editor::LanguageManager languages(settings);
    for (const char* code : {"en", "de", "cs"})
        for (bool is_dark : {false, true}) {
            if (is_dark && PICTURES.isEmpty())
                continue;
            SCOPED_TRACE(code);
            languages.set_language(code);
            // Both sides are true in English and false in German and Czech, so the test also fails
            // when a translation was not loaded and the English text came back.
            EXPECT_EQ(tarvik::editor::T("MainWindow", "&File") == "&File", code == std::string("en"));
            tarvik::editor::apply_color_scheme(is_dark ? tarvik::editor::StyleTheme::DARK
                                                       : tarvik::editor::StyleTheme::LIGHT);
            const auto window = GetParam().open();
            window->show();
            // The condition does the turning, so the checks in the body see the new page after its
            // layout.
            for (int page = 0; turn_to(page, *window); ++page) {
                expect_all_texts_seen(*window);
                expect_labels_on_the_lines_of_their_fields(*window);
                expect_tab_key_in_reading_order(*window);
                // The first arg() fills four places at once and the second one the page, as in
                // "main_window-de-dark-0.png".
                if (!PICTURES.isEmpty())
                    window->grab().save(QString("%1/%2-%3%4-%5.png")
                                            .arg(PICTURES, GetParam().name, code, is_dark ? "-dark" : "")
                                            .arg(page));
            }
        }
}

// Names the tests after their forms instead of numbering them.
INSTANTIATE_TEST_SUITE_P(All, Forms, testing::ValuesIn(FORMS),
                         [](const auto& info) { return std::string(info.param.name); });
