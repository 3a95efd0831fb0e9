#pragma once

#include "ui_history_selector.h"

#include "tarvik/record/value.h"

#include <QWidget>

namespace tarvik::editor {

// Earlier prompts, to take up again. The newest stands first.
class AIHistorySelector : public QWidget, public Ui_AIHistorySelector
{
    Q_OBJECT

public:
    explicit AIHistorySelector(QWidget* parent = nullptr);

    // As the value of a prompt holds them: a "prompt" with its "timestamp", or only the text.
    void set_history(ValueList history);
    const ValueList& history() const { return history_; }
    void add_prompt(const QString& prompt); // as the newest, also when it was there before

Q_SIGNALS:
    void selected(const QString& prompt);

private:
    ValueList history_;
};

}
