#include "tarvik/base/exceptions.h"
#include "tarvik/image/lines.h"
#include "tarvik/image/regions.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

using namespace tarvik;
using testing::ElementsAre;

namespace {

const BoundBox WINDOW(100, 50, 180, 110, TarvikCoreElementLabels::WINDOW);

cv::Mat screen()
{
    cv::Mat image(240, 320, CV_8UC3, cv::Scalar(250, 250, 250));
    cv::putText(image, "Invoice 12", {10, 40}, cv::FONT_HERSHEY_SIMPLEX, 1, {30, 30, 30});
    return image;
}

cv::Mat screen_with_window()
{
    cv::Mat image = screen();
    cv::rectangle(image, cv::Rect(101, 51, 78, 58), {180, 120, 60}, cv::FILLED);
    return image;
}

}

TEST(Differences, a_new_window_is_found_in_both_ways_and_small_changes_are_not)
{
    Differences none = differences_as_bound_box(screen(), screen());
    EXPECT_TRUE(none.by_structure.empty() && none.by_pixels.empty());

    Differences window = differences_as_bound_box(screen(), screen_with_window());
    EXPECT_THAT(window.by_pixels, ElementsAre(WINDOW));
    ASSERT_EQ(window.by_structure.size(), 1u);
    EXPECT_GT(window.by_structure[0].iou(WINDOW), 0.85);

    cv::Mat blinking = screen();
    cv::rectangle(blinking, cv::Rect(200, 200, 2, 15), {0, 0, 0}, cv::FILLED);
    EXPECT_TRUE(differences_as_bound_box(screen(), blinking).by_pixels.empty());
}

TEST(Differences, screens_of_different_shape_are_refused)
{
    try {
        differences_as_bound_box(cv::Mat(10, 20, CV_8UC3), cv::Mat(10, 21, CV_8UC3));
        FAIL();
    } catch (const ImageError& error) {
        EXPECT_STREQ(error.what(), "Different shape of input images, img1=(10, 20, 3), img2=(10, 21, 3)");
    }
}

TEST(Differences, similarity_follows_its_definition_up_to_the_border)
{
    cv::Mat a(9, 11, CV_8UC1), b(9, 11, CV_8UC1);
    cv::theRNG().state = 7;
    cv::randu(a, 0, 256);
    cv::randu(b, 0, 256);
    auto mirrored = [](int i, int size) { return i < 0 ? -1 - i : i >= size ? 2 * size - 1 - i : i; };
    auto expected = [&](int row, int column) {
        std::vector<double> x, y;
        for (int dy = -3; dy <= 3; ++dy)
            for (int dx = -3; dx <= 3; ++dx) {
                x.push_back(a.at<uchar>(mirrored(row + dy, a.rows), mirrored(column + dx, a.cols)));
                y.push_back(b.at<uchar>(mirrored(row + dy, a.rows), mirrored(column + dx, a.cols)));
            }
        double mx = cv::mean(x)[0], my = cv::mean(y)[0], vx = 0, vy = 0, vxy = 0;
        for (std::size_t i = 0; i < x.size(); ++i) {
            vx += (x[i] - mx) * (x[i] - mx) / 48;
            vy += (y[i] - my) * (y[i] - my) / 48;
            vxy += (x[i] - mx) * (y[i] - my) / 48;
        }
        return (2 * mx * my + 6.5025) * (2 * vxy + 58.5225) /
               ((mx * mx + my * my + 6.5025) * (vx + vy + 58.5225));
    };
    cv::Mat similarity = structural_similarity(a, b);
    for (int row = 0; row < a.rows; ++row)
        for (int column = 0; column < a.cols; ++column)
            EXPECT_NEAR(similarity.at<double>(row, column), expected(row, column), 1e-9);
}

TEST(FloodFill, finds_the_cell_around_a_text_across_a_soft_gradient)
{
    cv::Mat table(100, 200, CV_8UC3);
    for (int x = 0; x < 200; ++x)
        table.col(x) = cv::Scalar::all(100 + x / 2); // ends differ by more than the tolerance
    cv::rectangle(table, {20, 10}, {150, 60}, {0, 0, 0});
    EXPECT_EQ(find_by_floodfill(table, {40, 20, 90, 40}), BoundBox(21, 11, 150, 60));
    EXPECT_THROW(find_by_floodfill(table, {40, 20, 200, 40}), ImageError);
}

TEST(Lines, have_a_type_an_angle_and_a_box)
{
    ImageLine vertical{10, 50, 10, 300}, rising{0, 100, 200, 50};
    EXPECT_EQ(vertical.l_type(), ImageLineType::VERTICAL);
    EXPECT_NEAR(vertical.angle(), 90, 0.001);
    EXPECT_EQ(vertical.to_bbox(), BoundBox(10, 50, 12, 300, TarvikCoreElementLabels::LINE));
    EXPECT_EQ(vertical.to_bbox().extra_data["page_line"], Value("vertical"));
    EXPECT_EQ(rising.l_type(), ImageLineType::UPWARD);
    EXPECT_NEAR(rising.angle(), -14.04, 0.01);

    cv::Mat page(300, 400, CV_8UC3, cv::Scalar::all(255));
    EXPECT_TRUE(detect_lines(page).empty());
    cv::line(page, {20, 150}, {380, 150}, {0, 0, 0}, 3);
    auto lines = detect_lines(page);
    ASSERT_FALSE(lines.empty());
    EXPECT_EQ(lines[0].l_type(), ImageLineType::HORIZONTAL);
}
