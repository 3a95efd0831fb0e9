#pragma once

#include "tarvik/device/device.h"
#include "tarvik/device/specs.h"

#include <functional>
#include <memory>

namespace tarvik {

using RunFolder = std::optional<std::filesystem::path>; // for a driver that writes a log of its own

// Builds the driver that the specs describe. It does not touch the target yet. ValueError for types that have
// no driver, ImportError when the driver lacks something on this machine.
std::unique_ptr<BaseDevice> get_device(const std::string& robot_id, const DeviceSpecs& specs,
                                       const RunFolder& run_folder = {});

using DeviceMaker = std::function<std::unique_ptr<BaseDevice>(
    const std::string& robot_id, const DeviceSpecs& specs, const RunFolder& run_folder)>;

// Drivers are modules that only capture processes load: see tarvik_driver in cmake/Topics.cmake. Each takes
// its place while it loads:
//   const bool REGISTERED = register_device(DeviceConstants::DESKTOP, make_desktop_device);
bool register_device(DeviceConstants type, DeviceMaker maker);

// Stands in for a driver that cannot work here: building it throws an ImportError with this message.
DeviceMaker get_null_device(std::string message);

}
