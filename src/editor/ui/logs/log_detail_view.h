#pragma once

#include "ui_log_detail_view.h"

#include <QWidget>

// All that is kept of a finished run.
class LogDetailView : public QWidget, public Ui_LogDetailView
{
    Q_OBJECT

public:
    explicit LogDetailView(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
