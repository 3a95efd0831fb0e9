/*
 * Turns the controls offered for a shell state into one readable string and compares it over a
 * range of states. A case names only the fields that matter to it, the others keep their defaults,
 * and controls_for() does the deciding.
 */
#include "editor/ui/window/shell_state.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using Session = RobotSession::State;

std::string offered(const ShellState& state)
{
    const Controls controls = controls_for(state);
    std::string names;
    // Names are appended in this fixed order, each with a blank behind it, so the expected strings
    // need the same order and the blank at their end.
    for (const auto& [name, is_offered] :
         {std::pair("edit ", controls.edit), std::pair("tree ", controls.edit_tree),
          std::pair("undo ", controls.undo), std::pair("redo ", controls.redo),
          std::pair("connect ", controls.connect), std::pair("disconnect ", controls.disconnect),
          std::pair("run ", controls.run), std::pair("detect ", controls.detect),
          std::pair("clear ", controls.clear_detection), std::pair("control ", controls.remote_control)})
        if (is_offered)
            names += name;
    return names;
}

TEST(ShellState, DecidesWhatTheWindowOffers)
{
    // Works on a copy, so web({.is_still = true}) keeps the given flag and gains an open session
    // and the web robot.
    const auto web = [](ShellState state) {
        state.session = Session::OPEN;
        state.robot = RobotType::WEB;
        return state;
    };
    EXPECT_EQ(offered({}), "edit tree connect ");
    EXPECT_EQ(offered({.can_undo = true, .can_redo = true}), "edit tree undo redo connect ");
    // While opening, even a possible undo isn't offered.
    EXPECT_EQ(offered({.is_opening = true, .can_undo = true}), "");
    EXPECT_EQ(offered({.is_rewriting = true}), "edit connect ");
    EXPECT_EQ(offered({.session = Session::OPENING}), "edit tree disconnect ");
    EXPECT_EQ(offered({.session = Session::CLOSING}), "edit tree ");
    EXPECT_EQ(offered(web({})), "edit tree connect disconnect run detect control ");
    EXPECT_EQ(offered(web({.is_still = true})), "edit tree connect disconnect run detect clear control ");
    EXPECT_EQ(offered(web({.is_editing = true})), "disconnect control ");
    EXPECT_EQ(offered(web({.is_running = true, .can_undo = true})), "disconnect control ");
    // The block that was ended by force still works, so nothing else may run or change the tree's history.
    EXPECT_EQ(offered(web({.is_running = true, .is_released = true, .can_undo = true})),
              "edit tree disconnect control ");
    EXPECT_EQ(offered({.session = Session::OPEN, .robot = RobotType::DESKTOP}),
              "edit tree connect disconnect run detect ");
}

}
}
