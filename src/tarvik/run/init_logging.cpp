/*
 * Gives a run its log. init_logging gets the global context first, returns the log registered
 * there if it finds one, and otherwise opens a log and registers it, so that stop_logging can
 * later reach it through the context.
 */
#include "tarvik/run/init_logging.h"

#include "tarvik/config/tarvik_config.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/context.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik {

std::shared_ptr<LoggingContext> init_logging(const std::optional<std::filesystem::path>& log_folder,
                                             std::shared_ptr<GlobalContext> global_context)
{
    auto context = create_global_context(std::move(global_context));
    if (auto logging = context->logging_context())
        return logging;
    auto logging = open_log(context->tarvik_config(), log_folder);
    context->register_logging_context(logging);
    return logging;
}

std::shared_ptr<LoggingContext> open_log(std::shared_ptr<const TarvikConfig> config,
                                         const std::optional<std::filesystem::path>& log_folder)
{
    auto run_folder = log_folder
                          ? *log_folder
                          : ScriptRunFolderHierarchy::generate_new(config->logger.log_folder).root_folder();
    set_record_context(fill_in_step);
    // The configuration is given away only here, after its log folder was read above. Moved any
    // earlier, the pointer would be null when the run folder is generated.
    return std::make_shared<LoggingContext>(std::move(config), run_folder);
}

void stop_logging()
{
    if (auto context = get_global_context())
        context->close_logging();
}

}
