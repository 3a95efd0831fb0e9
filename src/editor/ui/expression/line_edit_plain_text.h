#pragma once

#include <QTextEdit>

class QLabel;

// A field of one line that can be coloured. Tab selects the next place to fill in, such as <text>, or leaves
// the field.
class LineEditPlainText : public QTextEdit
{
    Q_OBJECT

public:
    explicit LineEditPlainText(QWidget* parent = nullptr);

    QString text() const;
    void setText(const QString& text);

Q_SIGNALS:
    void focus_in();
    void focus_out();
    void enter_key_pressed(); // the one of the keypad
    void tab_pressed();
};
