#pragma once

#include <QLineEdit>
#include <QWidget>

namespace tarvik::editor {

// A line for a secret, which stays hidden until the user wants to see it.
class SecretField : public QWidget
{
    Q_OBJECT

public:
    explicit SecretField(const QString& secret = {}, QWidget* parent = nullptr);

    QLineEdit* line() const { return line_; }

private:
    QLineEdit* line_;
};

}
