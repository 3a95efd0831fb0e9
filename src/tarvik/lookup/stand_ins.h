#pragma once

#include "tarvik/device/standing.h"
#include "tarvik/lookup/elements.h"

#include <vector>

namespace tarvik {

// Whether the target lets a text be the caption of a control that was not recognised.
bool may_stand_for(const InternalElement& element, const Standing& text);

// Of texts that were found for a control which was not recognised, those that may be its caption: they say
// the same, and are nothing else, such as an entry of a list or what a field holds.
std::vector<BoundBox> only_captions(std::vector<BoundBox> texts, const std::vector<Standing>& standing,
                                    const InternalElement& element, const ElementSearch& elements,
                                    const Screen& screen);

}
