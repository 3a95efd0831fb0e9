#pragma once

#include "tarvik/base/decimal.h"

namespace tarvik {

// Whole numbers that no int64 holds, such as those of parcels, are kept as decimals: exact, however long.
inline bool is_long_integer(const Decimal& number)
{
    std::string digits = number.text();
    return digits.size() > 18 && digits.find('.') == digits.npos;
}

}
