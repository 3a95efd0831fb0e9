/*
 * A line edit that strips markup and whitespace from its input and marks itself with a red frame
 * when it was left empty.
 */
#include "editor/ui/widgets/client_line_edit.h"

#include <QPainter>
#include <QTextDocumentFragment>
#include <QValidator>

namespace tarvik::editor {

namespace {

class Cleaner : public QValidator
{
public:
    using QValidator::QValidator;

    State validate(QString& text, int& cursor) const override
    {
        if (const QString clean = cleaned(text); clean != text) {
            // The cursor moves back by what was removed before it: in "ab cd" at 4, the left part
            // "ab c" becomes "abc", so it lands at 3.
            cursor = static_cast<int>(cleaned(text.left(cursor)).size());
            text = clean;
        }
        return Acceptable;
    }

private:
    static QString cleaned(QString text)
    {
        // Markup goes first, since its tags need their spaces to be parsed.
        if (Qt::mightBeRichText(text))
            text = QTextDocumentFragment::fromHtml(text).toPlainText();
        return text.remove(QRegularExpression("\\s"));
    }
};

}

ClientQLineEditWidget::ClientQLineEditWidget(QWidget* parent) : QLineEdit(parent)
{
    setValidator(new Cleaner(this));
}

bool ClientQLineEditWidget::check()
{
    is_missing_ = text().isEmpty();
    update();
    return !is_missing_;
}

void ClientQLineEditWidget::focusOutEvent(QFocusEvent* event)
{
    check();
    QLineEdit::focusOutEvent(event);
}

void ClientQLineEditWidget::paintEvent(QPaintEvent* event)
{
    QLineEdit::paintEvent(event);
    // The frame goes as soon as something is typed, without waiting for the next check().
    if (!is_missing_ || !text().isEmpty())
        return;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::red, 1.2));
    // Moved in by half the pen's width of 1.2, so the stroke isn't clipped at the edge.
    painter.drawRoundedRect(QRectF(rect()).adjusted(0.6, 0.6, -0.6, -0.6), 2, 2);
}

}

#include "moc_client_line_edit.cpp"
