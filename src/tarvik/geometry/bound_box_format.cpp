/*
 * Prints boxes as nested text, without the texts in places that are hidden at the time. The
 * formatter reads its specification once, then descends through the word boxes, counting the depth
 * down and the level up. A list of places per thread decides whether a box is printed as it is or
 * from a stripped copy; HiddenTexts swaps that list.
 */
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/hidden_texts.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

namespace tarvik {

namespace {

thread_local std::vector<Area> hidden_places;

class BoxFormatter
{
public:
    explicit BoxFormatter(std::string_view specification)
    {
        std::string depth;
        for (char c : specification) {
            if (c == 'p')
                pretty_ = true;
            else if (c == 'd')
                detailed_ = true;
            else
                depth += c;
        }
        // '-1pd' gives depth -1 with both flags set; a depth that cannot be read counts as 0.
        depth_ = number_from<int>(depth).value_or(0);
    }

    std::string text(const BoundBox& box) const { return text(box, depth_, 0); }

private:
    std::string text(const BoundBox& box, int depth, int level) const
    {
        std::string text = "<BoundBox " + (detailed_ ? all_fields(box) : main_fields(box));
        // Counting down from a negative depth moves away from 0, so all levels are printed.
        if (depth == 0)
            return text + " .../>";
        if (box.text_boxes.empty())
            return text + "/>";
        for (const BoundBox& inner : box.text_boxes)
            text += "\n" + indent(level + 1) + this->text(inner, depth - 1, level + 1);
        return text + "\n" + indent(level) + "/>";
    }

    std::string indent(int level) const
    {
        // Without 'p', level 1 stands flush left and level 2 gets 4 blanks. The max keeps level 0
        // from a negative count, which would become a huge size.
        return std::string(4 * static_cast<std::size_t>(pretty_ ? level : std::max(0, level - 1)), ' ');
    }

    static std::string all_fields(const BoundBox& box)
    {
        return fmt::format("x_min={} y_min={} x_max={} y_max={} label={} text={} text_type={}", box.x_min,
                           box.y_min, box.x_max, box.y_max, enum_text(box.label), box.text, box.text_type);
    }

    static std::string main_fields(const BoundBox& box)
    {
        return fmt::format("{} [{}, {}],[{}, {}] '{}'", ascii_upper(enum_text(box.label)), box.x_min,
                           box.y_min, box.x_max, box.y_max, box.text);
    }

    int depth_ = 0;
    bool pretty_ = false;
    bool detailed_ = false;
};

}

std::string BoundBox::format(std::string_view specification) const
{
    const BoxFormatter formatter(specification);
    return hidden_places.empty() ? formatter.text(*this)
                                 : formatter.text(without_texts(*this, hidden_places));
}

HiddenTexts::HiddenTexts(std::vector<Area> places) : former_(std::exchange(hidden_places, std::move(places)))
{
}

HiddenTexts::~HiddenTexts()
{
    // Nested objects must end in reverse order and on the thread that made them, or the wrong list
    // is put back.
    hidden_places = former_;
}

BoundBox without_texts(BoundBox box, const std::vector<Area>& places)
{
    if (std::ranges::any_of(places, [&](const Area& place) { return box.overlap(place).has_value(); })) {
        box.text.clear();
        box.regex_match = nullptr;
        // Inner boxes are tested one by one, so words beside the place keep their text.
        box.text_boxes = without_texts(std::move(box.text_boxes), places);
    }
    return box;
}

std::vector<BoundBox> without_texts(std::vector<BoundBox> boxes, const std::vector<Area>& places)
{
    for (BoundBox& box : boxes)
        box = without_texts(std::move(box), places);
    return boxes;
}

}
