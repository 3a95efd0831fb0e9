#include "editor/ui/widgets/schedule_widgets.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/errors.h"

#include <QRegularExpression>

#include <optional>
#include <set>

namespace tarvik::editor {

namespace {

struct CronFields
{
    QString minute = "*", hour = "*", day = "*", month = "*", week_day = "*";
};

std::optional<CronFields> split_cron(const QString& cron)
{
    const QStringList fields = cron.simplified().split(' ');
    if (fields.size() != 5)
        return {};
    return CronFields{fields[0], fields[1], fields[2], fields[3], fields[4]};
}

CronFields fields_of(const QString& cron)
{
    return split_cron(cron).value_or(CronFields());
}

bool is_number(const QString& text)
{
    static const QRegularExpression DIGITS("^[0-9]{1,9}$");
    return DIGITS.match(text).hasMatch();
}

bool is_step(const QString& field) // "*/5"
{
    return field.startsWith("*/") && is_number(field.mid(2));
}

int number(const QString& text)
{
    if (!is_number(text))
        throw ValueError("'" + text.toStdString() + "' is no number.");
    return text.toInt();
}

int step(const QString& field)
{
    return number(field.mid(field.lastIndexOf('/') + 1));
}

void show_time(QTimeEdit* edit, const CronFields& fields)
{
    const int hour = number(fields.hour), minute = number(fields.minute);
    if (QTime::isValid(hour, minute, 0))
        edit->setTime(QTime(hour, minute));
}

QString time_of(const QTimeEdit* edit) // as the first two fields
{
    return QString("%1 %2").arg(edit->time().minute()).arg(edit->time().hour());
}

// The boxes carry their number in the expression as a property.
void check_listed(const QList<QCheckBox*>& boxes, const char* property, const QString& field)
{
    std::set<QString> listed;
    for (const QString& part : field == "*" ? QStringList() : field.split(',')) {
        const QStringList ends = part.split('-');
        if (ends.size() > 2)
            throw ValueError("'" + part.toStdString() + "' is no range.");
        if (ends.size() == 1)
            listed.insert(part);
        else
            for (int each = number(ends[0]), last = qMin(number(ends[1]), 99); each <= last; ++each)
                listed.insert(QString::number(each));
    }
    for (QCheckBox* box : boxes)
        box->setChecked(listed.contains(box->property(property).toString()));
}

template <class Text>
QString join_checked(const QList<QCheckBox*>& boxes, const QString& separator, Text text)
{
    QStringList texts;
    for (const QCheckBox* box : boxes)
        if (box->isChecked())
            texts.append(text(box));
    return texts.join(separator);
}

QString names_of_checked(const QList<QCheckBox*>& boxes)
{
    return join_checked(boxes, ", ", [](const QCheckBox* box) { return box->text(); });
}

QString numbers_of_checked(const QList<QCheckBox*>& boxes, const char* property)
{
    return join_checked(boxes, ",", [=](const QCheckBox* box) { return box->property(property).toString(); });
}

// What a field stands for. Nothing for the forms that no page writes.
std::optional<std::set<int>> values_of(const QString& field, int first, int last)
{
    static const QRegularExpression PART("^(?:\\*|([0-9]{1,2})(?:-([0-9]{1,2}))?)(?:/([0-9]{1,2}))?$");
    std::set<int> values;
    for (const QString& part : field.split(',')) {
        const QRegularExpressionMatch match = PART.match(part);
        const bool is_one = match.hasCaptured(1) && !match.hasCaptured(2);
        if (!match.hasMatch() || (is_one && match.hasCaptured(3)))
            return {};
        const int from = match.hasCaptured(1) ? match.captured(1).toInt() : first;
        const int to = is_one ? from : match.hasCaptured(2) ? match.captured(2).toInt() : last;
        const int step = match.hasCaptured(3) ? match.captured(3).toInt() : 1;
        if (from < first || to > last || from > to || step < 1)
            return {};
        for (int value = from; value <= to; value += step)
            values.insert(value);
    }
    return values;
}

using Times = std::array<std::set<int>, 5>;

std::optional<Times> times_of(const QString& cron)
{
    const auto fields = split_cron(cron);
    if (!fields)
        return {};
    const auto minutes = values_of(fields->minute, 0, 59), hours = values_of(fields->hour, 0, 23),
               days = values_of(fields->day, 1, 31), months = values_of(fields->month, 1, 12);
    auto week_days = fields->week_day == "*" ? values_of("*", 0, 6) : values_of(fields->week_day, 0, 7);
    if (!minutes || !hours || !days || !months || !week_days)
        return {};
    if (week_days->erase(7)) // Sunday has two numbers
        week_days->insert(0);
    return Times{*minutes, *hours, *days, *months, *week_days};
}

}

bool BaseScheduleWidget::show_cron(const QString& cron)
{
    try {
        load_cron(cron);
    } catch (const ValueError&) {
        return false;
    }
    if (this->cron() == cron)
        return true;
    const auto wanted = times_of(cron);
    return wanted && wanted == times_of(this->cron());
}

ManualScheduleWidget::ManualScheduleWidget(QWidget* parent) : BaseScheduleWidget(parent)
{
    setupUi(this);
    on(line_edit, &QLineEdit::textChanged, this, &BaseScheduleWidget::configuration_changed);
}

void ManualScheduleWidget::load_cron(const QString& cron)
{
    line_edit->setText(cron);
}

QString ManualScheduleWidget::cron() const
{
    return line_edit->text();
}

QString ManualScheduleWidget::text() const
{
    return cron().isEmpty() ? T("ManualScheduleWidget", "No manual schedule provided.")
                            : T("ManualScheduleWidget", "Schedule according to cron expression.");
}

MinutelyScheduleWidget::MinutelyScheduleWidget(QWidget* parent) : BaseScheduleWidget(parent)
{
    setupUi(this);
    on(minutes_spin, &QSpinBox::valueChanged, this, &BaseScheduleWidget::configuration_changed);
}

void MinutelyScheduleWidget::load_cron(const QString& cron)
{
    minutes_spin->setValue(step(fields_of(cron).minute));
}

QString MinutelyScheduleWidget::cron() const
{
    return QString("*/%1 * * * *").arg(minutes_spin->value());
}

QString MinutelyScheduleWidget::text() const
{
    const int minutes = minutes_spin->value();
    return minutes == 1 ? T("MinutelyScheduleWidget", "Every minute.")
                        : fill(T("MinutelyScheduleWidget", "Every {} minutes."), {minutes});
}

HourlyScheduleWidget::HourlyScheduleWidget(QWidget* parent) : BaseScheduleWidget(parent)
{
    setupUi(this);
    for (const QSpinBox* spin : {hours_spin, minute_spin})
        on(spin, &QSpinBox::valueChanged, this, &BaseScheduleWidget::configuration_changed);
}

void HourlyScheduleWidget::load_cron(const QString& cron)
{
    const CronFields fields = fields_of(cron);
    const int minute = number(fields.minute), hours = step(fields.hour);
    minute_spin->setValue(minute);
    hours_spin->setValue(hours);
}

QString HourlyScheduleWidget::cron() const
{
    return QString("%1 */%2 * * *").arg(minute_spin->value()).arg(hours_spin->value());
}

QString HourlyScheduleWidget::text() const
{
    const int hours = hours_spin->value(), minute = minute_spin->value();
    return hours > 1
               ? fill(T("HourlyScheduleWidget", "Every {hour} hours at minute {minute}."),
                      {{"hour", hours}, {"minute", minute}})
               : fill(T("HourlyScheduleWidget", "Every hour at minute {minute}."), {{"minute", minute}});
}

DailyScheduleWidget::DailyScheduleWidget(QWidget* parent) : BaseScheduleWidget(parent)
{
    setupUi(this);
    on(time_edit, &QTimeEdit::timeChanged, this, &BaseScheduleWidget::configuration_changed);
    on(days_spin, &QSpinBox::valueChanged, this, &BaseScheduleWidget::configuration_changed);
}

void DailyScheduleWidget::load_cron(const QString& cron)
{
    const CronFields fields = fields_of(cron);
    show_time(time_edit, fields);
    if (fields.day.startsWith("*/"))
        days_spin->setValue(step(fields.day));
}

QString DailyScheduleWidget::cron() const
{
    const int days = days_spin->value();
    return time_of(time_edit) + (days > 1 ? QString(" */%1 * *").arg(days) : " * * *");
}

QString DailyScheduleWidget::text() const
{
    const int days = days_spin->value(), hour = time_edit->time().hour(), minute = time_edit->time().minute();
    return days > 1 ? fill(T("DailyScheduleWidget", "Every {} days at {:02d}:{:02d}."), {days, hour, minute})
                    : fill(T("DailyScheduleWidget", "Every day at {:02d}:{:02d}."), {hour, minute});
}

WeeklyScheduleWidget::WeeklyScheduleWidget(QWidget* parent) : BaseScheduleWidget(parent)
{
    setupUi(this);
    days_ = {cb_mon, cb_tue, cb_wed, cb_thu, cb_fri, cb_sat, cb_sun};
    cb_mon->setChecked(true);
    limit_boxes();
    on(time_edit, &QTimeEdit::timeChanged, this, &BaseScheduleWidget::configuration_changed);
    for (const QCheckBox* day : days_)
        on(day, &QCheckBox::toggled, this, [this] {
            limit_boxes();
            Q_EMIT configuration_changed();
        });
}

// The user can't uncheck the last day.
void WeeklyScheduleWidget::limit_boxes()
{
    const auto checked = std::ranges::count_if(days_, &QCheckBox::isChecked);
    for (QCheckBox* day : days_)
        day->setDisabled(checked == 1 && day->isChecked());
}

void WeeklyScheduleWidget::load_cron(const QString& cron)
{
    const CronFields fields = fields_of(cron);
    show_time(time_edit, fields);
    check_listed(days_, "day", fields.week_day);
}

QString WeeklyScheduleWidget::cron() const
{
    const QString days = numbers_of_checked(days_, "day");
    return days.isEmpty() ? QString() : time_of(time_edit) + " * * " + days;
}

QString WeeklyScheduleWidget::text() const
{
    const QString days = names_of_checked(days_);
    if (days.isEmpty())
        return T("WeeklyScheduleWidget", "Invalid configuration. At least one day must be selected.");
    return fill(T("WeeklyScheduleWidget", "Every {} at {:02d}:{:02d}."),
                {days, time_edit->time().hour(), time_edit->time().minute()});
}

MonthlyScheduleWidget::MonthlyScheduleWidget(QWidget* parent) : BaseScheduleWidget(parent)
{
    setupUi(this);
    months_ = {cb_jan, cb_feb, cb_mar, cb_apr, cb_may, cb_jun,
               cb_jul, cb_aug, cb_sep, cb_oct, cb_nov, cb_dec};
    on(time_edit, &QTimeEdit::timeChanged, this, &BaseScheduleWidget::configuration_changed);
    on(day_spin, &QSpinBox::valueChanged, this, &BaseScheduleWidget::configuration_changed);
    for (const QCheckBox* month : months_)
        on(month, &QCheckBox::toggled, this, &BaseScheduleWidget::configuration_changed);
}

void MonthlyScheduleWidget::load_cron(const QString& cron)
{
    const CronFields fields = fields_of(cron);
    show_time(time_edit, fields);
    day_spin->setValue(number(fields.day));
    check_listed(months_, "month", fields.month);
}

QString MonthlyScheduleWidget::cron() const
{
    const QString months = numbers_of_checked(months_, "month");
    return QString("%1 %2 %3 *")
        .arg(time_of(time_edit))
        .arg(day_spin->value())
        .arg(months.isEmpty() ? "*" : months);
}

QString MonthlyScheduleWidget::text() const
{
    const int day = day_spin->value(), hour = time_edit->time().hour(), minute = time_edit->time().minute();
    const QString months = names_of_checked(months_);
    return months.isEmpty()
               ? fill(T("MonthlyScheduleWidget", "Every month on day {day} at {hour:02d}:{minute:02d}."),
                      {{"day", day}, {"hour", hour}, {"minute", minute}})
               : fill(T("MonthlyScheduleWidget", "In {months} on day {day} at {hour:02d}:{minute:02d}."),
                      {{"months", months}, {"day", day}, {"hour", hour}, {"minute", minute}});
}

UICronWidgetType select_widget_based_on_cron(const QString& cron)
{
    using enum UICronWidgetType;
    const auto fields = split_cron(cron);
    if (!fields)
        return MANUAL;
    const auto& [minute, hour, day, month, week_day] = *fields;
    const bool is_any_day = day == "*" && month == "*" && week_day == "*";
    if (is_any_day && hour == "*" && is_step(minute))
        return MINUTELY;
    if (is_any_day && is_number(minute) && is_step(hour))
        return HOURLY;
    if (week_day != "*")
        return day == "*" && month == "*" ? WEEKLY : MANUAL;
    if (is_number(day) || month != "*")
        return MONTHLY;
    if (is_number(minute) && is_number(hour) && (day == "*" || is_step(day)))
        return DAILY;
    return MANUAL;
}

}

#include "moc_schedule_widgets.cpp"
