#pragma once

#include "editor/ui/window/robot_session.h"

// What the main window offers at any moment follows from a few facts about it, and from nothing else.
namespace tarvik::editor {

struct ShellState
{
    RobotSession::State session = RobotSession::State::CLOSED;
    RobotType robot = RobotType::NONE; // that is there to work with
    bool is_running = false;           // blocks, until the last of them has ended
    bool is_released = false;          // the user has ended the run by force, and may go on meanwhile
    bool is_editing = false;           // a dialog holds one of the blocks
    bool is_rewriting = false;         // descriptions of the blocks, which don't follow yet
    bool is_opening = false;           // another project is being read
    bool is_still = false;             // the robot's picture, for what was found on it, if anything
    bool is_detecting = false;         // what is on it
    bool can_undo = false, can_redo = false;
};

struct Controls
{
    bool edit = false;      // the variables, and which project is open
    bool edit_tree = false; // the blocks themselves
    bool undo = false, redo = false;
    bool connect = false, disconnect = false;
    bool run = false;
    bool detect = false, clear_detection = false;
    bool remote_control = false; // offered at all

    bool operator==(const Controls&) const = default;
};

Controls controls_for(const ShellState& state);

}
