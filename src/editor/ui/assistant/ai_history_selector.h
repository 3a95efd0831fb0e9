#pragma once

#include <QWidget>

// Earlier prompts, to take up again.
class AIHistorySelector : public QWidget
{
    Q_OBJECT

public:
    explicit AIHistorySelector(QWidget* parent = nullptr) : QWidget(parent) {}
};
