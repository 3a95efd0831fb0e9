#include "editor/ui/support/guarded.h"

#include "editor/core/log/editor_log.h"

namespace tarvik::editor {

namespace {
FailureReporter& reporter()
{
    static FailureReporter reporter;
    return reporter;
}

void log_failure(std::exception_ptr failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        get_editor_logger("ui").exception("A handler failed", error);
    } catch (...) {
        get_editor_logger("ui").error("A handler was interrupted");
    }
}
}

void set_failure_reporter(FailureReporter new_reporter)
{
    reporter() = std::move(new_reporter);
}

void report_failure(std::exception_ptr failure)
{
    if (!reporter())
        return log_failure(failure);
    try {
        reporter()(failure);
    } catch (...) {
        log_failure(failure);
        log_failure(std::current_exception());
    }
}

}
