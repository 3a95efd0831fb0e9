#pragma once

#include "tarvik/device/specs.h"
#include "tarvik/record/transfer.h"
#include "tarvik/runner/streaming_manager_base.h"
#include "tarvik/services/image_collector.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

// What a robot's screens tell those who wait.
enum class ScreenEvent
{
    new_screen,        // a new frame was captured
    stable,            // the screen has settled
    stable_transition, // the screen changed and settled again
    effect,            // the screen has changed since the last input began
    input_over,        // the target has dealt with that input
};

// The scenario's side of one robot: its screens, and the way to everything that happens beside its device.
// Behind it stands a capture process, or only a still image. The proxies of device, masks, image collector
// and working area speak to it.
class BaseRunnerManager : public BaseService
{
public:
    BaseRunnerManager(std::string robot_id, DeviceSpecs specs,
                      std::shared_ptr<BaseStreamingManager> streaming_manager);

    const DeviceSpecs& specs() const { return specs_; }
    bool streaming_enabled() const { return streaming_manager_ && streaming_manager_->is_enabled(); }
    const std::shared_ptr<BaseStreamingManager>& streaming_manager() const { return streaming_manager_; }
    void set_as_streaming_source();

    virtual bool is_started() const = 0;
    // A paused robot captures nothing and refuses commands and waits.
    virtual void start(bool pause = false,
                       const std::optional<std::filesystem::path>& logging_folder = {}) = 0;
    void close() override = 0; // may be called at any time
    virtual void pause() = 0;
    virtual void unpause() = 0;

    // Runs a listed operation beside the device (device/operation.h); its error is thrown here.
    virtual Value mediate_command(std::string_view name, const ValueList& arguments = {}) = 0;

    virtual CapturedScreen last_image() = 0; // masked
    // Why the target does not get on, as far as it is known.
    virtual std::string trouble() const { return {}; }

    // Waits for the event at most so many seconds, without limit for nothing; whether it came. This one
    // function is what a host replaces to make waits interruptible.
    virtual bool wait(ScreenEvent event, std::optional<double> timeout) = 0;
    virtual void forget(ScreenEvent event) = 0; // a wait needs a new one from now on

    bool wait_stable_screen(std::optional<double> timeout) { return wait(ScreenEvent::stable, timeout); }
    bool wait_stable_transition(std::optional<double> timeout)
    {
        return wait(ScreenEvent::stable_transition, timeout);
    }
    void reset_stable_transition() { forget(ScreenEvent::stable_transition); }
    bool wait_for_new_screen(double timeout);

private:
    const DeviceSpecs specs_;
    const std::shared_ptr<BaseStreamingManager> streaming_manager_;
};

// mediate_command with types:  call_remote<int>(manager, "get_tab_id")
template <class Result = void, class... Arguments>
Result call_remote(BaseRunnerManager& manager, std::string_view name, const Arguments&... arguments)
{
    Value result = manager.mediate_command(name, ValueList{sent(arguments)...});
    if constexpr (!std::is_void_v<Result>)
        return received<Result>(result);
}

}
