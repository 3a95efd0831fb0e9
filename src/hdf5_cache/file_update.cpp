#include "file_update.h"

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

}

FileUpdate::FileUpdate(std::filesystem::path path, Access access)
    : access_(access), target_(std::move(path)),
      path_(access == Access::replace ? target_.parent_path() / "tarvik_cache_temp.hdf5" : target_)
{
    lock();
    for (int attempt = 0; !is_in_place(); ++attempt) {
        close();
        if (attempt == 10)
            fail(path_, EWOULDBLOCK);
        lock();
    }
    // What a process left that died while it wrote a new file.
    if (access_ == Access::replace && ftruncate(file_, 0) < 0)
        error_ = errno;
    old_size_ = size_ = static_cast<std::uint64_t>(lseek(file_, 0, SEEK_END));
}

void FileUpdate::lock()
{
    int flags = access_ == Access::read ? O_RDONLY : access_ == Access::write ? O_RDWR : O_RDWR | O_CREAT;
    file_ = ::open(path_.c_str(), flags | O_CLOEXEC, 0666);
    if (file_ < 0 || flock(file_, (access_ == Access::read ? LOCK_SH : LOCK_EX) | LOCK_NB) < 0) {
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
        std::size_t count = std::min({bytes.size(), start + PAGE - offset, old_size_ - offset});
        std::copy_n(bytes.begin(), count, page_at(start).begin() + (offset - start));
        bytes = bytes.subspan(count);
        offset += count;
    }
    store(offset, bytes);
}

void FileUpdate::commit()
{
    if (size_ > old_size_ && ftruncate(file_, static_cast<off_t>(size_)) < 0)
        error_ = errno;
    check();
    if (!pages_.empty()) {
        page_at(0);
        store(0, std::array<char, 8>{});
        for (auto page = pages_.rbegin(); page != pages_.rend(); ++page)
            store_page(page->first);
    }
    if (access_ == Access::replace && !error_ && rename(path_.c_str(), target_.c_str()) < 0)
        error_ = errno;
    check();
    pages_.clear();
    old_size_ = size_;
}

void FileUpdate::close()
{
    if (file_ < 0)
        return;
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
        if (count <= 0)
            break;
        bytes = bytes.subspan(static_cast<std::size_t>(count));
        offset += static_cast<std::uint64_t>(count);
    }
    std::ranges::fill(bytes, '\0');
}

void FileUpdate::store(std::uint64_t offset, std::span<const char> bytes)
{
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

void FileUpdate::store_page(std::uint64_t offset)
{
    store(offset, std::span(pages_.at(offset)).first(std::min<std::uint64_t>(PAGE, old_size_ - offset)));
}

FileUpdate::Page& FileUpdate::page_at(std::uint64_t offset)
{
    auto [page, is_new] = pages_.try_emplace(offset);
    if (is_new)
        load(offset, page->second);
    return page->second;
}

}
