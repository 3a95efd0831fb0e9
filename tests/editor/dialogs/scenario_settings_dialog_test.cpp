/*
 * Checks how cron expressions become schedule pages and back again, and what the settings dialog
 * hands over when it is accepted. The first tests use the pages alone. The others open the dialog
 * on a scenario, change some fields, and look at the emitted change or at the message that refuses
 * it. Settings and schedule are separate optional parts of that change, and a part that nobody
 * touched is left out.
 */
#include "editor/ui/dialogs/scenario_settings_dialog.h"

#include "support/python.h"
#include "support/widgets.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

std::unique_ptr<BaseScheduleWidget> make_page(UICronWidgetType type)
{
    switch (type) {
    case UICronWidgetType::MINUTELY:
        return std::make_unique<MinutelyScheduleWidget>();
    case UICronWidgetType::HOURLY:
        return std::make_unique<HourlyScheduleWidget>();
    case UICronWidgetType::DAILY:
        return std::make_unique<DailyScheduleWidget>();
    case UICronWidgetType::WEEKLY:
        return std::make_unique<WeeklyScheduleWidget>();
    case UICronWidgetType::MONTHLY:
        return std::make_unique<MonthlyScheduleWidget>();
    default:
        // Manual takes any expression that no other page can show, so it also serves as the
        // fallback.
        return std::make_unique<ManualScheduleWidget>();
    }
}

TEST(SchedulePages, ReadAndWriteExpressions)
{
    using enum UICronWidgetType;
    struct Case
    {
        const char* cron;
        UICronWidgetType type;
        const char *text, *written = nullptr; // null: as it was
    };
    // Most expressions come back as they were. Where a page has its own spelling, the last column
    // gives it: a range like 1-5 is written out as 1,2,3,4,5, days run from Monday to Sunday so
    // that 0,6 becomes 6,0, and a daily step of 1 is dropped.
    const Case CASES[] = {
        {"*/15 * * * *", MINUTELY, "Every 15 minutes."},
        {"*/1 * * * *", MINUTELY, "Every minute."},
        {"30 */2 * * *", HOURLY, "Every 2 hours at minute 30."},
        {"0 */1 * * *", HOURLY, "Every hour at minute 0."},
        {"5 9 * * *", DAILY, "Every day at 09:05."},
        {"0 7 */3 * *", DAILY, "Every 3 days at 07:00."},
        {"0 9 */1 * *", DAILY, "Every day at 09:00.", "0 9 * * *"},
        {"0 9 * * 1-5", WEEKLY, "Every Monday, Tuesday, Wednesday, Thursday, Friday at 09:00.",
         "0 9 * * 1,2,3,4,5"},
        {"0 18 * * 0,6", WEEKLY, "Every Saturday, Sunday at 18:00.", "0 18 * * 6,0"},
        {"0 9 15 * *", MONTHLY, "Every month on day 15 at 09:00."},
        {"0 9 1 1,7 *", MONTHLY, "In January, July on day 1 at 09:00."},
        {"0 9 L * *", MANUAL, "Schedule according to cron expression."},
        {"*/5 9-17 * * *", MANUAL, "Schedule according to cron expression."},
        {"", MANUAL, "No manual schedule provided."},
    };
    for (const Case& c : CASES) {
        // The round trip in three steps: the expression chooses the page, the page accepts it, and
        // the page then writes it out and describes it from its own fields.
        EXPECT_EQ(select_widget_based_on_cron(c.cron), c.type) << c.cron;
        const auto page = make_page(c.type);
        EXPECT_TRUE(page->show_cron(c.cron)) << c.cron;
        EXPECT_EQ(page->cron(), c.written ? c.written : c.cron);
        EXPECT_EQ(page->text(), c.text);
    }
}

TEST(SchedulePages, KeepOneDayChecked)
{
    WeeklyScheduleWidget page;
    // A new page starts with Monday at midnight.
    EXPECT_EQ(page.cron(), "0 0 * * 1");
    // The only checked day is locked, because a weekly schedule without a day would have no valid
    // expression. As soon as Tuesday is checked too, Monday is free, and unchecking it moves the
    // lock to Tuesday.
    EXPECT_FALSE(page.cb_mon->isEnabled());
    page.cb_tue->click();
    page.cb_mon->click();
    EXPECT_FALSE(page.cb_tue->isEnabled());
    EXPECT_TRUE(page.cb_mon->isEnabled());
}

class ScenarioSettingsTest : public testing::Test
{
protected:
    ScenarioSettingsTest() { need_python(); }

    std::unique_ptr<ScenarioSettingsDialog> open()
    {
        auto dialog = std::make_unique<ScenarioSettingsDialog>(
            scenario, QStringList{"Shop", "Office"},
            ScenarioSettingsDialog::Defaults{.locale_name = "de", .formats = {.date = {"dd.MM.y"}}});
        // Keeps only the latest change, so a test that accepts several dialogs has to reset it in
        // between.
        QObject::connect(dialog.get(), &ScenarioSettingsDialog::save_settings, dialog.get(),
                         [this](const ScenarioSettingsChange& change) { saved = change; });
        dialog->show();
        return dialog;
    }

    Scenario scenario;
    std::optional<ScenarioSettingsChange> saved;
};

// Each of these looks like something that a page could show, and is not.
TEST_F(ScenarioSettingsTest, NeverChangeAScheduleThatNobodyTouched)
{
    // For instance, 7 means Sunday, which the weekly page writes as 0, and "0 9 1 * 1" limits both
    // the day of the month and the weekday, for which no page has room. Others, like minute 75,
    // are invalid.
    for (const char* cron :
         {"0 9 * * 7", "0 9 * * 1-7", "0 9 * * MON", "0 9 1 */2 *", "0 9 1 JAN *", "0 */24 * * *",
          "*/0 * * * *", "75 9 * * *", "0 9 */2 3 *", "0 9 * * 1-5", "0 9 1 * 1"}) {
        scenario.schedule = ScheduleSettings{
            .config = CronSchedule{.timezone = "Europe/Prague", .cron = cron, .day_or = false},
            .run_profile = "Shop"};
        const auto dialog = open();
        // An unrelated change, so that accepting has something to save while the schedule stays
        // untouched.
        dialog->findTimeoutComboBox->setCurrentText("45");
        dialog->accept();
        // Nothing was emitted, so the dialog must have refused the expression, and there is
        // nothing to reset.
        if (!saved) {
            EXPECT_TRUE(dialog->label_status->text().contains("Invalid cron expression")) << cron;
            continue;
        }
        EXPECT_EQ(saved->settings->implicit_wait_timeout, 45);
        // Only "0 9 * * 1-5" may come back as a schedule, since the weekly page can show it and
        // merely spells it differently. Even then day_or, which has no part in the expression,
        // must be kept.
        if (saved->schedule) {
            EXPECT_STREQ(cron, "0 9 * * 1-5") << "a page wrote " << *saved->schedule->config->cron;
            EXPECT_FALSE(saved->schedule->config->day_or);
        }
        saved.reset();
    }
}

TEST_F(ScenarioSettingsTest, StoreWhatWasChanged)
{
    scenario.settings = {.locale_name = "en_US", .locale_formats = LocaleFormat(), .scenario_prompt = "Pay"};
    scenario.schedule = ScheduleSettings{.config = CronSchedule{.cron = "0 9 * * *"}, .run_profile = "Gone"};
    const auto dialog = open();
    take_picture(*dialog, "scenario_settings");
    EXPECT_EQ(dialog->timezone_cb->currentText(), "UTC") << "is what a missing one means";
    // Switching the schedule on requires a run profile that exists here. "Gone" isn't among the
    // two offered, and choosing none is refused with another message.
    dialog->active_schedulling->setChecked(true);
    dialog->accept();
    EXPECT_TRUE(dialog->label_status->text().startsWith("Error: This computer has no run profile 'Gone'"));
    dialog->profile_combo_box->setCurrentText("");
    dialog->accept();
    EXPECT_TRUE(dialog->label_status->text().startsWith("Error: You have to select a run profile"));
    EXPECT_TRUE(dialog->isVisible());

    dialog->profile_combo_box->setCurrentText("Office");
    dialog->schedule_type_cb->setCurrentText("Manual");
    // The run profile is valid by now, so what is refused here is the expression alone.
    dialog->manualPage->line_edit->setText("nine o'clock");
    dialog->accept();
    EXPECT_EQ(dialog->label_status->text(),
              "Invalid settings. Please correct the following errors:\n* cron: Invalid cron expression");
    take_picture(*dialog, "scenario_settings-wrong");
    EXPECT_FALSE(saved);

    dialog->schedule_type_cb->setCurrentText("Weekly");
    take_picture(*dialog, "scenario_settings-weekly");
    // The weekly page begins with its own Monday at midnight and not with the 09:00 of the old
    // schedule, so adding Friday gives "0 0 * * 1,5".
    dialog->weeklyPage->cb_fri->click();
    dialog->timezone_cb->setCurrentText("Europe/Prague");
    dialog->accept();
    EXPECT_FALSE(dialog->isVisible());
    ASSERT_TRUE(saved && saved->schedule);
    EXPECT_FALSE(saved->settings) << "also the region of the locale stayed";
    EXPECT_TRUE(saved->schedule->is_enabled());
    EXPECT_EQ(saved->schedule->config->cron, "0 0 * * 1,5");
    EXPECT_EQ(saved->schedule->config->timezone, "Europe/Prague");
}

// Unlike above, the schedule isn't switched on in the dialog, so a run profile that this computer
// lacks is no obstacle. It must be kept when the expression changes, whether the schedule was on
// or off.
TEST_F(ScenarioSettingsTest, KeepTheRunProfileOfAnotherComputer)
{
    for (const bool is_on : {true, false}) {
        scenario.schedule = ScheduleSettings{
            .config = CronSchedule{.cron = "0 9 * * *"}, .auto_schedule = is_on, .run_profile = "Gone"};
        const auto dialog = open();
        dialog->findTimeoutComboBox->setCurrentText("45");
        dialog->schedule_type_cb->setCurrentText("Manual");
        dialog->manualPage->line_edit->setText("0 10 * * *");
        dialog->accept();
        ASSERT_TRUE(saved && saved->schedule);
        EXPECT_EQ(saved->schedule->run_profile, "Gone");
        EXPECT_EQ(saved->schedule->auto_schedule, is_on);
        saved.reset();
    }
}

TEST_F(ScenarioSettingsTest, BeginWithTheDefaultsOfTheEditor)
{
    // Set only while the dialog is built, because that is when the time zone is read; removed at
    // once so that later tests don't see it.
    qputenv("TZ", "Europe/Prague");
    const auto dialog = open();
    qunsetenv("TZ");
    EXPECT_EQ(dialog->timezone_cb->currentText(), "Europe/Prague");
    // A timeout without a number is refused with a visible message, and the same dialog can be
    // accepted after it was corrected.
    dialog->animationTimeoutComboBox->setEditText("");
    dialog->accept();
    EXPECT_FALSE(saved);
    EXPECT_TRUE(dialog->label_status->isVisible());
    dialog->animationTimeoutComboBox->setEditText("7");
    dialog->accept();
    ASSERT_TRUE(saved && saved->settings);
    EXPECT_EQ(saved->settings->animation_timeout, 7);
    // The scenario had no locale of its own, so the defaults given to the dialog are stored
    // together with the changed timeout.
    EXPECT_EQ(saved->settings->locale_name, "de");
    EXPECT_EQ(saved->settings->locale_formats->date.format, "dd.MM.y");
    // The time zone in the box was only a proposal: without an expression no cron configuration is
    // made.
    EXPECT_FALSE(saved->schedule->config);
}

}
}
