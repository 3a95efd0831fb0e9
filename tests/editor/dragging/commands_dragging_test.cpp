/*
 * Drags rows of the command tree with the real mouse and compares the resulting block tree with a
 * short text. The fixture builds a model and a shown, expanded widget around it; drag() turns
 * titles into points on the display, and shape() writes the tree as text. A second fixture adds a
 * condition and an imported scenario, whose children restrict where a block may land. Rows have to
 * be visible and expanded, since their rectangles decide where the mouse goes.
 */
#include "editor/core/project/scenario.h"
#include "editor/ui/tree/commands_widget.h"
#include "support/blocks.h"
#include "support/real_mouse.h"
#include "support/temporary_folder.h"

#include <QSignalSpy>
#include <QTimer>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Writes captions without separators and children in parentheses, so the default tree of the
// fixture reads "ab(cd)e". The block passed in is left out itself, and a cursor appears as "|".
std::string titles(const Block& around)
{
    std::string all;
    for (const BlockPtr& child : around.children())
        all += (is_cursor(*child) ? "|" : child->caption().toStdString()) +
               (child->children().empty() ? "" : "(" + titles(*child) + ")");
    return all;
}

// With the mouse of the display, as a user does it.
class CommandsDragging : public testing::Test
{
protected:
    enum Place
    {
        ABOVE,
        ON,
        BELOW,
    };

    explicit CommandsDragging(std::vector<BlockPtr> blocks = {section("a"),
                                                              section("b", {section("c"), section("d")}),
                                                              section("e")})
        : model(Block::create(action_block(), {}, std::move(blocks)))
    {
        widget.set_model(&model);
        widget.resize(400, 600);
        widget.show();
        view.expandAll();
    }

    // ABOVE and BELOW lie one pixel inside the row, where a drop means the gap beside it; ON is
    // the middle. The view shows a proxy model, so the block's index is mapped before its
    // rectangle is asked for. Titles should be unique, because the last match wins.
    QPoint place_of(const std::string& title, Place place) const
    {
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
    }
    void drag(const std::string& title, Place place, const std::string& other)
    {
        editor::drag(place_of(title, ON), place_of(other, place));
    }
    std::string shape() const { return titles(*model.root()); }

    CommandTreeViewModel model;
    CommandsWidget widget;
    // Refers into the widget, so it must stay declared after it.
    CommandsTreeView& view = *widget.treeView;
};

TEST_F(CommandsDragging, MovesBlocksWithAllThatTheyAre)
{
    QSignalSpy changes(&model, &CommandTreeViewModel::model_changed);
    // Keeps the block itself, so the check after the move can compare identity and not just the
    // title.
    const BlockPtr e = model.root()->children()[2];
    drag("e", ABOVE, "a");
    EXPECT_EQ(shape(), "eab(cd)");
    EXPECT_EQ(model.root()->children()[0], e) << "the same block, not a copy";
    EXPECT_EQ(changes.size(), 1);
    EXPECT_EQ(view.selectionModel()->selectedRows(), QModelIndexList{view.model()->index(0, 0)})
        << "and still selected";
    drag("a", ON, "e");
    EXPECT_EQ(shape(), "e(a)b(cd)");
    EXPECT_TRUE(view.isExpanded(view.model()->index(0, 0))) << "nobody has to look for it";
    // "b" is open, so the gap under its row lies before its first child and "e" goes inside, not
    // behind "b" in the root.
    drag("e", BELOW, "b");
    EXPECT_EQ(shape(), "b(e(a)cd)") << "where the line was: above its first block";
    drag("b", ON, "c");
    EXPECT_EQ(shape(), "b(e(a)cd)") << "nothing goes into itself";
    // Selects "d" before "a" and then takes "b", the first row, out of the selection. The drag has
    // to move both blocks in tree order, "a" before "d", whatever the order of selecting.
    for (const QModelIndex& row : {view.indexAt(view.viewport()->mapFromGlobal(place_of("d", ON))),
                                   view.indexAt(view.viewport()->mapFromGlobal(place_of("a", ON)))})
        view.selectionModel()->select(row, QItemSelectionModel::Select); // as Ctrl and a click do
    view.selectionModel()->select(view.model()->index(0, 0), QItemSelectionModel::Deselect);
    drag("d", ABOVE, "c");
    EXPECT_EQ(shape(), "b(eadc)") << "in the order in which they stood";
    widget.set_running(true);
    drag("d", ABOVE, "e");
    EXPECT_EQ(shape(), "b(eadc)") << "the scenario is locked";
}

// Not a member, because containers() runs as an argument to the base constructor, before members
// of the derived fixture exist.
const TemporaryFolder folder;

std::vector<BlockPtr> containers()
{
    Scenario other;
    other.root->add_child(section("imported"));
    // The file has to exist before the import is loaded, which happens in the constructor of the
    // fixture below.
    save_scenario(folder.path() / "other.json", other);
    const BlockPtr condition = block("ConditionAction");
    condition->children()[0]->add_child(section("yes"));
    condition->children()[1]->add_child(section("no"));
    return {section("a"), condition, section("b"),
            block("ImportScenarioAction", {{"file_path", (folder.path() / "other.json").string()}}),
            section("c")};
}

class DraggingToContainers : public CommandsDragging
{
protected:
    DraggingToContainers() : CommandsDragging(containers())
    {
        // Brings in the blocks of the other file. The base constructor expanded the tree before
        // these rows were there, so it is expanded once more.
        model.reload_imported();
        view.expandAll();
    }
};

// A condition takes blocks into its branches alone, and an import shows what another file holds.
TEST_F(DraggingToContainers, LandsWhereTheMarkIsOrNowhere)
{
    // Never reset: it has to stay false through the refused places and turn true at the first
    // allowed one.
    bool has_mark = false;
    // Takes a picture every 10 ms while events are handled, because the mark is gone once the
    // button is released.
    QTimer camera;
    QObject::connect(&camera, &QTimer::timeout, [&] {
        const QImage picture = view.viewport()->grab().toImage(); // the mark alone reaches its right edge
        for (int y = 0; y < picture.height(); ++y)
            has_mark |= picture.pixelColor(picture.width() - 4, y) != view.palette().color(QPalette::Base);
    });
    camera.start(10);
    const std::string before = shape();
    // Places directly in the condition but outside its branches, and places on or in the import.
    // Below an open row means its first child, which is why BELOW is refused for both.
    for (const auto& [place, title] : {std::pair(ON, "Condition"),
                                       {BELOW, "Condition"},
                                       {ABOVE, "🟢 True"},
                                       {ON, "Import Scenario"},
                                       {BELOW, "Import Scenario"},
                                       {ON, "imported"}}) {
        drag("a", place, title);
        EXPECT_EQ(shape(), before) << title;
        EXPECT_FALSE(has_mark) << title;
    }
    drag("a", BELOW, "yes");
    EXPECT_TRUE(has_mark);
    drag("b", ABOVE, "Condition");
    drag("c", ON, "🟢 True");
    // "a" went below "yes" and "c" was then dropped on the branch, which appends it: yes, a, c.
    // "b" could go above the condition, since that place is in the root.
    EXPECT_EQ(shape(), "bCondition(🟢 True(yesac)🔴 False(no))Import Scenario(imported)");
}

}
