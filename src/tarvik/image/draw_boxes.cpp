/*
 * Draws recognised elements onto a copy of a picture: an outline for each box, then a filled
 * caption above it. The colour depends only on the label, so boxes of one kind look alike in every
 * picture. Captions are measured first, and the size serves both for the coloured ground and for
 * the place of the text.
 */
#include "tarvik/image/draw_boxes.h"

#include "tarvik/image/caption.h"

#include <algorithm>
#include <cmath>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr int CAPTION_SIZE = 12, CORNER_SIZE = 9;

cv::Scalar color_of(const BoundBox& box)
{
    auto color = get_label_color(box.label);
    return cv::Scalar(color[0], color[1], color[2]);
}

std::string icon_caption(const BoundBox& box)
{
    std::string caption = enum_text(box.icon_info.value_or(IconInfo()).category);
    auto checked = box.checkbox_state();
    // A checkbox whose state is unknown shows its category alone.
    if (box.label == TarvikCoreElementLabels::CHECK_BOX_ELEMENT && checked)
        caption += *checked ? "-True" : "-False";
    return caption;
}

std::string caption_of(const BoundBox& box, const BoxCaptions& captions)
{
    // Recognised text wins over the kind of the element; an empty text falls back to the kind even
    // when text is wanted.
    if (captions.draw_text && !box.text.empty())
        return captions.normalized_text ? box.normalized_text() : box.text;
    switch (box.label) {
    case TarvikCoreElementLabels::ICON_ELEMENT:
    case TarvikCoreElementLabels::CHECK_BOX_ELEMENT:
    case TarvikCoreElementLabels::RADIO_BUTTON_ELEMENT:
        return icon_caption(box);
    default:
        return enum_text(box.label);
    }
}

void write_on_color(cv::Mat& image, const std::string& text, int font_size, cv::Rect place,
                    const cv::Scalar& color)
{
    cv::rectangle(image, place, color, cv::FILLED);
    write_caption(image, text, font_size, place.tl());
}

void write_corners(cv::Mat& image, const BoundBox& box)
{
    std::string first = box.upper_left_point().text_form(), last = box.bottom_right_point().text_form();
    cv::Size size = caption_size(last, CORNER_SIZE);
    write_on_color(image, first, CORNER_SIZE, {{box.x_min, box.y_min}, caption_size(first, CORNER_SIZE)},
                   color_of(box));
    // Placed by its own size, so that it ends at the lower right corner, while the first label
    // starts at the upper left one. Both thus lie inside the box if it is large enough.
    write_on_color(image, last, CORNER_SIZE, {{box.x_max - size.width, box.y_max - size.height}, size},
                   color_of(box));
}

}

std::array<int, 3> get_label_color(TarvikCoreElementLabels label)
{
    // The hues stand evenly on the colour wheel, in the order of the labels.
    constexpr double SATURATION = 0.65, VALUE = 0.8;
    // The wheel is 6 long, so with 12 labels the steps would be 0.5.
    double hue = 6.0 * static_cast<int>(label) / static_cast<double>(enum_type(label).members.size());
    // Converts from hue, saturation and value without cases for the six sectors. For hue 0, offset
    // 5 gives min(5, -1), clamped to 0, so 0.8 * 255 = 204; offsets 3 and 1 both give 1, so 0.8 *
    // 0.35 * 255 = 71 after cutting off the fraction.
    auto channel = [&](int offset) {
        double position = std::fmod(hue + offset, 6.0);
        double saturation = SATURATION * std::clamp(std::min(position, 4 - position), 0.0, 1.0);
        return static_cast<int>(VALUE * (1 - saturation) * 255);
    };
    return {channel(5), channel(3), channel(1)};
}

cv::Mat draw_boxes(const cv::Mat& image, const std::vector<BoundBox>& boxes, const BoxCaptions& captions)
{
    if (boxes.empty())
        return image;
    // Copying a cv::Mat shares its pixels; without the clone the caller's picture would be drawn
    // on.
    cv::Mat drawn = image.clone();
    // All outlines come before the first caption, so that no outline of a later box runs through a
    // caption.
    for (const BoundBox& box : boxes)
        cv::rectangle(drawn, {box.x_min, box.y_min}, {box.x_max, box.y_max}, color_of(box));
    if (captions.no_text)
        return drawn;
    for (const BoundBox& box : boxes) {
        std::string caption = caption_of(box, captions);
        cv::Size size = caption_size(caption, CAPTION_SIZE);
        // The caption stands on the upper edge: with y_min 100 and a height of 14 it starts at 86.
        // What rises above the picture is cut off.
        write_on_color(drawn, caption, CAPTION_SIZE, {{box.x_min, box.y_min - size.height}, size},
                       color_of(box));
        if (box.label == TarvikCoreElementLabels::SCREEN_MASK)
            write_corners(drawn, box);
    }
    return drawn;
}

}
