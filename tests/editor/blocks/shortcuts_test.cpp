/*
 * Checks that each shortcut in the table agrees with the one its block type reports, and that no
 * two entries are the same key sequence once Qt has parsed them.
 */
#include "editor/core/blocks/shortcuts.h"

#include <QKeySequence>

#include <gmock/gmock.h>

#include <set>

using namespace tarvik::editor;

TEST(Shortcuts, AddTheirBlocks)
{
    std::set<QKeySequence> taken;
    for (const BlockShortcut& shortcut : ALL_ACTION_SHORTCUTS()) {
        SCOPED_TRACE(shortcut.keys);
        ASSERT_TRUE(shortcut.action_class);
        EXPECT_STREQ(shortcut_of(*shortcut.action_class), shortcut.keys);
        EXPECT_TRUE(taken.insert(QKeySequence(shortcut.keys)).second);
    }
    EXPECT_STREQ(shortcut_of(*ALL_ACTION_SHORTCUTS().front().action_class->base), "");
}
