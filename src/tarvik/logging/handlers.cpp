#include "tarvik/logging/handlers.h"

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

FileHandler::FileHandler(std::filesystem::path path, PreFormatter formatter, std::uintmax_t max_size)
    : path_(std::move(path)), formatter_(std::move(formatter)), max_size_(max_size)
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
    if (max_size_ > 0 && file_.tellp() >= static_cast<std::streamoff>(max_size_)) {
        auto older = path_.parent_path() / (path_.stem().string() + "_older" + path_.extension().string());
        file_.close();
        std::error_code ignored; // rather a file that grows than lost lines
        std::filesystem::rename(path_, older, ignored);
        open();
    }
    errno = 0;
    file_ << formatter_.format(record) + "\n" << std::flush;
    if (!file_) {
        file_.clear(); // the next record may fit again
        throw OSError("Cannot write to the log file '" + path_.string() + "': " + std::strerror(errno));
    }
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
