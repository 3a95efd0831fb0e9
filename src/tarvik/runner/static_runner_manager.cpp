#include "tarvik/runner/static_runner_manager.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/sleep.h"
#include "tarvik/device/device.h"
#include "tarvik/ipc/frame_store.h"

namespace tarvik {

StaticRunnerManager::StaticRunnerManager(std::string robot_id,
                                         std::shared_ptr<BaseStreamingManager> streaming_manager)
    : BaseRunnerManager(robot_id, StaticSpecs{}, std::move(streaming_manager)), masks_(robot_id),
      working_area_(robot_id)
{
}

void StaticRunnerManager::start(bool, const std::optional<std::filesystem::path>& logging_folder)
{
    logger().debug("Starting runner");
    if (is_started_)
        throw RuntimeError("RunnerManager is already running");
    if (streaming_enabled()) {
        auto frames = std::make_shared<FrameStore>();
        streaming_manager()->activate_robot(robot_id(), frames, logging_folder);
        std::scoped_lock lock(mutex_);
        streamed_ = frames;
    }
    is_started_ = true;
}

void StaticRunnerManager::close()
{
    logger().debug("Closing runner");
    if (!is_started_.exchange(false))
        return;
    {
        std::scoped_lock lock(mutex_);
        image_ = {};
        shown_ = {};
        streamed_ = {};
    }
    if (streaming_enabled())
        streaming_manager()->deactivate_robot(robot_id());
}

void StaticRunnerManager::set_image(const Screen& image)
{
    std::scoped_lock lock(mutex_);
    image_ = image;
    show();
}

void StaticRunnerManager::delete_image()
{
    std::scoped_lock lock(mutex_);
    shown_ = {};
}

Value StaticRunnerManager::mediate_command(std::string_view name, const ValueList& arguments)
{
    std::scoped_lock lock(mutex_);
    auto result = find_and_run({{masks_, mask_operations()}, {working_area_, working_area_operations()}},
                               name, arguments);
    if (result) {
        show();
        return *result;
    }
    if (find_operation(device_operations(), name))
        throw RuntimeError("Static robot is not intractable");
    return {}; // how fast screens come, for instance, means nothing here
}

CapturedScreen StaticRunnerManager::last_image()
{
    std::scoped_lock lock(mutex_);
    if (shown_.screen.empty())
        throw ImageNotSetError();
    return shown_;
}

void StaticRunnerManager::show()
{
    if (image_.empty())
        throw ImageNotSetError();
    Screen masked = masks_.apply_masks(image_);
    shown_ = {masked, monotonic_time()};
    if (streamed_)
        streamed_->publish(FramePlace::streaming_image,
                           {working_area_.draw_working_area(masked), shown_.time});
}

}
