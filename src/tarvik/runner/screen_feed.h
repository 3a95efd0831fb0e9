#pragma once

#include "tarvik/ipc/frame_store.h"
#include "tarvik/runner/image_collector.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/runner_events.h"
#include "tarvik/runner/working_area.h"

namespace tarvik {

// The way of a captured screen to the scenario and the viewers: masked, published, checked for changes. A
// screen like the one before costs next to nothing.
class ScreenFeed : private BaseRunnerService
{
public:
    ScreenFeed(const std::string& robot_id, std::shared_ptr<FrameStore> frames, const RunnerEvents& events,
               bool is_streamed);

    void show(const Screen& screen, double time);
    bool is_stable() const { return is_stable_; }
    ImageCollector& collector() { return collector_; }

    std::vector<OfferedService> services(); // what the scenario may call about it
    void reset() { shown_ = {}; }           // after such a call
    FPSWaitingHelper& pacer() { return collector_.fps_wait_helper(); }
    const FPSWaitingHelper& pacer() const { return collector_.fps_wait_helper(); }

private:
    void set_last_image(const CapturedScreen& image) override;
    void notify_stable() override;
    void notify_unstable() override;
    void notify_new_screen() override;
    void notify_effect() override { events_.effect.set(); }
    void notify_input_over() override { events_.input_over.set(); }
    bool awaits_reaction() const override { return !events_.stable_transition.is_set(); }

    const std::shared_ptr<FrameStore> frames_;
    const RunnerEvents& events_;
    const bool is_streamed_;
    MaskService masks_;
    WorkingAreaService working_area_;
    ImageCollector collector_;

    struct Shown
    {
        Screen captured, masked, streamed;
    } shown_;
    bool is_stable_ = false;
};

}
