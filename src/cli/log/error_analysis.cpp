/*
 * Reads a debug log once from start to end, cuts out a block of lines for each error, and saves
 * each block in a folder of its own, on request with the metadata and pictures of the same time.
 * find_errors() passes a block on as soon as the error's record is complete; process() then makes
 * the folder and has save() fill it. A marker file lies in the analysis folder while work goes on,
 * so a later call can tell a broken-off analysis from a whole one.
 */
#include "cli/log/error_analysis.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/metadata_files.h"
#include "tarvik/logging/simple_logger.h"

#include <algorithm>
#include <deque>
#include <fmt/format.h>
#include <fstream>
#include <optional>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

constexpr std::size_t TEXT_BUFFER_SIZE = 10'000; // lines
constexpr const char *ERROR_FILE_PREFIX = "error_", *UNFINISHED = ".unfinished";

// The columns of a line that begins a record; none for one that goes on with it.
std::vector<std::string> columns_of(const std::string& line)
{
    std::vector<std::string> columns = split(line, logging::FORMATTER_SEPARATOR);
    // Too few columns mean that the line goes on with the record before, as those of a traceback
    // do. More than enough are fine, as a message may contain the separator itself.
    if (columns.size() < logging::DEBUG_FORMATTER_FORMATS.size())
        columns.clear();
    return columns;
}

// Only for lines that is_record() accepts: for others there are no columns, and front() must not
// be called.
DateTime time_of(const std::string& line)
{
    return parse_date_time(trim(columns_of(line).front()));
}

bool is_record(const std::string& line)
{
    return !columns_of(line).empty();
}

bool is_error(const std::string& line)
{
    // Counted from zero, so the fifth column. The word ERROR within a message does not make a line
    // an error.
    constexpr std::size_t LEVEL = 4;
    const std::vector<std::string> columns = columns_of(line);
    return !columns.empty() && trim(columns[LEVEL]) == "ERROR";
}

// What the buffer holds when the next record follows an error. Nothing where the lines behind the error
// have pushed it out.
std::optional<ErrorBlock> block_from(const std::deque<std::string>& buffer, Duration window)
{
    // The last record in the buffer is the error, because find_errors() calls this before it adds
    // the next one. The base() of a reverse iterator points one further on, here to the first line
    // of the traceback.
    const auto error = std::find_if(buffer.rbegin(), buffer.rend(), is_record);
    if (error == buffer.rend())
        return {};
    const auto behind = error.base(), at = std::prev(behind);
    ErrorBlock block{.traceback = {behind, buffer.end()}, .end = time_of(*at)};
    auto first = buffer.begin();
    // The buffer may begin with lines whose record has been pushed out, so the time is that of the
    // first whole record. The search succeeds as long as first is not beyond the error, which is a
    // record itself.
    auto start = [&] { return time_of(*std::find_if(first, buffer.end(), is_record)); };
    block.start = start();
    if (block.end - block.start > window) {
        first += (at - first) / 2;
        block.start = start();
    }
    block.logs.assign(first, behind);
    return block;
}

// The names of the files hold whole seconds, so the first second counts whole.
std::vector<path> metadata_between(const path& folder, const DateTime& start, const DateTime& end)
{
    if (!std::filesystem::is_directory(folder))
        throw FileNotFoundError("Metadata folder " + folder.string() + " does not exist");
    std::vector<path> found;
    for (const path& file : metadata_in(folder)) {
        const DateTime written = logging::get_datetime_from_metadata_file(file);
        // The file's time is read in the zone of the log, so that both can be compared. With a
        // start of 10:00:00.7, a file of 10:00:00 is later than 09:59:59.7 and is kept; one of
        // 09:59:59 is not.
        const DateTime time(written.fields(), start.utc_offset());
        if (time > start - std::chrono::seconds(1) && time <= end)
            found.push_back(file);
    }
    return found;
}

void copy_with_screenshots(const std::vector<path>& metadata, const path& folder)
{
    std::filesystem::create_directories(folder);
    // Metadata without a screenshot is copied alone. copy_file() throws if the target exists, so
    // the folder must not hold these files yet.
    for (const path& file : metadata)
        for (const path& source : {file, path(file).replace_extension(".png")})
            if (std::filesystem::exists(source))
                std::filesystem::copy_file(source, folder / source.filename());
}

std::vector<path> folders_of_errors(const path& analysis)
{
    std::vector<path> folders;
    for (const auto& entry : std::filesystem::directory_iterator(analysis))
        if (entry.is_directory() && entry.path().filename().string().starts_with(ERROR_FILE_PREFIX))
            folders.push_back(entry.path());
    // A directory is listed in no particular order.
    std::ranges::sort(folders);
    return folders;
}

}

path metadata_folder_of(const path& run_folder)
{
    const path former = run_folder / "log_img" / "metadata";
    // The second path is given without a look at whether it exists; metadata_between() throws if
    // it does not.
    return std::filesystem::is_directory(former) ? former : run_folder / IMAGES_METADATA_FOLDER;
}

void find_errors(const path& debug_log, Duration window, const std::function<void(const ErrorBlock&)>& take)
{
    // Binary, so that the line ends reach the saved text unchanged.
    std::ifstream file(debug_log, std::ios::binary);
    if (!file)
        throw FileNotFoundError("Text debug file " + debug_log.string() + " does not exist");
    std::deque<std::string> buffer;
    bool is_caught = false;
    auto finish = [&] {
        if (const auto block = is_caught ? block_from(buffer, window) : std::nullopt)
            take(*block);
        // Blocks share no lines: what is gathered for the next error begins behind the traceback
        // of this one.
        buffer.clear();
        is_caught = false;
    };
    for (std::string line; std::getline(file, line);) {
        // getline() removes the line end, and meets the end of the file only on a last line that
        // has none; that line stays without one.
        if (!file.eof())
            line += '\n';
        // The next record closes the block. This comes before the line is examined, since it may
        // be an error as well and then starts a block of its own.
        if (is_caught && is_record(line))
            finish();
        if (!is_caught && line.find("ERROR") != line.npos) {
            if (!is_error(line))
                continue;
            is_caught = true;
        }
        if (buffer.size() == TEXT_BUFFER_SIZE)
            buffer.pop_front();
        buffer.push_back(std::move(line));
    }
    // No record follows the last error to close its block.
    if (is_caught)
        finish();
}

std::vector<path> LogAnalyzer::process(const path& run_folder) const
{
    Logger& log = get_simple_logger();
    if (!std::filesystem::is_directory(run_folder))
        throw FileNotFoundError("Run folder " + run_folder.string() + " does not exist");
    log.info("Starting error analysis for '" + run_folder.string() + "'");
    const path analysis = (run_folder / ERROR_ANALYSIS_FOLDER).parent_path();
    if (std::filesystem::exists(analysis)) {
        const bool is_whole = !std::filesystem::exists(analysis / UNFINISHED);
        // An analysis that is whole is returned as it is, whatever the save options say now; only
        // is_forced makes them count.
        if (is_whole && !is_forced) {
            log.info("Error analysis already exists");
            return folders_of_errors(analysis);
        }
        log.info("Removing old error analysis folder and re-analyzing");
        std::filesystem::remove_all(analysis);
    }

    std::vector<path> folders;
    find_errors(run_folder / "log_MainProcess_debug.txt", window, [&](const ErrorBlock& block) {
        log.info("Found error in logs at time end_time=" + iso_text(block.end) + ", processing data...");
        // Made at the first error, so a run without errors leaves no folder behind and is read
        // again on the next call.
        if (folders.empty()) {
            std::filesystem::create_directory(analysis);
            write_file(analysis / UNFINISHED, "");
        }
        folders.push_back(generate_file_name(
            analysis, ERROR_FILE_PREFIX + format_time(block.end, logging::TIMESTAMP_FORMAT)));
        std::filesystem::create_directory(folders.back());
        save(block, metadata_folder_of(run_folder), folders.back());
    });
    // Not reached when something above throws: the marker then stays, and the next call starts
    // anew. Without errors there is no marker, which remove() accepts.
    std::filesystem::remove(analysis / UNFINISHED);
    return folders;
}

void LogAnalyzer::save(const ErrorBlock& block, const path& metadata_folder, const path& folder) const
{
    write_file(folder / "debug_logs.txt", join(block.logs, "") + join(block.traceback, ""));
    if (!save_images && !save_metadata && !save_video)
        return;
    // Only reached when pictures or metadata are wanted, so the text of an error can be saved for
    // a run that has no metadata folder. Otherwise a missing folder throws and ends the whole
    // analysis.
    const std::vector<path> metadata = metadata_between(metadata_folder, block.start, block.end);
    if (save_metadata && !metadata.empty())
        copy_with_screenshots(metadata, folder / IMAGES_METADATA_FOLDER);
    save_images_and_video(folder, metadata,
                          {.save_images = save_images,
                           .save_video = save_video,
                           .size = is_low_quality ? LOW_QUALITY : FULL_SIZE});
}

}
