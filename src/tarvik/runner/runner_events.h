#pragma once

#include "tarvik/ipc/helper_program.h"
#include "tarvik/runner/runner_manager_base.h"

namespace tarvik {

constexpr const char* BROWSER_REPLACED =
    "The browser is lost. A new one takes its place, which shows no page yet.";

// Asks the capture process for the reason.
constexpr const char* REASON_OF_LOSS = "reason_of_loss";
constexpr const char* DOUBT = "doubt"; // about the last input, see HasDoubts

// What the capture process and the scenario tell each other without a message.
struct RunnerEvents
{
    SharedEvent new_screen, stable, stable_transition; // see ScreenEvent
    SharedEvent started;                               // the first frame is there
    SharedEvent screen_wanted;                         // somebody waits for the next frame
    SharedEvent replaced;           // a new, empty browser took the place of one that ended
    SharedEvent effect, input_over; // see ScreenEvent
    SharedEvent doubted;            // the last input may not have done what was meant

    RunnerEvents() = default;
    RunnerEvents(ParentProcess& parent, std::size_t first)
        : new_screen(parent.take_shared(first)), stable(parent.take_shared(first + 1)),
          stable_transition(parent.take_shared(first + 2)), started(parent.take_shared(first + 3)),
          screen_wanted(parent.take_shared(first + 4)), replaced(parent.take_shared(first + 5)),
          effect(parent.take_shared(first + 6)), input_over(parent.take_shared(first + 7)),
          doubted(parent.take_shared(first + 8))
    {
    }
    std::vector<int> descriptors() const // in the same order
    {
        return {new_screen.descriptor(), stable.descriptor(),        stable_transition.descriptor(),
                started.descriptor(),    screen_wanted.descriptor(), replaced.descriptor(),
                effect.descriptor(),     input_over.descriptor(),    doubted.descriptor()};
    }

    const SharedEvent& of(ScreenEvent event) const
    {
        switch (event) {
        case ScreenEvent::new_screen:
            return new_screen;
        case ScreenEvent::stable:
            return stable;
        case ScreenEvent::effect:
            return effect;
        case ScreenEvent::input_over:
            return input_over;
        default:
            return stable_transition;
        }
    }
};

}
