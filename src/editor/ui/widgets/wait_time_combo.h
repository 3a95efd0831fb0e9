#pragma once

#include <QComboBox>

// A choice of whole seconds.
class WaitTimeCombo : public QComboBox
{
    Q_OBJECT

public:
    explicit WaitTimeCombo(QWidget* parent = nullptr) : QComboBox(parent) {}
};

// A choice of seconds to wait after an action.
class WaitAfterCombo : public QComboBox
{
    Q_OBJECT

public:
    explicit WaitAfterCombo(QWidget* parent = nullptr) : QComboBox(parent) {}
};
