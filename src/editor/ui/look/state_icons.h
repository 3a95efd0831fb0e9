/*
 * Maps the states of a block to the paths of their icons, at compile time if the state is known
 * then. Both functions return a path rather than a QIcon, and an empty one means that there is
 * nothing to draw, so callers must check for it.
 */
#pragma once

#include "editor/core/block/states.h"
#include "editor/core/resources/resource_paths.h"

namespace tarvik::editor {

// What became of a block in a run. Empty for one that hasn't run.
constexpr QLatin1StringView state_icon(ExecuteState state)
{
    switch (state) {
    case ExecuteState::RUNNING:
        return Rc_IconsPaths::STATUS_RUNNING;
    case ExecuteState::SUCCESS:
        return Rc_IconsPaths::STATUS_SUCCESS;
    case ExecuteState::ERROR:
        return Rc_IconsPaths::STATUS_FAILED;
    case ExecuteState::WARNING:
        return Rc_IconsPaths::STATUS_ALERT;
    case ExecuteState::SKIPPED:
        return Rc_IconsPaths::STATUS_SKIPPED;
    case ExecuteState::STOPPED:
        return Rc_IconsPaths::STATUS_STOPPED;
    // Listed by name instead of under a default, so that compilers can warn when a new state has
    // no case here.
    case ExecuteState::NOT_EXECUTED:
    case ExecuteState::UNKNOWN:
        break;
    }
    return {};
}

// When a block runs.
constexpr QLatin1StringView enable_state_icon(EnableState state)
{
    switch (state) {
    case EnableState::ENABLED:
        return Rc_IconsPaths::TOGGLE_ON_SOLID;
    case EnableState::DISABLED:
        return Rc_IconsPaths::TOGGLE_OFF_SOLID;
    case EnableState::ENABLED_TEST:
        return Rc_IconsPaths::BUG;
    case EnableState::ENABLED_PROD:
        return Rc_IconsPaths::PEPPER;
    case EnableState::RUN_ALWAYS:
        return Rc_IconsPaths::RUN_ALWAYS;
    case EnableState::RUN_ON_FAILURE:
        return Rc_IconsPaths::DIALOG_ERROR_SYMBOLIC;
    }
    // Reached only by a value that matches none of the cases above.
    return {};
}

}
