#pragma once

#include "cli/kit/arguments.h"

// Who runs scenarios for an orchestrator: agents for its first version, workers for the third.
namespace tarvik::cli {

void start_agent(const Arguments& arguments);
void restart_agent(const Arguments& arguments);
void stop_agent(const Arguments& arguments);
void run_agent_here(const Arguments& arguments);

void start_worker(const Arguments& arguments);
void restart_worker(const Arguments& arguments);
void stop_worker(const Arguments& arguments);

}
