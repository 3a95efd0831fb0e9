#pragma once

#include "cli/kit/arguments.h"

// A web application for the logs of past runs.
namespace tarvik::cli {

void start_explorer(const Arguments& arguments); // in a container
void stop_explorer(const Arguments& arguments);
void run_explorer_here(const Arguments& arguments);

}
