#include "tarvik/runner/runner_manager_base.h"

namespace tarvik {

BaseRunnerManager::BaseRunnerManager(std::string robot_id, DeviceSpecs specs,
                                     std::shared_ptr<BaseStreamingManager> streaming_manager)
    : BaseService("runner_service", std::move(robot_id)), specs_(std::move(specs)),
      streaming_manager_(std::move(streaming_manager))
{
}

void BaseRunnerManager::set_as_streaming_source()
{
    if (streaming_manager_)
        streaming_manager_->switch_streaming_source(robot_id());
}

bool BaseRunnerManager::wait_for_new_screen(double timeout)
{
    forget(ScreenEvent::new_screen);
    return wait(ScreenEvent::new_screen, timeout);
}

}
