#pragma once

#include "local_cloud/finding.h"
#include "local_cloud/letters.h"

namespace tarvik::local_cloud {

// The words of a line with their boxes. Every character that is no letter or digit is a word of its own,
// as searches compare texts. All words of a line are as high as the line: searches put words together
// whose tops agree, and a word keeps its place when its neighbour changes.
std::vector<Finding> words_of(const std::vector<PlacedLetter>& letters, const TextLine& line);

}
