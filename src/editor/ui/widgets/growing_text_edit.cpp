#include "editor/ui/widgets/growing_text_edit.h"

#include "editor/ui/support/guarded.h"
#include "editor/ui/support/undo_keys.h"

#include <QAbstractTextDocumentLayout>

#include <algorithm>

namespace tarvik::editor {

GrowingTextEdit::GrowingTextEdit(int least_height, int greatest_height, QWidget* parent)
    : QPlainTextEdit(parent), least_height_(least_height), greatest_height_(greatest_height)
{
    setTabChangesFocus(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    on(document()->documentLayout(), &QAbstractTextDocumentLayout::documentSizeChanged, this,
       &GrowingTextEdit::adjust_height);
    adjust_height();
}

bool GrowingTextEdit::event(QEvent* event)
{
    return !leaves_undo_to_window(*event, document()->isUndoAvailable(), document()->isRedoAvailable()) &&
           QPlainTextEdit::event(event);
}

void GrowingTextEdit::changeEvent(QEvent* event)
{
    QPlainTextEdit::changeEvent(event);
    adjust_height(); // for another font or frame
}

void GrowingTextEdit::adjust_height()
{
    const double lines = document()->documentLayout()->documentSize().height(); // of a plain text, no pixels
    const QMargins frame = contentsMargins();
    const int wanted =
        static_cast<int>(lines * fontMetrics().lineSpacing() + 2 * document()->documentMargin()) +
        frame.top() + frame.bottom();
    setFixedHeight(std::clamp(wanted, least_height_, greatest_height_));
    setVerticalScrollBarPolicy(wanted > greatest_height_ ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
}

}
