#pragma once

#include "tarvik/logging/logger.h"

#include <ostream>
#include <string>

// How a script tells the process that started it, over standard error, what it logs: lines of the form
// [TRV-MSG]{"log": {...}}[/TRV-MSG] or [TRV-MSG]{"artifact": "Markdown for the run's page"}[/TRV-MSG]
namespace tarvik::logging {

class JSONSerializedStreamHandler : public LogHandler
{
public:
    explicit JSONSerializedStreamHandler(std::ostream& stream) : stream_(stream) {}

    static std::string serialize_record(const LogRecord& record); // {"log": ...}

protected:
    void emit(const LogRecord& record) override;

private:
    std::ostream& stream_;
};

}

namespace tarvik {

void log_prefect_markdown_text(const std::string& markdown_text);

}
