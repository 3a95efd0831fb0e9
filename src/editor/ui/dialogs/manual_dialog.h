#pragma once

#include "ui_help_manual.h"

#include <QDialog>

namespace tarvik::editor {

// The keys that add a block.
class ManualDialog : public QDialog, public Ui_ManualDialog
{
    Q_OBJECT

public:
    explicit ManualDialog(QWidget* parent = nullptr);

private:
    void load_default_shortcuts();
};

}
