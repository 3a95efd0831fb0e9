#pragma once

#include "cli/kit/arguments.h"

namespace tarvik::cli {

// Sums up what runs have left in the folder for statistics.
void show_local_stats(const Arguments& arguments);

}
