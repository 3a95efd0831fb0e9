#pragma once

#include <QTextEdit>

class QLabel;

namespace tarvik::editor {

// A field that can be coloured. It is one line high, and higher only while a pasted text has more. Tab
// selects the next place to fill in, such as <text>, or leaves the field.
class LineEditPlainText : public QTextEdit
{
    Q_OBJECT

public:
    explicit LineEditPlainText(QWidget* parent = nullptr);

    QString text() const; // every character as it was typed or set
    void setText(const QString& text);
    QSize sizeHint() const override;

Q_SIGNALS:
    void clicked();
    void focus_in(Qt::FocusReason reason);
    void focus_out();
    void enter_key_pressed(); // the one of the keypad

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void insertFromMimeData(const QMimeData* source) override;
    void mousePressEvent(QMouseEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    void resize_to_text();
    void paint_frame();
    bool select_next_place();
};

}
