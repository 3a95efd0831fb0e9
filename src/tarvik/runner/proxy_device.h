#pragma once

#include "tarvik/device/device.h"
#include "tarvik/runner/runner_manager_base.h"

namespace tarvik {

// The device of a robot, seen from the scenario: each operation runs on the driver in the capture process.
class ProxyDevice : public BaseDevice
{
public:
    ProxyDevice(std::string robot_id, std::shared_ptr<BaseRunnerManager> runner_manager)
        : BaseDevice(std::move(robot_id)), runner_manager_(std::move(runner_manager))
    {
    }

#define TARVIK_OVERRIDE(result, name, parameters, arguments) result name parameters override;
    TARVIK_DEVICE_OPERATIONS(TARVIK_OVERRIDE)
#undef TARVIK_OVERRIDE
    void close() override; // the driver; the robot itself stops the whole capture process instead
    void reset_modifier_keys() override;
    void go_to_end(const AddedText& text) override;
    void check_letters(const std::string& letters, bool secret) override;
    void type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret) override;
    bool is_typing_into_list() override;
    bool replaces_former(const std::string& text) override;
    void type_line(const std::string& text, bool secret) override;
    std::string end_line(bool goes_on, bool may_send) override;
    void check_kept_text() override;
    std::string copy_line() override;
    std::vector<Standing> get_standing(const std::vector<Area>& places) override;
    bool close_menus_before(const BoundBox& target, int offset_x, int offset_y) override;
    void close_menus() override;
    bool bring_to_front(const BoundBox& target) override;
    std::optional<int> count_windows() override;
    std::vector<Area> get_tooltips() override;
    std::optional<ControlState> control_at(const BoundBox& box, bool wants_switch) override;
    bool has_control_reacted() override;

private:
    BaseRunnerManager& manager_for(std::string_view operation) const;

    const std::shared_ptr<BaseRunnerManager> runner_manager_;
};

}
