#pragma once

#include "tarvik/device/operation.h"
#include "tarvik/logging/scoped_setting.h"
#include "tarvik/runner/runner_manager_base.h"

#include <map>
#include <mutex>

namespace tarvik {

// The part of the screen that a robot works in; nothing = the whole screen.
struct WorkingAreaSettings
{
    std::optional<BoundBox> working_area;
    bool check_stability_outside = false; // changes outside count against a settled screen too
    // Left out of results, with its words: the element a search starts from.
    std::optional<BoundBox> box_to_filter;

    bool operator==(const WorkingAreaSettings&) const = default;
};

// The working area of one robot. The scenario's process and the capture process hold a copy each.
class BaseWorkingArea : public BaseService
{
public:
    explicit BaseWorkingArea(std::string robot_id) : BaseService("services", std::move(robot_id)) {}

    std::optional<BoundBox> working_area() const { return settings().working_area; }
    bool check_stability_outside() const { return settings().check_stability_outside; }
    std::optional<BoundBox> box_to_filter() const { return settings().box_to_filter; }
    WorkingAreaSettings settings() const;

    virtual void update_working_area(const std::optional<BoundBox>& working_area,
                                     bool check_stability_outside,
                                     const std::optional<BoundBox>& box_to_filter);

private:
    mutable std::mutex mutex_;
    WorkingAreaSettings settings_;
};

// Whether a box is the reference of a search or one of its words, also where it was recognised anew or read
// from a cache, which gives it another identifier.
bool is_part_of(const BoundBox& box, const BoundBox& reference);

// The boxes that lie mostly inside the area, without the box to filter and its words.
std::vector<BoundBox> filter_boxes_by_working_area(const std::vector<BoundBox>& boxes,
                                                   const WorkingAreaSettings& settings);

class WorkingAreaService : public BaseWorkingArea
{
public:
    using BaseWorkingArea::BaseWorkingArea;

    Screen draw_working_area(const Screen& screen) const; // a green frame on a copy
};

const std::vector<Operation>& working_area_operations();

// A part of the screen, kept under a name.
struct WorkingAreaCheckpoint
{
    Screen image;
    Point corner; // of the image on the screen

    Point center_point() const { return corner.move(image.width() / 2, image.height() / 2); }
    BoundBox as_bound_box() const;
    bool operator==(const WorkingAreaCheckpoint& other) const = default;
};

class WorkingAreaContext;

// The working area as searches and scripts use it. Make it with std::make_shared: its settings share it.
class WorkingAreaServiceProxy : public BaseWorkingArea,
                                public std::enable_shared_from_this<WorkingAreaServiceProxy>
{
public:
    WorkingAreaServiceProxy(std::string robot_id, std::shared_ptr<BaseRunnerManager> runner_manager)
        : BaseWorkingArea(std::move(robot_id)), runner_manager_(std::move(runner_manager))
    {
    }

    // In force at once; the setting restores the former values.
    std::shared_ptr<WorkingAreaContext> set_working_area(const std::optional<BoundBox>& working_area,
                                                         bool check_stability_outside = false,
                                                         const std::optional<BoundBox>& box_to_filter = {});
    void update_working_area(const std::optional<BoundBox>& working_area,
                             bool check_stability_outside = false,
                             const std::optional<BoundBox>& box_to_filter = {}) override;

    std::vector<BoundBox> filter_boxes_by_working_area(const std::vector<BoundBox>& boxes) const
    {
        return tarvik::filter_boxes_by_working_area(boxes, settings());
    }
    Screen crop_image(const Screen& image) const;

    // Throws WorkingAreaError when the name is taken, unless the exception is to be ignored.
    void add_checkpoint(const std::string& name, const Screen& screenshot, const Point& upper_left_corner,
                        bool ignore_exception);
    WorkingAreaCheckpoint get_checkpoint(const std::string& name) const; // throws KeyError

private:
    const std::shared_ptr<BaseRunnerManager> runner_manager_;
    mutable std::mutex checkpoints_mutex_;
    std::map<std::string, WorkingAreaCheckpoint> checkpoints_;
};

class WorkingAreaContext : public BaseContextSetter
{
public:
    WorkingAreaContext(std::shared_ptr<WorkingAreaServiceProxy> service, WorkingAreaSettings next);

    std::optional<BoundBox> working_area() const { return service_->working_area(); } // the current one

protected:
    void _setup() override;
    void _cleanup() override;

private:
    const std::shared_ptr<WorkingAreaServiceProxy> service_;
    const WorkingAreaSettings next_;
    WorkingAreaSettings former_;
};

// The box around all boxes, widened on all sides.
BoundBox get_min_enclosing_area(const std::vector<BoundBox>& boxes, int extent_x = 0, int extent_y = 0);
// The same around those whose centre lies at most so many pixels from the reference's; nothing without any.
std::optional<BoundBox> get_min_area_from_reference(const std::vector<BoundBox>& boxes,
                                                    const BoundBox& reference, double radius,
                                                    int extent_x = 0, int extent_y = 0);
// Grows on all sides alike until it meets the nearest border of the display.
BoundBox expand_area_to_border(const BoundBox& area, const UiSize& display = {1920, 1080});

}
