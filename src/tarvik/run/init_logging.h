#pragma once

#include <filesystem>
#include <memory>
#include <optional>

namespace tarvik {

class GlobalContext;
class LoggingContext;
struct TarvikConfig;

// Opens the log of this run, in a new run folder unless one is given, and deletes old runs beyond the
// configured limits. A context that has a log already keeps it.
std::shared_ptr<LoggingContext> init_logging(const std::optional<std::filesystem::path>& log_folder = {},
                                             std::shared_ptr<GlobalContext> global_context = {});

// The same without a global context. The caller closes it.
std::shared_ptr<LoggingContext> open_log(std::shared_ptr<const TarvikConfig> config,
                                         const std::optional<std::filesystem::path>& log_folder = {});

// Closes the log of the process's context, where there is one.
void stop_logging();

}
