#pragma once

#include "local_cloud/invoices/lines.h"
#include "tarvik/base/decimal.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace tarvik::local_cloud {

// What the words beside or above an amount call it.
enum class Role
{
    none,
    net,
    tax,
    total,
    due,   // what is left to pay
    paid,  // before
    order, // all that was agreed, of which this is a part
    change // between net and total: discounts, postage, rounding
};

struct Amount
{
    Decimal value;
    std::int64_t cents = 0;
    const InvoiceLine* line = nullptr;
    std::size_t word = 0; // with which it begins
    Role role = Role::none;
    std::optional<double> rate;  // of tax, in percent
    bool is_money = false;       // not pieces, years or numbers of pages
    bool is_in_sentence = false; // and not at the end of its row

    bool has_currency() const;
};

bool is_rate(double percent, std::int64_t net, std::int64_t tax);
bool is_tax_of(std::int64_t tax, std::int64_t net); // as far as one knows without its rate

// All amounts of an invoice, with what the page says about each.
struct Amounts
{
    explicit Amounts(const InvoiceLines& lines);

    std::vector<Amount> all;
    std::vector<double> rates; // of tax, in percent, wherever they stand
    bool are_taxed = false;
    bool have_excuse = false; // for being without tax, as in "reverse charge"
};

}
