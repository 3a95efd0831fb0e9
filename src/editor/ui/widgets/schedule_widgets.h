#pragma once

#include "ui_schedule_daily_widget.h"
#include "ui_schedule_hourly_widget.h"
#include "ui_schedule_manual_widget.h"
#include "ui_schedule_minutely_widget.h"
#include "ui_schedule_monthly_widget.h"
#include "ui_schedule_weekly_widget.h"

#include <QWidget>

// One way to say when a scenario runs by itself.
class BaseScheduleWidget : public QWidget
{
    Q_OBJECT

protected:
    using QWidget::QWidget;
};

class ManualScheduleWidget : public BaseScheduleWidget, public Ui_ManualScheduleWidget
{
    Q_OBJECT

public:
    explicit ManualScheduleWidget(QWidget* parent = nullptr) : BaseScheduleWidget(parent) { setupUi(this); }
};

class MinutelyScheduleWidget : public BaseScheduleWidget, public Ui_MinutelyScheduleWidget
{
    Q_OBJECT

public:
    explicit MinutelyScheduleWidget(QWidget* parent = nullptr) : BaseScheduleWidget(parent) { setupUi(this); }
};

class HourlyScheduleWidget : public BaseScheduleWidget, public Ui_HourlyScheduleWidget
{
    Q_OBJECT

public:
    explicit HourlyScheduleWidget(QWidget* parent = nullptr) : BaseScheduleWidget(parent) { setupUi(this); }
};

class DailyScheduleWidget : public BaseScheduleWidget, public Ui_DailyScheduleWidget
{
    Q_OBJECT

public:
    explicit DailyScheduleWidget(QWidget* parent = nullptr) : BaseScheduleWidget(parent) { setupUi(this); }
};

class WeeklyScheduleWidget : public BaseScheduleWidget, public Ui_WeeklyScheduleWidget
{
    Q_OBJECT

public:
    explicit WeeklyScheduleWidget(QWidget* parent = nullptr) : BaseScheduleWidget(parent) { setupUi(this); }
};

class MonthlyScheduleWidget : public BaseScheduleWidget, public Ui_MonthlyScheduleWidget
{
    Q_OBJECT

public:
    explicit MonthlyScheduleWidget(QWidget* parent = nullptr) : BaseScheduleWidget(parent) { setupUi(this); }
};
