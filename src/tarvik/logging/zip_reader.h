#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

struct zip;

namespace tarvik::logging {

// Reads a ZIP file, entry by entry. What fails is an OSError, also for an entry that is larger than the
// content of a file may be.
class ZipReader
{
public:
    explicit ZipReader(std::filesystem::path path);
    ~ZipReader();
    ZipReader(const ZipReader&) = delete;
    ZipReader& operator=(const ZipReader&) = delete;

    std::vector<std::string> names() const;                         // in the order of the archive
    std::optional<std::string> read(const std::string& name) const; // nothing where it has no such entry

private:
    [[noreturn]] void fail(const std::string& why) const;

    const std::filesystem::path path_;
    zip* archive_ = nullptr;
};

}
