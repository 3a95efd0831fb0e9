#include "tarvik/robot/actions/mouse.h"

#include <fmt/format.h>

namespace tarvik {

void MouseRelease::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info("-> Release mouse button " + waiting.text_form());
    waiting.after([&] { services.device_service()->release(); });
}

TARVIK_PLAIN_RECORD(MouseRelease, skip_waiting, wait)

void ScrollUp::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info(fmt::format("-> Scroll up {} times {}", scroll_n_times, waiting.text_form()));
    waiting.after([&] { services.device_service()->scroll_up(scroll_n_times); });
}

void ScrollDown::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info(fmt::format("-> Scroll down {} times {}", scroll_n_times, waiting.text_form()));
    waiting.after([&] { services.device_service()->scroll_down(scroll_n_times); });
}

TARVIK_PLAIN_RECORD(ScrollUp, scroll_n_times, skip_waiting, wait)
TARVIK_PLAIN_RECORD(ScrollDown, scroll_n_times, skip_waiting, wait)

}
