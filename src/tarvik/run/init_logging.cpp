#include "tarvik/run/init_logging.h"

#include "tarvik/config/tarvik_config.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/context.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/run_logs.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik {

std::shared_ptr<LoggingContext> init_logging(const std::optional<std::filesystem::path>& log_folder,
                                             std::shared_ptr<GlobalContext> global_context)
{
    auto context = create_global_context(std::move(global_context));
    if (auto logging = context->logging_context())
        return logging;
    auto logging = open_log(context->tarvik_config()->logger, log_folder);
    context->register_logging_context(logging);
    return logging;
}

std::shared_ptr<LoggingContext> open_log(const LoggingConfig& config,
                                         const std::optional<std::filesystem::path>& log_folder)
{
    auto run_folder =
        log_folder ? *log_folder : ScriptRunFolderHierarchy::generate_new(config.log_folder).root_folder();
    std::filesystem::create_directories(run_folder);
    if (is_main_process()) // children write into the folder of a run that goes on
        trim_run_logs(
            {config.log_folder, get_runs_folder(config.log_folder)},
            {.max_disk_size = config.max_disk_size, .max_number_of_logs = config.max_number_of_logs},
            run_folder);
    set_record_context(fill_in_step);
    return std::make_shared<LoggingContext>(config, run_folder);
}

void stop_logging()
{
    if (auto context = get_global_context())
        context->close_logging();
}

}
