/*
 * Carries reads and writes to one locked file and holds back what would change its old content
 * until a commit. Such changes gather as whole pages in memory, while anything behind the old end
 * goes to the file directly; a read lays the pages over what the file holds. A commit first copies
 * the pages behind the end and seals them with a trailer, then writes them to their places, so
 * that the next opening can repeat this last step. Errors of reading and writing stay in error_
 * until check throws them.
 */
#include "file_update.h"

#include "tarvik/base/digest.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

namespace tarvik {

namespace {

[[noreturn]] void fail(const std::filesystem::path& path, int error)
{
    std::string message = path.string() + ": " + std::strerror(error);
    if (error == EWOULDBLOCK)
        throw FileLocked(message);
    if (error == ENOENT)
        throw FileNotFoundError(message);
    throw OSError(message);
}

// Stands behind the replaced pages at the end of a file whose old content is being replaced.
struct Trailer
{
    // The mark is the last member, so it ends the file; its 23 characters and the closing zero
    // fill the 24 bytes. The struct is written as it lies in memory, so other members or another
    // order would make a trailer that is already in a file unreadable.
    static constexpr std::array<char, 24> MARK{"unfinished tarvik cache"};

    std::array<char, 40> digest{}; // of the pages
    std::uint64_t old_size = 0;
    std::uint64_t pages = 0; // their size in bytes
    std::array<char, 24> mark = MARK;
};

std::array<char, 40> digest_of(std::string_view pages)
{
    std::array<char, 40> digest{};
    // SHA-1 in hex has 40 characters, which fill the array without a closing zero.
    sha1_hex(pages).copy(digest.data(), digest.size());
    return digest;
}

template <class Plain>
std::span<char> bytes_of(Plain& value)
{
    return {reinterpret_cast<char*>(&value), sizeof value};
}

}

FileUpdate::FileUpdate(std::filesystem::path path, Access access)
    : access_(access), target_(std::move(path)),
      path_(access == Access::replace ? target_.parent_path() / "tarvik_cache_temp.hdf5" : target_)
{
    lock();
    // Locks anew up to ten times while path_ leads to another file than the opened one; then the
    // file counts as locked.
    for (int attempt = 0; !is_in_place(); ++attempt) {
        close();
        if (attempt == 10)
            fail(path_, EWOULDBLOCK);
        lock();
    }
    // What a process left that died while it wrote a new file.
    if (access_ == Access::replace && ftruncate(file_, 0) < 0)
        error_ = errno;
    // Comes before the sizes are taken, since it may cut off the pages and the trailer of a dead
    // process.
    finish_former_commit();
    old_size_ = size_ = static_cast<std::uint64_t>(lseek(file_, 0, SEEK_END));
}

void FileUpdate::lock()
{
    // No O_TRUNC for a new file: opening comes before the lock, and would empty what another
    // process is still writing.
    int flags = access_ == Access::read ? O_RDONLY : access_ == Access::write ? O_RDWR : O_RDWR | O_CREAT;
    file_ = ::open(path_.c_str(), flags | O_CLOEXEC, 0666);
    if (file_ < 0 || flock(file_, (access_ == Access::read ? LOCK_SH : LOCK_EX) | LOCK_NB) < 0) {
        // Kept first, since close may change errno.
        int error = errno;
        close();
        fail(path_, error);
    }
}

// Another process may have moved the file, or put a new one in its place, just before it gave up the lock.
bool FileUpdate::is_in_place() const
{
    struct stat opened = {}, present = {};
    return fstat(file_, &opened) == 0 && stat(path_.c_str(), &present) == 0 &&
           opened.st_ino == present.st_ino;
}

void FileUpdate::read(std::uint64_t offset, std::span<char> bytes)
{
    load(offset, bytes);
    std::uint64_t end = offset + bytes.size();
    for (auto page = pages_.lower_bound(offset / PAGE * PAGE); page != pages_.end() && page->first < end;
         ++page) {
        std::uint64_t from = std::max(offset, page->first);
        // Behind old_size_ the file is newer than the page, hence the limit. With an old size of
        // 1000, a read of 100 bytes at 500 takes bytes 512 to 599 from the page at 512 and puts
        // them at byte 12 of the result.
        std::uint64_t to = std::min({end, page->first + PAGE, old_size_});
        if (from < to)
            std::copy_n(page->second.begin() + (from - page->first), to - from,
                        bytes.begin() + (from - offset));
    }
}

void FileUpdate::write(std::uint64_t offset, std::span<const char> bytes)
{
    size_ = std::max(size_, offset + bytes.size());
    while (!bytes.empty() && offset < old_size_) {
        std::uint64_t start = offset / PAGE * PAGE;
        // With an old size of 1000, 200 bytes at 900 give a count of min(200, 124, 100) = 100 for
        // the page at 512; the other 100 go to store at offset 1000. A new file has an old size of
        // 0, so it gathers no pages.
        std::size_t count = std::min({bytes.size(), start + PAGE - offset, old_size_ - offset});
        std::copy_n(bytes.begin(), count, page_at(start).begin() + (offset - start));
        bytes = bytes.subspan(count);
        offset += count;
    }
    store(offset, bytes);
}

void FileUpdate::commit()
{
    // Gives the file its full length, also where grow claimed more than was written. An error
    // thrown by the check below still finds the old content untouched.
    if (size_ > old_size_ && ftruncate(file_, static_cast<off_t>(size_)) < 0)
        error_ = errno;
    check();
    if (!pages_.empty())
        replace_pages();
    if (access_ == Access::replace && !error_ && rename(path_.c_str(), target_.c_str()) < 0)
        error_ = errno;
    check();
    pages_.clear();
    // With both sizes equal, close no longer takes the new end for uncommitted.
    old_size_ = size_;
}

// The pages first go to the end of the file, from where another process can finish the work of a dead one.
void FileUpdate::replace_pages()
{
    std::string pages;
    for (auto& [offset, page] : pages_) {
        std::uint64_t place = offset;
        pages.append(bytes_of(place).data(), sizeof place).append(page.data(), page.size());
    }
    Trailer trailer{.digest = digest_of(pages), .old_size = old_size_, .pages = pages.size()};
    // The trailer follows its pages: a process that dies before it is complete has not yet touched
    // the old content.
    store(size_, pages);
    store(size_ + pages.size(), bytes_of(trailer));
    if (!error_)
        store_pages(pages, old_size_);
    std::ignore = ftruncate(file_, static_cast<off_t>(size_));
}

void FileUpdate::finish_former_commit()
{
    auto size = static_cast<std::uint64_t>(lseek(file_, 0, SEEK_END));
    Trailer trailer;
    if (size < sizeof trailer)
        return;
    load(size - sizeof trailer, bytes_of(trailer));
    if (trailer.mark != Trailer::MARK || trailer.pages > size - sizeof trailer)
        return;
    std::string pages(trailer.pages, '\0');
    // Two pages of 8 + 512 bytes behind a file of 5000 make 5000 + 1040 + 80 = 6120 bytes, so
    // start is 6120 - 80 - 1040 = 5000, the size of the committed file.
    std::uint64_t start = size - sizeof trailer - pages.size();
    load(start, pages);
    if (digest_of(pages) != trailer.digest)
        return;
    if (access_ == Access::read) {
        // A reader's descriptor cannot write, and its shared lock would shut out a writer. So it
        // lets go, has a second FileUpdate do the work, and locks again.
        close();
        FileUpdate(target_, Access::write);
        lock();
        return;
    }
    store_pages(pages, trailer.old_size);
    std::ignore = ftruncate(file_, static_cast<off_t>(start));
}

// What lies behind the old end was written at once, and the page that holds this end does not know it.
void FileUpdate::store_pages(std::string_view pages, std::uint64_t old_size)
{
    for (std::uint64_t offset = 0; !pages.empty(); pages.remove_prefix(sizeof offset + PAGE)) {
        pages.copy(bytes_of(offset).data(), sizeof offset);
        // With an old size of 1000, the page at 512 gives back 488 bytes; the rest of it could
        // overwrite newer data.
        if (offset < old_size)
            store(offset, pages.substr(sizeof offset, std::min<std::uint64_t>(PAGE, old_size - offset)));
    }
}

void FileUpdate::close()
{
    if (file_ < 0)
        return;
    // Done while the lock still keeps others out. When the constructor calls this, both sizes are
    // 0 and nothing is cut.
    if (size_ > old_size_) // not committed
        std::ignore = access_ == Access::replace ? unlink(path_.c_str())
                                                 : ftruncate(file_, static_cast<off_t>(old_size_));
    ::close(file_);
    file_ = -1;
    pages_.clear();
}

void FileUpdate::check() const
{
    if (error_)
        fail(path_, error_);
}

void FileUpdate::load(std::uint64_t offset, std::span<char> bytes)
{
    while (!bytes.empty()) {
        ssize_t count = pread(file_, bytes.data(), bytes.size(), static_cast<off_t>(offset));
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            error_ = errno;
        // A count of zero is the end of the file. What is left of the bytes becomes zeros, after
        // an error too.
        if (count <= 0)
            break;
        bytes = bytes.subspan(static_cast<std::size_t>(count));
        offset += static_cast<std::uint64_t>(count);
    }
    std::ranges::fill(bytes, '\0');
}

void FileUpdate::store(std::uint64_t offset, std::span<const char> bytes)
{
    // After an error nothing more is written, and its number waits for check.
    while (!bytes.empty() && !error_) {
        ssize_t count = pwrite(file_, bytes.data(), bytes.size(), static_cast<off_t>(offset));
        if (count < 0 && errno != EINTR)
            error_ = errno;
        if (count > 0) {
            bytes = bytes.subspan(static_cast<std::size_t>(count));
            offset += static_cast<std::uint64_t>(count);
        }
    }
}

FileUpdate::Page& FileUpdate::page_at(std::uint64_t offset)
{
    // The first change to a page loads its old content, since commit writes whole pages; later
    // ones change the same copy.
    auto [page, is_new] = pages_.try_emplace(offset);
    if (is_new)
        load(offset, page->second);
    return page->second;
}

}
