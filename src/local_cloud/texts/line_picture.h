#pragma once

#include "local_cloud/texts/text_lines.h"

namespace tarvik::local_cloud {

// What is drawn in the piece, from 0 where the ground is bare to 255.
cv::Mat drawing(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& piece, int ground);

// Words of one line may have several colours: the strongest pixel nearby counts as full, unless it is fainter
// than any text.
cv::Mat at_full_strength(const cv::Mat& strength, float faintest);

// A line of text with its picture: what is drawn of it alone, without the border or the cursor that may stand
// in its box.
struct DrawnLine
{
    TextLine line;
    cv::Mat drawn;
};

DrawnLine draw_line(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink, TextLine line);

}
