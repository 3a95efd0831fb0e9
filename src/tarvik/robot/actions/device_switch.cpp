#include "tarvik/robot/actions/device_switch.h"

namespace tarvik {

namespace {

std::shared_ptr<BaseContextSetter> switch_device(ServiceFactory& services, std::string name, int next,
                                                 int (BaseDevice::*shown)(), void (BaseDevice::*show)(int))
{
    auto device = services.device_service();
    auto switch_to = [device, show, screens = services.image_collector_service()](int id) {
        (*device.*show)(id);
        screens->force_wait_for_screen();
    };
    auto former = std::make_shared<int>((*device.*shown)());
    auto apply = [=] {
        int current = (*device.*shown)();
        if (current == next)
            return;
        *former = current;
        switch_to(next);
    };
    return make_setting(std::move(name), apply, [=] { switch_to(*former); });
}

}

std::shared_ptr<BaseContextSetter> switch_display(ServiceFactory& services, int display_id)
{
    return switch_device(services, "SwitchDisplayContext", display_id, &BaseDevice::get_display_id,
                         &BaseDevice::switch_display);
}

std::shared_ptr<BaseContextSetter> switch_tab(ServiceFactory& services, int tab_id)
{
    return switch_device(services, "SwitchTabContext", tab_id, &BaseDevice::get_tab_id,
                         &BaseDevice::switch_tab);
}

}
