/*
 * Runs commands in the calling process instead of a separate runner. A command goes to the fake
 * device, the masks, the image collector or the working area, whichever has the operation. Screens
 * are captured only on demand: when the last image is asked for and there is none yet, or when a
 * wait for a new screen comes. A capture passes from the device through the masks to the
 * collector, and set_last_image keeps the image that last_image returns.
 */
#pragma once

#include "support/fake_device.h"
#include "tarvik/base/sleep.h"
#include "tarvik/runner/image_collector.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/working_area.h"

namespace tarvik {

// A live robot in one process: a fake device with the real masks, image collector and working area beside it.
//
//   auto manager = std::make_shared<FakeRunnerManager>(std::vector{before, after});
//   ProxyDevice(manager->robot_id(), manager).click(box, 0, 0, false);
//   manager->device.calls[0].argument<BoundBox>(0) == box
//
class FakeRunnerManager : public BaseRunnerManager, private BaseRunnerService
{
public:
    explicit FakeRunnerManager(std::vector<Screen> screens = {}, DeviceSpecs specs = DesktopDeviceSpecs{},
                               const std::string& robot_id = "fake-1",
                               std::shared_ptr<BaseStreamingManager> streaming_manager = {})
        : BaseRunnerManager(robot_id, std::move(specs), std::move(streaming_manager)),
          device(std::move(screens), robot_id), masks(robot_id), working_area(robot_id),
          collector_(robot_id, *this, working_area)
    {
    }

    // These are public for tests to prepare and inspect. They stand before collector_, which is
    // constructed with a reference to working_area.
    FakeDevice device;
    MaskService masks;
    WorkingAreaService working_area;
    std::vector<std::string> commands; // every operation that was asked for, also those of masks and the rest
    bool settles = true;               // otherwise waits for a settled screen last until their time-out
    bool is_paused = false;
    std::function<void(ScreenEvent event)> on_wait;

    bool is_started() const override { return is_started_; }
    void start(bool pause = false, const std::optional<std::filesystem::path>& = {}) override
    {
        if (is_started_)
            throw RuntimeError("RunnerManager is already running");
        is_started_ = true;
        is_paused = pause;
    }
    void close() override { is_started_ = false; }
    void pause() override { is_paused = true; }
    void unpause() override { is_paused = false; }

    Value mediate_command(std::string_view name, const ValueList& arguments = {}) override
    {
        // Comes first, so a command refused during a pause doesn't appear in commands.
        check_paused();
        commands.emplace_back(name);
        // Pairs each object with the table of operations it offers, for the name to be looked up
        // in.
        return run_operation({{device, device_operations()},
                              {masks, mask_operations()},
                              {collector_, image_collector_operations()},
                              {working_area, working_area_operations()}},
                             name, arguments);
    }

    CapturedScreen last_image() override
    {
        if (last_image_.screen.empty())
            capture();
        return last_image_;
    }
    bool wait(ScreenEvent event, std::optional<double> timeout) override
    {
        check_paused();
        // Runs before any capture, so the hook can still change the screen that this wait will
        // find.
        if (on_wait)
            on_wait(event);
        if (event == ScreenEvent::effect)
            return true;
        // A new screen is captured at once and the wait succeeds. Other events succeed at once if
        // settles is true; otherwise a time-out of 0.5 means half a second of sleep and then
        // false. That case needs a time-out, as value() throws without one.
        if (event == ScreenEvent::new_screen)
            capture();
        else if (!settles)
            tarvik_sleep(timeout.value());
        return event == ScreenEvent::new_screen || settles;
    }
    void forget(ScreenEvent) override {}

private:
    // Guards commands and waits; last_image works during a pause too.
    void check_paused() const
    {
        if (is_paused)
            throw RuntimeError("Can't execute any command, robot is paused");
    }
    void capture() { collector_.update({masks.apply_masks(device.get_screen()), monotonic_time()}); }

    void set_last_image(const CapturedScreen& image) override { last_image_ = image; }
    void notify_stable() override {}
    void notify_unstable() override {}
    void notify_new_screen() override {}

    // Reports back through the private service interface below the manager, which is why it is
    // given *this.
    ImageCollector collector_;
    CapturedScreen last_image_;
    bool is_started_ = false;
};

}
