/*
 * Takes a prompt, has an expression made from it in the background and offers the result by
 * signals, so that the owner of the widget decides where it goes.
 */
#pragma once

#include "ui_llm_widget.h"

#include "editor/core/python/reference.h"
#include "editor/ui/support/background.h"

#include <memory>

namespace tarvik {
class CloudClient;
}

namespace tarvik::editor {

class WavingDotsLoading;

// Where the AI service writes an expression for what users describe in words.
class LLMCompactWidget : public QWidget, public Ui_LLMCompactWidget
{
    Q_OBJECT

public:
    LLMCompactWidget(std::shared_ptr<CloudClient> client, PyRef variables, QWidget* parent = nullptr);

Q_SIGNALS:
    void updated_prompt(const QString& prompt);
    void copied(const QString& expression); // as the fields show it
    void expression_generated(const QString& expression);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void generate();
    void set_loading(bool is_loading);
    void show_result(const QString& text, bool is_error = false);

    const std::shared_ptr<CloudClient> client_;
    const PyRef variables_;
    WavingDotsLoading* const dots_;
    // Declared last, so it is destroyed first, while the members above and the widget's children
    // still exist for its callbacks.
    Background generating_{this, Background::STOPS};
};

}
