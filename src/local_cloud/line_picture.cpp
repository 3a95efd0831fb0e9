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

cv::Mat drawing(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& piece, int ground)
{
    cv::Vec3f bare = ground_colour(picture, flat, piece, ground);
    cv::Mat strength(piece.size(), CV_32F);
    for (int y = 0; y < strength.rows; ++y)
        for (int x = 0; x < strength.cols; ++x) {
            cv::Vec3f apart = cv::Vec3f(picture.at<cv::Vec3b>(piece.y + y, piece.x + x)) - bare;
            strength.at<float>(y, x) = std::abs(apart[0]) + std::abs(apart[1]) + std::abs(apart[2]);
        }

    // Words of one line may have several colours: the strongest pixel nearby counts as full.
    cv::Mat strongest, drawn(strength.size(), CV_8U);
    cv::reduce(strength, strongest, 0, cv::REDUCE_MAX);
    cv::dilate(strongest, strongest, cv::Mat::ones(1, 2 * piece.height + 1, CV_8U));
    for (int y = 0; y < drawn.rows; ++y)
        for (int x = 0; x < drawn.cols; ++x) {
            float full = std::max(FAINTEST_TEXT, strongest.at<float>(0, x));
            drawn.at<std::uint8_t>(y, x) =
                cv::saturate_cast<std::uint8_t>(255 * strength.at<float>(y, x) / full);
        }
    return drawn;
}

LinePicture line_picture(const cv::Mat& picture, const FlatAreas& flat, const TextLine& line)
{
    constexpr int frame = LinePicture::FRAME;
    LinePicture result;
    result.from = grown(line.box, MARGIN) & cv::Rect(0, 0, picture.cols, picture.rows);
    cv::Mat drawn = drawing(picture, flat, result.from, line.ground);
    cv::Mat grey(drawn.size(), CV_8U, cv::Scalar(255)); // without the field's border that may stand close
    cv::Rect text = line.box - result.from.tl();
    cv::Mat(255 - drawn(text)).copyTo(grey(text));
    result.scale = double(READING_HEIGHT) / grey.rows;
    cv::resize(grey, grey, {}, result.scale, result.scale, cv::INTER_CUBIC);
    cv::copyMakeBorder(grey, result.image, frame, frame, frame, frame, cv::BORDER_CONSTANT, cv::Scalar(255));
    return result;
}

}
