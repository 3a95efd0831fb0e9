/*
 * Turns the metadata files of a run's log into picture files, MP4 videos or both.
 * save_images_and_video has each metadata file drawn together with its screenshot and passes the
 * pictures on to the image folder and to a Videos object. That object opens a video at its first
 * frame, closes it at the frame limit and then lets is_whole read it back from the disk.
 * metadata_in lists the files oldest first, and that order becomes the order of the frames.
 */
#include "cli/log/frames.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/image/image_file.h"
#include "tarvik/image/media.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/simple_logger.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

// The library that writes videos doesn't tell when the disk is full. A whole MP4 file ends with its index.
bool is_whole(const path& video)
{
    // Walks the outermost boxes of the file, each of which opens with its length and a name of
    // four letters. The walk must land exactly on the end of the file, and the last box must be
    // the index, moov. An empty file fails too, since part then still holds zeros.
    std::ifstream file(video, std::ios::binary);
    const std::uint64_t size = std::filesystem::file_size(video);
    std::uint64_t place = 0;
    std::string part(16, '\0');
    auto number = [&](std::size_t start, std::size_t bytes) {
        std::uint64_t number = 0;
        // The highest byte comes first, so 00 00 01 00 gives 256. The cast keeps bytes from 128 up
        // from counting as negative.
        for (std::size_t i = start; i < start + bytes; ++i)
            number = number << 8 | static_cast<unsigned char>(part[i]);
        return number;
    };
    while (place < size) {
        file.seekg(std::streamoff(place));
        // Near the end fewer than 16 bytes may be left, and asking for more would make the read
        // fail.
        if (!file.read(part.data(), std::streamsize(std::min<std::uint64_t>(part.size(), size - place))))
            return false;
        // A length of 1 means that the real length follows the name as eight bytes.
        const std::uint64_t length = number(0, 4) == 1 ? number(8, 8) : number(0, 4);
        // A box cannot be shorter than its header, and a length of 0 would keep the loop in one
        // place for ever.
        if (length < 8)
            return false;
        place += length;
    }
    return place == size && part.substr(4, 4) == "moov";
}

// One video after the other, each with as many frames as are asked for.
class Videos
{
public:
    Videos(path folder, const FrameOptions& options) : folder_(std::move(folder)), options_(options) {}

    void add(const cv::Mat& frame)
    {
        if (!video_) {
            constexpr int USUAL_SPEED = 5;
            files_.push_back(generate_file_name(folder_, "video", "mp4"));
            const int speed = options_.frames_per_second > 0 ? options_.frames_per_second : USUAL_SPEED;
            video_ = media_files().create_mp4(files_.back(), options_.size, speed);
        }
        video_->add(frame);
        // With a limit of 200, 450 frames give videos of 200, 200 and 50 frames.
        if (++frames_ >= options_.frames_per_video)
            finish();
    }

    const std::vector<path>& finish()
    {
        if (video_)
            get_simple_logger().info(
                fmt::format("Saving video.. {} - {} frames", files_.back().filename().string(), frames_));
        // Noted before the reset below clears it. Without an open video nothing is checked, so
        // calling finish again does no harm.
        const bool is_new = video_ != nullptr;
        // The writer has to go first, because is_whole judges what has reached the disk.
        video_.reset();
        frames_ = 0;
        if (is_new && !is_whole(files_.back())) {
            std::filesystem::remove(files_.back());
            throw OSError("The video '" + files_.back().string() +
                          "' cannot be written whole. Is the disk full?");
        }
        return files_;
    }

private:
    const path folder_;
    // Held by reference, so the options must outlive this object.
    const FrameOptions& options_;
    std::unique_ptr<VideoFile> video_;
    int frames_ = 0;
    std::vector<path> files_;
};

}

std::vector<path> metadata_in(const path& folder)
{
    std::vector<path> files;
    for (const logging::MetadataFile& file : logging::find_metadata_files(folder, {}, {}, 0))
        files.push_back(file.path);
    std::ranges::reverse(files); // which came newest first
    return files;
}

std::vector<path> save_images_and_video(const path& output_folder, const std::vector<path>& metadata,
                                        const FrameOptions& options)
{
    if (!std::filesystem::is_directory(output_folder))
        throw FileNotFoundError("Output folder " + output_folder.string() + " does not exist");
    if (!options.save_images && !options.save_video)
        return {};
    get_simple_logger().info(fmt::format("Processing images from {} metadata files...", metadata.size()));
    Videos videos(output_folder, options);
    for (const path& file : metadata) {
        // A screenshot shares the name of its metadata file, as 1.png does with 1.json. Where
        // either is gone, the pair is skipped and the rest goes on.
        const path screenshot = path(file).replace_extension(".png");
        if (!std::filesystem::exists(file) || !std::filesystem::exists(screenshot))
            continue;
        logging::generate_metadata_image(
            file, screenshot, [&](const std::string& name, const cv::Mat& image) {
                if (options.save_images)
                    logging::save_metadata_image(output_folder / IMAGES_FOLDER, name, image);
                if (options.save_video)
                    videos.add(image);
            });
    }
    // Videos does not finish by itself when it is destroyed, so the last video, often a shorter
    // one, is closed and checked here. Without save_video the list is empty.
    return videos.finish();
}

}
