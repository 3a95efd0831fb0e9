/*
 * Passes a caught exception to the one reporter that the program shares, or to the log while none
 * is set.
 */
#include "editor/ui/support/guarded.h"

#include "editor/core/log/editor_log.h"

namespace tarvik::editor {

namespace {

FailureReporter& reporter()
{
    static FailureReporter reporter;
    return reporter;
}

}

void log_failure(const std::string& text, std::exception_ptr failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        get_editor_logger("ui").exception(text, error);
    } catch (...) {
        get_editor_logger("ui").error(text + ": it was interrupted");
    }
}

void set_failure_reporter(FailureReporter new_reporter)
{
    reporter() = std::move(new_reporter);
}

void report_failure(std::exception_ptr failure)
{
    if (!reporter())
        return log_failure("A handler failed", failure);
    // A reporter may fail too. Then both failures go to the log, the original one first, and
    // nothing escapes into the event loop.
    try {
        reporter()(failure);
    } catch (...) {
        log_failure("A handler failed", failure);
        log_failure("A handler failed", std::current_exception());
    }
}

}
