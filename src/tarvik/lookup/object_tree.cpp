#include "tarvik/lookup/object_tree.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/switches.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/logging/image.h"
#include "tarvik/lookup/broken_captions.h"
#include "tarvik/lookup/labelled_fields.h"
#include "tarvik/lookup/looks.h"
#include "tarvik/lookup/nearer_field.h"
#include "tarvik/lookup/search_hints.h"
#include "tarvik/lookup/stand_ins.h"
#include "tarvik/lookup/table_headings.h"
#include "tarvik/lookup/table_of_days.h"
#include "tarvik/lookup/unusual_fields.h"
#include "tarvik/recognition/told_controls.h"
#include "tarvik/search/errors.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

#include <algorithm>
#include <numeric>

namespace tarvik {

namespace {

bool closes_window(const Standing& cross)
{
    return cross.takes_click == false || cross.is_in_corner;
}

constexpr int DEEPEST_LEVEL = 20;

template <class Kind>
std::shared_ptr<const Kind> as(const SearchObjectPtr& object)
{
    return std::dynamic_pointer_cast<const Kind>(object);
}

// An impossible rectangle is told with the object that asks for it.
template <class Compute>
auto rectangle_for(const SearchObject& object, Compute compute)
{
    try {
        return compute();
    } catch (const ValidationError& error) {
        throw ValidationError(object.text_form(), error.problems());
    }
}

std::vector<BoundBox> moved(std::vector<BoundBox> boxes, const CustomBox& by)
{
    for (BoundBox& box : boxes) {
        static_cast<Area&>(box) = rectangle_for(by, [&] {
            return Area(box.x_min + by.x_min_offset.value_or(0), box.y_min + by.y_min_offset.value_or(0),
                        box.x_max + by.x_max_offset.value_or(0), box.y_max + by.y_max_offset.value_or(0));
        });
        box.label = TarvikCoreElementLabels::CUSTOM_BOX;
    }
    return boxes;
}

bool is_field(const InternalElement& element)
{
    return element.ui_element_type == UIElementType::INPUT_ELEMENT ||
           element.ui_element_type == UIElementType::TEXT_AREA_ELEMENT;
}

// Whether a text can take the place of the element: its caption, or the label left of an input. A caption
// tells nothing of the state of a check box or the category of an icon.
bool has_stand_in(const InternalElement& element)
{
    if (element.ui_element_type == UIElementType::INPUT_ELEMENT)
        return true;
    auto* check_box = dynamic_cast<const CheckBox*>(&element);
    auto* icon = dynamic_cast<const Icon*>(&element);
    return !element.strict && element.ui_element_type != UIElementType::TEXT_ELEMENT &&
           !(check_box && check_box->is_checked) && !(icon && icon->category);
}

// "..." and "-" stand in many captions, so they are meant only where they are the whole of one.
bool is_mere_sign(const InternalElement& element)
{
    const std::string text = normalize_string(element.text);
    return !text.empty() && std::ranges::none_of(text, ascii::is_letter_or_digit) &&
           !has(element.find_method, FindMethod::SUBSTRING) && !has(element.find_method, FindMethod::REGEX);
}

bool is_beside_any(const Area& area, const std::vector<BoundBox>& others)
{
    return std::ranges::any_of(others, [&](const Area& other) {
        return std::abs(area.center_point().y - other.center_point().y) <=
               std::min(area.height(), other.height()) / 2;
    });
}

// One of its kind, with this label; nothing for elements that are no switch.
std::shared_ptr<const InternalElement> switch_like(const InternalElement& element,
                                                   const std::string& label = "",
                                                   FindMethod method = FindMethod::AUTO)
{
    switch (element.ui_element_type) {
    case UIElementType::CHECK_BOX_ELEMENT:
        return std::make_shared<CheckBox>(label, method, false, std::nullopt,
                                          dynamic_cast<const CheckBox&>(element).is_checked);
    case UIElementType::RADIO_BUTTON_ELEMENT:
        return std::make_shared<RadioButton>(label, method);
    case UIElementType::TOGGLE_ELEMENT:
        return std::make_shared<Toggle>(label, method);
    default:
        return nullptr;
    }
}

const BoundBox* nearest_on_row(const Area& control, const std::vector<BoundBox>& texts)
{
    const BoundBox* nearest = nullptr;
    auto gap = [&](const Area& text) {
        return std::max(text.x_min - control.x_max, control.x_min - text.x_max);
    };
    for (const BoundBox& text : texts)
        if (is_beside_any(control, {text}) && (!nearest || gap(text) < gap(*nearest)))
            nearest = &text;
    return nearest;
}

// `elements` have the searched text as a part of theirs, or a similar one; `texts` are nothing but that text.
// Those are meant instead of similar elements, and instead of others in their row: "Save", which was not
// recognised as a button, beside "Don't Save".
std::vector<BoundBox> with_exact_texts(std::vector<BoundBox> elements, std::vector<BoundBox> texts)
{
    std::erase_if(texts, [&](const BoundBox& text) {
        return std::ranges::any_of(elements,
                                   [&](const BoundBox& element) { return text.is_inside(element); });
    });
    if (likeness_of(elements.front()) == Likeness::similar)
        return texts.empty() ? elements : texts;
    std::erase_if(texts, [&](const BoundBox& text) { return !is_beside_any(text, elements); });
    std::erase_if(elements, [&](const BoundBox& element) { return is_beside_any(element, texts); });
    std::ranges::move(texts, std::back_inserter(elements));
    return elements;
}

// One word that is merely similar to another one among more: "Faktury" is no "Nová faktura".
bool is_other_word(const BoundBox& control)
{
    constexpr std::size_t LEAST_LETTERS = 3; // icons are read as one or two
    const std::string whole = whole_text_of(control);
    return likeness_of(control) == Likeness::similar && control.text.find(' ') == std::string::npos &&
           std::ranges::any_of(split(whole, " "), [&](const std::string& word) {
               return word != control.text && to_code_points(word).size() >= LEAST_LETTERS;
           });
}

bool is_any_text(const SearchTarget& target)
{
    auto* text = dynamic_cast<const Text*>(target.object().get());
    return text && text->text.empty();
}

// Unlike a button that may stand at the other end of a dialog.
bool names_cell(const SearchTarget& target)
{
    auto* element = dynamic_cast<const InternalElement*>(target.object().get());
    return element && !element->text.empty() &&
           (element->ui_element_type == UIElementType::TEXT_ELEMENT || is_number(element->text));
}

// Unlike texts, which line up with other texts.
bool stands_in_column(const SearchTarget& target)
{
    auto* element = dynamic_cast<const InternalElement*>(target.object().get());
    return element && element->ui_element_type != UIElementType::TEXT_ELEMENT &&
           element->ui_element_type != UIElementType::ICON_ELEMENT;
}

bool is_any_input(const SearchTarget& target)
{
    auto* input = dynamic_cast<const Input*>(target.object().get());
    return input && input->text.empty() && !input->strict && !input->element_index;
}

bool stands_in_other_row(const PositionalSearchObject& object)
{
    return object.element_type == SearchObjectType::ABOVE_ELEMENT ||
           object.element_type == SearchObjectType::BELOW_ELEMENT;
}

// Users call fields of several lines an input too.
bool is_any_field(const PositionalSearchObject& object)
{
    return is_any_input(object.object_to_find) && object.element_index.value_or(0) == 0;
}

// The step of an assistant that is at hand looks like a button, among the others in their list.
bool is_among_texts(const BoundBox& button, std::vector<BoundBox> texts, const std::vector<BoundBox>& buttons)
{
    constexpr int ALIGNED = 6, LEAST = 2, FAR = 4; // pixels; texts; in heights of one
    std::erase_if(texts, [&](const BoundBox& text) {
        return std::abs(text.center_point().x - button.center_point().x) > ALIGNED ||
               std::ranges::any_of(buttons, [&](const Area& other) { return text.is_inside(other); });
    });
    std::ranges::sort(texts, {}, &Area::y_min);
    auto count = [&](auto first, auto last, auto gap_between) {
        const Area* former = &button;
        int count = 0;
        for (; first != last && gap_between(*former, *first) < FAR * first->height(); former = &*first++)
            ++count;
        return count;
    };
    const auto below =
        std::ranges::find_if(texts, [&](const Area& text) { return text.y_min >= button.y_max; });
    return count(below, texts.end(), [](const Area& a, const Area& b) { return b.y_min - a.y_max; }) >=
               LEAST ||
           count(std::reverse_iterator(below), texts.rend(),
                 [](const Area& a, const Area& b) { return a.y_min - b.y_max; }) >= LEAST;
}

// A table's first row may look like a field, and has the headings of several columns above it.
bool is_below_headings(const Area& field, const std::vector<BoundBox>& texts)
{
    constexpr int BORDER = 10, FAR = 2; // pixels; in heights of a text
    std::vector<const BoundBox*> headings;
    for (const BoundBox& text : texts)
        if (text.y_max <= field.y_min + BORDER && field.y_min - text.y_max < FAR * text.height() &&
            text.x_min >= field.x_min && text.x_max <= field.x_max)
            headings.push_back(&text);
    return std::ranges::any_of(headings, [&](const BoundBox* one) {
        return std::ranges::any_of(headings, [&](const BoundBox* other) {
            return other->x_min - one->x_max > FAR * one->height() && is_beside_any(*one, {*other});
        });
    });
}

// A word may stand right above a field that begins far behind its whole text.
int begin_of_phrase(const Area& word, const std::vector<BoundBox>& texts)
{
    int begin = word.x_min;
    for (const BoundBox& text : texts)
        if (word.is_inside(text))
            for (auto before = text.text_boxes.rbegin(); before != text.text_boxes.rend(); ++before)
                if (before->x_min < begin && begin - before->x_max < word.height())
                    begin = before->x_min;
    return begin;
}

int distance(const Area& a, const Area& b)
{
    return std::max({0, a.x_min - b.x_max, b.x_min - a.x_max}) +
           std::max({0, a.y_min - b.y_max, b.y_min - a.y_max});
}

// The value of a field leads to the next one.
std::vector<BoundBox> without_own_field(std::vector<BoundBox> fields, const BoundBox& value,
                                        SearchObjectType side)
{
    const bool is_row =
        side == SearchObjectType::ON_THE_LEFT_ELEMENT || side == SearchObjectType::ON_THE_RIGHT_ELEMENT;
    auto is_next = [&](const Area& field, const Area& other) {
        return !(field == other) && distance(field, other) < field.height() &&
               (is_row ? is_beside_any(field, {BoundBox::from_area(other)})
                       : field.x_min < other.x_max && other.x_min < field.x_max);
    };
    std::erase_if(fields, [&, all = fields](const BoundBox& field) {
        return value.is_inside(field) &&
               std::ranges::any_of(all, [&](const Area& other) { return is_next(field, other); });
    });
    return fields;
}

// The colon or star behind a label is no text of its own, and does not belong to the value that follows.
std::vector<BoundBox> without_colon(std::vector<BoundBox> boxes, const BoundBox& label)
{
    auto belongs_to_label = [&](const BoundBox& sign) {
        return (sign.text == ":" || sign.text == "*") && sign.x_min - label.x_max < label.height() &&
               label.y_min < sign.center_point().y && sign.center_point().y < label.y_max;
    };
    std::erase_if(boxes, belongs_to_label);
    for (BoundBox& box : boxes) {
        std::vector<BoundBox> words = box.text_boxes;
        std::erase_if(
            words, [](const BoundBox& part) { return part.text_type != BBoxExtraConstants::TEXT_TYPE_WORD; });
        if (words.size() > 1 && std::erase_if(words, belongs_to_label) > 0)
            box = merge_bboxes(words);
    }
    return boxes;
}

// Lists that drop down look like buttons in some programs. Those at the end of a field belong to it.
std::vector<BoundBox> lists_among(std::vector<BoundBox> buttons, const std::vector<BoundBox>& icons,
                                  const std::vector<BoundBox>& fields)
{
    constexpr int BORDER = 4;
    std::erase_if(buttons, [&](const BoundBox& button) {
        const bool has_arrow = std::ranges::any_of(icons, [&](const BoundBox& icon) {
            return icon.icon_info && icon.icon_info->category == IconCategory::V_DOWNWARD &&
                   icon.is_inside(button) && icon.x_min > button.center_point().x;
        });
        return !has_arrow || std::ranges::any_of(fields, [&](const BoundBox& field) {
            return is_beside_any(button, {field}) && distance(button, field) <= BORDER;
        });
    });
    for (BoundBox& list : buttons)
        list.label = TarvikCoreElementLabels::INPUT_ELEMENT;
    return buttons;
}

std::vector<BoundBox> largest(std::vector<BoundBox> boxes, const BaseLargestSize& by)
{
    auto measure = [&](const BoundBox& box) -> std::int64_t {
        return by.comparison_method == "area"    ? box.area()
               : by.comparison_method == "width" ? box.width()
                                                 : box.height();
    };
    std::ranges::stable_sort(boxes, std::greater(), measure);
    if (!boxes.empty())
        std::erase_if(boxes, [&, least = measure(boxes.front()) - by.tolerance](const BoundBox& box) {
            return measure(box) < least;
        });
    return boxes;
}

}

std::vector<BoundBox> ObjectSearch::find(const SearchTarget& target, const WorkingAreaSettings& area,
                                         int level) const
{
    return candidates(target, area, level)().value_or(Boxes());
}

Candidates ObjectSearch::candidates(const SearchTarget& target, const WorkingAreaSettings& area,
                                    int level) const
{
    if (level > DEEPEST_LEVEL)
        throw OverflowError("Too nested SearchObject");
    if (logger_.is_enabled_for(log_level::DEBUG))
        logger_.debug(std::string(2 * level, ' ') + "process_inner_object: '" + target.text_form() + "'");
    if (auto any = as<Or>(target.object()))
        return alternatives(std::move(any), area, level);

    return [=, this, is_done = false]() mutable -> std::optional<Boxes> {
        if (std::exchange(is_done, true))
            return {};
        Boxes boxes = boxes_of(target, area, level);
        log_boxes("_process_inner_object [result]: ", level, boxes);
        if (boxes.empty())
            return {};
        return boxes;
    };
}

// Each alternative is looked for as what it is before a mere text stands for the first one.
Candidates ObjectSearch::alternatives(std::shared_ptr<const Or> any, const WorkingAreaSettings& area,
                                      int level) const
{
    const auto controls = std::make_shared<ObjectSearch>(
        elements_, positional_, screen_, logger_, std::min(stand_ins_, StandIns::better), standing_of_);
    const std::size_t count = any->objects.size(), rounds = stand_ins_ > StandIns::better ? 2 : 1;
    return [=, this, next = std::size_t(0), current = Candidates()]() mutable -> std::optional<Boxes> {
        for (; next < rounds * count; ++next, current = nullptr)
            try {
                const ObjectSearch& search = next < count ? *controls : *this;
                if (!current)
                    current = search.candidates(any->objects[next % count], area, level + 1);
                if (auto boxes = current()) {
                    for (BoundBox& box : *boxes)
                        box.or_index = static_cast<int>(next % count);
                    return boxes;
                }
            } catch (const IgnorableSearchObjectError& error) {
                logger_.debug("_process_or_element, element not found: " + error.message());
            }
        return {};
    };
}

std::vector<BoundBox> ObjectSearch::boxes_of(const SearchTarget& target, const WorkingAreaSettings& area,
                                             int level) const
{
    if (auto* box = std::get_if<BoundBox>(&target.content()))
        return {*box};
    if (target.area())
        return {BoundBox::from_area(*target.area())};

    SearchObjectPtr object = target.object();
    auto select = [&](Boxes boxes, std::optional<int> index) {
        return select_element_by_element_index(target, std::move(boxes), index, screen_);
    };
    if (auto element = as<InternalElement>(object)) {
        Boxes found = whole_first(in_reading_order(find_by_text(*element, area)));
        return element->element_index
                   ? select(std::move(found), element->element_index)
                   : meant_first(with_broken_captions(std::move(found), *element, area), *element, area);
    }
    if (auto image = as<Image>(object))
        return select(in_reading_order(elements_.find_by_image(screen_, *image, area)), image->element_index);
    if (auto relative = as<PositionalSearchObject>(object))
        return positional(relative, area, level);
    if (auto all = as<And>(object))
        return all_of(*all, area, level);
    if (auto boundaries = as<BoundaryArea>(object))
        return between(*boundaries, area, level);
    if (auto custom = as<CustomSearchObject>(object))
        return find(custom->object_to_find, area, level + 1);
    if (auto custom = as<CustomBox>(object))
        return moved(find(custom->element_to_find, area, level + 1), *custom);
    if (auto by_size = as<BaseLargestSize>(object))
        return select(largest(find(by_size->object_to_find, area, level + 1), *by_size),
                      by_size->element_index);
    throw SearchObjectError("There is no way to search for " + target.text_form(), target, screen_);
}

std::vector<BoundBox> ObjectSearch::find_by_text(const InternalElement& element,
                                                 const WorkingAreaSettings& area) const
{
    Boxes boxes = elements_.find_by_text(screen_, element, area);
    if (element.text.empty()) {
        auto* icon = dynamic_cast<const Icon*>(&element);
        return icon && icon->category == IconCategory::X ? with_written_crosses(std::move(boxes), area)
                                                         : boxes;
    }
    if (is_field(element)) {
        if (has_stand_in(element))
            boxes = own_fields(element, named_fields(element, std::move(boxes), area), area);
        if (boxes.empty() && element.ui_element_type == UIElementType::INPUT_ELEMENT && !element.strict)
            boxes = text_areas_that_hold(element, area);
        std::erase_if(boxes, [&](const BoundBox& box) {
            return is_text_field(box) && elements_.is_in_open_list(screen_, box);
        });
        return boxes;
    }
    const bool has_to_be_whole =
        element.ui_element_type != UIElementType::TEXT_ELEMENT && is_mere_sign(element);
    if (element.ui_element_type != UIElementType::TEXT_ELEMENT)
        std::erase_if(boxes, [&](const BoundBox& box) {
            return has_to_be_whole ? !is_whole(box) : is_other_word(box);
        });
    const bool may_be_text = has_stand_in(element) && stand_ins_ != StandIns::none;
    if (std::ranges::any_of(boxes, is_whole))
        return may_be_text ? with_captions_in_front(std::move(boxes), element, area) : boxes;
    if (element.ui_element_type != UIElementType::TEXT_ELEMENT)
        boxes = without_those_behind_label(std::move(boxes), element, area);
    if (may_be_text && !boxes.empty())
        if (Boxes all = with_captions_in_front(boxes, element, area); all.size() > boxes.size())
            return all;
    if (Boxes switches = switches_beside_label(element, area, boxes.empty() && !has_to_be_whole);
        !switches.empty())
        return switches;
    const bool is_unsure = boxes.empty() || likeness_of(boxes.front()) == Likeness::similar;
    if (stand_ins_ == StandIns::better && is_unsure)
        return {};
    if (!may_be_text)
        return boxes;
    return captions(element, std::move(boxes), area);
}

std::vector<Standing> ObjectSearch::standing_of(const Boxes& boxes) const
{
    std::vector<Standing> all;
    if (standing_of_ && !boxes.empty())
        all = standing_of_({boxes.begin(), boxes.end()});
    all.resize(boxes.size());
    return all;
}

// What lies in front is meant rather than what fits better behind it, and a title only when nothing else says
// the same.
std::vector<BoundBox> ObjectSearch::meant_first(Boxes boxes, const InternalElement& element,
                                                const WorkingAreaSettings& area) const
{
    if (boxes.size() < 2 || !standing_of_)
        return boxes;
    if (element.text.empty()) {
        auto* icon = dynamic_cast<const Icon*>(&element);
        return icon && icon->category ? icons_in_front_first(boxes, *icon->category) : boxes;
    }
    if (element.ui_element_type == UIElementType::TEXT_ELEMENT)
        boxes = shown_month_first(std::move(boxes), elements_.find_by_text(screen_, Text(), area), screen_);
    const std::vector<Standing> standing = standing_of(boxes);
    std::vector<bool> is_doubtful(boxes.size()); // looks like a button, but may be none
    if (element.ui_element_type == UIElementType::BUTTON_ELEMENT) {
        const bool is_told =
            std::ranges::any_of(standing, [](const Standing& one) { return one.takes_click == true; });
        const Boxes texts = is_told ? Boxes() : elements_.find_by_text(screen_, Text(), area),
                    buttons = is_told ? Boxes() : elements_.find_by_text(screen_, Button(), area);
        for (std::size_t i = 0; i < boxes.size(); ++i)
            is_doubtful[i] =
                is_told ? standing[i].takes_click != true : is_among_texts(boxes[i], texts, buttons);
    }
    auto rank = [&](std::size_t i) {
        return std::tuple(standing[i].depth, !is_whole(boxes[i]), bool(is_doubtful[i]));
    };
    std::vector<std::size_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, rank);
    if (!has(element.find_method, FindMethod::REGEX)) {
        auto first =
            std::ranges::find_if(order, [&](std::size_t i) { return standing[i].takes_click != false; });
        if (first != order.end() && rank(*first) == rank(order.front()))
            std::rotate(order.begin(), first, first + 1);
    }
    Boxes sorted;
    for (std::size_t i : order)
        sorted.push_back(std::move(boxes[i]));
    return sorted;
}

// The cross in the title of a dialog, not that of the window behind it.
std::vector<BoundBox> ObjectSearch::icons_in_front_first(const Boxes& icons, IconCategory category) const
{
    const std::vector<Standing> standing = standing_of(icons);
    std::vector<std::size_t> order(icons.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](std::size_t i) {
        return std::pair(std::min(standing[i].depth, standing[i].title_depth),
                         category == IconCategory::X ? closes_window(standing[i])
                                                     : standing[i].takes_click == false);
    });
    Boxes sorted;
    for (std::size_t i : order)
        sorted.push_back(icons[i]);
    return sorted;
}

// The one that is left where the others were read as texts would close the whole window.
std::vector<BoundBox> ObjectSearch::with_written_crosses(Boxes crosses, const WorkingAreaSettings& area) const
{
    if (!std::ranges::all_of(standing_of(crosses), closes_window))
        return crosses;
    for (const BoundBox& text : elements_.find_by_text(screen_, Text(), area)) {
        const std::string sign = ascii_lower(normalize_string(text.text));
        if (sign == "x" || sign == "+ x")
            crosses.push_back(text.text_boxes.empty() ? text : text.text_boxes.back());
    }
    return crosses;
}

// Those that lie in front of where the text stands in one line, or stand alone.
std::vector<BoundBox> ObjectSearch::with_broken_captions(Boxes boxes, const InternalElement& element,
                                                         const WorkingAreaSettings& area) const
{
    if (element.ui_element_type != UIElementType::TEXT_ELEMENT ||
        element.text.find(' ') == element.text.npos || has(element.find_method, FindMethod::REGEX) ||
        (!boxes.empty() && !standing_of_))
        return boxes;
    const auto depth_of = [&](const Boxes& all) {
        return std::ranges::min(standing_of(all), {}, &Standing::depth).depth;
    };
    const int depth = boxes.empty() ? Standing::REST + 1 : depth_of(boxes);
    if (depth == 0)
        return boxes;
    for (BoundBox& caption :
         find_broken_captions(element.text, elements_.find_by_text(screen_, Text(), area)))
        if (depth_of({caption}) < depth)
            boxes.push_back(std::move(caption));
    return boxes;
}

std::vector<BoundBox> ObjectSearch::only_in_front(Boxes references) const
{
    if (references.size() < 2 || !standing_of_)
        return references;
    const std::vector<Standing> standing = standing_of(references);
    const int depth = std::ranges::min(standing, {}, &Standing::depth).depth;
    Boxes front;
    for (std::size_t i = 0; i < references.size(); ++i)
        if (standing[i].depth == depth)
            front.push_back(std::move(references[i]));
    return front;
}

bool ObjectSearch::is_all_in_dialog(const Boxes& boxes) const
{
    return !boxes.empty() &&
           std::ranges::max(standing_of(boxes), {}, &Standing::depth).depth < Standing::REST;
}

std::vector<BoundBox> ObjectSearch::only_in_dialogs(Boxes boxes) const
{
    const std::vector<Standing> standing = standing_of(boxes);
    Boxes inside;
    for (std::size_t i = 0; i < boxes.size(); ++i)
        if (standing[i].depth < Standing::REST)
            inside.push_back(std::move(boxes[i]));
    return inside;
}

// A button of the dialog in front may not have been recognised, and one behind it says the same.
std::vector<BoundBox> ObjectSearch::with_captions_in_front(Boxes controls, const InternalElement& element,
                                                           const WorkingAreaSettings& area) const
{
    if (!standing_of_)
        return controls;
    Boxes captions = elements_.find_by_text(screen_, Text(element.text, element.find_method), area);
    std::erase_if(captions, [&](const BoundBox& text) {
        return !is_whole(text) || std::ranges::any_of(controls, [&](const BoundBox& control) {
            return text.is_inside(control);
        });
    });
    if (captions.empty())
        return controls;
    const int depth = std::ranges::min(standing_of(controls), {}, &Standing::depth).depth;
    const std::vector<Standing> standing = standing_of(captions);
    for (std::size_t i = 0; i < captions.size(); ++i)
        if (standing[i].depth < depth && may_stand_for(element, standing[i]))
            controls.push_back(std::move(captions[i]));
    return controls;
}

// `controls` have a similar text, or a longer one. Where exactly the searched one stands in front of them, as
// the label of a dialog does, another control is meant.
std::vector<BoundBox> ObjectSearch::without_those_behind_label(Boxes controls, const InternalElement& element,
                                                               const WorkingAreaSettings& area) const
{
    if (!standing_of_ || controls.empty())
        return controls;
    Boxes labels = elements_.find_by_text(screen_, Text(element.text, element.find_method), area);
    std::erase_if(labels, std::not_fn(is_whole));
    if (labels.empty())
        return controls;
    const int depth = std::ranges::min(standing_of(labels), {}, &Standing::depth).depth;
    const std::vector<Standing> standing = standing_of(controls);
    Boxes rest;
    for (std::size_t i = 0; i < controls.size(); ++i)
        if (standing[i].depth <= depth ||
            (likeness_of(controls[i]) != Likeness::similar && !is_switch(element.ui_element_type)))
            rest.push_back(std::move(controls[i]));
    return rest;
}

// What stands for a control that was not recognised, or not by exactly this text.
std::vector<BoundBox> ObjectSearch::captions(const InternalElement& element, Boxes boxes,
                                             const WorkingAreaSettings& area) const
{
    Boxes texts = elements_.find_by_text(screen_, Text(element.text, element.find_method), area);
    if (!boxes.empty() || stand_ins_ != StandIns::texts || is_mere_sign(element))
        std::erase_if(texts, std::not_fn(is_whole));
    if (is_mere_sign(element)) { // the arrow in a button belongs to its caption
        const Boxes buttons = elements_.find_by_text(screen_, Button(), area);
        std::erase_if(texts, [&](const BoundBox& text) {
            return std::ranges::any_of(buttons, [&](const Area& button) { return text.is_inside(button); });
        });
    }
    const std::vector<Standing> standing = standing_of(texts);
    texts = only_captions(std::move(texts), standing, element, elements_, screen_);
    if (!texts.empty() && !is_field(element) && !is_switch(element.ui_element_type)) {
        const FieldLabels names = names_of_fields(fields_on_screen({}));
        std::erase_if(texts, [&](const BoundBox& text) {
            if (!names.is_mere_label(text))
                return false;
            const Standing told = standing_of({text})[0];
            return told.takes_click != true && !told.is_in_menu;
        });
    }
    return boxes.empty() ? texts : with_exact_texts(std::move(boxes), std::move(texts));
}

FieldsOnScreen ObjectSearch::fields_on_screen(const WorkingAreaSettings& area) const
{
    FieldsOnScreen seen{elements_.find_by_text(screen_, Input(), area),
                        elements_.find_by_text(screen_, Button(), area),
                        elements_.find_by_text(screen_, Text(), area)};
    std::ranges::move(elements_.find_by_text(screen_, TextArea(), area), std::back_inserter(seen.fields));
    seen.switches = elements_.find_by_text(screen_, CheckBox(), area);
    std::ranges::move(elements_.find_by_text(screen_, RadioButton(), area),
                      std::back_inserter(seen.switches));
    const Boxes icons = elements_.find_by_text(screen_, Icon(), area);
    seen.lists = lists_among(seen.others, icons, seen.fields);
    std::ranges::copy(icons, std::back_inserter(seen.others));
    return seen;
}

// `boxes` were recognised by a text in or near them. The field with exactly this label is meant, wherever it
// stands, and no other one if it is out of view.
std::vector<BoundBox> ObjectSearch::named_fields(const InternalElement& element, Boxes boxes,
                                                 const WorkingAreaSettings& area) const
{
    FieldsOnScreen seen = fields_on_screen(area);
    Boxes labels = whole_first(
        in_reading_order(elements_.find_by_text(screen_, Text(element.text, element.find_method), area)));
    for (BoundBox& label : labels)
        if (std::ranges::none_of(seen.fields, [&](const Area& field) { return label.is_inside(field); }))
            label.x_min = begin_of_phrase(label, seen.texts);
    const Boxes of_hidden = elements_.labels_of_hidden_fields(screen_);
    std::erase_if(labels, [&](const BoundBox& label) {
        return std::ranges::any_of(of_hidden, [&](const Area& place) { return holds_most_of(place, label); });
    });
    if (is_all_in_dialog(labels)) // whose fields lie there, too
        for (Boxes* all : {&boxes, &seen.fields, &seen.lists})
            *all = only_in_dialogs(std::move(*all));
    // A word among others in what a field holds names it only where nothing else does.
    std::erase_if(boxes, [&](const BoundBox& box) {
        const auto word =
            std::ranges::find_if(labels, [&](const Area& label) { return label.is_inside(box); });
        if (is_whole(box) || word == labels.end())
            return false;
        auto is_hint_beside = [&](const Area& text) { return is_faint(*word, text, screen_); };
        return has_other_name(box, labels, seen) ||
               (has_text_above(box, seen) && std::ranges::none_of(seen.texts, is_hint_beside));
    });
    auto [fields, is_without_field] = fields_named_by(labels, seen);
    auto is_row = [&](const Area& field) {
        return is_below_headings(field, seen.texts) &&
               std::ranges::none_of(labels, [&](const BoundBox& label) {
                   return !label.is_inside(field) && is_beside_any(field, {label});
               });
    };
    if (std::ranges::any_of(fields,
                            [&](const BoundBox& field) { return is_whole(field) && !is_row(field); })) {
        std::erase_if(fields, is_row);
        std::erase_if(boxes, is_row);
    }
    // Which text is the nearest to a field tells more than this does, but knows no lists.
    auto is_list = [&](const Area& field) {
        return std::ranges::any_of(seen.lists, [&](const Area& list) { return list == field; });
    };
    if (std::ranges::any_of(boxes, is_whole) && std::ranges::none_of(fields, is_list)) {
        if (!labels.empty() && is_whole(labels.front()))
            for (BoundBox& box : boxes)
                if (!labels.front().is_inside(box))
                    static_cast<Area&>(box) = main_field(box, labels.front(), seen, screen_);
        return boxes;
    }
    std::erase_if(fields, [&](const BoundBox& field) {
        return (element.strict && field.label != TarvikCoreElementLabels::INPUT_ELEMENT) ||
               (!boxes.empty() && !is_whole(field));
    });
    auto holds_text = [&](const Area& box) {
        return std::ranges::any_of(
            labels, [&](const BoundBox& label) { return is_whole(label) && label.is_inside(box); });
    };
    std::erase_if(boxes, [&](const BoundBox& box) {
        const bool is_named = std::ranges::any_of(fields, [&](const Area& field) { return field == box; });
        // The label that was the nearest to this one names another field, or one that is out of view.
        const bool is_of_other = (!fields.empty() && is_whole(box)) || (fields.empty() && is_without_field);
        return is_named || (is_of_other && !holds_text(box));
    });
    std::ranges::move(boxes, std::back_inserter(fields));
    if (fields.empty() && stand_ins_ > StandIns::better)
        fields = unusual_field(elements_, screen_, labels, seen, area);
    if (!fields.empty() || element.ui_element_type == UIElementType::INPUT_ELEMENT ||
        stand_ins_ <= StandIns::better)
        return fields;
    Boxes texts = captions(element, {}, area);
    std::erase_if(texts, [&](const BoundBox& text) { // a click on it would switch something
        return switch_before(text, seen.switches) != nullptr;
    });
    return texts;
}

// Check boxes and the like that stand away from their label, as on pages of settings: on its row, without
// another name, and with no other text closer to them. A click on that label alone may do nothing. Where
// `may_be_part`, the text may be a part of a label.
std::vector<BoundBox> ObjectSearch::switches_beside_label(const InternalElement& element,
                                                          const WorkingAreaSettings& area,
                                                          bool may_be_part) const
{
    const auto any = switch_like(element);
    if (!any)
        return {};
    Boxes switches = elements_.find_by_text(screen_, *any, area);
    const Boxes named =
                    elements_.find_by_text(screen_, *switch_like(element, "\\w", FindMethod::REGEX), area),
                own = elements_.find_by_text(screen_, element, area);
    std::erase_if(switches, [&](const Area& box) {
        auto is_same = [&](const Area& other) { return other == box; };
        return std::ranges::any_of(named, is_same) && std::ranges::none_of(own, is_same);
    });
    if (switches.empty())
        return {};
    Boxes labels = elements_.find_by_text(screen_, Text(element.text, element.find_method), area);
    if (!may_be_part || std::ranges::any_of(labels, is_whole))
        std::erase_if(labels, std::not_fn(is_whole));
    else
        std::erase_if(labels, [](const BoundBox& text) { return likeness_of(text) == Likeness::similar; });
    const Boxes texts = elements_.find_by_text(screen_, Text(), area);
    std::erase_if(switches, [&](const BoundBox& box) {
        const BoundBox* label = nearest_on_row(box, texts);
        return !label || std::ranges::none_of(labels, [&](const BoundBox& searched) {
            return searched.overlap(*label).has_value();
        });
    });
    return switches;
}

std::vector<BoundBox> ObjectSearch::positional(const std::shared_ptr<const PositionalSearchObject>& object,
                                               const WorkingAreaSettings& area, int level) const
{
    const Boxes references = only_whole_if_any(only_in_front(find(object->reference, area, level + 1)));
    log_other_text(logger_, object->reference, references);
    auto [side, reference] =
        positional_.setup_working_area_by_reference_box(screen_, object, references, area.working_area);
    log_boxes("_process_positional_element - working area", 0,
              side ? Boxes{*side, reference} : Boxes{reference});
    Boxes texts;
    if (stands_in_other_row(*object))
        texts = row_of(reference, area);
    else if (!dynamic_cast<const Text*>(object->object_to_find.object().get()))
        texts = lines_of_entry(reference, area);
    const Tilt tilt = elements_.tilt(screen_);
    const bool is_in_column_below =
        object->element_type == SearchObjectType::BELOW_ELEMENT && object->same_alignment;
    auto beside = [&, &side = side, &reference = reference](const SearchTarget& searched) {
        Candidates found = candidates(searched, {side, false, reference}, level + 1);
        if (is_any_text(searched) && object->element_type == SearchObjectType::ON_THE_RIGHT_ELEMENT)
            found = [found = std::move(found), reference] {
                auto boxes = found();
                return boxes ? std::optional(without_colon(*std::move(boxes), reference)) : std::nullopt;
            };
        if (is_any_input(searched))
            found = [found = std::move(found), reference, type = object->element_type] {
                auto boxes = found();
                return boxes ? std::optional(without_own_field(*std::move(boxes), reference, type))
                             : std::nullopt;
            };
        if (auto element = as<InternalElement>(searched.object()); element && stand_ins_ == StandIns::texts)
            found = with_captions(std::move(found), element, {side, false, reference},
                                  !object->same_alignment && !object->element_index);
        BoundBox column = stands_in_column(searched) ? with_button(reference, *object, area) : reference;
        if (is_in_column_below && names_cell(searched))
            if (auto columns =
                    columns_under(reference, texts, elements_.find_by_text(screen_, Text(), area))) {
                column.x_min = columns->x_min;
                column.x_max = columns->x_max;
                found = [found = std::move(found), columns] {
                    auto boxes = found();
                    if (boxes)
                        std::erase_if(*boxes, [&](const Area& box) {
                            const auto [x, y] = box.center_point();
                            return x < columns->x_min || x >= columns->x_max || y >= columns->y_max;
                        });
                    return boxes;
                };
            }
        Boxes boxes = positional_.process_positional_object(screen_, object, column, found, texts, tilt);
        if (!object->same_alignment && !object->element_index && !boxes.empty()) {
            const int y = reference.center_point().y;
            auto nearest = std::ranges::min_element(boxes, {}, [&](const BoundBox& box) {
                const int rows_between = std::max({0, box.y_min - y, y - box.y_max});
                return std::pair(rows_between, distance(box, reference));
            });
            std::rotate(boxes.begin(), nearest, nearest + 1);
        }
        return boxes;
    };
    Boxes boxes = beside(object->object_to_find);
    if (!is_any_field(*object))
        return boxes;
    Boxes text_areas = beside(TextArea());
    const bool is_nearer = !text_areas.empty() && (boxes.empty() || distance(text_areas.front(), reference) <
                                                                        distance(boxes.front(), reference));
    if (is_nearer)
        boxes = text_areas;
    const Boxes lists = object->element_type == SearchObjectType::ON_THE_RIGHT_ELEMENT
                            ? lists_right_behind(reference, boxes, area)
                            : Boxes();
    if (!lists.empty())
        return lists;
    if (is_in_column_below && !boxes.empty() &&
        is_below_table(boxes.front(), reference, texts, elements_.find_by_text(screen_, Text(), area),
                       elements_.find_by_text(screen_, Input(), area))) {
        logger_.info("\t-> Left out the field, because it stands below the table with that heading");
        return {};
    }
    const bool leftwards = object->element_type == SearchObjectType::ON_THE_LEFT_ELEMENT;
    if (!object->same_alignment ||
        (!leftwards && object->element_type != SearchObjectType::ON_THE_RIGHT_ELEMENT))
        return boxes;
    return nearest_fields(reference, gap_beside(reference, leftwards, boxes, screen_), std::move(boxes),
                          area);
}

// What stands between a reference and the first field may be the one that is meant. Rather none than the
// next.
std::vector<BoundBox> ObjectSearch::nearest_fields(const BoundBox& reference,
                                                   const std::optional<Area>& between, Boxes fields,
                                                   const WorkingAreaSettings& area) const
{
    if (!between)
        return fields;
    const auto is_passed_over = [&](const BoundBox& place) {
        const std::optional<bool> takes_click = standing_of({place})[0].takes_click;
        return takes_click == false ||
               (takes_click == true && place.label == TarvikCoreElementLabels::BUTTON_ELEMENT);
    };
    const NearerField nearer = nearer_field(elements_, screen_, reference, *between, area, is_passed_over);
    if (nearer.is_none())
        return fields;
    if (!nearer.field) {
        logger_.info("\t-> Left out the field, because another one may stand in front of it");
        return {};
    }
    logger_.info("\t-> Took what looks like a field for the one that is searched",
                 {.image = logging::Image(screen_).draw_boxes({*nearer.field})});
    return {*nearer.field};
}

// Fields of several lines with their label in the first one.
std::vector<BoundBox> ObjectSearch::text_areas_that_hold(const InternalElement& element,
                                                         const WorkingAreaSettings& area) const
{
    Boxes labels = elements_.find_by_text(screen_, Text(element.text, element.find_method), area);
    std::erase_if(labels, std::not_fn(is_whole));
    Boxes found = elements_.find_by_text(screen_, TextArea(element.text, element.find_method), area);
    std::erase_if(found, [&](const BoundBox& field) {
        return std::ranges::none_of(labels, [&](const BoundBox& label) {
            return label.is_inside(field) && label.y_min - field.y_min < 2 * label.height();
        });
    });
    return found;
}

// Each of the fields, or what stands nearer to the label that names it. Where there is such a label, no field
// is meant that merely holds the same text.
std::vector<BoundBox> ObjectSearch::own_fields(const InternalElement& element, const Boxes& fields,
                                               const WorkingAreaSettings& area) const
{
    if (fields.empty())
        return {};
    const Boxes labels = elements_.find_by_text(screen_, Text(element.text, element.find_method), area);
    Boxes named, holders;
    for (const BoundBox& field : fields) {
        if (std::ranges::any_of(labels, [&](const Area& label) { return label.is_inside(field); })) {
            holders.push_back(field);
            continue;
        }
        const auto label =
            std::ranges::min_element(labels, {}, [&](const Area& one) { return distance(one, field); });
        Boxes nearest{field};
        if (label != labels.end() && !elements_.is_label_told(screen_, field))
            nearest = nearest_fields(*label, gap_before(field, *label, screen_), std::move(nearest), area);
        for (BoundBox& box : nearest) {
            take_likeness(box, field);
            named.push_back(std::move(box));
        }
    }
    if (std::ranges::none_of(named, is_whole))
        std::ranges::move(holders, std::back_inserter(named));
    return named;
}

// Of equal buttons in a table some may be recognised as such, as the one below the pointer, and others not.
// Their captions come behind those, or with them for who looks for the nearest one.
Candidates ObjectSearch::with_captions(Candidates controls, std::shared_ptr<const InternalElement> element,
                                       const WorkingAreaSettings& area, bool at_once) const
{
    if (element->text.empty() || is_field(*element) || !has_stand_in(*element))
        return controls;
    return [=, this, controls = std::move(controls), is_done = false]() mutable -> std::optional<Boxes> {
        std::optional<Boxes> found = controls();
        if (is_done || (found && !at_once))
            return found;
        is_done = true;
        Boxes boxes = found.value_or(Boxes()), texts = captions(*element, {}, area);
        std::erase_if(texts, [&](const BoundBox& text) {
            return !is_whole(text) ||
                   std::ranges::any_of(boxes, [&](const Area& box) { return text.is_inside(box); });
        });
        std::ranges::move(texts, std::back_inserter(boxes));
        return boxes.empty() ? std::nullopt : std::optional(std::move(boxes));
    };
}

// A list that looks like a button, when the next field has a name of its own: "Show [10] entries  Search [
// ]".
std::vector<BoundBox> ObjectSearch::lists_right_behind(const BoundBox& text, const Boxes& fields,
                                                       const WorkingAreaSettings& area) const
{
    Boxes lists = lists_among(elements_.find_by_text(screen_, Button(), area),
                              elements_.find_by_text(screen_, Icon(), area),
                              elements_.find_by_text(screen_, Input(), area));
    const Boxes texts = elements_.find_by_text(screen_, Text(), area);
    std::erase_if(lists, [&](const BoundBox& list) {
        const int gap = list.x_min - text.x_max;
        auto is_between = [&](const BoundBox& other) {
            return is_beside_any(list, {other}) && other.x_min >= list.x_max &&
                   other.x_max <= fields.front().x_min;
        };
        return !is_beside_any(list, {text}) || gap < 0 || gap > 3 * text.height() ||
               !(fields.empty() || std::ranges::any_of(texts, is_between));
    });
    return lists;
}

// A caption in the middle of a button doesn't begin where the column does in which that button stands.
BoundBox ObjectSearch::with_button(BoundBox caption, const PositionalSearchObject& object,
                                   const WorkingAreaSettings& area) const
{
    if (!stands_in_other_row(object))
        return caption;
    for (const BoundBox& button : elements_.find_by_text(screen_, Button(), area))
        if (caption.is_inside(button) && button.height() < 4 * caption.height()) {
            static_cast<Area&>(caption) = button;
            break;
        }
    return caption;
}

// Other texts on its row, which may be the headings of a table.
std::vector<BoundBox> ObjectSearch::row_of(const BoundBox& reference, const WorkingAreaSettings& area) const
{
    const Tilt tilt = elements_.tilt(screen_);
    const Area level = tilt.undone(static_cast<const Area&>(reference));
    Boxes row = elements_.find_by_text(screen_, Text(), area);
    std::erase_if(row, [&](const BoundBox& text) {
        const int y = tilt.undone(static_cast<const Area&>(text)).center_point().y;
        return y <= level.y_min || y >= level.y_max || text.overlap(reference);
    });
    return row;
}

// Right above or below the reference, such as the role below a name.
std::vector<BoundBox> ObjectSearch::lines_of_entry(const BoundBox& reference,
                                                   const WorkingAreaSettings& area) const
{
    Boxes lines = elements_.find_by_text(screen_, Text(), area);
    std::erase_if(lines, [&](const BoundBox& line) {
        const int gap = std::max(line.y_min - reference.y_max, reference.y_min - line.y_max);
        return gap < 0 || gap >= reference.height() ||
               2 * std::abs(line.x_min - reference.x_min) > reference.height();
    });
    return lines;
}

std::vector<BoundBox> ObjectSearch::all_of(const And& all, const WorkingAreaSettings& area, int level) const
{
    Boxes boxes;
    for (const SearchTarget& member : all.objects) {
        Boxes found = find(member, area, level + 1);
        if (found.empty())
            throw AndElementError({}, member, screen_);
        std::ranges::move(found, std::back_inserter(boxes));
    }
    return boxes;
}

std::vector<BoundBox> ObjectSearch::between(const BoundaryArea& boundaries, const WorkingAreaSettings& area,
                                            int level) const
{
    auto first = boundary(boundaries.f_boundary, area, level + 1);
    auto second = boundary(boundaries.s_boundary, area, level + 1);
    return {rectangle_for(boundaries, [&] {
        return boundaries.calc_working_area(first, second, {screen_.width(), screen_.height()});
    })};
}

std::optional<Area> ObjectSearch::boundary(const std::optional<SearchTarget>& target,
                                           const WorkingAreaSettings& area, int level) const
{
    if (!target)
        return {};
    Boxes boxes = only_whole_if_any(find(*target, area, level));
    if (boxes.empty())
        throw BoundaryElementError({}, target, screen_);
    log_other_text(logger_, *target, boxes);
    if (boxes.size() > 1)
        refuse_many(logger_, *target, std::move(boxes), screen_);
    return boxes.front();
}

void ObjectSearch::log_boxes(const std::string& message, int level, const Boxes& boxes) const
{
    if (logger_.is_enabled_for(log_level::DEBUG))
        logger_.debug(std::string(2 * level, ' ') + message,
                      {.image = logging::Image(screen_).draw_boxes(boxes), .data = boxes});
}

}
