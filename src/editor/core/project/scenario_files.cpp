/*
 * Helpers for files around projects: they find names, tell when a file changed and which one it
 * is, and prepare, clear or merge folders. They keep nothing between calls and ask the disk each
 * time. Clearing goes on past an entry that can't be removed, while moving and merging throw.
 */
#include "editor/core/project/scenario_files.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/texts/names.h"
#include "tarvik/base/private_folder.h"

#include <QDateTime>

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>

namespace tarvik::editor {

namespace fs = std::filesystem;

namespace {

bool is_folder(const fs::path& path)
{
    return fs::is_directory(fs::symlink_status(path)); // a link to a folder counts as a file
}

// Also onto another disk, where renaming fails.
void move(const fs::path& source, const fs::path& destination)
{
    // Tries to rename first, which also replaces a file at the destination. If that fails for
    // whatever reason, it copies, with links staying links, and removes the source only after the
    // copy has succeeded, as a failed one throws.
    std::error_code failure;
    fs::rename(source, destination, failure);
    if (!failure)
        return;
    fs::copy(source, destination,
             fs::copy_options::recursive | fs::copy_options::copy_symlinks |
                 fs::copy_options::overwrite_existing);
    fs::remove_all(source);
}

}

std::string generate_export_filename(const std::string& project_name, const std::string& extension,
                                     const std::string& prefix)
{
    const std::string slug = slugify(project_name);
    return prefix + (slug.empty() ? "project" : slug) + "_" +
           QDateTime::currentDateTime().toString("yyyyMMdd_HHmmss").toStdString() + "." + extension;
}

fs::path untitled_file(const fs::path& folder)
{
    // Counting the files gives the first number to try. With "Untitled.json" and "Untitled1.json"
    // it is 2; with "Untitled5.json" alone it is 1. The loop below then passes over names that are
    // taken. A folder that can't be read counts as empty.
    int number = 0;
    std::error_code ignored;
    for (const auto& entry : fs::directory_iterator(folder, ignored))
        if (entry.path().extension() == ".json" && entry.path().stem().string().starts_with("Untitled"))
            ++number;
    for (;; ++number) {
        fs::path file = folder / ("Untitled" + (number ? std::to_string(number) : "") + ".json");
        if (!fs::exists(file))
            return file;
    }
}

DateTime time_of_change(const fs::path& file)
{
    const auto time = std::chrono::file_clock::to_sys(fs::last_write_time(file)).time_since_epoch();
    return DateTime::from_unix(std::chrono::duration_cast<Duration>(time)).in_local_zone();
}

// The number of a deleted file soon belongs to another one, but that is younger.
std::string identity_of(const fs::path& file)
{
    constexpr unsigned WANTED = STATX_INO | STATX_BTIME;
    struct statx known
    {
    };
    // Success alone isn't enough: the mask tells which fields the file system has really filled
    // in, and both are needed.
    if (statx(AT_FDCWD, file.c_str(), 0, WANTED, &known) != 0 || (known.stx_mask & WANTED) != WANTED)
        return "";
    // Nanoseconds are padded to nine digits, so 5 becomes "000000005".
    return fmt::format("{} {}.{:09}", known.stx_ino, known.stx_btime.tv_sec, known.stx_btime.tv_nsec);
}

fs::path prepare_scenario_temp_dir(const fs::path& root, const std::string& scenario_slug, bool clear)
{
    const fs::path folder = root / (scenario_slug.empty() ? "default" : scenario_slug);
    // Clearing accepts a missing folder, so it can come before the folder is made.
    if (clear)
        clear_dir_contents(folder);
    create_private_folder(folder);
    return folder;
}

void clear_dir_contents(const fs::path& folder)
{
    if (!fs::exists(folder))
        return;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        std::error_code failure;
        fs::remove_all(entry.path(), failure);
        if (failure)
            get_editor_logger("files").warning("Failed to clean temp item " + entry.path().string() + ": " +
                                               failure.message());
    }
}

void move_and_merge(const fs::path& source, const fs::path& destination)
{
    // With nothing there to merge with, the source moves as a whole; only the parent folder has to
    // exist.
    if (!fs::exists(destination)) {
        create_private_folder(destination.parent_path());
        return move(source, destination);
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(source)) {
        const fs::path twin = destination / entry.path().filename();
        // Looks at the link itself, so a link that leads nowhere also counts as taken.
        if (!fs::exists(fs::symlink_status(twin)))
            move(entry, twin);
        else if (is_folder(entry) != is_folder(twin))
            throw fs::filesystem_error("A file and a folder have the same name", entry, twin,
                                       std::make_error_code(std::errc::file_exists));
        else if (is_folder(entry))
            move_and_merge(entry, twin);
        else if (entry.last_write_time() >= fs::last_write_time(twin))
            move(entry, twin);
        else
            fs::remove(entry);
    }
    // By now each entry was moved, merged or deleted, so the folder is empty. After an exception
    // it stays, with what wasn't moved yet.
    fs::remove(source);
}

}
