#pragma once

#include "cli/kit/arguments.h"

// Scripts through which an orchestrator runs a scenario.
namespace tarvik::cli {

void create_prefect_v1_flow(const Arguments& arguments);
void create_prefect_v3_flow(const Arguments& arguments);

}
