/*
 * Builds a row of checkable buttons, one for each usual delimiter and a last one that reveals a
 * line for other texts. The "subtype" hint selects the list of choices, and the id of a button is
 * its index in that list, so the id after the last choice means the line. Reading and writing
 * translate between id and delimiter. Text in the line passes through escaped() and unescaped(),
 * so that a tab can be seen and typed.
 */
#include "editor/core/expression/string_literal.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/support/guarded.h"

#include <QButtonGroup>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QToolButton>

#include <map>

namespace tarvik::editor {

namespace {

struct Choice
{
    Value delimiter; // null: found out by itself
    const char *text, *tool_tip;
};

const std::vector<Choice>& choices(const Parameter& parameter)
{
    // Static, because the closures of the control keep a reference to one of these lists.
    static const std::map<std::string, std::vector<Choice>> choices{
        {"separator",
         {{nullptr, "Auto-detect", "Automatically detect the column separator"},
          {",", ",", "Comma - Most common CSV delimiter"},
          {";", ";", "Semicolon - Common in European locales"},
          {"\t", "Tab", "Tab - Used for TSV files"},
          {"|", "|", "Pipe - When data contains commas"},
          {" ", "Space", "Space - Simple delimiter"}}},
        {"decimal",
         {{".", ".", "Decimal point - Commonly used in US locales"},
          {",", ",", "Comma - Commonly used in EU locales"}}},
        {"line-end", {{nullptr, "Auto-detect", "Automatically detect line ending type"}}},
        {"", {}},
    };
    auto found = choices.find(hint(parameter, "subtype").as_text());
    // An unknown subtype gets the empty list, which leaves only the custom button.
    return found == choices.end() ? choices.at("") : found->second;
}

// Users type and see what stands in no line as a script writes it, such as \t.
QString escaped(const std::string& text)
{
    // The literal comes with its quotes, and one is cut off at each end: a tab is printed as '\t',
    // of which the two characters between the quotes remain.
    const QString literal = QString::fromStdString(printed(Value(text)));
    return literal.mid(1, literal.size() - 2);
}

// As typed where it is no complete literal.
std::string unescaped(const QString& typed)
{
    // A text with an apostrophe and no double quote is put in double quotes, as the apostrophe
    // would end the literal otherwise.
    const QString quote = typed.contains('\'') && !typed.contains('"') ? "\"" : "'";
    return text_of_literal(quote + typed + quote).value_or(typed).toStdString();
}

QToolButton* choice_button(const QString& text, const QString& tool_tip)
{
    auto* button = new QToolButton;
    button->setText(text);
    button->setToolTip(tool_tip);
    button->setCheckable(true);
    button->setStyleSheet(
        "QToolButton:checked { background: palette(highlight); color: palette(highlighted-text); }");
    return button;
}

}

// A button for each usual delimiter of a table file, and a line for others.
Control delimiter_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* widget = new QWidget;
    auto* group = new QButtonGroup(widget);
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    const std::vector<Choice>& choices = ::tarvik::editor::choices(parameter);
    // The six separators take the ids 0 to 5, so the custom button gets 6.
    const int other = static_cast<int>(choices.size());
    auto add = [&](const char* text, const char* tool_tip) {
        auto* button = choice_button(T("CsvDelimiterWidget", text), T("CsvDelimiterWidget", tool_tip));
        // The number of buttons so far becomes the id, so they have to be added in the order of
        // the choices.
        group->addButton(button, static_cast<int>(group->buttons().size()));
        layout->addWidget(button);
    };
    for (const Choice& choice : choices)
        add(choice.text, choice.tool_tip);
    add("Custom", "User specified delimiter");

    auto* line = new QLineEdit;
    line->setPlaceholderText(T("CsvDelimiterWidget", "Enter delimiter"));
    line->hide();
    layout->addWidget(line, 1);
    layout->addStretch();
    on(group->button(other), &QToolButton::toggled, line, &QWidget::setVisible);

    return {.widget = widget,
            .read = [=, &choices]() -> Value {
                const int chosen = group->checkedId();
                // The id is -1 while no button is checked, and then the line is read as well.
                return chosen >= 0 && chosen != other ? choices[static_cast<std::size_t>(chosen)].delimiter
                                                      : Value(unescaped(line->text()));
            },
            .write =
                [=, &choices](const Value& value) {
                    // A null value finds the button for auto-detection where the list has one. For
                    // a value that isn't listed, found is the end, whose distance from the start
                    // is just the id of the custom button, so the last line serves both cases: ";"
                    // checks button 2 of the separators.
                    const auto found = std::ranges::find(choices, value, &Choice::delimiter);
                    if (found == choices.end())
                        line->setText(value.is_text() ? escaped(value.as_text()) : QString());
                    group->button(static_cast<int>(found - choices.begin()))->setChecked(true);
                },
            .shows_nothing = true};
}

}
