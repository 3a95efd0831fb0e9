#pragma once

#include <QDialog>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "tarvik/constants/keys.h"

#include <optional>
#endif

class KeyboardWidget;

// Lets the user pick a combination of keys with the mouse.
class KeyboardDialog : public QDialog
{
    Q_OBJECT

public:
    explicit KeyboardDialog(QWidget* parent = nullptr);

    std::optional<tarvik::KeyChain> selected_key() const; // nothing until one is picked

private:
    QWidget* create_often_used();
    QLayout* create_bottom();

    KeyboardWidget* keyboard_;
};
