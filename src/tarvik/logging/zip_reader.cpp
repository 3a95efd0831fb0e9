#include "tarvik/logging/zip_reader.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/errors.h"

#include <array>
#include <memory>
#include <zip.h>

namespace tarvik::logging {

ZipReader::ZipReader(std::filesystem::path path) : path_(std::move(path))
{
    int error = 0;
    archive_ = zip_open(path_.c_str(), ZIP_RDONLY, &error);
    if (archive_)
        return;
    zip_error_t reason;
    zip_error_init_with_code(&reason, error);
    const std::string text = zip_error_strerror(&reason);
    zip_error_fini(&reason);
    fail(text);
}

ZipReader::~ZipReader()
{
    if (archive_)
        zip_discard(archive_);
}

std::vector<std::string> ZipReader::names() const
{
    std::vector<std::string> names;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive_, 0); ++i)
        names.emplace_back(zip_get_name(archive_, static_cast<zip_uint64_t>(i), 0));
    return names;
}

std::optional<std::string> ZipReader::read(const std::string& name) const
{
    const zip_int64_t index = zip_name_locate(archive_, name.c_str(), 0);
    if (index < 0)
        return {};
    std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
        zip_fopen_index(archive_, static_cast<zip_uint64_t>(index), 0), zip_fclose);
    if (!file)
        fail(name + ": " + zip_strerror(archive_));
    const std::uint64_t packed = std::filesystem::file_size(path_);
    std::string content;
    std::array<char, 65'536> part;
    while (zip_int64_t size = zip_fread(file.get(), part.data(), part.size())) {
        if (size < 0)
            fail(name + ": " + zip_file_strerror(file.get()));
        content.append(part.data(), static_cast<std::size_t>(size));
        if (!ContentLimit::allows(content.size(), packed))
            fail(name + ": " + ContentLimit::REASON);
    }
    return content;
}

void ZipReader::fail(const std::string& why) const
{
    throw OSError("Cannot read the archive '" + path_.string() + "': " + why);
}

}
