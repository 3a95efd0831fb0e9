#pragma once

#include "ui_history_selector.h"

#include <QWidget>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "tarvik/record/value.h"
#endif

// Earlier prompts, to take up again. The newest stands first.
class AIHistorySelector : public QWidget, public Ui_AIHistorySelector
{
    Q_OBJECT

public:
    explicit AIHistorySelector(QWidget* parent = nullptr);

    // As the value of a prompt holds them: a "prompt" with its "timestamp", or only the text.
    void set_history(tarvik::ValueList history);
    const tarvik::ValueList& history() const { return history_; }
    void add_prompt(const QString& prompt); // as the newest, also when it was there before

Q_SIGNALS:
    void selected(const QString& prompt);

private:
    tarvik::ValueList history_;
};
