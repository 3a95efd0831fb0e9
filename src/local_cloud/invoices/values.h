#pragma once

#include "tarvik/base/date_time.h"
#include "tarvik/base/decimal.h"

#include <optional>
#include <string>

// What the texts beside the labels of an invoice mean. Nothing for a text that is no such value.
namespace tarvik::local_cloud {

bool has_letters(const std::string& text);
bool has_digits(const std::string& text);
std::string plain(const std::string& text); // in small letters without accents

std::optional<Decimal> amount_in(const std::string& text); // "21 % 210,00 Kč" is 210
// What "11/05/2026" is, which is read one way in the United States and another way elsewhere.
enum class SlashDates
{
    day_first,
    month_first,
    unknown // then it is no date, unless only one way is left
};
std::optional<Date> date_in(const std::string& text, SlashDates order = SlashDates::day_first);
std::optional<std::string> number_in(const std::string& text);         // "No. 2026-17," is "2026-17"
std::optional<std::string> company_number_in(const std::string& text); // "123 45 678"
std::optional<std::string> iban_in(const std::string& text);           // wherever it stands in the text
std::optional<std::string> local_account_in(const std::string& text);  // "19-2000145399/0800"
// Wherever it stands in the text; its check digits tell that it is one.
std::optional<std::string> checked_local_account_in(const std::string& text);
std::optional<std::string> bic_in(const std::string& text);
std::string currency_in(const std::string& text); // empty = none, or several
bool is_currency(const std::string& text);        // and nothing else

}
