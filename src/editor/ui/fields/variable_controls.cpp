/*
 * Builds the controls for fields that deal with variables: expressions, names for results and
 * assignments. The three expression controls share one input and differ in what it is told to look
 * for. Names go into a line that drops dollar signs, and where the context has variables, a notice
 * below that line looks each new text up among them. Without variables the controls still work,
 * but with nothing to suggest or look up.
 */
#include "editor/core/python/evaluator.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/expression/preview_dialog.h"
#include "editor/ui/expression/variable_assign_widget.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/support/guarded.h"

#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

namespace tarvik::editor {

VariableDropDown* make_expression_input(const ParameterWidgetContext& context)
{
    auto* input = new VariableDropDown;
    input->set_cloud_client(context.cloud_client);
    if (context.variables)
        input->set_variables(*context.variables);
    return input;
}

// Expressions have a dollar sign before the name of a variable. Whoever types it here too means the same
// name.
QLineEdit* make_variable_name_input()
{
    auto* line = new QLineEdit;
    // This signal comes from the user's typing and not from setText, so the correction below
    // doesn't call itself. Names set by the program keep their dollar signs.
    on(line, &QLineEdit::textEdited, line, [line](QString text) {
        if (!text.contains('$'))
            return;
        // Taken before setText, which moves the cursor to the end. The new place is the number of
        // characters before the cursor that remain: with "my$name" and the cursor at 3, "my$"
        // shrinks to "my" and the cursor goes to 2.
        const qsizetype place = text.left(line->cursorPosition()).remove('$').size();
        line->setText(text.remove('$'));
        line->setCursorPosition(static_cast<int>(place));
    });
    return line;
}

// An expression that the block evaluates in its own way.
Control expression_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    auto* input = make_expression_input(context);
    input->set_placeholder(placeholder(parameter));
    return {.widget = input,
            .read = [=] { return input->text().toStdString(); },
            .write = [=](const Value& value) { input->set_text(QString::fromStdString(value.as_text())); }};
}

// One that must be true or false.
Control condition_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    // The cast relies on expression_control putting the drop-down itself into the control. If that
    // ever wraps it in another widget, this function and variable_control must change too.
    Control control = expression_control(parameter, context);
    static_cast<VariableDropDown*>(control.widget)->set_wanted(VariableDropDown::Wanted::CONDITION);
    return control;
}

// One that holds what is worked on: the rows of a loop, an e-mail.
Control variable_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    Control control = expression_control(parameter, context);
    static_cast<VariableDropDown*>(control.widget)->set_wanted(VariableDropDown::Wanted::VARIABLE);
    return control;
}

namespace {

// Says that a variable has a name already, with a way to look at its value.
class VariableNotice final : public QWidget
{
public:
    // Starts hidden and appears when look_for finds the name.
    explicit VariableNotice(PyRef variables) : variables_(std::move(variables))
    {
        auto* text = new QLabel(T("VariableNoticeWidget", "A variable with this name already exists."));
        text->setStyleSheet("color: #d88a00; font-size: 11px;");
        text->setWordWrap(true);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins({});
        layout->setSpacing(0);
        layout->addWidget(text);
        layout->addWidget(value_ = new ExpandPreviewButton(this));
        hide();
    }

    // Works in two steps. The first has its own copies of the variables and the name and leaves
    // the widget alone; the second takes the result and updates the widget. Blanks around the name
    // don't count, so " total " finds "total".
    void look_for(const QString& name)
    {
        looking_.run(
            [variables = variables_, name = name.trimmed().toStdString()] {
                // Asks first whether the name is there, so an unknown one gives an empty result
                // instead of a failed lookup.
                const bool exists = variables.attribute("__contains__").call({Value(name)}).truth();
                return exists ? std::optional(variables[Value(name)]) : std::nullopt;
            },
            [this](const std::optional<PyRef>& found) {
                // The text of the value is made when the preview asks for it, not at each change
                // of the name. If nothing is found, the former preview stays set but is hidden
                // along with the notice.
                if (found)
                    value_->set_preview([found] { return full_text(*found); });
                setVisible(found.has_value());
            });
    }

private:
    const PyRef variables_;
    ExpandPreviewButton* value_;
    Background looking_{this};
};

}

// A name for a result. Below it stands when a variable has that name already.
Control variable_name_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    auto* widget = new QWidget;
    QLineEdit* line = make_variable_name_input();
    line->setPlaceholderText(placeholder(parameter));
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    layout->addWidget(line);
    // Focus given to the container goes on to the line.
    widget->setFocusProxy(line);
    if (context.variables) {
        auto* notice = new VariableNotice(*context.variables);
        layout->addWidget(notice);
        // Unlike textEdited, this signal also follows setText, so a name that is written into the
        // control is looked up as well.
        on(line, &QLineEdit::textChanged, notice, &VariableNotice::look_for);
    }
    return {.widget = widget,
            .read = [=] { return line->text().toStdString(); },
            .write = [=](const Value& value) { line->setText(QString::fromStdString(value.as_text())); }};
}

Control assignment_control(const Parameter&, ParameterWidgetContext& context)
{
    auto* input = new VariableAssignWidget;
    input->set_view_visibility(false);
    input->set_cloud_client(context.cloud_client);
    if (context.variables)
        input->update_auto_completer_variables(*context.variables);
    return {.widget = input,
            .read = [=] { return input->get_edit_value(); },
            .write = [=](const Value& value) { input->set_edit_value(value); },
            .is_large = true};
}

}
