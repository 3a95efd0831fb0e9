#pragma once

#include "tarvik/runner/runner_manager_base.h"

#include <atomic>
#include <mutex>

namespace tarvik {

// How long to wait for a screen to settle. When a script set the time, its end means to go on with the screen
// as it is; otherwise it is an error.
struct AnimationTimeout
{
    std::optional<int> seconds = 300; // nothing = without limit
    bool set_by_user = false;
};

// The robot's time-out, which its image collector reads and its settings change.
class AnimationTimeoutSlot
{
public:
    AnimationTimeout get() const;
    void set(const AnimationTimeout& timeout);

private:
    mutable std::mutex mutex_;
    AnimationTimeout timeout_;
};

// The screens of a robot, seen from the scenario. May be used by several threads.
class ImageCollectorProxy : public BaseImageCollector
{
public:
    ImageCollectorProxy(std::string robot_id, std::shared_ptr<BaseRunnerManager> runner_manager)
        : BaseImageCollector("services", std::move(robot_id)), runner_manager_(std::move(runner_manager))
    {
    }

    void force_wait_for_screen() override;
    void wait_scene_stability_transition() override;
    void reset_scene_stability_transition() override;
    void begin_input() override;
    void finish_input(double time_to_appear) override;

    // Both try twice when the time runs out.
    Screen get_stable_screen() override;
    Screen get_current_screen() override; // each frame once: the next call waits for the next frame

    std::shared_ptr<BaseContextSetter> set_animation_timeout(std::optional<int> seconds) override;
    std::optional<int> get_animation_timeout() override;
    void set_time_to_stability(double seconds) override;
    std::optional<double> get_time_to_stability() override;
    void set_target_fps(int fps_limit) override;
    std::optional<int> get_target_fps() override;

protected:
    CapturedScreen _get_latest_screen() override;

private:
    bool wait_for_rest(ScreenEvent event, std::string_view advice);
    [[noreturn]] void give_up(std::string reason) const;
    Screen next_screen();

    const std::shared_ptr<BaseRunnerManager> runner_manager_;
    const std::shared_ptr<AnimationTimeoutSlot> timeout_ = std::make_shared<AnimationTimeoutSlot>();
    std::atomic<double> last_handed_out_ = 0; // the capture time
};

}
