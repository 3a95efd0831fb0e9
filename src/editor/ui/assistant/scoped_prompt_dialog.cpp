/*
 * Lets the user type an instruction about a fixed set of blocks, has the AI service answer it in
 * the background, and emits the answer as a proposal. The blocks, the client and the surroundings
 * are set at construction and stay the same for each request. What the widgets offer depends on
 * whether request_ is running. update_buttons() reads that state and is not told of changes, so it
 * has to be called after a request is started, dropped or has failed.
 */
#include "editor/ui/assistant/scoped_prompt_dialog.h"

#include "editor/core/assistant/failure_text.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/growing_text_edit.h"

#include <QHBoxLayout>
#include <QPushButton>

#include <algorithm>

namespace tarvik::editor {

ScopedAIPromptDialog::ScopedAIPromptDialog(std::vector<BlockPtr> blocks, std::shared_ptr<CloudClient> client,
                                           Surroundings surroundings, QWidget* parent)
    : QDialog(parent), blocks_(std::move(blocks)), client_(std::move(client)),
      surroundings_(std::move(surroundings))
{
    setWindowTitle(fill(T("ScopedAIPromptDialog", "AI Prompt — {n} action(s) selected"),
                        {{"n", static_cast<int>(blocks_.size())}}));
    setMinimumWidth(440);

    auto* question =
        new QLabel(T("ScopedAIPromptDialog", "Describe what to change in the selected action(s):"));
    question->setWordWrap(true);
    instruction_ = new GrowingTextEdit(80, 300);
    instruction_->setPlaceholderText(
        T("ScopedAIPromptDialog", "e.g. Change the typed text to 'hello world'"));
    question->setBuddy(instruction_);
    message_ = new StatusLabel(this);
    send_button_ = new QPushButton(T("ScopedAIPromptDialog", "Send"));
    send_button_->setDefault(true);
    // Gets its text from update_buttons(), which the constructor calls last.
    cancel_button_ = new QPushButton;
    // Push buttons in a QDialog are auto-default and take over Enter while they have the focus.
    // Without this, Enter on this button would cancel instead of send.
    cancel_button_->setAutoDefault(false);
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(send_button_);
    buttons->addWidget(cancel_button_);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(14, 14, 14, 14);
    column->setSpacing(8);
    column->addWidget(question);
    column->addWidget(instruction_, 1);
    column->addWidget(message_);
    column->addLayout(buttons);

    on(send_button_, &QPushButton::clicked, this, &ScopedAIPromptDialog::send);
    on(cancel_button_, &QPushButton::clicked, this, &ScopedAIPromptDialog::reject);
    on(instruction_, &QPlainTextEdit::textChanged, this, &ScopedAIPromptDialog::update_buttons);
    update_buttons();
}

// The text is read-only during a request, so that what is shown remains what was sent. Text of
// nothing but spaces counts as empty and can't be sent.
void ScopedAIPromptDialog::update_buttons()
{
    const bool is_running = request_.is_running();
    instruction_->setReadOnly(is_running);
    send_button_->setEnabled(!is_running && !instruction_->toPlainText().trimmed().isEmpty());
    cancel_button_->setText(is_running ? T("ScopedAIPromptDialog", "Stop")
                                       : T("ScopedAIPromptDialog", "Cancel"));
}

void ScopedAIPromptDialog::send()
{
    const std::string prompt = instruction_->toPlainText().trimmed().toStdString();
    // The work holds its own client pointer and a finished request, not the dialog. The request is
    // built while the lambda is created, thus before run() starts.
    request_.run(
        [client = client_, request = operations_request(prompt, surroundings_, blocks_)] {
            return generate_operations(*client, request);
        },
        [this](ActionOperationsResponse proposal) {
            // Emitted before accept(), so that receivers have the proposal before the dialog
            // closes.
            Q_EMIT preview_requested(proposal);
            accept();
        },
        [this](std::exception_ptr failure) {
            update_buttons();
            instruction_->setFocus();
            message_->set_state(StatusLabelStyleState::ERROR);
            message_->show_text(fill(T("ScopedAIPromptDialog", "Error: {}"), {failure_text(failure)}));
        });
    message_->set_state(StatusLabelStyleState::DEFAULT);
    message_->show_text(T("ScopedAIPromptDialog", "Processing…"));
    // Has to follow run(): before it, no request would be running yet, and Send would stay
    // enabled.
    update_buttons();
}

// Escape and closing the window come here too, as QDialog sends both through reject(). During a
// request, the first call drops the request and keeps the dialog open; the next one closes it.
void ScopedAIPromptDialog::reject()
{
    if (!request_.is_running())
        return QDialog::reject();
    request_.drop();
    message_->show_text({});
    update_buttons();
    instruction_->setFocus();
}

}

#include "moc_scoped_prompt_dialog.cpp"
