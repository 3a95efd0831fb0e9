/*
 * Gives a step run its final state and turns a tree of runs into text. StepRunException::of
 * reduces whatever was thrown to a message, a type and a warning flag, and finish combines that
 * with the states of the direct sub steps. Sub steps therefore have to finish before their parent,
 * and a crash or warning climbs one level with each finish. The log line, the tree and the search
 * for the first error read the states set this way.
 */
#include "tarvik/run/step_run.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/interruption.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

const char* symbol(StepRunState state)
{
    switch (state) {
    case StepRunState::RUNNING:
        return "\U0001F504";
    case StepRunState::COMPLETED:
        return "\u2705";
    case StepRunState::FAILED:
        return "\u26A0\uFE0F";
    case StepRunState::CRASHED:
        return "\u274C";
    }
    return "";
}

bool has_sub_step(const StepRun& run, StepRunState state)
{
    return std::ranges::any_of(run.sub_steps, [&](const auto& step) { return step->state == state; });
}

StepRunState final_state(const StepRun& run)
{
    // Crashes are tested before warnings, so a run that itself ended with a warning is still
    // CRASHED if a sub step crashed. Direct sub steps are enough, as each took over the state of
    // those below it when it finished.
    if (has_sub_step(run, StepRunState::CRASHED) || (run.exception && !run.exception->warning))
        return StepRunState::CRASHED;
    if (has_sub_step(run, StepRunState::FAILED) || run.exception)
        return StepRunState::FAILED;
    return StepRunState::COMPLETED;
}

bool went_wrong(const StepRun& run)
{
    return run.state == StepRunState::FAILED || run.state == StepRunState::CRASHED;
}

std::vector<std::string> tree_lines(const StepRun& run)
{
    std::vector<std::string> lines{run.log_message()};
    for (const auto& step : run.sub_steps) {
        bool last = step == run.sub_steps.back();
        const char* prefix = last ? "└── " : "├── ";
        // The first line of a sub tree gets the branch, its further lines the continuation. A root
        // with A, A1 below A, and B gives "├── A", "│   └── A1", "└── B".
        for (const std::string& line : tree_lines(*step)) {
            lines.push_back(prefix + line);
            prefix = last ? "    " : "│   ";
        }
    }
    return lines;
}

}

StepRunException StepRunException::of(const std::exception& exception)
{
    // The cast looks at the object's real type, so classes derived from StepWarningException count
    // as warnings too.
    return {exception.what(), error_name(exception),
            dynamic_cast<const StepWarningException*>(&exception) != nullptr};
}

StepRunException StepRunException::of(std::exception_ptr exception)
{
    try {
        // Rethrowing is the way to get at the exception behind the pointer.
        if (exception) // null for what is no C++ exception, such as a cancelled thread
            std::rethrow_exception(exception);
    } catch (const std::exception& error) {
        return of(error);
    } catch (const Interruption& interruption) {
        // The warning flag keeps its default of false, so an interruption makes the step CRASHED.
        return {interruption.message(), interruption.type_name()};
    } catch (...) {
    }
    // Null pointers and thrown objects of other types end here and count as crashes as well.
    return {"", "unknown", false};
}

const RecordType& StepRunException::record_type()
{
    static const RecordType type = RecordBuilder<StepRunException>("StepRunException")
                                       .fields(TARVIK_MEMBERS(StepRunException, message, type, warning))
                                       .required()
                                       .refuse_unknown();
    return type;
}

std::string text_form(const StepRunException& exception)
{
    return fmt::format("{}('{}')", exception.type, exception.message);
}

const RecordType& StepRun::record_type()
{
    static const RecordType type = RecordBuilder<StepRun>("StepRun")
                                       .fields(TARVIK_MEMBERS(StepRun, id, name))
                                       .required()
                                       .field("description", &StepRun::description)
                                       .fields(TARVIK_MEMBERS(StepRun, state, start_datetime))
                                       .required()
                                       .fields(TARVIK_MEMBERS(StepRun, end_datetime, exception, sub_steps))
                                       .refuse_unknown();
    return type;
}

void StepRun::finish(std::optional<StepRunException> with)
{
    end_datetime = DateTime::now_local();
    exception = std::move(with);
    // Must come last, because final_state reads the exception stored just before.
    state = final_state(*this);
}

const StepRun* StepRun::deepest_error_sub_step() const
{
    // Follows the first sub step that went wrong, in order of start, down to a run with no such
    // sub step. If 2 crashed because 2-1 did, the result is 2-1, even when 3 crashed later.
    for (const auto& step : sub_steps)
        if (went_wrong(*step))
            return step->deepest_error_sub_step();
    return went_wrong(*this) ? this : nullptr;
}

std::string StepRun::log_message() const
{
    std::string message =
        fmt::format("[{}] \"{}\" ({} {})", id, name, enum_value(state).as_integer(), symbol(state));
    if (!sub_steps.empty()) {
        auto crashed = std::ranges::count_if(
            sub_steps, [](const auto& step) { return step->state == StepRunState::CRASHED; });
        // The first number is the sub steps that did not crash, including those with a warning or
        // still running.
        message +=
            fmt::format(" {}/{}", sub_steps.size() - static_cast<std::size_t>(crashed), sub_steps.size());
    }
    if (exception)
        message += " exp=" + text_form(*exception);
    return message;
}

std::string StepRun::tree() const
{
    return join(tree_lines(*this), "\n");
}

std::string generate_children_id(const StepRun& parent)
{
    // Counts the children already there, so it has to be called before the new one is added. A
    // parent "2" with one child gives "2-2"; below the root, whose id is empty, the first is "1".
    return (parent.id.empty() ? "" : parent.id + "-") + std::to_string(parent.sub_steps.size() + 1);
}

}
