/*
 * Checks that the open rows of a tree view can be read as a list of ids and opened again after the
 * model was cleared and filled with new items.
 */
#include "editor/ui/tree/tree_view_expand_manager.h"

#include <QStandardItemModel>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

// Rows "0" and "1", each with a row inside that holds one more.
void fill(QStandardItemModel& model)
{
    model.clear();
    for (const char* name : {"0", "1"}) {
        QStandardItem* parent = model.invisibleRootItem();
        // The id grows from "0" to "00" to "000" and then the loop ends, so its length also tells
        // the depth.
        for (QString id = name; id.size() <= 3; id += name) {
            QStandardItem* item = new QStandardItem(id);
            item->setData(id, Qt::UserRole);
            parent->appendRow(item);
            parent = item;
        }
    }
}

TEST(ExpandedRows, AreOpenAgainWhenTheRowsWereMadeAnew)
{
    QStandardItemModel model;
    QTreeView view;
    view.setModel(&model);
    TreeViewExpandManager manager(view);
    fill(model);
    view.expand(model.index(1, 0));
    view.expand(model.index(0, 0, model.index(0, 0))); // inside a closed row
    const std::vector<std::string> open = manager.get_actions_expanded_state();
    EXPECT_EQ(open, (std::vector<std::string>{"1", "00"}));

    fill(model);
    EXPECT_THAT(manager.get_actions_expanded_state(), testing::IsEmpty());
    // "gone" belongs to no row and must be passed over without keeping the others closed.
    manager.restore_actions_expanded_state({"gone", "1", "00"});
    EXPECT_EQ(manager.get_actions_expanded_state(), open);
}

}
}
