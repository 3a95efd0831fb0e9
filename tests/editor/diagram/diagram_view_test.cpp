/*
 * Drives the diagram widget with mouse clicks and menu actions on a small tree of blocks, and
 * compares the laid out nodes, the emitted signals and the exported picture with what is expected.
 * The fixture shows the widget with its model; its helpers read the layout of the scene and turn a
 * block into a place that can be clicked. Pending events run before a layout is read and after a
 * click, so that queued updates count too. The last test stands outside the fixture and takes a
 * picture of a scenario with several kinds of blocks.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/ui/diagram/diagram_view_widget.h"
#include "editor/ui/support/guarded.h"
#include "support/blocks.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"

#include <QScrollBar>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The scenario a b(c d(e)) f.
class DiagramView : public testing::Test
{
protected:
    DiagramView()
    {
        widget.resize(900, 650);
        widget.set_model(&model);
        widget.show();
        QCoreApplication::processEvents();
    }

    // The cast is unchecked, so the view has to hold a DiagramScene at each call.
    const DiagramLayout& layout() const { return static_cast<DiagramScene*>(widget.view->scene())->layout(); }

    // Lists the captions in the order of the layout with one dash per level, so e, two levels
    // deep, becomes "--e". Collapsed children have no node and are missing from the list.
    std::vector<std::string> shown()
    {
        QCoreApplication::processEvents();
        std::vector<std::string> titles;
        for (const DiagramLayout::Node& node : layout().nodes())
            titles.push_back(std::string(static_cast<std::size_t>(node.level), '-') +
                             node.block->caption().toStdString());
        return titles;
    }

    // The result is in viewport coordinates and holds only until the view scrolls, zooms or lays
    // out again, so tests ask anew before each click.
    QPoint place_of(const Block& block, bool button = false) const
    {
        const QRectF node = layout().place(layout().row_of(&block));
        return widget.view->mapFromScene(button ? place_of_collapse_button(node).center() : node.center());
    }

    // A scroll area gets its mouse events through the viewport, and place_of() counts from there
    // as well, so the click goes to the viewport and not to the view.
    void click(QPoint place)
    {
        QTest::mouseClick(widget.view->viewport(), Qt::LeftButton, {}, place);
        QCoreApplication::processEvents();
    }

    // Declarators are initialised from left to right, so e has to stand before d, and d before b,
    // which contain them.
    const BlockPtr a = section("a"), e = section("e"), d = section("d", {e}),
                   b = section("b", {section("c"), d}), f = section("f");
    CommandTreeViewModel model{section("", {a, b, f})};
    // Declared after the model and therefore destroyed before it, so the widget doesn't outlive
    // the model that it was given.
    DiagramViewWidget widget;
};

TEST_F(DiagramView, FollowsTheScenario)
{
    EXPECT_THAT(shown(), ElementsAre("a", "b", "-c", "-d", "--e", "f"));

    model.move_cursor_inside(model.index_of(*a));
    EXPECT_THAT(shown(), ElementsAre("a", "b", "-c", "-d", "--e", "f")) << "the cursor is no block";
    // The cursor is inside a now, but a must still count as a block without children.
    EXPECT_FALSE(layout().nodes().front().has_children);

    // Three changes without a look in between: g goes in at the cursor inside a, d moves to the
    // front and takes e along, and b disappears with the c that was left in it.
    model.add_actions({section("g")});
    model.move_blocks({d}, {}, 0);
    model.remove_indices({model.index_of(*b)});
    EXPECT_THAT(shown(), ElementsAre("d", "-e", "a", "-g", "f"));

    widget.hide();
    model.remove_indices({model.index_of(*a)});
    widget.show();
    EXPECT_THAT(shown(), ElementsAre("d", "-e", "f")) << "also what changed while nobody looked";

    widget.set_model(nullptr);
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(DiagramView, OpensAndClosesBlocks)
{
    // Closing b hides the whole branch, also e, which is two levels further down. The button is
    // looked up again for the second click because the layout was rebuilt.
    click(place_of(*b, true));
    EXPECT_THAT(shown(), ElementsAre("a", "b", "f"));
    click(place_of(*b, true));
    EXPECT_THAT(shown(), ElementsAre("a", "b", "-c", "-d", "--e", "f"));
    widget.action_collapse_all->trigger();
    EXPECT_THAT(shown(), ElementsAre("a", "b", "f"));
    widget.action_expand_all->trigger();
    EXPECT_THAT(shown(), ElementsAre("a", "b", "-c", "-d", "--e", "f"));

    // When somebody else decides, a click only asks for it.
    bool is_open = false;
    // The callback gives the same answer for each block. The rebuild asks it and gets false, which
    // closes b; the click then emits the signal, the handler turns the answer to true, and the
    // next layout shows b and d open.
    widget.is_expanded_callback = [&](const Block&) { return is_open; };
    on(&widget, &DiagramViewWidget::node_collapse_toggled, &widget,
       [&](const BlockPtr& asked) { is_open = asked == b; });
    widget.rebuild_diagram();
    EXPECT_THAT(shown(), ElementsAre("a", "b", "f"));
    click(place_of(*b, true));
    EXPECT_THAT(shown(), ElementsAre("a", "b", "-c", "-d", "--e", "f"));
}

TEST_F(DiagramView, SelectsBlocks)
{
    std::vector<BlockPtr> selected;
    on(&widget, &DiagramViewWidget::action_selected, &widget,
       [&](const BlockPtr& block) { selected.push_back(block); });
    // Only the first of these clicks may select: the second hits the collapse button of d and the
    // third a corner of the viewport.
    click(place_of(*d));
    click(place_of(*d, true));
    click({1, 1});
    EXPECT_THAT(selected, ElementsAre(d));

    // One that is out of sight comes into it.
    std::vector<BlockPtr> many;
    for (int i = 0; i < 100; ++i)
        many.push_back(section("more"));
    model.add_actions(many);
    QCoreApplication::processEvents();
    const QRect sight = widget.view->viewport()->rect();
    // Makes sure that the last block really starts out of sight; otherwise the check after
    // highlight_action() would prove nothing.
    ASSERT_FALSE(sight.contains(place_of(*many.back())));
    widget.highlight_action(many.back());
    EXPECT_TRUE(sight.contains(place_of(*many.back())));
}

TEST_F(DiagramView, KeepsItsPlace)
{
    // Zoom and scroll position are moved away from where they start, so that a rebuild which
    // resets either of them would shift a.
    widget.view->zoom_in();
    widget.view->verticalScrollBar()->setValue(widget.view->verticalScrollBar()->value() + 70);
    QCoreApplication::processEvents();
    const QPoint before = place_of(*a);
    model.add_actions({section("g", {section("h")})}, model.index_of(*e));
    QCoreApplication::processEvents();
    EXPECT_EQ(place_of(*a), before);

    // The copied tree comes in another model, so the first block is looked up from the new root.
    // Zoom and scroll position must survive this exchange.
    CommandTreeViewModel undone(model.root()->copy(true));
    widget.set_model(&undone);
    QCoreApplication::processEvents();
    EXPECT_EQ(place_of(*undone.root()->children().front()), before);

    // A tree with nothing in common with the one before starts afresh, with the scale exponent at
    // 0 and its first block in sight.
    CommandTreeViewModel other(section("", {section("z")}));
    widget.set_model(&other);
    QCoreApplication::processEvents();
    EXPECT_EQ(widget.view->scale_exponent(), 0);
    EXPECT_TRUE(widget.view->viewport()->rect().contains(place_of(*other.root()->children().front())));
    // The local models end before the widget of the fixture does, so it has to let go of the last
    // one here.
    widget.set_model(nullptr);
}

TEST_F(DiagramView, IsWrittenAsAPictureToTheLastBlock)
{
    std::vector<BlockPtr> many;
    for (int i = 0; i < 1000; ++i)
        many.push_back(section("more"));
    model.add_actions(many);
    // Called for its processing of events, so that the new blocks are laid out before the export;
    // the list itself isn't used.
    shown();
    const TemporaryFolder folder;
    Answers answers;
    // The answer ends in .jpg, but the export writes all.png: the extension is replaced.
    answers.texts = {QString::fromStdString((folder.path() / "all.jpg").string())};
    widget.action_export_png->trigger();
    // The action is enabled again when the export is over, so the file is read only after this.
    EXPECT_TRUE(shows([&] { return widget.action_export_png->isEnabled(); }));

    const QImage picture(QString::fromStdString((folder.path() / "all.png").string()));
    const QRectF all = layout().bounds();
    // The 40 extra pixels are a margin of 20 on each side.
    ASSERT_EQ(picture.size(), all.size().toSize() + QSize(40, 40));
    ASSERT_GT(picture.height(), 40'000) << "further than a painter reaches";
    const auto text_of = [&](const Block& block) { // in black and white
        // Moves the node from scene to picture coordinates: one that begins at the top left corner
        // of the bounds begins at pixel (20, 20).
        const QRectF place =
            layout().place(layout().row_of(&block)).translated(QPointF(20, 20) - all.topLeft());
        // Cuts off the edges of the node, 8 pixels at the left and 2 at the other sides, and
        // reduces the rest to one bit per pixel, so that slight differences in shade don't count.
        return picture.copy(place.toRect().adjusted(8, 2, -2, -2))
            .convertToFormat(QImage::Format_Mono, Qt::ThresholdDither);
    };
    // Both blocks have the caption "more", so the one at the far end must look like the one near
    // the top.
    EXPECT_EQ(text_of(*many.back()), text_of(*many[1]));

    // An unchanged time of writing shows below that the refused export left the file alone.
    const auto written = last_write_time(folder.path() / "all.png");
    answers.texts = {QString::fromStdString((folder.path() / "all.jpg").string())};
    answers.buttons = {QMessageBox::No};
    widget.action_export_png->trigger();
    EXPECT_EQ(answers.asked.back(), "Confirm Overwrite") << "its file dialog asked for another file";
    EXPECT_TRUE(widget.action_export_png->isEnabled());
    EXPECT_EQ(last_write_time(folder.path() / "all.png"), written);
    // Two empty cut-outs would have passed the comparison above as well; a block with another
    // caption must therefore look different.
    EXPECT_NE(text_of(*many.back()), text_of(*f));
}

TEST(DiagramPicture, ShowsAScenario)
{
    BlockPtr condition = block("ConditionAction", {{"condition", "total > 100 and customer != 'Somebody'"}});
    // The condition block comes with a child of its own, and the sleep goes into that one.
    condition->children()[0]->add_child(block("SleepAction"));
    CommandTreeViewModel model(
        section("", {block("CommentAction", {{"comment", "Reads the invoices"}}), condition,
                     section("A rather long name of a section", {section("Inner", {block("ClickAction")})}),
                     block("LoopOverAction", {{"iterable", "invoices"}}, {block("GoToUrlAction")})}));
    DiagramViewWidget widget;
    widget.resize(900, 650);
    widget.set_model(&model);
    widget.highlight_action(condition);
    take_picture(widget, "diagram");
}

}
