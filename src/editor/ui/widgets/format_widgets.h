#pragma once

#include "ui_date_format_widget.h"
#include "ui_decimal_format_widget.h"

#include <QComboBox>
#include <QWidget>

// A choice among the languages and countries that dates and numbers are written for.
class LocaleComboBox : public QComboBox
{
    Q_OBJECT

public:
    explicit LocaleComboBox(QWidget* parent = nullptr) : QComboBox(parent) {}
};

// A choice of how dates are written, with an example below it.
class BaseDateFormatWidget : public QWidget, public Ui_DateFormatWidget
{
    Q_OBJECT

protected:
    explicit BaseDateFormatWidget(QWidget* parent) : QWidget(parent) { setupUi(this); }
};

class DateFormatWidget : public BaseDateFormatWidget
{
    Q_OBJECT

public:
    explicit DateFormatWidget(QWidget* parent = nullptr) : BaseDateFormatWidget(parent) {}
};

class DatetimeFormatWidget : public BaseDateFormatWidget
{
    Q_OBJECT

public:
    explicit DatetimeFormatWidget(QWidget* parent = nullptr) : BaseDateFormatWidget(parent) {}
};

// A choice of how numbers are written, with an example below it.
class DecimalFormatWidget : public QWidget, public Ui_DecimalFormatWidget
{
    Q_OBJECT

public:
    explicit DecimalFormatWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
