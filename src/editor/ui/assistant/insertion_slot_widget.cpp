/*
 * Turns a thin gap between cards into a field for an instruction and back again. The slot shows
 * one content at a time: nothing, the row to type in, or a label while an answer is awaited, and
 * fill() makes each of these changes. What the row reports passes through the slot, which adds its
 * place and hands it on through the shared CardRequests. A blank row closes shortly after losing
 * the focus, unless the user is picking from the list, which `is_picking_` remembers. A row with
 * text stays open.
 */
#include "editor/ui/assistant/insertion_slot_widget.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/support/discard.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/event_filters.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QTimer>
#include <QToolButton>

#include <algorithm>
#include <chrono>

namespace tarvik::editor {

using namespace std::chrono_literals;

namespace {

constexpr int GREATEST_TEXT_HEIGHT = 160, RESTING_HEIGHT = 8, BORDER = 1;

}

InstructionEdit::InstructionEdit(int least_height, QWidget* parent)
    : GrowingTextEdit(least_height, GREATEST_TEXT_HEIGHT, parent)
{
    // Centres a single line in the least height: half of what the line leaves free, less the
    // border. With height 40 and line spacing 16 that is 24 / 2 - 1 = 11; it never falls below 4.
    document()->setDocumentMargin(std::max(4, (least_height - fontMetrics().lineSpacing()) / 2 - BORDER));
}

void InstructionEdit::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        return QPlainTextEdit::keyPressEvent(event);
    if (event->modifiers() & Qt::ShiftModifier)
        insertPlainText("\n");
    else
        Q_EMIT submitted();
}

InstructionRow::InstructionRow(int height, const QString& example, QWidget* parent)
    : QWidget(parent), edit_(new InstructionEdit(height))
{
    edit_->setStyleSheet(STYLE_SLOT_INPUT_MULTILINE);
    edit_->setPlaceholderText(example);
    edit_->setToolTip(T("InsertionSlotWidget", "Enter to submit, Shift+Enter for a new line (paste several "
                                               "lines to add multiple actions at once)"));
    auto* pick = new QToolButton;
    pick->setText("+");
    pick->setToolTip(T("InsertionSlotWidget", "Add an action from the list"));
    pick->setFixedSize(height, height);
    pick->setCursor(Qt::PointingHandCursor);
    pick->setStyleSheet(STYLE_ADD_BUTTON);

    // The button and the field were made without a parent; adding them to this layout makes the
    // row their owner.
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(4);
    row->addWidget(pick, 0, Qt::AlignTop);
    row->addWidget(edit_, 1);
    setFocusProxy(edit_);

    on(pick, &QToolButton::clicked, this, [this] { Q_EMIT pick_requested(); });
    // Blank text stops here, so whoever hears the row's signal can rely on trimmed text that is
    // not empty.
    on(edit_, &InstructionEdit::submitted, this, [this] {
        if (!is_blank())
            Q_EMIT submitted(edit_->toPlainText().trimmed());
    });
}

void InstructionRow::set_text(const QString& text)
{
    edit_->setPlainText(text);
    edit_->moveCursor(QTextCursor::End);
}

void InstructionRow::set_failed_text(const QString& text)
{
    // The text has to come before the red style. After an earlier failure the handler below is
    // already connected, and setting the text later would make it take the red away at once.
    set_text(text);
    edit_->setStyleSheet(STYLE_SLOT_INPUT_MULTILINE_INVALID);
    edit_->setFocus();
    on(edit_, &QPlainTextEdit::textChanged, this, [this] {
        if (edit_->styleSheet() != STYLE_SLOT_INPUT_MULTILINE)
            edit_->setStyleSheet(STYLE_SLOT_INPUT_MULTILINE);
    });
}

InsertionSlotWidget::InsertionSlotWidget(CardRequests& requests, InsertionPlace place, Kind kind,
                                         QWidget* parent)
    : QWidget(parent), requests_(requests), place_(std::move(place)), kind_(kind)
{
    setToolTip(T("InsertionSlotWidget", "Click to add an action here."));
    setCursor(Qt::PointingHandCursor);
    setAttribute(Qt::WA_Hover); // painted anew when the mouse comes and goes
    collapse();
}

InstructionRow& InsertionSlotWidget::expand()
{
    // An open row is kept with its text and only gets the focus, so a second click loses nothing.
    if (!row_) {
        fill(kind_ == ALWAYS_OPEN
                 ? new InstructionRow(40, T("InsertionSlotWidget", "e.g. \"Open www.example.com\""))
                 : new InstructionRow(30, T("InsertionSlotWidget", "e.g. \"Click the Login button\"")));
        on(row_, &InstructionRow::submitted, this, &InsertionSlotWidget::submit);
        on(row_, &InstructionRow::pick_requested, this, [this] {
            // Set before the signal, because the list that opens takes the focus, and the row
            // would otherwise be closed as abandoned.
            is_picking_ = true;
            Q_EMIT requests_.pick_action_requested(place_);
        });
        auto* focus = new FocusEventFilter(&row_->edit());
        on(focus, &FocusEventFilter::focus_in, this, [this] { is_picking_ = false; });
        // Bound to the row, so it ends with it. The timer is bound to the slot, which may have
        // other content by then; collapse_when_left() therefore looks at the state anew.
        on(focus, &FocusEventFilter::focus_out, row_, [this] {
            // The focus may come back at once, as from a menu.
            QTimer::singleShot(150ms, this, [this] { collapse_when_left(); });
        });
    }
    row_->edit().setFocus();
    return *row_;
}

void InsertionSlotWidget::collapse()
{
    // This also sets `row_` to null, without which expand() would keep the old row instead of
    // making an empty one.
    fill(nullptr);
    if (kind_ == ALWAYS_OPEN)
        expand();
}

void InsertionSlotWidget::end_pick()
{
    is_picking_ = false;
    // Text typed before the list was opened keeps the row open.
    if (row_ && row_->is_blank() && kind_ != ALWAYS_OPEN)
        collapse();
}

void InsertionSlotWidget::collapse_when_left()
{
    if (!is_picking_ && row_ && !row_->edit().hasFocus())
        end_pick();
}

void InsertionSlotWidget::submit(const QString& text)
{
    auto* label = new QLabel(T("InsertionSlotWidget", "⟳  Generating…") + "  " + text);
    // Otherwise QLabel would guess the format, and an instruction with tags in it could be shown
    // as rich text.
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    label->setStyleSheet(STYLE_GENERATING);
    // The label is in place before anybody hears of the instruction, so an answer that comes at
    // once, such as a failure, finds the slot already generating and can open the row again.
    fill(label);
    Q_EMIT requests_.instruction_submitted(text, place_);
}

void InsertionSlotWidget::fill(QWidget* content)
{
    if (content_)
        discard(content_);
    content_ = content;
    // Null for the label as well as for no content. Content without a row is what is_generating()
    // goes by.
    row_ = qobject_cast<InstructionRow*>(content);
    is_picking_ = false;
    // This fixes both the least and the greatest height at 8; both are released below when content
    // comes, or it would be squeezed into the thin line.
    if (!content)
        return setFixedHeight(RESTING_HEIGHT);
    // The layout is made once and stays, even when the slot is empty again.
    if (!layout()) {
        auto* column = new QVBoxLayout(this);
        column->setContentsMargins(8, 2, 8, 2);
    }
    layout()->addWidget(content);
    setMinimumHeight(0);
    setMaximumHeight(QWIDGETSIZE_MAX);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

void InsertionSlotWidget::mousePressEvent(QMouseEvent* event)
{
    // An ignored press would go on to the parent widget, which may be a card.
    event->accept();
    guarded([&] { expand(); });
}

void InsertionSlotWidget::paintEvent(QPaintEvent*)
{
    if (content_)
        return;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // The line keeps 8 free on either side. At the resting height of 8 it runs from 2.5 to 5.5, so
    // its centre is at 4.
    const QRectF line(8, height() / 2. - 1.5, width() - 16, 3);
    if (underMouse()) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(ACCENT));
        painter.drawRoundedRect(line, 1.5, 1.5);
    } else {
        QColor faint = palette().color(QPalette::Mid);
        faint.setAlphaF(0.5F);
        painter.setPen(QPen(faint, 1, Qt::DashLine));
        painter.drawLine(line.left(), line.center().y(), line.right(), line.center().y());
    }
}

}

#include "moc_insertion_slot_widget.cpp"
