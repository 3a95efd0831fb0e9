/*
 * Reads an invoice into structured data by its labels. read_invoice() asks InvoiceLines for the
 * value that belongs to a list of known labels, and a field stays empty where none is found. The
 * parties come from their headings, the vendor also from the first name on the invoice, and their
 * numbers go to the heading that is nearest above. The parties have to be read before the account,
 * which looks at the vendor's tax number to tell a Slovak account from a Czech one.
 */
#include "local_cloud/invoice_reading.h"

#include "local_cloud/invoice_sums.h"
#include "local_cloud/invoice_terms.h"
#include "local_cloud/invoice_values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <cmath>
#include <limits>

namespace tarvik::local_cloud {
namespace {

constexpr int LINES_OF_PARTY = 14; // from its heading to its last number

// "Supplier: Acme Ltd" in one row, unlike "Due North Ltd"
bool has_colon(const InvoiceLine& line)
{
    // A label may have several words, and the colon has to end the last of them. The test for an
    // empty label comes first, as label_length - 1 needs a label.
    return !line.label.empty() && line.words[line.label_length - 1].box.text.ends_with(':');
}

bool names_party(const InvoiceLine& line)
{
    return has_colon(line) && has_letters(line.value());
}

const InvoiceLine* heading(const InvoiceLines& lines, const Labels& labels)
{
    // Labels go in the outer loop: an earlier one in the list wins over a later one, even if that
    // stands higher on the page.
    for (std::string_view label : labels)
        for (const InvoiceLine& line : lines.all())
            if (line.label == label && (line.is_label() || names_party(line)))
                return &line;
    return nullptr;
}

// What spreadsheets and browsers print above a page.
bool heads_page(const std::string& text)
{
    static const Regex HEAD(R"(^(?:Tabelle|Sheet|List|Hárok|Seite|Page|Strana) ?\d+\b)");
    return HEAD.find(text).has_value();
}

// No label, no number such as "RG-77" or "Invoice 77", and no title in spaced letters.
bool is_name(const InvoiceLine& line)
{
    const std::string text = line.text();
    const bool is_answer = !line.label.empty() && has_digits(line.value());
    if (line.is_label() || is_answer || has_colon(line) || text.ends_with(':') || heads_page(text))
        return false;
    // Digits must be less than half of the text: "Studio 54" has 2 of 9 and passes, "RG-2026-77"
    // has 6 of 10 and doesn't.
    auto digits = std::ranges::count_if(text, [](char c) { return c >= '0' && c <= '9'; });
    auto has_word = [](const Phrase::Word& word) { return has_letters(word.plain) && word.plain.size() > 2; };
    return std::ranges::any_of(line.words, has_word) && 2 * digits < std::ssize(text);
}

// Below the heading or right of it.
const InvoiceLine* name_under(const InvoiceLine& heading, const InvoiceLines& lines)
{
    if (names_party(heading))
        return &heading;
    for (const InvoiceLine* name : {lines.below(heading), lines.right_of(heading)})
        if (name && is_name(*name))
            return name;
    return nullptr;
}

// Whoever writes an invoice without a heading for himself begins it with his name.
const InvoiceLine* letterhead(const InvoiceLines& lines, const InvoiceLine* customer)
{
    for (const InvoiceLine& line : lines.all()) {
        // If the customer's heading comes before any name, a name further down may be his, so
        // there is no letterhead.
        if (&line == customer)
            return nullptr;
        // Below a heading that nobody knows, it may be anybody's.
        auto is_its_heading = [&](const InvoiceLine& other) {
            return other.text().ends_with(':') && lines.below(other) == &line;
        };
        if (is_name(line))
            return std::ranges::any_of(lines.all(), is_its_heading) ? nullptr : &line;
    }
    return nullptr;
}

// Below the name come street and town.
void read_party(cloud::InvoiceEntityV2& party, const InvoiceLine& name, const InvoiceLines& lines)
{
    // In "Supplier: Acme Ltd" the words of the label are skipped, for the text as well as for the
    // area.
    const std::size_t start = names_party(name) ? name.label_length : 0;
    party.name = lines.field(name.text(start), name.area_from(start), name.page);
    const InvoiceLine* street = lines.below(name);
    const InvoiceLine* town = street ? lines.below(*street) : nullptr;
    static const Regex TOWN(R"(^(\d{3} ?\d{2}|\d{4,5}) (\D.*)$)");
    // The address is set only if the second line below the name reads as postal code and town, so
    // a stray line doesn't become the street. "110 00 Praha 1" gives "110 00" and "Praha 1".
    if (auto match = town ? TOWN.search(town->text()) : std::nullopt) {
        party.address = cloud::InvoiceAddressV2();
        party.address->street_address = street->text();
        party.address->postal_code = std::string(*match->group(1));
        party.address->city = std::string(*match->group(2));
    }
}

// Gives each number to the party whose heading stands above it, in its column. At the end of a page stand
// those of the vendor.
template <class Parse, class Take>
void share_numbers(const InvoiceLines& lines, const Labels& labels, Parse parse, const InvoiceLine* vendor,
                   const InvoiceLine* customer, Take take)
{
    auto distance = [](const InvoiceLine* heading, const InvoiceLine& line) {
        bool is_above = heading && heading->page == line.page && heading->area.y_min <= line.area.y_min &&
                        line.area.y_min - heading->area.y_max < LINES_OF_PARTY * line.area.height();
        return is_above ? std::abs(heading->area.x_min - line.area.x_min) : std::numeric_limits<int>::max();
    };
    // A tie goes to the vendor. That includes lines with neither heading in reach, where both
    // distances are the largest int.
    for (const InvoiceLine& line : lines.all())
        for (std::string_view label : labels)
            if (line.label == label)
                if (auto number = lines.value_of(line, parse))
                    take(distance(vendor, line) <= distance(customer, line), *number);
}

void read_parties(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines)
{
    const InvoiceLine *vendor = heading(lines, VENDOR), *customer = heading(lines, CUSTOMER);
    // Both parties exist from here on, even if nothing is found for them: party() below and
    // read_account() dereference them.
    invoice.vendor.emplace();
    invoice.customer.emplace();
    if (const InvoiceLine* name = vendor ? name_under(*vendor, lines) : letterhead(lines, customer))
        read_party(*invoice.vendor, *name, lines);
    if (const InvoiceLine* name = customer ? name_under(*customer, lines) : nullptr)
        read_party(*invoice.customer, *name, lines);
    auto party = [&](bool is_vendor) -> cloud::InvoiceEntityV2& {
        return is_vendor ? *invoice.vendor : *invoice.customer;
    };
    // Where a party has several company numbers, the last one stays.
    share_numbers(lines, COMPANY_NUMBER, company_number_in, vendor, customer,
                  [&](bool is_vendor, const auto& number) { party(is_vendor).ico = number; });
    share_numbers(
        lines, TAX_NUMBER, tax_number_in, vendor, customer, [&](bool is_vendor, const auto& number) {
            // The first number is taken as it is; a later one replaces it only if it has letters.
            // So "SK2020123456" replaces "2020123456", but not the other way round.
            auto& tax_id = party(is_vendor).tax_id;
            if (!tax_id || has_letters(*number.value)) // Slovak companies have another number beside it
                tax_id = number;
        });
}

// Of the whole invoice, where all amounts have the same.
cloud::TextField find_currency(const InvoiceLines& lines)
{
    cloud::TextField found;
    for (const InvoiceLine& line : lines.all()) {
        const std::string currency = currency_in(line.text());
        if (currency.empty())
            continue;
        // Two different currencies leave the field empty. If there is just one, its first place on
        // the invoice is kept.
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
    // A number above 12 settles it: "25/12/26" is day first, "12/25/26" month first. Day first is
    // asked before, so it wins if both occur.
    if (has(DAY_FIRST))
        return SlashDates::day_first;
    if (has(MONTH_FIRST) || has(AMERICAN_TOWN))
        return SlashDates::month_first;
    // US dollars without a telling date or town prove neither order, so it stays unknown. Another
    // currency, or none, counts as day first.
    const cloud::TextField currency = find_currency(lines);
    return currency && *currency->value == "USD" ? SlashDates::unknown : SlashDates::day_first;
}

// "19-2000145399/0800" has the number of the account between its prefix and the bank. Czech and Slovak banks
// write it so.
cloud::InvoiceBankAccountV2 local_account(const cloud::FieldDataV2<std::string>& number, bool is_slovak)
{
    auto part = [&](std::string text) {
        return cloud::FieldDataV2<std::string>{std::move(text), number.bound_box, number.page_index};
    };
    // The text needs a slash. In the example the dash is at 2 and the slash at 13, so the prefix
    // is "19", the account the ten digits from 3 on and the bank "0800". Without a dash the
    // account starts at 0 and there is no prefix. Each part keeps the box of the whole number.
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
    // An IBAN makes the local number needless. A SWIFT code that was found without an IBAN isn't
    // kept.
    if (account.iban) {
        invoice.bank_accounts = {account};
    } else if (auto number = lines.find(LOCAL_ACCOUNT, local_account_in)) {
        // Without a tax number of the vendor the account counts as Czech.
        const auto& tax_id = invoice.vendor->tax_id;
        invoice.bank_accounts = {local_account(*number, tax_id && tax_id->value->starts_with("SK"))};
    }
}

// Also in a sentence: "s variabilním symbolem 2026211".
cloud::TextField find_variable_symbol(const InvoiceLines& lines)
{
    static const Regex SYMBOL(R"((?i)\b(?:variabiln\w+ symbol\w*|var\. ?symbol\w*|VS)\W{1,3}(\d{1,10})\b)");
    // A labelled value wins at once. In sentences the same symbol may come several times, but two
    // different ones leave the field empty.
    if (auto found = lines.find(VARIABLE_SYMBOL, number_in))
        return found;
    cloud::TextField found;
    for (const InvoiceLine& line : lines.all())
        if (auto match = SYMBOL.search(line.text())) {
            const std::string symbol(*match->group(1));
            if (found && *found->value != symbol)
                return {};
            found = lines.field(symbol, line.area, line.page);
        }
    return found;
}

}

cloud::InvoiceDataV2 read_invoice(const InvoiceLines& lines)
{
    cloud::InvoiceDataV2 invoice;
    invoice.invoice_id = lines.find(INVOICE_NUMBER, number_in);
    // The order of day and month is settled from the whole invoice first, so one clear date helps
    // to read the others.
    read_dates(invoice, lines, slash_dates(lines));
    invoice.variable_symbol = find_variable_symbol(lines);
    if (auto order = lines.find(ORDER_NUMBER, number_in))
        invoice.order_number = {order};
    read_parties(invoice, lines);
    read_account(invoice, lines);
    invoice.primary_total = read_sums(lines);
    invoice.primary_total->currency = find_currency(lines);
    return invoice;
}

}
