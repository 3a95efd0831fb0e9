#pragma once

#include "tarvik/logging/logger.h"

namespace tarvik {

// Tells the user about longer work: prints to standard output also where no run's log is open.
Logger& get_simple_logger();

}
