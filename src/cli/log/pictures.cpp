/*
 * Carries out the commands that draw pictures and videos from the metadata of past runs.
 * generate_images reads the time limits, finds out which metadata folder goes with which output
 * folder and has each pair drawn. create_videos checks that there is metadata and passes its
 * options to generate_video, which can also be called directly and leaves the drawing to
 * save_images_and_video.
 */
#include "cli/log/pictures.h"

#include "cli/log/frames.h"
#include "tarvik/base/errors.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/simple_logger.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

constexpr int WITHOUT_DATE = 1900; // the year of times of day, where they are compared with dates

// Tries each form until one fits; empty text means no limit. A time of day is put on the first of
// January 1900, so 18:30 becomes 1900-01-01 18:30:00, while a form that starts with the year keeps
// its date. Both kinds get the same offset of zero, so they can be compared.
std::optional<DateTime> moment_from(const std::string& names, const std::string& text)
{
    if (text.empty())
        return {};
    for (const char* form : {"%H:%M", "%H:%M:%S", "%Y.%m.%d-%H:%M", "%Y.%m.%d-%H:%M:%S"}) {
        try {
            const DateTime::Fields read = parse_time(text, form).fields();
            return std::string_view(form).starts_with("%Y")
                       ? DateTime(read, std::chrono::seconds(0))
                       : DateTime({WITHOUT_DATE, 1, 1, read.hour, read.minute, read.second},
                                  std::chrono::seconds(0));
        } catch (const ValueError&) {
        }
    }
    throw bad_value(names, "'" + text +
                               "' is no time such as 18:30, 18:30:00, 2026.12.31-18:30 or "
                               "2026.12.31-18:30:00.");
}

logging::TimeBound bound(const std::optional<DateTime>& moment)
{
    if (!moment)
        return {};
    if (moment->date().year != WITHOUT_DATE)
        return *moment;
    return *moment - DateTime({WITHOUT_DATE, 1, 1}, std::chrono::seconds(0));
}

std::string without_metadata(const path& folder)
{
    return "No metadata json-files found in " + folder.string();
}

std::vector<path> folders_named(const std::string& name, const path& root)
{
    std::vector<path> found;
    // Looks through all levels but leaves out a match whose parent is the root: root/metadata is
    // not taken, root/run/metadata is.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
        if (entry.is_directory() && entry.path().filename() == name && entry.path().parent_path() != root)
            found.push_back(entry.path());
    // The iterator gives no fixed order.
    std::ranges::sort(found);
    return found;
}

}

std::vector<std::pair<path, path>> auto_detect_metadata_folders(const path& folder)
{
    std::vector<std::pair<path, path>> found;
    // The recursive iterator would throw on a path that is no folder, so such a path yields an
    // empty list here.
    if (!std::filesystem::is_directory(folder))
        return found;
    for (const path& metadata : folders_named("metadata", folder)) // the older name
        found.emplace_back(metadata, metadata.parent_path());
    // Here the pictures go into a folder beside the metadata, while those of the older kind go
    // straight into the parent folder.
    for (const path& metadata : folders_named("images_metadata", folder))
        found.emplace_back(metadata, metadata.parent_path() / IMAGES_FOLDER);
    return found;
}

void generate_images(const Arguments& arguments)
{
    const auto since = moment_from("-s, --since", arguments.text("since")),
               before = moment_from("-b, --before", arguments.text("before"));
    if (since && before && *since > *before)
        throw ValueError("Interval error: since=" + arguments.text("since") +
                         " > before=" + arguments.text("before"));
    std::vector<std::pair<path, path>> folders;
    // The auto flag comes first, so an output given along with it is not used.
    if (arguments.flag("auto"))
        folders = auto_detect_metadata_folders(arguments.path("input"));
    else if (arguments.has("output"))
        folders.emplace_back(arguments.path("input"), arguments.path("output"));
    else
        throw UsageError("Missing option '-o' / '--output'.");
    // Counts are raised to at least 0 before they become std::size_t, as a negative number such as
    // -1 would turn into a huge one.
    for (const auto& [metadata, output] : folders)
        logging::generate_image_logs_from_metadata(
            metadata, {.output_folder = output,
                       .last_n_images = std::size_t(std::max(0, arguments.integer("number").value_or(0))),
                       .since = bound(since),
                       .before = bound(before),
                       .num_processes = std::size_t(std::max(0, arguments.integer("jobs").value_or(0)))});
}

std::vector<path> generate_video(const path& source, const path& output, const VideoOptions& options)
{
    const std::vector<path> metadata = metadata_in(source);
    if (metadata.empty())
        throw ValueError(without_metadata(source));
    get_simple_logger().info(
        fmt::format("Found {} metadata json-files in {}", metadata.size(), source.string()));
    // save_images keeps its default of false, so only videos are written. The output folder must
    // already exist, or the call throws FileNotFoundError.
    return save_images_and_video(output, metadata,
                                 {.save_video = true,
                                  .frames_per_video = options.frames_per_video,
                                  .frames_per_second = options.frames_per_second,
                                  .size = options.is_low_quality ? LOW_QUALITY : FULL_SIZE});
}

void create_videos(const Arguments& arguments)
{
    const path source = arguments.path("input");
    // Asked here first so that an empty folder ends in a logged error, not in the ValueError that
    // generate_video throws.
    if (metadata_in(source).empty())
        return get_simple_logger().error(without_metadata(source));
    // batch-size must have a value by now. fps may be missing and is then 0, which stands for the
    // usual speed.
    generate_video(source, arguments.path("output"),
                   {.frames_per_video = *arguments.integer("batch-size"),
                    .frames_per_second = arguments.integer("fps").value_or(0),
                    .is_low_quality = arguments.flag("low-quality")});
}

}
