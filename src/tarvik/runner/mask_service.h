#pragma once

#include "tarvik/device/operation.h"
#include "tarvik/runner/runner_manager_base.h"
#include "tarvik/services/mask_service.h"

namespace tarvik {

// Keeps the masks beside the device and paints them.
class MaskService : public BaseMaskService
{
public:
    static constexpr std::string_view DEFAULT_GROUP = "__default_group";

    explicit MaskService(std::string robot_id) : BaseMaskService("services", std::move(robot_id)) {}

    void add_screen_mask(const std::vector<ScreenMask>& masks) override;
    void remove_screen_mask(const std::vector<ScreenMask>& masks) override;
    void clear_screen_masks(const std::vector<std::string>& groups) override;
    std::vector<ScreenMask> iter_masks() override;
    Mapping<std::vector<ScreenMask>> get_masks(const std::vector<std::string>& groups,
                                               bool include_all = false) override;
    Screen apply_masks(const Screen& screen) override;

private:
    Mapping<std::vector<ScreenMask>> groups_; // in the order of their first use; none is empty
};

const std::vector<Operation>& mask_operations();

// Gives the masks that were not there before: what a setting that is undone may remove.
std::vector<ScreenMask> add_new_masks(BaseMaskService& service, const std::vector<ScreenMask>& masks);

// The masks of a robot, seen from the scenario.
class MaskServiceProxy : public BaseMaskService
{
public:
    MaskServiceProxy(std::string robot_id, std::shared_ptr<BaseRunnerManager> runner_manager)
        : BaseMaskService("services", std::move(robot_id)), runner_manager_(std::move(runner_manager))
    {
    }

    void add_screen_mask(const std::vector<ScreenMask>& masks) override;
    void remove_screen_mask(const std::vector<ScreenMask>& masks) override;
    void clear_screen_masks(const std::vector<std::string>& groups) override;
    std::vector<ScreenMask> iter_masks() override;
    Mapping<std::vector<ScreenMask>> get_masks(const std::vector<std::string>& groups,
                                               bool include_all = false) override;
    Screen apply_masks(const Screen& screen) override;

private:
    const std::shared_ptr<BaseRunnerManager> runner_manager_;
};

}
