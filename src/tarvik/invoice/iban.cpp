/*
 * Takes IBANs apart and builds them from national codes, led by the layout that IBAN_LAYOUTS gives
 * for the country. Both directions read the layout through parts_of, and generate sends its result
 * through parse, so a built number passes the same checks as one that was read. The split into
 * bank, branch and account is made only for layouts that is_plain accepts. The bank's BIC and name
 * are looked up afterwards by the bank code.
 */
#include "tarvik/invoice/iban.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"
#include "tarvik/invoice/bank_tables.h"

#include <algorithm>
#include <charconv>
#include <vector>

namespace tarvik {

namespace {

using ascii::is_capital, ascii::is_digit;

struct Part
{
    std::size_t length = 0;
    char kind = 'n'; // n = digits, a = capitals, c = both

    bool allows(std::string_view text) const
    {
        // The length must match exactly, so a part cut short by the end of the number is refused
        // here. Kind 'c' passes both halves of the test.
        return text.size() == length && std::ranges::all_of(text, [this](char c) {
                   return (is_digit(c) && kind != 'a') || (is_capital(c) && kind != 'n');
               });
    }
};

std::vector<Part> parts_of(const std::string& country_code)
{
    auto layout = std::ranges::find(IBAN_LAYOUTS, country_code, &IbanLayout::country);
    if (layout == IBAN_LAYOUTS.end())
        throw IbanError("No IBAN begins with '" + country_code + "'.");
    std::vector<Part> parts;
    const char* end = layout->parts.data() + layout->parts.size();
    // A layout of "4!n16!n" gives a part of 4 and one of 16 digits. The loop trusts the table:
    // each part must be a number, one sign and one letter.
    for (const char* at = layout->parts.data(); at < end;) {
        Part part;
        at = std::from_chars(at, end, part.length).ptr + 1; // behind the "!"
        part.kind = *at++;
        parts.push_back(part);
    }
    return parts;
}

// Bank, perhaps a branch, and account; a short last part is a check of the country's own.
bool is_plain(const std::vector<Part>& parts)
{
    return parts.size() == 2 || (parts.size() == 3 && parts[2].length > 2);
}

// The remainder by 97 of the number that the text is when A counts as 10, B as 11...
int remainder_of(std::string_view text)
{
    int remainder = 0;
    for (char c : text) {
        int value = is_digit(c) ? c - '0' : c - 'A' + 10;
        // A letter stands for two decimal digits, so what came before moves by 100. "1A" is 110,
        // which leaves 13. Taking the remainder at every step keeps the number below 10000 however
        // long the text is.
        remainder = (remainder * (value < 10 ? 10 : 100) + value) % 97;
    }
    return remainder;
}

std::string filled(const std::string& code, const Part& part, const char* name)
{
    // Short codes get leading zeros: "100" becomes "0100" in a part of 4, and an empty code
    // becomes all zeros. The min keeps the unsigned subtraction from wrapping for a code that is
    // too long, which allows() then refuses.
    std::string text = std::string(part.length - std::min(part.length, code.size()), '0') + code;
    if (!part.allows(text))
        throw IbanError("'" + code + "' is no " + name + " code of an IBAN.");
    return text;
}

const CzechBank* bank_of(const Iban& iban)
{
    auto bank = std::ranges::find(CZECH_BANKS, iban.bank_code, &CzechBank::code);
    // The country is asked too, since a bank code means a Czech bank only within a Czech number.
    return iban.country_code == "CZ" && bank != CZECH_BANKS.end() ? &*bank : nullptr;
}

}

Iban Iban::parse(std::string_view text)
{
    Iban iban{.text = replace_all(std::string(text), " ", "")};
    auto refuse = [&](const char* reason) {
        throw IbanError("'" + std::string(text) + "' is no IBAN: " + reason);
    };
    // Must come before the cuts below: substr(4) needs at least four characters.
    if (iban.text.size() < 5 ||
        !std::ranges::all_of(iban.text, [](char c) { return is_digit(c) || is_capital(c); }))
        refuse("it has other signs than capitals and digits, or too few.");
    iban.country_code = iban.text.substr(0, 2);
    std::string_view rest = std::string_view(iban.text).substr(4);
    std::vector<std::string> codes;
    std::vector<Part> parts = parts_of(iban.country_code);
    for (const Part& part : parts) {
        codes.emplace_back(rest.substr(0, part.length));
        // Removes what was really taken, not part.length, because the rest may be shorter than the
        // part.
        rest.remove_prefix(codes.back().size());
        if (!part.allows(codes.back()))
            refuse("its country writes others.");
    }
    if (!rest.empty())
        refuse("it is too long.");
    // The country and the check digits move to the end for this sum; a valid number leaves 1.
    if (remainder_of(iban.text.substr(4) + iban.text.substr(0, 4)) != 1)
        refuse("its check digits do not fit.");
    // Other layouts still give a valid Iban, with text and country but without the three codes.
    if (is_plain(parts)) {
        iban.bank_code = codes.front();
        iban.account_code = codes.back();
        iban.branch_code = codes.size() == 3 ? codes[1] : "";
    }
    return iban;
}

Iban Iban::generate(const std::string& country_code, const std::string& bank_code,
                    const std::string& account_code, const std::string& branch_code)
{
    std::vector<Part> parts = parts_of(country_code);
    if (!is_plain(parts))
        throw IbanError("An IBAN of '" + country_code + "' needs more than bank and account.");
    std::string codes = filled(bank_code, parts.front(), "bank");
    if (parts.size() == 3)
        codes += filled(branch_code, parts[1], "branch");
    codes += filled(account_code, parts.back(), "account");
    // "00" holds the place of the check digits. The result lies between 2 and 98, so it may need a
    // zero in front: a remainder of 95 gives 3, written "03".
    int check = 98 - remainder_of(codes + country_code + "00");
    return parse(country_code + (check < 10 ? "0" : "") + std::to_string(check) + codes);
}

std::string Iban::bic() const
{
    const CzechBank* bank = bank_of(*this);
    return std::string(bank ? bank->bic : "");
}

std::string Iban::bank_name() const
{
    const CzechBank* bank = bank_of(*this);
    return std::string(bank ? bank->name : "");
}

std::string country_of_bic(std::string_view bic)
{
    std::string code = replace_all(std::string(bic), " ", "");
    // The length is tested first, so the fifth and sixth characters exist when they are read.
    // "ABCDCZPP" gives "CZ".
    bool fits = (code.size() == 8 || code.size() == 11) &&
                std::ranges::all_of(code, [](char c) { return is_digit(c) || is_capital(c); }) &&
                is_capital(code[4]) && is_capital(code[5]);
    if (!fits)
        throw IbanError("'" + std::string(bic) + "' is no BIC.");
    return code.substr(4, 2);
}

}
