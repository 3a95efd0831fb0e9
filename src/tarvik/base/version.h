#pragma once

namespace tarvik {

extern const char* const VERSION; // of this library, "1.0.0"

}
