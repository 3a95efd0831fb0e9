#pragma once

#include "python/border/scripts.h"
#include "tarvik/logging/logger.h"

// Where the loggers of scripts and the runtime's own meet; the other side is
// tarvik/core/utils/logging/bridge.py.
namespace tarvik::python {

LogRecord runtime_record(py::handle record);

// Whether the log can take it. A message counts more than its picture: one that does not suit is left out,
// and the first one told of.
bool is_log_picture(py::handle image);

// Hands a record that a script logged to the runtime's handlers.
void forward_record(Logger& logger, py::object record);

// A script's handler among the runtime's.
class ScriptHandler final : public LogHandler
{
public:
    enum class Takes
    {
        everything,
        runtime_records, // its logger gives it those of scripts already
    };

    ScriptHandler(py::object handler, Takes takes)
        : LogHandler(Locks::itself), handler_(std::move(handler)), takes_(takes)
    {
    }

    bool holds(py::handle handler) const { return handler_.address() == handler.ptr(); }

protected:
    void emit(const LogRecord& record) override;
    void release() override;

private:
    Kept handler_;
    Takes takes_;
};

std::vector<std::shared_ptr<LogHandler>> orchestrator_handlers();

}
