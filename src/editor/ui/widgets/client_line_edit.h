#pragma once

#include <QLineEdit>

// A field for a client id, which may be pasted with blanks around it.
class ClientQLineEditWidget : public QLineEdit
{
    Q_OBJECT

public:
    explicit ClientQLineEditWidget(QWidget* parent = nullptr) : QLineEdit(parent) {}
};
