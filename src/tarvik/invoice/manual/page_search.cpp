/*
 * Gives the finders one way to search the robot's current page: words and patterns become search
 * targets, the robot's validation service looks for them, and the boxes come back as plain lists.
 * A finder sets the page first and may then narrow the search to an area or mask places, which
 * lasts as long as it holds the returned scope. The free functions build targets from lists, read
 * the value out of a found box and drop repeated finds. The robot is shared, so a page set by one
 * finder stays set for the next.
 */
#include "tarvik/invoice/manual/page_search.h"

#include "tarvik/base/text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/geometry/results.h"
#include "tarvik/lookup/cross_validation.h"
#include "tarvik/text/regex.h"

#include <algorithm>

namespace tarvik {

Logger& logger_of_finder(const std::string& name)
{
    return get_logger("modules.reader_v2.manual." + name);
}

PageSearch::PageSearch(PDFRobot& robot, Language language) : robot_(robot), language_(language) {}

// Not through the robot's `get`, which tells every search in the log: most keywords stand on no page.
Boxes PageSearch::search(const std::vector<SearchTarget>& objects, bool ignore_failures) const
{
    auto found = robot_.ser_fact()->cross_validation_service()->find_and_validate_search_objects_as_list(
        objects, {.ignore_search_object_exceptions = ignore_failures});
    return convert_get_result_to_list(found.boxes);
}

Boxes PageSearch::all(const std::vector<SearchTarget>& objects) const
{
    // One search per target, so that a missing keyword costs only its own result and the boxes of
    // the others are kept. Other errors pass through to run.
    Boxes found;
    for (const SearchTarget& object : objects) {
        try {
            for (BoundBox& box : search({object}, false))
                found.push_back(std::move(box));
        } catch (const IgnorableSearchObjectError&) { // it is not there
        }
    }
    return found;
}

Boxes PageSearch::all_if_any(const std::vector<SearchTarget>& objects) const
{
    return search(objects, true);
}

SearchTarget PageSearch::right_or_below(const SearchTarget& object, const BoundBox& keyword,
                                        TableAnchor column_alignment)
{
    return Or({OnTheRight(object, keyword, true, 0), Below(object, keyword, column_alignment, 0)});
}

SettingScope PageSearch::within(const Area& area) const
{
    // An area is cut before it is set: on a page 595 wide, one from 100 to 600 ends at 595. The
    // caller has to keep the scope in a named variable, or the area is undone at once.
    Area page(0, 0, page_width(), page_height());
    return SettingScope(
        robot_.set({.working_area = WorkingArea{.element = SearchTarget(area.intersection(page))}}));
}

std::unique_ptr<SettingScope> PageSearch::hiding(const std::vector<Area>& places,
                                                 const std::string& group) const
{
    // With nothing to hide the masks stay as they are and there is no scope to undo.
    if (places.empty())
        return nullptr;
    OneOrMany<MaskElement> masks;
    for (const Area& place : places)
        masks.push_back(Mask{.element = SearchTarget(place), .mask_group_name = group});
    return std::make_unique<SettingScope>(robot_.set({.masks = masks}));
}

std::optional<BoundBox> one_box(const Boxes& boxes)
{
    return convert_get_result_to_box(boxes);
}

std::vector<SearchTarget> keyword_objects(const std::vector<std::string>& keywords)
{
    std::vector<SearchTarget> objects;
    for (const std::string& keyword : keywords)
        objects.emplace_back(Text(keyword));
    return objects;
}

SearchTarget first_keyword(const std::vector<std::string>& keywords, std::optional<int> element_index)
{
    std::vector<SearchTarget> objects;
    for (const std::string& keyword : keywords)
        objects.emplace_back(Text(keyword, FindMethod::AUTO, element_index));
    return Or(std::move(objects));
}

SearchTarget any_pattern(const std::vector<std::string>& patterns, std::optional<int> element_index)
{
    std::vector<SearchTarget> objects;
    for (const std::string& pattern : patterns)
        objects.emplace_back(RegexText(pattern, element_index));
    return Or(std::move(objects));
}

std::string group_1(const BoundBox& box)
{
    // A box found by plain text has no match to read from.
    if (!box.regex_match)
        throw ValueError("Bound box does not contain 'regex_match'");
    return std::string(box.regex_match->group(1).value_or(""));
}

std::string without_spaces(const std::string& text)
{
    return replace_all(text, " ", "");
}

std::vector<Area> places_of(const std::vector<InvoiceField<std::string>>& fields)
{
    std::vector<Area> places;
    // A value without a box has no place on the page and is left out.
    for (const auto& field : fields)
        if (field && field.bound_box)
            places.push_back(*field.bound_box);
    return places;
}

Boxes deduplicate_boxes(const Boxes& boxes)
{
    Boxes kept;
    for (const BoundBox& box : boxes)
        if (std::ranges::find(kept, box) == kept.end())
            kept.push_back(box);
    return kept;
}

Boxes deduplicate_boxes_by_regex_match(const Boxes& boxes)
{
    // Keyed by the captured text, so a later box replaces an earlier one with the same text. The
    // map's own order says nothing about the page, hence the sorting at the end.
    Mapping<BoundBox> kept;
    for (const BoundBox& box : boxes)
        kept[group_1(box)] = box;
    Boxes result;
    for (const auto& [text, box] : kept)
        result.push_back(box);
    return in_reading_order(std::move(result));
}

}
