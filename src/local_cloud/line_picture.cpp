#include "local_cloud/line_picture.h"

#include "local_cloud/boxes.h"

#include <cstdlib>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr int MARGIN = 3;           // pixels of the screen around the text
constexpr int READING_HEIGHT = 36;  // what the recogniser's network takes in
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

LinePicture line_picture(const cv::Mat& picture, const FlatAreas& flat, const TextLine& line)
{
    LinePicture result;
    result.from = grown(line.box, MARGIN) & cv::Rect(0, 0, picture.cols, picture.rows);
    cv::Vec3f ground = ground_colour(picture, flat, result.from, line.ground);

    cv::Mat strength(result.from.size(), CV_32F);
    for (int y = 0; y < strength.rows; ++y)
        for (int x = 0; x < strength.cols; ++x) {
            cv::Vec3f apart = cv::Vec3f(picture.at<cv::Vec3b>(result.from.y + y, result.from.x + x)) - ground;
            strength.at<float>(y, x) = std::abs(apart[0]) + std::abs(apart[1]) + std::abs(apart[2]);
        }

    // Words of one line may have several colours: the darkest pixel nearby counts as black.
    cv::Mat strongest;
    cv::reduce(strength, strongest, 0, cv::REDUCE_MAX);
    cv::dilate(strongest, strongest, cv::Mat::ones(1, 2 * line.box.height + 1, CV_8U));
    cv::Mat grey(strength.size(), CV_8U);
    for (int y = 0; y < grey.rows; ++y)
        for (int x = 0; x < grey.cols; ++x) {
            float full = std::max(FAINTEST_TEXT, strongest.at<float>(0, x));
            grey.at<std::uint8_t>(y, x) =
                cv::saturate_cast<std::uint8_t>(255 - 255 * strength.at<float>(y, x) / full);
        }

    result.scale = double(READING_HEIGHT) / grey.rows;
    cv::resize(grey, grey, {}, result.scale, result.scale, cv::INTER_CUBIC);
    constexpr int frame = LinePicture::FRAME;
    cv::copyMakeBorder(grey, result.image, frame, frame, frame, frame, cv::BORDER_CONSTANT, cv::Scalar(255));
    result.from.x -= 0;
    return result;
}

}
