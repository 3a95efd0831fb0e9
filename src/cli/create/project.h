/*
 * Declares the commands that fill a project and number its scenarios.
 */
#pragma once

#include "cli/kit/arguments.h"

namespace tarvik::cli {

void create_project(const Arguments& arguments);
void create_scenario(const Arguments& arguments);

}
