#pragma once

#include "tarvik/base/errors.h"

namespace tarvik {

TARVIK_ERROR(ReaderException, public virtual Error);
TARVIK_ERROR(SourceFileMissing, public virtual ReaderException); // the robot has no document
TARVIK_ERROR(UnknownLanguage, public virtual ReaderException);   // or one that the reader does not know

}
