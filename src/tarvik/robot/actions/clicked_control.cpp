#include "tarvik/robot/actions/clicked_control.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/constants/switches.h"
#include "tarvik/image/pixels.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include "tarvik/services/image_collector.h"

#include <algorithm>
#include <fmt/format.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr double PATIENCE = 3, PAUSE = 0.2; // seconds for a slow program to show what it did
constexpr double PATIENCE_WITH_MARK = 1;
constexpr int CLEAR = 24;       // levels of a colour; below the pointer many things turn a little lighter
constexpr int DARK = 3 * CLEAR; // a whole area that changes so much has another state
constexpr int EDGE = 2;         // pixels, where the frame of the focus may be
constexpr int LEAST_MARK = 3;   // pixels of a small check mark
constexpr int DIALOG_WIDTH = 150, DIALOG_HEIGHT = 60; // anything as large that comes or goes is an effect
constexpr int WHITE = 255;
constexpr double GREYED_OUT = 0.6; // of the contrast that other texts have
constexpr double SAME_SHAPE = 0.8; // correlation
constexpr int CURSOR = 6;          // pixels that the text cursor takes, or keeps from the text

cv::Rect rect_of(const Area& area, const Screen& screen)
{
    return cv::Rect(area.x_min, area.y_min, area.width(), area.height()) &
           cv::Rect({}, screen.image().size());
}

cv::Rect without_edge(const cv::Rect& place, int edge)
{
    if (std::min(place.width, place.height) <= 3 * edge)
        return place;
    return {place.x + edge, place.y + edge, place.width - 2 * edge, place.height - 2 * edge};
}

int median(cv::Mat one_channel)
{
    std::vector<short> values(one_channel.begin<short>(), one_channel.end<short>());
    auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
    std::ranges::nth_element(values, middle);
    return *middle;
}

cv::Scalar usual_colour(const cv::Mat& picture)
{
    cv::Scalar colour;
    cv::Mat values, part;
    picture.convertTo(values, CV_16S);
    for (int channel = 0; channel < values.channels(); ++channel) {
        cv::extractChannel(values, part, channel);
        colour[channel] = median(part);
    }
    return colour;
}

// Between a text and its background.
int contrast(const cv::Mat& text)
{
    cv::Mat grey, depth;
    cv::cvtColor(text, grey, cv::COLOR_BGR2GRAY);
    grey.convertTo(depth, CV_16S);
    double most = 0;
    cv::minMaxLoc(cv::abs(depth - median(depth)), nullptr, &most);
    return static_cast<int>(most);
}

// Links and texts of rows that are selected have a colour, which may be as pale as what is greyed out.
bool is_coloured(const cv::Mat& text)
{
    constexpr double TINTED = 24, COLOURED = 48; // levels; the edges of letters may have all colours
    const auto tint = [](const cv::Scalar& colour) {
        const auto [least, most] = std::minmax({colour[0], colour[1], colour[2]});
        return most - least;
    };
    const cv::Scalar background = usual_colour(text);
    cv::Mat depth;
    cv::absdiff(text, background, depth);
    cv::transform(depth, depth, cv::Matx13f(1 / 3.0F, 1 / 3.0F, 1 / 3.0F));
    double most = 0;
    cv::minMaxLoc(depth, nullptr, &most);
    return tint(background) > TINTED || tint(cv::mean(text, depth > most / 2)) > COLOURED;
}

cv::Mat change_between(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat change;
    cv::subtract(after, before, change, cv::noArray(), CV_16S);
    return change;
}

// Whether the row of a list or table has got another colour, as the one with a control that was clicked does,
// whatever became of the control. A veil over the window reaches further.
bool is_row_marked(const cv::Mat& before, const cv::Mat& after, const cv::Rect& control)
{
    constexpr int HIGHEST_ROW = 160; // pixels
    const auto is_recoloured = [&](int y) {
        const cv::Rect beside =
            cv::Rect(control.br().x + EDGE, y, 2 * EDGE, control.height) & cv::Rect({}, before.size());
        return !beside.empty() &&
               cv::norm(usual_colour(change_between(before(beside), after(beside))), cv::NORM_INF) > CLEAR;
    };
    return is_recoloured(control.y) &&
           !(is_recoloured(control.y - HIGHEST_ROW / 2) && is_recoloured(control.y + HIGHEST_ROW / 2));
}

// Whatever its colours are now.
bool has_same_shape(const cv::Mat& before, const cv::Mat& after, bool may_be_inverted)
{
    const bool was_marked = contrast(before) > CLEAR, is_marked = contrast(after) > CLEAR;
    if (!was_marked || !is_marked)
        return was_marked == is_marked;
    cv::Mat one, other, likeness;
    cv::cvtColor(before, one, cv::COLOR_BGR2GRAY);
    cv::cvtColor(after, other, cv::COLOR_BGR2GRAY);
    cv::matchTemplate(one, other, likeness, cv::TM_CCOEFF_NORMED);
    const float same = likeness.at<float>(0, 0);
    return (may_be_inverted ? std::abs(same) : same) >= SAME_SHAPE;
}

// Whether a mark has come or gone inside of a control.
bool has_other_state(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat change = change_between(before, after), marked;
    const cv::Scalar all = usual_colour(change); // that of the background, as in a row below the pointer
    if (cv::norm(all, cv::NORM_INF) > DARK)
        return true;
    cv::absdiff(change, all, change);
    cv::transform(change > CLEAR, marked, cv::Matx13f(1, 1, 1));
    return cv::countNonZero(marked) >= LEAST_MARK;
}

// Whether a control looks pressed in now, or no longer: its light and dark edges have changed places.
bool has_other_relief(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat one, other, change;
    cv::cvtColor(before, one, cv::COLOR_BGR2GRAY);
    cv::cvtColor(after, other, cv::COLOR_BGR2GRAY);
    cv::subtract(other, one, change, cv::noArray(), CV_16S);
    const cv::Mat upper = change.rowRange(0, change.rows / 2),
                  lower = change.rowRange(change.rows / 2, change.rows);
    const auto is_most_of_edge = [&](const cv::Mat& changed) {
        return 2 * cv::countNonZero(changed) >= change.cols;
    };
    return (is_most_of_edge(upper < -2 * CLEAR) && is_most_of_edge(lower > 2 * CLEAR)) ||
           (is_most_of_edge(upper > 2 * CLEAR) && is_most_of_edge(lower < -2 * CLEAR));
}

cv::Mat clear_changes(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat change, any;
    cv::absdiff(before, after, change);
    cv::transform(change > CLEAR, any, cv::Matx13f(1, 1, 1));
    return any;
}

// The title and the frame of a window change when a click gives it the focus.
bool has_new_dialog(const cv::Mat& changes)
{
    constexpr int TITLE = 40, FRAME = 10; // pixels
    constexpr double LEAST_TEXT = 0.005;  // of its area
    cv::Mat joined;
    cv::dilate(changes, joined, cv::Mat::ones(9, 9, CV_8U));
    return std::ranges::any_of(connected_parts(joined), [&](const cv::Rect& thing) {
        const cv::Rect inside(thing.x + FRAME, thing.y + TITLE, thing.width - 2 * FRAME,
                              thing.height - TITLE - FRAME);
        return thing.width >= DIALOG_WIDTH && thing.height >= DIALOG_HEIGHT &&
               cv::countNonZero(changes(inside)) > LEAST_TEXT * inside.area();
    });
}

// Whether one of the parts that have changed is a text cursor: a straight line, which may have a short one at
// each end. The lines of a digit have others beside them.
bool is_text_cursor(const cv::Mat& changes, const std::vector<cv::Rect>& parts, const cv::Rect& part)
{
    constexpr int LEAST_HEIGHT = 10; // pixels
    if (part.width > CURSOR || part.height < LEAST_HEIGHT)
        return false;
    const cv::Mat line = changes(cv::Rect(part.x, part.y + 1, part.width, part.height - 2));
    const cv::Rect around(part.x - part.height / 2, part.y, part.width + part.height, part.height);
    return cv::countNonZero(line != cv::repeat(line.row(0), line.rows, 1)) == 0 &&
           std::ranges::none_of(parts, [&](const cv::Rect& other) {
               return other != part && other.width <= CURSOR && !(other & around).empty();
           });
}

// All but the blinking of a text cursor, and the frame of a field that has only lost the focus.
bool has_new_shape(const cv::Mat& changes, const cv::Rect& clicked)
{
    constexpr int FRAME = 4, LEAST_FIELD = 16, NEAR = 60; // pixels
    cv::Mat joined; // across the edges of letters, on which a cursor shows less
    cv::morphologyEx(changes, joined, cv::MORPH_CLOSE, cv::Mat::ones(5, 1, CV_8U));
    cv::Mat rest = joined.clone();
    const std::vector<cv::Rect> parts = connected_parts(joined);
    for (const cv::Rect& part : parts)
        if (is_text_cursor(joined, parts, part))
            rest(part).setTo(0);
    const cv::Rect all = cv::boundingRect(rest);
    if (std::min(all.width, all.height) < LEAST_FIELD)
        return !all.empty();
    const cv::Rect around(clicked.x - NEAR, clicked.y - NEAR, clicked.width + 2 * NEAR,
                          clicked.height + 2 * NEAR);
    const cv::Rect inside(all.x + FRAME, all.y + FRAME, all.width - 2 * FRAME, all.height - 2 * FRAME);
    const int filling = cv::countNonZero(rest(inside)), frame = cv::countNonZero(rest) - filling;
    const bool is_frame = filling <= CURSOR * inside.height && 2 * frame >= all.width + all.height;
    return !is_frame || !(all & around).empty();
}

// The kind of element that a click was meant for.
UIElementType wanted_kind(const SearchTarget& target, const BoundBox& found)
{
    if (target.area()) // which an earlier search may have found
        return found.label == TarvikCoreElementLabels::BUTTON_ELEMENT  ? UIElementType::BUTTON_ELEMENT
               : found.label == TarvikCoreElementLabels::TEXT_ELEMENT  ? UIElementType::TEXT_ELEMENT
               : found.label == TarvikCoreElementLabels::INPUT_ELEMENT ? UIElementType::INPUT_ELEMENT
                                                                       : UIElementType::PREDICT_ELEMENT;
    const SearchObject* object = target.object().get();
    if (auto* element = dynamic_cast<const InternalElement*>(object))
        return element->ui_element_type;
    if (auto* relative = dynamic_cast<const PositionalSearchObject*>(object))
        return wanted_kind(relative->object_to_find, found);
    if (auto* custom = dynamic_cast<const CustomSearchObject*>(object))
        return wanted_kind(custom->object_to_find, found);
    if (auto* any = dynamic_cast<const Or*>(object); any && found.or_index >= 0)
        return wanted_kind(any->objects.at(static_cast<std::size_t>(found.or_index)), found);
    return UIElementType::PREDICT_ELEMENT;
}

}

ClickedControl::ClickedControl(ServiceFactory& services, const SearchTarget& target,
                               const FoundTargets& found)
    : services_(services), target_(target), before_(found.screen), box_(found.boxes.front()),
      kind_(wanted_kind(target, box_)), wants_switch_(is_switch(kind_)), place_(box_)
{
}

std::vector<BoundBox> ClickedControl::texts() const
{
    return services_.search_object_service()->find_elements_by_text(before_, Text());
}

void ClickedControl::bring_to_front()
{
    const bool may_be_grey =
        (kind_ == UIElementType::BUTTON_ELEMENT || kind_ == UIElementType::INPUT_ELEMENT) && is_pale(box_);
    if ((!wants_switch_ && !may_be_grey) || !services_.device_service()->bring_to_front(box_))
        return;
    const auto image_collector = services_.image_collector_service();
    image_collector->begin_input();
    image_collector->finish_input(0);
    before_ = image_collector->get_current_screen();
}

void ClickedControl::look()
{
    page_ = services_.device_service()->control_at(box_, wants_switch_);
    const bool shows_whether_enabled = kind_ == UIElementType::BUTTON_ELEMENT ||
                                       kind_ == UIElementType::TEXT_ELEMENT ||
                                       kind_ == UIElementType::INPUT_ELEMENT;
    if (!wants_switch_ && !shows_whether_enabled)
        return;
    windows_ = services_.device_service()->count_windows();
    tooltips_ = services_.device_service()->get_tooltips();
    is_switch_in_menu_ = !page_ && wants_switch_ && lies_in_menu();
    const BoundBox shown = is_switch_in_menu_ ? text_of_entry() : box_;
    is_grey_ = !page_ && (!wants_switch_ || is_switch_in_menu_) &&
               (is_greyed_out(shown) || (kind_ != UIElementType::BUTTON_ELEMENT && is_under_veil()));
    is_grey_entry_ =
        is_grey_ && (is_switch_in_menu_ || (kind_ == UIElementType::TEXT_ELEMENT && lies_in_menu()));
    const bool has_colour = is_coloured(before_.image()(rect_of(shown, before_))); // as the chosen one
    if (is_grey_entry_ && !has_colour && !is_marked_by_pointer()) { // a click may close its menu all the same
        close_opened_menus(services_);
        throw RuntimeError(
            fmt::format("{} is greyed out in its menu, so it was not clicked.", target_.text_form()));
    }
    is_mere_text_ = !page_ && kind_ == UIElementType::BUTTON_ELEMENT &&
                    box_.label == TarvikCoreElementLabels::TEXT_ELEMENT && !has_frame();
    if (!is_grey_entry_ &&
        (is_mere_text_ || (is_grey_ && (kind_ != UIElementType::BUTTON_ELEMENT || has_mere_signs()))))
        point_at_it();
    if (!wants_switch_ || is_switch_in_menu_ || box_.label != TarvikCoreElementLabels::TEXT_ELEMENT ||
        (page_ && !page_->is_heading))
        return;
    const std::optional<Area> place = page_ ? std::nullopt : switch_beside_text();
    if (!place)
        throw SearchObjectError("", target_, before_);
    place_ = *place;
}

// Any shape on the row of the text that is closer to it than to other texts, and no line of a table. In dark
// windows an empty check box hardly differs from what is around it.
std::optional<Area> ClickedControl::switch_beside_text() const
{
    constexpr int LEAST = 8, MOST = 80, REACH = 24; // pixels
    constexpr int BARELY_SEEN = 3;                  // levels of a colour
    const int middle = box_.center_point().y;
    int left = std::max(box_.x_min - MOST, 0), right = before_.width();
    for (const BoundBox& text : texts()) {
        const bool may_be_mark = text.width() < 2 * text.height(); // a cross in a box reads as an x
        if (text.y_max <= middle || text.y_min > middle || text.overlap(box_) || may_be_mark)
            continue;
        if (text.x_max <= box_.x_min)
            left = std::max(left, text.x_max + 1);
        else if (text.x_min >= box_.x_max)
            right = std::min(right, text.x_min - 1);
    }
    const cv::Scalar background = usual_colour(before_.image()(rect_of(box_, before_)));
    std::optional<Area> nearest;
    int least_gap = before_.width();
    for (const cv::Rect& side :
         {cv::Rect(left, middle - REACH, box_.x_min - 1 - left, 2 * REACH),
          cv::Rect(box_.x_max + 1, middle - REACH, right - box_.x_max - 1, 2 * REACH)}) {
        const cv::Rect place = side & cv::Rect({}, before_.image().size());
        if (place.width < LEAST)
            continue;
        cv::Mat shapes;
        cv::absdiff(before_.image()(place), background, shapes);
        cv::transform(shapes > BARELY_SEEN, shapes, cv::Matx13f(1, 1, 1));
        const bool is_left = place.x < box_.x_min;
        const cv::Rect near(is_left ? std::max(place.width - MOST / 2, 0) : 0, place.height / 2 - LEAST,
                            std::min(place.width, MOST / 2), 2 * LEAST);
        if (cv::countNonZero(shapes(near & cv::Rect({}, shapes.size()))) >
            near.area() / 2) // a picture, or colours that run
            return Area(place.x + near.x, middle - LEAST, place.x + near.x + near.width, middle + LEAST);
        for (const cv::Rect& thing : connected_parts(shapes)) {
            const int y = thing.y + place.y, x = thing.x + place.x;
            const int gap = std::max(x - box_.x_max, box_.x_min - x - thing.width);
            const bool is_cut_off = thing.y == 0 || thing.br().y == place.height;
            if (std::min(thing.width, thing.height) >= LEAST && thing.width <= MOST && !is_cut_off &&
                y <= middle && middle < y + thing.height && gap < least_gap) {
                nearest = Area(x, y, x + thing.width, y + thing.height);
                least_gap = gap;
            }
        }
    }
    return nearest;
}

// Behind the mark, if there is one.
BoundBox ClickedControl::text_of_entry() const
{
    const int y = box_.center_point().y;
    std::vector<BoundBox> row = texts();
    std::erase_if(row, [&](const BoundBox& text) {
        return text.y_max <= y || text.y_min > y || text.x_min < box_.x_max;
    });
    const auto nearest = std::ranges::min_element(row, {}, &Area::x_min);
    return box_.label == TarvikCoreElementLabels::TEXT_ELEMENT || nearest == row.end() ? box_ : *nearest;
}

// What shows that can be clicked. Nothing else on the screen shall change with the pointer later.
void ClickedControl::point_at_it()
{
    place_ = Area(box_.x_min - CURSOR, box_.y_min, box_.x_max + CURSOR, box_.y_max);
    const cv::Mat around = before_.image()(rect_of(place_, before_));
    // A hint in a field is as pale, but the text cursor may be before it.
    if (kind_ != UIElementType::BUTTON_ELEMENT)
        is_grey_ = is_grey_ && contrast(around) <= GREYED_OUT * WHITE && !is_coloured(around);
    if (!is_grey_ && !is_mere_text_)
        return;
    unpointed_ = before_;
    if (is_marked_by_pointer())
        is_grey_ = is_mere_text_ = false;
    before_ = services_.image_collector_service()->get_current_screen();
    tooltips_ = services_.device_service()->get_tooltips(); // which go with the click
    is_pointed_at_ = true;
}

// Whether another colour ends the background of the text, right above and below it. The headline of a dialog
// may stand in such a strip, at its left end. So does the entry of a list, which has a colour when selected.
bool ClickedControl::has_frame() const
{
    constexpr int BARELY_SEEN = 3;     // levels of a colour
    constexpr double MOST_OF_IT = 0.9; // of the width of the text
    const cv::Rect text = rect_of(box_, before_);
    const cv::Scalar background = usual_colour(before_.image()(text));
    const auto has_line = [&](int from) {
        const cv::Rect place =
            cv::Rect(text.x, from, text.width, text.height) & cv::Rect({}, before_.image().size());
        if (place.height < text.height)
            return true;
        cv::Mat others;
        cv::absdiff(before_.image()(place), background, others);
        cv::transform(others > BARELY_SEEN, others, cv::Matx13f(1, 1, 1));
        for (int y = 0; y < others.rows; ++y)
            if (cv::countNonZero(others.row(y)) >= MOST_OF_IT * others.cols)
                return true;
        return false;
    };
    return has_line(text.y - text.height) && has_line(text.br().y) &&
           (std::abs(room_beside(text, -1) - room_beside(text, 1)) <= 6 * text.height ||
            is_coloured(before_.image()(text)));
}

// Such as "...", which are too thin to tell whether they are greyed out.
bool ClickedControl::has_mere_signs() const
{
    return std::ranges::none_of(texts(), [&](const BoundBox& text) {
        return text.is_inside(box_) && std::ranges::any_of(text.text, ascii::is_letter_or_digit);
    });
}

// Up to the next thing on the row of the text, in pixels.
int ClickedControl::room_beside(const cv::Rect& text, int direction) const
{
    constexpr int BARELY_SEEN = 3, SOFT_EDGE = 3; // levels of a colour; pixels that belong to the letters
    const cv::Mat row = before_.image().rowRange(text.y, text.br().y);
    int room = 0;
    for (int x = direction < 0 ? text.x - SOFT_EDGE : text.br().x + SOFT_EDGE - 1;
         x + direction >= 0 && x + direction < row.cols; x += direction, ++room)
        if (cv::norm(row.col(x), row.col(x + direction), cv::NORM_INF) > BARELY_SEEN)
            break;
    return room;
}

void ClickedControl::check() const
{
    const bool is_doubtful = wants_switch_ || is_grey_ || is_mere_text_ || (page_ && page_->is_disabled);
    // Where only its text was recognised, what seems to be a mark may be something else.
    const bool is_grey_text =
        wants_switch_ && box_.label == TarvikCoreElementLabels::TEXT_ELEMENT && is_greyed_out(box_);
    if (!is_doubtful ||
        (page_ && page_->is_switch ? page_->is_chosen : !is_switch_in_menu_ && is_chosen() && !is_grey_text))
        return;
    for (const double end = monotonic_time() + PATIENCE; monotonic_time() < end; tarvik_sleep(PAUSE)) {
        const bool is_told = page_ && (page_->is_switch || page_->is_disabled);
        if (page_ && services_.device_service()->has_control_reacted())
            return;
        if (!is_told && shows_reaction())
            return;
    }
    if (is_grey_entry_)
        close_opened_menus(services_);
    if (page_ && page_->is_disabled)
        throw RuntimeError(
            fmt::format("{} is disabled: the click has changed nothing.", target_.text_form()));
    if (is_mere_text_)
        throw RuntimeError(
            fmt::format("The click on {} has changed nothing. There is only a text, and no button around "
                        "it. Where that is fine, give wait=False.",
                        target_.text_form()));
    throw RuntimeError(
        fmt::format("The click on {} has changed nothing. It may be disabled. Where that is fine, "
                    "give wait=False.",
                    target_.text_form()));
}

// A radio button that is not chosen has nothing in its middle. The diamonds of some older programs are filled
// all over, and leave the corners free.
bool ClickedControl::is_chosen() const
{
    constexpr double MIDDLE_GREY = 128;
    const cv::Rect place = rect_of(place_, before_);
    if (kind_ != UIElementType::RADIO_BUTTON_ELEMENT || std::min(place.width, place.height) < 4 * EDGE)
        return false;
    const cv::Mat picture = before_.image()(place);
    const auto brightness = [&](double x, double y) {
        return cv::mean(
            picture.at<cv::Vec3b>(cvRound(y * (place.height - 1)), cvRound(x * (place.width - 1))))[0];
    };
    constexpr double CORNER = 0.2; // inside of a circle
    const double outside = brightness(0, 0), filling = brightness(0.5, 0.5);
    const bool has_free_corners = std::abs(brightness(CORNER, CORNER) - outside) < CLEAR / 2.0 &&
                                  std::abs(brightness(1 - CORNER, 1 - CORNER) - outside) < CLEAR / 2.0;
    if (has_free_corners)
        return (outside < MIDDLE_GREY ? filling - outside : outside - filling) > 2 * CLEAR;
    const cv::Rect middle(place.width / 4, place.height / 4, place.width / 2, place.height / 2);
    return contrast(picture(middle)) > CLEAR;
}

bool ClickedControl::shows_reaction() const
{
    BaseDevice& device = *services_.device_service();
    const cv::Mat before = before_.image(),
                  after = services_.image_collector_service()->get_current_screen().image();
    if (after.size() != before.size())
        return true;
    const std::optional<int> windows = device.count_windows();
    const bool has_new_window = windows && windows_ && *windows > *windows_; // a menu, or it asks first
    const cv::Rect place = rect_of(place_, before_);
    if (has_new_window || ((is_grey_entry_ || is_switch_in_menu_) && !lies_in_menu()) ||
        (wants_switch_ && has_switched(before, after)))
        return true;
    const bool shows_windows_alone = wants_switch_ && (windows || is_row_marked(before, after, place));
    if (shows_windows_alone) // what else changes may tell of the row that is selected now
        return false;
    cv::Mat changes = clear_changes(before, after);
    leave_out_tooltips(changes);
    if (is_pointed_at_) // some programs draw their tooltips into the window, from which the click takes them
        changes &= clear_changes(unpointed_.image(), after);
    if (is_pointed_at_ && has_new_shape(changes, place))
        return true;
    const bool may_be_hovered = wants_switch_ || is_grey_entry_;
    return (!may_be_hovered && cv::countNonZero(changes(place)) > 0) || has_new_dialog(changes);
}

void ClickedControl::leave_out_tooltips(cv::Mat& changes) const
{
    for (const std::vector<Area>& tooltips : {tooltips_, services_.device_service()->get_tooltips()})
        for (const Area& tooltip : tooltips)
            changes(rect_of(tooltip, before_)).setTo(0);
}

bool ClickedControl::has_switched(const cv::Mat& before, const cv::Mat& after) const
{
    const cv::Rect place = rect_of(place_, before_), inside = without_edge(place, EDGE);
    return is_row_marked(before, after, place)
               ? !has_same_shape(before(inside), after(inside), kind_ != UIElementType::TOGGLE_ELEMENT)
               : has_other_state(before(inside), after(inside)) ||
                     has_other_relief(before(place), after(place));
}

bool ClickedControl::lies_in_menu() const
{
    return services_.device_service()->get_standing({box_}).at(0).is_in_menu;
}

// As entries are that can be chosen.
bool ClickedControl::is_marked_by_pointer() const
{
    services_.device_service()->move_over(box_, 0, 0);
    const cv::Rect place = rect_of(place_, before_);
    for (const double end = monotonic_time() + PATIENCE_WITH_MARK; monotonic_time() < end;
         tarvik_sleep(PAUSE / 2)) {
        const cv::Mat now = services_.image_collector_service()->get_current_screen().image();
        if (now.size() != before_.image().size())
            return true;
        cv::Mat changes = differing_pixels(before_.image(), now);
        leave_out_tooltips(changes);
        if (cv::countNonZero(changes(place)) > 0)
            return true;
    }
    return false;
}

// Mostly this is all there is to ask.
bool ClickedControl::is_pale(const BoundBox& box) const
{
    const cv::Rect inner = without_edge(rect_of(box, before_), 2 * EDGE);
    return !inner.empty() && contrast(before_.image()(inner)) <= GREYED_OUT * WHITE;
}

// A panel in front may darken what takes no clicks meanwhile. Nobody else writes black on such a grey.
bool ClickedControl::is_under_veil() const
{
    constexpr int DARKEST = 60, LIGHTEST = 150; // levels of the ground
    constexpr double BLACK = 0.8;               // of the way from there
    const cv::Mat place = before_.image()(rect_of(box_, before_));
    const cv::Scalar ground = usual_colour(place);
    const double level = (ground[0] + ground[1] + ground[2]) / 3;
    cv::Mat grey;
    cv::cvtColor(place, grey, cv::COLOR_BGR2GRAY);
    double darkest = 0;
    cv::minMaxLoc(grey, &darkest);
    return level >= DARKEST && level <= LIGHTEST && !is_coloured(place) && darkest <= (1 - BLACK) * level;
}

bool ClickedControl::is_greyed_out(const BoundBox& box) const
{
    if (!is_pale(box))
        return false;
    std::vector<int> own, others;
    const cv::Rect whole = rect_of(box, before_), inner = without_edge(whole, 2 * EDGE);
    const cv::Rect own_place = box.label == TarvikCoreElementLabels::TEXT_ELEMENT ? whole : inner;
    for (const BoundBox& text : texts()) {
        const int middle = text.center_point().y;
        // Of a longer one, as beside an open menu or in a row of buttons.
        const bool is_part =
            !text.is_inside(box) &&
            (box.is_inside(text) || (whole.y < middle && middle < whole.br().y && text.x_min <= own_place.x &&
                                     own_place.br().x <= text.x_max));
        (is_part || text.is_inside(box) ? own : others)
            .push_back(contrast(before_.image()(is_part ? own_place : rect_of(text, before_))));
    }
    const cv::Mat inside = before_.image()(inner);
    if (own.empty() && kind_ == UIElementType::INPUT_ELEMENT && contrast(inside) > CLEAR)
        own.push_back(contrast(inside)); // the arrow of an empty drop-down list
    if (own.empty() || others.empty())
        return false;
    // In some dialogs most buttons are disabled at first.
    auto usual = others.begin() + static_cast<std::ptrdiff_t>(2 * others.size() / 3);
    std::ranges::nth_element(others, usual);
    return *std::ranges::max_element(own) < GREYED_OUT * *usual;
}

}
