#pragma once

#include "ui_diagram_view.h"

#include <QWidget>

// The scenario's blocks as a diagram.
class DiagramViewWidget : public QWidget, public Ui_DiagramViewWidget
{
    Q_OBJECT

public:
    explicit DiagramViewWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
