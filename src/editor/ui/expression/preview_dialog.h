#pragma once

#include "editor/ui/support/background.h"

#include <QDialog>
#include <QPushButton>

#include <functional>

namespace tarvik::editor {

// A value in full, to be read and copied.
class VariablePreviewDialog : public QDialog
{
    Q_OBJECT

public:
    VariablePreviewDialog(const QString& title, const QString& content, QWidget* parent = nullptr);
};

// A link to a VariablePreviewDialog, there for as long as it has something to show.
class ExpandPreviewButton : public QPushButton
{
    Q_OBJECT

public:
    explicit ExpandPreviewButton(QWidget* parent = nullptr);

    // The text is made in the background when it is asked for: it may be long.
    using MakeText = std::function<std::string()>;
    void set_preview(MakeText make_text);
    void clear_preview();

protected:
    void changeEvent(QEvent* event) override;

private:
    void retranslate();
    void open_dialog();

    MakeText make_text_;
    Background background_{this};
};

}
