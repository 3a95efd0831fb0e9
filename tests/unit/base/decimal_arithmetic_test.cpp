/*
 * Checks the digits that decimal products and quotients keep, and that a zero divisor is refused.
 */
#include "tarvik/base/decimal_arithmetic.h"

#include "tarvik/base/errors.h"

#include <gtest/gtest.h>

namespace tarvik {
namespace {

TEST(DecimalArithmetic, MultipliesExactlyAndRoundsHalvesToEven)
{
    // The digits after the point add up, two and two give four, and the last zero stays.
    EXPECT_EQ((Decimal("-1.10") * Decimal("0.03")).text(), "-0.0330");
    EXPECT_EQ((Decimal("0.00") * Decimal("12")).text(), "0.00");
    struct Case
    {
        const char *dividend, *divisor, *quotient;
    };
    // 0.25 / 10 is 0.025 and goes down to the even 0.02; 0.075 goes up to 0.08.
    for (auto [dividend, divisor, quotient] :
         {Case{"100", "3", "33.33"}, Case{"200", "3", "66.67"}, Case{"0.25", "10", "0.02"},
          Case{"0.75", "10", "0.08"}, Case{"-100", "3", "-33.33"}, Case{"25000", "25.000", "1000.00"}})
        EXPECT_EQ(divide(Decimal(dividend), Decimal(divisor), 2).text(), quotient) << dividend;
    EXPECT_THROW(divide(Decimal(1), Decimal("0.0"), 2), ValueError);
}

}
}
