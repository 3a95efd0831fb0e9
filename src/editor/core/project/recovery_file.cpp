/*
 * Keeps the unsaved state of a project in a hidden file with a lock file beside it. The
 * constructor picks a free name made from the project's path and locks it; write puts a line with
 * the project's mark before the scenario. all_left goes through the folder for files that no
 * running editor holds and finds out their marks, which is_surely_of, is_of and may_be_of compare
 * with another project's, from strict to lenient. The lock is the claim to the file: without it
 * follow and remove do nothing.
 */
#include "editor/core/project/recovery_file.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/drafts.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/record/json.h"

#include <QCryptographicHash>

#include <fstream>

namespace tarvik::editor {

namespace {

namespace fs = std::filesystem;

constexpr const char *WITHOUT_FILE = "\nuntitled", // no path has a line break at its start
    *ENDING = ".bak";
// The first line of a recovery file tells its project. With the others it is a scenario as in any project
// file.
constexpr std::string_view MARK = "unsaved_state_of", LINE_START = R"({"unsaved_state_of":)", LINE_END = ",";
constexpr std::streamsize LONGEST_LINE = 64 * 1024;

std::string name_for(const std::optional<fs::path>& project)
{
    // The digest gives a name of fixed length for a path of any length: its 32 bytes make 43
    // characters without padding, none of them a slash. So the name for one path is not the
    // beginning of a longer one for another, and a number can follow it.
    const std::string key = project ? project->string() : WITHOUT_FILE;
    return "." + QCryptographicHash::hash(QByteArray::fromStdString(key), QCryptographicHash::Sha256)
                     .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals)
                     .toStdString();
}

// Nothing where an older editor has written the file.
std::optional<ProjectMark> mark_in(const fs::path& file)
{
    // getline puts a null behind what it reads, within the limit, so find meets one even if the
    // line is too long. A file that can't be opened leaves an empty line, which has no mark.
    std::string line(LONGEST_LINE, '\0');
    std::ifstream(file).getline(line.data(), LONGEST_LINE);
    line.resize(line.find('\0'));
    if (!line.starts_with(LINE_START) || !line.ends_with(LINE_END))
        return {};
    return from_json<ProjectMark>(
        line.substr(LINE_START.size(), line.size() - LINE_START.size() - LINE_END.size()));
}

bool is_same_file(const fs::path& a, const fs::path& b)
{
    std::error_code is_gone;
    return a == b || fs::equivalent(a, b, is_gone);
}

bool is_there(const fs::path& file)
{
    std::error_code is_out_of_reach;
    return fs::exists(file, is_out_of_reach);
}

}

TARVIK_PLAIN_RECORD(ProjectMark, file, scenario_id, known_content, file_identity)

RecoveryFile::RecoveryFile(const fs::path& folder, const std::optional<fs::path>& project)
{
    const std::string name = name_for(project);
    for (int number = 1;; ++number) {
        path_ = folder / (name + (number > 1 ? "-" + std::to_string(number) : "") + ENDING);
        // An existing file may hold work that was left and must not be written over, so the
        // numbers go on: no number, then -2, then -3.
        if (fs::exists(path_))
            continue;
        const QLockFile::LockError failure = take();
        if (failure == QLockFile::LockFailedError)
            continue;
        if (failure != QLockFile::NoError)
            throw OSError("Unsaved changes can't be kept in '" + folder.string() +
                          "': the disk is full, or the folder can't be written to.");
        if (!fs::exists(path_)) // else another editor has left it just now
            return;
    }
}

std::vector<std::shared_ptr<RecoveryFile>> RecoveryFile::all_left(const fs::path& folder,
                                                                  const ProjectMark& open)
{
    std::vector<std::pair<fs::file_time_type, std::shared_ptr<RecoveryFile>>> found;
    std::error_code failure;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, failure)) {
        const std::string name = entry.path().filename().string();
        if (!name.starts_with(".") || entry.path().extension() != ENDING)
            continue;
        try {
            const std::shared_ptr<RecoveryFile> file(new RecoveryFile(entry.path()));
            // A lock that fails for another reason, such as a folder that can't be written to,
            // doesn't hide the work; it is offered without being held.
            if (file->take() == QLockFile::LockFailedError || !fs::exists(entry.path()))
                continue;
            if (const auto mark = mark_in(entry.path()))
                file->project_ = *mark;
            else if (open.file && name.starts_with(name_for(open.file))) {
                file->project_ = open;
                std::error_code is_gone;
                // An empty digest matches no content, so after a restore the project's file counts
                // as changed elsewhere.
                if (fs::last_write_time(*open.file, is_gone) > entry.last_write_time())
                    file->project_.known_content.clear(); // somebody has saved it since
            } else if (!name.starts_with(name_for({})))
                continue;
            found.emplace_back(entry.last_write_time(), file);
        } catch (const std::exception& error) {
            get_editor_logger("project").exception("Can't read " + entry.path().string(), error);
        }
    }
    std::ranges::sort(found, std::greater(), &decltype(found)::value_type::first);
    std::vector<std::shared_ptr<RecoveryFile>> files;
    for (auto& [time, file] : found)
        files.push_back(std::move(file));
    return files;
}

bool RecoveryFile::is_alike(const ProjectMark& project) const
{
    return project_.file && project.file &&
           (project_.scenario_id == project.scenario_id ||
            project_.known_content == project.known_content); // that of an old file without an id
}

bool RecoveryFile::is_of(const ProjectMark& project) const
{
    // Two unknown identities are both empty, which must not count as the same.
    const bool was_moved = !project_.file_identity.empty() && project_.file_identity == project.file_identity;
    // is_alike comes first, as it makes sure that both have a file to compare.
    return is_alike(project) && (was_moved || is_same_file(*project_.file, *project.file));
}

bool RecoveryFile::is_surely_of(const ProjectMark& project) const
{
    const bool tells_disk = !project_.file_identity.empty() && !project.file_identity.empty();
    return is_of(project) && (tells_disk ? project_.file_identity == project.file_identity
                                         : project_.known_content == project.known_content);
}

bool RecoveryFile::may_be_of(const ProjectMark& project) const
{
    // Where the work's file is gone, the project may be the same one under a new name or in
    // another folder.
    return is_of(project) || (is_alike(project) && !is_there(*project_.file));
}

QLockFile::LockError RecoveryFile::take()
{
    auto lock = std::make_unique<QLockFile>(QString::fromStdString(path_.string() + ".lock"));
    lock->setStaleLockTime(0); // it counts as long as its editor runs
    if (!lock->tryLock())
        return lock->error();
    lock_ = std::move(lock);
    return QLockFile::NoError;
}

void RecoveryFile::write(ProjectMark project, std::string_view scenario)
{
    project_ = std::move(project);
    std::string text(LINE_START);
    // Compact, to keep the mark on the one line that mark_in reads.
    text += to_json(to_value(project_, {.json = true}), {.compact = true});
    text += LINE_END;
    text += '\n';
    // LINE_START has already brought the opening bracket, so {"a":1} becomes the mark's line and
    // then "a":1}. The scenario must not be empty, or substr throws.
    text += scenario.substr(1); // behind its bracket
    write_file(path_, text, FileAccess::owner_only, FileSync::later);
}

void RecoveryFile::follow(const ProjectMark& project)
{
    if (!lock_)
        return;
    const std::string text = read_file(path_);
    const fs::file_time_type time = fs::last_write_time(path_);
    ProjectMark mark = project_;
    mark.file = project.file;
    mark.file_identity = project.file_identity;
    // write drops the first character of what it gets. Here that is the line break behind the old
    // mark or, in a file without a mark, the opening bracket.
    write(std::move(mark), text.starts_with(LINE_START) ? text.substr(text.find('\n')) : text);
    // all_left sorts by this time, so writing the mark anew must not make the work look newer than
    // it is.
    fs::last_write_time(path_, time);
}

Scenario RecoveryFile::read() const
{
    Scenario scenario = load_scenario(path_);
    // The mark is no part of the scenario; left among the unknown entries, it could get into the
    // project's file with the next save.
    scenario.unknown.erase(MARK);
    return scenario;
}

void RecoveryFile::remove() const
{
    if (!lock_)
        return;
    remove_path(path_);
    remove_old_drafts(path_);
}

}
