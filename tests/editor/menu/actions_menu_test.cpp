/*
 * Drives the actions menu the way a user does: the fixture fills a QMenu, pops it up and sends
 * keys to whichever widget has the focus. One test compares the visible entries for two robot
 * types, the other types search words and checks which block type the signal reports. Choices
 * collect in one list, so later checks in a test build on the presses before them.
 */
#include "editor/core/blocks/families.h"
#include "editor/ui/menu/actions_menu.h"
#include "editor/ui/support/guarded.h"

#include <QApplication>
#include <QLineEdit>
#include <QListWidget>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik::editor;

namespace {

// Cuts each text at the first tab, where Qt menus put a shortcut. An entry without text still adds
// ", ", which is why the first expected list starts with a comma.
std::string shown(const QMenu& menu)
{
    std::string texts;
    for (const QAction* entry : menu.actions())
        if (entry->isVisible())
            texts += (entry->isSeparator() ? "---" : entry->text().section('\t', 0, 0).toStdString()) + ", ";
    return texts;
}

const QMenu* below(const QMenu& menu, const char* title)
{
    for (const QAction* entry : menu.actions())
        if (entry->text() == title)
            return entry->menu();
    return nullptr;
}

class ActionsMenus : public testing::Test
{
protected:
    ActionsMenus()
    {
        // The sender given to init_menu comes back as std::any, and any_cast throws unless it
        // holds exactly a std::string. Hence std::string("me") below and not a plain literal.
        on(&actions, &ActionsMenu::action_triggered, &actions,
           [this](const BlockType& type, const std::any& sender) {
               picked.push_back(type.name + " for " + std::any_cast<std::string>(sender));
           });
        actions.set_robot_type(RobotType::DESKTOP);
        actions.init_menu(menu, std::string("me"));
        menu.popup({});
    }

    void type(const char* text) { QTest::keyClicks(QApplication::focusWidget(), text); }
    void press(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }

    ActionsMenu actions;
    QMenu menu;
    std::vector<std::string> picked;
};

TEST_F(ActionsMenus, OfferWhatTheRobotCanRun)
{
    EXPECT_EQ(
        shown(menu),
        ", Click, Double click, Type Text, Key Shortcut, Section, Wait For, Get, ---, Keyboard, Mouse, "
        "Wait, Screen, Start Process, ---, Flow Control, Tools, Files, AI, Project, Notification, Email, ");
    EXPECT_EQ(shown(*below(menu, "Mouse")),
              "Click, Double click, Right click, Drag & Drop, Move, Scroll, Scroll Until, ");
    EXPECT_EQ(shown(*below(menu, "Flow Control")), "Loop, Assert, Condition, Exit, Sleep, ");

    QMenu remote;
    actions.set_robot_type(RobotType::RDP);
    actions.init_menu(remote);
    // The first menu was filled before the robot type changed and keeps its old entries.
    EXPECT_EQ(shown(*below(menu, "Keyboard")),
              "Key Shortcut, Type Text, Clear, Clipboard Get, Clipboard Set, ");
    EXPECT_EQ(shown(*below(remote, "Keyboard")),
              "Key Shortcut, Type Text, Clear, [RDP] Clipboard Get, [RDP] Clipboard Set, ");
}

TEST_F(ActionsMenus, FindBlocksByTheirWords)
{
    press(Qt::Key_Return);
    EXPECT_THAT(picked, testing::ElementsAre("Click for me")) << "the first one";
    menu.popup({});
    type("TYPE tex");
    // The reference is used until the end of the test, so the list must outlive the closing and
    // reopening of the menu.
    const auto& found = *menu.findChild<QListWidget*>();
    EXPECT_EQ(found.count(), 1);
    EXPECT_EQ(found.item(0)->text(), "Type Text (Keyboard)");
    press(Qt::Key_Return);
    EXPECT_EQ(picked.back(), "Type Text for me");
    EXPECT_FALSE(menu.isVisible());

    menu.popup({});
    EXPECT_FALSE(found.isVisible()) << "a new search each time";
    type("click");
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    EXPECT_EQ(picked.back(), "Double click for me");

    menu.popup({});
    type("nothing like this");
    press(Qt::Key_Return);
    EXPECT_TRUE(menu.isVisible());
    // Still Click, Type Text and Double click: Return without a match picks nothing.
    EXPECT_EQ(picked.size(), 3);
    EXPECT_EQ(found.item(0)->text(), "No action found");

    press(Qt::Key_Escape);
    menu.popup({});
    type("loop");
    EXPECT_EQ(found.item(0)->text(), "Stop the loop (Flow Control -> Loop)");
    EXPECT_EQ(found.count(), 5) << "with those that the menu of loops has";
    press(Qt::Key_Escape);
    menu.popup({});
    type("get");
    // Comparing the first word is enough, since "Clipboard Get" would give "Clipboard".
    EXPECT_EQ(found.item(0)->text().section(' ', 0, 0), "Get") << "not Clipboard Get";
    press(Qt::Key_Escape);
    menu.popup({});
    type("pdf");
    EXPECT_FALSE(found.findItems("Process Invoice", Qt::MatchStartsWith).isEmpty());
}

}
