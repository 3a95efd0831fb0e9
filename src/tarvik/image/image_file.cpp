/*
 * Moves pictures between files and memory, leaving the formats to encoding.h. Loading turns an
 * unreadable file into an empty picture but lets an ImageError out; saving turns a standard
 * exception into a warning and false.
 */
#include "tarvik/image/image_file.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/image/encoding.h"

namespace tarvik {

cv::Mat load_image(const std::filesystem::path& path)
{
    try {
        return decode_image(as_bytes(read_file(path)));
    } catch (const OSError&) {
        return {};
    } catch (const ImageError& error) {
        // The decoder sees only bytes, so the path is put in front here.
        throw ImageError("'" + path.string() + "': " + error.message());
    }
}

bool save_image(const std::filesystem::path& path, const cv::Mat& image, bool create_dir)
{
    try {
        if (create_dir && path.has_parent_path())
            std::filesystem::create_directories(path.parent_path());
        // Encoded in memory first, so a failed encoding does not touch a file already at this
        // path.
        auto file = encode_image(image, path.extension().string());
        write_file(path, {reinterpret_cast<const char*>(file.data()), file.size()}, FileAccess::everyone,
                   FileSync::later);
        return true;
    } catch (const std::exception& error) {
        warn("Image '" + path.string() + "' was not saved: " + error.what());
        return false;
    }
}

}
