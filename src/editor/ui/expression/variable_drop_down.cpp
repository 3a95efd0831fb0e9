/*
 * Lets users type an expression and tells them below the field what it is worth or what is wrong
 * with it. An edit drops the old result and starts a zero timer; the check then runs in the
 * background, and its outcome goes to the highlighter, the status line, the completer's popup and,
 * by a signal, the owner. Text set by the program takes the same path but isn't announced as an
 * edit. The public class mostly passes calls on to Parts, which holds the widgets and the state
 * that the checks share.
 */
#include "editor/ui/expression/variable_drop_down.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/expression/advice.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/expression/llm_compact_widget.h"
#include "editor/ui/expression/preview_dialog.h"
#include "editor/ui/expression/smart_completer.h"
#include "editor/ui/expression/syntax_highlighter.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/tinted_icons.h"

#include <QApplication>
#include <QClipboard>
#include <QEvent>
#include <QPushButton>
#include <QScrollBar>
#include <QShortcut>
#include <QTimer>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

constexpr int LONGEST_TEXT = 64, LONGEST_ADVICE = 160; // in the status line

}

struct VariableDropDown::Parts : QObject
{
    Parts(VariableDropDown* owner, bool has_completer);

    void add_scroll_bar();
    void add_completer(Qt::FocusReason reason);
    void set_text(const QString& text);
    void on_text_change();
    void check();
    void show_check();
    QString mistake() const;
    QString hint() const;
    void open_llm_popup();
    void set_texts();

    // Has to stay declared before `background`, whose initializer reads it.
    VariableDropDown* const owner;
    LineEditPlainText* line_edit;
    QPushButton* llm_button;
    SyntaxHighlighter* highlighter;
    StatusLabel* status;
    ExpandPreviewButton* expand;
    SmartCompleter* completer = nullptr;

    QString known_text;               // the last one that the owner was told of
    QString given_script, given_text; // what `set_text` got, and how it shows
    std::optional<PyRef> variables;
    OutputWrapper wrapper;
    // `outcome` survives an edit, so the status can be drawn again for a new language or secrecy;
    // `result` is emptied by each edit, so that nobody takes an old value for the present text.
    std::optional<ExpressionCheck> outcome;
    std::optional<ExpressionResult> result;
    std::shared_ptr<CloudClient> cloud_client;
    QString llm_prompt;
    bool is_secret = false, is_status_enabled = true;
    Wanted wanted = Wanted::ANYTHING;
    bool is_outdated = false; // what is being checked

    QTimer check_timer;
    Background background{owner};
};

VariableDropDown::Parts::Parts(VariableDropDown* owner, bool has_completer) : owner(owner)
{
    auto* layout = new QVBoxLayout(owner);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    auto* row = new QHBoxLayout;
    row->setSpacing(2);
    row->addWidget(line_edit = new LineEditPlainText(owner), 1);
    row->addWidget(llm_button = new QPushButton(owner), 0, Qt::AlignTop);
    layout->addLayout(row);
    llm_button->setIcon(get_themed_icon(Rc_IconsPaths::BUBBLE_TEXT));
    llm_button->setFixedSize(30, 30);
    llm_button->setEnabled(false);
    // Adds to the owner's layout, so it has to come after the layout exists and before the status
    // label, to sit right under the field.
    add_scroll_bar();
    layout->addWidget(status = new StatusLabel(owner));
    layout->addWidget(expand = new ExpandPreviewButton(owner));
    highlighter = new SyntaxHighlighter(line_edit->document());
    owner->setFocusProxy(line_edit);

    check_timer.setSingleShot(true);
    on(&check_timer, &QTimer::timeout, this, &Parts::check);
    on(line_edit, &QTextEdit::textChanged, this, &Parts::on_text_change);
    // Leaving the field asks for fresh variables, and when the owner sets them the text is checked
    // again.
    on(line_edit, &LineEditPlainText::focus_out, owner, &VariableDropDown::update_variables);
    on(line_edit, &LineEditPlainText::enter_key_pressed, owner, &VariableDropDown::enter_key_pressed);
    on(llm_button, &QPushButton::clicked, this, &Parts::open_llm_popup);
    if (has_completer)
        on(line_edit, &LineEditPlainText::focus_in, this, &Parts::add_completer);
}

// With the first focus, as a dialog may have twenty such fields.
void VariableDropDown::Parts::add_completer(Qt::FocusReason reason)
{
    if (completer)
        return;
    completer = new SmartCompleter(line_edit);
    completer->set_variables(variables);
    // The focus that led here came before the completer existed, so it is passed on by hand.
    completer->follow_focus(reason);
    on(owner, &VariableDropDown::text_changed, completer, &SmartCompleter::follow_text);
    auto* ask = new QShortcut(QKeyCombination(Qt::CTRL, Qt::Key_Space), owner);
    // Limits the keys to the field with the focus; otherwise several fields in one window would
    // claim the same shortcut.
    ask->setContext(Qt::WidgetWithChildrenShortcut);
    on(ask, &QShortcut::activated, completer, &SmartCompleter::suggest);
}

// Where the text is longer than the field.
void VariableDropDown::Parts::add_scroll_bar()
{
    QScrollBar* hidden = line_edit->horizontalScrollBar();
    auto* shown = new QScrollBar(Qt::Horizontal, owner);
    shown->setStyleSheet(STYLE_SCROLLBAR);
    shown->hide();
    owner->layout()->addWidget(shown);
    on(hidden, &QScrollBar::rangeChanged, shown, [=](int minimum, int maximum) {
        shown->setRange(minimum, maximum);
        // The page step sets the length of the handle: with a range of 0 to 100 and a page of 300,
        // it fills three quarters of the bar.
        shown->setPageStep(hidden->pageStep());
        shown->setVisible(maximum > 0);
    });
    on(hidden, &QScrollBar::valueChanged, shown, &QScrollBar::setValue);
    // The two bars drive each other without going round in circles, since setValue emits nothing
    // when the value stays the same.
    on(shown, &QScrollBar::valueChanged, hidden, &QScrollBar::setValue);
}

void VariableDropDown::Parts::set_text(const QString& text)
{
    // Keeps on_text_change from taking this for an edit by the user. The highlighter listens to
    // the document, not to the field, and still colours the text.
    const QSignalBlocker quiet(line_edit);
    line_edit->setText(text);
    // Read back from the field, as later comparisons are made with what it returns.
    known_text = line_edit->text();
    result.reset();
    check_timer.start(0); // the owner may be about to set the variables
}

void VariableDropDown::Parts::on_text_change()
{
    if (std::exchange(known_text, line_edit->text()) == known_text)
        return; // it got other colours
    // Must come before the signal: listeners such as a confirm button look at the result right
    // away and have to find none.
    result.reset();
    check_timer.start(0);
    Q_EMIT owner->text_changed();
}

// One at a time, so that typing in front of a slow expression doesn't pile them up.
void VariableDropDown::Parts::check()
{
    // A request during a running check only leaves this mark. If "1" is being checked while the
    // user types "+" and "2", the callback drops the outcome for "1" and goes straight to "1+2".
    is_outdated = background.is_running();
    if (is_outdated)
        return;
    background.run(
        [text = known_text, script = owner->text(), variables = variables, wrapper = wrapper] {
            return std::pair(text, check_expression(text, script, variables, wrapper));
        },
        [this](std::pair<QString, ExpressionCheck> found) {
            // The text alone isn't enough to tell: new variables or a new wrapper can make an
            // outcome outdated while the text is the same.
            if (found.first != known_text || is_outdated)
                return check();
            outcome = std::move(found.second);
            result = outcome->result;
            highlighter->set_error(!result->success);
            show_check();
        });
}

// Draws the last outcome, which must exist. It also serves to redraw without a new check, and then
// emits status_updated again.
void VariableDropDown::Parts::show_check()
{
    Q_EMIT owner->status_updated();
    const auto& [result, type, text, wrapper_error] = *outcome;
    const bool is_masked = is_secret || result.is_secret;
    QString shown =
        QString::fromStdString(result.success ? shortened(text.toStdString(), LONGEST_TEXT)
                                              : shortened(result.error.toStdString(), LONGEST_ADVICE));
    // Errors are masked too, as they may quote the value. The mask has a fixed length and so
    // doesn't give away that of the text. An empty text stays empty, so that the line can still be
    // hidden below.
    if (is_masked && !shown.isEmpty())
        shown = SECRET_MASK;
    // Comes before the test of is_status_enabled, so the popup shows the result even where the
    // status line is switched off.
    if (completer)
        completer->popup().set_result(shown, result.success);
    if (!is_status_enabled)
        return;
    // Takes precedence over the result, because a text that was meant otherwise can still be
    // calculated without an error.
    if (const QString mistake = this->mistake(); !mistake.isEmpty()) {
        owner->set_status_text(mistake, StatusLabelStyleState::ERROR);
        return owner->set_status_visibility(true);
    }
    if (shown.isEmpty())
        return owner->set_status_visibility(false);

    const QString type_name = get_python_type_display_name(type.toStdString()), hint = this->hint();
    const QString next_line = hint.isEmpty() ? hint : "\n" + hint;
    if (!result.success)
        owner->set_status_text(fill(T("VariableDropDown", "Note: {text}"), {{"text", shown}}) + next_line);
    else if (wrapper_error.isEmpty() || is_masked)
        owner->set_status_text(fill(T("VariableDropDown", "Result ({type}): {value!r}"),
                                    {{"type", type_name}, {"value", shown}}) +
                                   next_line,
                               hint.isEmpty() ? StatusLabelStyleState::SUCCESS : StatusLabelStyleState::NOTE);
    else
        owner->set_status_text(fill(T("VariableDropDown", "Result ({type}): {value!r}\n{error}"),
                                    {{"type", type_name}, {"value", shown}, {"error", wrapper_error}}),
                               StatusLabelStyleState::ERROR);
    // Has to follow set_status_text, which clears the preview. The full text is produced only when
    // the preview asks for it, from a value that the lambda holds.
    if (result.value && !is_masked)
        expand->set_preview([value = *result.value] { return full_text(value); });
    owner->set_status_visibility(true);
}

// What a text as it stands can't mean.
QString VariableDropDown::Parts::mistake() const
{
    if (const auto number = with_decimal_points(known_text))
        return fill(T("VariableDropDown", "Numbers are calculated with a point: {text}"),
                    {{"text", *number}});
    const auto variable = wanted == Wanted::VARIABLE ? meant_as_variable(known_text) : std::nullopt;
    // An empty suggestion means that the text is wrong here but offers no name to build on, so a
    // general example is shown instead.
    if (variable)
        return fill(T("VariableDropDown", "This is only a text. Type a variable, as in {text}"),
                    {{"text", variable->isEmpty() ? "$items" : *variable}});
    const auto condition = wanted == Wanted::CONDITION ? meant_as_condition(known_text) : std::nullopt;
    if (!condition)
        return {};
    return condition->isEmpty()
               ? T("VariableDropDown",
                   "This is a text, so it is always true. Compare something: $status == open")
               : fill(T("VariableDropDown", "This is a text, so it is always true. Did you mean {text}?"),
                      {{"text", *condition}});
}

// For what may have been meant in another way.
QString VariableDropDown::Parts::hint() const
{
    const auto text = wanted == Wanted::ANYTHING ? meant_as_text(known_text) : std::nullopt;
    return text ? fill(T("VariableDropDown", "This is calculated. For the text, type it in quotes: {text}"),
                       {{"text", *text}})
                : QString();
}

void VariableDropDown::Parts::set_texts()
{
    llm_button->setToolTip(T("VariableDropDown", "Use AI to generate expression"));
    if (outcome)
        show_check();
}

// It closes when the user clicks elsewhere; what was typed there stays with the field.
void VariableDropDown::Parts::open_llm_popup()
{
    auto* popup = new LLMCompactWidget(cloud_client, variables.value_or(dict_of({})), owner);
    popup->setWindowFlags(Qt::Popup | Qt::FramelessWindowHint);
    popup->setAttribute(Qt::WA_DeleteOnClose);
    // Filled in before updated_prompt is connected, so the stored prompt isn't written back to
    // itself.
    popup->txtPrompt->setPlainText(llm_prompt);
    on(popup, &LLMCompactWidget::updated_prompt, this,
       [this](const QString& prompt) { llm_prompt = prompt; });
    on(popup, &LLMCompactWidget::copied, this,
       [](const QString& expression) { QApplication::clipboard()->setText(expression); });
    on(popup, &LLMCompactWidget::expression_generated, this, [this, popup](const QString& expression) {
        popup->close();
        // Signals aren't blocked here, so a generated expression counts as an edit: it is
        // announced and checked like typed text.
        line_edit->setText(expression);
    });
    // Opens 5 pixels below the field, twice as wide but at most 400: a field of 150 gives 300, one
    // of 300 gives 400.
    popup->setGeometry(QRect(line_edit->mapToGlobal(QPoint(0, line_edit->height() + 5)),
                             QSize(std::min(400, 2 * line_edit->width()), 350)));
    popup->show();
    popup->txtPrompt->setFocus();
}

// While Parts is being built, `parts_` is not set yet, so its constructor must not call methods of
// the owner that go through it.
VariableDropDown::VariableDropDown(QWidget* parent, bool enable_autocomplete)
    : QWidget(parent), parts_(new Parts(this, enable_autocomplete))
{
    parts_->set_texts();
}

// Defined here because unique_ptr needs the complete type of Parts to delete it.
VariableDropDown::~VariableDropDown() = default;

QString VariableDropDown::text() const
{
    const QString text = raw_text();
    // Going to the display form and back might spell a script differently, so an untouched text
    // returns the script that was given. If the user changes it and then restores it exactly, that
    // script comes back as well.
    return text == parts_->given_text ? parts_->given_script : to_python(text);
}

void VariableDropDown::set_text(const QString& script)
{
    parts_->given_script = script;
    parts_->set_text(to_display(script));
    // Read back after setting, as `text` compares with what the field returns. The check can't run
    // in between, since its timer waits for the event loop.
    parts_->given_text = raw_text();
}

QString VariableDropDown::raw_text() const
{
    return parts_->line_edit->text();
}

void VariableDropDown::set_raw_text(const QString& text)
{
    // Forgets the earlier script, which would otherwise be returned if this text happened to look
    // the same.
    parts_->given_script.clear();
    parts_->given_text.clear();
    parts_->set_text(text);
}

void VariableDropDown::set_variables(const PyRef& variables)
{
    parts_->variables = variables;
    if (parts_->completer)
        parts_->completer->set_variables(variables);
    // The same text may now be worth something else. Several setters called in a row restart one
    // timer and so lead to a single check.
    parts_->check_timer.start(0);
}

void VariableDropDown::set_output_wrapper(OutputWrapper wrapper)
{
    parts_->wrapper = std::move(wrapper);
    parts_->check_timer.start(0);
}

void VariableDropDown::set_secret(bool is_secret)
{
    parts_->is_secret = is_secret;
    if (parts_->outcome)
        parts_->show_check();
}

void VariableDropDown::set_wanted(Wanted wanted)
{
    // Starts no check, as the value of the text doesn't depend on it; it affects the advice when
    // the status is next drawn, and `refusal` at once.
    parts_->wanted = wanted;
}

QString VariableDropDown::refusal() const
{
    // A text that came from set_text and wasn't changed is never refused, even if it would count
    // as a mistake when typed.
    return raw_text() == parts_->given_text ? QString() : parts_->mistake();
}

const std::optional<ExpressionResult>& VariableDropDown::result() const
{
    return parts_->result;
}

void VariableDropDown::set_status_text(const QString& text, StatusLabelStyleState style)
{
    parts_->status->setText(text);
    parts_->status->set_state(style);
    // A preview belongs to the result it was made for and must not remain beside another message.
    parts_->expand->clear_preview();
}

void VariableDropDown::set_status_visibility(bool is_visible)
{
    parts_->status->setVisible(is_visible);
    if (!is_visible)
        parts_->expand->clear_preview();
}

void VariableDropDown::set_status_enabled(bool is_enabled)
{
    parts_->is_status_enabled = is_enabled;
}

void VariableDropDown::set_placeholder(const QString& text)
{
    parts_->line_edit->setPlaceholderText(text);
}

void VariableDropDown::set_cloud_client(std::shared_ptr<CloudClient> client)
{
    // Tested before the move, which leaves `client` empty.
    parts_->llm_button->setEnabled(client != nullptr);
    parts_->cloud_client = std::move(client);
}

void VariableDropDown::set_llm_view_visibility(bool is_visible)
{
    parts_->llm_button->setVisible(is_visible);
}

QString VariableDropDown::get_llm_prompt() const
{
    return parts_->llm_prompt;
}

void VariableDropDown::set_llm_prompt(const QString& prompt)
{
    parts_->llm_prompt = prompt;
}

LineEditPlainText* VariableDropDown::line_edit() const
{
    return parts_->line_edit;
}

void VariableDropDown::changeEvent(QEvent* event)
{
    // The colours were chosen for the theme at the time of painting, so they have to be chosen
    // anew. The text stays the same, so on_text_change ignores the repaint.
    if (event->type() == QEvent::PaletteChange)
        parts_->highlighter->rehighlight();
    if (event->type() == QEvent::LanguageChange)
        parts_->set_texts();
    QWidget::changeEvent(event);
}

}

#include "moc_variable_drop_down.cpp"
