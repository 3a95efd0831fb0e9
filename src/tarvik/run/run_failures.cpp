/*
 * Collects the failures that a run reports. Uncaught ones are stored under a mutex as they come
 * in, and so_far adds the one being handled right now to a copy, so asking does not change what is
 * stored.
 */
#include "tarvik/run/run_failures.h"

#include "tarvik/base/host.h"
#include "tarvik/base/interruption.h"

#include <algorithm>

namespace tarvik {

namespace {

bool is_trouble(std::exception_ptr failure)
{
    try {
        // The type behind an exception_ptr can only be learned by throwing it again. Whatever is
        // not an Interruption counts as trouble.
        std::rethrow_exception(failure);
    } catch (const Interruption& ending) { // a script that has done its work may exit
        return ending.is_trouble();
    } catch (...) {
        return true;
    }
}

// The same failure may come through several hands.
void add_once(std::vector<StepRunException>& failures, std::exception_ptr added)
{
    if (!added || !is_trouble(added))
        return;
    StepRunException failure = StepRunException::of(added);
    // Only the message is compared, so two failures of different types with the same message are
    // listed once.
    if (std::ranges::find(failures, failure.message, &StepRunException::message) == failures.end())
        failures.push_back(std::move(failure));
}

}

std::string sentence_of(const StepRunException& failure)
{
    return failure.message.empty() ? failure.type : failure.type + ": " + failure.message;
}

void RunFailures::add(std::exception_ptr uncaught)
{
    std::lock_guard lock(mutex_);
    add_once(uncaught_, uncaught);
}

std::vector<StepRunException> RunFailures::so_far() const
{
    std::vector<StepRunException> failures;
    {
        std::lock_guard lock(mutex_);
        failures = uncaught_;
    }
    add_once(failures, host().handled_exception());
    return failures;
}

}
