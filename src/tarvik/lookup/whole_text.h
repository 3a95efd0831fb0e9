#pragma once

#include "tarvik/logging/adapter.h"
#include "tarvik/search/search_object.h"

#include <string>
#include <vector>

// A search also finds words inside a longer text and texts that are merely similar. What differs from the
// searched text is noted on the found box, for the order of the results and for the log.
namespace tarvik {

enum class Likeness // of the whole text that was found with the one that was searched
{
    whole,
    part, // it holds more than that
    similar,
};

void note_likeness(BoundBox& box, Likeness likeness, const std::vector<std::string>& whole_texts);
void take_likeness(BoundBox& field, const BoundBox& label); // of the text that names the field
Likeness likeness_of(const BoundBox& box);
std::string whole_text_of(const BoundBox& box);
inline bool is_whole(const BoundBox& box)
{
    return likeness_of(box) == Likeness::whole;
}

std::vector<BoundBox> only_whole_if_any(std::vector<BoundBox> boxes);
std::vector<BoundBox> whole_first(std::vector<BoundBox> boxes); // otherwise in the same order

// Names the whole text of the first box where it differs from what was asked for. Who only looks at it may
// well have meant a part of a line; who acts on it is warned.
void log_other_text(const TarvikLoggerAdapter& logger, const SearchTarget& searched,
                    const std::vector<BoundBox>& found, bool is_acted_on = false);
void log_other_texts(const TarvikLoggerAdapter& logger, const std::vector<SearchTarget>& searched,
                     const std::vector<std::vector<BoundBox>>& found, bool is_acted_on = false);

}
