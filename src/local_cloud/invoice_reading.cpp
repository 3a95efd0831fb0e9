#include "local_cloud/invoice_reading.h"

#include "local_cloud/invoice_parties.h"
#include "local_cloud/invoice_values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <cmath>

namespace tarvik::local_cloud {
namespace {

constexpr double LARGEST_ROUNDING = 1; // of a total, such as one in whole crowns

// One of several rates of tax, say, is no total.
bool add_up(const cloud::InvoiceTotalsV2& totals)
{
    const auto &total = totals.total_amount, &net = totals.total_amount_without_tax, &tax = totals.total_tax;
    if (!total || !net || !tax)
        return true;
    const double difference = total->value->to_double() - net->value->to_double() - tax->value->to_double();
    return std::abs(difference) < LARGEST_ROUNDING;
}

// Of the whole invoice, where all amounts have the same.
cloud::TextField find_currency(const InvoiceLines& lines)
{
    cloud::TextField found;
    for (const InvoiceLine& line : lines.all()) {
        const std::string currency = currency_in(line.text());
        if (currency.empty())
            continue;
        if (found && *found->value != currency)
            return {};
        if (!found)
            found = lines.field(currency, line.area, line.page);
    }
    return found;
}

// Dates that can be read only one way tell it, else the address or the currency.
SlashDates slash_dates(const InvoiceLines& lines)
{
    static const Regex DAY_FIRST(R"(\b(?:1[3-9]|[23]\d)/\d\d?/\d\d)"),
        MONTH_FIRST(R"(\b\d\d?/(?:1[3-9]|[23]\d)/\d\d)"), AMERICAN_TOWN(R"(\b[A-Z]{2} \d{5}(?:-\d{4})?$)");
    auto has = [&](const Regex& pattern) {
        return std::ranges::any_of(
            lines.all(), [&](const InvoiceLine& line) { return pattern.find(line.text()).has_value(); });
    };
    if (has(DAY_FIRST))
        return SlashDates::day_first;
    if (has(MONTH_FIRST) || has(AMERICAN_TOWN))
        return SlashDates::month_first;
    const cloud::TextField currency = find_currency(lines);
    return currency && *currency->value == "USD" ? SlashDates::unknown : SlashDates::day_first;
}

void read_totals(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines)
{
    auto& totals = invoice.primary_total.emplace();
    totals.amount_due = lines.find_total(AMOUNT_DUE, amount_in);
    totals.total_amount = lines.find_total(TOTAL, amount_in);
    if (!totals.total_amount)
        totals.total_amount = totals.amount_due;
    totals.total_amount_without_tax = lines.find_total(TOTAL_WITHOUT_TAX, amount_in);
    totals.total_tax = lines.find_total(TOTAL_TAX, amount_in);
    if (!add_up(totals)) {
        totals.total_amount_without_tax.reset();
        totals.total_tax.reset();
    }
    totals.currency = find_currency(lines);
}

// "19-2000145399/0800" has the number of the account between its prefix and the bank. Czech and Slovak banks
// write it so.
cloud::InvoiceBankAccountV2 local_account(const cloud::FieldDataV2<std::string>& number, bool is_slovak)
{
    auto part = [&](std::string text) {
        return cloud::FieldDataV2<std::string>{std::move(text), number.bound_box, number.page_index};
    };
    const std::string& text = *number.value;
    std::size_t dash = text.find('-'), slash = text.find('/');
    std::size_t start = dash == std::string::npos ? 0 : dash + 1;
    cloud::LocalBankAccountV2 account{.bank_code = part(text.substr(slash + 1)),
                                      .account_code = part(text.substr(start, slash - start))};
    if (start > 0)
        account.account_prefix = part(text.substr(0, dash));
    return {.country_code = part(is_slovak ? "SK" : "CZ"), .local_account = account};
}

void read_account(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines)
{
    cloud::InvoiceBankAccountV2 account{.iban = lines.find(IBAN, iban_in),
                                        .swift = lines.find(SWIFT, bic_in)};
    if (account.iban) {
        invoice.bank_accounts = {account};
    } else if (auto number = lines.find(LOCAL_ACCOUNT, local_account_in)) {
        const auto& tax_id = invoice.vendor->tax_id;
        invoice.bank_accounts = {local_account(*number, tax_id && tax_id->value->starts_with("SK"))};
    }
}

}

cloud::InvoiceDataV2 read_invoice(const InvoiceLines& lines)
{
    cloud::InvoiceDataV2 invoice;
    auto date = [order = slash_dates(lines)](const std::string& text) { return date_in(text, order); };
    invoice.invoice_id = lines.find(INVOICE_NUMBER, number_in);
    invoice.invoice_date = lines.find(INVOICE_DATE, date);
    invoice.due_date = lines.find(DUE_DATE, date);
    invoice.tax_date = lines.find(TAX_DATE, date);
    invoice.variable_symbol = lines.find(VARIABLE_SYMBOL, number_in);
    if (auto order = lines.find(ORDER_NUMBER, number_in))
        invoice.order_number = {order};
    read_parties(invoice, lines);
    read_account(invoice, lines);
    read_totals(invoice, lines);
    return invoice;
}

}
