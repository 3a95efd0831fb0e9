#pragma once

#include "ui_about_window.h"

#include <QDialog>

namespace tarvik::editor {

// Which build this is, and who made it.
class AboutDialog : public QDialog, public Ui_AboutDialog
{
    Q_OBJECT

public:
    explicit AboutDialog(QWidget* parent = nullptr);
};

}
