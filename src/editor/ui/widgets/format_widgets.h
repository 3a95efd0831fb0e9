#pragma once

#include "ui_date_format_widget.h"
#include "ui_decimal_format_widget.h"

#include "editor/core/project/scenario.h"
#include "editor/ui/support/background.h"

#include <QComboBox>
#include <QWidget>

namespace tarvik::editor {

// A choice among the languages and countries that dates and numbers are written for.
class LocaleComboBox : public QComboBox
{
    Q_OBJECT

public:
    explicit LocaleComboBox(QWidget* parent = nullptr);

    QString get_locale_name() const { return currentData().toString(); } // "cs"; empty: that of the editor
    void set_locale_name(const QString& name);

Q_SIGNALS:
    void locale_changed(const QString& name);

protected:
    void changeEvent(QEvent* event) override;

private:
    void retranslate();
};

// A choice of how values are written: ready ones, or a pattern that the user types. Below it stands an
// example, written as scripts will do it, or why the pattern can't be used.
class FormatWidget : public QWidget
{
    Q_OBJECT

public:
    void set_locale_name(const QString& name);

protected:
    struct Choice
    {
        const char* text;
        const char* format = nullptr; // null: the text is the format, and in no language
    };
    struct Symbol // of a pattern
    {
        const char *symbol, *meaning;
    };
    struct Texts
    {
        const char *context_of_choices, *context_of_symbols;
        std::vector<Choice> choices;
        std::vector<Symbol> symbols;
    };
    struct Parts // of a form
    {
        QComboBox* formats;
        QLabel *info, *preview;
    };

    using QWidget::QWidget;
    void set_up(const Parts& parts, Texts texts);
    std::string chosen_format() const;
    void choose_format(const std::string& format);
    void update_preview();

    void changeEvent(QEvent* event) override;

private:
    virtual void retranslate_form() = 0;
    virtual Value sample() const = 0;
    virtual LocaleFormat formats() const = 0; // with the chosen one

    void retranslate();

    Parts parts_{};
    Texts texts_;
    QString locale_name_;
    Background previewing_{this};
};

class BaseDateFormatWidget : public FormatWidget, public Ui_DateFormatWidget
{
    Q_OBJECT

public:
    std::string get_format() const
    {
        return chosen_format();
    } // a pattern, or "full", "long", "medium", "short"
    void set_format(const std::string& format) { choose_format(format); }

protected:
    BaseDateFormatWidget(QWidget* parent, const char* context, std::vector<Choice> patterns,
                         std::vector<Symbol> symbols);

private:
    void retranslate_form() override { retranslateUi(this); }
};

class DateFormatWidget : public BaseDateFormatWidget
{
    Q_OBJECT

public:
    explicit DateFormatWidget(QWidget* parent = nullptr);

private:
    Value sample() const override;
    LocaleFormat formats() const override;
};

class DatetimeFormatWidget : public BaseDateFormatWidget
{
    Q_OBJECT

public:
    explicit DatetimeFormatWidget(QWidget* parent = nullptr);

private:
    Value sample() const override;
    LocaleFormat formats() const override;
};

class DecimalFormatWidget : public FormatWidget, public Ui_DecimalFormatWidget
{
    Q_OBJECT

public:
    explicit DecimalFormatWidget(QWidget* parent = nullptr);

    DecimalFormat get_format() const;
    void set_format(const DecimalFormat& format);

private:
    void retranslate_form() override { retranslateUi(this); }
    Value sample() const override;
    LocaleFormat formats() const override;
};

}
