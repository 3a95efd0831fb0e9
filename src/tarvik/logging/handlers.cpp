/*
 * Delivers log records to a stream, a text file or a memory buffer of pictures. The file handler
 * counts what it writes and asks the shared RunSpace only now and then whether the logs are full;
 * if they are, it shortens its own file before it writes the new line. Failed streams are cleared,
 * so that one lost record does not silence the later ones.
 */
#include "tarvik/logging/handlers.h"

#include "tarvik/logging/run_space.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

namespace tarvik::logging {

bool OnlyLevelFilter::operator()(const LogRecord& record) const
{
    return std::ranges::find(levels, record.level) != levels.end();
}

void StreamHandler::emit(const LogRecord& record)
{
    stream_.clear(); // where the disk was full, there may be room again
    stream_ << formatter_.format(record) + "\n" << std::flush;
}

FileHandler::FileHandler(std::filesystem::path path, PreFormatter formatter, std::shared_ptr<RunSpace> space)
    : path_(std::move(path)), formatter_(std::move(formatter)), space_(std::move(space))
{
    open();
}

void FileHandler::open()
{
    file_.open(path_, std::ios::app);
    if (!file_)
        throw OSError("Cannot open the log file '" + path_.string() + "': " + std::strerror(errno));
}

void FileHandler::emit(const LogRecord& record)
{
    std::string line = formatter_.format(record) + "\n";
    // With a step of 1000 and 950 bytes counted, a line of 100 leads to the question, and counting
    // restarts at 100 because this line is still to be written. A step of 0 switches this off.
    if (space_ && space_->text_step() > 0 && (grown_ += line.size()) > space_->text_step()) {
        grown_ = line.size();
        if (space_->is_full())
            make_room();
    }
    // Otherwise the message below could name an older, unrelated error.
    errno = 0;
    file_ << line << std::flush;
    if (!file_) {
        file_.clear(); // the next record may fit again
        throw OSError("Cannot write to the log file '" + path_.string() + "': " + std::strerror(errno));
    }
}

// Drops a quarter, at least as much as was written since the last time.
void FileHandler::make_room()
{
    auto size = static_cast<std::uintmax_t>(file_.tellp());
    std::ifstream old(path_);
    // Of 8000 bytes, a step of 1000 skips 2000, a step of 3000 skips 3000, and a step of 5000 is
    // held at half, 4000.
    old.seekg(static_cast<std::streamoff>(std::max(size / 4, std::min(size / 2, space_->text_step()))));
    std::string ignored;
    std::getline(old, ignored); // the rest of a line

    auto shorter = std::filesystem::path(path_) += ".shorter";
    LogRecord notice;
    notice.name = "tarvik";
    notice.level = log_level::WARNING;
    notice.message =
        "The lines before this one were deleted, since the logs have reached " + space_->limit() + ".";
    bool is_written = static_cast<bool>(std::ofstream(shorter) << formatter_.format(notice) + "\n"
                                                               << old.rdbuf() << std::flush);
    std::error_code failed;
    if (is_written) {
        // Closed first, as the open stream would otherwise stay with the replaced file. If the
        // rename fails, open() carries on with the old one.
        file_.close();
        std::filesystem::rename(shorter, path_, failed);
        open();
    }
    std::filesystem::remove(shorter, failed);
}

void ImageBufferHandler::emit(const LogRecord& record)
{
    if (record.image)
        buffer.push(
            {construct_image_name(image_timestamp(record, offset_), record.name, level_name(record.level)),
             record.image});
}

std::string construct_image_name(const std::string& timestamp, const std::string& logger_name,
                                 const std::string& level)
{
    return timestamp + "_" + logger_name + "_" + level + ".png";
}

}
