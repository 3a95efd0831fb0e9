/*
 * Checks the form of e-mail addresses and turns their domains into ASCII. The check splits at the
 * last "@" and tests the pieces between the dots on each side; the conversion leaves the part
 * before the "@" as it is and gives the rest to ICU.
 */
#include "tarvik/text/email_address.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <array>
#include <memory>
#include <unicode/uidna.h>

namespace tarvik {

namespace {

bool is_letter_or_digit(char c)
{
    return ascii::is_letter_or_digit(c) || static_cast<unsigned char>(c) >= 0x80; // other scripts
}

bool is_word(const std::string& word) // between the dots of the part before the "@"
{
    constexpr std::string_view MARKS = "!#$%&'*+-/=?^_`{|}~";
    return !word.empty() && std::ranges::all_of(word, [&](char c) {
        return is_letter_or_digit(c) || MARKS.find(c) != MARKS.npos;
    });
}

bool is_domain_label(const std::string& label)
{
    // 63 is the limit of DNS for one label; it is counted in bytes here, as are the limits of the
    // whole address.
    return !label.empty() && label.size() <= 63 && label.front() != '-' && label.back() != '-' &&
           std::ranges::all_of(label, [](char c) { return is_letter_or_digit(c) || c == '-'; });
}

}

bool is_email_address(std::string_view text)
{
    auto at = text.rfind('@');
    // The position of the "@" is also the length of the part before it. An earlier "@" is refused
    // later, as it is none of the marks of a word.
    if (at == text.npos || at > 64 || text.size() > 254)
        return false;
    auto words = split(text.substr(0, at), ".");
    auto labels = split(text.substr(at + 1), ".");
    return std::ranges::all_of(words, is_word) && labels.size() > 1 &&
           std::ranges::all_of(labels, is_domain_label);
}

std::string with_ascii_domain(const std::string& address)
{
    // Without an "@", npos + 1 wraps around to 0.
    const std::size_t domain = address.rfind('@') + 1; // 0 without one
    if (domain == 0 || is_ascii(std::string_view(address).substr(domain)))
        return address;
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UIDNA, void (*)(UIDNA*)> names(
        uidna_openUTS46(UIDNA_NONTRANSITIONAL_TO_ASCII, &status), uidna_close);
    std::array<char, 256> ascii;
    UIDNAInfo info = UIDNA_INFO_INITIALIZER;
    const int size = uidna_nameToASCII_UTF8(names.get(), address.data() + domain,
                                            static_cast<int>(address.size() - domain), ascii.data(),
                                            static_cast<int>(ascii.size()), &info, &status);
    // ICU reports a name that breaks the rules in info.errors, while the status can still be a
    // success, so both count.
    if (U_FAILURE(status) || info.errors != 0)
        return address; // the server tells what is wrong with it
    return address.substr(0, domain) + std::string(ascii.data(), static_cast<std::size_t>(size));
}

}
