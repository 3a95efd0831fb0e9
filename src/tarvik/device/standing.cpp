#include "tarvik/device/standing.h"

namespace tarvik {

TARVIK_PLAIN_RECORD(Standing, depth, takes_click, is_in_menu)

}
