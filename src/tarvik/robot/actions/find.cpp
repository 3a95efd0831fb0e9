#include "tarvik/robot/actions/find.h"

#include "tarvik/runner/static_runner_manager.h"

namespace tarvik {

void SetImage::execute(ServiceFactory& services) const
{
    logger().info("-> Set image");
    auto manager = std::dynamic_pointer_cast<StaticRunnerManager>(services.runner_manager());
    if (!manager)
        throw TypeError("Using static command on dynamic robot.");
    manager->set_image(screen);
}

TARVIK_PLAIN_RECORD(SetImage, screen)

}
