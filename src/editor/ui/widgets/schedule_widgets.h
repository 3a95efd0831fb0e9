#pragma once

#include "ui_schedule_daily_widget.h"
#include "ui_schedule_hourly_widget.h"
#include "ui_schedule_manual_widget.h"
#include "ui_schedule_minutely_widget.h"
#include "ui_schedule_monthly_widget.h"
#include "ui_schedule_weekly_widget.h"

#include <QWidget>

namespace tarvik::editor {

// One way to say when a scenario runs by itself: a cron expression as a small form, and in words.
class BaseScheduleWidget : public QWidget
{
    Q_OBJECT

public:
    virtual void load_cron(const QString& cron) = 0; // throws ValueError for one that it can't read
    virtual QString cron() const = 0;                // empty: never
    virtual QString text() const = 0;

    // Whether the page now stands for the same times. Some expressions it reads only in part.
    bool show_cron(const QString& cron);

Q_SIGNALS:
    void configuration_changed();

protected:
    using QWidget::QWidget;
};

class ManualScheduleWidget : public BaseScheduleWidget, public Ui_ManualScheduleWidget
{
    Q_OBJECT

public:
    explicit ManualScheduleWidget(QWidget* parent = nullptr);

    void load_cron(const QString& cron) override;
    QString cron() const override;
    QString text() const override;
};

class MinutelyScheduleWidget : public BaseScheduleWidget, public Ui_MinutelyScheduleWidget
{
    Q_OBJECT

public:
    explicit MinutelyScheduleWidget(QWidget* parent = nullptr);

    void load_cron(const QString& cron) override;
    QString cron() const override;
    QString text() const override;
};

class HourlyScheduleWidget : public BaseScheduleWidget, public Ui_HourlyScheduleWidget
{
    Q_OBJECT

public:
    explicit HourlyScheduleWidget(QWidget* parent = nullptr);

    void load_cron(const QString& cron) override;
    QString cron() const override;
    QString text() const override;
};

class DailyScheduleWidget : public BaseScheduleWidget, public Ui_DailyScheduleWidget
{
    Q_OBJECT

public:
    explicit DailyScheduleWidget(QWidget* parent = nullptr);

    void load_cron(const QString& cron) override;
    QString cron() const override;
    QString text() const override;
};

class WeeklyScheduleWidget : public BaseScheduleWidget, public Ui_WeeklyScheduleWidget
{
    Q_OBJECT

public:
    explicit WeeklyScheduleWidget(QWidget* parent = nullptr);

    void load_cron(const QString& cron) override;
    QString cron() const override;
    QString text() const override;

private:
    void limit_boxes();

    QList<QCheckBox*> days_; // from Monday on
};

class MonthlyScheduleWidget : public BaseScheduleWidget, public Ui_MonthlyScheduleWidget
{
    Q_OBJECT

public:
    explicit MonthlyScheduleWidget(QWidget* parent = nullptr);

    void load_cron(const QString& cron) override;
    QString cron() const override;
    QString text() const override;

private:
    QList<QCheckBox*> months_; // none checked: all of them
};

// In the order in which users choose among them.
enum class UICronWidgetType
{
    MANUAL,
    MINUTELY,
    HOURLY,
    DAILY,
    WEEKLY,
    MONTHLY,
};

// The page that looks right for an expression.
UICronWidgetType select_widget_based_on_cron(const QString& cron);

}
