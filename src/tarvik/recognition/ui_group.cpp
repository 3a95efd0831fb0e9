/*
 * Keeps an element together with the texts that label it, and picks the box that a search gets
 * back. Texts are held twice: text_boxes_ has the boxes to compare, lines as well as their words,
 * while whole_texts_ has each label as one string. A search takes the texts from
 * get_texts_with_boxes, scores them in that order and passes the scores to
 * get_bound_box_with_text, so no box may be added in between.
 */
#include "tarvik/recognition/ui_group.h"

#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <fmt/format.h>
#include <unordered_set>

namespace tarvik {

// The type is read from the label before the box is moved, because members are initialised in the
// order of their declaration. Declaring bound_box first would read a box that was moved from.
UIElement::UIElement(BoundBox box)
    : type(enum_from<UIElementType>(enum_value(box.label))), bound_box(std::move(box))
{
}

std::string comparable_text(std::string text, bool case_sensitive,
                            const NORMALIZATION_CALL_TYPE& user_normalization)
{
    // The user's function runs before the change to lower case, so it sees the original case and
    // its result is lowered too.
    if (user_normalization)
        text = user_normalization(text);
    return case_sensitive ? text : ascii_lower(std::move(text));
}

UIGroup::UIGroup(UIElement element, const UIElement& text) : UIGroup(std::move(element))
{
    append_text_element(text);
}

std::vector<BoundBox> UIGroup::bound_boxes() const
{
    std::vector<BoundBox> boxes{bbox()};
    boxes.insert(boxes.end(), text_boxes_.begin(), text_boxes_.end());
    return boxes;
}

std::vector<std::string> UIGroup::whole_texts() const
{
    if (type() == UIElementType::BUTTON_ELEMENT && !whole_texts_.empty())
        return {join(whole_texts_, " ")};
    return whole_texts_;
}

void UIGroup::append_text_element(const UIElement& text)
{
    if (text.type != UIElementType::TEXT_ELEMENT)
        throw ValueError("Invalid element type, got " + printed(text.type) + ", expect " +
                         printed(UIElementType::TEXT_ELEMENT));
    const BoundBox& box = text.bound_box;
    whole_texts_.push_back(box.text);
    text_boxes_.push_back(box);
    // A line "Save changes" with two inner words gives three text boxes but one whole text.
    // Duplicates are not checked for here.
    if (box.text_type == BBoxExtraConstants::TEXT_TYPE_LINE)
        text_boxes_.insert(text_boxes_.end(), box.text_boxes.begin(), box.text_boxes.end());
}

void UIGroup::append_texts_of(const UIGroup& other)
{
    append_unique_text_boxes(other.text_boxes_);
    // A button hands on its texts joined into one, other elements each of theirs. Unlike the
    // boxes, these are added even if they are there already.
    std::ranges::move(other.whole_texts(), std::back_inserter(whole_texts_));
}

void UIGroup::append_unique_text_boxes(const std::vector<BoundBox>& boxes)
{
    if (std::ranges::any_of(boxes, [](const BoundBox& box) { return box.text.empty(); }))
        throw ValueError("Invalid text boxes, not all of them contain text");
    for (const BoundBox& box : boxes)
        if (std::ranges::find(text_boxes_, box) == text_boxes_.end())
            text_boxes_.push_back(box);
}

void UIGroup::rewrite_text_boxes(std::vector<BoundBox> boxes)
{
    // The parameter is a copy, so a caller may pass the group's own text_boxes() although they are
    // cleared here. whole_texts_ stays as it was.
    text_boxes_.clear();
    append_unique_text_boxes(boxes);
}

std::vector<std::pair<std::string, const BoundBox*>>
UIGroup::get_texts_with_boxes(bool normalized, bool case_sensitive,
                              const NORMALIZATION_CALL_TYPE& user_normalization) const
{
    std::vector<std::pair<std::string, const BoundBox*>> texts;
    texts.reserve(text_boxes_.size());
    for (const BoundBox& box : text_boxes_)
        texts.emplace_back(comparable_text(normalized ? normalize_string(box.text) : box.text, case_sensitive,
                                           user_normalization),
                           &box);
    return texts;
}

std::vector<BoundBox> UIGroup::get_bound_box_with_text(const std::vector<double>& similarity_scores,
                                                       FindMethod find_method) const
{
    if (similarity_scores.size() != text_boxes_.size())
        throw RuntimeError(fmt::format("Different length of text_boxes={} & similarity_scores={}",
                                       text_boxes_.size(), similarity_scores.size()));
    if (text_boxes_.empty())
        return {bbox()};

    auto best = std::ranges::max_element(similarity_scores);
    const BoundBox& best_text = text_boxes_[best - similarity_scores.begin()];
    // Of equal scores max_element returns the first, so 1.0, 1.0 passes an exclusive search, while
    // 0.8, 1.0 finds nothing: the best text must be the group's first box.
    bool is_first_exact =
        best == similarity_scores.begin() && (*best == 1.0 || has(find_method, FindMethod::SIMILAR));
    if (has(find_method, FindMethod::EXCLUSIVE) && !is_first_exact)
        return {};

    if (type() != UIElementType::TEXT_ELEMENT) {
        BoundBox control = bbox();
        control.text = best_text.text;
        control.text_type = best_text.text_type;
        control.text_boxes = best_text.text_boxes;
        return {std::move(control)};
    }
    if (!has(find_method, FindMethod::GLOBAL))
        return {best_text};
    std::vector<BoundBox> found;
    // Every box that shares the best score is returned: scores of 0.9, 1.0, 1.0 give the second
    // and the third.
    for (std::size_t i = 0; i < text_boxes_.size(); ++i)
        if (similarity_scores[i] == *best)
            found.push_back(text_boxes_[i]);
    return found;
}

std::string UIGroup::debug_form() const
{
    std::vector<std::string> texts;
    for (const BoundBox& box : text_boxes_)
        texts.push_back(box.text);
    return "<UIGroup " + printed(type()) + " " + join(texts, "|") + "/>";
}

std::vector<BoundBox> get_bbox_from_ui_group_list(const std::vector<UIGroupPtr>& groups)
{
    // The set drops equal boxes but also their order, so callers cannot rely on any.
    std::unordered_set<BoundBox> boxes;
    for (const UIGroupPtr& group : groups) {
        boxes.insert(group->bbox());
        boxes.insert(group->text_boxes().begin(), group->text_boxes().end());
    }
    return {boxes.begin(), boxes.end()};
}

}
