#include "tarvik/robot/actions/device_switch.h"

namespace tarvik {

DeviceSwitchContext::DeviceSwitchContext(ServiceFactory& services, int next, Current current,
                                         SwitchTo switch_to)
    : device_(services.device_service()), image_collector_(services.image_collector_service()),
      current_(current), switch_to_(switch_to), next_(next), former_((*device_.*current_)())
{
}

void DeviceSwitchContext::_setup()
{
    int current = (*device_.*current_)();
    if (current == next_)
        return;
    former_ = current;
    switch_device(next_);
}

void DeviceSwitchContext::_cleanup()
{
    switch_device(former_);
}

void DeviceSwitchContext::switch_device(int id)
{
    (*device_.*switch_to_)(id);
    image_collector_->force_wait_for_screen();
}

}
