#pragma once

#include "tarvik/base/host.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/logging/logger.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace tarvik {

namespace logging {
class TextBufferHandler;
class ImageBufferHandler;
class ImageHandler;
class RunSpace;
}

// The log of one run: connects the "tarvik" logger with the console, the text files and pictures of the run
// folder, and the buffers of the newest lines and pictures.
class LoggingContext
{
public:
    // Creates the run folder and deletes the oldest runs beyond the limits. Only the main process writes the
    // info file. Throws ValueError for an unknown level in the configuration, OSError for a folder or file
    // that cannot be written.
    LoggingContext(std::shared_ptr<const TarvikConfig> config, const std::filesystem::path& run_folder,
                   std::string process_name = host().process_name());
    ~LoggingContext();
    LoggingContext(const LoggingContext&) = delete;
    LoggingContext& operator=(const LoggingContext&) = delete;

    // Detaches all handlers. The main process asks at its end for the run's pictures with their drawings, and
    // with them for the compressed run folder where the configuration wants one. Later calls do nothing.
    void close(bool generate_images = false);

    Logger& main_logger() const;
    const std::shared_ptr<const TarvikConfig>& tarvik_config() const { return tarvik_config_; }
    const std::filesystem::path& script_run_log_folder() const { return run_folder_; }

    // Null where the configuration switched them off.
    const std::shared_ptr<logging::TextBufferHandler>& text_buffer_handler() const { return text_buffer_; }
    const std::shared_ptr<logging::ImageBufferHandler>& image_buffer_handler() const { return image_buffer_; }
    const std::shared_ptr<logging::ImageHandler>& image_handler() const { return images_; }

private:
    std::vector<std::shared_ptr<LogHandler>> text_handlers();
    std::vector<std::shared_ptr<LogHandler>> image_handlers();
    void log_environment() const;
    void generate_images() const;
    void archive() const;

    const std::shared_ptr<const TarvikConfig> tarvik_config_;
    const LoggingConfig config_; // as it was in the beginning
    const std::filesystem::path run_folder_;
    const std::string process_name_;
    const std::chrono::seconds utc_offset_; // of all times in this log, also after a change to summer time
    std::shared_ptr<logging::RunSpace> space_;
    bool closed_ = false;
    std::shared_ptr<logging::TextBufferHandler> text_buffer_;
    std::shared_ptr<logging::ImageBufferHandler> image_buffer_;
    std::shared_ptr<logging::ImageHandler> images_;
};

// Where an orchestrator of version 3 or later runs the process, its own handlers print the log. The program
// around the runtime says how to get them; the function may throw when there are none at the moment.
void set_orchestrator_handlers(std::function<std::vector<std::shared_ptr<LogHandler>>()> handlers);

}
