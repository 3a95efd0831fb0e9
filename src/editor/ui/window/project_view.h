#pragma once

#include "ui_project_view.h"

#include <QWidget>

// The start page: recent projects, and the way to a new one.
class ProjectView : public QWidget, public Ui_ProjectView
{
    Q_OBJECT

public:
    explicit ProjectView(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
