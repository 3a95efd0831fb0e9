#pragma once

#include <freerdp/freerdp.h>
#include <string>

namespace tarvik {

// Why a connection that failed did not come about. The editor finds its advice by the words "password",
// "timed out", "refused", "unreachable", "host not found" and "certificate".
std::string connection_problem(freerdp& instance);

}
