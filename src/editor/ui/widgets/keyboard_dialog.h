#pragma once

#include "tarvik/constants/keys.h"

#include <QDialog>

#include <optional>

namespace tarvik::editor {

class KeyboardWidget;

// Lets the user pick a combination of keys with the mouse.
class KeyboardDialog : public QDialog
{
    Q_OBJECT

public:
    explicit KeyboardDialog(QWidget* parent = nullptr);

    std::optional<KeyChain> selected_key() const; // nothing until one is picked

private:
    QWidget* create_often_used();
    QLayout* create_bottom();

    KeyboardWidget* keyboard_;
};

}
