#pragma once

#include "tarvik/base/date_time.h"

#include <string>

namespace tarvik {

// "26 h, 3 min" in the user's language; verbose "1 d, 2 h, 3 min, 4 s". What is 0 is left out.
std::string format_timedelta(Duration span, bool verbose = false);

}
