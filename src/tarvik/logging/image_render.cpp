#include "tarvik/logging/image_render.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/base/version.h"
#include "tarvik/image/image_file.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/simple_logger.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <fmt/format.h>
#include <fstream>
#include <mutex>
#include <thread>

namespace tarvik::logging {

namespace {

std::vector<int> version_numbers(std::string_view version)
{
    std::vector<int> numbers;
    for (const std::string& part : split(version, "."))
        std::from_chars(part.data(), part.data() + part.size(), numbers.emplace_back());
    return numbers;
}

void compare_versions_once(const std::string& written_by)
{
    static std::once_flag once;
    std::call_once(once, [&] {
        auto order = version_numbers(VERSION) <=> version_numbers(written_by);
        if (order < 0)
            get_simple_logger().warning(
                fmt::format("Your tarvik-package version ({}) is lower than version of processed logs ({}). "
                            "Versions may not be "
                            "compatible and therefore some errors may occur, we recommend you to update it.",
                            VERSION, written_by));
        if (order > 0)
            get_simple_logger().warning(fmt::format("Your tarvik-package version ({}) is higher than version "
                                                    "of processed logs ({}). Resulting images "
                                                    "may not show correct information. We recommend to use "
                                                    "the same version of tarvik-package as the "
                                                    "one used in logs.",
                                                    VERSION, written_by));
    });
}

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
        if (!moment->has_offset())
            throw TypeError("The time '" + iso_text(*moment) +
                            "' needs a time zone to be compared with the logs.");
        return sign(time <=> *moment);
    }
    return without_bound;
}

struct MetadataFile
{
    std::filesystem::path path;
    DateTime time;
    int milliseconds = 0; // not padded in the name, so that names do not sort by time

    explicit MetadataFile(std::filesystem::path file)
        : path(std::move(file)), time(get_datetime_from_metadata_file(path))
    {
        std::string name = path.stem().string();
        std::from_chars(name.data() + name.rfind('-') + 1, name.data() + name.size(), milliseconds);
    }
};

std::vector<MetadataFile> find_files(const std::filesystem::path& folder, const RenderOptions& options)
{
    std::vector<MetadataFile> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".json")
            continue;
        try {
            MetadataFile file(entry.path());
            if (compare(file.time, options.since, 1) >= 0 && compare(file.time, options.before, -1) <= 0)
                files.push_back(std::move(file));
        } catch (const ValueError& error) {
            get_simple_logger().warning("Left out '" + entry.path().string() + "': " + error.what());
        }
    }
    std::ranges::sort(files, std::greater(), [](const MetadataFile& file) {
        return std::tuple(file.time.unix_time(), file.milliseconds, file.path);
    });
    return files;
}

std::size_t count_newlines(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    return static_cast<std::size_t>(
        std::count(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>(), '\n'));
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

void render(const std::filesystem::path& metadata_json, const std::filesystem::path& output_folder)
{
    auto screenshot = std::filesystem::path(metadata_json).replace_extension(".png");
    generate_metadata_image(metadata_json, screenshot, [&](const std::string& name, const cv::Mat& image) {
        if (!save_image(output_folder / name, image))
            throw OSError("The picture '" + (output_folder / name).string() + "' cannot be written.");
    });
}

std::size_t usual_thread_count()
{
    return std::max(1u, std::thread::hardware_concurrency() / 2);
}

}

void generate_metadata_image(const std::filesystem::path& metadata_json,
                             const std::filesystem::path& image_path,
                             const std::function<void(const std::string& name, const cv::Mat& image)>& take)
{
    const cv::Mat screenshot = load_image(image_path);
    if (screenshot.empty())
        throw ImageError("The screenshot '" + image_path.string() + "' is missing or broken.");
    std::ifstream file(metadata_json);
    std::size_t number = 0;
    for (std::string line; std::getline(file, line);) {
        auto entry =
            ImageMetadataLog::from_line(line, fmt::format("{}:{}", metadata_json.string(), ++number));
        compare_versions_once(entry.tarvik_version);
        const ImageLogRecord& record = entry.log_record;
        cv::Mat image = record.image_methods.empty() ? screenshot : screenshot.clone();
        draw(image, record.image_methods);
        take(construct_image_name(entry.timestamp, record.logger_name, record.logger_level), image);
    }
}

DateTime get_datetime_from_metadata_file(const std::filesystem::path& json_file, const TimeZone& zone)
{
    std::string name = json_file.stem().string();
    return parse_time(std::string_view(name).substr(0, name.rfind('-')), TIMESTAMP_FORMAT).as_in(zone);
}

void generate_image_logs_from_metadata(const std::filesystem::path& input_folder,
                                       const RenderOptions& options)
{
    if (!std::filesystem::exists(input_folder))
        return;
    const std::filesystem::path output_folder = options.output_folder.value_or(input_folder);
    get_simple_logger().info(fmt::format("Generating images from metadata (it can take a while)...\n"
                                         "\tinput folder: {}\n\toutput folder: {}",
                                         input_folder.string(), output_folder.string()));
    std::vector<MetadataFile> files = find_files(input_folder, options);
    if (options.last_n_images > 0)
        keep_newest(files, options.last_n_images);
    get_simple_logger().info(fmt::format("Processing {} metadata files...", files.size()));

    std::atomic<std::size_t> next = 0;
    std::mutex mutex;
    std::exception_ptr first_failure;
    auto work = [&] {
        for (std::size_t i = next++; i < files.size(); i = next++)
            try {
                render(files[i].path, output_folder);
            } catch (const std::exception& error) {
                get_simple_logger().error("Cannot generate images of '" + files[i].path.string() +
                                          "': " + error.what());
                std::lock_guard lock(mutex);
                if (!first_failure)
                    first_failure = std::current_exception();
            }
    };
    {
        std::size_t count = options.num_processes > 0 ? options.num_processes : usual_thread_count();
        std::vector<std::jthread> threads;
        while (threads.size() + 1 < std::min(count, files.size()))
            threads.emplace_back(work);
        work();
    }
    if (first_failure)
        std::rethrow_exception(first_failure);
}

}
