#pragma once

#include "cli/kit/arguments.h"

namespace tarvik::cli {

// Starts a robot on a remote desktop, and says where its logs are when that fails.
void test_rdp(const Arguments& arguments);

}
