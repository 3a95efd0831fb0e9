/*
 * Stores the screenshots of log records without their drawings, and describes each such record in
 * a line of JSON beside the picture. A record whose screen has the same hash as the last one
 * normally adds only a line, so the screens A, A, B, A give three PNGs. The bytes written are
 * reported to the RunSpace, if there is one, and its answer can make the next record start a new
 * PNG.
 */
#include "tarvik/logging/image_handler.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/version.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/image/encoding.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/run_space.h"

#include <cerrno>
#include <cstring>
#include <fstream>

namespace tarvik::logging {

namespace {

std::size_t save(const Image& image, const std::filesystem::path& path)
{
    create_private_folder(path.parent_path());
    auto png = encode_png(image.image());
    write_file(path, {reinterpret_cast<const char*>(png.data()), png.size()}, FileAccess::everyone,
               FileSync::later);
    return png.size();
}

void append(const std::filesystem::path& path, const std::string& line)
{
    std::ofstream file(path, std::ios::app);
    // Flushed here so that a full disk shows in this check and does not pass unnoticed when the
    // file closes.
    if (!(file << line << std::flush))
        throw OSError("Cannot write to '" + path.string() + "': " + std::strerror(errno));
}

}

ImageHandler::ImageHandler(const std::filesystem::path& run_folder, UtcOffset offset,
                           std::shared_ptr<RunSpace> space)
    : image_dir(ScriptRunFolderHierarchy(run_folder).image_folder()),
      metadata_dir(ScriptRunFolderHierarchy(run_folder).image_metadata_folder()), offset_(offset),
      space_(std::move(space))
{
}

void ImageHandler::emit(const LogRecord& record)
{
    if (!record.image || record.image->screen().empty())
        return;
    const std::string& hash = record.image->screen().sha1();
    std::string timestamp = image_timestamp(record, offset_);
    std::size_t written = 0;
    if (hash != last_hash_ ||
        !std::filesystem::exists(last_lines_)) { // old screenshots are deleted on the way
        auto png = metadata_dir / (timestamp + "_" + hash + ".png");
        written += save(*record.image, png);
        // Remembered only after saving: if that throws, the next record with this picture tries
        // again.
        last_hash_ = hash;
        // This changes png itself, so it has to come after save(). Both files share the same stem.
        last_lines_ = png.replace_extension(".json");
    }
    // The timestamp is the record's own, while the files keep that of the record that started
    // them.
    ImageMetadataLog entry{
        .image_hash = hash,
        .timestamp = timestamp,
        .tarvik_version = VERSION,
        .log_record = {.logger_name = record.name,
                       .logger_level = level_name(record.level),
                       .logger_message = record.message,
                       .image_methods = record.image->metadata(),
                       .robot_id = record.robot_id.value_or("")},
    };
    std::string line = entry.line();
    append(last_lines_, line);
    written += line.size();
    if (space_ && space_->grew_by(written))
        last_hash_.clear(); // so that the lines of a screen that never changes get old too
}

}
