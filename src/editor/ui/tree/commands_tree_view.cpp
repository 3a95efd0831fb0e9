#include "editor/ui/tree/commands_tree_view.h"

#include "editor/core/texts/translation.h"
#include "editor/core/tree/command_filter.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/menu/actions_menu.h"
#include "editor/ui/support/row_order.h"
#include "editor/ui/tree/drop_indicator.h"
#include "editor/ui/tree/row_painter.h"

#include <QAbstractProxyModel>
#include <QApplication>
#include <QContextMenuEvent>
#include <QDrag>
#include <QHeaderView>
#include <QMimeData>
#include <QPainter>
#include <QScrollBar>
#include <QStyleOption>

#include <algorithm>
#include <set>

namespace tarvik::editor {

CommandsTreeView::CommandsTreeView(QWidget* parent)
    : QTreeView(parent), painter_(new TreeCommandStyledDelegate(this)), actions_menu_(new ActionsMenu(this)),
      exporting_(this)
{
    setHeaderHidden(true);
    header()->setMinimumSectionSize(0);
    header()->setStretchLastSection(false);
    setRootIsDecorated(false);
    setExpandsOnDoubleClick(false);
    setEditTriggers(NoEditTriggers);
    setSelectionMode(ExtendedSelection);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    verticalScrollBar()->setStyleSheet(STYLE_SCROLLBAR);
    setMouseTracking(true);
    setItemDelegate(painter_);
    setDropIndicatorShown(false); // paintEvent does, by the place where blocks really land

    auto* style = new RowDragDropIndicatorStyle(QApplication::style()->name());
    style->setParent(this);
    setStyle(style);
    set_read_only(false);

    on(header(), &QHeaderView::sectionResized, this, [this] { scheduleDelayedItemsLayout(); });
    on(this, &QTreeView::doubleClicked, this, &CommandsTreeView::edit_block);
    on(actions_menu_, &ActionsMenu::action_triggered, this, [this](const BlockType& action_class) {
        Q_EMIT action_event_signal(CreateEventData{.action_class = &action_class});
    });
}

void CommandsTreeView::set_read_only(bool read_only)
{
    is_read_only_ = read_only;
    setDragDropMode(read_only ? NoDragDrop : InternalMove);
    if (menu_)
        menu_->close(); // it offers what can't be done any more
    viewport()->update();
}

void CommandsTreeView::set_robot_type(RobotType type)
{
    actions_menu_->set_robot_type(type);
    painter_->set_animated(type != RobotType::DESKTOP);
}

CommandTreeViewModel* CommandsTreeView::tree() const
{
    const auto* proxy = qobject_cast<const QAbstractProxyModel*>(model());
    return qobject_cast<CommandTreeViewModel*>(proxy ? proxy->sourceModel() : model());
}

CommandsTreeView::Blocks CommandsTreeView::selected_blocks() const
{
    Blocks blocks;
    if (tree())
        for (const QModelIndex& row : from_top_to_bottom(selectionModel()->selectedRows()))
            blocks.push_back(block_at(row)->shared_from_this());
    return blocks;
}

// One that has steps of its own, such as "Add Mask", is complete without others.
BlockPtr CommandsTreeView::selected_empty_block() const
{
    const Blocks selected = selected_blocks();
    const bool is_waiting = selected.size() == 1 && selected.front()->children().empty() &&
                            selected.front()->type().modify_children && !selected.front()->type().steps &&
                            !tree()->is_imported(*selected.front());
    return is_waiting ? selected.front() : nullptr;
}

// Without those that come along with a block around them.
CommandsTreeView::Blocks CommandsTreeView::topmost_selected() const
{
    const Blocks blocks = selected_blocks();
    std::set<const Block*> all;
    for (const BlockPtr& block : blocks)
        all.insert(block.get());
    Blocks topmost;
    std::ranges::copy_if(blocks, std::back_inserter(topmost), [&](const BlockPtr& block) {
        const Block* around = block->parent();
        while (around && !all.contains(around))
            around = around->parent();
        return !around;
    });
    return topmost;
}

// Invalid while a search hides it.
QModelIndex CommandsTreeView::row_of(const Block& block) const
{
    const QModelIndex row = tree()->index_of(block);
    const auto* proxy = qobject_cast<const QAbstractProxyModel*>(model());
    return proxy ? proxy->mapFromSource(row) : row;
}

bool CommandsTreeView::is_open(const Block& block) const
{
    return isExpanded(row_of(block));
}

void CommandsTreeView::toggle(const Block& block)
{
    setExpanded(row_of(block), !is_open(block));
}

void CommandsTreeView::select(const Block& block)
{
    reveal(block);
    if (const QModelIndex row = row_of(block); row.isValid())
        setCurrentIndex(row);
}

void CommandsTreeView::reveal(const Block& block)
{
    if (auto* found = qobject_cast<CommandTreeProxyModel*>(model()))
        found->show_too(block);
    const QModelIndex row = row_of(block);
    for (QModelIndex around = row.parent(); around.isValid(); around = around.parent())
        expand(around);
    scrollTo(row);
    if (!viewport()->rect().contains(visualRect(row))) // Qt takes all rows for as high as the last ones
        scrollTo(row, PositionAtBottom);
}

// A loop fails with a block inside it, which comes after it and is the one to look at.
const Block* CommandsTreeView::failed_block() const
{
    const Block* failed = nullptr;
    tree()->root()->visit([&](const Block& block) {
        if (block.state() == ExecuteState::ERROR && (!failed || block.parent() == failed))
            failed = &block;
    });
    return failed && failed->parent() ? failed : nullptr;
}

// For a row that is out of sight Qt would measure all those before it, thousands of them in a long scenario.
QRect CommandsTreeView::visualRect(const QModelIndex& index) const
{
    int most_in_sight = viewport()->height() / TreeCommandStyledDelegate::LEAST_HEIGHT + 1;
    for (QModelIndex row = indexAt({0, 0}); row.isValid() && most_in_sight-- > 0; row = indexBelow(row))
        if (row == index)
            return QTreeView::visualRect(index);
    return {};
}

QRegion CommandsTreeView::visualRegionForSelection(const QItemSelection&) const
{
    return viewport()->rect();
}

void CommandsTreeView::dataChanged(const QModelIndex& first, const QModelIndex& last, const QList<int>& roles)
{
    QTreeView::dataChanged(first, last, roles);
    if (!first.isValid()) // of all rows, which may have other heights now
        scheduleDelayedItemsLayout();
}

// The rows leave the scroll bar its place, so that nothing is laid out anew when it comes and goes.
void CommandsTreeView::resizeEvent(QResizeEvent* event)
{
    header()->resizeSection(0, width() - 2 * frameWidth() - verticalScrollBar()->sizeHint().width());
    QTreeView::resizeEvent(event);
}

void CommandsTreeView::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange && tree())
        tree()->retranslate();
    QTreeView::changeEvent(event);
}

// An empty scenario says how to begin.
void CommandsTreeView::paintEvent(QPaintEvent* event)
{
    QTreeView::paintEvent(event);
    QPainter painter(viewport());
    if (const auto place = dragged_to_ ? drop_place(*dragged_to_) : std::nullopt;
        place && !place->mark.isNull()) {
        QStyleOption mark;
        mark.initFrom(this);
        mark.rect = place->mark;
        style()->drawPrimitive(QStyle::PE_IndicatorItemViewItemDrop, &mark, &painter, this);
    }
    if (!tree() || tree()->rowCount() > 0 || is_read_only_)
        return;
    painter.setPen(palette().color(QPalette::PlaceholderText));
    painter.drawText(viewport()->rect().adjusted(24, 24, -24, -24), Qt::AlignCenter | Qt::TextWordWrap,
                     T("CommandsTreeView",
                       "This scenario has no commands yet.\n\nBegin with \"Add\". Or click "
                       "\"Teach robot\" and right-click an element on its screen."));
}

void CommandsTreeView::contextMenuEvent(QContextMenuEvent* event)
{
    guarded([&] {
        if (!tree())
            return;
        menu_ = new QMenu(this);
        menu_->setAttribute(Qt::WA_DeleteOnClose);
        fill_menu(*menu_, indexAt(event->pos()));
        if (menu_->isEmpty())
            delete menu_;
        else
            menu_->popup(event->globalPos());
    });
}

void CommandsTreeView::keyPressEvent(QKeyEvent* event)
{
    guarded([&] {
        if (!tree())
            QTreeView::keyPressEvent(event);
        else if (event->matches(QKeySequence::Copy))
            copy_selected_actions();
        else if (event->matches(QKeySequence::Paste)) {
            const QModelIndex cursor = tree()->find_cursor();
            const Block* current = block_at(currentIndex());
            if (!is_read_only_)
                paste_actions(cursor.isValid() || !current ? cursor : tree()->index_of(*current));
        } else if (event->matches(QKeySequence::Delete))
            delete_selected();
        else
            QTreeView::keyPressEvent(event);
    });
}

// Rows show themselves what they hold. What Qt puts there, such as the colour of a selected row, goes.
void CommandsTreeView::drawBranches(QPainter* painter, const QRect& place, const QModelIndex&) const
{
    painter->fillRect(place, palette().base());
}

// Whether the event is about the sign that opens and closes a row, and not about its block.
bool CommandsTreeView::toggle_at(const QMouseEvent& event)
{
    const QModelIndex row = indexAt(event.pos());
    if (event.button() != Qt::LeftButton || !has_chevron_at(event.pos()))
        return false;
    setExpanded(row, !isExpanded(row));
    return true;
}

bool CommandsTreeView::has_chevron_at(const QPoint& place) const
{
    const QModelIndex row = indexAt(place);
    return row.isValid() && model()->hasChildren(row) &&
           TreeCommandStyledDelegate::place_of_chevron(visualRect(row)).contains(place);
}

void CommandsTreeView::mousePressEvent(QMouseEvent* event)
{
    if (!toggle_at(*event))
        QTreeView::mousePressEvent(event);
}

void CommandsTreeView::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (!toggle_at(*event))
        QTreeView::mouseDoubleClickEvent(event);
}

void CommandsTreeView::mouseMoveEvent(QMouseEvent* event)
{
    const Qt::CursorShape shape = has_chevron_at(event->pos()) ? Qt::PointingHandCursor : Qt::ArrowCursor;
    if (viewport()->cursor().shape() != shape)
        viewport()->setCursor(shape);
    QTreeView::mouseMoveEvent(event);
}

// Blocks move within the tree and stay the same ones, so the drag itself carries nothing.
void CommandsTreeView::startDrag(Qt::DropActions)
{
    auto* data = new QMimeData;
    data->setData(tree()->mimeTypes().front(), {});
    auto* drag = new QDrag(this);
    drag->setMimeData(data);
    drag->setPixmap(viewport()->grab(visualRect(currentIndex())));
    drag->setHotSpot({-12, -12}); // so that nothing covers the place where it will land
    drag->exec(Qt::MoveAction);
}

std::optional<CommandsTreeView::DropPlace> CommandsTreeView::drop_place(const QPoint& pointer) const
{
    const CommandTreeViewModel& tree = *this->tree();
    const QModelIndex row = indexAt(pointer);
    if (!row.isValid())
        return DropPlace{{}, tree.rowCount(), {}};
    for (QModelIndex around = row; around.isValid(); around = around.parent())
        if (selectionModel()->isSelected(around))
            return {}; // nothing goes into itself

    const QModelIndex block = tree.index_of(*block_at(row));
    const auto takes_blocks = [&](const QModelIndex& around) {
        return tree.flags(around).testFlag(Qt::ItemIsDropEnabled);
    };
    const auto land = [&](const QModelIndex& around, int place, const QRect& mark) {
        return takes_blocks(around) ? std::optional(DropPlace{around, place, mark}) : std::nullopt;
    };
    const QRect place = visualRect(row);
    const int edge = std::clamp(place.height() / 5, 2, 12), from_top = pointer.y() - place.top(),
              from_bottom = place.bottom() - pointer.y();
    bool is_above = from_top < edge, is_below = !is_above && from_bottom < edge;
    if (!is_above && !is_below) {
        if (takes_blocks(block))
            return land(block, tree.rowCount(block), place);
        if (tree.rowCount(block) > 0) // such as the branches of a condition
            return {};
        is_above = from_top < from_bottom;
    }
    if (is_above)
        return land(block.parent(), block.row(), {place.left(), place.top(), place.width(), 1});
    const QRect below(place.left(), place.bottom(), place.width(), 1);
    if (isExpanded(row) && model()->hasChildren(row))
        return land(block, 0, below); // between the block and the first one inside it
    return land(block.parent(), block.row() + 1, below);
}

// Qt scrolls near the edges.
void CommandsTreeView::dragMoveEvent(QDragMoveEvent* event)
{
    QTreeView::dragMoveEvent(event);
    guarded([&] {
        dragged_to_ = event->position().toPoint();
        event->setAccepted(event->source() == this && !is_read_only_ && drop_place(*dragged_to_));
    });
    viewport()->update();
}

void CommandsTreeView::dragLeaveEvent(QDragLeaveEvent* event)
{
    dragged_to_.reset();
    viewport()->update();
    QTreeView::dragLeaveEvent(event);
}

void CommandsTreeView::dropEvent(QDropEvent* event)
{
    dragged_to_.reset();
    guarded([&] {
        if (event->source() != this || is_read_only_)
            return;
        const std::optional<DropPlace> place = drop_place(event->position().toPoint());
        if (!place)
            return;
        CommandTreeViewModel& tree = *this->tree();
        Blocks moved = topmost_selected();
        std::erase_if(moved, [&](const BlockPtr& block) {
            return !(tree.flags(tree.index_of(*block)) & Qt::ItemIsDragEnabled);
        });
        tree.move_blocks(moved, place->around, place->row);
        if (!moved.empty())
            reveal(*moved.front());
    });
    event->accept();
    stopAutoScroll();
    setState(NoState);
    viewport()->update();
}

}

#include "moc_commands_tree_view.cpp"
