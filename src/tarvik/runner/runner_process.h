#pragma once

#include "tarvik/device/factory.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/runner/image_collector.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/runner_events.h"
#include "tarvik/runner/working_area.h"

namespace tarvik {

// The capture process of one robot. It owns the driver: between frames it runs the scenario's commands, and
// it waits for a target that reconnects or replaces one that is gone.
class RunnerProcess : public BaseService, private BaseRunnerService
{
public:
    explicit RunnerProcess(ParentProcess& parent);

    void run(); // until the parent process wants it to end

private:
    void loop();
    void serve_commands();
    void execute(const Command& command);
    double time_to_next_frame() const;
    void capture();
    std::optional<Screen> take_screen();
    void show(const Screen& screen);

    void replace_device();
    void close_device();
    void wait_for_device(const std::string& problem);
    void wait_for_reconnect();
    void wait_while(const std::function<bool()>& condition, const std::string& problem) const;

    void set_last_image(const CapturedScreen& image) override;
    void notify_stable() override;
    void notify_unstable() override;
    void notify_new_screen() override;

    ParentProcess& parent_;
    const RunnerEvents events_;
    const std::shared_ptr<FrameStore> frames_;
    const DeviceSpecs specs_;
    const bool is_streamed_;
    bool is_paused_;

    std::unique_ptr<BaseDevice> device_;
    MaskService masks_;
    WorkingAreaService working_area_;
    ImageCollector collector_;

    struct Shown // a frame like the one before costs nothing, unless a command came between
    {
        Screen captured, masked, streamed;
    } shown_;
    bool is_stable_ = false;
    double last_capture_ = 0;             // when it began
    double busy_until_ = 0;               // the time in which frames come at the full rate
    std::optional<double> failing_since_; // captures fail
};

void run_runner(ParentProcess& parent);

}
