#pragma once

#include "tarvik/ipc/helper_program.h"
#include "tarvik/runner/runner_manager_base.h"

namespace tarvik {

constexpr const char* BROWSER_REPLACED =
    "The browser is lost. A new one takes its place, which shows no page yet.";

// What the capture process and the scenario tell each other without a message.
struct RunnerEvents
{
    SharedEvent new_screen, stable, stable_transition; // see ScreenEvent
    SharedEvent started;                               // the first frame is there
    SharedEvent screen_wanted;                         // somebody waits for the next frame
    SharedEvent replaced; // a new, empty browser took the place of one that ended

    RunnerEvents() = default;
    RunnerEvents(ParentProcess& parent, std::size_t first)
        : new_screen(parent.take_shared(first)), stable(parent.take_shared(first + 1)),
          stable_transition(parent.take_shared(first + 2)), started(parent.take_shared(first + 3)),
          screen_wanted(parent.take_shared(first + 4)), replaced(parent.take_shared(first + 5))
    {
    }
    std::vector<int> descriptors() const // in the same order
    {
        return {new_screen.descriptor(), stable.descriptor(),        stable_transition.descriptor(),
                started.descriptor(),    screen_wanted.descriptor(), replaced.descriptor()};
    }

    const SharedEvent& of(ScreenEvent event) const
    {
        switch (event) {
        case ScreenEvent::new_screen:
            return new_screen;
        case ScreenEvent::stable:
            return stable;
        default:
            return stable_transition;
        }
    }
};

}
