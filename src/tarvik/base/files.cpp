/*
 * Reads, writes, measures and names files on top of POSIX calls and std::filesystem. Failed reads
 * and writes end in fail(), which turns errno into an OSError or FileNotFoundError, while
 * Descriptor closes the file on every way out. write_file fills a draft, closes it and only then
 * renames it over the target.
 */
#include "tarvik/base/files.h"

#include "tarvik/base/drafts.h"
#include "tarvik/base/errors.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

namespace tarvik {

namespace {

[[noreturn]] void fail(const std::string& what, const std::filesystem::path& path, int error)
{
    std::string message = what + " '" + path.string() + "': " + std::strerror(error);
    if (error == ENOENT)
        throw FileNotFoundError(message);
    throw OSError(message);
}

struct Descriptor
{
    int number;
    ~Descriptor()
    {
        if (number >= 0)
            ::close(number);
    }
};

}

std::string read_file(const std::filesystem::path& path)
{
    Descriptor file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0)
        fail("Cannot read", path, errno);
    std::string content;
    char buffer[65536];
    for (;;) {
        // One read may return less than the buffer holds, so only a count of 0 means the end.
        // EINTR means that a signal came before any data, and the read is repeated.
        ssize_t count = ::read(file.number, buffer, sizeof buffer);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            fail("Cannot read", path, errno);
        if (count == 0)
            return content;
        content.append(buffer, static_cast<std::size_t>(count));
    }
}

void write_file(const std::filesystem::path& path, std::string_view content, FileAccess access, FileSync sync)
{
    const std::filesystem::path target = behind_link(path), draft = new_draft(target);

    // The umask still takes bits away from this: 0666 under umask 022 becomes 0644.
    mode_t mode = access == FileAccess::owner_only ? 0600 : 0666;
    struct stat existing;
    // The rename puts the draft in the old file's place, so the old permissions are lost unless
    // they are copied to the draft.
    bool keep_mode = access == FileAccess::everyone && ::stat(target.c_str(), &existing) == 0;
    // Takes the error as a value, because unlink may change errno before the message is built.
    auto give_up = [&](int error) {
        ::unlink(draft.c_str());
        fail("Cannot write", path, error);
    };
    {
        Descriptor file{::open(draft.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode)};
        // O_EXCL makes open fail when the draft's name is taken. That file belongs to somebody
        // else, so this path must not unlink it as give_up does.
        if (file.number < 0)
            fail("Cannot write", path, errno);
        if (keep_mode)
            ::fchmod(file.number, existing.st_mode & 07777);
        // A write may take only a part: of 10000 bytes with 4096 taken, 5904 are left for the next
        // round. After EINTR nothing is removed and the same piece is tried again.
        for (std::string_view left = content; !left.empty();) {
            ssize_t count = ::write(file.number, left.data(), left.size());
            if (count < 0 && errno != EINTR)
                give_up(errno);
            if (count > 0)
                left.remove_prefix(static_cast<std::size_t>(count));
        }
        // Must come before the rename, so that the target's name does not lead to content that is
        // not yet on the disk.
        if (sync == FileSync::now && ::fsync(file.number) != 0)
            give_up(errno);
    }
    if (::rename(draft.c_str(), target.c_str()) != 0)
        give_up(errno);
}

std::uintmax_t calculate_size(const std::filesystem::path& path)
{
    std::error_code ignored;
    if (!std::filesystem::is_directory(path, ignored)) {
        auto size = std::filesystem::file_size(path, ignored);
        return ignored ? 0 : size;
    }
    std::uintmax_t total = 0;
    auto options = std::filesystem::directory_options::skip_permission_denied;
    std::filesystem::recursive_directory_iterator entry(path, options, ignored), end;
    for (; !ignored && entry != end; entry.increment(ignored)) {
        // A code of its own for each entry: a file that vanishes is skipped without ending the
        // walk, which stops on `ignored`.
        std::error_code gone;
        if (entry->is_regular_file(gone) && !gone)
            if (auto size = entry->file_size(gone); !gone)
                total += size;
    }
    return total;
}

void remove_path(const std::filesystem::path& path)
{
    std::filesystem::remove_all(path);
}

std::filesystem::path generate_file_name(const std::filesystem::path& folder, const std::string& name,
                                         std::string_view extension)
{
    // Leading dots are dropped, so "txt" and ".txt" give the same ending. For an empty text or
    // dots alone the search finds nothing, and min limits the cut to the whole text.
    extension.remove_prefix(std::min(extension.find_first_not_of('.'), extension.size()));
    std::string ending = extension.empty() ? "" : "." + std::string(extension);
    for (int n = 0;; ++n) {
        auto path = folder / (name + "_" + std::to_string(n) + ending);
        // Looks at the link itself, so a link whose target is missing still counts as taken.
        if (!std::filesystem::exists(std::filesystem::symlink_status(path)))
            return path;
    }
}

std::filesystem::path home_folder()
{
    if (const char* home = std::getenv("HOME"); home && *home)
        return home;
    // The strings of `entry` lie in this buffer; the returned path copies pw_dir before it is
    // freed.
    std::vector<char> names(65536);
    passwd entry{};
    passwd* found = nullptr;
    ::getpwuid_r(::getuid(), &entry, names.data(), names.size(), &found);
    return found ? found->pw_dir : "/";
}

std::filesystem::path expand_home(const std::filesystem::path& path)
{
    std::string text = path.string();
    if (text != "~" && !text.starts_with("~/"))
        return path;
    // Joined as text, because the rest starts with "/" and the path operator would take it as
    // absolute and drop the home folder. "~/a" becomes "/home/u/a", while "~bob/a" was returned
    // unchanged above.
    return home_folder().string() + text.substr(1);
}

}
