#pragma once

#include "tarvik/constants/environment.h"
#include "tarvik/device/specs.h"

#include <string>

namespace tarvik {

struct Browser
{
    SupportedWebDrivers type;
    std::string name;    // by the protocol
    std::string maker;   // the prefix of its own commands and capabilities
    std::string options; // the capability that takes its arguments; empty = it takes none
    std::string driver;  // the program that works it
};
const Browser& browser_of(SupportedWebDrivers type);

// What a browser has to know of the machine.
struct Surroundings
{
    bool has_display = true;
    bool is_root = false;

    static Surroundings here();
};

// The command that starts the browser as the specs describe it.
ValueMap new_session(const WebDeviceSpecs& specs, const Surroundings& surroundings = Surroundings::here());

}
