/*
 * Cuts the drawing that a piece of a picture belongs to away from its background. The colour of
 * one pixel just outside the piece serves as ground, and drawn_on turns the surroundings into
 * strengths against it. Blobs of strong pixels under the piece are then joined, first generously
 * and then tightly, until the result ends within the part that was looked at.
 */
#include "local_cloud/controls/cut_out.h"

#include "local_cloud/pixels/boxes.h"

#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {

cv::Mat drawn_on(const cv::Vec3b& ground, const cv::Mat& piece)
{
    cv::Mat strength(piece.size(), CV_32F), drawn;
    for (int y = 0; y < piece.rows; ++y)
        for (int x = 0; x < piece.cols; ++x)
            strength.at<float>(y, x) = static_cast<float>(
                cv::norm(cv::Vec3i(piece.at<cv::Vec3b>(y, x)) - cv::Vec3i(ground), cv::NORM_L1));
    // The strongest pixel becomes 255; the floor of 1 avoids a division by zero when the piece is
    // all ground.
    strength.convertTo(drawn, CV_8U, 255 / std::max(1.0, cv::norm(strength, cv::NORM_INF)));
    return drawn;
}

std::optional<CutOut> cut_out_around(const cv::Mat& picture, const cv::Rect& piece)
{
    constexpr int FAINT = 50, BESIDE = 2;
    const cv::Rect screen({}, picture.size()),
        seen = grown(piece, std::max(piece.width, piece.height)) & screen, place = piece - seen.tl();
    const cv::Point beside = piece.tl() - cv::Point(BESIDE, BESIDE);
    if (!screen.contains(beside))
        return {};
    const cv::Mat drawn = drawn_on(picture.at<cv::Vec3b>(beside), picture(seen)), ink = drawn > FAINT;
    // A piece of 24 by 24 gives 4, so parts up to 8 pixels apart join at first, and up to 2 in the
    // second try.
    const int far = 1 + std::min(piece.width, piece.height) / 8; // from the head of a person to the rest
    for (int reach : {far, 1}) {                                 // others may stand as close
        cv::Mat near, labels, own = cv::Mat::zeros(seen.size(), CV_8U);
        cv::dilate(ink, near, cv::Mat::ones(2 * reach + 1, 2 * reach + 1, CV_8U));
        cv::connectedComponents(near, labels, 8, CV_32S);
        for (int y = place.y; y < bottom(place); ++y)
            for (int x = place.x; x < right(place); ++x)
                if (const int label = labels.at<int>(y, x); label > 0 && own.at<std::uint8_t>(y, x) == 0)
                    own.setTo(255, labels == label);
        // The labels came from widened ink, so the widening is taken off again before the box is
        // measured.
        own &= ink;
        const cv::Rect box = cv::boundingRect(own);
        if (!box.empty() && contains(grown({{}, seen.size()}, -1), box))
            return CutOut{box + seen.tl(), drawn(box) & own(box)};
    }
    return {};
}

}
