#include "tarvik/image/caption.h"
#include "tarvik/image/draw_boxes.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

using namespace tarvik;
using Label = TarvikCoreElementLabels;

namespace {

const cv::Mat WHITE(120, 300, CV_8UC3, cv::Scalar::all(255));

int caption_width(const cv::Mat& drawn, const BoundBox& box) // of the coloured bar above it
{
    int x = box.x_min;
    while (drawn.at<cv::Vec3b>(box.y_min - 1, x) != cv::Vec3b(255, 255, 255))
        ++x;
    return x - box.x_min;
}

}

TEST(DrawBoxes, labels_have_fixed_colours)
{
    EXPECT_EQ(get_label_color(Label::DEFAULT), (std::array{204, 71, 71}));
    EXPECT_EQ(get_label_color(Label::TEXT_ELEMENT), (std::array{71, 159, 204}));
    EXPECT_EQ(get_label_color(Label::BUTTON_ELEMENT), (std::array{71, 115, 204}));
}

TEST(DrawBoxes, outlines_and_captions_a_copy)
{
    BoundBox box(20, 40, 80, 70, Label::BUTTON_ELEMENT);
    cv::Mat outlined = draw_boxes(WHITE, {box}, {.no_text = true});
    EXPECT_EQ(outlined.at<cv::Vec3b>(70, 80), cv::Vec3b(71, 115, 204));
    EXPECT_EQ(outlined.at<cv::Vec3b>(39, 20), cv::Vec3b(255, 255, 255));
    EXPECT_EQ(cv::countNonZero(WHITE.reshape(1) != 255), 0);

    EXPECT_EQ(draw_boxes(WHITE, {}).data, WHITE.data);
}

TEST(DrawBoxes, captions_tell_the_text_else_the_kind)
{
    BoundBox text(20, 40, 80, 70, Label::TEXT_ELEMENT);
    text.text = "Žluťoučký  kůň";
    BoundBox checked(20, 40, 80, 70, Label::CHECK_BOX_ELEMENT);
    checked.icon_info = IconInfo{IconCategory::CHECK, 1.0};
    BoundBox unknown(20, 40, 80, 70, Label::CHECK_BOX_ELEMENT);

    struct Case
    {
        BoundBox box;
        BoxCaptions captions;
        std::string expected;
    };
    for (const auto& [box, captions, expected] : {
             Case{text, {.normalized_text = false}, "Žluťoučký  kůň"},
             Case{text, {}, text.normalized_text()},
             Case{text, {.draw_text = false}, "text"},
             Case{checked, {}, "CHECK-True"},
             Case{unknown, {}, "UNKNOWN"},
         })
        EXPECT_EQ(caption_width(draw_boxes(WHITE, {box}, captions), box), caption_size(expected, 12).width)
            << expected;
}

TEST(DrawBoxes, boxes_at_and_beyond_the_border_are_cut)
{
    BoundBox mask(-10, -5, 400, 200, Label::SCREEN_MASK);
    EXPECT_EQ(draw_boxes(WHITE, {mask}).size(), WHITE.size());
}
