#pragma once

#include "local_cloud/ink.h"

#include <vector>

namespace tarvik::local_cloud {

// Blots that stand side by side like the letters of a text. A row of a table gives one for each cell.
struct TextLine
{
    cv::Rect box;
    std::vector<int> blots;
    int ground = -1;
};

// Where the blots of the line are. An underline, a cursor or a frame may lie in its box too.
cv::Mat mask_of(const TextLine& line, const Ink& ink);

// `taken` marks blots that are known to be something else.
std::vector<TextLine> find_text_lines(const Ink& ink, const std::vector<bool>& taken);

}
