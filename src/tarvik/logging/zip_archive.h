#pragma once

#include <filesystem>
#include <string>

struct zip;
struct zip_source;

namespace tarvik::logging {

// Writes a ZIP file, which appears whole or not at all. What fails is an OSError.
class ZipArchive
{
public:
    enum class Method
    {
        compress,
        store, // as it is, for files that are compressed already
    };

    explicit ZipArchive(std::filesystem::path path); // takes the place of a file there
    ~ZipArchive();
    ZipArchive(const ZipArchive&) = delete;
    ZipArchive& operator=(const ZipArchive&) = delete;

    void add(const std::filesystem::path& file, const std::string& name, Method method);
    void add_content(const std::string& content, const std::string& name,
                     Method method); // stays until the end
    void finish();                   // reads the files and writes the archive

private:
    void add(zip_source* source, const std::string& name, Method method);
    [[noreturn]] void fail();

    const std::filesystem::path path_;
    zip* archive_ = nullptr;
};

// Writes the folder's content to <folder>.zip beside it. Throws OSError, and leaves no half archive.
void compress_folder(const std::filesystem::path& log_folder);

}
