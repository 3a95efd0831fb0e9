#pragma once

#include "local_cloud/texts/line_reader.h"

namespace tarvik::local_cloud {

// A letter where it stands in the picture of its line.
struct PlacedLetter : Letter
{
    int begin = 0, end = 0; // columns
};

std::vector<PlacedLetter> place_letters(const std::vector<Letter>& letters, const cv::Mat& drawn);

}
