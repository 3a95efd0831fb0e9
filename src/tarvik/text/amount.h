#pragma once

#include "tarvik/base/decimal.h"
#include "tarvik/record/value.h"

#include <optional>

namespace tarvik {

// The number in a text such as "1 234,50 Kč", "-1.000,00", "100,-" or ".75": the last point or comma is the
// decimal separator. Numbers keep their value, and 0.1 is exactly 0.1. Nothing for a text without a number.
std::optional<Decimal> convert_to_decimal(const Value& amount);

}
