#include "bind.h"

#include "tarvik/device/specs.h"

namespace tarvik::python {

void bind_device(py::module_& module)
{
    bind_enumerations<SupportedWebDrivers>(module);
    bind_records<DesktopDeviceSpecs, WebDeviceSpecs, RemoteWebDeviceSpecs, RDPDeviceSpecsV1, StaticSpecs>(
        module);
    using V2 = RDPDeviceSpecsV2;
    py::object type = bind_record(module, V2::record_type());
    py::module_ parts = module.def_submodule("rdp", "The parts of RDPDeviceSpecsV2.");
    bind_records<V2::Connection, V2::ConnectionFile, V2::SharedFolder, V2::Display>(parts);
    for (const char* part : {"Connection", "ConnectionFile", "SharedFolder", "Display"})
        type.attr(part) = parts.attr(part);
}

}
