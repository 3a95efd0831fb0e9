#pragma once

#include <opencv2/core/mat.hpp>
#include <optional>

namespace tarvik::local_cloud {

// A drawing without its ground.
struct CutOut
{
    cv::Rect box;
    cv::Mat drawn; // white on black
};

// How much a piece stands out from a ground, from 0 to 255.
cv::Mat drawn_on(const cv::Vec3b& ground, const cv::Mat& piece);

// The whole drawing that a piece belongs to: what touches it, or is as close as the parts of an icon. Nothing
// when that goes on far beyond the piece.
std::optional<CutOut> cut_out_around(const cv::Mat& picture, const cv::Rect& piece);

}
