/*
 * Writes a series of pictures as a looping GIF or as an MP4. For a GIF, every frame is brought to
 * one common size, cut down to the rectangle that differs from the frame before, reduced to a
 * palette and handed to giflib, which sends its bytes into a string. That string reaches the disk
 * only after the GIF is finished, so a failure on the way leaves the target file untouched. The
 * MP4 goes frame by frame to a video object from the media library.
 */
#include "tarvik/image/animation.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/image/media.h"
#include "tarvik/image/palette.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <cmath>
#include <gif_lib.h>
#include <memory>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

// Closes a GIF that was left early by an exception; its own error is dropped, since a destructor
// must not throw.
struct CloseGif
{
    void operator()(GifFileType* gif) const
    {
        int error = 0;
        EGifCloseFile(gif, &error);
    }
};

class GifWriter
{
public:
    explicit GifWriter(cv::Size size)
    {
        int error = 0;
        // giflib keeps the address of content_ for the append callback, so the writer must not be
        // moved or copied while the GIF is open.
        gif_.reset(EGifOpen(&content_, append, &error));
        if (!gif_)
            throw ImageError(GifErrorString(error));
        // The delays and the repetition are extensions of GIF89a, so the version is set before the
        // header is written.
        EGifSetGifVersion(gif_.get(), true);
        // No palette for the whole file is given; each frame brings its own.
        check(EGifPutScreenDesc(gif_.get(), size.width, size.height, 8, 0, nullptr));
        repeat_forever();
    }

    void add(const cv::Mat& part, cv::Point position, int hundredths)
    {
        // The old picture has to stay on the screen, because a later frame may cover only a part
        // of it.
        GraphicsControlBlock control{DISPOSE_DO_NOT, false, hundredths, NO_TRANSPARENT_COLOR};
        GifByteType bytes[4];
        EGifGCBToExtension(&control, bytes);
        // A graphics control block applies to the next image, so it goes out before the image
        // description.
        check(EGifPutExtension(gif_.get(), GRAPHICS_EXT_FUNC_CODE, sizeof bytes, bytes));

        PalettedImage image = reduce_colors(part);
        int size = 2; // the format wants a power of two
        // A palette of 5 colours gets a map of 8. giflib refuses to make a map of any other size.
        while (size < static_cast<int>(image.palette.size()))
            size *= 2;
        std::unique_ptr<ColorMapObject, void (*)(ColorMapObject*)> colors(GifMakeMapObject(size, nullptr),
                                                                          GifFreeMapObject);
        // The palette is in blue, green, red like the pictures; GIF wants red first.
        for (std::size_t i = 0; i < image.palette.size(); ++i)
            colors->Colors[i] = {image.palette[i][2], image.palette[i][1], image.palette[i][0]};
        check(
            EGifPutImageDesc(gif_.get(), position.x, position.y, part.cols, part.rows, false, colors.get()));
        for (int y = 0; y < part.rows; ++y)
            check(EGifPutLine(gif_.get(), image.indexes.ptr(y), part.cols));
    }

    std::string finish()
    {
        int error = 0;
        // Closing writes the end mark of the file, so the content is complete only afterwards. The
        // release keeps the deleter from closing a second time. The writer cannot be used after
        // this.
        if (EGifCloseFile(gif_.release(), &error) == GIF_ERROR)
            throw ImageError(GifErrorString(error));
        return std::move(content_);
    }

private:
    static int append(GifFileType* gif, const GifByteType* bytes, int count)
    {
        static_cast<std::string*>(gif->UserData)
            ->append(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(count));
        // giflib takes any other count for a failed write.
        return count;
    }

    void check(int result)
    {
        if (result == GIF_ERROR)
            throw ImageError(std::string("The GIF cannot be written: ") + GifErrorString(gif_->Error));
    }

    void repeat_forever()
    {
        const GifByteType forever[] = {1, 0, 0};
        check(EGifPutExtensionLeader(gif_.get(), APPLICATION_EXT_FUNC_CODE));
        // 11 is the length of the name. The block after it carries a loop count of 0, which
        // players read as endless.
        check(EGifPutExtensionBlock(gif_.get(), 11, "NETSCAPE2.0"));
        check(EGifPutExtensionBlock(gif_.get(), sizeof forever, forever));
        check(EGifPutExtensionTrailer(gif_.get()));
    }

    // Declared before gif_ and so destroyed after it: closing the GIF still appends to this
    // string.
    std::string content_;
    std::unique_ptr<GifFileType, CloseGif> gif_;
};

cv::Rect changed_part(const cv::Mat& before, const cv::Mat& now)
{
    cv::Mat difference;
    cv::absdiff(before, now, difference);
    cv::Rect bytes = cv::boundingRect(difference.reshape(1)); // three to a pixel
    if (bytes.empty())
        return {0, 0, 1, 1}; // a frame without pixels would lose its time
    // Rounds outwards to whole pixels. If only the green of pixel 4 changed, that is byte 13: left
    // is 13 / 3 = 4 and right is (14 + 2) / 3 = 5, one pixel wide.
    int left = bytes.x / 3, right = (bytes.br().x + 2) / 3;
    return {left, bytes.y, right - left, bytes.height};
}

void need_frames(const std::vector<cv::Mat>& frames)
{
    if (frames.empty())
        throw ValueError("An animation needs at least one frame.");
    for (const cv::Mat& frame : frames)
        if (frame.empty() || frame.type() != CV_8UC3)
            throw ValueError("The frames of an animation must be pictures in blue, green and red.");
}

}

void create_and_save_gif(const std::filesystem::path& path, const std::vector<cv::Mat>& frames,
                         double seconds_per_frame, bool optimize)
{
    need_frames(frames);
    cv::Size size;
    // Width and height grow separately: 100 x 50 and 60 x 80 give 100 x 80.
    for (const cv::Mat& frame : frames)
        size = {std::max(size.width, frame.cols), std::max(size.height, frame.rows)};

    GifWriter gif(size);
    cv::Mat before;
    for (const cv::Mat& frame : frames) {
        cv::Mat now = resize_image(frame, size.width, size.height);
        // The first frame has nothing to be compared with and is stored whole. All frames have the
        // same size by now, which the comparison needs.
        cv::Rect part = optimize && !before.empty() ? changed_part(before, now) : cv::Rect({}, size);
        gif.add(now(part), part.tl(), static_cast<int>(std::lround(seconds_per_frame * 100)));
        before = now;
    }
    write_file(path, gif.finish());
}

void create_and_save_mp4(const std::filesystem::path& path, const std::vector<cv::Mat>& frames,
                         cv::Size resolution, double frames_per_second)
{
    // Checked before the video is created, so that bad frames start no file.
    need_frames(frames);
    const std::unique_ptr<VideoFile> video = media_files().create_mp4(path, resolution, frames_per_second);
    for (const cv::Mat& frame : frames)
        video->add(frame);
}

}
