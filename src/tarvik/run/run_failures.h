#pragma once

#include "tarvik/run/step_run.h"

#include <exception>
#include <mutex>
#include <vector>

namespace tarvik {

std::string sentence_of(const StepRunException& failure); // "ValueError: no such door"

// What a run tells of itself in its report, whether or not the scenario does. A failure that the scenario has
// caught, and left behind, is its own matter.
class RunFailures
{
public:
    void add(std::exception_ptr uncaught);

    // With the one that is being dealt with at this moment, as where a `finally` sends the report.
    std::vector<StepRunException> so_far() const;

private:
    mutable std::mutex mutex_;
    std::vector<StepRunException> uncaught_;
};

}
