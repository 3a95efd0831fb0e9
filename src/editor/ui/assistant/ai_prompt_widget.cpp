/*
 * Edits a prompt and lets the AI service work in both directions: blocks from the prompt, or a new
 * prompt from changed blocks. Both go through ask(), which runs the request and turns any
 * exception into a message. described_ holds the blocks that the prompt last fitted, generated_ a
 * proposal of blocks, and rewrite_ a proposal of a prompt that waits for a yes or no. After each
 * change of these, show_state() derives buttons, border and message from them. The block itself is
 * not changed here; the outcome leaves through get_edit_value().
 */
#include "editor/ui/assistant/ai_prompt_widget.h"

#include "editor/core/assistant/failure_text.h"
#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/text_changes.h"
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/content_hash.h"
#include "editor/core/blocks/ai.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/exceptions.h"

#include <QKeyEvent>

namespace tarvik::editor {

namespace {

constexpr std::size_t LONGEST_FAILURE = 300; // some servers answer with a whole page

void expect_content(bool has_some)
{
    if (!has_some)
        throw RuntimeError(T("AIPromptWidget", "The answer is empty.").toStdString());
}

}

AIPromptWidget::AIPromptWidget(std::shared_ptr<CloudClient> client, Surroundings surroundings,
                               BlockPtr action_model, QWidget* parent)
    : QWidget(parent), client_(std::move(client)), surroundings_(std::move(surroundings)),
      action_model_(std::move(action_model))
{
    setupUi(this);
    editor->edit->installEventFilter(this);
    on(history, &AIHistorySelector::selected, editor, &PromptEditor::set_text);
    on(generate_button, &QPushButton::clicked, this, &AIPromptWidget::handle_generate);
    on(regenerate_button, &QPushButton::clicked, this, &AIPromptWidget::handle_regenerate_prompt);
    on(accept_button, &QPushButton::clicked, this, &AIPromptWidget::handle_accept_prompt);
    on(cancel_button, &QPushButton::clicked, this, &AIPromptWidget::handle_cancel_prompt);
    show_state();
}

void AIPromptWidget::set_edit_value(const Value& value)
{
    // First of all, so that an answer to the former value does not end up in the new one.
    request_.drop();
    rewrite_.reset();
    generated_.reset();
    failure_.clear();
    described_ = {snapshot_in(value["original_actions"]), value["actions_hash"]};
    // A value without stored blocks starts from those now in the block, or from none. The methods
    // below use the snapshot without a check. The hash stays as it was read; if it is null,
    // is_out_of_step() says no.
    if (!described_.snapshot)
        described_.snapshot = snapshot(action_model_ ? action_model_->children() : std::vector<BlockPtr>());
    editor->set_text(QString::fromStdString(value["prompt"].as_text()));
    history->set_history(value["history"].as_list());
    preview->set_actions(described_.snapshot->children());
    show_state();
}

Value AIPromptWidget::get_edit_value() const
{
    const Described& now = generated_ ? *generated_ : described_;
    // While a rewrite waits, the editor shows the differences between two prompts, so its text is
    // no prompt. The one from before counts until the user accepts.
    ValueMap value{{"prompt", (rewrite_ ? rewrite_->before : editor->text()).toStdString()},
                   {"history", history->history()},
                   {"original_actions", kept(now.snapshot)},
                   {"actions_hash", now.hash}};
    // This key exists only after a generation, so a reader can tell new blocks from a value in
    // which just the prompt has changed.
    if (generated_)
        value["actions"] = kept(now.snapshot);
    return value;
}

void AIPromptWidget::handle_generate()
{
    const QString prompt = editor->text().trimmed();
    if (prompt.isEmpty())
        return;
    // The former proposal is gone as soon as a new one is asked for. described_ stays, and
    // handle_cancel_prompt() brings its blocks back into the preview.
    generated_.reset();
    preview->set_actions({});
    history->add_prompt(prompt);
    ask(
        T("AIPromptWidget", "Generation failed: {}"),
        [client = client_, request = operations_request(prompt.toStdString(), surroundings_)] {
            return generate_operations(*client, request);
        },
        [this](const ActionOperationsResponse& proposal) {
            const std::vector<BlockPtr> actions = new_blocks(proposal);
            // The exception is caught in ask(), so an empty answer is shown like a lost connection
            // and generated_ stays unset.
            expect_content(!actions.empty());
            generated_ = described(actions);
            preview->set_actions(actions);
        });
}

void AIPromptWidget::handle_regenerate_prompt()
{
    // Sends the prompt with the blocks it was about and the blocks as they are now. action_model_
    // needs no check, because the button is enabled only if is_out_of_step(), which is false
    // without a block.
    ask(
        T("AIPromptWidget", "Regeneration failed: {}"),
        [client = client_,
         request = refine_request(editor->text().toStdString(), described_.snapshot->children(),
                                  action_model_->children())] {
            return QString::fromStdString(generate_prompt_from_actions(*client, request));
        },
        [this](const QString& prompt) {
            expect_content(!prompt.trimmed().isEmpty());
            // The text is taken now and not when the request began, because the editor can still
            // be typed in while it runs. It must be read before the differences replace it.
            rewrite_ = {editor->text(), prompt};
            editor->edit->setHtml(generate_diff_html(rewrite_->before, prompt));
        });
}

void AIPromptWidget::handle_accept_prompt()
{
    editor->set_text(rewrite_->after);
    history->add_prompt(rewrite_->after);
    rewrite_.reset();
    // The accepted prompt fits the present blocks, so their hash becomes the one to compare with,
    // and is_out_of_step() turns false.
    described_ = described(action_model_->children());
    preview->set_actions(described_.snapshot->children());
    show_state();
}

void AIPromptWidget::handle_cancel_prompt()
{
    // The button serves two cases. With a rewrite the old prompt returns in place of the
    // differences; otherwise a request is running, and the preview that handle_generate() may have
    // emptied gets its blocks back.
    if (rewrite_)
        editor->set_text(rewrite_->before);
    else
        preview->set_actions(described_.snapshot->children());
    rewrite_.reset();
    request_.drop();
    show_state();
}

// An answer of which nothing can be made is a failure like one of the connection.
template <class Work, class OnAnswer>
void AIPromptWidget::ask(const QString& text_of_failure, Work work, OnAnswer on_answer)
{
    // Captures copies, because the handlers run when the parameters of ask() may be gone.
    auto fail = [=, this](std::exception_ptr failure) {
        const std::string reason = failure_text(failure).toStdString();
        failure_ = fill(text_of_failure, {shortened(reason, LONGEST_FAILURE)});
        show_state();
    };
    failure_.clear();
    request_.run(
        std::move(work),
        [=, this](const auto& answer) {
            try {
                on_answer(answer);
                show_state();
            } catch (...) {
                fail(std::current_exception());
            }
        },
        fail);
    // After run(), so that is_running() already counts: the cancel button appears and the others
    // are disabled.
    show_state();
}

AIPromptWidget::Described AIPromptWidget::described(const std::vector<BlockPtr>& blocks)
{
    return {snapshot(blocks), calculate_actions_hash(blocks)};
}

bool AIPromptWidget::is_out_of_step() const
{
    // A waiting proposal would replace the blocks anyway, and without a stored hash there is
    // nothing to compare with. Both are ruled out before the hash of all blocks is calculated.
    return action_model_ && !generated_ && !described_.hash.is_null() &&
           described_.hash != Value(calculate_actions_hash(action_model_->children()));
}

void AIPromptWidget::show_state()
{
    const bool is_connected = client_ != nullptr, is_busy = request_.is_running();
    const bool is_confirming = rewrite_.has_value();
    editor->setEnabled(is_connected);
    history->setEnabled(is_connected && !is_confirming);
    generate_button->setEnabled(is_connected && !is_busy);
    regenerate_button->setEnabled(is_connected && !is_busy && is_out_of_step());
    for (QPushButton* button : {generate_button, regenerate_button})
        button->setVisible(!is_confirming);
    accept_button->setVisible(is_confirming);
    cancel_button->setVisible(is_confirming || is_busy);
    is_busy ? spinner->start() : spinner->stop();

    editor->edit->setReadOnly(is_confirming);
    editor->clear_button->setDisabled(is_confirming);
    // Green goes before red: a rewrite to be confirmed outranks a failure. Without either the
    // style is emptied, which removes the border.
    const char* border = is_confirming ? "#27AE60" : !is_connected || !failure_.isEmpty() ? "red" : nullptr;
    editor->edit->setStyleSheet(
        border ? QString("QTextEdit { border: 2px solid %1; border-radius: 4px; }").arg(border) : QString());
    show_message();
}

void AIPromptWidget::show_message()
{
    const auto show = [this](StatusLabelStyleState kind, const QString& text) {
        message_label->set_state(kind);
        message_label->show_text(text);
    };
    const auto show_error = [&](const QString& error) {
        show(StatusLabelStyleState::ERROR, fill(T("AIPromptWidget", "Error: {}"), {error.toStdString()}));
    };
    // The first case that holds wins, so a missing client hides an old failure, and a fresh
    // proposal hides the note about changed blocks.
    if (!client_)
        show_error(
            T("AIPromptWidget", "No robot is connected. Click \"Connect\" first, then you can use AI."));
    else if (!failure_.isEmpty())
        show_error(failure_);
    else if (request_.is_running())
        show(StatusLabelStyleState::DEFAULT, {});
    else if (generated_)
        show(StatusLabelStyleState::SUCCESS,
             fill(T("AIPromptWidget", "Successfully generated {count} action(s)."),
                  {{"count", generated_->snapshot->children().size()}}));
    else if (is_out_of_step())
        show(StatusLabelStyleState::NOTE,
             fill(T("AIPromptWidget", "Note: {}"),
                  {T("AIPromptWidget", "Generated actions were manually modified in the tree.")
                       .toStdString()}));
    else
        show(StatusLabelStyleState::DEFAULT, {});
}

bool AIPromptWidget::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() != QEvent::KeyPress)
        return QWidget::eventFilter(watched, event);
    const auto* key = static_cast<QKeyEvent*>(event);
    if (key->key() != Qt::Key_Return || !(key->modifiers() & Qt::ControlModifier))
        return QWidget::eventFilter(watched, event);
    // The button is hidden but still enabled while a rewrite waits, so click() alone would start a
    // generation then.
    if (!rewrite_)
        generate_button->click(); // while it is enabled
    // Swallowed even if nothing was started, so that the shortcut puts no line break into the
    // prompt.
    return true;
}

}

#include "moc_ai_prompt_widget.cpp"
