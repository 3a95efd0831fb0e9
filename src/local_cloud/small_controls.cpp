#include "local_cloud/small_controls.h"

#include "local_cloud/boxes.h"

#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

constexpr int GREATEST_BOX = 32;
constexpr int LEAST_CIRCLE = 11;
constexpr int CLEAR_STEP = 36; // between two colours that a person tells apart, over three channels

int difference(const cv::Vec3b& a, const cv::Vec3b& b)
{
    return std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]);
}

// A letter that looks like a box or a ring stands closer to the next letter than a control to its label.
bool is_letter_of_a_word(const cv::Rect& box, const Ink& ink)
{
    int close = std::max(2, box.height / 5);
    for (const Blot& blot : ink.blots) {
        int gap = -common_width(box, blot.box);
        if (gap >= 0 && gap <= close && 2 * blot.box.height >= box.height &&
            2 * common_height(box, blot.box) >= std::min(box.height, blot.box.height))
            return true;
    }
    return false;
}

// Each side of a drawn box is a line of one colour, apart from the corners; those of B, D or M are not.
bool has_straight_sides(const cv::Mat& picture, const cv::Rect& box)
{
    int corner = std::max(2, box.width / 4);
    cv::Vec3b colour = picture.at<cv::Vec3b>(box.y, centre(box).x);
    for (int i = corner; i < box.width - corner; ++i)
        for (cv::Point point : {cv::Point(box.x + i, box.y), cv::Point(box.x + i, bottom(box) - 1)})
            if (difference(picture.at<cv::Vec3b>(point), colour) > CLEAR_STEP)
                return false;
    colour = picture.at<cv::Vec3b>(centre(box).y, box.x);
    for (int i = corner; i < box.height - corner; ++i)
        for (cv::Point point : {cv::Point(box.x, box.y + i), cv::Point(right(box) - 1, box.y + i)})
            if (difference(picture.at<cv::Vec3b>(point), colour) > CLEAR_STEP)
                return false;
    return true;
}

// The share of the inside that differs from its most frequent colour.
double drawn_share(const cv::Mat& picture, const cv::Rect& box)
{
    int border = std::max(2, box.width / 6);
    cv::Rect inside = grown(box, -border);
    cv::Vec3b ground = picture.at<cv::Vec3b>(inside.tl());
    int drawn = 0;
    for (int y = inside.y; y < bottom(inside); ++y)
        for (int x = inside.x; x < right(inside); ++x)
            drawn += difference(picture.at<cv::Vec3b>(y, x), ground) > 2 * CLEAR_STEP;
    return double(drawn) / inside.area();
}

// Rings, or a dot in a ring: the same in all four directions, and not of one colour.
bool is_concentric(const cv::Mat& picture, const cv::Rect& box)
{
    cv::Point middle = centre(box);
    int radius = box.width / 2;
    cv::Vec3b inmost = picture.at<cv::Vec3b>(middle);
    bool changes = false;
    for (int i = 1; i <= (box.width - 1) / 2; ++i) {
        cv::Vec3b up = picture.at<cv::Vec3b>(middle.y - i, middle.x);
        changes = changes || difference(up, inmost) > 2 * CLEAR_STEP;
        if (i >= radius - 2)
            continue; // smoothing differs from side to side
        for (cv::Point step : {cv::Point(0, i), cv::Point(i, 0), cv::Point(-i, 0)})
            if (difference(picture.at<cv::Vec3b>(middle + step), up) > 6 * CLEAR_STEP)
                return false;
    }
    return changes;
}

bool is_toggle(const Shape& shape, const std::vector<Shape>& shapes)
{
    const cv::Rect& box = shape.box;
    if (box.height < 12 || box.height > 40 || 2 * box.width < 3 * box.height || box.width > 3 * box.height ||
        3 * shape.radius < box.height)
        return false;
    return std::any_of(shapes.begin(), shapes.end(), [&](const Shape& knob) {
        int to_end = std::min(knob.box.x - box.x, right(box) - right(knob.box));
        return contains(box, knob.box) && knob.is_circle() && 2 * knob.box.height >= box.height &&
               4 * to_end <= box.height;
    });
}

}

std::vector<Finding> find_small_controls(const cv::Mat& picture, const Ink& ink,
                                         const std::vector<Shape>& shapes)
{
    using Label = TarvikCoreElementLabels;
    std::vector<Finding> found;
    auto known = [&](const cv::Rect& box) {
        return std::any_of(found.begin(), found.end(),
                           [&](const Finding& other) { return (other.box & box).area() > 0; });
    };
    for (const Shape& shape : shapes)
        if (is_toggle(shape, shapes) && !known(shape.box))
            found.push_back({.label = Label::TOGGLE_ELEMENT, .box = shape.box});
    for (const Shape& shape : shapes) {
        const cv::Rect& box = shape.box;
        if (!shape.bordered || std::abs(box.width - box.height) > 1 || box.width > GREATEST_BOX || known(box))
            continue;
        if (shape.is_circle()) {
            if (box.width >= LEAST_CIRCLE && is_concentric(picture, box) && !is_letter_of_a_word(box, ink))
                found.push_back({.label = Label::RADIO_BUTTON_ELEMENT, .box = box});
        } else if (has_straight_sides(picture, box) && !is_letter_of_a_word(box, ink)) {
            bool checked = drawn_share(picture, box) > 0.08;
            found.push_back({.label = Label::CHECK_BOX_ELEMENT,
                             .box = box,
                             .icon = checked ? IconCategory::CHECK : IconCategory::SQUARE});
        }
    }
    return found;
}

}
