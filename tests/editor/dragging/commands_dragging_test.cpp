#include "editor/ui/tree/commands_widget.h"
#include "support/blocks.h"
#include "support/real_mouse.h"

#include <QSignalSpy>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

std::string titles(const Block& around)
{
    std::string all;
    for (const BlockPtr& child : around.children())
        all += (is_cursor(*child) ? "|" : child->caption().toStdString()) +
               (child->children().empty() ? "" : "(" + titles(*child) + ")");
    return all;
}

// With the mouse of the display, as a user does it.
TEST(CommandsDragging, MovesBlocksWithAllThatTheyAre)
{
    CommandTreeViewModel model(Block::create(
        action_block(), {}, {section("a"), section("b", {section("c"), section("d")}), section("e")}));
    QSignalSpy changes(&model, &CommandTreeViewModel::model_changed);
    CommandsWidget widget;
    CommandsTreeView& view = *widget.treeView;
    widget.set_model(&model);
    widget.resize(400, 600);
    widget.show();
    view.expandAll();

    enum Place
    {
        ABOVE,
        ON,
        BELOW,
    };
    const auto place_of = [&](const std::string& title, Place place) {
        QRect row;
        model.root()->visit([&](Block& block) {
            if (block.caption().toStdString() == title)
                row = view.visualRect(
                    static_cast<QAbstractProxyModel*>(view.model())->mapFromSource(model.index_of(block)));
        });
        const QPoint point(row.center().x(), place == ABOVE ? row.top() + 1
                                             : place == ON  ? row.center().y()
                                                            : row.bottom() - 1);
        return view.viewport()->mapToGlobal(point);
    };
    const auto drag = [&](const std::string& title, Place place, const std::string& other) {
        editor::drag(place_of(title, ON), place_of(other, place));
    };
    const BlockPtr e = model.root()->children()[2];
    drag("e", ABOVE, "a");
    EXPECT_EQ(titles(*model.root()), "eab(cd)");
    EXPECT_EQ(model.root()->children()[0], e) << "the same block, not a copy";
    EXPECT_EQ(changes.size(), 1);
    EXPECT_EQ(view.selectionModel()->selectedRows(), QModelIndexList{view.model()->index(0, 0)})
        << "and still selected";
    drag("a", ON, "e");
    EXPECT_EQ(titles(*model.root()), "e(a)b(cd)");
    EXPECT_TRUE(view.isExpanded(view.model()->index(0, 0))) << "nobody has to look for it";
    drag("e", BELOW, "b");
    EXPECT_EQ(titles(*model.root()), "b(e(a)cd)") << "where the line was: above its first block";
    drag("b", ON, "c");
    EXPECT_EQ(titles(*model.root()), "b(e(a)cd)") << "nothing goes into itself";
    for (const QModelIndex& row : {view.indexAt(view.viewport()->mapFromGlobal(place_of("d", ON))),
                                   view.indexAt(view.viewport()->mapFromGlobal(place_of("a", ON)))})
        view.selectionModel()->select(row, QItemSelectionModel::Select); // as Ctrl and a click do
    view.selectionModel()->select(view.model()->index(0, 0), QItemSelectionModel::Deselect);
    drag("d", ABOVE, "c");
    EXPECT_EQ(titles(*model.root()), "b(eadc)") << "in the order in which they stood";
    widget.set_running(true);
    drag("d", ABOVE, "e");
    EXPECT_EQ(titles(*model.root()), "b(eadc)") << "the scenario is locked";
}

}
