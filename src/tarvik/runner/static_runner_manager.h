#pragma once

#include "tarvik/ipc/frame_store.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/working_area.h"

#include <atomic>
#include <mutex>

namespace tarvik {

// A robot without a target: it looks at the image that it was given last. Everything stays in this process.
class StaticRunnerManager : public BaseRunnerManager
{
public:
    explicit StaticRunnerManager(std::string robot_id,
                                 std::shared_ptr<BaseStreamingManager> streaming_manager = {});

    void set_image(const Screen& image);
    void delete_image(); // until the next image, mask or working area

    bool is_started() const override { return is_started_; }
    void start(bool pause = false, const std::optional<std::filesystem::path>& logging_folder = {}) override;
    void close() override;
    void pause() override {}
    void unpause() override {}

    // Masks and the working area; each call shows the image anew. What needs a device is refused.
    Value mediate_command(std::string_view name, const ValueList& arguments = {}) override;
    CapturedScreen last_image() override; // throws ImageNotSetError
    bool wait(ScreenEvent, std::optional<double>) override { return true; }
    void forget(ScreenEvent) override {}

private:
    void show();

    std::atomic<bool> is_started_ = false;
    std::mutex mutex_; // guards the rest
    MaskService masks_;
    WorkingAreaService working_area_;
    Screen image_;
    CapturedScreen shown_;
    std::shared_ptr<FrameStore> streamed_; // for viewers, where there are any
};

}
