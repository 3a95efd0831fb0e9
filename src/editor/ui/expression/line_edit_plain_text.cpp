#include "editor/ui/expression/line_edit_plain_text.h"

LineEditPlainText::LineEditPlainText(QWidget* parent) : QTextEdit(parent)
{
    setAcceptRichText(false);
    setLineWrapMode(NoWrap);
    setFixedHeight(fontMetrics().height() + 8);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

QString LineEditPlainText::text() const
{
    return toPlainText();
}

void LineEditPlainText::setText(const QString& text)
{
    setPlainText(text);
}

#include "moc_line_edit_plain_text.cpp"
