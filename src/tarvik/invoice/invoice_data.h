#pragma once

#include "tarvik/cloud/invoice.h"
#include "tarvik/invoice/field.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace tarvik {

#define TARVIK_LANGUAGES(X) X(CZ, "cs") X(SK, "sk") X(EN, "en") X(DE, "de") X(PL, "pl")
TARVIK_ENUMERATION(Language, TARVIK_LANGUAGES)

// Pixels an inch of each page's picture, by the index of the page.
struct PageRatio
{
    double x = 0, y = 0;
};
using PageRatios = std::map<int, PageRatio>;

struct InvoiceAddress
{
    std::string house_number, road, city, postal_code, street_address;
    std::string country_code_A3; // ISO 3166, three letters; may be empty

    std::string text_form() const;
    static InvoiceAddress from_v2(const std::optional<cloud::InvoiceAddressV2>& address);
    static const RecordType& record_type();
};

struct LocalBankAccount // as banks without an IBAN write it: number and code
{
    AccountField bank_code, account_code, account_prefix;

    // "123456-1234567890/0100". A bank code that is given wins; what is no account number gives no values.
    static LocalBankAccount from_acc_number(const std::string& number, const std::string& bank_code = {});
    std::string full_account_number() const; // empty when a part is missing

    static LocalBankAccount from_v2(const std::optional<cloud::LocalBankAccountV2>& account,
                                    const PageRatios& ratios);
    static const RecordType& record_type();
};

struct InvoiceBankAccount
{
    AccountField iban, swift;
    InvoiceField<std::string> bank_name, country_code;
    LocalBankAccount local_account;

    bool is_complete() const;
    static InvoiceBankAccount from_v2(const cloud::InvoiceBankAccountV2& account, const PageRatios& ratios);
    static const RecordType& record_type();
};

struct InvoiceItem // one line of the invoice
{
    int index = 0;
    InvoiceField<std::string> item; // the whole line as it was read
    InvoiceField<std::string> description;
    InvoiceField<Decimal> quantity, unit_price;
    InvoiceField<std::string> unit, product_code;
    InvoiceField<Decimal> tax, tax_rate, amount, amount_without_tax;
    InvoiceField<std::string> identifier; // which of the reader's `item_identifiers` it is
    std::vector<InvoiceField<std::string>> tags;

    static InvoiceItem from_v2(const cloud::InvoiceItemV2& item, const PageRatios& ratios);
    static const RecordType& record_type();
};

struct InvoiceTotals
{
    InvoiceField<Decimal> total_amount, total_amount_without_tax, total_tax, amount_due;
    InvoiceField<std::string> currency; // "CZK"

    explicit operator bool() const; // a currency and an amount at least
    bool contains_totals() const;
    bool is_valid() const; // the amounts add up, to the last digit

    ValueMap to_dict(std::string_view prefix) const; // PRIMARY_KEY or SECONDARY_KEY
    static InvoiceTotals from_v2(const std::optional<cloud::InvoiceTotalsV2>& totals,
                                 const PageRatios& ratios);
    static const RecordType& record_type();
};

struct InvoiceEntity // a party of the invoice
{
    InvoiceField<std::string> id;
    InvoiceField<std::string> tax_id; // DIČ
    InvoiceField<InvoiceAddress> address;
    InvoiceField<std::string> address_recipient;
    InvoiceField<std::string> ico; // IČO
    InvoiceField<std::string> name;
};

struct InvoiceCustomer : InvoiceEntity
{
    ValueMap to_dict() const;
    static InvoiceCustomer from_v2(const std::optional<cloud::InvoiceEntityV2>& customer,
                                   const PageRatios& ratios);
    static const RecordType& record_type();
};

struct InvoiceVendor : InvoiceEntity
{
    InvoiceField<bool> is_not_tax_payer;

    ValueMap to_dict() const;
    static InvoiceVendor from_v2(const std::optional<cloud::InvoiceVendorV2>& vendor,
                                 const PageRatios& ratios);
    static const RecordType& record_type();
};

// What was read on an invoice.
struct InvoiceData
{
    std::optional<Language> language;
    InvoiceCustomer customer;
    InvoiceVendor vendor;
    InvoiceField<InvoiceAddress> shipping_address;
    InvoiceField<std::string> shipping_address_recipient;
    InvoiceField<std::string> invoice_id;
    InvoiceField<Date> invoice_date, due_date;
    InvoiceField<Date> tax_date; // DUZP
    std::vector<InvoiceField<std::string>> order_number;
    InvoiceTotals primary_total;
    InvoiceTotals secondary_total; // in the second currency of an invoice that has two
    InvoiceField<Decimal> exchange_rate;
    InvoiceField<std::string> variable_symbol, payment_term;
    std::vector<InvoiceBankAccount> bank_accounts;
    std::vector<InvoiceItem> items;
    std::vector<InvoiceItem> raw_items; // before the reader dropped those that do not belong to the total

    // The row of a table: every column of DataColumnNames that an invoice has, in their order.
    ValueMap to_dict() const;
    // The places of the invoice's own fields, its items and accounts, page by page.
    std::map<int, std::vector<BoundBox>>
    get_page_boxes(const std::set<std::string>& exclude_fields = {}) const;

    static InvoiceData from_v2(const std::optional<cloud::InvoiceDataV2>& data, Language language,
                               const PageRatios& ratios);
    static const RecordType& record_type();
};

// Both together. Where both have a value the left one counts; lists are taken as a whole, and raw items
// are left behind.
InvoiceTotals operator|(const InvoiceTotals& left, const InvoiceTotals& right);
InvoiceCustomer operator|(const InvoiceCustomer& left, const InvoiceCustomer& right);
InvoiceVendor operator|(const InvoiceVendor& left, const InvoiceVendor& right);
InvoiceData operator|(const InvoiceData& left, const InvoiceData& right);

// From inches to pixels; nothing for a page whose size is unknown.
std::optional<BoundBox> convert_page_box_to_bound_box(const std::optional<cloud::PageBoundBox>& box,
                                                      const PageRatios& ratios);

// A value as a cell of a table holds it: dates and lists as text, decimals as numbers.
Value convert_extracted_value(const Value& value);

}
