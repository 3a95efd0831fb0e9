#pragma once

#include "tarvik/device/factory.h"
#include "tarvik/runner/screen_feed.h"

namespace tarvik {

// The capture process of one robot. It owns the driver: between frames it runs the scenario's commands, and
// it waits for a target that reconnects or replaces one that is gone.
class RunnerProcess : public BaseService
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
    bool is_at_work() const;
    bool has_dealt_with_input();

    void note_loss(const std::exception& error);
    void note_doubt(bool is_at_work);
    void check_doubt();
    void replace_device();
    void start_anew();
    void check_rival();
    bool has_pages() const;
    void close_device();
    void wait_for_device(const std::string& problem);
    void wait_for_reconnect();
    void wait_while(const std::function<bool()>& condition, const std::string& problem) const;

    ParentProcess& parent_;
    const RunnerEvents events_;
    const std::shared_ptr<FrameStore> frames_;
    const DeviceSpecs specs_;
    ScreenFeed feed_;
    std::unique_ptr<BaseDevice> device_;
    bool is_paused_;
    bool is_loss_told_ = false; // the command that met no browser any more has failed
    std::string loss_;          // why the browser was lost, as far as it is known
    std::string doubt_;         // about the last input, for the scenario

    double session_start_ = 0;            // of a device that replaced another one
    int short_sessions_ = 0;              // in a row
    double last_capture_ = 0;             // when it began
    double busy_until_ = 0;               // the time in which frames come at the full rate
    std::optional<double> failing_since_; // captures fail
};

void run_runner(ParentProcess& parent);

}
