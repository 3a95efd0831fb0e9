#pragma once

#include "local_cloud/texts/line_picture.h"

namespace tarvik::local_cloud {

// Programs underline the letter of a caption that chooses it together with Alt. The short line makes a Q of
// an O and an E of an F, so it is taken out of the picture before somebody reads it.
void erase_access_keys(DrawnLine& text);

}
