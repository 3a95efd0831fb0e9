#pragma once

#include "tarvik/base/decimal.h"

namespace tarvik {

Decimal operator*(const Decimal& a, const Decimal& b); // exact

// Rounded to so many places, halves to the even digit. Throws ValueError for a division by zero.
Decimal divide(const Decimal& dividend, const Decimal& divisor, int places);

}
