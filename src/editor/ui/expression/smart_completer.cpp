/*
 * Finds what may stand at the cursor of a field, and shows it in a popup, with a label that
 * explains the current call. A move of the cursor starts a timer, its end calls compute, and
 * compute runs complete in the background. show_completion displays the result if text and cursor
 * are still the same, and keeps it in shown_, whose range insert later replaces. is_wanted_
 * decides whether the popup may open. Key presses pass eventFilter before the field sees them: it
 * holds them back, gives them to the popup or lets them through.
 */
#include "editor/ui/expression/smart_completer.h"

#include "editor/core/expression/call_context.h"
#include "editor/core/expression/tokens.h"
#include "editor/ui/expression/function_hint.h"
#include "editor/ui/look/styles.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLabel>

#include <utility>

namespace tarvik::editor {

namespace {

using namespace std::chrono_literals;

QString row_html(const QString& name, const QString& explanation)
{
    // Both parts are escaped, so that a name such as "<" is shown and not read as a tag.
    return "<b>" + name.toHtmlEscaped() + "</b><br/><i>" + explanation.toHtmlEscaped() + "</i>";
}

QString hint_for(const CallContext& call)
{
    // Documented functions come first; only for others is a signature looked up. An empty result
    // makes show_hint hide the label.
    const std::string name = call.function.toStdString();
    for (const FunctionDoc& function : FUNCTION_DOCS())
        if (function.name == name)
            return function_hint(function, call.argument);
    const std::optional<Signature> found = name.empty() ? std::nullopt : signature(name);
    return found ? function_hint(*found, call.argument) : QString();
}

bool is_word(QChar letter)
{
    return letter.isLetterOrNumber() || letter == '_';
}

}

SmartCompleter::SmartCompleter(LineEditPlainText* field)
    : QObject(field), field_(field), popup_(new CodeSuggestionPopup(field)),
      hint_(new QLabel(field, Qt::ToolTip | Qt::FramelessWindowHint))
{
    hint_->setAttribute(Qt::WA_ShowWithoutActivating);
    hint_->setOpenExternalLinks(true);
    hint_->setStyleSheet(STYLE_VARIABLE_HINT);
    fill_lists();
    timer_.setSingleShot(true);
    timer_.setInterval(50);

    field->installEventFilter(this);
    // The popup and the label are windows of their own and don't move along with this one. It is
    // the window the field has now, so the field must be placed in it before the completer is
    // made.
    field->window()->installEventFilter(this);
    on(&timer_, &QTimer::timeout, this, &SmartCompleter::compute);
    // Each move starts the 50 ms anew, so letters typed 30 ms apart cause one computation, after
    // the last.
    on(field, &QTextEdit::cursorPositionChanged, this, [this] { timer_.start(); });
    on(field, &LineEditPlainText::focus_in, this, &SmartCompleter::follow_focus);
    on(field, &LineEditPlainText::clicked, this, &SmartCompleter::suggest);
    on(field, &LineEditPlainText::focus_out, this, &SmartCompleter::hide_popup);
    on(popup_, &CodeSuggestionPopup::picked, this, &SmartCompleter::insert);
    on(qApp, &QApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationInactive)
            hide_popup();
    });
}

void SmartCompleter::fill_lists()
{
    auto rows_of = [](const std::vector<WordDoc>& words) {
        std::vector<SuggestionRow> rows;
        for (const WordDoc& word : words)
            rows.push_back({QString::fromStdString(word.insert.empty() ? word.name : word.insert),
                            row_html(QString::fromStdString(word.name), QString::fromStdString(word.doc))});
        return rows;
    };
    popup_->model(CodeSuggestionPopup::OPERATORS).set_rows(rows_of(OPERATOR_DOCS()));
    popup_->model(CodeSuggestionPopup::CONSTANTS).set_rows(rows_of(CONSTANT_DOCS()));

    std::map<FunctionCategory, std::vector<SuggestionRow>> functions;
    for (const FunctionDoc& function : FUNCTION_DOCS()) {
        const QString signature = QString::fromStdString(function.sig);
        functions[function.category].push_back(
            {signature, row_html(signature, QString::fromStdString(function.doc)), function_hint(function)});
    }
    // The number of the category is added to the first function tab, so the categories must keep
    // the order of the tabs.
    for (auto& [category, rows] : functions)
        popup_->model(CodeSuggestionPopup::FUNCTIONS + static_cast<int>(category)).set_rows(std::move(rows));
}

// Runs in the background, so it is static and works on its arguments alone, without the field.
// Without variables it still finds the hint, but no rows.
SmartCompleter::Completion SmartCompleter::complete(const QString& text, int cursor,
                                                    const std::optional<PyRef>& variables)
{
    const QString before = text.left(cursor);
    Completion completion{.text = text, .cursor = cursor, .start = cursor, .end = cursor};
    if (const auto call = current_call(before))
        completion.hint = hint_for(*call);
    if (!variables)
        return completion;

    const Suggestions found = suggestions(tokenize(before), *variables);
    completion.start = found.start;
    // What is replaced reaches past the cursor to the end of the word and its closing. In
    // $a["key"] with the cursor at 6, before the y, end goes to 7, and a closing of "] takes it to
    // 9. If nothing has been begun, start equals the cursor and the text behind it stays.
    if (found.start < cursor) { // the name or key goes on behind the cursor
        while (completion.end < text.size() && is_word(text[completion.end]))
            ++completion.end;
        const QString closing = QString::fromStdString(found.closing);
        if (QStringView(text).sliced(completion.end).startsWith(closing))
            completion.end += static_cast<int>(closing.size());
    }
    for (const Suggestion& suggestion : found.items) {
        const QString insert_text = QString::fromStdString(suggestion.text);
        completion.rows.push_back(
            {insert_text, row_html(insert_text, get_python_type_display_name(suggestion.type))});
    }
    return completion;
}

void SmartCompleter::suggest()
{
    is_wanted_ = true;
    compute();
}

void SmartCompleter::follow_text()
{
    is_wanted_ = true;
    timer_.start();
}

// A field into which a dialog leads the user at its start, or Tab on his way, shows nothing by itself.
void SmartCompleter::follow_focus(Qt::FocusReason reason)
{
    // A click arrives as MouseFocusReason and gives false here, but the signal clicked follows and
    // calls suggest.
    is_wanted_ = reason == Qt::OtherFocusReason;
    compute();
}

void SmartCompleter::compute()
{
    timer_.stop();
    // The field is read here, in the GUI thread; the job sees only the copies.
    background_.run([text = field_->text(), cursor = field_->textCursor().position(),
                     variables = variables_] { return complete(text, cursor, variables); },
                    [this](Completion completion) { show_completion(std::move(completion)); },
                    [this](std::exception_ptr) { hide_popup(); }); // a value that can't be looked into
}

bool SmartCompleter::is_current() const
{
    return shown_.text == field_->text() && shown_.cursor == field_->textCursor().position();
}

void SmartCompleter::show_completion(Completion completion)
{
    shown_ = std::move(completion);
    if (!field_->hasFocus() || !is_current())
        return;
    // A single suggestion that already stands in the text, such as $name for $name, has nothing to
    // add.
    const bool is_complete =
        shown_.rows.size() == 1 &&
        shown_.rows[0].insert_text == shown_.text.mid(shown_.start, shown_.end - shown_.start);
    popup_->model(CodeSuggestionPopup::VARIABLES).set_rows(shown_.rows);
    if (!is_wanted_ || shown_.rows.empty() || is_complete)
        popup_->hide();
    else
        popup_->show_near();
    // The order matters: the label avoids the popup, which must have its place by now, and the
    // waiting keys act on the rows just shown.
    show_hint(shown_.hint);
    play_waiting_keys();
}

// Above the field, unless the suggestions had to go there.
void SmartCompleter::show_hint(const QString& html)
{
    hint_->setText(html);
    hint_->adjustSize();
    const QPoint field = field_->mapToGlobal(QPoint());
    QRect place(field + QPoint(field_->cursorRect().x(), -hint_->height() - 5), hint_->size());
    if (popup_->isVisible() && popup_->geometry().intersects(place))
        place.moveTop(field.y() + field_->height() + 5);
    hint_->move(place.topLeft());
    hint_->setVisible(!html.isEmpty());
}

// Also gives up what is pending, or a late result could bring the popup or the hint back.
void SmartCompleter::hide_popup()
{
    is_wanted_ = false;
    waiting_keys_.clear();
    timer_.stop();
    background_.drop();
    popup_->hide();
    hint_->hide();
}

bool SmartCompleter::eventFilter(QObject* watched, QEvent* event)
{
    if (watched != field_) {
        if (event->type() == QEvent::Move)
            follow_window();
        return false;
    }
    if (event->type() != QEvent::KeyPress)
        return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    // Waiting is asked first, or a key would choose from rows that are about to be replaced.
    return waits_for_suggestions(key) || (popup_->isVisible() && handles_key(key));
}

// Who types "$na", Down and Return at once means what is about to be suggested.
bool SmartCompleter::waits_for_suggestions(int key)
{
    constexpr auto LONGEST = 300ms;
    const bool picks = key == Qt::Key_Down || key == Qt::Key_Up || key == Qt::Key_Return;
    const bool is_computing = timer_.isActive() || background_.is_running();
    if (!picks || !is_wanted_ || !is_computing || is_playing_keys_)
        return false;
    // The first key held back starts the limit. The keys are played when the suggestions come or
    // after 300 ms, so they aren't lost if the work takes long.
    if (waiting_keys_.empty())
        QTimer::singleShot(LONGEST, this, [this] { play_waiting_keys(); });
    waiting_keys_.push_back(key);
    return true;
}

void SmartCompleter::play_waiting_keys()
{
    // The keys go through eventFilter again, and the flag keeps them from being held back a second
    // time. The list is emptied before the loop because a key may end in hide_popup, which clears
    // it.
    is_playing_keys_ = true;
    for (int key : std::exchange(waiting_keys_, {})) {
        QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier);
        QCoreApplication::sendEvent(field_, &press);
    }
    is_playing_keys_ = false;
}

void SmartCompleter::follow_window()
{
    if (popup_->isVisible())
        popup_->show_near();
    if (hint_->isVisible())
        show_hint(shown_.hint);
}

bool SmartCompleter::handles_key(int key)
{
    switch (key) {
    case Qt::Key_Escape:
        hide_popup();
        return true;
    case Qt::Key_Down:
    case Qt::Key_Up:
        popup_->move_choice(key == Qt::Key_Down ? 1 : -1);
        return true;
    case Qt::Key_Return:
        // Return is used up even if no row is chosen, so it closes the popup and doesn't reach the
        // dialog.
        if (!popup_->pick_choice())
            hide_popup();
        return true;
    default:
        return false;
    }
}

void SmartCompleter::insert(int tab, QString text)
{
    // start and end count characters in shown_.text and would mark the wrong ones in another text.
    if (!is_current()) // the user typed on meanwhile
        return suggest();
    QTextCursor cursor = field_->textCursor();
    const bool is_word_of_language =
        tab == CodeSuggestionPopup::OPERATORS || tab == CodeSuggestionPopup::CONSTANTS;
    // Operators and constants go in at the cursor and replace nothing: "and" behind "$a" gives "$a
    // and". Other suggestions replace the selection or, without one, the range found: "len()" for
    // the "le" of "le($x)" gives "len($x)".
    if (is_word_of_language) {
        cursor.clearSelection();
        if (shown_.cursor > 0 && is_word(text[0]) && is_word(shown_.text[shown_.cursor - 1]))
            text.prepend(' ');
    } else if (!cursor.hasSelection()) {
        cursor.setPosition(shown_.start);
        cursor.setPosition(shown_.end, QTextCursor::KeepAnchor);
        if (text.endsWith("()") && shown_.text.mid(shown_.end, 1) == "(") // the call stands there already
            text.chop(2);
    }
    // Taken before insertText, which moves the cursor behind the new text.
    const int start = cursor.selectionStart();
    cursor.insertText(text);

    // A place to fill in is selected, so that typing replaces it. "f(<text>)" put in at 4 has its
    // place from 2 to 7, which selects 6 to 12. An operator "<" has no end and so no place.
    const qsizetype place = text.indexOf('<'), end = text.indexOf('>', place);
    const bool has_place = place >= 0 && end >= 0;
    if (has_place) {
        cursor.setPosition(start + static_cast<int>(place));
        cursor.setPosition(start + static_cast<int>(end) + 1, QTextCursor::KeepAnchor);
    }
    field_->setTextCursor(cursor);
    field_->setFocus();
    // Set last, because setFocus can reach follow_focus, which sets it too.
    is_wanted_ = has_place; // for what goes there
}

}

#include "moc_smart_completer.cpp"
