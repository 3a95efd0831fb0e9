#pragma once

#include "tarvik/base/errors.h"

#include <string>
#include <string_view>

namespace tarvik {

TARVIK_ERROR(IbanError, public virtual ValueError); // no such account number or bank

// An account number as banks of all countries write it.
struct Iban
{
    std::string text; // without blanks
    std::string country_code;
    // Empty where the country's numbers hold more than these three. A Czech or Slovak branch code is the
    // prefix of the account.
    std::string bank_code, branch_code, account_code;

    // Both throw IbanError.
    static Iban parse(std::string_view text);
    static Iban generate(const std::string& country_code, const std::string& bank_code,
                         const std::string& account_code, const std::string& branch_code = {});

    // Known of Czech banks only, else empty.
    std::string bic() const;
    std::string bank_name() const;
};

std::string country_of_bic(std::string_view bic); // throws IbanError

}
