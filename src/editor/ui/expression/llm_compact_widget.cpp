/*
 * Turns a description in words into an expression and passes it on by signals. A click on btnRun
 * calls generate, which shows the loading page and starts a background job. Its success and its
 * failure both end in show_result, which brings the text page back and decides whether the result
 * can be copied or used. The widget touches no clipboard and no field itself: copied and
 * expression_generated carry the text of txtResult to whoever listens.
 */
#include "editor/ui/expression/llm_compact_widget.h"

#include "editor/core/assistant/expression_reply.h"
#include "editor/core/assistant/failure_text.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/widgets/waving_dots_loading.h"

#include <QPainter>

namespace tarvik::editor {

LLMCompactWidget::LLMCompactWidget(std::shared_ptr<CloudClient> client, PyRef variables, QWidget* parent)
    : QWidget(parent), client_(std::move(client)), variables_(std::move(variables)),
      dots_(new WavingDotsLoading)
{
    setupUi(this);
    txtPrompt->setTabChangesFocus(true);
    txtResult->setTabChangesFocus(true);
    // The layout gives dots_ its parent, as it was made without one.
    pageLoading->layout()->addWidget(dots_);
    pageLoading->layout()->setAlignment(dots_, Qt::AlignCenter);
    set_loading(false);

    on(txtPrompt, &QTextEdit::textChanged, this, [this] { Q_EMIT updated_prompt(txtPrompt->toPlainText()); });
    on(btnRun, &QPushButton::clicked, this, &LLMCompactWidget::generate);
    on(btnClear, &QPushButton::clicked, this, [this] {
        txtPrompt->clear();
        show_result({});
    });
    on(btnCopy, &QPushButton::clicked, this, [this] { Q_EMIT copied(txtResult->toPlainText()); });
    on(btnUse, &QPushButton::clicked, this,
       [this] { Q_EMIT expression_generated(txtResult->toPlainText()); });
}

void LLMCompactWidget::generate()
{
    set_loading(true);
    // The job gets copies of the client, the variables and the prompt, because widgets may be read
    // only in the GUI thread and the prompt can change while the job runs.
    generating_.run(
        [client = client_, variables = variables_, prompt = txtPrompt->toPlainText().toStdString()] {
            return QString::fromStdString(generate_expression(*client, prompt, variables));
        },
        [this](const QString& script) { show_result(to_display(script)); },
        [this](std::exception_ptr failure) {
            try {
                std::rethrow_exception(failure);
            } catch (const ExpressionInvalidException& error) {
                show_result(error.what(), true);
            } catch (const std::exception&) {
                show_result("Failed to generate: " + failure_text(failure), true);
            }
        });
}

void LLMCompactWidget::set_loading(bool is_loading)
{
    stackResult->setCurrentWidget(is_loading ? pageLoading : pageText);
    for (QPushButton* button : {btnRun, btnClear})
        button->setEnabled(!is_loading);
    is_loading ? dots_->start() : dots_->stop();
}

void LLMCompactWidget::show_result(const QString& text, bool is_error)
{
    set_loading(false);
    // The colour is set first, as setPlainText writes with the character format it finds.
    txtResult->setTextColor(is_error ? current_theme().failure : palette().color(QPalette::Text));
    txtResult->setPlainText(text.trimmed());
    // An error can't be taken for an expression. A text of blanks, such as " \n", is trimmed to
    // nothing and also leaves both buttons off, as btnClear does.
    for (QPushButton* button : {btnCopy, btnUse})
        button->setEnabled(!is_error && !text.trimmed().isEmpty());
}

// An edge, where it lies over a dialog of the same colour.
void LLMCompactWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setPen(palette().color(QPalette::Mid));
    // A pen one pixel wide draws on the right and bottom edge of the rectangle too: in a widget
    // 200 wide the last column is 199.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

}

#include "moc_llm_compact_widget.cpp"
