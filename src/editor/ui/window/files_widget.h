#pragma once

#include <QWidget>

// The files of the project and of its run.
class FilesWidget : public QWidget
{
    Q_OBJECT

public:
    explicit FilesWidget(QWidget* parent = nullptr) : QWidget(parent) {}
};
