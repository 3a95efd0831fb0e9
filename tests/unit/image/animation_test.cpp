#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/image/animation.h"

#include <gif_lib.h>
#include <gtest/gtest.h>
#include <opencv2/imgproc.hpp>

using namespace tarvik;

namespace {

struct GifFrame
{
    cv::Rect part;
    int hundredths;
    cv::Mat canvas; // what a viewer shows
};

std::vector<GifFrame> read_gif(const std::filesystem::path& path)
{
    int error = 0;
    GifFileType* gif = DGifOpenFileName(path.c_str(), &error);
    EXPECT_EQ(DGifSlurp(gif), GIF_OK);
    std::vector<GifFrame> frames;
    cv::Mat canvas(gif->SHeight, gif->SWidth, CV_8UC3);
    for (int i = 0; i < gif->ImageCount; ++i) {
        const SavedImage& image = gif->SavedImages[i];
        const GifImageDesc& place = image.ImageDesc;
        for (int pixel = 0; pixel < place.Width * place.Height; ++pixel) {
            GifColorType color = place.ColorMap->Colors[image.RasterBits[pixel]];
            canvas.at<cv::Vec3b>(place.Top + pixel / place.Width,
                                 place.Left + pixel % place.Width) = {color.Blue, color.Green, color.Red};
        }
        GraphicsControlBlock control;
        DGifSavedExtensionToGCB(gif, i, &control);
        frames.push_back(
            {{place.Left, place.Top, place.Width, place.Height}, control.DelayTime, canvas.clone()});
    }
    DGifCloseFile(gif, &error);
    return frames;
}

class Animation : public testing::Test
{
protected:
    TemporaryFolder temporary_;
    const std::filesystem::path folder = temporary_.path();
};

}

TEST_F(Animation, later_gif_frames_store_only_what_changed)
{
    cv::Mat first(100, 200, CV_8UC3, cv::Scalar(255, 240, 230));
    cv::Mat second = first.clone();
    cv::rectangle(second, {20, 30, 11, 7}, {0, 0, 200}, cv::FILLED);
    create_and_save_gif(folder / "changes.gif", {first, second, second}, 2.0);

    auto frames = read_gif(folder / "changes.gif");
    ASSERT_EQ(frames.size(), 3u);
    EXPECT_EQ(frames[0].part, cv::Rect(0, 0, 200, 100));
    EXPECT_EQ(frames[1].part, cv::Rect(20, 30, 11, 7));
    EXPECT_EQ(frames[2].part.area(), 1);
    EXPECT_EQ(frames[2].hundredths, 200);
    EXPECT_EQ(cv::norm(frames[2].canvas, second, cv::NORM_INF), 0);
}

TEST_F(Animation, many_colours_are_reduced_without_being_mistaken)
{
    cv::Mat gradient(256, 256, CV_8UC3);
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x)
            gradient.at<cv::Vec3b>(y, x) = cv::Vec3b(uchar(x), uchar(y), uchar(255 - x));
    create_and_save_gif(folder / "gradient.gif", {gradient}, 1.0);
    EXPECT_LT(cv::norm(read_gif(folder / "gradient.gif")[0].canvas, gradient, cv::NORM_INF), 24);
    EXPECT_THROW(create_and_save_gif(folder / "none.gif", {}, 1.0), ValueError);
}

TEST_F(Animation, frames_of_any_size_make_a_video)
{
    auto path = folder / "video.mp4";
    create_and_save_mp4(path, {cv::Mat(100, 200, CV_8UC3, cv::Scalar(0, 0, 255)), cv::Mat(240, 320, CV_8UC3)},
                        {320, 240});
    EXPECT_GT(std::filesystem::file_size(path), 500u);
    EXPECT_THROW(create_and_save_mp4("/nowhere/video.mp4", {cv::Mat(9, 9, CV_8UC3)}), std::exception);
}
