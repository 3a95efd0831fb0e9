/*
 * Describes where a block is offered: under which menu, from which part of the editor and for
 * which kinds of robot. A block type holds an ActionMenuPath, which menu_place resolves to
 * captions and an icon, and menu_order gives the sort number of a caption. Targets and robots are
 * bit flags, so one value can hold several of them, and works_for tests for an overlap.
 */
#pragma once

#include "tarvik/record/enumeration.h"

#include <string>
#include <vector>

// Where the menus for adding a block offer it.
namespace tarvik::editor {

// What BlockTypeBuilder::menu takes when no order is given. "AI Read" gets it, while "Prompt
// Actions" in the same menu asks for 1.
inline constexpr int ACTION_MENU_ORDER_LOWEST = 65536;

// The captions, in their order from top to bottom. Their texts are keys of the translations.
#define EDITOR_MENU_NAMES(X)                                                                                 \
    X(KEYBOARD, "Keyboard")                                                                                  \
    X(MOUSE, "Mouse")                                                                                        \
    X(WAIT, "Wait")                                                                                          \
    X(SCREEN, "Screen")                                                                                      \
    X(START_PROCESS, "Start Process")                                                                        \
    X(FLOW_CONTROL, "Flow Control")                                                                          \
    X(LOOP, "Loop")                                                                                          \
    X(TOOLS, "Tools")                                                                                        \
    X(FILES, "Files")                                                                                        \
    X(EXCEL, "Excel")                                                                                        \
    X(PDF, "PDF")                                                                                            \
    X(RDP, "RDP")                                                                                            \
    X(AI, "AI")                                                                                              \
    X(PROJECT, "Project")                                                                                    \
    X(NOTIFICATION, "Notification")                                                                          \
    X(EMAIL, "Email")                                                                                        \
    X(BOX, "Box")
// menu_order uses the position in this list as an index, so a new caption needs its number at the
// same position in that table.
TARVIK_TEXT_ENUMERATION(ActionMenuName, EDITOR_MENU_NAMES)

int menu_order(ActionMenuName name);

// A menu, or one inside another.
// clang-format off
#define EDITOR_MENU_PATHS(X)                                                                                 \
    X(KEYBOARD) X(MOUSE) X(WAIT) X(SCREEN) X(START_PROCESS) X(FLOW) X(FLOW_LOOP) X(TOOLS) X(FILES)           \
    X(FILES_EXCEL) X(FILES_PDF) X(FILES_RDP) X(AI) X(PROJECT) X(NOTIFICATION) X(EMAIL) X(BOX)
// clang-format on
TARVIK_ENUMERATION(ActionMenuPath, EDITOR_MENU_PATHS)

struct MenuPlace
{
    // A nested menu lists its parents first: FLOW_LOOP has Flow Control, then Loop.
    std::vector<ActionMenuName> names; // from the top menu down
    std::string icon;                  // a resource; empty for none
};
// The reference points into a static table and stays valid until the program ends.
const MenuPlace& menu_place(ActionMenuPath path);

// From where a block can be added.
enum class ActionMenuTarget
{
    // Each single target has a bit of its own, so a new one would have to be 8. BOTH is 1 | 2 = 3
    // and leaves out the sidebar; ALL is 7.
    DISABLED = 0,
    SCREEN = 1,  // the robot's screen
    OBJECT = 2,  // an element picked on it
    SIDEBAR = 4, // the tree of blocks
    BOTH = SCREEN | OBJECT,
    ALL = BOTH | SIDEBAR,
};

// Scoped enumerations have no | of their own. The result may be a value without a name, such as
// SCREEN | SIDEBAR = 5, so test bits instead of comparing with the members.
constexpr ActionMenuTarget operator|(ActionMenuTarget a, ActionMenuTarget b)
{
    return static_cast<ActionMenuTarget>(static_cast<int>(a) | static_cast<int>(b));
}

// For which robots.
enum class ActionRobotAvailability
{
    NONE = 0,
    DESKTOP = 1,
    WEB = 2,
    RDP = 4,
    ALL = DESKTOP | WEB | RDP,
};
constexpr ActionRobotAvailability operator|(ActionRobotAvailability a, ActionRobotAvailability b)
{
    return static_cast<ActionRobotAvailability>(static_cast<int>(a) | static_cast<int>(b));
}
// True when the two share at least one robot. A block for DESKTOP | RDP has 5: with RDP, 5 & 4 is
// 4 and it works; with WEB, 5 & 2 is 0 and it does not. NONE on either side gives false.
constexpr bool works_for(ActionRobotAvailability block, ActionRobotAvailability robot)
{
    return (static_cast<int>(block) & static_cast<int>(robot)) != 0;
}

}
