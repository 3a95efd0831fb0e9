#pragma once

#include "ui_result_preview.h"

#include <QWidget>

// The blocks that the AI service made, before they are taken over.
class AIResultPreview : public QWidget, public Ui_AIResultPreview
{
    Q_OBJECT

public:
    explicit AIResultPreview(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
