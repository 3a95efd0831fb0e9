/*
 * Makes names for temporary files beside a given file and removes those older than a day.
 * is_draft_of() knows just the form that new_draft() builds, so the two must change together.
 */
#include "tarvik/base/drafts.h"

#include "tarvik/base/text.h"

#include <chrono>
#include <vector>

namespace tarvik {

namespace {

constexpr std::string_view END = ".tmp";
constexpr std::size_t RANDOM_BYTES = 4;

bool is_draft_of(const std::string& file, const std::string& name)
{
    // For a.txt, a draft is a.txt.0123abcd.tmp: begin is 6, end is 14 and the size is 18.
    const std::size_t begin = file.size() + 1, end = begin + 2 * RANDOM_BYTES;
    return name.size() == end + END.size() && name.starts_with(file + ".") && name.ends_with(END) &&
           name.find_first_not_of("0123456789abcdef", begin) == end;
}

}

std::filesystem::path behind_link(const std::filesystem::path& path)
{
    std::error_code ignored;
    std::filesystem::path target =
        std::filesystem::is_symlink(path, ignored) ? std::filesystem::canonical(path, ignored) : path;
    // canonical() gives an empty path for a link that leads nowhere; then the link itself is used.
    return target.empty() ? path : target;
}

std::filesystem::path new_draft(const std::filesystem::path& file)
{
    std::filesystem::path draft = file;
    draft += "." + to_hex(random_bytes(RANDOM_BYTES)) + std::string(END);
    return draft;
}

void remove_old_drafts(const std::filesystem::path& file)
{
    const std::filesystem::path target = behind_link(file);
    const auto yesterday = std::filesystem::file_time_type::clock::now() - std::chrono::hours(24);
    std::vector<std::filesystem::path> old;
    std::error_code failure;
    // A bare file name has no parent path until it is made absolute.
    std::filesystem::directory_iterator entry(std::filesystem::absolute(target).parent_path(), failure), end;
    for (; !failure && entry != end; entry.increment(failure)) {
        std::error_code is_gone;
        // A failed last_write_time() returns the earliest time, which would pass as old without
        // the check of is_gone.
        if (is_draft_of(target.filename(), entry->path().filename()) &&
            entry->last_write_time(is_gone) < yesterday && !is_gone)
            old.push_back(entry->path());
    }
    // Removed only after the walk, so that the directory does not change under the iterator.
    for (const std::filesystem::path& draft : old)
        std::filesystem::remove(draft, failure);
}

}
