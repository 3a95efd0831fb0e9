/*
 * Joins a name field and an expression field into one assignment and hands the finished value to
 * its owner by a signal. Each edit and each new result leads to update_confirm, which alone
 * decides from the state of both fields whether the button may be pressed; confirm relies on that.
 * The owner supplies the mapping of variables, which serves the expression as its surroundings and
 * the name field as the list of names already taken. Reading those names and any late evaluation
 * run in the background and report back through callbacks.
 */
#include "editor/ui/expression/variable_assign_widget.h"

#include "editor/core/expression/variable_name.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/data.h"
#include "editor/ui/support/guarded.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

namespace tarvik::editor {

VariableAssignWidget::VariableAssignWidget(QWidget* parent) : QWidget(parent)
{
    auto* equals = new QLabel("=", this);
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(name_ = new VariableDropDown(this, false), 1, Qt::AlignTop);
    layout->addWidget(equals, 0, Qt::AlignTop);
    layout->addWidget(expression_ = new VariableDropDown(this), 2, Qt::AlignTop);
    layout->addWidget(confirm_ = new QPushButton(this), 0, Qt::AlignTop);
    equals->setFixedHeight(name_->line_edit()->height()); // what the fields say below them moves nothing
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum); // it grows with what the fields say
    setFocusProxy(name_);
    // The name field checks its text as an expression too. With its status off, that outcome can't
    // overwrite what check_name writes below the field.
    name_->set_status_enabled(false);
    name_->set_llm_view_visibility(false);
    retranslate();
    update_confirm();

    on(name_, &VariableDropDown::text_changed, this, &VariableAssignWidget::check_name);
    on(expression_, &VariableDropDown::text_changed, this, &VariableAssignWidget::update_confirm);
    on(expression_, &VariableDropDown::status_updated, this, &VariableAssignWidget::update_confirm);
    // The expression field emits this when it loses focus; the owner can answer with
    // update_auto_completer_variables.
    on(expression_, &VariableDropDown::update_variables, this, &VariableAssignWidget::update_variables);
    // click() does nothing on a disabled button, so Enter is bound by the same conditions as the
    // mouse.
    on(expression_, &VariableDropDown::enter_key_pressed, confirm_, &QPushButton::click);
    on(confirm_, &QPushButton::clicked, this, &VariableAssignWidget::confirm);
}

void VariableAssignWidget::retranslate()
{
    name_->set_placeholder(T("VariableAssignWidget", "Variable Name"));
    confirm_->setText(T("VariableAssignWidget", "Confirm"));
}

void VariableAssignWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QWidget::changeEvent(event);
}

// An invalid name is an error and blocks the button; a known one gets a note only, so an existing
// variable can be assigned again. Spaces around the name don't count, and an empty field shows no
// message.
void VariableAssignWidget::check_name()
{
    const QString name = name_->raw_text().trimmed();
    const bool is_invalid = !name.isEmpty() && !is_variable_name(name);
    const bool is_known = known_names_.contains(name.toStdString());
    if (is_invalid)
        name_->set_status_text(
            T("VariableAssignWidget",
              "Invalid variable name. Use letters, digits, and underscores; must not start "
              "with a digit or be a Python keyword."),
            StatusLabelStyleState::ERROR);
    else if (is_known)
        name_->set_status_text(T("VariableAssignWidget", "A variable with this name already exists."));
    name_->set_status_visibility(is_invalid || is_known);
    update_confirm();
}

void VariableAssignWidget::update_confirm()
{
    // The result is empty from an edit until its check is done, so the button stays off for that
    // time.
    const std::optional<ExpressionResult>& result = expression_->result();
    confirm_->setEnabled(is_variable_name(name_->raw_text().trimmed()) && !expression_->text().isEmpty() &&
                         result && result->success);
}

// What was shown is what the variable gets, also for "now" and "random". Where finding out could have changed
// something, the expression is worked out only here.
void VariableAssignWidget::confirm()
{
    // Reached through the button only, so a successful result is there to dereference. The name is
    // taken now, and edits made during the evaluation don't change which variable is set.
    const QString name = name_->raw_text();
    if (expression_->result()->value) {
        Q_EMIT set_variable_signal(name, *expression_->result()->value);
        return;
    }
    confirm_->setEnabled(false);
    evaluation_.run(
        [expression = expression_->text().toStdString(), variables = variables_] {
            return evaluate(expression, variables ? *variables : dict_of({}));
        },
        [this, name](const PyRef& value) {
            update_confirm();
            Q_EMIT set_variable_signal(name, value);
        },
        [this](std::exception_ptr failure) {
            update_confirm();
            // An exception_ptr can't be read directly; it has to be thrown again to get at its
            // message.
            try {
                std::rethrow_exception(failure);
            } catch (const std::exception& error) {
                set_status_error(error.what());
            }
        });
}

Value VariableAssignWidget::get_edit_value() const
{
    ValueMap assignment =
        values::new_assignment(name_->raw_text().toStdString(), expression_->text().toStdString());
    // The list holds one entry even when the prompt is empty, while set_edit_value also accepts an
    // empty list and reads just the first entry.
    assignment["prompts"] = ValueList{expression_->get_llm_prompt().toStdString()};
    return assignment;
}

void VariableAssignWidget::set_edit_value(const Value& assignment)
{
    name_->set_raw_text(QString::fromStdString(assignment["name"].as_text()));
    expression_->set_text(QString::fromStdString(assignment["expression"].as_text()));
    const ValueList& prompts = assignment["prompts"].as_list();
    expression_->set_llm_prompt(prompts.empty() ? QString()
                                                : QString::fromStdString(prompts.front().as_text()));
    // The setters above emit no text_changed, so the name's message and the button have to be
    // brought up to date by hand.
    check_name();
}

void VariableAssignWidget::set_cloud_client(std::shared_ptr<CloudClient> client)
{
    expression_->set_cloud_client(std::move(client));
}

void VariableAssignWidget::set_view_visibility(bool show_confirm_button, bool llm_button)
{
    confirm_->setVisible(show_confirm_button);
    if (!llm_button)
        expression_->set_llm_view_visibility(false);
}

void VariableAssignWidget::update_auto_completer_variables(const PyRef& variables)
{
    variables_ = variables;
    expression_->set_variables(variables);
    // The expression has its variables at once, but the names arrive later. A name typed meanwhile
    // may turn out to be taken, hence the new check_name in the callback.
    reading_.run(
        [variables] {
            std::set<std::string> names;
            PyIteration iteration(variables);
            for (PyRef name; iteration.next(name);)
                names.insert(name.text());
            return names;
        },
        [this](std::set<std::string> names) {
            known_names_.merge(names);
            check_name();
        });
}

void VariableAssignWidget::set_status_error(const QString& text)
{
    expression_->set_status_text(text, StatusLabelStyleState::ERROR);
    // The line may be hidden at this point. The message stays until the next check of the
    // expression draws over it or hides it.
    expression_->set_status_visibility(true);
}

}

#include "moc_variable_assign_widget.cpp"
