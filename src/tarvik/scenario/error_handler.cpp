/*
 * Saves what the log buffers hold, together with a trace, in a time-stamped folder below the
 * `errors` folder of the run. `collect` gets the place from `main_folder`, writes the text,
 * empties the line buffer and then writes the pictures as one animation. The buffers belong to the
 * logging context, not to this class.
 */
#include "tarvik/scenario/error_handler.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/text.h"
#include "tarvik/image/animation.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image.h"

namespace tarvik {

namespace {

constexpr double SECONDS_PER_PICTURE = 2;

// Two failures of one second share a folder, so the text grows.
void add_text(const std::filesystem::path& file, const std::string& text)
{
    std::string before = std::filesystem::exists(file) ? read_file(file) + "\n" : "";
    write_file(file, before + text);
}

void write_pictures(const std::filesystem::path& file, const std::vector<logging::NamedImage>& images)
{
    std::vector<cv::Mat> pictures;
    for (const logging::NamedImage& named : images)
        pictures.push_back(named.image->processed_image());
    if (!pictures.empty())
        create_and_save_gif(file, pictures, SECONDS_PER_PICTURE);
}

}

std::filesystem::path ErrorHandler::main_folder() const
{
    if (!logging_context_)
        throw RuntimeError("Logging context is not initialized!");
    const auto& run_folder = logging_context_->script_run_log_folder();
    if (!std::filesystem::is_directory(run_folder))
        throw RuntimeError("Log folder does not exist, initialize logging first!");
    return run_folder / "errors";
}

void ErrorHandler::collect(const std::string& trace) const
{
    if (!logging_context_)
        return;
    // Either handler may be missing. A handler that holds nothing still leads to a folder; none is
    // made only without both handlers and without a trace.
    const auto& lines = logging_context_->text_buffer_handler();
    const auto& images = logging_context_->image_buffer_handler();
    if (!lines && !images && trace.empty())
        return;
    // A missing context ended quietly above, but a missing log folder throws here, out of
    // `main_folder`.
    auto folder = main_folder() / format_time(DateTime::now_local(), logging::TIMESTAMP_FORMAT);
    create_private_folder(folder);

    std::string text = lines ? join(lines->buffer.entries(), "\n") : "";
    if (!trace.empty())
        text += "\n" + trace;
    if (!text.empty())
        add_text(folder / "text_log.txt", text);
    // Cleared only after the text is written: a failed write keeps the lines, and a later call
    // does not repeat those already saved.
    if (lines)
        lines->buffer.clear();
    if (images)
        write_pictures(folder / "image_log.gif", images->buffer.entries());
}

}
