/*
 * Rebuilds what the log viewer shows from the folder of a run. The text log is cut into records,
 * the screenshots are gathered from their metadata or from drawn PNG files, and both are matched
 * by time. The matching needs the screenshots sorted and the records with their parsed times, so
 * it comes before the rows are moved into the result. Pictures are loaded only when asked for, by
 * id.
 */
#include "editor/core/archive/folder_log.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/ascii.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/image/image_file.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/image_render.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <map>
#include <regex>
#include <set>

namespace tarvik::editor {

namespace {

// All times of a folder were written at one offset from UTC, and are compared as they were written.
using WrittenTime = std::optional<DateTime>;

// The parsed time is needed for matching with screenshots only; the row keeps the time as text.
struct TimedRow
{
    LogRow row;
    WrittenTime time;
};

// Checks the shape alone: each 0 of the form stands for any digit, and the blank may also be a T.
// "2024-10-17T01:05:23" passes, "2024-10-17 1:05:23" does not.
bool begins_with_time(std::string_view line)
{
    static constexpr std::string_view FORM = "0000-00-00 00:00:00";
    return line.size() >= FORM.size() &&
           std::ranges::equal(line.substr(0, FORM.size()), FORM, [](char sign, char form) {
               return form == '0' ? ascii::is_digit(sign) : sign == form || (form == ' ' && sign == 'T');
           });
}

// Works on its own copy, as the row keeps the text with its comma. A time of the right shape but
// with an impossible date gives nothing, and the record stays, without a time.
WrittenTime time_from(std::string text)
{
    std::ranges::replace(text, ',', '.');
    try {
        return DateTime(parse_date_time(text).fields());
    } catch (const ValueError&) {
        return {};
    }
}

// time | step | robot | ln 12 | INFO | tarvik.robot | message. Nothing for another line.
std::optional<TimedRow> parse_line(const std::string& line)
{
    // A line with another level is no record of its own, and read_records appends it to the one
    // before.
    static const std::set<std::string> LEVELS{"INFO", "DEBUG", "ERROR", "WARNING"};
    static constexpr std::size_t FIELDS = 6; // in front of the message
    if (!begins_with_time(line))
        return {};
    std::array<std::string, FIELDS> fields;
    std::string_view rest = line;
    // Cuts at the first six separators only, so the message may contain the separator itself. Just
    // the last field may lack one behind it: then the message is empty. A line that ends earlier
    // is no record.
    for (std::string& field : fields) {
        const std::size_t end = rest.find(logging::FORMATTER_SEPARATOR);
        if (end == rest.npos && &field != &fields.back())
            return {};
        field = trim(rest.substr(0, end));
        rest =
            end == rest.npos ? "" : rest.substr(end + std::string_view(logging::FORMATTER_SEPARATOR).size());
    }
    auto& [time, step, robot, line_info, level, logger] = fields;
    level = ascii_upper(level);
    if (!LEVELS.contains(level))
        return {};
    // Has to be parsed before `time` is moved into the row below.
    WrittenTime written = time_from(time);
    return TimedRow{.row = {.time = std::move(time),
                            .level = std::move(level),
                            .logger_name = std::move(logger),
                            .msg = std::string(trim(rest)),
                            .robot_id = std::move(robot),
                            .step_id = std::move(step),
                            .line_info = std::move(line_info)},
                    .time = written};
}

// Lines that begin no record go on with the one before them.
std::vector<TimedRow> read_records(const std::filesystem::path& file)
{
    std::ifstream log(file, std::ios::binary);
    if (!log)
        throw FileNotFoundError("Tarvik log file not found: " + file.string());
    std::vector<TimedRow> records;
    // Tells whether a real record has begun. Until then, each line that is not empty becomes an
    // INFO row of its own without a time; afterwards lines are appended, empty ones too, so that
    // the gaps in a message survive.
    bool is_open = false;
    for (std::string line; std::getline(log, line);) {
        // The file is read as binary, so the ends of lines from Windows still have their '\r'.
        if (line.ends_with('\r'))
            line.pop_back();
        if (auto record = parse_line(line)) {
            records.push_back(*std::move(record));
            is_open = true;
            continue;
        }
        // For a line of blanks the search gives npos, which min turns into the length, so the line
        // becomes empty.
        line.erase(0, std::min(line.find_first_not_of(" \t"), line.size()));
        if (is_open)
            records.back().row.msg += "\n" + line;
        else if (!line.empty())
            records.push_back({.row = {.level = "INFO", .msg = line}});
    }
    return records;
}

struct Screenshot
{
    std::string id;
    std::filesystem::path file;
    WrittenTime time;
};

// 2024-10-17_01-05-23-7_tarvik.core_INFO
WrittenTime time_of_image(const std::string& id)
{
    // The second group is a count of milliseconds without leading zeros: "01-05-23-7" is 7 ms
    // after 01:05:23, not 700.
    static const std::regex FORM(R"((\d{4}-\d\d-\d\d_\d\d-\d\d-\d\d)-(\d{1,3})_.*)");
    std::smatch parts;
    if (!std::regex_match(id, parts, FORM))
        return {};
    try {
        return parse_time(parts[1].str(), logging::TIMESTAMP_FORMAT) +
               std::chrono::milliseconds(std::stoi(parts[2]));
    } catch (const ValueError&) {
        return {};
    }
}

// A missing folder gives an empty list. Sorted, because directory_iterator promises no order, and
// the first file wins where ids repeat.
std::vector<std::filesystem::path> files_in(const std::filesystem::path& folder, const char* extension)
{
    std::vector<std::filesystem::path> files;
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            if (entry.path().extension() == extension)
                files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// The ids of the records that showed this screenshot. A line that cannot be read ends them: the run was
// killed while it wrote.
std::vector<std::string> ids_in(const std::filesystem::path& metadata)
{
    std::vector<std::string> ids;
    std::ifstream lines(metadata, std::ios::binary);
    try {
        // What was read before the failure is kept. A file that cannot be opened gives no ids, as
        // the first getline already fails.
        for (std::string line; std::getline(lines, line);) {
            const auto entry = logging::ImageMetadataLog::from_line(line, metadata.string());
            const std::string name = logging::construct_image_name(
                entry.timestamp, entry.log_record.logger_name, entry.log_record.logger_level);
            ids.push_back(std::filesystem::path(name).stem().string());
        }
    } catch (const std::exception& error) {
        get_editor_logger("logs").debug("Left out the rest of '" + metadata.string() + "': " + error.what());
    }
    return ids;
}

// One PNG may serve several records, so each id in its metadata gets an entry with the same file.
// Metadata without a PNG beside it is passed over, and an id met again keeps its first file.
std::vector<Screenshot> plain_screenshots(const std::filesystem::path& folder)
{
    std::vector<Screenshot> found;
    std::set<std::string> known;
    for (const std::filesystem::path& metadata : files_in(folder, ".json")) {
        const auto png = std::filesystem::path(metadata).replace_extension(".png");
        if (!std::filesystem::exists(png))
            continue;
        for (const std::string& id : ids_in(metadata))
            if (known.insert(id).second)
                found.push_back({id, png, time_of_image(id)});
    }
    return found;
}

std::vector<Screenshot> drawn_screenshots(const std::filesystem::path& folder)
{
    std::vector<Screenshot> found;
    // stem() cuts only the last extension, so the dot in "tarvik.core" stays part of the id.
    for (const std::filesystem::path& png : files_in(folder, ".png"))
        found.push_back({png.stem().string(), png, time_of_image(png.stem().string())});
    return found;
}

// Without a metadata folder there are no screenshots, even if "out" holds some.
std::vector<Screenshot> find_screenshots(const std::filesystem::path& run_folder,
                                         const FolderOptions& options)
{
    const auto plain = run_folder / "images_metadata", drawn = run_folder / "out";
    std::vector<Screenshot> found;
    if (!std::filesystem::is_directory(plain))
        return found;
    // When drawing, `found` stays empty on purpose, so that the drawn files are read below, also
    // those that were finished before an error. Otherwise the plain pictures come first, and those
    // drawn earlier serve only if there are none.
    if (options.generate_images) {
        try {
            logging::generate_image_logs_from_metadata(
                plain, {.output_folder = drawn, .last_n_images = options.last_n_images});
        } catch (const std::exception& error) {
            get_editor_logger("logs").warning("Not all screenshots could be drawn: " + exception_text(error));
        }
    } else {
        found = plain_screenshots(plain);
    }
    if (found.empty())
        found = drawn_screenshots(drawn);
    // An empty optional sorts below every time. link() searches by halves and depends on this
    // order.
    std::ranges::stable_sort(found, {}, &Screenshot::time); // those without a time first
    return found;
}

// Each record shows the screen as it was last logged before it.
void link(std::vector<TimedRow>& records, const std::vector<Screenshot>& screenshots)
{
    for (TimedRow& record : records) {
        // Finds the first screenshot later than the record; the one before it is the latest at or
        // before it. With screenshots at 10:00:01 and 10:00:05, a record of 10:00:03 gets the
        // first and one of 10:00:05 the second. A record without a time, or with only untimed
        // screenshots before it, gets none.
        auto next = std::ranges::upper_bound(screenshots, record.time, {}, &Screenshot::time);
        if (record.time && next != screenshots.begin() && std::prev(next)->time)
            record.row.image = std::prev(next)->id;
    }
}

}

LogContext load_folder_log(const std::filesystem::path& folder, const FolderOptions& options)
{
    // Comes first, so that a folder without a log fails before any time is spent on drawing.
    std::vector<TimedRow> records = read_records(folder / "log_MainProcess_debug.txt");
    const std::vector<Screenshot> screenshots = find_screenshots(folder, options);
    link(records, screenshots);

    LogContext log;
    // The added "." makes the name independent of how the folder was given: "runs/today" and
    // "runs/today/" both normalise to a path ending in "today/", whose parent ends in "today". A
    // plain "." gives the name of the current folder.
    const auto full = std::filesystem::absolute(folder / ".").lexically_normal().parent_path();
    log.properties.scenario_name = full.filename().string();
    log.properties.project_file = folder;
    for (TimedRow& record : records)
        log.records.push_back(std::move(record.row));
    std::map<std::string, std::filesystem::path> files;
    for (const Screenshot& screenshot : screenshots) {
        log.ordered_images.push_back(screenshot.id);
        files.emplace(screenshot.id, screenshot.file);
    }
    // The function owns its map and so outlives this call. Each call reads the file anew, and an
    // unknown id throws std::out_of_range.
    log.get_image = [files = std::move(files)](const std::string& id) { return load_image(files.at(id)); };
    return log;
}

}
