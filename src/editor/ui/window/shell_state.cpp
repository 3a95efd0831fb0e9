/*
 * Turns the facts of a ShellState into the switches of a Controls, with no state of its own, so
 * equal facts give equal controls.
 */
#include "editor/ui/window/shell_state.h"

namespace tarvik::editor {

Controls controls_for(const ShellState& state)
{
    using Session = RobotSession::State;
    const bool has_robot = state.robot != RobotType::NONE;
    const bool is_locked = (state.is_running && !state.is_released) || state.is_editing || state.is_opening;
    // After a forced end is_locked can turn false while is_running stays true: edit is back at
    // once, but undo, connect, run and detect wait for the last block.
    const bool is_free = !is_locked && !state.is_running;
    return {.edit = !is_locked,
            .edit_tree = !is_locked && !state.is_rewriting,
            .undo = is_free && state.can_undo,
            .redo = is_free && state.can_redo,
            .connect = is_free && (state.session == Session::CLOSED || state.session == Session::OPEN),
            .disconnect = state.session == Session::OPENING || state.session == Session::OPEN,
            .run = is_free && has_robot,
            .detect = is_free && has_robot && !state.is_detecting,
            .clear_detection = is_free && has_robot && state.is_still,
            .remote_control = state.robot == RobotType::WEB || state.robot == RobotType::RDP};
}

}
