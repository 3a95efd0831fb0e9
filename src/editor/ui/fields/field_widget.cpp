/*
 * Joins the control of a parameter with two toggles, VAR for an expression and NIL for no value,
 * to a field that takes and gives a ParameterValue. set_value() switches the toggles, fills the
 * part that belongs to them and remembers the value together with state(). get_value() returns
 * that same value while the state is unchanged, and otherwise builds one from what is shown. The
 * toggles' signals swap the visible parts, and a note below tells of errors and of variables in
 * plain text.
 */
#include "editor/ui/fields/field_widget.h"

#include "editor/core/expression/advice.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/secret_store.h"
#include "editor/ui/expression/variable_drop_down.h"
#include "editor/ui/fields/field_label.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/pasted_text.h"
#include "editor/ui/support/tab_order.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/robot/waiting.h"

#include <QLabel>
#include <QLineEdit>
#include <QTextEdit>
#include <QToolButton>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

constexpr const char *VARIABLE_COLOR = "#e75f18", *NIL_COLOR = "#cc5ceb";

QToolButton* toggle(const char* text, const char* color, const QString& tool_tip, bool is_offered)
{
    auto* button = new QToolButton;
    button->setText(text);
    button->setToolTip(tool_tip);
    button->setCheckable(true);
    button->setFixedHeight(field_height());
    button->setStyleSheet(QString("QToolButton:checked { background: %1; color: white; }").arg(color));
    // Only hidden, not left out: a given value may need the toggle all the same, and then it is
    // shown.
    if (!is_offered)
        button->hide();
    return button;
}

// What the control shows of it.
Value plain(const ParameterValue& value)
{
    if (&value.type() == &values::implicit_wait())
        return AnyMember{&enum_type(IMPLICIT_WAIT), 0};
    // When no secret is found an empty one takes its place, so the control still gets a secret and
    // not the text of the entry.
    if (&value.type() == &values::vault_entry() && !value.is_null())
        return Value(find_secret(value.value().as_text()).value_or(Secret("")));
    // A hidden text may have been read before the vault of its project was there.
    if (const ParameterValue* key = value.fields().find("vault_key"))
        return Value(find_secret(key->value().as_text()).value_or(value.value().as_secret()));
    return value.value();
}

OutputWrapper as_text_of(const std::string& locale, const LocaleFormat& formats)
{
    // Locale and formats are captured by value, so the wrapper can be called without the context.
    return [locale, formats = to_value(formats)](const PyRef& value) {
        return PyRef::imported("tarvik_editor.support", "format_to_locale")
            .call({value}, {{"locale_name", Value(locale)}, {"locale_formats", formats}});
    };
}

}

FieldWidget::FieldWidget(const Parameter& parameter, ParameterWidgetContext& context, int level)
    : parameter_(parameter), context_(context), control_(make_control(parameter, context)),
      variable_toggle_(toggle("VAR", VARIABLE_COLOR, T("FieldWidget", "Use an expression with variables"),
                              parameter.variable)),
      nil_toggle_(toggle("NIL", NIL_COLOR, T("FieldWidget", "Leave without a value"), offers_nothing())),
      note_(new QLabel)
{
    // findChildren() leaves out the widget itself, so a control that is a line edit is added
    // below.
    QList<QLineEdit*> lines = control_.widget->findChildren<QLineEdit*>();
    if (auto* line = qobject_cast<QLineEdit*>(control_.widget))
        lines << line;
    std::ranges::for_each(lines, keep_pasted_text_in_one_line);
    note_->setTextFormat(Qt::PlainText);
    note_->setWordWrap(true);
    note_->setStyleSheet(style_sheet(StatusLabelStyleState::NOTE));
    note_->hide();

    lay_out(level);
    on(variable_toggle_, &QToolButton::toggled, this, &FieldWidget::show_part);
    // A click sends toggled before clicked, so show_part() has already made the expression input
    // when take_text_over() uses it. It hangs on clicked because setChecked() in set_value() sends
    // toggled too, and a given value must not be mixed with old text.
    on(variable_toggle_, &QToolButton::clicked, this, &FieldWidget::take_text_over);
    // Disabling leaves the content in the control, so it is there again when NIL is switched off.
    on(nil_toggle_, &QToolButton::toggled, control_.widget, &QWidget::setDisabled);
    if (parameter.variable) {
        for (QLineEdit* edit : lines)
            on(edit, &QLineEdit::textChanged, this, &FieldWidget::note_variable);
        if (auto* area = qobject_cast<QTextEdit*>(control_.widget))
            on(area, &QTextEdit::textChanged, this, &FieldWidget::note_variable);
    }
    // The focus goes on to the focus proxy, which show_part() sets to the visible part.
    for (QToolButton* toggle : {variable_toggle_, nil_toggle_})
        on(toggle, &QToolButton::clicked, this, [this] { setFocus(); }); // the user goes on there
}

void FieldWidget::lay_out(int level)
{
    auto* line = new QHBoxLayout;
    line->setSpacing(4);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    layout->addLayout(line);
    // A large control has its label in the first line, with the toggles at the right end; for
    // others the control itself stands there.
    if (control_.is_large) {
        line->addWidget(new FieldLabel(parameter_, level));
        line->addStretch();
        auto* indented = new QHBoxLayout;
        indented->setContentsMargins(FieldLabel::INDENTATION, 0, 0, 0);
        indented->addWidget(control_.widget);
        layout->addLayout(indented, 1);
    } else
        line->addWidget(control_.widget, 1, Qt::AlignTop);
    line->addWidget(nil_toggle_, 0, Qt::AlignTop);
    line->addWidget(variable_toggle_, 0, Qt::AlignTop);
    layout->addWidget(note_);

    // Controls of one line, such as a combo box, get the height that labels and toggles have.
    if (control_.widget->sizePolicy().verticalPolicy() == QSizePolicy::Fixed)
        control_.widget->setFixedHeight(field_height());
    setSizePolicy(QSizePolicy::Preferred,
                  grows(*control_.widget) ? QSizePolicy::Expanding : QSizePolicy::Preferred);
    setFocusProxy(control_.widget);
}

// Makes the input at the first call and returns the same one from then on, so fields that never
// hold an expression do without it.
VariableDropDown& FieldWidget::expression()
{
    if (expression_)
        return *expression_;
    expression_ = make_expression_input(context_);
    if (hint(parameter_, "view_variable_as") == Value("localized_str"))
        expression_->set_output_wrapper(as_text_of(context_.locale_name, context_.locale_formats));
    expression_->set_secret(hint(parameter_, "default_secret_state").truth());
    auto* layout = static_cast<QVBoxLayout*>(this->layout());
    // Below the label line for a large control, and otherwise in the first line, right after the
    // control it takes turns with.
    if (control_.is_large)
        layout->insertWidget(1, expression_);
    else
        static_cast<QHBoxLayout*>(layout->itemAt(0)->layout())->insertWidget(1, expression_, 1);
    // Tab follows the order in which widgets were made, and this one comes later than its
    // neighbours.
    insert_into_tab_order({expression_}, variable_toggle_);
    return *expression_;
}

void FieldWidget::show_part()
{
    const bool is_expression = variable_toggle_->isChecked();
    // A checked NIL stays visible even where the parameter doesn't offer it, since the user could
    // not switch it off otherwise.
    nil_toggle_->setVisible((offers_nothing() || nil_toggle_->isChecked()) && !is_expression);
    control_.widget->setVisible(!is_expression);
    // Doesn't make an input just to hide it. This has to run before the focus proxy is set, which
    // reads expression_.
    if (is_expression || expression_)
        expression().setVisible(is_expression);
    setFocusProxy(is_expression ? static_cast<QWidget*>(expression_) : control_.widget);
    note_variable();
}

// Copies the control's text when VAR has just been switched on, but only into an empty input, and
// only if the text mentions a variable.
void FieldWidget::take_text_over()
{
    const Value content = control_.read();
    if (!variable_toggle_->isChecked() || !expression_->raw_text().isEmpty() || !content.is_text())
        return;
    if (const QString text = QString::fromStdString(content.as_text()); mentioned_variable(text))
        expression_->set_raw_text(text);
}

void FieldWidget::note_variable()
{
    // With VAR on, null stands in for the content, which makes the note disappear.
    const Value content = variable_toggle_->isChecked() ? Value() : control_.read();
    const auto variable =
        content.is_text() ? mentioned_variable(QString::fromStdString(content.as_text())) : std::nullopt;
    if (variable)
        note_->setText(fill(T("FieldWidget", "This is only a text. For the value of {variable}, click VAR."),
                            {{"variable", *variable}}));
    note_->setVisible(variable.has_value());
}

void FieldWidget::set_value(const ParameterValue& value)
{
    const bool is_expression = values::is_variable(value);
    given_ = value;
    // Comes before the filling, because show_content() may put an error into the note.
    note_->hide();
    variable_toggle_->setChecked(is_expression);
    if (is_expression)
        show_expression(value);
    else
        show_content(value);
    // Taken last, because a control may read back something else than was written to it. Only a
    // change after this point counts as an edit.
    state_when_given_ = state();
}

void FieldWidget::show_expression(const ParameterValue& value)
{
    variable_toggle_->show(); // the way out, also where the parameter doesn't offer it
    expression().set_text(QString::fromStdString(value.value().as_text()));
    auto* prompt = value.fields().find("prompt");
    // Set without a prompt too, so that the one of an earlier value doesn't stay.
    expression().set_llm_prompt(prompt ? QString::fromStdString(prompt->value().as_text()) : QString());
}

void FieldWidget::show_content(const ParameterValue& value)
{
    // A control that shows nothing by itself is written the null; for others NIL stands for it,
    // and the control is not written.
    const bool is_nothing = value.is_null() && !control_.shows_nothing;
    nil_toggle_->setChecked(is_nothing);
    if (is_nothing)
        return nil_toggle_->show(); // as above
    // A failure ends in the note and not at the caller. The state is still taken afterwards, so
    // get_value() returns the given value until something is edited.
    try {
        control_.write(plain(value)); // which the password store may refuse to tell
    } catch (const std::exception& error) {
        note_->setText(QString::fromUtf8(error.what()));
        note_->show();
    }
}

Value FieldWidget::state() const
{
    if (variable_toggle_->isChecked())
        return ValueList{"variable", expression_->text().toStdString(),
                         expression_->get_llm_prompt().toStdString()};
    // The list around the content keeps a text "nothing" in the control apart from NIL, and with
    // its single entry it can't equal the three of an expression.
    return nil_toggle_->isChecked() ? Value("nothing") : Value(ValueList{control_.read()});
}

// A text that was stored in the clear, where the field keeps secrets by now.
bool FieldWidget::hides_given_text() const
{
    // Returning the given value would keep the text in the clear, so get_value() builds a hidden
    // text even where nothing was edited.
    const bool was_clear =
        given_->content() && given_->value().is_text() && &given_->type() != &values::vault_entry();
    return was_clear && !variable_toggle_->isChecked() && control_.read().is(Value::Kind::secret);
}

ParameterValue FieldWidget::get_value() const
{
    // The check of given_ has to be first, since hides_given_text() dereferences it.
    if (given_ && state() == state_when_given_ && !hides_given_text())
        return *given_;
    if (variable_toggle_->isChecked()) {
        const QString script = expression_->text();
        if (script.trimmed().isEmpty() && parameter_.type == &values::text())
            return typed(script.toStdString()); // which nobody could calculate, but is a text
        return values::variable(script.toStdString(), expression_->get_llm_prompt().toStdString());
    }
    return nil_toggle_->isChecked() ? ParameterValue() : typed(control_.read());
}

ParameterValue FieldWidget::typed(Value content) const
{
    if (content.is_null())
        return ParameterValue();
    // Secrets are settled before the parameter's type is asked, so they become hidden texts
    // whatever that type accepts.
    if (content.is(Value::Kind::secret))
        return values::hidden_text(content.as_secret());
    if (parameter_.type && parameter_.type->accepts(content))
        return {*parameter_.type, std::move(content)};
    // Reached without a type, or with content the type doesn't accept; the value then depends on
    // the content alone.
    return wrap_value(content);
}

}
