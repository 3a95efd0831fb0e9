/*
 * Drags cards in a BlockEditor with the real mouse and checks both the block tree and the cards on
 * display. The test plays the owner of the scenario: it answers a move request by changing the
 * tree and asking for a rebuild, which has to wait while the card is held. A later request then
 * brings the cards up to date.
 */
#include "editor/assistant/small_scenario.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/block_editor.h"
#include "editor/ui/support/guarded.h"
#include "support/real_mouse.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// With the mouse of the display. The scenario changes while the card is still held.
TEST(CardsDragging, MovesABlockAndShowsItAfterwards)
{
    const BlockPtr root = small_scenario();
    BlockEditor cards;
    int late_rebuilds = 0;
    on(&cards.requests(), &CardRequests::action_moved, &cards,
       [&](const std::string& uid, const std::string& target, DropPosition position) {
           EXPECT_TRUE(move_in_tree(*root, uid, target, position));
           cards.rebuild(root->children(), {});
           EXPECT_EQ(cards.cards().front()->uid(), "first") << "not under the mouse";
       });
    on(&cards.requests(), &CardRequests::rebuild_requested, &cards, [&] {
        ++late_rebuilds;
        cards.rebuild(root->children(), {});
    });
    cards.resize(400, 600);
    cards.show();
    cards.rebuild(root->children(), {});
    QCoreApplication::processEvents();

    // Cards are held 12 pixels below their top edge and dropped at 4, near enough to the edge to
    // land above the target.
    const auto place_of = [&](const std::string& uid, int y) {
        return cards.card(uid)->mapToGlobal(QPoint(6, y));
    };
    editor::drag(place_of("loop", 12),
                 place_of("inner", 4)); // nothing goes into itself, and nobody asks for it
    EXPECT_EQ(late_rebuilds, 0);
    editor::drag(place_of("last", 12), place_of("first", 4));
    EXPECT_EQ(shape(root->children()), "last, first, loop(inner), condition(yes | no)");
    // One late rebuild for one move; the refused drag before it added none.
    EXPECT_EQ(late_rebuilds, 1);
    EXPECT_EQ(cards.cards().front()->uid(), "last");
}

}
