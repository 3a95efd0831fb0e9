#include "tarvik/base/errors.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/simple_logger.h"

#include <memory>
#include <zip.h>

namespace tarvik::logging {

namespace {

constexpr const char* PNG_GAINS_NOTHING = ".png";

class Archive
{
public:
    explicit Archive(const std::filesystem::path& path) : path_(path)
    {
        int error = 0;
        archive_ = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
        if (!archive_) {
            zip_error_t reason;
            zip_error_init_with_code(&reason, error);
            std::string text = zip_error_strerror(&reason);
            zip_error_fini(&reason);
            throw OSError("Cannot create the archive '" + path.string() + "': " + text);
        }
    }
    ~Archive()
    {
        if (archive_)
            zip_discard(archive_);
    }
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    void add(const std::filesystem::path& file, const std::string& name)
    {
        zip_source_t* source = zip_source_file(archive_, file.c_str(), 0, -1);
        zip_int64_t index = source ? zip_file_add(archive_, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
        if (index < 0) {
            zip_source_free(source);
            fail();
        }
        if (file.extension() == PNG_GAINS_NOTHING)
            zip_set_file_compression(archive_, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0);
    }

    void finish() // all the writing happens here, to a neighbour file that takes the place at the end
    {
        if (zip_close(archive_) != 0)
            fail();
        archive_ = nullptr;
    }

private:
    [[noreturn]] void fail()
    {
        throw OSError("Cannot write the archive '" + path_.string() + "': " + zip_strerror(archive_));
    }

    std::filesystem::path path_;
    zip_t* archive_ = nullptr;
};

}

void compress_folder(const std::filesystem::path& log_folder)
{
    get_simple_logger().info("Compressing folder...");
    std::filesystem::path path = log_folder;
    path += ".zip";
    Archive archive(path);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(log_folder))
        if (entry.is_regular_file())
            archive.add(entry.path(), std::filesystem::relative(entry.path(), log_folder).generic_string());
    archive.finish();
}

}
