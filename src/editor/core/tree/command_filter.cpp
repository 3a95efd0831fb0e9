/*
 * Narrows the command tree to the blocks that a search text finds, with the blocks around them.
 * Without a text, rows map one to one. With a text, the shown children of each block are worked
 * out for the whole tree, and rows and indexes are read from that map. Indexes of this model and
 * its source carry the same Block pointer, which is what ties them together. Changes in the source
 * pass on as the same row changes while there is no text, else as a layout change that begins
 * before the source changes and ends after.
 */
#include "editor/core/tree/command_filter.h"

#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"

#include <algorithm>

namespace tarvik::editor {

const CommandTreeViewModel& CommandTreeProxyModel::source() const
{
    // Needs a source that is set and is a CommandTreeViewModel, as the cast checks neither.
    return static_cast<const CommandTreeViewModel&>(*sourceModel());
}

void CommandTreeProxyModel::setFilterText(const QString& text)
{
    if (text == text_)
        return;
    beginResetModel();
    text_ = text;
    // The ids belong to the former text, and must go before find_all_shown reads them.
    shown_too_.clear();
    find_all_shown();
    endResetModel();
}

void CommandTreeProxyModel::show_too(const Block& block)
{
    // The id is only noted for a block that is hidden now; one already noted needs no second
    // layout.
    if (!is_filtered() || index_of(block).isValid() || !shown_too_.insert(block.unique_id()).second)
        return;
    begin_relayout();
    end_relayout();
}

void CommandTreeProxyModel::setSourceModel(QAbstractItemModel* source)
{
    beginResetModel();
    // Signals of the former source must no longer reach the handlers below.
    for (const QMetaObject::Connection& connection : std::exchange(connections_, {}))
        disconnect(connection);
    QAbstractProxyModel::setSourceModel(source);
    find_all_shown();

    if (!source)
        return endResetModel();
    using Model = QAbstractItemModel;
    auto follow = [&](auto signal, auto handler) {
        connections_.push_back(connect(source, signal, this, handler));
    };
    follow(&Model::dataChanged, [this](const QModelIndex& first, const QModelIndex& last) {
        // An invalid pair means all rows and passes as it is; a range with a hidden end is
        // dropped.
        if (QModelIndex from = mapFromSource(first), to = mapFromSource(last);
            from.isValid() == first.isValid() && to.isValid() == last.isValid())
            Q_EMIT dataChanged(from, to);
    });
    // By now only the QObject part of the source is left, so nothing here may call source().
    follow(&QObject::destroyed, [this] {
        beginResetModel();
        shown_.clear();
        endResetModel();
    });
    follow(&Model::modelAboutToBeReset, [this] { beginResetModel(); });
    follow(&Model::modelReset, [this] {
        find_all_shown();
        endResetModel();
    });
    follow(&Model::rowsAboutToBeInserted, [this](const QModelIndex& parent, int first, int last) {
        // While filtered, the row numbers of the source are not those shown here, and only a new
        // search tells which blocks appear.
        is_filtered() ? begin_relayout() : beginInsertRows(mapFromSource(parent), first, last);
    });
    follow(&Model::rowsInserted, [this] { is_filtered() ? end_relayout() : endInsertRows(); });
    follow(&Model::rowsAboutToBeRemoved, [this](const QModelIndex& parent, int first, int last) {
        is_filtered() ? begin_relayout() : beginRemoveRows(mapFromSource(parent), first, last);
    });
    follow(&Model::rowsAboutToBeMoved, [this](const QModelIndex& from, int first, int last,
                                              const QModelIndex& to, int row) {
        is_filtered()
            ? begin_relayout()
            : static_cast<void>(beginMoveRows(mapFromSource(from), first, last, mapFromSource(to), row));
    });
    follow(&Model::rowsMoved, [this] { is_filtered() ? end_relayout() : endMoveRows(); });
    follow(&Model::rowsRemoved, [this] { is_filtered() ? end_relayout() : endRemoveRows(); });
    endResetModel();
}

void CommandTreeProxyModel::begin_relayout()
{
    Q_EMIT layoutAboutToBeChanged();
    // Must run before the source changes, while each pointer still leads to a living block. Weak
    // pointers then tell which blocks are gone.
    for (const QModelIndex& index : persistentIndexList())
        kept_.emplace_back(index, block_at(index)->weak_from_this());
}

void CommandTreeProxyModel::end_relayout()
{
    // The map comes first, as index_of reads it. A block that is gone or hidden gets an invalid
    // index.
    find_all_shown();
    for (const auto& [before, kept] : std::exchange(kept_, {})) {
        const BlockPtr block = kept.lock();
        changePersistentIndex(before, block ? index_of(*block) : QModelIndex());
    }
    Q_EMIT layoutChanged();
}

void CommandTreeProxyModel::find_all_shown()
{
    shown_.clear();
    if (is_filtered() && sourceModel())
        find_shown(*source().root(), plain_for_search(text_.toStdString()), false);
}

// Whether the block, or one inside it, is what is searched.
bool CommandTreeProxyModel::find_shown(Block& block, const std::string& query, bool is_inside_shown)
{
    // Once a block was asked for by show_too, everything below it is shown as well.
    const bool is_shown_too = is_inside_shown || shown_too_.contains(block.unique_id());
    std::vector<Block*> children;
    for (const BlockPtr& child : block.children())
        if (find_shown(*child, query, is_shown_too))
            children.push_back(child.get());
    // Children keep their order in the tree, on which the binary search in index_of relies.
    if (!children.empty())
        shown_.emplace(&block, std::move(children));
    // A match brings the blocks around it, but not its own children: of a group with A, which
    // matches, and B, which does not, only A is listed.
    return shown_.contains(&block) || is_shown_too || is_cursor(block) ||
           has_all_words(source().searched_text(block), query);
}

QModelIndex CommandTreeProxyModel::index_of(const Block& block) const
{
    const auto siblings = shown_.find(block.parent());
    if (siblings == shown_.end())
        return {};
    // With places 0, 3 and 7 shown, the block at 3 gets row 1. A hidden one at 5 lands on that at
    // 7, and the comparison of pointers rejects it.
    const auto place = std::ranges::lower_bound(siblings->second, block.place(), {}, &Block::place);
    return place != siblings->second.end() && *place == &block
               ? createIndex(static_cast<int>(place - siblings->second.begin()), 0, &block)
               : QModelIndex();
}

QModelIndex CommandTreeProxyModel::mapToSource(const QModelIndex& index) const
{
    return index.isValid() ? source().index_of(*block_at(index)) : QModelIndex();
}

QModelIndex CommandTreeProxyModel::mapFromSource(const QModelIndex& index) const
{
    if (!is_filtered())
        return index.isValid() ? createIndex(index.row(), 0, index.internalPointer()) : QModelIndex();
    return index.isValid() ? index_of(*block_at(index)) : QModelIndex();
}

QModelIndex CommandTreeProxyModel::index(int row, int column, const QModelIndex& parent) const
{
    if (column != 0 || row < 0 || !sourceModel())
        return {};
    // Serves both lists, of shared and of plain pointers.
    const auto at = [&](const auto& children) {
        const auto place = static_cast<std::size_t>(row);
        return place < children.size() ? createIndex(row, 0, &*children[place]) : QModelIndex();
    };
    // The source may be handed an index of this model, since block() reads only its pointer.
    const Block& around = source().block(parent);
    if (!is_filtered())
        return at(around.children());
    const auto shown = shown_.find(&around);
    return shown == shown_.end() ? QModelIndex() : at(shown->second);
}

QModelIndex CommandTreeProxyModel::parent(const QModelIndex& index) const
{
    return index.isValid() ? mapFromSource(source().parent(index)) : QModelIndex();
}

int CommandTreeProxyModel::rowCount(const QModelIndex& parent) const
{
    if (!sourceModel())
        return 0;
    const Block& around = source().block(parent);
    if (!is_filtered())
        return static_cast<int>(around.children().size());
    const auto shown = shown_.find(&around);
    return shown == shown_.end() ? 0 : static_cast<int>(shown->second.size());
}

bool CommandTreeProxyModel::removeRows(int row, int count, const QModelIndex& parent)
{
    // All are mapped before the first goes, since each removal renumbers the rest: shown rows 1
    // and 2 may be 3 and 8 in the source, and 8 becomes 7 once 3 is gone.
    std::vector<QPersistentModelIndex> rows; // in the scenario others may stand between them
    for (int i = 0; i < count; ++i)
        rows.emplace_back(mapToSource(index(row + i, 0, parent)));
    for (const QPersistentModelIndex& source : rows)
        if (!sourceModel()->removeRows(source.row(), 1, source.parent()))
            return false;
    return true;
}

std::string plain_for_search(const std::string& text)
{
    // Accents go first, so that the capital letters left behind are lowered too.
    return ascii_lower(to_ascii(text));
}

bool has_all_words(const std::string& plain_text, const std::string& plain_query)
{
    // Words may stand in any order and inside longer words: "op add" is found in "address open".
    // Two spaces in a row give an empty word, which every text holds, and so an empty query
    // matches everything.
    for (std::size_t start = 0; start < plain_query.size();) {
        const std::size_t end = std::min(plain_query.find(' ', start), plain_query.size());
        if (plain_text.find(std::string_view(plain_query).substr(start, end - start)) == plain_text.npos)
            return false;
        start = end + 1;
    }
    return true;
}

bool matches_search(const std::string& query, const std::vector<std::string>& texts)
{
    // A word of the query holds no space, so it cannot match across two joined texts.
    return has_all_words(plain_for_search(join(texts, " ")), plain_for_search(query));
}

}
