#pragma once

#include "tarvik/base/date_time.h"

#include <filesystem>
#include <variant>
#include <vector>

namespace tarvik::logging {

// The time in the name of a metadata file, taken as one of the zone.
DateTime get_datetime_from_metadata_file(const std::filesystem::path& json_file, const TimeZone& zone = {});

// A moment, a time of any day (since midnight), or no bound.
using TimeBound = std::variant<std::monostate, DateTime, Duration>;

// A file with the log lines of one screenshot.
struct MetadataFile
{
    explicit MetadataFile(std::filesystem::path file); // throws ValueError for another name

    std::filesystem::path path;
    DateTime time;
    int milliseconds = 0; // not padded in the name, so that names do not sort by time
};

// The newest first; both bounds inclusive. With a number of images, the newest files that hold so many lines
// together. Throws TypeError for a moment without a time zone.
std::vector<MetadataFile> find_metadata_files(const std::filesystem::path& folder, const TimeBound& since,
                                              const TimeBound& before, std::size_t last_n_images);

}
