/*
 * Walks a tree's model level by level to note which rows are open, or to open them again. Both
 * directions share one walk, which visits each row that has children, even below a closed one. The
 * view must have its model set before either is called.
 */
#include "editor/ui/tree/tree_view_expand_manager.h"

#include <deque>
#include <unordered_set>

namespace tarvik::editor {

namespace {

void for_each_parent(const QAbstractItemModel& model, auto&& visit)
{
    std::deque<QModelIndex> parents{QModelIndex()};
    for (; !parents.empty(); parents.pop_front())
        for (int row = 0; row < model.rowCount(parents.front()); ++row)
            if (QModelIndex index = model.index(row, 0, parents.front()); model.hasChildren(index)) {
                // Visited before its children are queued, so a restore opens a row ahead of those
                // below it.
                visit(index);
                parents.push_back(index);
            }
}

}

std::vector<std::string> TreeViewExpandManager::get_actions_expanded_state() const
{
    std::vector<std::string> ids;
    for_each_parent(*view_.model(), [&](const QModelIndex& index) {
        if (view_.isExpanded(index))
            ids.push_back(index.data(role_).toString().toStdString());
    });
    return ids;
}

void TreeViewExpandManager::restore_actions_expanded_state(const std::vector<std::string>& ids)
{
    const std::unordered_set<std::string> wanted(ids.begin(), ids.end());
    for_each_parent(*view_.model(), [&](const QModelIndex& index) {
        if (wanted.contains(index.data(role_).toString().toStdString()))
            view_.expand(index);
    });
}

}
