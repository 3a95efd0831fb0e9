#pragma once

#include "tarvik/base/errors.h"

namespace tarvik {

// Nobody answers at the address of a target. It may be there soon, as after a restart.
TARVIK_ERROR(UnreachableError, public virtual ConnectionError);

}
