#pragma once

#include <string>

struct rdp_freerdp; // FreeRDP's headers must stand behind those of OpenCV

namespace tarvik {

// Why a connection that failed did not come about.
struct ConnectionProblem
{
    // The editor finds its advice by the words "password", "timed out", "refused", "unreachable", "host not
    // found" and "certificate".
    std::string text;
    bool may_pass = false; // as a server that is restarted; never what a server says to the user's name
};
ConnectionProblem connection_problem(rdp_freerdp& instance);

}
