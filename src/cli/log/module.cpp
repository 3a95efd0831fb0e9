/*
 * Binds the words of the log commands to the functions that carry them out. Most of these
 * functions come from the included headers; analyze is defined here and turns its arguments into a
 * LogAnalyzer, for which window_from reads the length of time.
 */
#include "cli/log/error_analysis.h"
#include "cli/log/local_stats.h"
#include "cli/log/pictures.h"
#include "cli/log/prefect_stats.h"

#include "cli/kit/module.h"
#include "tarvik/logging/simple_logger.h"

#include <fmt/format.h>

namespace tarvik::cli {

namespace {

// 1h30m, 2h, 15m or 00:15:00.
Duration window_from(const std::string& text)
{
    // The forms are tried in turn, and one that does not fit throws and makes way for the next.
    // For 1h30m the last form gives hour 1 and minute 30, which add up to 90 minutes.
    for (const char* form : {"%H:%M:%S", "%Hh", "%Mm", "%Hh%Mm"}) {
        try {
            const DateTime::Fields time = parse_time(text, form).fields();
            return std::chrono::hours(time.hour) + std::chrono::minutes(time.minute) +
                   std::chrono::seconds(time.second);
        } catch (const std::exception&) {
        }
    }
    throw bad_value("-w, --window", "'" + text + "' is no time such as 00:15:00, 2h, 15m or 1h30m.");
}

void analyze(const Arguments& arguments)
{
    // The window is read before the run is touched, so a bad value ends the command without any
    // work done.
    const LogAnalyzer analyzer{.window = window_from(arguments.text("window")),
                               .save_images = arguments.flag("images"),
                               .save_video = arguments.flag("video"),
                               .is_forced = arguments.flag("force")};
    const std::filesystem::path run = arguments.path("run");
    const auto errors = analyzer.process(run);
    get_simple_logger().info(fmt::format("Detected {} errors in {}", errors.size(), run.string()));
    for (const std::filesystem::path& error : errors)
        get_simple_logger().info("What led to it: " + error.string());
}

}

}

using namespace tarvik::cli;

// These words must match the command tree that the program parses, or a command that can be typed
// would find no function.
TARVIK_COMMANDS({"log generate", generate_images}, {"log analyze", analyze}, {"log video", create_videos},
                {"log stats local", show_local_stats}, {"log stats prefect", show_prefect_stats},
                {"log stats prefect-ping", ping_prefect})
