#include "local_cloud/texts/line_picture.h"

#include "local_cloud/pixels/boxes.h"

#include <algorithm>
#include <cstdlib>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr float FAINTEST_TEXT = 30; // difference to the ground, over three channels

// The mean colour of the ground inside the piece; gradients differ from place to place.
cv::Vec3f ground_colour(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& piece, int ground)
{
    cv::Vec3f sum;
    int count = 0;
    for (int y = piece.y; y < bottom(piece); ++y)
        for (int x = piece.x; x < right(piece); ++x)
            if (flat.at(x, y) == ground) {
                sum += picture.at<cv::Vec3b>(y, x);
                ++count;
            }
    return count > 0 ? sum / count : cv::Vec3f(picture.at<cv::Vec3b>(piece.tl()));
}

}

cv::Mat drawing(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& piece, int ground)
{
    cv::Vec3f bare = ground_colour(picture, flat, piece, ground);
    cv::Mat strength(piece.size(), CV_32F);
    for (int y = 0; y < strength.rows; ++y)
        for (int x = 0; x < strength.cols; ++x) {
            cv::Vec3f apart = cv::Vec3f(picture.at<cv::Vec3b>(piece.y + y, piece.x + x)) - bare;
            strength.at<float>(y, x) = std::abs(apart[0]) + std::abs(apart[1]) + std::abs(apart[2]);
        }

    return at_full_strength(strength, FAINTEST_TEXT);
}

cv::Mat at_full_strength(const cv::Mat& strength, float faintest)
{
    cv::Mat strongest, drawn(strength.size(), CV_8U);
    cv::reduce(strength, strongest, 0, cv::REDUCE_MAX);
    cv::dilate(strongest, strongest, cv::Mat::ones(1, 2 * strength.rows + 1, CV_8U));
    for (int y = 0; y < drawn.rows; ++y)
        for (int x = 0; x < drawn.cols; ++x) {
            float full = std::max(faintest, strongest.at<float>(0, x));
            drawn.at<std::uint8_t>(y, x) =
                cv::saturate_cast<std::uint8_t>(255 * strength.at<float>(y, x) / full);
        }
    return drawn;
}

namespace {

// On a gradient the ground is nowhere bare: takes away what all pixels of a row have in common.
void flatten(cv::Mat& drawn)
{
    constexpr int LEAST_HEIGHT = 8, FAINT = 8;
    if (drawn.rows < LEAST_HEIGHT || drawn.cols < 2 * drawn.rows)
        return;
    std::vector<int> common;
    for (int y = 0; y < drawn.rows; ++y) {
        std::vector<std::uint8_t> row(drawn.ptr(y), drawn.ptr(y) + drawn.cols);
        std::nth_element(row.begin(), row.begin() + row.size() / 5, row.end());
        common.push_back(row[row.size() / 5]);
    }
    if (5 * std::ranges::count_if(common, [](int least) { return least > FAINT; }) < 4 * drawn.rows)
        return;
    for (int y = 0; y < drawn.rows; ++y)
        drawn.row(y) -= common[y];
    cv::normalize(drawn, drawn, 0, 255, cv::NORM_MINMAX);
}

}

DrawnLine draw_line(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink, TextLine line)
{
    constexpr int FAINT = 40;
    cv::Mat drawn = drawing(picture, flat, line.box, line.ground) & mask_of(line, ink);
    // What shines through a bar from behind is no part of the text on it.
    std::erase_if(line.blots, [&](int blot) {
        cv::Rect box = ink.blots[blot].box - line.box.tl();
        return cv::norm(drawn(box), cv::NORM_INF) < FAINT;
    });
    cv::Rect text;
    for (int blot : line.blots)
        text |= ink.blots[blot].box;
    if (!text.empty() && text != line.box) {
        drawn = drawn(text - line.box.tl()).clone();
        line.box = text;
    }
    flatten(drawn);
    return {std::move(line), std::move(drawn)};
}

}
