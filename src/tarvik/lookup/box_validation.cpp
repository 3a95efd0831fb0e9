#include "tarvik/lookup/box_validation.h"

#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

using enum TarvikCoreElementLabels;

constexpr double MOST_CHANGED = 0.05; // of the box
constexpr TarvikCoreElementLabels WITH_CURSOR[] = {TEXT_ELEMENT, BUTTON_ELEMENT, TEXT_AREA_ELEMENT,
                                                   INPUT_ELEMENT};

// The differences modulo 256, so that each pixel that changed clearly gives a grey above 0.
cv::Mat changed_pixels(const cv::Mat& before, const cv::Mat& now)
{
    cv::Mat difference(before.size(), before.type());
    for (int y = 0; y < before.rows; ++y)
        std::transform(before.ptr(y), before.ptr(y) + before.cols * before.channels(), now.ptr(y),
                       difference.ptr(y),
                       [](std::uint8_t a, std::uint8_t b) { return static_cast<std::uint8_t>(a - b); });
    cv::Mat grey;
    cv::cvtColor(difference, grey, cv::COLOR_BGR2GRAY);
    return grey != 0;
}

bool is_noise(const cv::Mat& before, const cv::Mat& now, const cv::Mat& changed)
{
    cv::Mat difference, barely_differs;
    cv::absdiff(before, now, difference);
    cv::inRange(difference, cv::Scalar(0, 0, 0), cv::Scalar(1, 1, 1), barely_differs);
    return cv::countNonZero(changed & ~barely_differs) == 0;
}

// One solid bar that is not wider than high.
bool is_cursor(const cv::Mat& changed, int changed_count)
{
    cv::Rect bar = cv::boundingRect(changed);
    return changed_count == bar.area() && bar.width <= bar.height;
}

}

BoxValidation validate_box(const Screen& reference, const Screen& verification, const BoundBox& box)
{
    cv::Mat before = crop_image(reference.image(), box), now = crop_image(verification.image(), box);
    if (before.size() != now.size())
        return {false, "The screen has changed its size"};
    if (before.empty() || cv::norm(before, now, cv::NORM_INF) == 0)
        return {};
    if (std::ranges::find(WITH_CURSOR, box.label) == std::end(WITH_CURSOR))
        return {false, "Invalid label " + enum_text(box.label)};

    cv::Mat changed = changed_pixels(before, now);
    int count = cv::countNonZero(changed);
    if (count > MOST_CHANGED * static_cast<double>(changed.total()))
        return {false, "Difference >5% of the image"};
    if (count == 0 || is_noise(before, now, changed) || is_cursor(changed, count))
        return {};
    return {false, "With a cursor"};
}

bool validate_boxes(const Screen& reference, const Screen& verification, const std::vector<BoundBox>& boxes)
{
    return std::ranges::all_of(
        boxes, [&](const BoundBox& box) { return validate_box(reference, verification, box).is_valid; });
}

}
