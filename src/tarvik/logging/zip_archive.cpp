/*
 * Writes zip archives with libzip and packs a whole run folder into one. Adding only registers
 * sources, and finish does the reading and writing, so files and buffers must remain until then.
 * An archive that is not finished is discarded by the destructor.
 */
#include "tarvik/logging/zip_archive.h"

#include "tarvik/base/errors.h"
#include "tarvik/logging/simple_logger.h"

#include <zip.h>

namespace tarvik::logging {

ZipArchive::ZipArchive(std::filesystem::path path) : path_(std::move(path))
{
    int error = 0;
    archive_ = zip_open(path_.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
    if (!archive_) {
        zip_error_t reason;
        zip_error_init_with_code(&reason, error);
        std::string text = zip_error_strerror(&reason);
        zip_error_fini(&reason);
        throw OSError("Cannot create the archive '" + path_.string() + "': " + text);
    }
}

ZipArchive::~ZipArchive()
{
    if (archive_)
        zip_discard(archive_);
}

void ZipArchive::add(const std::filesystem::path& file, const std::string& name, Method method)
{
    add(zip_source_file(archive_, file.c_str(), 0, -1), name, method);
}

void ZipArchive::add_content(const std::string& content, const std::string& name, Method method)
{
    // The final 0 leaves the buffer with the caller: libzip neither copies nor frees it, so
    // content must outlive finish.
    add(zip_source_buffer(archive_, content.data(), content.size(), 0), name, method);
}

void ZipArchive::add(zip_source_t* source, const std::string& name, Method method)
{
    zip_int64_t index = source ? zip_file_add(archive_, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
        // The archive owns the source only after a successful zip_file_add, so on failure it is
        // freed here.
        zip_source_free(source);
        fail();
    }
    if (method == Method::store)
        zip_set_file_compression(archive_, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0);
}

void ZipArchive::finish()
{
    if (zip_close(archive_) != 0)
        fail();
    // zip_close has freed the archive. On failure it stays open, and the destructor discards it.
    archive_ = nullptr;
}

void ZipArchive::fail()
{
    throw OSError("Cannot write the archive '" + path_.string() + "': " + zip_strerror(archive_));
}

void compress_folder(const std::filesystem::path& log_folder)
{
    get_simple_logger().info("Compressing folder...");
    // Without this, the archive of "run/" would be "run/.zip", and go with the folder when that is deleted.
    const auto folder = std::filesystem::absolute(log_folder / ".").lexically_normal().parent_path();
    // Stands next to the folder, not in it, so the walk does not meet the archive itself.
    ZipArchive archive(folder.string() + ".zip");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::filesystem::path& file = entry.path();
        // PNG data is deflated already.
        bool gains_nothing = file.extension() == ".png";
        if (entry.is_regular_file())
            archive.add(file, file.lexically_relative(folder).generic_string(),
                        gains_nothing ? ZipArchive::Method::store : ZipArchive::Method::compress);
    }
    archive.finish();
}

}
