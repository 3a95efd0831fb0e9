#pragma once

#include "tarvik/config/user_config.h"
#include "tarvik/geometry/bound_box.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace tarvik {

// A recognised box with the kind of element that its label names.
struct UIElement
{
    explicit UIElement(BoundBox box); // throws ValueError when the label is no kind of element

    UIElementType type;
    BoundBox bound_box;

    bool operator==(const UIElement&) const = default; // boxes by value
};

// A normalised text as the search wants to compare it.
std::string comparable_text(std::string text, bool case_sensitive,
                            const NORMALIZATION_CALL_TYPE& user_normalization);

// A control with the texts that label it, or a text with itself and its words. The recognition service keeps
// the groups of a screen for all searches, which add the phrases they find: one thread at a time.
class UIGroup
{
public:
    explicit UIGroup(UIElement element) : ui_element_(std::move(element)) {}
    UIGroup(UIElement element, const UIElement& text);

    const UIElement& ui_element() const { return ui_element_; }
    UIElementType type() const { return ui_element_.type; }
    const BoundBox& bbox() const { return ui_element_.bound_box; }
    const std::vector<BoundBox>& text_boxes() const { return text_boxes_; }
    bool contains_text() const { return !text_boxes_.empty(); }
    std::vector<BoundBox> bound_boxes() const; // the element's, then the texts'

    // The texts that label it, each as a whole: a button has one, an input may have its label and its value.
    std::vector<std::string> whole_texts() const;

    // With the words of a line; ValueError for other elements.
    void append_text_element(const UIElement& text);

    void append_texts_of(const UIGroup& other); // as unique boxes

    // Skips what the group has already. Throws ValueError, and adds nothing, when a box holds no text.
    void append_unique_text_boxes(const std::vector<BoundBox>& boxes);
    void rewrite_text_boxes(std::vector<BoundBox> boxes); // in place of all that the group had

    // Each text box with its text as a search compares it. The pointers hold until the next box is added.
    std::vector<std::pair<std::string, const BoundBox*>>
    get_texts_with_boxes(bool normalized = true, bool case_sensitive = true,
                         const NORMALIZATION_CALL_TYPE& user_normalization = {}) const;

    // What a search found, given how well each text box matched: of a text the best text boxes, of a control
    // its own box with the best text.
    std::vector<BoundBox> get_bound_box_with_text(const std::vector<double>& similarity_scores,
                                                  FindMethod find_method) const;

    std::string debug_form() const; // <UIGroup UIElementType.BUTTON_ELEMENT Save changes|Save|changes/>

private:
    UIElement ui_element_;
    std::vector<BoundBox> text_boxes_;
    std::vector<std::string> whole_texts_;
};

using UIGroupPtr = std::shared_ptr<UIGroup>;

// Every box of the groups once, for pictures in the log.
std::vector<BoundBox> get_bbox_from_ui_group_list(const std::vector<UIGroupPtr>& groups);

}
