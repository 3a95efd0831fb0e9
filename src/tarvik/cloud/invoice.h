#pragma once

#include "tarvik/cloud/record.h"

// What the invoice reader found in a document. Also the format of the files that keep its answers.
namespace tarvik::cloud {

struct PageBoundBox // in the size unit of the document
{
    double x_min = 0, y_min = 0, x_max = 0, y_max = 0;
    int page_index = -1; // from 0; -1 = no page

    static const RecordType& record_type();
};

// One value and the place where it was read. T: std::string, Decimal, Date, bool or std::int64_t.
template <class T>
struct FieldDataV2
{
    std::optional<T> value;
    std::optional<PageBoundBox> bound_box;
    int page_index = -1;

    std::string value_type() const { return value ? Value(*value).type_name() : "NoneType"; }
    explicit operator bool() const // filled
    {
        if constexpr (std::is_same_v<T, std::string>)
            return value && !value->empty();
        else
            return value.has_value();
    }

    static const RecordType& record_type();
};

using TextField = std::optional<FieldDataV2<std::string>>;
using DecimalField = std::optional<FieldDataV2<Decimal>>;
using DateField = std::optional<FieldDataV2<Date>>;
using BooleanField = std::optional<FieldDataV2<bool>>;
using IntegerField = std::optional<FieldDataV2<std::int64_t>>;

struct InvoiceItemV2
{
    int index = 0;
    TextField content, description;
    DecimalField quantity, unit_price;
    TextField unit, product_code;
    DecimalField amount, amount_without_tax, amount_tax, tax_rate;

    static const RecordType& record_type();
};

struct LocalBankAccountV2
{
    TextField bank_code, account_code, account_prefix;

    static const RecordType& record_type();
};

struct InvoiceBankAccountV2
{
    TextField iban, swift, bank_name, country_code;
    std::optional<LocalBankAccountV2> local_account;

    static const RecordType& record_type();
};

struct TotalsV2
{
    DecimalField total_amount, total_amount_without_tax, total_tax;
    TextField currency;

    static const RecordType& record_type();
};

struct InvoiceTotalsV2 : TotalsV2
{
    DecimalField amount_due;

    static const RecordType& record_type();
};

struct VatSubTotalsV2 : TotalsV2 // of one VAT rate
{
    IntegerField vat_rate;

    static const RecordType& record_type();
};

struct AddressDataV2
{
    std::optional<std::string> house_number, road, city, postal_code, street_address;

    static const RecordType& record_type();
};

struct InvoiceAddressV2 : AddressDataV2
{
    std::optional<std::string> country_code_A3;

    static const RecordType& record_type();
};

struct InvoiceEntityV2 // a party of the invoice
{
    TextField name, id, tax_id;
    std::optional<InvoiceAddressV2> address;
    TextField address_recipient, ico;

    static const RecordType& record_type();
};

struct InvoiceVendorV2 : InvoiceEntityV2
{
    BooleanField is_not_tax_payer;

    static const RecordType& record_type();
};

struct InvoiceDataV2
{
    std::optional<InvoiceEntityV2> customer;
    std::optional<InvoiceVendorV2> vendor;
    std::optional<InvoiceAddressV2> shipping_address;
    TextField shipping_address_recipient;
    TextField invoice_id;
    DateField invoice_date, due_date, tax_date;
    std::vector<TextField> order_number, customer_order_numbers, vendor_order_numbers;
    std::optional<InvoiceTotalsV2> primary_total, secondary_total;
    DecimalField exchange_rate, vat_rate;
    TextField variable_symbol, payment_term;
    std::vector<InvoiceBankAccountV2> bank_accounts;
    std::vector<InvoiceItemV2> items, raw_items;
    BooleanField reverse_charge;
    DecimalField total_amount_rounding;
    Mapping<VatSubTotalsV2> primary_vat_sub_totals, secondary_vat_sub_totals;
    bool contains_qr_code = false, contains_xml_attachment = false;

    // Plain nested mappings and lists in which every field stands for its value.
    Value dump_to_values() const;

    static const RecordType& record_type();
};

struct DocumentInvoiceV2
{
    std::string size_unit = "inch";
    std::vector<PageBoundBox> page_size; // x_max and y_max are the width and height of a page
    std::optional<InvoiceDataV2> invoice_data;

    static const RecordType& record_type();
};

}
