/*
 * Lists all data members of Standing for its record type.
 */
#include "tarvik/device/standing.h"

namespace tarvik {

TARVIK_PLAIN_RECORD(Standing, depth, title_depth, takes_click, is_in_corner, is_switch, is_switch_label,
                    is_value, is_in_menu, is_typed, typed_text)

}
