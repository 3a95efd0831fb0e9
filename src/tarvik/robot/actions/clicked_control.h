#pragma once

#include "tarvik/robot/find_boxes.h"

namespace tarvik {

// Tells whether a click has done something. A check box, a radio button or a switch always shows it, unless
// it is a radio button that was chosen already. Others often show nothing, as "Save" does, and fail only
// where they are disabled, whatever they were searched as: a grey entry leaves its menu open. Pages tell what
// stands there and what becomes of it; elsewhere the pictures have to: the one in which it was found, and the
// one afterwards.
class ClickedControl
{
public:
    ClickedControl(ServiceFactory& services, const SearchTarget& target, const FoundTargets& found);

    bool wants_switch() const { return wants_switch_; }
    // Before the click, so that its effect isn't that of a window which was behind others.
    void bring_to_front();
    // Right before the click. Throws a SearchObjectError where only a text was found, and nothing beside it
    // that it could belong to: it would be the heading of a column, for one.
    void look();
    // After the wait. Throws a RuntimeError.
    void check() const;

private:
    bool shows_reaction() const;
    void leave_out_tooltips(cv::Mat& changes) const;
    bool has_switched(const cv::Mat& before, const cv::Mat& after) const;
    void point_at_it();
    bool has_frame() const;
    int room_beside(const cv::Rect& text, int direction) const;
    bool is_pale(const BoundBox& box) const;
    bool is_under_veil() const;
    bool is_greyed_out(const BoundBox& box) const;
    bool lies_in_menu() const;
    bool is_marked_by_pointer() const;
    bool is_chosen() const;
    std::optional<Area> switch_beside_text() const;
    BoundBox text_of_entry() const;
    std::vector<BoundBox> texts() const;

    ServiceFactory& services_;
    const SearchTarget target_;
    Screen before_;
    Screen unpointed_; // before the pointer was moved there
    const BoundBox box_;
    const UIElementType kind_; // as it is meant
    const bool wants_switch_;
    std::optional<ControlState> page_;
    std::optional<int> windows_;
    std::vector<Area> tooltips_;
    bool is_grey_ = false;
    bool is_mere_text_ = false;  // where a button was meant
    bool is_pointed_at_ = false; // before the click
    bool is_switch_in_menu_ = false;
    bool is_grey_entry_ = false; // of a menu
    Area place_;                 // where its state shows
};

}
