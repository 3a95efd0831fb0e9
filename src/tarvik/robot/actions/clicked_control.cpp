#include "tarvik/robot/actions/clicked_control.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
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
constexpr int CLEAR = 24;       // levels of a colour; below the pointer many things turn a little lighter
constexpr int DARK = 3 * CLEAR; // a whole area that changes so much has another state
constexpr int EDGE = 2;         // pixels, where the frame of the focus may be
constexpr int LEAST_MARK = 3;   // pixels of a small check mark
constexpr int DIALOG_WIDTH = 150, DIALOG_HEIGHT = 60; // anything as large that comes or goes is an effect
constexpr int WHITE = 255;
constexpr double GREYED_OUT = 0.6; // of the contrast that other texts have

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

// Whether a mark has come or gone inside of a control.
bool has_other_state(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat change, marked;
    cv::subtract(after, before, change, cv::noArray(), CV_16S);
    const cv::Scalar all = usual_colour(change); // that of the background, as in a row below the pointer
    if (cv::norm(all, cv::NORM_INF) > DARK)
        return true;
    cv::absdiff(change, all, change);
    cv::transform(change > CLEAR, marked, cv::Matx13f(1, 1, 1));
    return cv::countNonZero(marked) >= LEAST_MARK;
}

cv::Mat clear_changes(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat change, any;
    cv::absdiff(before, after, change);
    cv::transform(change > CLEAR, any, cv::Matx13f(1, 1, 1));
    return any;
}

bool has_new_dialog(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat joined;
    cv::dilate(clear_changes(before, after), joined, cv::Mat::ones(9, 9, CV_8U));
    return std::ranges::any_of(connected_parts(joined), [](const cv::Rect& thing) {
        return thing.width >= DIALOG_WIDTH && thing.height >= DIALOG_HEIGHT;
    });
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

// The kind of element that a click was meant for.
UIElementType wanted_kind(const SearchTarget& target, const BoundBox& found)
{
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

bool is_switch(UIElementType kind)
{
    return kind == UIElementType::CHECK_BOX_ELEMENT || kind == UIElementType::RADIO_BUTTON_ELEMENT ||
           kind == UIElementType::TOGGLE_ELEMENT;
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

void ClickedControl::look()
{
    if (!wants_switch_ && kind_ != UIElementType::BUTTON_ELEMENT && kind_ != UIElementType::TEXT_ELEMENT)
        return;
    page_ = services_.device_service()->control_at(box_, wants_switch_);
    is_grey_entry_ = !page_ && kind_ == UIElementType::TEXT_ELEMENT && is_greyed_out() && lies_in_menu();
    if (!wants_switch_ || box_.label != TarvikCoreElementLabels::TEXT_ELEMENT ||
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

void ClickedControl::check() const
{
    const bool is_grey_button = !page_ && kind_ == UIElementType::BUTTON_ELEMENT && is_greyed_out();
    const bool is_doubtful =
        wants_switch_ || is_grey_entry_ || is_grey_button || (page_ && page_->is_disabled);
    // Where only its text was recognised, what seems to be a mark may be something else.
    const bool is_grey_text =
        wants_switch_ && box_.label == TarvikCoreElementLabels::TEXT_ELEMENT && is_greyed_out();
    if (!is_doubtful || (page_ && page_->is_switch ? page_->is_chosen : is_chosen() && !is_grey_text))
        return;
    for (const double end = monotonic_time() + PATIENCE; monotonic_time() < end; tarvik_sleep(PAUSE)) {
        const bool is_told = page_ && (page_->is_switch || page_->is_disabled);
        if (page_ && services_.device_service()->has_control_reacted())
            return;
        if (!is_told && shows_reaction())
            return;
    }
    if (is_grey_entry_)
        close_menu();
    if (page_ && page_->is_disabled)
        throw RuntimeError(
            fmt::format("{} is disabled: the click has changed nothing.", target_.text_form()));
    throw RuntimeError(
        fmt::format("The click on {} has changed nothing. It may be disabled. Where that is fine, "
                    "give wait=False.",
                    target_.text_form()));
}

// A radio button that is not chosen has nothing in its middle.
bool ClickedControl::is_chosen() const
{
    const cv::Rect place = rect_of(place_, before_);
    const cv::Rect middle(place.x + place.width / 4, place.y + place.height / 4, place.width / 2,
                          place.height / 2);
    return kind_ == UIElementType::RADIO_BUTTON_ELEMENT && !middle.empty() &&
           contrast(before_.image()(middle)) > CLEAR;
}

bool ClickedControl::shows_reaction() const
{
    const cv::Mat before = before_.image(),
                  after = services_.image_collector_service()->get_current_screen().image();
    if (after.size() != before.size())
        return true;
    cv::Rect place = rect_of(place_, before_);
    if (is_grey_entry_)
        return !lies_in_menu() || has_new_dialog(before, after);
    if (!wants_switch_)
        return cv::countNonZero(clear_changes(before(place), after(place))) > 0 ||
               has_new_dialog(before, after);
    place = without_edge(place, EDGE);
    return has_other_state(before(place), after(place)) || has_new_dialog(before, after);
}

bool ClickedControl::lies_in_menu() const
{
    return services_.device_service()->get_standing({box_}).at(0).is_in_menu;
}

// What the next step names may have a namesake among its entries.
void ClickedControl::close_menu() const
{
    const int x = before_.width() - 1, y = before_.height() - 1;
    try {
        services_.device_service()->close_menus_before(BoundBox(x - 1, y - 1, x, y), 0, 0);
    } catch (const RuntimeError&) { // it stays open
    }
}

bool ClickedControl::is_greyed_out() const
{
    const cv::Rect inner = without_edge(rect_of(box_, before_), 2 * EDGE);
    if (inner.empty() || contrast(before_.image()(inner)) > GREYED_OUT * WHITE)
        return false; // mostly that is all there is to do
    std::vector<int> own, others;
    for (const BoundBox& text : texts())
        (text.is_inside(box_) || box_.is_inside(text) ? own : others)
            .push_back(contrast(before_.image()(rect_of(text, before_))));
    if (own.empty() || others.empty())
        return false;
    // In some dialogs most buttons are disabled at first.
    auto usual = others.begin() + static_cast<std::ptrdiff_t>(2 * others.size() / 3);
    std::ranges::nth_element(others, usual);
    return *std::ranges::max_element(own) < GREYED_OUT * *usual;
}

}
