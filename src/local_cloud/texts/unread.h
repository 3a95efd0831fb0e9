#pragma once

#include "local_cloud/texts/finding.h"
#include "local_cloud/texts/text_lines.h"

namespace tarvik::local_cloud {

// The blots beside the numbers of a line that stand there like another digit, but belong to no text: taken
// for a part of a frame, or on a ground of their own. `read` marks those of all texts.
std::vector<int> unread_digits(const TextLine& line, const std::vector<Finding>& words, const Ink& ink,
                               const std::vector<bool>& read);

}
