/*
 * Sets up the logging of a process for the life of a LoggingContext and takes it down again. The
 * constructor prepares the run folder and the levels, builds the handlers for console, files and
 * pictures, and attaches them to the main logger, which the whole process shares. close(), which
 * the destructor calls too, draws the pending pictures, closes and removes the handlers, and may
 * then trim the folder and pack it. The process name decides who does the work that is needed once
 * per run folder, such as the first trimming and the info file.
 */
#include "tarvik/logging/context.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/type_name.h"
#include "tarvik/base/version.h"
#include "tarvik/constants/environment.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/logging/console_protocol.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image_handler.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/run_space.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/logging/zip_archive.h"

#include <fmt/format.h>
#include <iostream>
#include <sys/utsname.h>

namespace tarvik {

using namespace logging;

namespace {

constexpr const char* MAIN_PROCESS = "MainProcess";

using HandlerList = std::vector<std::shared_ptr<LogHandler>>;

// Made at the first use and never destroyed, so it can be used while other static objects are
// being built or torn down.
std::function<HandlerList()>& orchestrator_handlers()
{
    static auto* handlers = new std::function<HandlerList()>;
    return *handlers;
}

std::shared_ptr<LogHandler> at_level(int level, std::shared_ptr<LogHandler> handler)
{
    handler->set_level(level);
    return handler;
}

std::shared_ptr<LogHandler> without_images(std::shared_ptr<LogHandler> handler)
{
    handler->add_filter(ImageMessageFilter());
    return handler;
}

// INFO goes to standard output, WARNING and above to standard error. The filter on the first
// handler keeps a warning from being printed on both.
HandlerList plain_console(UtcOffset offset)
{
    auto output = std::make_shared<StreamHandler>(std::cout, info_formatter(offset));
    output->add_filter(OnlyLevelFilter{{log_level::INFO}});
    auto errors = std::make_shared<StreamHandler>(std::cerr, error_formatter(offset));
    return {without_images(at_level(log_level::INFO, output)), at_level(log_level::WARNING, errors)};
}

// An orchestrator of version 3 prints with handlers of its own; older ones read frames from standard error.
HandlerList orchestrated_console()
{
    HandlerList handlers;
    // An unknown version counts as 0 and gets the frames.
    if (get_prefect_major_version().value_or(0) < 3)
        handlers = {std::make_shared<JSONSerializedStreamHandler>(std::cerr)};
    else
        try {
            // A function that was never set ends up in the catch as well, since calling an empty
            // std::function throws std::bad_function_call.
            handlers = orchestrator_handlers()();
        } catch (const std::exception&) { // no flow runs at the moment, so there is no console to print on
        }
    for (const auto& handler : handlers)
        without_images(at_level(log_level::INFO, handler));
    return handlers;
}

std::string platform()
{
    utsname system;
    return uname(&system) == 0 ? fmt::format("{} {} {}", system.sysname, system.release, system.machine)
                               : "unknown";
}

}

// The config must not be null, since its logger part is read at once. The folder is made absolute,
// so a later change of the working directory does not move the logs. The offset from UTC is taken
// once, so all handlers of this context write their times alike, even when the clocks change
// during the run.
LoggingContext::LoggingContext(std::shared_ptr<const TarvikConfig> config,
                               const std::filesystem::path& run_folder, std::string process_name)
    : tarvik_config_(std::move(config)), config_(tarvik_config_->logger),
      run_folder_(std::filesystem::absolute(run_folder)), process_name_(std::move(process_name)),
      utc_offset_(DateTime::now_local().utc_offset().value_or(std::chrono::seconds(0)))
{
    create_private_folder(run_folder_);
    space_ = std::make_shared<RunSpace>(config_, run_folder_);
    // The other processes of a run leave this to the main one.
    if (process_name_ == MAIN_PROCESS)
        space_->trim();
    main_logger().set_level(log_level::INFO);
    std::map<std::string, int> levels;
    // Each number is set on its logger and kept in the map too, because the host is told all
    // levels below.
    for (const auto& [name, level] : config_.logging_levels)
        logger_named(name).set_level(levels[name] = level_number(level));
    host().log_opened(levels);

    bool in_prefect = runtime_environment().in_prefect;
    HandlerList console = in_prefect ? orchestrated_console() : plain_console(utc_offset_);
    HandlerList texts = text_handlers(), images = image_handlers();
    for (const HandlerList& handlers : {console, texts, images}) // all exist by now, or none is attached
        for (const auto& handler : handlers)
            main_logger().add_handler(handler);
    // With an empty console the records still go on to the parents, as nothing here would print
    // them.
    if (in_prefect && get_prefect_major_version().value_or(0) >= 3 && !console.empty())
        main_logger().propagate = false; // the orchestrator listens to the parents too, and would print twice
    log_environment();
}

LoggingContext::~LoggingContext()
{
    close();
}

Logger& LoggingContext::main_logger() const
{
    return get_logger();
}

// Also sets text_buffer_, which stays null when the buffer is off. A process called "worker"
// writes only its "worker_debug" log; the main process has a "MainProcess_info" log besides its
// debug one.
std::vector<std::shared_ptr<LogHandler>> LoggingContext::text_handlers()
{
    HandlerList handlers;
    ScriptRunFolderHierarchy folder(run_folder_);
    if (config_.log_to_file)
        handlers.push_back(at_level(
            log_level::DEBUG, std::make_shared<FileHandler>(folder.text_logs_file(process_name_ + "_debug"),
                                                            debug_formatter(utc_offset_), space_)));
    if (config_.log_to_file && process_name_ == MAIN_PROCESS)
        handlers.push_back(without_images(at_level(
            log_level::INFO, std::make_shared<FileHandler>(folder.text_logs_file(process_name_ + "_info"),
                                                           error_formatter(utc_offset_), space_))));
    if (config_.buffer.text_enabled) {
        text_buffer_ =
            std::make_shared<TextBufferHandler>(config_.buffer.text_limit, debug_formatter(utc_offset_));
        handlers.push_back(at_level(log_level::DEBUG, text_buffer_));
    }
    return handlers;
}

// Also sets images_ and image_buffer_. They stay null when switched off, so whoever uses them has
// to check, as close() does before it draws.
std::vector<std::shared_ptr<LogHandler>> LoggingContext::image_handlers()
{
    HandlerList handlers;
    if (config_.log_images) {
        // Only the handler of the main process gets the RunSpace.
        images_ = std::make_shared<ImageHandler>(run_folder_, utc_offset_,
                                                 process_name_ == MAIN_PROCESS ? space_ : nullptr);
        handlers.push_back(at_level(log_level::DEBUG, images_));
    }
    if (config_.buffer.image_enabled) {
        image_buffer_ = std::make_shared<ImageBufferHandler>(config_.buffer.image_limit, utc_offset_);
        handlers.push_back(at_level(log_level::DEBUG, image_buffer_));
    }
    return handlers;
}

void LoggingContext::log_environment() const
{
    // A console shows the lines of all processes, and one telling is enough there.
    int level = process_name_ == MAIN_PROCESS ? log_level::INFO : log_level::DEBUG;
    auto tell = [&](std::string line) { main_logger().log(level, std::move(line)); };
    tell(std::string("Tarvik version: ") + VERSION);
    if (std::string python = host().interpreter_version(); !python.empty())
        tell("Python version: " + python);
    tell("Platform: " + platform());
    tell(fmt::format("Logging initialized, context={}, folder={}", fmt::ptr(this), run_folder_.string()));
}

// Works once; later calls, such as the destructor's after an explicit close, return at once. With
// no handler attached it does nothing at all, so the folder is neither trimmed nor packed. Without
// with_images the handlers are still closed, but drawing, trimming and packing are left out.
void LoggingContext::close(bool with_images)
{
    if (closed_ || main_logger().handlers().empty())
        return;
    closed_ = true;
    main_logger().debug(fmt::format("Closing logging context, generate_images={}", printed(with_images)));
    // Comes before the handlers are closed, so that an error while drawing still reaches the log.
    if (with_images && config_.generate_images.enabled && images_)
        generate_images();
    for (const auto& handler : main_logger().handlers()) {
        // One try for each handler: a failure must not keep the others open. It is printed
        // directly, as the logger is losing its handlers here.
        try {
            handler->close();
        } catch (const std::exception& error) {
            std::cout << "Failed to close handler " << type_name(typeid(*handler)) << ": " << error.what()
                      << std::endl;
        }
        main_logger().remove_handler(handler.get());
    }
    // Trimming and packing wait until the handlers are closed, so that they find the log files
    // complete. Packing is last because it removes the folder.
    if (with_images)
        space_->trim();
    if (with_images && config_.log_compression)
        archive();
}

// Needs images_, which the caller checks. A failure is logged and goes no further, so that closing
// can go on.
void LoggingContext::generate_images() const
{
    try {
        generate_image_logs_from_metadata(
            images_->metadata_dir,
            {.output_folder = images_->image_dir,
             .last_n_images = static_cast<std::size_t>(config_.generate_images.last_n_images.value_or(0)),
             .max_size = space_->drawn_pictures_share()});
    } catch (const std::exception& error) {
        main_logger().exception("Some log images could not be generated", error);
    }
}

// The folder goes only when its archive is complete.
void LoggingContext::archive() const
{
    try {
        compress_folder(run_folder_);
        std::filesystem::remove_all(run_folder_);
    } catch (const std::exception& error) {
        // The main logger has no handlers left at this point, hence the simple one.
        get_simple_logger().exception("The run folder was not compressed and stays as it is", error);
    }
}

// Replaces the function set before. It is called while a LoggingContext is being constructed, so
// it has to be set earlier; a context that already exists keeps its handlers.
void set_orchestrator_handlers(std::function<std::vector<std::shared_ptr<LogHandler>>()> handlers)
{
    orchestrator_handlers() = std::move(handlers);
}

}
