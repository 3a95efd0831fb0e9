#pragma once

#include "cli/kit/arguments.h"

// The servers of the orchestrator, of its first and of its third version.
namespace tarvik::cli {

void start_server(const Arguments& arguments);
void stop_server(const Arguments& arguments);
void start_server_v3(const Arguments& arguments);
void stop_server_v3(const Arguments& arguments);

}
