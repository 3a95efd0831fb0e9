#pragma once

#include "tarvik/base/errors.h"

namespace tarvik {

TARVIK_ERROR(TablesException, public virtual TarvikException);
TARVIK_ERROR(ExcelTableHeaderNotFound, public virtual TablesException);
TARVIK_ERROR(ExcelInvalidSheet, public virtual TablesException); // no sheet of that name or number
TARVIK_ERROR(TableHeaderNotProvided, public virtual TablesException);

// A line that breaks the rules of its dialect.
TARVIK_ERROR(CSVError, public virtual TablesException);

}
