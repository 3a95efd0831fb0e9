#pragma once

#include "tarvik/device/operation.h"
#include "tarvik/runner/effect_watch.h"
#include "tarvik/runner/fps_waiting_helper.h"
#include "tarvik/runner/own_motion.h"
#include "tarvik/runner/stability_checker.h"
#include "tarvik/services/image_collector.h"

namespace tarvik {

class BaseWorkingArea;

// What the image collector tells the scenario's process.
class BaseRunnerService
{
public:
    virtual ~BaseRunnerService() = default;

    virtual void set_last_image(const CapturedScreen& image) = 0;
    virtual void notify_stable() = 0;
    virtual void notify_unstable() = 0;
    virtual void notify_new_screen() = 0;
    virtual void notify_effect() {}                        // of the last input
    virtual void notify_input_over() {}                    // see finish_input
    virtual bool awaits_reaction() const { return false; } // the next change counts, however small it is
};

// Takes the frames in the capture process: publishes each and tells when the screen has settled.
class ImageCollector : public BaseService
{
public:
    ImageCollector(std::string robot_id, BaseRunnerService& runner_service,
                   const BaseWorkingArea& working_area, int fps_limit = 30, double time_to_stability = 0.5);

    void update(const CapturedScreen& frame); // masked
    void reset();                             // the screen has to settle anew
    void begin_anew();                        // another target: what the last one showed is no measure
    FPSWaitingHelper& fps_wait_helper() { return pacer_; }
    const FPSWaitingHelper& fps_wait_helper() const { return pacer_; }

    void force_wait_for_screen();
    void set_time_to_stability(double seconds) { wanted_rest_ = time_to_stability_ = seconds; }
    double get_time_to_stability() { return time_to_stability_; }
    void set_target_fps(int fps); // 5 to 60
    int get_target_fps() { return pacer_.target_fps(); }

    // An input, whose end is looked for once it is sent.
    void begin_input();
    void finish_input(double time_to_appear);
    bool is_being_sent() const { return is_being_sent_; }
    std::optional<VisibleEffect> awaited_effect() const; // nothing = nobody waits
    void end_input();                                    // the target has dealt with it

private:
    std::size_t frames_to_stability() const;
    void set_stable(bool stable);

    BaseRunnerService& runner_service_;
    const BaseWorkingArea& working_area_;
    FPSWaitingHelper pacer_;
    double time_to_stability_;
    std::optional<double> wanted_rest_; // the same, when a script has set it
    StabilityChecker checker_;
    Screen last_;
    bool is_stable_ = false, was_stable_ = false;
    bool has_reacted_ = false; // since the screen was still
    double unstable_since_ = 0;

    OwnMotion own_motion_;
    bool awaited_reaction_ = false; // at the last frame
    EffectWatch effect_;
    bool is_being_sent_ = false;    // an input
    bool is_awaited_ = false;       // the end of the last input
    bool is_motion_normal_ = false; // the target had dealt with it although something moved on
};

const std::vector<Operation>& image_collector_operations();

}
