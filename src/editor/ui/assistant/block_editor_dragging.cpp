// How cards are moved with the mouse.
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/block_editor.h"
#include "editor/ui/assistant/insertion_slot_widget.h"
#include "editor/ui/support/guarded.h"

#include <QDrag>
#include <QDragEnterEvent>
#include <QMimeData>
#include <QPointer>

#include <algorithm>

namespace tarvik::editor {

namespace {

// The drag carries the id of a block as UTF-8 bytes under this format. dragEnterEvent turns away
// drags that lack it, so text or files from elsewhere can't land among the cards.
const QString ACTION_MIME = "application/x-tarvik-action-uid";

// The nearest widget of a class around another one, or that itself.
template <class Widget>
Widget* around(QWidget* inner)
{
    // The walk ends at the first match or at the top. A null `inner` passes through as well,
    // because qobject_cast of null is null, so callers only have to test the result.
    while (inner && !qobject_cast<Widget*>(inner))
        inner = inner->parentWidget();
    return qobject_cast<Widget*>(inner);
}

}

// Returns when the card was dropped. Until then a rebuild would take the card away under the mouse.
void BlockEditor::drag(const std::string& uid)
{
    auto* data = new QMimeData;
    data->setData(ACTION_MIME, QByteArray::fromStdString(uid));
    auto* drag = new QDrag(this);
    drag->setMimeData(data);
    // exec() runs its own event loop, in which this editor may be deleted. The guarded pointer
    // tells so afterwards, and no member may be touched before it is checked.
    const QPointer<BlockEditor> self = this;
    is_dragging_ = true;
    drag->exec(Qt::MoveAction);
    if (!self)
        return;
    // Cleared before the signal below, so that a rebuild made in answer to it is not put off once
    // more.
    is_dragging_ = false;
    // A drag may also end outside or be cancelled, so the line is hidden here whatever happened.
    show_drop_indicator({});
    if (std::exchange(must_rebuild_, false))
        Q_EMIT requests_.rebuild_requested();
}

void BlockEditor::dragEnterEvent(QDragEnterEvent* event)
{
    // While this stays unaccepted, as in a read-only scenario or beside a proposal, Qt sends no
    // move or drop events here.
    if (can_change() && event->mimeData()->hasFormat(ACTION_MIME))
        event->acceptProposedAction();
}

void BlockEditor::dragMoveEvent(QDragMoveEvent* event)
{
    guarded([&] {
        // The event counts from the viewport, while ensureVisible() wants a place in the scrolled
        // content.
        const QPoint place = widget()->mapFrom(viewport(), event->position().toPoint());
        ensureVisible(0, place.y(), 0, 30); // near an edge the cards move on
        show_drop_indicator(drop_target(*event));
    });
    event->acceptProposedAction();
}

void BlockEditor::dragLeaveEvent(QDragLeaveEvent*)
{
    show_drop_indicator({});
}

void BlockEditor::dropEvent(QDropEvent* event)
{
    guarded([&] {
        show_drop_indicator({});
        const std::optional<DropTarget> target = drop_target(*event);
        if (!target)
            return event->ignore();
        event->acceptProposedAction();
        Q_EMIT requests_.action_moved(event->mimeData()->data(ACTION_MIME).toStdString(), target->card->uid(),
                                      target->position);
    });
}

std::optional<BlockEditor::DropTarget> BlockEditor::drop_target(const QDropEvent& event) const
{
    const QPoint pointer = event.position().toPoint();
    QWidget* below = viewport()->childAt(pointer);
    std::optional<DropTarget> target;
    // Slots are tried before cards, since a slot may lie within a card and the search for a card
    // would then find the one around it.
    if (const auto* slot = around<InsertionSlotWidget>(below)) {
        const auto& [after, parent] = slot->place();
        if (after == TOP_ANCHOR_UID)
            target = {cards().front(), DropPosition::BEFORE};
        else
            target = {card(after), parent.empty() ? DropPosition::AFTER : DropPosition::INSIDE};
    } else if (auto* card = around<ActionBlockWidget>(below)) {
        // How far down the card the pointer is, from 0 at the top to 1 at the bottom. In a card
        // 120 high, 30 gives 0.25 and lands before it; 60 gives 0.5 and lands inside if its type
        // takes children, else after it.
        const double share = double(card->mapFrom(viewport(), pointer).y()) / std::max(card->height(), 1);
        // Only the middle third means inside. A branch has no places before or after it, so its
        // outer parts give no target.
        if (card->block().type().modify_children && share > 0.33 && share < 0.67)
            target = {card, DropPosition::INSIDE};
        else if (!card->is_branch())
            target = {card, share < 0.5 ? DropPosition::BEFORE : DropPosition::AFTER};
    }
    // A card can't land on itself or on a card nested in it, which would make a block its own
    // descendant. The cards of children are widgets within the parent's card, so isAncestorOf()
    // finds any depth.
    const QWidget* dragged = card(event.mimeData()->data(ACTION_MIME).toStdString());
    const bool is_inside_itself =
        target && dragged && (dragged == target->card || dragged->isAncestorOf(target->card));
    return is_inside_itself ? std::nullopt : target;
}

void BlockEditor::show_drop_indicator(const std::optional<DropTarget>& target)
{
    if (!drop_indicator_)
        return;
    drop_indicator_->setVisible(target.has_value());
    if (!target)
        return;
    constexpr int INDENT = 12, THICKNESS = 3;
    QRect card(target->card->mapTo(widget(), QPoint()), target->card->size());
    if (target->position == DropPosition::INSIDE)
        card.setLeft(card.left() + INDENT);
    // QRect::bottom() is the last row within the card, hence the 1. A card at 100 with height 40
    // gets its line around 100 or 140, drawn from 99 or 139 with 3 of thickness. Inside is shown
    // at the lower edge too, told apart by the indent.
    const int y = target->position == DropPosition::BEFORE ? card.top() : card.bottom() + 1;
    drop_indicator_->setGeometry(card.left(), y - THICKNESS / 2, card.width(), THICKNESS);
    drop_indicator_->raise();
}

}
