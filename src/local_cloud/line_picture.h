#pragma once

#include "local_cloud/text_lines.h"

namespace tarvik::local_cloud {

// A text line as the reader likes it: black on white whatever its colours were, at one height.
struct LinePicture
{
    cv::Mat image; // CV_8U
    cv::Rect from; // the piece of the screen that it shows
    double scale = 1;

    double column_on_screen(int column) const { return from.x + (column - FRAME) / scale; }

    static constexpr int FRAME = 4; // white pixels around the piece
};

// What is drawn in the piece, from 0 where the ground is bare to 255.
cv::Mat drawing(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& piece, int ground);

LinePicture line_picture(const cv::Mat& picture, const FlatAreas& flat, const TextLine& line);

}
