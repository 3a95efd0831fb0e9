#pragma once

#include "tarvik/logging/scoped_setting.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

// The device shows another display or browser tab until the setting is undone.
std::shared_ptr<BaseContextSetter> switch_display(ServiceFactory& services, int display_id);
std::shared_ptr<BaseContextSetter> switch_tab(ServiceFactory& services, int tab_id);

}
