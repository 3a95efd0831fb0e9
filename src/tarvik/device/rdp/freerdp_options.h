#pragma once

#include "tarvik/device/specs.h"

#include <string>
#include <vector>

// Remote-desktop specs as options of FreeRDP's command line. They hold passwords, so they go to the library
// and never onto a real command line.
namespace tarvik {

struct FreerdpConnectionOptions // what stands before each value
{
    std::string connect, username, password, domain;
};

inline const FreerdpConnectionOptions SERVER_CONNECTION_OPTIONS{"/v:", "/u:", "/p:", "/d:"};
inline const FreerdpConnectionOptions GATEWAY_CONNECTION_OPTIONS{"/g:", "/gu:", "/gp:", "/gd:"};

std::vector<std::string> freerdp_options_iterator(const RDPDeviceSpecsV2& specs);

}
