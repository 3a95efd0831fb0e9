/*
 * Draws small screens with OpenCV and checks what the search for a picture returns: places, order,
 * scores, or an error. The tests share a fixture that GoogleTest builds anew for each of them,
 * with a grey screen of 400 by 300 pixels and a drawn button of 60 by 40. A test first draws on
 * the grey pixels, then wraps them in a Screen for the search.
 */
#include "tarvik/lookup/sub_image.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/search/errors.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using testing::ElementsAre;

// A button with a letter and an arrow, as it looks at a display scale.
void draw_button(cv::Mat& image, cv::Point at, double scale = 1)
{
    // Offsets are scaled before the corner is added, so at scale 1.5 from (100, 100) the far
    // corner lands on (190, 160), the area that the scale test expects.
    auto scaled = [&](double x, double y) { return at + cv::Point(cv::Point2d(x, y) * scale); };
    cv::rectangle(image, cv::Rect(at, scaled(60, 40)), {200, 120, 40}, cv::FILLED);
    cv::rectangle(image, cv::Rect(scaled(6, 8), scaled(22, 32)), {255, 255, 255}, cv::FILLED);
    cv::arrowedLine(image, scaled(30, 30), scaled(52, 10), {20, 20, 160}, static_cast<int>(4 * scale));
}

struct SubImage : testing::Test
{
    // Members are initialised before this body runs, so button is already made from button_image
    // when the drawing happens. The fixture depends on both seeing the same pixels.
    SubImage() { draw_button(button_image, {0, 0}); }

    cv::Mat pixels = cv::Mat(300, 400, CV_8UC3, cv::Scalar(240, 240, 240));
    cv::Mat button_image = cv::Mat(40, 60, CV_8UC3);
    Screen button{button_image};
    SubImageSearchService service{"robot"};
};

TEST_F(SubImage, FindsEveryCopyOnceAndTheBestFirst)
{
    draw_button(pixels, {30, 200});
    draw_button(pixels, {250, 20});
    // The spot lies inside the second button and lowers its score, but not below the default
    // threshold.
    cv::circle(pixels, {280, 40}, 4, {255, 255, 255}, cv::FILLED); // something lies on this one
    auto boxes = service.find_k_best_matches_of_subimage(Screen(pixels), button);
    EXPECT_THAT(boxes, ElementsAre(BoundBox(30, 200, 90, 240, TarvikCoreElementLabels::SUB_IMAGE),
                                   BoundBox(250, 20, 310, 60, TarvikCoreElementLabels::SUB_IMAGE)));
    EXPECT_NEAR(boxes[0].score, 1, 1e-4);
    EXPECT_LT(boxes[1].score, boxes[0].score);
    // A threshold of 0.999 leaves out the copy with the spot on it.
    EXPECT_EQ(service.find_k_best_matches_of_subimage(Screen(pixels), button, 0.999).size(), 1u);
}

TEST_F(SubImage, FindsExactCopiesWhenNothingElseWillDo)
{
    // Noise makes every cut-out unlike its surroundings, so just one exact copy can exist. At a
    // threshold of 1, even a small rounding loss in the score would drop it.
    cv::randu(pixels, 0, 255);
    for (int size = 10; size < 100; size += 10) {
        Screen picture(pixels(cv::Rect(size, size, 2 * size, size)).clone());
        EXPECT_EQ(service.find_k_best_matches_of_subimage(Screen(pixels), picture, 1).size(), 1u) << size;
    }
}

TEST_F(SubImage, FindsThePictureAtAnotherDisplayScale)
{
    draw_button(pixels, {100, 100}, 1.5);
    auto boxes = service.find_k_best_matches_of_subimage(Screen(pixels), button);
    ASSERT_EQ(boxes.size(), 1u);
    // On 90 by 60 pixels, a shift of one column still gives 5340 / 5460, about 0.98.
    EXPECT_GT(boxes[0].iou(Area(100, 100, 190, 160)), 0.95) << "the place of what was found";
}

TEST_F(SubImage, FindsNothingWhereNothingIs)
{
    EXPECT_TRUE(service.find_k_best_matches_of_subimage(Screen(pixels), button).empty());
    cv::circle(pixels, {200, 150}, 60, {0, 0, 0}, 3);
    EXPECT_TRUE(service.find_k_best_matches_of_subimage(Screen(pixels), button).empty());

    // Scaled down, the thin line can vanish; what remains is plain and would match everywhere.
    cv::Mat framed(100, 100, CV_8UC3, cv::Scalar(255, 255, 255));
    cv::line(framed, {51, 0}, {51, 99}, {0, 0, 0});
    EXPECT_TRUE(service.find_k_best_matches_of_subimage(Screen(pixels), Screen(framed)).empty());

    // Longer than the screen once it is enlarged.
    cv::Mat strip(8, 390, CV_8UC3, cv::Scalar(255, 255, 255));
    cv::line(strip, {0, 7}, {389, 0}, {0, 0, 0});
    EXPECT_TRUE(service.find_k_best_matches_of_subimage(Screen(pixels), Screen(strip)).empty());
}

TEST_F(SubImage, RefusesPicturesThatCannotBeFound)
{
    // One column too wide, one row too high, and both.
    for (cv::Size size : {cv::Size(401, 10), cv::Size(10, 301), cv::Size(500, 400)}) {
        cv::Mat large(size, CV_8UC3);
        cv::randu(large, 0, 255);
        EXPECT_THROW(service.find_k_best_matches_of_subimage(Screen(pixels), Screen(large)), ImageError);
    }

    // A cut-out of 20 by 20 repeats every 4 columns and on every row, which makes 96 * 281 = 26976
    // places.
    for (int x = 0; x < pixels.cols; x += 4)
        cv::line(pixels, {x, 0}, {x, pixels.rows}, {0, 0, 0});
    for (const cv::Mat& picture : {pixels(cv::Rect(0, 0, 20, 20)).clone(), // stripes like all the others
                                   cv::Mat(299, 399, CV_8UC3, cv::Scalar(9, 9, 9))})
        try {
            service.find_k_best_matches_of_subimage(Screen(pixels), Screen(picture));
            ADD_FAILURE();
        } catch (const TooManyElementsError& error) {
            // Reached through a catch because the count and the text of the error matter too, not
            // just its type.
            EXPECT_GT(error.number_of_elements(), 1000);
            EXPECT_EQ(error.message(), "Too many matches were found when searching for custom elements.The "
                                       "search has been stopped for performance reasons.This is most likely "
                                       "a result of an improper template to search for.");
        }
}

}
}
