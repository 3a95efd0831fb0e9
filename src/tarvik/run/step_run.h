#pragma once

#include "tarvik/record/record.h"

#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

#define TARVIK_STEP_RUN_STATES(X)                                                                            \
    X(RUNNING, 1)                                                                                            \
    X(COMPLETED, 2)                                                                                          \
    X(FAILED, 3)  /* ended with a warning, in it or below it */                                              \
    X(CRASHED, 4) /* ended with any other exception, in it or below it */
TARVIK_ENUMERATION(StepRunState, TARVIK_STEP_RUN_STATES)

// What ended a step, wherever it was thrown: in C++ or in a script.
struct StepRunException
{
    std::string message;
    std::string type;
    bool warning = false; // a StepWarningException

    static StepRunException of(const std::exception& exception);
    static StepRunException of(std::exception_ptr exception);
    static const RecordType& record_type();
};
std::string text_form(const StepRunException& exception); // ValueError('no such door')

// One call of a step, with the calls it made. The root run of a scenario is the content of "steps.json".
struct StepRun
{
    std::string id; // 2-1 is the first below the second; the root's is empty
    std::string name;
    std::optional<std::string> description;
    StepRunState state = StepRunState::RUNNING;
    DateTime start_datetime;
    std::optional<DateTime> end_datetime;
    std::optional<StepRunException> exception;
    std::vector<std::shared_ptr<StepRun>> sub_steps;

    void finish(std::optional<StepRunException> exception = {});

    // The step that began the trouble; null when there is none.
    const StepRun* deepest_error_sub_step() const;

    std::string log_message() const; // [2] "log in" (4 ❌) 1/2 exp=ValueError('no such door')
    std::string tree() const;        // the messages of all runs, one a line

    static const RecordType& record_type();
};

std::string generate_children_id(const StepRun& parent); // of its next child

}
