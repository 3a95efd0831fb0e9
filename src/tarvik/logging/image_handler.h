#pragma once

#include "tarvik/logging/format.h"

#include <filesystem>

namespace tarvik::logging {

class RunSpace;

// Keeps the log's screenshots in the run folder: one PNG whenever the picture changes, and beside it a line
// with the drawings of every record that showed it. Drawing waits until the run is over.
class ImageHandler : public LogHandler
{
public:
    // Tells the space, if there is one, what it writes.
    ImageHandler(const std::filesystem::path& run_folder, UtcOffset offset,
                 std::shared_ptr<RunSpace> space = nullptr);

    const std::filesystem::path image_dir;    // for the drawn pictures
    const std::filesystem::path metadata_dir; // appears with the first screenshot

protected:
    void emit(const LogRecord& record) override;

private:
    UtcOffset offset_;
    std::shared_ptr<RunSpace> space_;
    std::string last_hash_;
    std::filesystem::path last_lines_; // the file beside the last PNG
};

}
