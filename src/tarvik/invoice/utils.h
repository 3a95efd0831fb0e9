/*
 * Collects the names, currency spellings and text helpers that several steps of the reader need.
 * The currency table is keyed by lower-case spellings, so a text has to be lowered before it is
 * looked up, and its size is part of its type and has to grow with each new row.
 */
#pragma once

#include "tarvik/invoice/invoice_data.h"

#include <array>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What the steps of the invoice reader share.
namespace tarvik {

// Under these names the reader keeps what each step found.
#define TARVIK_PROCESSOR_NAMES(X)                                                                            \
    X(LANGUAGE, "language")                                                                                  \
    X(ISDOC, "isdoc")                                                                                        \
    X(QR_CODE, "qr_code")                                                                                    \
    X(CLOUD, "cloud")                                                                                        \
    X(MANUAL, "manual")                                                                                      \
    X(POST, "post")
// Builds the enumeration from the list above, which keeps each constant and its text together; a
// new step needs one more X line there.
TARVIK_TEXT_ENUMERATION(ProcessorNames, TARVIK_PROCESSOR_NAMES)

inline constexpr std::array<std::pair<std::string_view, std::string_view>, 12> CURRENCY_SYMBOL_CODE{{
    {"kč", "CZK"},
    {"kc", "CZK"},
    {"czk", "CZK"},
    {"€", "EUR"},
    {"eur", "EUR"},
    {"euro", "EUR"},
    {"£", "GBP"},
    {"gbp", "GBP"},
    {"$", "USD"},
    {"usd", "USD"},
    {"us$", "USD"},
    {"pln", "PLN"},
}};

// All three parameters are strings, so the compiler does not notice when they are exchanged: the
// prefix comes before the account code.
LocalBankAccount create_local_bank_account(const std::string& bank_code, const std::string& account_prefix,
                                           const std::string& account_code);

// Puts "(?i)" before each pattern and keeps their order: "obj" becomes "(?i)obj".
std::vector<std::string> convert_regex_to_case_insensitive(const std::vector<std::string>& patterns);

// How keywords are compared: "Účet CZK" is "ucet czk".
std::string normalize_text(std::string_view text, bool remove_spaces = false);

}
