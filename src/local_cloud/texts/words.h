#pragma once

#include "local_cloud/texts/finding.h"
#include "local_cloud/texts/line_reader.h"
#include "local_cloud/texts/text_lines.h"

namespace tarvik::local_cloud {

// The words of a line with their boxes. Every character that is no letter or digit is a word of its own,
// as searches compare texts. All words of a line are as high as the line: searches put words together
// whose tops agree, and a word keeps its place when its neighbour changes.
// `drawn` is the line's picture.
std::vector<Finding> words_of(const std::vector<Letter>& letters, const TextLine& line, const cv::Mat& drawn);

}
