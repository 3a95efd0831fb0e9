#pragma once

#include "ui_exception_dialog.h"

#include <QDialog>
#include <QMessageBox>

#include <functional>

namespace tarvik::editor {

// What failed, in the user's words, with the trace folded away below it.
class ExceptionDialog : public QDialog, public Ui_ExceptionDialog
{
    Q_OBJECT

public:
    ExceptionDialog(const QString& error, const QString& trace, QWidget* parent = nullptr,
                    bool can_retry = false);

    // A button that closes the dialog and leads to where the user can do something about it.
    void add_way(const QString& text, std::function<void()> go);

    // The button that closed the dialog; NoButton when it was closed in another way.
    QDialogButtonBox::StandardButton result() const { return result_; }

private:
    void toggle_contents(bool is_unfolded);

    QDialogButtonBox::StandardButton result_ = QDialogButtonBox::NoButton;
};

// A trace alone. It is shown at once, and is gone when the constructor returns.
class ExceptionBox : public QMessageBox
{
    Q_OBJECT

public:
    explicit ExceptionBox(const QString& trace, QWidget* parent = nullptr);
};

}
