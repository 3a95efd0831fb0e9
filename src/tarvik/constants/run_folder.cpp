#include "tarvik/constants/run_folder.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/run_identity.h"

#include <algorithm>

namespace tarvik {

namespace {

using std::filesystem::path;
using Names = RunFolderConstants;

// Without the slash at the end, behind which a path has no last component.
path without_slash(const path& folder)
{
    return folder.has_filename() ? folder : folder.parent_path();
}

path below(const path& folder, std::string_view sub_folder)
{
    return without_slash(folder / sub_folder);
}

bool is_digits(std::string_view text)
{
    return !text.empty() && std::ranges::all_of(text, ascii::is_digit);
}

int run_index(const std::string& digits, const std::string& folder)
{
    auto index = is_digits(digits) ? number_from<int>(digits) : std::nullopt;
    if (!index)
        throw ValueError(folder + " doesn't match run log, " + printed(digits) + " is no run index");
    return *index;
}

// A script's name as it stands in a folder's name, where the delimiter must not appear.
std::string folder_form(std::string script_name)
{
    while (script_name.find(Names::NAME_DELIMITER) != std::string::npos)
        script_name = replace_all(std::move(script_name), Names::NAME_DELIMITER, "-");
    if (script_name.ends_with('-'))
        script_name.pop_back();
    return script_name;
}

[[noreturn]] void refuse_delimiter(const std::string& folder, std::string_view delimiter)
{
    throw ValueError(folder + " doesn't match run log, missing delimiter '" + std::string(delimiter) + "'");
}

DateTime current_date(const std::string& text)
{
    try {
        return parse_time(text, Names::DATETIME_FORMAT_WITH_TIMEZONE);
    } catch (const ValueError&) {
        return parse_time(text, Names::DATETIME_FORMAT).as_local();
    }
}

LogRunFolder read_current_name(const std::string& name)
{
    auto parts = split(name, Names::NAME_DELIMITER);
    if (parts.size() < 4)
        refuse_delimiter(name, Names::NAME_DELIMITER);
    return {.date = current_date(parts[1]),
            .script_name = parts[2],
            .run_id = parts[3],
            .run_index = parts.size() > 4 ? run_index(parts[4], name) : 0};
}

// run-DATE-TIME-SCRIPT or run-DATE-TIME-INDEX-SCRIPT
LogRunFolder read_old_name(const std::string& name)
{
    auto parts = split(name, Names::OLD_NAME_DELIMITER);
    if (parts.size() < 4)
        refuse_delimiter(name, Names::OLD_NAME_DELIMITER);
    LogRunFolder folder{.date = parse_time(parts[1] + "-" + parts[2], Names::OLD_DATETIME_FORMAT).as_local()};
    auto script = parts.begin() + 3;
    if (parts.size() > 4 && is_digits(*script))
        folder.run_index = run_index(*script++, name);
    folder.script_name = join({script, parts.end()}, Names::OLD_NAME_DELIMITER);
    return folder;
}

}

bool has_run_folder_name(const path& path)
{
    return path.filename().string().starts_with(
        Names::GLOB_WILDCARD.substr(0, Names::GLOB_WILDCARD.find('*')));
}

path get_runs_folder(const path& log_folder)
{
    return below(log_folder, RUNS_FOLDER);
}

path get_stats_folder(const path& log_folder)
{
    return below(log_folder, STATS_FOLDER);
}

path get_stats_run_folder(const path& log_folder, const std::string& run_folder_name)
{
    return get_stats_folder(log_folder) / run_folder_name;
}

path get_stats_run_metrics_file(const path& stats_run_folder)
{
    return stats_run_folder / METRICS_JSON_FILE;
}

path get_stats_run_steps_file(const path& stats_run_folder)
{
    return stats_run_folder / STEPS_JSON_FILE;
}

std::string LogRunFolder::name() const
{
    std::vector<std::string> parts{std::string(Names::FOLDER_PREFIX),
                                   format_time(date, Names::DATETIME_FORMAT_WITH_TIMEZONE),
                                   folder_form(script_name)};
    if (!run_id.empty())
        parts.push_back(run_id);
    if (run_index != 0)
        parts.push_back(std::to_string(run_index));
    return join(parts, Names::NAME_DELIMITER);
}

LogRunFolder LogRunFolder::from_path(const path& given)
{
    path whole = without_slash(given);
    std::string name = whole.filename().string();
    if (!name.starts_with(Names::FOLDER_PREFIX))
        throw ValueError(whole.string() + " doesn't match run log, missing prefix '" +
                         std::string(Names::FOLDER_PREFIX) + "'");
    bool current = name.find(Names::NAME_DELIMITER) != std::string::npos;
    LogRunFolder folder = current ? read_current_name(name) : read_old_name(name);
    folder.root_folder = whole.parent_path();
    return folder;
}

// clang-format off
const RecordType& LogRunFolder::record_type()
{
    static const RecordType type = RecordBuilder<LogRunFolder>("LogRunFolder")
        .immutable()
        .field("date", &LogRunFolder::date).required().check(record_rules::has_time_zone)
        .field("script_name", &LogRunFolder::script_name).required()
        .field("run_id", &LogRunFolder::run_id).required()
        .field("run_index", &LogRunFolder::run_index).required()
        .field("root_folder", &LogRunFolder::root_folder).required()
        .computed("name", [](const LogRunFolder& folder) { return Value(folder.name()); })
        .computed("full_path", [](const LogRunFolder& folder) {
            std::filesystem::path path = folder.full_path();
            return codec<std::filesystem::path>().write(&path, {.objects = true});
        });
    return type;
}
// clang-format on

void require_time_zone(const DateTime& time)
{
    if (!time.has_offset())
        throw TypeError("The time '" + iso_text(time) + "' needs a time zone to be compared with the logs.");
}

std::vector<LogRunFolder> filter_run_folders(const std::optional<DateTime>& s_date,
                                             const std::optional<DateTime>& e_date,
                                             const std::optional<std::string>& script_name,
                                             std::vector<path> run_folders)
{
    for (const auto& date : {s_date, e_date})
        if (date)
            require_time_zone(*date);
    std::ranges::sort(run_folders, {}, [](const path& folder) { return folder.string(); });
    std::vector<LogRunFolder> chosen;
    for (const path& run_folder : run_folders) {
        try {
            LogRunFolder folder = LogRunFolder::from_path(run_folder);
            bool wanted = (!script_name || folder_form(folder.script_name) == folder_form(*script_name)) &&
                          (!s_date || folder.date >= *s_date) && (!e_date || folder.date <= *e_date);
            if (wanted)
                chosen.push_back(std::move(folder));
        } catch (const ValueError&) {
            continue; // somebody else's folder
        }
    }
    return chosen;
}

ScriptRunFolderHierarchy::ScriptRunFolderHierarchy(path root_folder)
    : root_folder_(without_slash(root_folder))
{
}

ScriptRunFolderHierarchy ScriptRunFolderHierarchy::generate_new(const path& log_folder)
{
    LogRunFolder folder{.script_name = get_running_script_name(),
                        .run_id = tarvik_run_id(),
                        .root_folder = get_runs_folder(log_folder)};
    for (;; ++folder.run_index) {
        folder.date = DateTime::now_local();
        if (!exists(folder.full_path()))
            return ScriptRunFolderHierarchy(folder.full_path());
    }
}

path ScriptRunFolderHierarchy::text_logs_file(const std::string& file_name) const
{
    return root_folder_ / replace_all(std::string(TEXT_LOG_FILE_FORMAT), "{0}", file_name);
}

path ScriptRunFolderHierarchy::image_folder() const
{
    return below(root_folder_, IMAGES_FOLDER);
}

path ScriptRunFolderHierarchy::image_metadata_folder() const
{
    return below(root_folder_, IMAGES_METADATA_FOLDER);
}

path ScriptRunFolderHierarchy::video_folder() const
{
    return below(root_folder_, VIDEO_FOLDER);
}

path ScriptRunFolderHierarchy::error_analysis_folder() const
{
    return below(root_folder_, ERROR_ANALYSIS_FOLDER);
}

}
