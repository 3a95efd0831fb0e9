#include "tarvik/logging/image_render.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/base/version.h"
#include "tarvik/config/disk_size.h"
#include "tarvik/image/image_file.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/metadata_files.h"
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

constexpr const char* OLDER_THAN_LOGS =
    "Your tarvik-package version ({}) is lower than version of processed logs ({}). Versions may not be "
    "compatible and therefore some errors may occur, we recommend you to update it.";
constexpr const char* NEWER_THAN_LOGS =
    "Your tarvik-package version ({}) is higher than version of processed logs ({}). Resulting images may "
    "not show correct information. We recommend to use the same version of tarvik-package as the one used "
    "in logs.";

void compare_versions_once(const std::string& written_by)
{
    static std::once_flag once;
    std::call_once(once, [&] {
        auto order = version_numbers(VERSION) <=> version_numbers(written_by);
        if (order != 0)
            get_simple_logger().warning(fmt::format(
                fmt::runtime(order < 0 ? OLDER_THAN_LOGS : NEWER_THAN_LOGS), VERSION, written_by));
    });
}

// Some lines of a metadata file.
struct Part
{
    std::filesystem::path metadata_json, screenshot;
    std::size_t line_count;
    std::size_t first_line = 0;
    std::streamoff place = 0; // of the first line, in bytes
};

void render(const Part& part, const TakeImage& take)
{
    const cv::Mat screenshot = load_image(part.screenshot);
    if (screenshot.empty())
        throw ImageError("The screenshot '" + part.screenshot.string() + "' is missing or broken.");
    std::ifstream file(part.metadata_json, std::ios::binary);
    file.seekg(part.place);
    std::string line;
    for (std::size_t i = 0; i < part.line_count && std::getline(file, line); ++i) {
        auto entry = ImageMetadataLog::from_line(
            line, fmt::format("{}:{}", part.metadata_json.string(), part.first_line + i + 1));
        compare_versions_once(entry.tarvik_version);
        const ImageLogRecord& record = entry.log_record;
        cv::Mat image = record.image_methods.empty() ? screenshot : screenshot.clone();
        draw(image, record.image_methods);
        take(construct_image_name(entry.timestamp, record.logger_name, record.logger_level), image);
    }
}

// A screen that stood still for long has many lines, so that whole files would keep one thread busy in
// the end.
std::vector<Part> parts_of(const std::vector<MetadataFile>& files)
{
    constexpr std::size_t LINES = 5;
    std::vector<Part> parts;
    for (const MetadataFile& file : files) {
        Part part{file.path, std::filesystem::path(file.path).replace_extension(".png"), LINES};
        std::ifstream lines(file.path, std::ios::binary);
        for (std::string line; std::getline(lines, line); ++part.first_line) {
            if (part.first_line % LINES == 0)
                parts.push_back(part);
            part.place += static_cast<std::streamoff>(line.size() + 1);
        }
    }
    return parts;
}

std::size_t usual_thread_count()
{
    return std::max(1u, std::thread::hardware_concurrency() / 2);
}

}

void generate_metadata_image(const std::filesystem::path& metadata_json,
                             const std::filesystem::path& image_path, const TakeImage& take)
{
    constexpr std::size_t ALL_LINES = SIZE_MAX;
    render({metadata_json, image_path, ALL_LINES}, take);
}

std::filesystem::path save_metadata_image(const std::filesystem::path& folder, const std::string& name,
                                          const cv::Mat& image)
{
    const auto path = folder / replace_all(name, "/", "_");
    create_private_folder(path.parent_path());
    if (!save_image(path, image))
        throw OSError("The picture '" + path.string() + "' cannot be written.");
    return path;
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
    const std::vector<MetadataFile> files =
        find_metadata_files(input_folder, options.since, options.before, options.last_n_images);
    get_simple_logger().info(fmt::format("Processing {} metadata files...", files.size()));

    const std::vector<Part> parts = parts_of(files);
    std::atomic<std::uintmax_t> size = 0;
    auto save = [&](const std::string& name, const cv::Mat& image) {
        size += calculate_size(save_metadata_image(output_folder, name, image));
    };
    auto is_full = [&] { return options.max_size > 0 && size >= options.max_size; };
    std::atomic<std::size_t> next = 0;
    std::mutex mutex;
    std::exception_ptr first_failure;
    auto work = [&](const std::function<void()>& before_each) {
        for (std::size_t i = next++; i < parts.size() && !is_full(); i = next++)
            try {
                before_each();
                render(parts[i], save);
            } catch (const std::exception& error) {
                get_simple_logger().error("Cannot generate images of '" + parts[i].metadata_json.string() +
                                          "': " + error.what());
                std::lock_guard lock(mutex);
                if (!first_failure)
                    first_failure = std::current_exception();
            }
    };
    {
        std::size_t count = options.num_processes > 0 ? options.num_processes : usual_thread_count();
        std::vector<std::jthread> threads;
        while (threads.size() + 1 < std::min(count, parts.size()))
            threads.emplace_back(work, [] {});
        try {
            work([] { tarvik_sleep(0); });
        } catch (...) { // a Ctrl-C ends all of them
            next = parts.size();
            throw;
        }
    }
    if (is_full())
        get_simple_logger().info("The newest pictures take " + format_byte_size(size) +
                                 ", so the older ones are left out.");
    if (first_failure)
        std::rethrow_exception(first_failure);
}

}
