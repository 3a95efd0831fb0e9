/*
 * Multiplies and divides by way of big integers. Scaled splits the text of a Decimal into a whole
 * number and its count of decimal places, and decimal() joins such a pair again. Products are
 * exact; quotients are rounded.
 */
#include "tarvik/base/decimal_arithmetic.h"

#include "tarvik/base/errors.h"

#include <boost/multiprecision/cpp_int.hpp>

namespace tarvik {

namespace {

using Integer = boost::multiprecision::cpp_int;

// -0.05 becomes -5 with 2 places.
struct Scaled // number / 10^places
{
    Integer number;
    int places = 0;

    explicit Scaled(const Decimal& decimal)
    {
        std::string digits = decimal.text();
        if (auto point = digits.find('.'); point != std::string::npos) {
            places = static_cast<int>(digits.size() - point - 1);
            digits.erase(point, 1);
        }
        bool negative = digits.starts_with('-');
        digits.erase(0, std::min(digits.find_first_not_of("-0"), digits.size() - 1)); // "012" would be octal
        number = Integer(digits);
        if (negative)
            number = -number;
    }
};

Integer power_of_ten(int exponent)
{
    return boost::multiprecision::pow(Integer(10), static_cast<unsigned>(exponent));
}

// Keeps trailing zeros: 250 with 2 places is read from "250e-2" as 2.50.
Decimal decimal(const Integer& number, int places)
{
    return Decimal(number.str() + "e" + std::to_string(-places));
}

}

Decimal operator*(const Decimal& a, const Decimal& b)
{
    Scaled left(a), right(b);
    return decimal(left.number * right.number, left.places + right.places);
}

Decimal divide(const Decimal& dividend, const Decimal& divisor, int places)
{
    if (divisor.is_zero())
        throw ValueError("The number " + dividend.text() + " cannot be divided by zero.");
    Scaled above(dividend), below(divisor);
    // Both sides are scaled up to whole numbers. The sum below.places + places must not be
    // negative, since power_of_ten() takes it as unsigned.
    Integer numerator = abs(above.number) * power_of_ten(below.places + places);
    Integer denominator = abs(below.number) * power_of_ten(above.places);
    Integer quotient, rest;
    divide_qr(numerator, denominator, quotient, rest);
    // Doubling the rest compares it with one half: 1/8 to 2 places is 100/8 = 12 rest 4, a tie,
    // and 12 is even, so 0.12; 3/8 gives 37 rest 4 and goes up to 0.38.
    rest *= 2;
    if (rest > denominator || (rest == denominator && bit_test(quotient, 0)))
        ++quotient;
    return decimal((above.number < 0) != (below.number < 0) ? Integer(-quotient) : quotient, places);
}

}
