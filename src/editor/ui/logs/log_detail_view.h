#pragma once

#include <QWidget>

// All that is kept of a finished run.
class LogDetailView : public QWidget
{
    Q_OBJECT

public:
    explicit LogDetailView(QWidget* parent = nullptr) : QWidget(parent) {}
};
