#pragma once

#include "tarvik/invoice/invoice_data.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// What stands beside the values of an invoice. Empty where the reader has no words for a language.
struct SearchKeywords
{
    std::vector<std::string> ico, variable_symbol, order_number, tax_date, tax_id, vendor_is_not_tax_payer,
        due_date, due_date_regex, bank_account, exchange_rate;
};
const SearchKeywords& get_keywords_by_language(Language language);

// How the values themselves look, in any language. The first group of each pattern is the value.
namespace regex_keywords {
extern const std::vector<std::string> ICO, DATE, VARIABLE_SYMBOL, ORDER_NUMBER, LOCAL_BANK_ACCOUNT, TAX_ID,
    EXCHANGE_RATE;
}

// For ReaderConfig::order_number_formats.
namespace order_number_formats {
extern const std::vector<std::string> PRIMARY_REGEX_9SLASH3; // nine or ten digits, a slash and three digits
extern const std::vector<std::string> PRIMARY_REGEX_3SLASH9;
extern const std::vector<std::string> PREDEFINED_REGEX; // these and some more
}

// With them tax ids begin. Greece writes EL.
inline constexpr std::array<std::string_view, 30> KNOWN_STATE_CODES{
    "AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "EL", "HU", "IE", "IT",
    "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB", "CH", "NO"};

}
