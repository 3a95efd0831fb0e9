#pragma once

#include "tarvik/base/errors.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace tarvik {

TARVIK_ERROR(FileLocked, public virtual OSError);

// A locked file that is changed completely or not at all. What is written behind its old end goes there at
// once; what replaces old content waits in memory until `commit`. So a full disk leaves the file as it was,
// and when a process dies within `commit`, the next one that opens the file finishes it.
//
// Failed writes count as done until `commit` reports them: HDF5 cannot close a file after a failed write, and
// crashes at the end of the process.
class FileUpdate
{
public:
    enum class Access
    {
        read,    // together with other readers
        write,   // alone
        replace, // a new file, which takes the place of the old one
    };

    // Throws FileLocked when another process is in the way, else an OSError with the system's reason.
    FileUpdate(std::filesystem::path path, Access access);
    ~FileUpdate() { close(); }
    FileUpdate(const FileUpdate&) = delete;
    FileUpdate& operator=(const FileUpdate&) = delete;

    std::uint64_t size() const { return size_; }
    void read(std::uint64_t offset, std::span<char> bytes); // zeros behind the end
    void write(std::uint64_t offset, std::span<const char> bytes);
    void grow(std::uint64_t size) { size_ = std::max(size_, size); }
    void commit();
    void close(); // forgets what was not committed

    void check() const; // throws what reading or writing ran into

private:
    static constexpr std::size_t PAGE = 512;
    using Page = std::array<char, PAGE>;

    void lock();
    bool is_in_place() const;
    void load(std::uint64_t offset, std::span<char> bytes);
    void store(std::uint64_t offset, std::span<const char> bytes);
    void replace_pages();
    void store_pages(std::string_view pages, std::uint64_t old_size);
    void finish_former_commit();
    Page& page_at(std::uint64_t offset);

    const Access access_;
    const std::filesystem::path target_, path_; // where the file will stand, where it is written
    int file_ = -1;
    std::uint64_t old_size_ = 0, size_ = 0;
    std::map<std::uint64_t, Page> pages_; // of the old content, by their offsets
    int error_ = 0;                       // the system's number
};

}
