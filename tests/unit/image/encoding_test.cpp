#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/image_file.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <opencv2/core.hpp>

using namespace tarvik;

namespace {

bool same(const cv::Mat& a, const cv::Mat& b)
{
    return a.size() == b.size() && a.type() == b.type() && cv::norm(a, b, cv::NORM_INF) == 0;
}

cv::Mat noise(int rows, int cols, int type = CV_8UC3)
{
    cv::Mat image(rows, cols, type);
    cv::randu(image, 0, 256);
    return image;
}

}

TEST(Encoding, png_keeps_every_pixel_also_of_a_part_of_a_picture)
{
    cv::Mat image = noise(40, 60);
    cv::Mat part = image(cv::Rect(7, 5, 31, 20));
    EXPECT_TRUE(same(decode_image(encode_png(part)), part));
    EXPECT_THROW(encode_png(cv::Mat()), ImageError);
}

TEST(Encoding, transparent_pixels_keep_their_colour)
{
    cv::Mat image(2, 2, CV_8UC4, cv::Scalar(10, 20, 30, 0));
    EXPECT_TRUE(same(decode_image(encode_png(image)), cv::Mat(2, 2, CV_8UC3, cv::Scalar(10, 20, 30))));
}

TEST(Encoding, reads_and_writes_other_formats)
{
    cv::Mat image = noise(40, 60);
    EXPECT_TRUE(same(decode_image(encode_image(image, ".bmp")), image));
    EXPECT_LT(cv::norm(decode_image(encode_image(cv::Mat(9, 9, CV_8UC3, cv::Scalar(9, 99, 199)), ".jpg")),
                       cv::Mat(9, 9, CV_8UC3, cv::Scalar(9, 99, 199)), cv::NORM_INF),
              4);
    EXPECT_THROW(encode_image(image, ".nothing"), ImageError);
}

TEST(Encoding, the_beginning_of_a_file_tells_the_size)
{
    for (const char* format : {".png", ".jpg", ".bmp", ".tif"})
        EXPECT_EQ(picture_size(encode_image(noise(300, 1000), format)), cv::Size(1000, 300)) << format;
    for (const char* damaged : {"\xff\xd8\xff", "BM?", "II*"})
        EXPECT_EQ(picture_size(as_bytes(damaged)), cv::Size()) << damaged;
}

TEST(Encoding, a_small_file_does_not_fill_the_memory)
{
    std::vector<std::uint8_t> file = encode_png(noise(10, 10));
    file[18] = file[22] = 0x75; // of the width and the height
    EXPECT_EQ(
        message_of<ImageError>([&] { decode_image(file); }),
        "A picture of 29962 x 29962 pixels cannot be read: its content would take more than 1 GB of memory.");
}

// With these bytes, a library behind OpenCV would open the file that they name.
TEST(Encoding, a_picture_shows_no_other_file)
{
    TemporaryFolder folder;
    auto other = folder.path() / "other.tif";
    EXPECT_TRUE(save_image(other, noise(5, 5)));
    std::string naming = R"(NITF<VRTDataset rasterXSize="5" rasterYSize="5">)";
    for (const char* colour : {"Red", "Green", "Blue"})
        naming += fmt::format("<VRTRasterBand dataType='Byte'><ColorInterp>{}</ColorInterp><SimpleSource>"
                              "<SourceFilename>{}</SourceFilename></SimpleSource></VRTRasterBand>",
                              colour, other.string());
    EXPECT_TRUE(decode_image(as_bytes(naming + "</VRTDataset>")).empty());
    EXPECT_FALSE(load_image(other).empty());
}

TEST(Encoding, what_is_no_picture_gives_none)
{
    auto broken = encode_png(noise(30, 30));
    broken.resize(broken.size() / 2);
    EXPECT_TRUE(decode_image(broken).empty());
    EXPECT_TRUE(decode_image(as_bytes("hello")).empty());
    EXPECT_TRUE(decode_image({}).empty());
    EXPECT_TRUE(load_image("/nowhere.png").empty());
}
