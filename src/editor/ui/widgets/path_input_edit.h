#pragma once

#include <QWidget>

// A field for the path of a file, with a button that looks for it.
class FileInputEdit : public QWidget
{
    Q_OBJECT

public:
    explicit FileInputEdit(QWidget* parent = nullptr) : QWidget(parent) {}
};

// A field for the path of a folder, with a button that looks for it.
class DirectoryInputEdit : public QWidget
{
    Q_OBJECT

public:
    explicit DirectoryInputEdit(QWidget* parent = nullptr) : QWidget(parent) {}
};
