#pragma once

#include "tarvik/logging/scoped_setting.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

// The device shows another display or browser tab until the setting is undone.
class DeviceSwitchContext : public BaseContextSetter
{
protected:
    using Current = int (BaseDevice::*)();
    using SwitchTo = void (BaseDevice::*)(int);
    DeviceSwitchContext(ServiceFactory& services, int next, Current current, SwitchTo switch_to);

    void _setup() override;
    void _cleanup() override;

private:
    void switch_device(int id);

    const std::shared_ptr<BaseDevice> device_;
    const std::shared_ptr<BaseImageCollector> image_collector_;
    const Current current_;
    const SwitchTo switch_to_;
    const int next_;
    int former_;
};

struct SwitchDisplayContext : DeviceSwitchContext
{
    SwitchDisplayContext(ServiceFactory& services, int display_id)
        : DeviceSwitchContext(services, display_id, &BaseDevice::get_display_id, &BaseDevice::switch_display)
    {
    }
};

struct SwitchTabContext : DeviceSwitchContext
{
    SwitchTabContext(ServiceFactory& services, int tab_id)
        : DeviceSwitchContext(services, tab_id, &BaseDevice::get_tab_id, &BaseDevice::switch_tab)
    {
    }
};

}
