#pragma once

#include "tarvik/recognition/ui_group.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace tarvik {

using TextsWithBoxes = std::vector<std::pair<std::string, const BoundBox*>>;
using SameWord = std::function<bool(const std::string& wanted, const std::string& found)>;

// The words of a phrase among the texts of one group, once for each place where it stands. Its first word
// must be there as it is; any later word of the texts may be several of the phrase, joined by recognition.
std::vector<std::vector<BoundBox>> find_phrase(const std::vector<std::string>& phrase,
                                               const TextsWithBoxes& texts, const SameWord& same_word);

}
