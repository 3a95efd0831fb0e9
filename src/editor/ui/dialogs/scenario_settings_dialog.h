#pragma once

#include "ui_scenario_settings_dialog.h"

#include "editor/core/project/scenario.h"

#include <QDialog>

namespace tarvik::editor {

// What the user changed; the rest is nothing.
struct ScenarioSettingsChange
{
    std::optional<ScheduleSettings> schedule;
    std::optional<ScenarioOptions> settings;
};

// "Scenario Settings": when a scenario runs by itself and with which robot, how long its steps wait, and how
// it writes dates and numbers.
class ScenarioSettingsDialog : public QDialog, public Ui_ScenarioSettingsDialog
{
    Q_OBJECT

public:
    struct Defaults // of the editor, for a scenario without its own
    {
        std::string locale_name;
        LocaleFormat formats;
    };
    ScenarioSettingsDialog(const Scenario& scenario, QStringList run_profiles, const Defaults& defaults,
                           QWidget* parent = nullptr);

    void accept() override;

Q_SIGNALS:
    void save_settings(const ScenarioSettingsChange& change);

private:
    using Schedule = ScheduleSettings;
    using Settings = ScenarioOptions;

    BaseScheduleWidget* active_schedule_widget() const;
    void set_up_schedule();
    void set_up_time_zones();
    void set_value_from_schedule(const QString& cron);
    void set_up_execution(QStringList run_profiles);
    void set_up_locale(const Defaults& defaults);
    void update_human_readable();
    QString why_not_scheduled() const; // although the user wants it

    // As the fields are now. They throw ValueError for what no scenario can have.
    Schedule create_schedule_settings() const;
    Settings create_scenario_settings() const;

    const std::optional<Schedule> schedule_;
    const Settings settings_;
    QString profile_of_others_; // the chosen one, when this computer doesn't have it
};

}
