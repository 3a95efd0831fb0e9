/*
 * Keeps a robot's working area, picks the boxes that count within it and computes areas around
 * boxes. Settings are read and replaced as a whole under a mutex, so a reader never mixes values
 * of two updates. The proxy changes its own copy and then passes the same values on through the
 * runner manager. A context puts its settings in force in _setup and brings the former ones back
 * in _cleanup.
 */
#include "tarvik/runner/working_area.h"

#include "tarvik/geometry/distance.h"
#include "tarvik/image/pixels.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/search/errors.h"

#include <algorithm>
#include <fmt/format.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr double LEAST_SHARE_INSIDE = 0.85;

bool is_mostly_inside(const BoundBox& box, const BoundBox& area)
{
    // Averages both axes, so one can make up for the other: shares of 1.0 and 0.8 give 0.9 and
    // pass, 1.0 and 0.6 give 0.8 and fail.
    auto [share_x, share_y] = box.axes_inside_to_reference_ratio(area);
    return (share_x + share_y) / 2 > LEAST_SHARE_INSIDE;
}

}

bool is_part_of(const BoundBox& box, const BoundBox& reference)
{
    // An equal identifier is enough. Otherwise a box without text needs the same label and area,
    // and a box with text needs the same text and a place inside the whole reference, so that an
    // equal word elsewhere on the screen does not match.
    auto is_same = [&](const BoundBox& part) {
        return box.identifier == part.identifier ||
               (box.text.empty() ? box.label == part.label && Area(box) == Area(part)
                                 : box.text == part.text && box.is_inside(reference));
    };
    return is_same(reference) || std::ranges::any_of(reference.text_boxes, is_same);
}

std::vector<BoundBox> filter_boxes_by_working_area(const std::vector<BoundBox>& boxes,
                                                   const WorkingAreaSettings& settings)
{
    std::vector<BoundBox> kept;
    // Without an area each box passes the first test; without a box to filter, the second.
    std::ranges::copy_if(boxes, std::back_inserter(kept), [&](const BoundBox& box) {
        return (!settings.working_area || is_mostly_inside(box, *settings.working_area)) &&
               !(settings.box_to_filter && is_part_of(box, *settings.box_to_filter));
    });
    return kept;
}

WorkingAreaSettings BaseWorkingArea::settings() const
{
    std::scoped_lock lock(mutex_);
    return settings_;
}

void BaseWorkingArea::update_working_area(const std::optional<BoundBox>& working_area,
                                          bool check_stability_outside,
                                          const std::optional<BoundBox>& box_to_filter)
{
    std::scoped_lock lock(mutex_);
    settings_ = {working_area, check_stability_outside, box_to_filter};
}

Screen WorkingAreaService::draw_working_area(const Screen& screen) const
{
    // Read once, so that the check and the drawing use the same area even when another thread
    // updates it in between.
    auto area = working_area();
    if (!area || screen.empty())
        return screen;
    cv::Mat drawn = copied_frame(screen);
    cv::rectangle(drawn, cv::Point(area->x_min, area->y_min), cv::Point(area->x_max, area->y_max),
                  cv::Scalar(0, 255, 0));
    return Screen(std::move(drawn));
}

const std::vector<Operation>& working_area_operations()
{
    // Lists the one method that the proxy calls by name through call_remote.
    static const std::vector<Operation> operations{TARVIK_OPERATION(BaseWorkingArea, update_working_area)};
    return operations;
}

BoundBox WorkingAreaCheckpoint::as_bound_box() const
{
    // A corner at (100, 50) and an image of 300 x 200 give a box from (100, 50) to (400, 250).
    return BoundBox::from_points(corner, corner.move(image.width(), image.height()),
                                 TarvikCoreElementLabels::WORKING_AREA);
}

std::shared_ptr<WorkingAreaContext>
WorkingAreaServiceProxy::set_working_area(const std::optional<BoundBox>& working_area,
                                          bool check_stability_outside,
                                          const std::optional<BoundBox>& box_to_filter)
{
    // shared_from_this throws std::bad_weak_ptr when no shared_ptr owns the proxy. The context
    // holds the proxy, so it is still there when the former values are restored.
    return make_setting<WorkingAreaContext>(
        shared_from_this(), WorkingAreaSettings{working_area, check_stability_outside, box_to_filter});
}

void WorkingAreaServiceProxy::update_working_area(const std::optional<BoundBox>& working_area,
                                                  bool check_stability_outside,
                                                  const std::optional<BoundBox>& box_to_filter)
{
    // The own copy comes first, so searches in this process use the new area before the remote
    // call returns.
    BaseWorkingArea::update_working_area(working_area, check_stability_outside, box_to_filter);
    call_remote(*runner_manager_, "update_working_area", working_area, check_stability_outside,
                box_to_filter);
}

Screen WorkingAreaServiceProxy::crop_image(const Screen& image) const
{
    auto area = working_area();
    // The qualified name reaches the free function; without it, this method would be found
    // instead.
    return area ? Screen(tarvik::crop_image(image.image(), *area)) : image;
}

void WorkingAreaServiceProxy::add_checkpoint(const std::string& name, const Screen& screenshot,
                                             const Point& upper_left_corner, bool ignore_exception)
{
    std::scoped_lock lock(checkpoints_mutex_);
    // When the exception is to be ignored, an existing checkpoint is replaced. Check and write
    // share one lock, so two callers cannot both find the name free.
    if (!ignore_exception && checkpoints_.contains(name))
        throw WorkingAreaError(fmt::format("Working-area checkpoint with name {} already exist.", name));
    checkpoints_[name] = {screenshot, upper_left_corner};
}

WorkingAreaCheckpoint WorkingAreaServiceProxy::get_checkpoint(const std::string& name) const
{
    std::scoped_lock lock(checkpoints_mutex_);
    auto found = checkpoints_.find(name);
    if (found == checkpoints_.end())
        throw KeyError(fmt::format("Checkpoint with name {} does not exist.", name));
    return found->second;
}

// former_ reads from service_, since the parameter has been moved from by then; service_ must stay
// declared before former_.
WorkingAreaContext::WorkingAreaContext(std::shared_ptr<WorkingAreaServiceProxy> service,
                                       WorkingAreaSettings next)
    : service_(std::move(service)), next_(std::move(next)), former_(service_->settings())
{
}

void WorkingAreaContext::_setup()
{
    WorkingAreaSettings current = service_->settings();
    // The settings may have changed since construction, so each value that differs from the next
    // one is remembered anew. Built over area A for area B, with C set meanwhile, this restores C.
    // When B is already in force, the remembered value stays and is not overwritten by B itself.
    if (current.working_area != next_.working_area)
        former_.working_area = current.working_area;
    if (current.check_stability_outside != next_.check_stability_outside)
        former_.check_stability_outside = current.check_stability_outside;
    if (current.box_to_filter != next_.box_to_filter)
        former_.box_to_filter = current.box_to_filter;
    service_->update_working_area(next_.working_area, next_.check_stability_outside, next_.box_to_filter);
}

void WorkingAreaContext::_cleanup()
{
    service_->update_working_area(former_.working_area, former_.check_stability_outside,
                                  former_.box_to_filter);
}

BoundBox get_min_enclosing_area(const std::vector<BoundBox>& boxes, int extent_x, int extent_y)
{
    // The minimum and maximum of an empty range are undefined, hence the check before them.
    if (boxes.empty())
        throw ValueError("There is no area around no boxes.");
    // The member pointer serves twice: to compare the boxes by that edge and to read it from the
    // box found.
    auto least = [&](int BoundBox::*edge) { return std::ranges::min(boxes, {}, edge).*edge; };
    auto most = [&](int BoundBox::*edge) { return std::ranges::max(boxes, {}, edge).*edge; };
    // Boxes (10, 20)-(30, 40) and (50, 5)-(70, 25) with extents 5 and 0 give (5, 5)-(75, 40).
    // Nothing is clipped, so edges may be negative or lie beyond the screen.
    return {least(&BoundBox::x_min) - extent_x, least(&BoundBox::y_min) - extent_y,
            most(&BoundBox::x_max) + extent_x, most(&BoundBox::y_max) + extent_y,
            TarvikCoreElementLabels::ENCLOSING_AREA};
}

std::optional<BoundBox> get_min_area_from_reference(const std::vector<BoundBox>& boxes,
                                                    const BoundBox& reference, double radius, int extent_x,
                                                    int extent_y)
{
    std::vector<BoundBox> near;
    std::ranges::copy_if(boxes, std::back_inserter(near), [&](const BoundBox& box) {
        return calculate_distance(box.center_point(), reference.center_point()) <= radius;
    });
    // The enclosing area would throw without boxes; here, finding none nearby is an ordinary
    // result.
    if (near.empty())
        return std::nullopt;
    return get_min_enclosing_area(near, extent_x, extent_y);
}

BoundBox expand_area_to_border(const BoundBox& area, const UiSize& display)
{
    // The smallest distance to a border limits all sides. On 1920 x 1080, the area (100,
    // 200)-(500, 400) has gaps of 100, 200, 680 and 1420, so it grows by 100 to (0, 100)-(600,
    // 500). An area that reaches over a border has a negative gap and shrinks.
    int gap = std::min({area.y_min, area.x_min, display.height - area.y_max, display.width - area.x_max});
    return {area.x_min - gap, area.y_min - gap, area.x_max + gap, area.y_max + gap, area.label};
}

}
