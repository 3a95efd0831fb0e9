#include "tarvik/device/factory.h"

#include <fmt/format.h>
#include <map>

namespace tarvik {

namespace {

DeviceMaker missing(const char* robot, const char* what)
{
    return get_null_device(
        fmt::format("[{}] {} not found. Install the packages that tools/packages.txt lists, and "
                    "build again.",
                    robot, what));
}

std::map<DeviceConstants, DeviceMaker>& makers()
{
    static std::map<DeviceConstants, DeviceMaker> makers{
        {DeviceConstants::DESKTOP, missing("Desktop Robot", "The package for input and screen capture was")},
        {DeviceConstants::WEB, missing("Web Robot", "The WebDriver client was")},
        {DeviceConstants::REMOTE_WEB, missing("RemoteWeb Robot", "The WebDriver client was")},
        {DeviceConstants::RDP, missing("RDP Robot", "The FreeRDP binding was")},
    };
    return makers;
}

}

std::unique_ptr<BaseDevice> get_device(const std::string& robot_id, const DeviceSpecs& specs,
                                       const RunFolder& run_folder)
{
    DeviceConstants type = device_type(specs);
    auto maker = makers().find(type);
    if (maker == makers().end())
        throw ValueError(
            fmt::format("Device with name 'DeviceConstants.{}' was not found!", member_name(type)));
    return maker->second(robot_id, specs, run_folder);
}

bool register_device(DeviceConstants type, DeviceMaker maker)
{
    makers()[type] = std::move(maker);
    return true;
}

DeviceMaker get_null_device(std::string message)
{
    return [message = std::move(message)](const std::string&, const DeviceSpecs&,
                                          const RunFolder&) -> std::unique_ptr<BaseDevice> {
        throw ImportError(message);
    };
}

}
