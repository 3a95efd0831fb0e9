#include "tarvik/image/tilt.h"

#include <gtest/gtest.h>
#include <opencv2/imgproc.hpp>

using namespace tarvik;

namespace {

constexpr int WIDTH = 1200, HEIGHT = 900;

cv::Mat page_of_texts()
{
    cv::Mat page(HEIGHT, WIDTH, CV_8UC3, cv::Scalar::all(255));
    for (int y = 60; y < HEIGHT - 40; y += 30)
        for (const int x : {100, 500, 800})
            cv::putText(page, "Total 1234", {x, y}, cv::FONT_HERSHEY_SIMPLEX, 0.5, {}, 1, cv::LINE_AA);
    return page;
}

}

TEST(Tilt, IsFoundOnPagesThatLieAskew)
{
    constexpr double DEGREE = 3.14159 / 180;
    for (const double degrees : {-3., -1., 0., 1., 2.5}) {
        cv::Mat page;
        const cv::Mat turn = cv::getRotationMatrix2D(cv::Point2f(WIDTH / 2.F, HEIGHT / 2.F), -degrees, 1);
        cv::warpAffine(page_of_texts(), page, turn, {WIDTH, HEIGHT}, cv::INTER_LINEAR, cv::BORDER_REPLICATE);
        const Tilt tilt = tilt_of(page);
        EXPECT_NEAR(tilt.angle, degrees * DEGREE, 0.1 * DEGREE);
        EXPECT_EQ(tilt.is_level(), degrees == 0);
    }
}

// They are no lines of texts.
TEST(Tilt, IsNotThatOfALineInAChart)
{
    cv::Mat page = page_of_texts();
    page.rowRange(300, 700).setTo(cv::Scalar::all(255));
    for (const int y : {400, 500, 600})
        cv::line(page, {100, y}, {1100, y + 30}, {200, 80, 0}, 3, cv::LINE_AA);
    EXPECT_TRUE(tilt_of(page).is_level());
}
