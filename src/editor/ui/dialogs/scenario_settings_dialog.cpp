#include "editor/ui/dialogs/scenario_settings_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/fit_content.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/date_time.h"
#include "tarvik/record/problems.h"

#include <QTimeZone>

namespace tarvik::editor {

namespace {

QStringList time_zones()
{
    QStringList names;
    for (const QByteArray& name : QTimeZone::availableTimeZoneIds())
        if (is_time_zone(name.toStdString())) // Qt makes up more, such as "UTC+01:00"
            names.append(QString::fromLatin1(name));
    names.sort();
    return names;
}

QString as_list(const ValidationError& error)
{
    QStringList lines;
    for (const Problem& problem : error.problems()) {
        const std::string field = problem.path.substr(problem.path.rfind('.') + 1);
        lines.append(QString::fromStdString("* " + field + ": " + problem.message));
    }
    return lines.join('\n');
}

}

ScenarioSettingsDialog::ScenarioSettingsDialog(const Scenario& scenario, QStringList run_profiles,
                                               const Defaults& defaults, QWidget* parent)
    : QDialog(parent), schedule_(scenario.schedule), settings_(scenario.settings)
{
    setupUi(this);
    label_status->set_state(StatusLabelStyleState::ERROR);
    set_up_schedule();
    set_up_execution(std::move(run_profiles));
    set_up_locale(defaults);
    fit_content(*this, *scroll_area);
}

BaseScheduleWidget* ScenarioSettingsDialog::active_schedule_widget() const
{
    return static_cast<BaseScheduleWidget*>(schedule_stack->currentWidget());
}

void ScenarioSettingsDialog::set_up_schedule()
{
    on(schedule_type_cb, &QComboBox::currentIndexChanged, this, [this](int type) {
        schedule_stack->setCurrentIndex(type);
        update_human_readable();
    });
    for (int page = 0; page < schedule_stack->count(); ++page)
        on(static_cast<BaseScheduleWidget*>(schedule_stack->widget(page)),
           &BaseScheduleWidget::configuration_changed, this, &ScenarioSettingsDialog::update_human_readable);
    set_up_time_zones();
    if (schedule_ && schedule_->config && schedule_->config->cron)
        set_value_from_schedule(QString::fromStdString(*schedule_->config->cron));
    active_schedulling->setChecked(schedule_ && schedule_->auto_schedule);
    update_human_readable();
}

void ScenarioSettingsDialog::set_up_time_zones()
{
    timezone_cb->addItems(time_zones());
    timezone_cb->setCurrentText("UTC"); // also what an expression without a zone means
    if (!schedule_ || !schedule_->config || !schedule_->config->cron)
        timezone_cb->setCurrentText(QString::fromLatin1(QTimeZone::systemTimeZoneId()));
    else if (const auto& zone = schedule_->config->timezone) {
        if (timezone_cb->findText(QString::fromStdString(*zone)) < 0)
            timezone_cb->insertItem(0, QString::fromStdString(*zone)); // another machine knows it
        timezone_cb->setCurrentText(QString::fromStdString(*zone));
    }
}

// The page that looks right for it, or the one that takes any text when that page would change its meaning.
void ScenarioSettingsDialog::set_value_from_schedule(const QString& cron)
{
    schedule_type_cb->setCurrentIndex(static_cast<int>(select_widget_based_on_cron(cron)));
    if (active_schedule_widget()->show_cron(cron))
        return;
    schedule_type_cb->setCurrentIndex(static_cast<int>(UICronWidgetType::MANUAL));
    active_schedule_widget()->load_cron(cron);
}

void ScenarioSettingsDialog::set_up_execution(QStringList run_profiles)
{
    const QString chosen = QString::fromStdString(schedule_ ? schedule_->run_profile.value_or("") : "");
    if (!chosen.isEmpty() && !run_profiles.contains(chosen))
        run_profiles.append(profile_of_others_ = chosen);
    run_profiles.sort();
    profile_combo_box->addItem(QString());
    profile_combo_box->addItems(run_profiles);
    profile_combo_box->setCurrentText(chosen);
    for (WaitTimeCombo* timeout : {animationTimeoutComboBox, findTimeoutComboBox})
        timeout->set_default_allowed(true);
    animationTimeoutComboBox->set_value(settings_.animation_timeout);
    findTimeoutComboBox->set_value(settings_.implicit_wait_timeout);
}

void ScenarioSettingsDialog::set_up_locale(const Defaults& defaults)
{
    for (FormatWidget* format : std::initializer_list<FormatWidget*>{
             datetime_format_widget, date_format_widget, decimal_format_widget})
        on(locale_name_combo, &LocaleComboBox::locale_changed, format, &FormatWidget::set_locale_name);
    const LocaleFormat formats = settings_.locale_formats.value_or(defaults.formats);
    datetime_format_widget->set_format(formats.datetime.format);
    date_format_widget->set_format(formats.date.format);
    decimal_format_widget->set_format(formats.decimal);
    const QString name = QString::fromStdString(settings_.locale_name.value_or(defaults.locale_name));
    const QString language = name.section('_', 0, 0);
    if (const int entry = locale_name_combo->findData(language); entry >= 0)
        locale_name_combo->setItemData(entry, name); // with its region, which has no entry of its own
    locale_name_combo->set_locale_name(name);
}

void ScenarioSettingsDialog::update_human_readable()
{
    human_readable_label->setText(active_schedule_widget()->text());
}

// What was scheduled elsewhere stays so. Here it could not run.
QString ScenarioSettingsDialog::why_not_scheduled() const
{
    const QString profile = profile_combo_box->currentText().trimmed();
    if (!active_schedulling->isChecked())
        return {};
    if (profile.isEmpty())
        return T("ScenarioSettingsDialog",
                 "Error: You have to select a run profile to be able to schedule this scenario!");
    if (profile == profile_of_others_ && !schedule_->auto_schedule)
        return fill(T("ScenarioSettingsDialog",
                      "Error: This computer has no run profile '{}'. Select another "
                      "one to be able to schedule this scenario!"),
                    {profile});
    return {};
}

void ScenarioSettingsDialog::accept()
{
    if (const QString why = why_not_scheduled(); !why.isEmpty())
        return label_status->show_text(why);
    ScenarioSettingsChange change;
    try {
        if (Schedule schedule = create_schedule_settings(); !schedule_ || !(schedule == *schedule_))
            change.schedule = std::move(schedule);
        if (Settings settings = create_scenario_settings(); !(settings == settings_))
            change.settings = std::move(settings);
    } catch (const ValidationError& error) {
        return label_status->show_text(
            fill(T("ScenarioSettingsDialog", "Invalid settings. Please correct the following errors:\n{}"),
                 {as_list(error)}));
    } catch (const ValueError& error) {
        return label_status->show_text(QString::fromUtf8(error.what()));
    }
    if (change.schedule || change.settings)
        Q_EMIT save_settings(change);
    QDialog::accept();
}

ScheduleSettings ScenarioSettingsDialog::create_schedule_settings() const
{
    Schedule schedule{.config = {},
                      .auto_schedule = active_schedulling->isChecked(),
                      .run_profile = profile_combo_box->currentText().toStdString()};
    if (const QString cron = active_schedule_widget()->cron().trimmed(); !cron.isEmpty()) {
        CronSchedule config = schedule_ && schedule_->config ? *schedule_->config : CronSchedule();
        config.cron = cron.toStdString();
        config.timezone = timezone_cb->currentText().toStdString();
        schedule.config = from_value<CronSchedule>(to_value(config)); // which checks it
    }
    return schedule;
}

ScenarioOptions ScenarioSettingsDialog::create_scenario_settings() const
{
    Settings settings = settings_; // with what other panels write
    settings.animation_timeout = animationTimeoutComboBox->get_value();
    settings.implicit_wait_timeout = findTimeoutComboBox->get_value();
    settings.locale_name = locale_name_combo->get_locale_name().toStdString();
    settings.locale_formats = LocaleFormat{{datetime_format_widget->get_format()},
                                           {date_format_widget->get_format()},
                                           decimal_format_widget->get_format()};
    return settings;
}

}

#include "moc_scenario_settings_dialog.cpp"
