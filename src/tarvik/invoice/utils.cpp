/*
 * Small helpers that build bank accounts and prepare patterns and texts for comparison.
 */
#include "tarvik/invoice/utils.h"

#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"

namespace tarvik {

LocalBankAccount create_local_bank_account(const std::string& bank_code, const std::string& account_prefix,
                                           const std::string& account_code)
{
    auto field = create_invoice_field<std::string>;
    // The record has the account code before the prefix, unlike the parameters. An empty box and
    // page -1 are given because no place on a page is known here.
    return {field(bank_code, {}, -1), field(account_code, {}, -1), field(account_prefix, {}, -1)};
}

std::vector<std::string> convert_regex_to_case_insensitive(const std::vector<std::string>& patterns)
{
    std::vector<std::string> result;
    for (const std::string& pattern : patterns)
        result.push_back("(?i)" + pattern);
    return result;
}

std::string normalize_text(std::string_view text, bool remove_spaces)
{
    // Accents go first, because `ascii_lower` is meant for plain letters.
    std::string plain = ascii_lower(to_ascii(text));
    return remove_spaces ? replace_all(plain, " ", "") : plain;
}

}
