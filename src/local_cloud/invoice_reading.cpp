#include "local_cloud/invoice_reading.h"

#include "local_cloud/invoice_words.h"
#include "tarvik/base/text.h"
#include "tarvik/text/amount.h"
#include "tarvik/text/date_text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <functional>
#include <limits>

namespace tarvik::local_cloud {
namespace {

constexpr int LINES_BELOW = 3; // so far below its label a value may stand, in heights of the label

struct Found // a text that may be a value
{
    std::string text;
    Area area;
    int page = 0;
};

// How many words of the phrase are this label, with the signs behind it; 0 = the phrase begins with another
// one.
std::size_t label_length(const Phrase& phrase, std::string_view label)
{
    std::size_t length = 0;
    auto skip_signs = [&] {
        while (length < phrase.words.size() && phrase.words[length].plain.empty())
            ++length;
    };
    for (const std::string& wanted : split(label, " ")) {
        skip_signs();
        if (length == phrase.words.size() || phrase.words[length++].plain != wanted)
            return 0;
    }
    skip_signs();
    return length;
}

bool has_letters(const std::string& text)
{
    return std::ranges::any_of(ascii_lower(text), [](char c) { return c >= 'a' && c <= 'z'; });
}

bool has_digits(const std::string& text)
{
    return std::ranges::any_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

std::string currency_in(const std::string& text)
{
    static const std::vector<std::pair<std::string, std::string>> SIGNS{
        {"czk", "CZK"}, {"Kč", "CZK"},  {"eur", "EUR"}, {"€", "EUR"},   {"usd", "USD"},
        {"$", "USD"},   {"gbp", "GBP"}, {"£", "GBP"},   {"chf", "CHF"}, {"pln", "PLN"}};
    for (const auto& [sign, code] : SIGNS)
        if (text.find(sign) != std::string::npos || ascii_lower(text).find(sign) != std::string::npos)
            return code;
    return "";
}

std::optional<Decimal> amount_in(const std::string& text)
{
    static const Regex AMOUNT(R"(^[^\w\d]*(?:[A-Z]{3}|Kč)?\s*(-?\d[\d\s.,]*)\s*(?:[A-Z]{3}|Kč|€|\$|£)?\W*$)");
    auto match = AMOUNT.search(text);
    return match && text.find('%') == std::string::npos ? convert_to_decimal(std::string(*match->group(1)))
                                                        : std::nullopt;
}

std::optional<Date> date_in(const std::string& text)
{
    auto time = has_digits(text) ? convert_to_datetime(text, {"cs", "en", "de"}) : std::nullopt;
    return time ? std::optional(time->date()) : std::nullopt;
}

// Without the signs around it: "No. 2026-17," is "2026-17".
std::optional<std::string> number_in(const std::string& text)
{
    static const Regex NUMBER(R"((?:^|\s)([A-Za-z]*[-/]?\d[\w/-]*)\W*$)");
    auto match = NUMBER.search(text);
    return match ? std::optional(std::string(*match->group(1))) : std::nullopt;
}

// "123 45 678"
std::optional<std::string> company_number_in(const std::string& text)
{
    static const Regex NUMBER(R"(^\W*(\d[\d ]*\d)\W*$)");
    auto match = NUMBER.search(text);
    return match ? std::optional(replace_all(std::string(*match->group(1)), " ", "")) : std::nullopt;
}

std::optional<std::string> account_in(const std::string& text)
{
    static const Regex IBAN_FORM(R"(^[A-Z]{2}\d{2}[A-Z0-9]{11,30}$)");
    std::string compact = replace_all(text, " ", "");
    return IBAN_FORM.find(compact) ? std::optional(compact) : std::nullopt;
}

std::optional<std::string> bank_in(const std::string& text)
{
    static const Regex BIC_FORM(R"(^[A-Z]{6}[A-Z0-9]{2}(?:[A-Z0-9]{3})?$)");
    return BIC_FORM.find(text) ? std::optional(text) : std::nullopt;
}

class InvoicePages
{
public:
    InvoicePages(const std::vector<Phrase>& phrases, int dpi) : phrases_(phrases), dpi_(dpi) {}

    // The value of the surest label that has one.
    template <class Parse>
    auto find(const Labels& labels, Parse parse) const
    {
        using T = typename std::invoke_result_t<Parse, std::string>::value_type;
        std::optional<cloud::FieldDataV2<T>> field;
        for (std::string_view label : labels)
            for (const Phrase& phrase : phrases_)
                if (!field)
                    if (std::size_t length = label_length(phrase, label))
                        field = value_of<T>(phrase, length, parse);
        return field;
    }

    template <class T>
    std::optional<cloud::FieldDataV2<T>> value_of(const Phrase& label, std::size_t length, auto parse) const
    {
        std::string rest = label.text(length);
        std::vector<Found> candidates;
        if (length < label.words.size())
            candidates.push_back({rest, label.area_from(length), label.page});
        if (!has_letters(rest)) // else the phrase is another label: "Total without VAT"
            for (const Phrase* other : {right_of(label), below(label)})
                if (other)
                    candidates.push_back({other->text(), other->area, other->page});
        for (const Found& candidate : candidates)
            if (auto value = parse(candidate.text))
                return field<T>(*value, candidate.area, candidate.page);
        return {};
    }

    template <class T>
    cloud::FieldDataV2<T> field(const T& value, const Area& area, int page) const
    {
        auto inches = [this](int pixels) { return static_cast<double>(pixels) / dpi_; };
        return {value,
                cloud::PageBoundBox{inches(area.x_min), inches(area.y_min), inches(area.x_max),
                                    inches(area.y_max), page},
                page};
    }

    const Phrase* right_of(const Phrase& phrase) const
    {
        return nearest(phrase, [&](const Area& area) {
            bool same_row =
                area.center_point().y > phrase.area.y_min && area.center_point().y < phrase.area.y_max;
            return same_row ? area.x_min - phrase.area.x_max : -1;
        });
    }
    const Phrase* below(const Phrase& phrase) const
    {
        return nearest(phrase, [&](const Area& area) {
            bool same_column = area.x_min < phrase.area.x_max && area.x_max > phrase.area.x_min;
            int distance =
                area.center_point().y - phrase.area.y_max; // boxes of neighbouring lines may overlap
            return same_column && distance < LINES_BELOW * phrase.area.height() ? distance : -1;
        });
    }
    const std::vector<Phrase>& phrases() const { return phrases_; }

private:
    // Of those that the distance counts; a negative one does not.
    const Phrase* nearest(const Phrase& from, const std::function<int(const Area&)>& distance) const
    {
        const Phrase* best = nullptr;
        int least = std::numeric_limits<int>::max();
        for (const Phrase& phrase : phrases_) {
            int apart = &phrase == &from || phrase.page != from.page ? -1 : distance(phrase.area);
            if (apart >= 0 && apart < least) {
                least = apart;
                best = &phrase;
            }
        }
        return best;
    }

    const std::vector<Phrase>& phrases_;
    const int dpi_;
};

const Phrase* heading(const InvoicePages& pages, const Labels& labels)
{
    for (std::string_view label : labels)
        for (const Phrase& phrase : pages.phrases())
            if (label_length(phrase, label) == phrase.words.size())
                return &phrase;
    return nullptr;
}

// The name stands below the heading, then come street and town.
void read_party(cloud::InvoiceEntityV2& party, const Phrase& heading, const InvoicePages& pages)
{
    const Phrase* name = pages.below(heading);
    if (!name)
        return;
    party.name = pages.field(name->text(), name->area, name->page);
    const Phrase* street = pages.below(*name);
    const Phrase* town = street ? pages.below(*street) : nullptr;
    static const Regex TOWN(R"(^(\d{3} ?\d{2}|\d{4,5}) (\D.*)$)");
    if (auto match = town ? TOWN.search(town->text()) : std::nullopt) {
        party.address = cloud::InvoiceAddressV2();
        party.address->street_address = street->text();
        party.address->postal_code = std::string(*match->group(1));
        party.address->city = std::string(*match->group(2));
    }
}

// Gives each number to the party whose heading stands above it, in its column.
template <class Parse, class Take>
void share_numbers(const InvoicePages& pages, const Labels& labels, Parse parse, const Phrase* vendor,
                   const Phrase* customer, Take take)
{
    auto distance = [](const Phrase* heading, const Phrase& phrase) {
        bool is_above = heading && heading->page == phrase.page && heading->area.y_min <= phrase.area.y_min;
        return is_above ? std::abs(heading->area.x_min - phrase.area.x_min) : std::numeric_limits<int>::max();
    };
    for (const Phrase& phrase : pages.phrases())
        for (std::string_view label : labels)
            if (std::size_t length = label_length(phrase, label))
                if (auto number = pages.value_of<std::string>(phrase, length, parse))
                    take(distance(vendor, phrase) <= distance(customer, phrase), *number);
}

void read_parties(cloud::InvoiceDataV2& invoice, const InvoicePages& pages)
{
    const Phrase *vendor = heading(pages, VENDOR), *customer = heading(pages, CUSTOMER);
    invoice.vendor.emplace();
    invoice.customer.emplace();
    if (vendor)
        read_party(*invoice.vendor, *vendor, pages);
    if (customer)
        read_party(*invoice.customer, *customer, pages);
    auto party = [&](bool is_vendor) -> cloud::InvoiceEntityV2& {
        return is_vendor ? *invoice.vendor : *invoice.customer;
    };
    share_numbers(pages, COMPANY_NUMBER, company_number_in, vendor, customer,
                  [&](bool is_vendor, const auto& number) { party(is_vendor).ico = number; });
    share_numbers(pages, TAX_NUMBER, number_in, vendor, customer,
                  [&](bool is_vendor, const auto& number) { party(is_vendor).tax_id = number; });
}

void read_totals(cloud::InvoiceDataV2& invoice, const InvoicePages& pages)
{
    auto& totals = invoice.primary_total.emplace();
    totals.total_amount = pages.find(TOTAL, amount_in);
    totals.total_amount_without_tax = pages.find(TOTAL_WITHOUT_TAX, amount_in);
    totals.total_tax = pages.find(TOTAL_TAX, amount_in);
    for (const Phrase& phrase : pages.phrases())
        if (std::string currency = currency_in(phrase.text()); !totals.currency && !currency.empty())
            if (amount_in(phrase.text()))
                totals.currency = pages.field(currency, phrase.area, phrase.page);
}

}

cloud::InvoiceDataV2 read_invoice(const std::vector<Phrase>& phrases, int dpi)
{
    InvoicePages pages(phrases, dpi);
    cloud::InvoiceDataV2 invoice;
    invoice.invoice_id = pages.find(INVOICE_NUMBER, number_in);
    invoice.invoice_date = pages.find(INVOICE_DATE, date_in);
    invoice.due_date = pages.find(DUE_DATE, date_in);
    invoice.tax_date = pages.find(TAX_DATE, date_in);
    invoice.variable_symbol = pages.find(VARIABLE_SYMBOL, number_in);
    if (auto order = pages.find(ORDER_NUMBER, number_in))
        invoice.order_number = {order};
    cloud::InvoiceBankAccountV2 account{.iban = pages.find(IBAN, account_in),
                                        .swift = pages.find(SWIFT, bank_in)};
    if (account.iban)
        invoice.bank_accounts = {account};
    read_parties(invoice, pages);
    read_totals(invoice, pages);
    return invoice;
}

}
