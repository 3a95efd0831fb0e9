#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace tarvik {

// An exact decimal number that keeps its trailing zeros: 1234.50 stays 1234.50.
class Decimal
{
public:
    Decimal() = default;
    explicit Decimal(std::int64_t whole);
    explicit Decimal(std::string_view text); // "-12.50", "1.5e3"; throws ValueError

    static Decimal from_double(double value); // the shortest text that reads back as the same number

    std::string text() const;
    double to_double() const;
    std::int64_t to_integer() const; // truncated toward zero; throws ValueError when it does not fit
    bool is_zero() const { return digits_ == "0"; }

    Decimal operator-() const;
    Decimal operator+(const Decimal& other) const;
    Decimal operator-(const Decimal& other) const { return *this + -other; }

    std::strong_ordering operator<=>(const Decimal& other) const;
    bool operator==(const Decimal& other) const { return (*this <=> other) == 0; }

private:
    bool negative_ = false;
    std::string digits_ = "0"; // without leading zeros
    int exponent_ = 0;         // value = digits * 10^exponent
};

}
