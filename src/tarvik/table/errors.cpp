#include "tarvik/table/errors.h"

#include "tarvik/base/error_registry.h"

namespace tarvik {

namespace {

const bool REGISTERED = register_errors<TablesException, ExcelTableHeaderNotFound, ExcelInvalidSheet,
                                        TableHeaderNotProvided, CSVError>();

}

}
