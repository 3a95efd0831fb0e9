#include "editor/ui/widgets/format_widgets.h"

#include "editor/core/python/reference.h"
#include "editor/core/texts/dates.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/support/guarded.h"

#include <QDateTime>
#include <QEvent>

namespace tarvik::editor {

namespace {

constexpr const char *LOCALES[] = {"None - can change with system", "Czech", "English", "German"},
                     *LOCALE_NAMES[] = {"", "cs", "en", "de"};

constexpr Date DAY{2025, 12, 5};

// At noon, wherever this machine stands.
DateTime noon()
{
    const QDateTime noon(QDate(DAY.year, DAY.month, DAY.day), QTime(12, 30));
    return DateTime({DAY.year, DAY.month, DAY.day, 12, 30}, std::chrono::seconds(noon.offsetFromUtc()));
}

}

LocaleComboBox::LocaleComboBox(QWidget* parent) : QComboBox(parent)
{
    for (const char* name : LOCALE_NAMES)
        addItem(QString(), name);
    retranslate();
    on(this, &QComboBox::currentIndexChanged, this, [this] { Q_EMIT locale_changed(get_locale_name()); });
}

void LocaleComboBox::set_locale_name(const QString& name)
{
    setCurrentIndex(std::max(0, findData(name)));
}

void LocaleComboBox::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QComboBox::changeEvent(event);
}

void LocaleComboBox::retranslate()
{
    for (int index = 0; index < count(); ++index)
        setItemText(index, T("LocaleComboBox", LOCALES[index]));
}

void FormatWidget::set_up(const Parts& parts, Texts texts)
{
    parts_ = parts;
    texts_ = std::move(texts);
    parts_.preview->setTextFormat(Qt::PlainText);
    parts_.formats->setEditable(true);
    parts_.formats->setCompleter(nullptr); // a pattern may begin like another one
    parts_.formats->setInsertPolicy(QComboBox::NoInsert);
    for (const Choice& choice : texts_.choices)
        parts_.formats->addItem(choice.text, choice.format ? QVariant(choice.format) : QVariant());
    retranslate();
    on(parts_.formats, &QComboBox::currentTextChanged, this, &FormatWidget::update_preview);
}

void FormatWidget::set_locale_name(const QString& name)
{
    locale_name_ = name;
    update_preview();
}

std::string FormatWidget::chosen_format() const
{
    const QComboBox& formats = *parts_.formats;
    const int index = formats.findText(formats.currentText(), Qt::MatchExactly | Qt::MatchCaseSensitive);
    const QVariant format = index < 0 ? QVariant() : formats.itemData(index);
    return (format.isValid() ? format.toString() : formats.currentText()).toStdString();
}

void FormatWidget::choose_format(const std::string& format)
{
    const QString text = QString::fromStdString(format);
    const int named = parts_.formats->findData(text);
    if (const int index = named >= 0 ? named : parts_.formats->findText(text); index >= 0)
        parts_.formats->setCurrentIndex(index);
    else
        parts_.formats->setEditText(text);
    update_preview();
}

void FormatWidget::update_preview()
{
    const auto show = [this](const QString& text, const QString& color) {
        parts_.preview->setText(text);
        parts_.preview->setStyleSheet("color: " + color);
    };
    const std::string locale = locale_name_.isEmpty() ? normalize_locale(QLocale().name().toStdString())
                                                      : locale_name_.toStdString();
    previewing_.run(
        [sample = sample(), locale, formats = tarvik::to_value(formats())] {
            return PyRef::imported("tarvik_editor.support", "format_to_locale")
                .call({sample}, {{"locale_name", Value(locale)}, {"locale_formats", formats}})
                .text();
        },
        [show](const std::string& text) { show(QString::fromStdString(text), "palette(placeholder-text);"); },
        [show](std::exception_ptr failure) {
            try {
                std::rethrow_exception(failure);
            } catch (const std::exception& error) {
                show("Format error: " + QString::fromStdString(error.what()).simplified().left(256),
                     current_theme().failure.name());
            }
        });
}

void FormatWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        const std::string format = chosen_format(); // the box would show its current entry again
        retranslate_form();
        retranslate();
        choose_format(format);
    }
    QWidget::changeEvent(event);
}

void FormatWidget::retranslate()
{
    for (int index = 0; const Choice& choice : texts_.choices) {
        if (choice.format)
            parts_.formats->setItemText(index, T(texts_.context_of_choices, choice.text));
        ++index;
    }
    QStringList lines;
    for (const auto& [symbol, meaning] : texts_.symbols)
        lines += symbol + (" - " + T(texts_.context_of_symbols, meaning));
    parts_.info->setToolTip(lines.join('\n'));
}

BaseDateFormatWidget::BaseDateFormatWidget(QWidget* parent, const char* context, std::vector<Choice> patterns,
                                           std::vector<Symbol> symbols)
    : FormatWidget(parent)
{
    setupUi(this);
    std::vector<Choice> choices{{"Full - based on country", "full"},
                                {"Long - based on country", "long"},
                                {"Medium - based on country", "medium"},
                                {"Short - based on country", "short"}};
    std::ranges::copy(patterns, std::back_inserter(choices));
    std::vector<Symbol> all{
        {"y", "Year"},
        {"M", "Month, 1-2 M's - numerical, 3 M's - abbreviation, 4 M's - full name"},
        {"w", "Week of year"},
        {"W", "Week of month"},
        {"d", "Day of month"},
        {"D", "Day of year"},
        {"E", "Day of week name, 1-3 E's - abbreviation, 4 E's full name"},
        {"e", "Day of week number"},
    };
    std::ranges::copy(symbols, std::back_inserter(all));
    set_up({formats_combo, info_label, preview_result},
           {"BaseDateFormatWidget", context, std::move(choices), std::move(all)});
}

DateFormatWidget::DateFormatWidget(QWidget* parent)
    : BaseDateFormatWidget(parent, "DateFormatWidget", {{"d.M.y"}, {"dd.MM.y"}, {"yyyy.MM.dd"}}, {})
{
}

Value DateFormatWidget::sample() const
{
    return DAY;
}

LocaleFormat DateFormatWidget::formats() const
{
    return {.date = {get_format()}};
}

DatetimeFormatWidget::DatetimeFormatWidget(QWidget* parent)
    : BaseDateFormatWidget(parent, "DatetimeFormatWidget",
                           {{"d.M.y HH:mm:ss"}, {"dd.MM.y HH:mm:ss"}, {"yyyy.MM.dd HH:mm:ss"}},
                           {{"h", "Hour [1-12]"},
                            {"H", "Hour [0-23]"},
                            {"m", "Minute, 1 or 2 for zero padding"},
                            {"s", "Second, 1 or 2 for zero padding"}})
{
}

Value DatetimeFormatWidget::sample() const
{
    return noon();
}

LocaleFormat DatetimeFormatWidget::formats() const
{
    return {.datetime = {get_format()}};
}

DecimalFormatWidget::DecimalFormatWidget(QWidget* parent) : FormatWidget(parent)
{
    setupUi(this);
    set_up({formats_combo, info_label, preview_result},
           {"DecimalFormatWidget",
            "DecimalFormatWidget",
            {{"Default", ""},
             {"Round to two decimals", "#,##0.00"},
             {"Scientific", "0.00E#0"},
             {"#,##0.00"},
             {"0.00E#0"}},
            {{"0", "Digit"},
             {"1-9", "'1' through '9' indicate rounding."},
             {"@", "Significant digit"},
             {"#", "Digit, zero shows as absent"},
             {".", "Decimal separator"},
             {"-", "Minus sign"},
             {",", "Thousands grouping separator"},
             {"E", "Separates mantissa and exponent in scientific notation"},
             {"+", "Prefix positive exponents with localized plus sign"},
             {";", "Separates positive and negative subpatterns"}}});
    on(thousands_separator_checkbox, &QCheckBox::toggled, this, [this] { update_preview(); });
}

DecimalFormat DecimalFormatWidget::get_format() const
{
    const std::string format = chosen_format();
    return {.format = format.empty() ? std::nullopt : std::optional(format),
            .group_separator = thousands_separator_checkbox->isChecked()};
}

void DecimalFormatWidget::set_format(const DecimalFormat& format)
{
    thousands_separator_checkbox->setChecked(format.group_separator);
    choose_format(format.format.value_or(""));
}

Value DecimalFormatWidget::sample() const
{
    return Decimal("1234.5678");
}

LocaleFormat DecimalFormatWidget::formats() const
{
    return {.decimal = get_format()};
}

}

#include "moc_format_widgets.cpp"
