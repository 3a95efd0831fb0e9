/*
 * Keeps a decimal number as a sign, a string of digits and a power of ten, and converts it from
 * and to text, doubles and 64-bit integers. Trailing zeros survive, so equal values can differ in
 * form: 1.5 is 15 with exponent -1, 1.50 is 150 with exponent -2. Comparison therefore takes the
 * exact difference and looks at its sign.
 */
#include "tarvik/base/decimal.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"

#include <algorithm>
#include <boost/multiprecision/cpp_int.hpp>
#include <charconv>
#include <cmath>
#include <limits>

namespace tarvik {

namespace {

using Integer = boost::multiprecision::cpp_int;
// Bounds the exponent in a text, so that a few characters cannot ask text() or power_of_ten() for
// a gigantic number.
constexpr int MAX_EXPONENT = 10'000;

Integer power_of_ten(int exponent)
{
    return boost::multiprecision::pow(Integer(10), static_cast<unsigned>(exponent));
}

}

Decimal::Decimal(std::int64_t whole) : negative_(whole < 0), digits_(std::to_string(whole))
{
    // Cutting the minus from the text also works for the smallest 64-bit integer, which has no
    // positive counterpart.
    if (negative_)
        digits_.erase(0, 1);
}

Decimal::Decimal(std::string_view text)
{
    auto refuse = [&] { throw ValueError("'" + std::string(text) + "' is not a decimal number."); };
    std::string_view left = text;
    if (!left.empty() && (left.front() == '-' || left.front() == '+')) {
        negative_ = left.front() == '-';
        left.remove_prefix(1);
    }
    // Removes the initial "0", so that an empty string shows below that no digit was read.
    digits_.clear();
    bool point = false;
    std::size_t i = 0;
    for (; i < left.size(); ++i) {
        if (ascii::is_digit(left[i])) {
            digits_ += left[i];
            // Counts down once for each digit behind the point: 12.50 becomes 1250 with exponent
            // -2.
            exponent_ -= point;
        } else if (left[i] == '.' && !point) {
            point = true;
        } else {
            break;
        }
    }
    if (digits_.empty())
        refuse();
    if (i < left.size()) {
        if (left[i] != 'e' && left[i] != 'E')
            refuse();
        left.remove_prefix(i + 1);
        // std::from_chars does not accept a leading plus.
        if (left.starts_with('+'))
            left.remove_prefix(1);
        int exponent = 0;
        auto [end, error] = std::from_chars(left.data(), left.data() + left.size(), exponent);
        if (error != std::errc() || end != left.data() + left.size() || exponent < -MAX_EXPONENT ||
            exponent > MAX_EXPONENT)
            refuse();
        exponent_ += exponent;
    }
    // Leaves one digit when all are zeros. For 0.05 the digits 005 become 5, and exponent -2
    // stays.
    digits_.erase(0, std::min(digits_.find_first_not_of('0'), digits_.size() - 1));
}

Decimal Decimal::from_double(double value)
{
    if (!std::isfinite(value))
        throw ValueError("A decimal number must be finite.");
    char buffer[64];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    return Decimal(std::string_view(buffer, static_cast<std::size_t>(end - buffer)));
}

std::string Decimal::text() const
{
    std::string text = digits_;
    if (exponent_ > 0) {
        if (digits_ != "0")
            text.append(static_cast<std::size_t>(exponent_), '0');
    } else if (exponent_ < 0) {
        auto places = static_cast<std::size_t>(-exponent_);
        // Makes room for a digit before the point: 5 with two places becomes 005, then 0.05.
        if (text.size() <= places)
            text.insert(0, places + 1 - text.size(), '0');
        text.insert(text.size() - places, ".");
    }
    return negative_ ? "-" + text : text;
}

double Decimal::to_double() const
{
    std::string form = (negative_ ? "-" : "") + digits_ + "e" + std::to_string(exponent_);
    double value = 0;
    auto result = std::from_chars(form.data(), form.data() + form.size(), value);
    if (result.ec == std::errc::result_out_of_range && exponent_ > 0)
        return negative_ ? -std::numeric_limits<double>::infinity() : std::numeric_limits<double>::infinity();
    return value;
}

std::int64_t Decimal::to_integer() const
{
    Integer number(digits_);
    // The division drops the fraction, and the sign comes afterwards, so -1.9 gives -1.
    number = exponent_ >= 0 ? Integer(number * power_of_ten(exponent_))
                            : Integer(number / power_of_ten(-exponent_));
    if (negative_)
        number = -number;
    if (number > std::numeric_limits<std::int64_t>::max() ||
        number < std::numeric_limits<std::int64_t>::min())
        throw ValueError("The number " + text() + " is too large for an integer.");
    return number.convert_to<std::int64_t>();
}

Decimal Decimal::operator-() const
{
    Decimal result = *this;
    // Zero gets no minus sign.
    result.negative_ = !negative_ && !is_zero();
    return result;
}

Decimal Decimal::operator+(const Decimal& other) const
{
    // With the lower exponent neither factor is a fraction: 1.50 + 0.5 is 150 + 50 = 200 with
    // exponent -2, so 2.00.
    int exponent = std::min(exponent_, other.exponent_);
    auto scaled = [exponent](const Decimal& d) {
        Integer number = Integer(d.digits_) * power_of_ten(d.exponent_ - exponent);
        return d.negative_ ? Integer(-number) : number;
    };
    Integer sum = scaled(*this) + scaled(other);
    Decimal result;
    result.negative_ = sum < 0;
    result.digits_ = Integer(abs(sum)).str();
    result.exponent_ = exponent;
    return result;
}

std::strong_ordering Decimal::operator<=>(const Decimal& other) const
{
    Decimal difference = *this - other;
    return difference.is_zero()   ? std::strong_ordering::equal
           : difference.negative_ ? std::strong_ordering::less
                                  : std::strong_ordering::greater;
}

}
