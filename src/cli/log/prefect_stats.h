#pragma once

#include "cli/kit/arguments.h"

// What a Prefect 1 server knows of the runs of scenarios.
namespace tarvik::cli {

void show_prefect_stats(const Arguments& arguments);
void ping_prefect(const Arguments& arguments);

}
