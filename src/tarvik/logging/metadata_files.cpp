#include "tarvik/logging/metadata_files.h"

#include "tarvik/base/errors.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/simple_logger.h"

#include <algorithm>
#include <charconv>
#include <fstream>

namespace tarvik::logging {

namespace {

Duration time_of_day(const DateTime& time)
{
    auto f = time.fields();
    return std::chrono::hours(f.hour) + std::chrono::minutes(f.minute) + std::chrono::seconds(f.second) +
           std::chrono::microseconds(f.microsecond);
}

// -1, 0 or 1: the time lies before, at or after the bound.
int compare(const DateTime& time, const TimeBound& bound, int without_bound)
{
    auto sign = [](auto order) { return order < 0 ? -1 : order > 0 ? 1 : 0; };
    if (const Duration* of_day = std::get_if<Duration>(&bound))
        return sign(time_of_day(time) <=> *of_day);
    if (const DateTime* moment = std::get_if<DateTime>(&bound)) {
        require_time_zone(*moment);
        return sign(time <=> *moment);
    }
    return without_bound;
}

std::size_t count_newlines(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::istreambuf_iterator<char> start(file), end;
    return static_cast<std::size_t>(std::count(start, end, '\n'));
}

// From the newest on; the file that reaches the limit is taken whole.
void keep_newest(std::vector<MetadataFile>& files, std::size_t last_n_images)
{
    std::size_t images = 0;
    auto end = std::ranges::find_if(files, [&](const MetadataFile& file) {
        if (images >= last_n_images)
            return true;
        images += count_newlines(file.path);
        return false;
    });
    files.erase(end, files.end());
}

}

DateTime get_datetime_from_metadata_file(const std::filesystem::path& json_file, const TimeZone& zone)
{
    std::string name = json_file.stem().string();
    return parse_time(std::string_view(name).substr(0, name.rfind('-')), TIMESTAMP_FORMAT).as_in(zone);
}

MetadataFile::MetadataFile(std::filesystem::path file)
    : path(std::move(file)), time(get_datetime_from_metadata_file(path))
{
    std::string name = path.stem().string();
    std::from_chars(name.data() + name.rfind('-') + 1, name.data() + name.size(), milliseconds);
}

std::vector<MetadataFile> find_metadata_files(const std::filesystem::path& folder, const TimeBound& since,
                                              const TimeBound& before, std::size_t last_n_images)
{
    std::vector<MetadataFile> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".json")
            continue;
        try {
            MetadataFile file(entry.path());
            if (compare(file.time, since, 1) >= 0 && compare(file.time, before, -1) <= 0)
                files.push_back(std::move(file));
        } catch (const ValueError& error) {
            get_simple_logger().warning("Left out '" + entry.path().string() + "': " + error.what());
        }
    }
    std::ranges::sort(files, std::greater(), [](const MetadataFile& file) {
        return std::tuple(file.time.unix_time(), file.milliseconds, file.path);
    });
    if (last_n_images > 0)
        keep_newest(files, last_n_images);
    return files;
}

}
