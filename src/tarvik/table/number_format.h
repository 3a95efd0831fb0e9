#pragma once

#include "tarvik/base/date_time.h"

#include <string_view>

namespace tarvik {

// Whether a number format of Excel shows a number as a date or a time: "d. m. yyyy" does, "0.00 [Red]" not.
bool is_date_format(std::string_view format);
bool is_date_format(int builtin_number);

// Excel counts days from 1900, on a Mac of old from 1904, and believes that 1900 was a leap year.
DateTime excel_date(double days, bool since_1904);

}
