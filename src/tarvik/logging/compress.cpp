/*
 * Packs the regular files below a folder, at any depth, into one zip archive, named by their paths
 * relative to that folder.
 */
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/logging/zip_archive.h"

namespace tarvik::logging {

void compress_folder(const std::filesystem::path& log_folder)
{
    get_simple_logger().info("Compressing folder...");
    std::filesystem::path path = log_folder;
    // Appends to the name itself: "run" gives "run.zip" beside the folder, so the archive does not
    // meet itself in the loop.
    path += ".zip";
    ZipArchive archive(path);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(log_folder)) {
        const std::filesystem::path& file = entry.path();
        // PNG data is compressed already.
        bool gains_nothing = file.extension() == ".png";
        if (entry.is_regular_file())
            archive.add(file, std::filesystem::relative(file, log_folder).generic_string(),
                        gains_nothing ? ZipArchive::Method::store : ZipArchive::Method::compress);
    }
    archive.finish();
}

}
