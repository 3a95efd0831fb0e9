#include "tarvik/base/errors.h"
#include "tarvik/image/pixels.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

using namespace tarvik;

TEST(Color, is_checked_printed_and_compared_without_alpha)
{
    EXPECT_EQ(Color(255, 0, 0).text_form(), "<Color RGBA (255, 0, 0, 1.0)/>");
    EXPECT_EQ(Color(255, 0, 0), Color(255, 0, 0, 0.5));
    EXPECT_EQ(Color(1, 2, 3).bgr(), (std::array{3, 2, 1}));
    try {
        Color(0, 256, -1);
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_STREQ(error.what(), "Invalid value of Green channel, must be between 0 & 255 (included)");
    }
}

TEST(Pixels, cropping_shares_pixels_and_stays_inside)
{
    cv::Mat image(10, 20, CV_8UC3, cv::Scalar(0));
    cv::Mat part = crop_image(image, {15, -5, 30, 5});
    EXPECT_EQ(part.size(), cv::Size(5, 5));
    EXPECT_EQ(part.data, image.ptr(0, 15));
    EXPECT_TRUE(crop_image(image, {20, 0, 30, 5}).empty());
}

TEST(Pixels, dominant_colour_prefers_less_red_among_equals)
{
    cv::Mat image(2, 4, CV_8UC3, cv::Scalar(5, 6, 7));
    image.colRange(0, 2) = cv::Scalar(200, 100, 3);
    EXPECT_EQ(get_dominant_color(image), Color(3, 100, 200));
    image.at<cv::Vec3b>(0, 0) = {5, 6, 7};
    EXPECT_EQ(get_dominant_color(image), Color(7, 6, 5));
}

TEST(Pixels, likelihood_of_a_colour)
{
    cv::Mat image(3, 3, CV_8UC3, cv::Scalar(0, 0, 0));
    image.at<cv::Vec3b>(1, 1) = {50, 60, 70};
    EXPECT_EQ(get_color_in_image_likelihood(image, Color(70, 60, 50)), 1.0);
    EXPECT_NEAR(get_color_in_image_likelihood(image, Color(70, 70, 50)), 0.677, 0.001);
    EXPECT_EQ(get_color_in_image_likelihood(image, Color(110, 100, 90)), 0.0);
}

TEST(Pixels, resizing_letterboxes_and_clamping_leaves_usual_screens_alone)
{
    cv::Mat wide(500, 1000, CV_8UC3, cv::Scalar(255, 255, 255));
    cv::Mat canvas = resize_image(wide, 1920, 1080);
    cv::Mat gray;
    cv::cvtColor(canvas, gray, cv::COLOR_BGR2GRAY);
    EXPECT_EQ(cv::boundingRect(gray), cv::Rect(0, 60, 1920, 960));
    EXPECT_EQ(resize_image(wide, 1000, 500).data, wide.data);

    EXPECT_EQ(clamp_image_to_max_size(wide).data, wide.data);
    cv::Mat clamped = clamp_image_to_max_size(wide, 750'000);
    EXPECT_EQ(clamped.size(), cv::Size(700, 350)); // half the elements, less one percent each way
}
