#pragma once

#include "ui_history_selector.h"

#include <QWidget>

// Earlier prompts, to take up again.
class AIHistorySelector : public QWidget, public Ui_AIHistorySelector
{
    Q_OBJECT

public:
    explicit AIHistorySelector(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
