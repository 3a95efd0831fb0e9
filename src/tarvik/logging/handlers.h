#pragma once

#include "tarvik/logging/format.h"
#include "tarvik/logging/log_buffer.h"

#include <filesystem>
#include <fstream>
#include <ostream>

namespace tarvik::logging {

class Image;
class RunSpace;

// Passes records of the given levels only.
struct OnlyLevelFilter
{
    std::vector<int> levels;
    bool operator()(const LogRecord& record) const;
};

// Passes records without a picture.
struct ImageMessageFilter
{
    bool operator()(const LogRecord& record) const { return !record.image; }
};

class StreamHandler : public LogHandler
{
public:
    StreamHandler(std::ostream& stream, PreFormatter formatter)
        : stream_(stream), formatter_(std::move(formatter))
    {
    }

protected:
    void emit(const LogRecord& record) override;

private:
    std::ostream& stream_;
    PreFormatter formatter_;
};

class FileHandler : public LogHandler
{
public:
    // Appends. Once all logs have reached their limit, the oldest lines make room for new ones. Throws
    // OSError when the file cannot be opened.
    FileHandler(std::filesystem::path path, PreFormatter formatter, std::shared_ptr<RunSpace> space = {});

protected:
    void emit(const LogRecord& record) override;
    void release() override { file_.close(); }

private:
    void open();
    void make_room();

    std::filesystem::path path_;
    std::ofstream file_;
    PreFormatter formatter_;
    const std::shared_ptr<RunSpace> space_;
    std::uintmax_t grown_ = 0; // since it was asked for room
};

// The newest lines of the log.
class TextBufferHandler : public LogHandler
{
public:
    TextBufferHandler(std::size_t size, PreFormatter formatter)
        : buffer(size), formatter_(std::move(formatter))
    {
    }

    LogBuffer<std::string> buffer;

protected:
    void emit(const LogRecord& record) override { buffer.push(formatter_.format(record)); }

private:
    PreFormatter formatter_;
};

struct NamedImage
{
    std::string name; // the file name it has among the image logs
    std::shared_ptr<const Image> image;
};

// The newest pictures of the log.
class ImageBufferHandler : public LogHandler
{
public:
    ImageBufferHandler(std::size_t size, UtcOffset offset) : buffer(size), offset_(offset) {}

    LogBuffer<NamedImage> buffer;

protected:
    void emit(const LogRecord& record) override;

private:
    UtcOffset offset_;
};

// <timestamp>_<logger>_<level>.png
std::string construct_image_name(const std::string& timestamp, const std::string& logger_name,
                                 const std::string& level);

}
