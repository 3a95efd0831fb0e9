/*
 * Finds a maker for the device type in the specs and calls it, loading the shared library of that
 * type first if no maker is there yet. Loader and modules meet only in one map: code that runs
 * during `dlopen` fills it through `register_device`, and `get_device` reads it before and after
 * the load.
 */
#include "tarvik/device/factory.h"

#include "tarvik/base/resources.h"

#include <algorithm>
#include <dlfcn.h>
#include <fmt/format.h>
#include <map>

namespace tarvik {

namespace {

struct Driver
{
    DeviceConstants type;
    const char* module; // a file beside this library
    const char* missing;
};

constexpr Driver DRIVERS[] = {
    {DeviceConstants::DESKTOP, "libtarvik_desktop_device.so",
     "[Desktop Robot] The package for input and screen capture was not found."},
    {DeviceConstants::WEB, "libtarvik_web_device.so", "[Web Robot] The WebDriver client was not found."},
    {DeviceConstants::REMOTE_WEB, "libtarvik_web_device.so",
     "[RemoteWeb Robot] The WebDriver client was not found."},
    {DeviceConstants::RDP, "libtarvik_rdp_device.so", "[RDP Robot] The FreeRDP binding was not found."},
};

std::map<DeviceConstants, DeviceMaker>& makers()
{
    // Built on first use, so a registration that runs among static initialisers finds a finished
    // map.
    static std::map<DeviceConstants, DeviceMaker> makers;
    return makers;
}

// The module registers its drivers while it loads.
void load(const Driver& driver)
{
    // `RTLD_NOW` makes a missing symbol fail here instead of at a later call. The handle is
    // dropped and the module stays loaded, because the map keeps makers whose code lies in it.
    if (!dlopen((library_folder() / driver.module).c_str(), RTLD_NOW | RTLD_LOCAL))
        throw ImportError(fmt::format("{} Install the packages that tools/packages.txt lists, and build "
                                      "again. ({})",
                                      driver.missing, dlerror()));
}

}

std::unique_ptr<BaseDevice> get_device(const std::string& robot_id, const DeviceSpecs& specs,
                                       const RunFolder& run_folder)
{
    DeviceConstants type = device_type(specs);
    if (auto driver = std::ranges::find(DRIVERS, type, &Driver::type);
        driver != std::end(DRIVERS) && !makers().contains(type))
        load(*driver);
    // Looked up anew, since the load may have added the maker. A type without a row in `DRIVERS`
    // and a module that did not register the type both end in the ValueError below.
    auto maker = makers().find(type);
    if (maker == makers().end())
        throw ValueError(
            fmt::format("Device with name 'DeviceConstants.{}' was not found!", member_name(type)));
    return maker->second(robot_id, specs, run_folder);
}

bool register_device(DeviceConstants type, DeviceMaker maker)
{
    // A second registration of a type replaces the first.
    makers()[type] = std::move(maker);
    return true;
}

DeviceMaker get_null_device(std::string message)
{
    // Counts as a registered maker, so no load is tried for its type and the message comes out
    // only when a device is built.
    return [message = std::move(message)](const std::string&, const DeviceSpecs&,
                                          const RunFolder&) -> std::unique_ptr<BaseDevice> {
        throw ImportError(message);
    };
}

}
