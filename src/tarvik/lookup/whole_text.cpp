/*
 * Notes in a box's extra data that its text is only a part of a longer one or merely similar to
 * the searched one, and uses these notes to filter, order and log boxes. A box without a note
 * counts as whole, so note_likeness has to run before the notes are of use, and take_likeness
 * passes them on.
 */
#include "tarvik/lookup/whole_text.h"

#include <algorithm>
#include <fmt/format.h>
#include <functional>

namespace tarvik {

namespace {

// In the extra data of a box.
constexpr std::string_view WHOLE_TEXT = "whole_text";
constexpr std::string_view IS_SIMILAR = "is_similar";

}

void note_likeness(BoundBox& box, Likeness likeness, const std::vector<std::string>& whole_texts)
{
    if (likeness == Likeness::whole || whole_texts.empty())
        return;
    // Prefers the first text that contains the box's own. A misread text may be in none, and then
    // the first one serves.
    auto holds_found_text = [&](const std::string& text) { return text.find(box.text) != std::string::npos; };
    auto whole = std::ranges::find_if(whole_texts, holds_found_text);
    box.extra_data.set(WHOLE_TEXT, whole == whole_texts.end() ? whole_texts.front() : *whole);
    if (likeness == Likeness::similar)
        box.extra_data.set(IS_SIMILAR, true);
}

void take_likeness(BoundBox& field, const BoundBox& label)
{
    // Copies only the notes that the label has; those already on the field are not removed.
    for (std::string_view key : {WHOLE_TEXT, IS_SIMILAR})
        if (auto* value = label.extra_data.find(key))
            field.extra_data.set(key, *value);
}

Likeness likeness_of(const BoundBox& box)
{
    // The similarity note counts only together with the whole text.
    if (!box.extra_data.contains(WHOLE_TEXT))
        return Likeness::whole;
    return box.extra_data.contains(IS_SIMILAR) ? Likeness::similar : Likeness::part;
}

std::vector<BoundBox> only_whole_if_any(std::vector<BoundBox> boxes)
{
    // If none is whole, all stay, so the result is empty only for an empty input.
    if (std::ranges::any_of(boxes, is_whole))
        std::erase_if(boxes, std::not_fn(is_whole));
    return boxes;
}

std::string whole_text_of(const BoundBox& box)
{
    const Value* whole = box.extra_data.find(WHOLE_TEXT);
    return whole ? whole->as_text() : box.text;
}

std::vector<BoundBox> whole_first(std::vector<BoundBox> boxes)
{
    // Stable, so that the order found before holds within both parts.
    std::ranges::stable_partition(boxes, is_whole);
    return boxes;
}

void log_other_text(const TarvikLoggerAdapter& logger, const SearchTarget& searched,
                    const std::vector<BoundBox>& found, bool is_acted_on)
{
    // Only the first box matters. A search for an area has no text that could differ.
    if (searched.area() || found.empty() || is_whole(found.front()))
        return;
    bool is_similar = likeness_of(found.front()) == Likeness::similar;
    // A longer text that is only looked at is worth no warning; a similar one always is.
    logger.log(is_similar || is_acted_on ? log_level::WARNING : log_level::INFO,
               fmt::format("\t-> {} was {} '{}'", searched.text_form(),
                           is_similar ? "not found, but the similar text" : "found in the longer text",
                           whole_text_of(found.front())));
}

void log_other_texts(const TarvikLoggerAdapter& logger, const std::vector<SearchTarget>& searched,
                     const std::vector<std::vector<BoundBox>>& found, bool is_acted_on)
{
    // Searched targets and results are paired by position; a surplus in either list is ignored.
    for (std::size_t i = 0; i < std::min(searched.size(), found.size()); ++i)
        log_other_text(logger, searched[i], found[i], is_acted_on);
}

}
