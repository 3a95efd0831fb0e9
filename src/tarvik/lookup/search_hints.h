#pragma once

#include "tarvik/logging/adapter.h"
#include "tarvik/recognition/ui_group.h"
#include "tarvik/search/search_object.h"

#include <vector>

// What the log tells beside a failed search, so that the user sees what to change.
namespace tarvik {

// For each searched text that none of the texts holds: the one that is most like it, if any.
void log_nearest_texts(const TarvikLoggerAdapter& logger, const std::vector<SearchTarget>& searched,
                       const std::vector<UIGroupPtr>& texts, const Screen& screen);

// Throws TooManyElementsError. The log shows the boxes with their numbers.
[[noreturn]] void refuse_many(const TarvikLoggerAdapter& logger, const SearchTarget& searched,
                              std::vector<BoundBox> found, const Screen& screen);

}
