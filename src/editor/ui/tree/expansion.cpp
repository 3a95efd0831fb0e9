/*
 * Carries the open state of a tree view over by block id, because the indexes of one model mean
 * nothing in another. Reading and restoring walk the view's current model in the same way.
 */
#include "editor/ui/tree/expansion.h"

#include "editor/core/tree/command_tree.h"

#include <QTreeView>

#include <set>

namespace tarvik::editor {

namespace {

// Goes depth first, a parent before its children, and passes over rows without children. A missing
// model ends the loop at once.
template <class Visitor>
void visit_parents(const QAbstractItemModel* model, const QModelIndex& parent, const Visitor& visitor)
{
    for (int row = 0; model && row < model->rowCount(parent); ++row)
        if (const QModelIndex index = model->index(row, 0, parent); model->hasChildren(index)) {
            visitor(index, index.data(int(CommandTreeDataRoles::UNIQUE_ID)).toString().toStdString());
            visit_parents(model, index, visitor);
        }
}

}

std::vector<std::string> expanded_blocks(const QTreeView& view)
{
    std::vector<std::string> ids;
    visit_parents(view.model(), {}, [&](const QModelIndex& index, const std::string& id) {
        if (view.isExpanded(index))
            ids.push_back(id);
    });
    return ids;
}

void expand_blocks(QTreeView& view, const std::vector<std::string>& ids)
{
    // Ids that the model doesn't have are simply never looked up.
    const std::set<std::string> expanded(ids.begin(), ids.end());
    visit_parents(view.model(), {}, [&](const QModelIndex& index, const std::string& id) {
        view.setExpanded(index, expanded.contains(id));
    });
}

}
