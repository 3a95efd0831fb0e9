/*
 * Finds the tax id and the IČO of one party, using whichever of the two is already known. With an
 * IČO, the tax id is first sought as "CZ" and that number, and otherwise beside its keywords. The
 * IČO search starts from the tax id, looking for the same digits in line with it and for a number
 * beside the IČO keywords, in an order that depends on the country. While values beside keywords
 * are sought, the numbers of other fields are masked, so that one party does not get the number of
 * the other.
 */
#include "tarvik/geometry/distance.h"
#include "tarvik/invoice/manual/finders.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

const TableAnchor NEAR_COLUMN = TableAnchor::LEFT | TableAnchor::THRESHOLD;

bool begins_with_state(const std::string& tax_id)
{
    // A text shorter than two characters is simply no known code; substr does not throw here.
    return std::ranges::find(KNOWN_STATE_CODES, tax_id.substr(0, 2)) != KNOWN_STATE_CODES.end();
}

std::string escaped(const std::string& text) // to be found as it stands
{
    // Puts a backslash before each character with a meaning in a pattern: "12.3" becomes "12\.3",
    // whose point no longer fits just any character.
    std::string pattern;
    for (char c : text) {
        if (std::string_view(R"(\^$.|?*+()[]{}-/)").find(c) != std::string_view::npos)
            pattern += '\\';
        pattern += c;
    }
    return pattern;
}

// A Czech tax id is the IČO behind "CZ". It stands in the upper half of the page.
TextField czech_tax_id(const PageSearch& pages, const std::string& ico)
{
    // The page has to be set before the area, because its width and height are read from the
    // current page. The lower limit of 1 keeps the area from being empty.
    pages.set_page(0);
    SettingScope upper_half = pages.within({0, 0, pages.page_width(), std::max(pages.page_height() / 2, 1)});
    auto box = one_box(pages.all_if_any({RegexText("^(CZ\\s?" + escaped(ico) + ")$", 0)}));
    if (!box || !box->regex_match)
        return {};
    return {without_spaces(group_1(*box)), *box, 0};
}

// What stands beside the keywords and is none of the others.
Boxes beside_keywords(const PageSearch& pages, const Boxes& keywords, const SearchTarget& value)
{
    // A value near two keywords comes back twice; the callers have to bear that.
    Boxes found;
    for (const BoundBox& keyword : keywords)
        for (BoundBox& box : pages.all_if_any({PageSearch::right_or_below(value, keyword, NEAR_COLUMN)}))
            found.push_back(std::move(box));
    return found;
}

TextField tax_id_by_keyword(const PageSearch& pages, const std::vector<TextField>& others)
{
    if (pages.keywords().tax_id.empty())
        return {};
    pages.set_page(0);
    // The keywords are located before the masks go on, so a mask cannot hide a label.
    Boxes keywords = pages.all(keyword_objects(pages.keywords().tax_id));
    auto hidden = pages.hiding(places_of(others), "__tax_id_mask");
    // Starts with the values of the other fields, because the same number may be printed again
    // where no mask covers it. Texts met in the loop are added too, so a tax id found beside two
    // keywords counts once.
    std::vector<std::string> known;
    for (const TextField& other : others)
        known.push_back(without_spaces(text_of(other)));
    Boxes candidates;
    for (const BoundBox& box : beside_keywords(pages, keywords, any_pattern(regex_keywords::TAX_ID))) {
        std::string text = without_spaces(box.text);
        if (std::ranges::find(known, text) != known.end())
            continue;
        known.push_back(text);
        if (begins_with_state(text))
            candidates.push_back(box);
    }
    // Two different ids leave open which one belongs to this party, so the field stays empty
    // rather than take a guess.
    if (candidates.size() != 1) {
        logger_of_finder("TaxIdFinder").debug(fmt::format("{} tax ID boxes found", candidates.size()));
        return {};
    }
    return {without_spaces(candidates[0].text), candidates[0], 0};
}

const BoundBox* nearest(const Boxes& boxes, auto distance)
{
    // The pointer leads into the given list, which must outlive it. An empty list gives null.
    auto best = std::ranges::min_element(boxes, {}, distance);
    return best == boxes.end() ? nullptr : &*best;
}

// The number itself, in the row or column of the tax id.
TextField ico_by_value(const PageSearch& pages, const TextField& tax_id, const std::string& ico)
{
    if (ico.empty())
        return {};
    Boxes found = pages.all({Text(ico, FindMethod::EQUAL)});
    Point place = tax_id.bound_box->center_point();
    // Takes the smaller of the two offsets, so being in line counts more than being close: a
    // number 300 to the right and 2 lower scores 2 and beats one that is 40 and 30 away.
    const BoundBox* box = nearest(found, [&](const BoundBox& candidate) {
        Point apart = candidate.center_point() - place;
        return std::min(std::abs(apart.x), std::abs(apart.y));
    });
    return box ? TextField{ico, *box, tax_id.page_index} : TextField();
}

TextField ico_by_keyword(const PageSearch& pages, const TextField& tax_id,
                         const std::vector<TextField>& others)
{
    Boxes keywords =
        pages.keywords().ico.empty() ? Boxes() : pages.all(keyword_objects(pages.keywords().ico));
    if (keywords.empty()) {
        logger_of_finder("ICOFinder").debug("Keywords not found");
        return {};
    }
    auto hidden = pages.hiding(places_of(others), "__ico_mask");
    Boxes found = beside_keywords(pages, keywords, any_pattern(regex_keywords::ICO));
    // Here plain distance decides, since the candidates already stand beside a keyword.
    const BoundBox* box = nearest(found, [&](const BoundBox& candidate) {
        return calculate_distance(candidate.center_point(), tax_id.bound_box->center_point());
    });
    return box && box->regex_match ? TextField{without_spaces(group_1(*box)), *box, tax_id.page_index}
                                   : TextField();
}

}

TextField find_tax_id(const PageSearch& pages, const TextField& ico, const std::vector<TextField>& others)
{
    return pages.run("TaxIdFinder", [&] {
        TextField found = has_text(ico) ? czech_tax_id(pages, *ico.value) : TextField();
        return found ? found : tax_id_by_keyword(pages, others);
    });
}

TextField find_ico(const PageSearch& pages, const TextField& tax_id, const TextField& id,
                   const std::vector<TextField>& others)
{
    return pages.run("ICOFinder", [&]() -> TextField {
        // Without a page there is no place to look at; the robot would take the last page.
        if (!has_text(tax_id) || tax_id.page_index < 0)
            return {};
        if (!begins_with_state(*tax_id.value)) {
            logger_of_finder("ICOFinder")
                .debug("Tax id does not begin with a known country code: " + *tax_id.value);
            return {};
        }
        pages.set_page(tax_id.page_index);
        // "CZ12345678" gives "12345678". The check of the country code above ensures that there
        // are two characters to cut.
        std::string ico = tax_id.value->substr(2);
        // When the party's id is that very number, its field is returned with its own place and no
        // search is needed.
        if (ico == id.value)
            return id;
        // Both searches below measure from this box.
        if (!tax_id.bound_box)
            return {};
        // Slovak tax ids are other numbers than the IČO, but may be found beside it.
        bool slovak = tax_id.value->starts_with("SK");
        // For a Slovak tax id the keyword goes first, as its digits are not expected to be the
        // IČO; for the others the digits go first. The second way runs only when the first finds
        // nothing.
        TextField first = slovak ? ico_by_keyword(pages, tax_id, others) : ico_by_value(pages, tax_id, ico);
        if (first)
            return first;
        return slovak ? ico_by_value(pages, tax_id, ico) : ico_by_keyword(pages, tax_id, others);
    });
}

}
