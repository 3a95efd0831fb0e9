#include "editor/ui/expression/line_edit_plain_text.h"

#include "editor/ui/support/guarded.h"
#include "editor/ui/support/pasted_text.h"

#include <QKeyEvent>
#include <QMimeData>
#include <QPainter>
#include <QRegularExpression>
#include <QStyleOption>
#include <QStyleOptionFrame>

namespace tarvik::editor {

namespace {

constexpr int MOST_LINES = 8; // that are shown at once

}

LineEditPlainText::LineEditPlainText(QWidget* parent) : QTextEdit(parent)
{
    setAcceptRichText(false);
    setLineWrapMode(NoWrap);
    viewport()->setAutoFillBackground(false); // the frame paints it too
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    resize_to_text();
    on(document(), &QTextDocument::blockCountChanged, this, &LineEditPlainText::resize_to_text);
}

// `toPlainText` would turn blanks that don't break, as dates and numbers of some languages have them, into
// ordinary ones.
QString LineEditPlainText::text() const
{
    return document()
        ->toRawText()
        .replace(QChar::ParagraphSeparator, '\n')
        .replace(QChar::LineSeparator, '\n');
}

void LineEditPlainText::setText(const QString& text)
{
    setPlainText(text);
}

// No more than a QLineEdit asks for, so that a panel doesn't widen when such a field appears.
QSize LineEditPlainText::sizeHint() const
{
    return {140, height()};
}

bool LineEditPlainText::event(QEvent* event)
{
    if (event->type() == QEvent::FontChange || event->type() == QEvent::Polish)
        resize_to_text();
    if (event->type() == QEvent::Paint) {
        paint_frame();
        return true;
    }
    return QTextEdit::event(event);
}

// Like the other fields of one line.
void LineEditPlainText::paint_frame()
{
    QStyleOptionFrame frame;
    frame.initFrom(this);
    frame.lineWidth = 1;
    frame.state |= QStyle::State_Sunken;
    QPainter painter(this);
    style()->drawPrimitive(QStyle::PE_PanelLineEdit, &frame, &painter, this);
}

// As high as the other fields of a line, with the text in its middle, or as all its lines.
void LineEditPlainText::resize_to_text()
{
    const int text = fontMetrics().height();
    const QStyleOptionFrame frame;
    const int height = style()->sizeFromContents(QStyle::CT_LineEdit, &frame, {0, text + 2}, this).height();
    document()->setDocumentMargin((height - 2 * frameWidth() - text) / 2.0);
    const int lines = document()->blockCount();
    setFixedHeight(height + (std::min(lines, MOST_LINES) - 1) * text);
    setVerticalScrollBarPolicy(lines > MOST_LINES ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
}

void LineEditPlainText::insertFromMimeData(const QMimeData* source)
{
    insertPlainText(without_last_breaks(source->text()));
}

bool LineEditPlainText::select_next_place()
{
    static const QRegularExpression place(R"(<\w[^<>$]*>)"); // which "$a < $b and $c > 1" has none of
    const QRegularExpressionMatch found = place.match(text(), textCursor().position());
    if (!found.hasMatch())
        return false;
    QTextCursor cursor = textCursor();
    cursor.setPosition(static_cast<int>(found.capturedStart()));
    cursor.setPosition(static_cast<int>(found.capturedEnd()), QTextCursor::KeepAnchor);
    setTextCursor(cursor);
    return true;
}

void LineEditPlainText::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_Tab:
        if (!select_next_place())
            QWidget::focusNextPrevChild(true); // a QTextEdit keeps the focus
        return;
    case Qt::Key_Backtab:
        QWidget::focusNextPrevChild(false);
        return;
    case Qt::Key_Enter:
        Q_EMIT enter_key_pressed();
        return;
    case Qt::Key_Return: // there is but one line; a dialog may have a use for the key
        return event->ignore();
    default:
        QTextEdit::keyPressEvent(event);
    }
}

void LineEditPlainText::mousePressEvent(QMouseEvent* event)
{
    QTextEdit::mousePressEvent(event);
    Q_EMIT clicked();
}

void LineEditPlainText::focusInEvent(QFocusEvent* event)
{
    Q_EMIT focus_in(event->reason());
    QTextEdit::focusInEvent(event);
    if (event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason)
        selectAll(); // as other fields of one line do
    update();        // the frame shows it
}

void LineEditPlainText::focusOutEvent(QFocusEvent* event)
{
    Q_EMIT focus_out();
    QTextEdit::focusOutEvent(event);
    update();
}

}

#include "moc_line_edit_plain_text.cpp"
