#pragma once

#include "tarvik/base/exceptions.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/search/errors.h"

namespace tarvik {

// What was searched and why it failed, with the screen on which it did, and the texts there that the search
// may have meant.
void log_search_failure(const TarvikLoggerAdapter& logger, ServiceFactory& services,
                        const std::string& operation, const SearchObjectError& failure);

// Throws what the script wants to see in place of a failure, if anything. Only the log knows the failure
// then.
template <class Failure>
[[noreturn]] void fail_search(const Failure& failure, const CustomException& instead,
                              const TarvikLoggerAdapter& logger, ServiceFactory& services,
                              const std::string& operation)
{
    if (!instead)
        throw failure;
    log_search_failure(logger, services, operation, failure);
    instead.raise(failure.message());
}

}
