/*
 * Defines how an invoice answer is read into records and how it is flattened into plain values.
 * Differences between servers are evened out before the fields are read: page numbers become
 * indexes and wrapped addresses are unwrapped. Nearly every invoice value sits in a FieldDataV2
 * with its place in the document. For dump_to_values the records are first turned into nested
 * values, and plain then replaces such fields by their bare value, recognising them by their keys.
 */
#include "tarvik/cloud/invoice.h"

#include "tarvik/base/printed.h"

namespace tarvik::cloud {

namespace {

// The server counts pages from 1, and sends 0 for no page.
void take_page_number(Value& input, Problems& problems)
{
    // Without a page number, a page_index that came with the input stays, or the default of -1
    // applies.
    if (input["page"].is_null())
        return;
    int page = 0;
    // Makes a problem with the number point to "page", the entry that was sent, and not to
    // page_index.
    Problems::Inside field(problems, "page");
    codec<int>().read(input["page"], &page, problems);
    // Page 1 gives 0 and page 0 gives -1; the lower bound keeps negative numbers at -1 too. A
    // page_index already in the input is overwritten.
    input.as_map().set("page_index", std::max(page - 1, -1));
}

// Some servers send an address like a field, with the address as its value.
void unwrap_address(Value& input, Problems&)
{
    // The key is enough to tell the two forms apart, as an address has no field called "value".
    // Just one layer is taken off.
    if (input.is_map() && input.as_map().contains("value"))
        input = Value(input["value"]);
}

void check_country_code(const std::optional<std::string>& code, Problems& problems)
{
    // A missing or empty code passes. Otherwise only the length counts: "CZE" is accepted and "CZ"
    // is reported.
    if (code && !code->empty() && code->size() != 3)
        problems.add("Invalid country code value=" + printed(*code));
}

// Works down through lists and mappings until it meets a field, whose box and page are dropped. A
// field that was found empty becomes null, but its key stays in the mapping around it.
Value plain(const Value& value)
{
    if (value.is_list()) {
        ValueList list;
        for (const Value& item : value.as_list())
            list.push_back(plain(item));
        return list;
    }
    if (!value.is_map())
        return value;
    const ValueMap& map = value.as_map();
    // These three keys together mark a written FieldDataV2. Renaming one in its record type would
    // leave the fields unflattened.
    if (map.contains("value") && map.contains("value_type") && map.contains("page_index"))
        return value["value"];
    ValueMap entries;
    for (const auto& [key, entry] : map)
        entries.set(key, plain(entry));
    return entries;
}

}

// clang-format off
const RecordType& PageBoundBox::record_type()
{
    // take_page_number has to run before the fields, since it supplies the page_index that is read
    // last.
    static const RecordType type = RecordBuilder<PageBoundBox>("PageBoundBox")
        .before(take_page_number)
        .fields(TARVIK_MEMBERS(PageBoundBox, x_min, y_min, x_max, y_max)).required()
        .field("page_index", &PageBoundBox::page_index);
    return type;
}

template <class T>
const RecordType& FieldDataV2<T>::record_type()
{
    // The type of T is part of the name, which tells the instantiations apart. value_type isn't
    // stored but worked out from the value, and plain relies on its being written.
    static const RecordType type = RecordBuilder<FieldDataV2>("FieldDataV2[" + Value(T()).type_name() + "]")
        .fields(TARVIK_MEMBERS(FieldDataV2, value, bound_box, page_index))
        .computed("value_type", [](const FieldDataV2& field) { return Value(field.value_type()); });
    return type;
}
// clang-format on

template struct FieldDataV2<std::string>;
// The body of record_type is visible only in this source, so a field of a new type T needs its own
// line here, or linking fails.
template struct FieldDataV2<Decimal>;
template struct FieldDataV2<Date>;
template struct FieldDataV2<bool>;
template struct FieldDataV2<std::int64_t>;

// clang-format off
const RecordType& InvoiceItemV2::record_type()
{
    static const RecordType type = RecordBuilder<InvoiceItemV2>("InvoiceItemV2")
        .field("index", &InvoiceItemV2::index).required()
        .fields(TARVIK_MEMBERS(InvoiceItemV2, content, description, quantity, unit_price, unit, product_code,
                               amount, amount_without_tax, amount_tax, tax_rate));
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(LocalBankAccountV2, bank_code, account_code, account_prefix)

TARVIK_PLAIN_RECORD(InvoiceBankAccountV2, iban, swift, bank_name, country_code, local_account)

TARVIK_PLAIN_RECORD(TotalsV2, total_amount, total_amount_without_tax, total_tax, currency)

// clang-format off
const RecordType& InvoiceTotalsV2::record_type()
{
    // The base brings in the fields of TotalsV2, so a field added there shows up here and in
    // VatSubTotalsV2 too.
    static const RecordType type = RecordBuilder<InvoiceTotalsV2>("InvoiceTotalsV2")
        .base<TotalsV2>()
        .field("amount_due", &InvoiceTotalsV2::amount_due);
    return type;
}

const RecordType& VatSubTotalsV2::record_type()
{
    static const RecordType type = RecordBuilder<VatSubTotalsV2>("VatSubTotalsV2")
        .base<TotalsV2>()
        .field("vat_rate", &VatSubTotalsV2::vat_rate);
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(AddressDataV2, house_number, road, city, postal_code, street_address)

// clang-format off
const RecordType& InvoiceAddressV2::record_type()
{
    static const RecordType type = RecordBuilder<InvoiceAddressV2>("InvoiceAddressV2")
        .base<AddressDataV2>()
        .field("country_code_A3", &InvoiceAddressV2::country_code_A3).check(check_country_code);
    return type;
}

const RecordType& InvoiceEntityV2::record_type()
{
    // The address stands apart from the lists of fields so that the conversion applies to it
    // alone.
    static const RecordType type = RecordBuilder<InvoiceEntityV2>("InvoiceEntityV2")
        .fields(TARVIK_MEMBERS(InvoiceEntityV2, name, id, tax_id))
        .field("address", &InvoiceEntityV2::address).convert(unwrap_address)
        .fields(TARVIK_MEMBERS(InvoiceEntityV2, address_recipient, ico));
    return type;
}

const RecordType& InvoiceVendorV2::record_type()
{
    static const RecordType type = RecordBuilder<InvoiceVendorV2>("InvoiceVendorV2")
        .base<InvoiceEntityV2>()
        .field("is_not_tax_payer", &InvoiceVendorV2::is_not_tax_payer);
    return type;
}

const RecordType& InvoiceDataV2::record_type()
{
    static const RecordType type = RecordBuilder<InvoiceDataV2>("InvoiceDataV2")
        .fields(TARVIK_MEMBERS(InvoiceDataV2, customer, vendor))
        .field("shipping_address", &InvoiceDataV2::shipping_address).convert(unwrap_address)
        .fields(TARVIK_MEMBERS(InvoiceDataV2, shipping_address_recipient, invoice_id, invoice_date, due_date,
                               tax_date, order_number, customer_order_numbers, vendor_order_numbers,
                               primary_total, secondary_total, exchange_rate, vat_rate, variable_symbol,
                               payment_term, bank_accounts, items, raw_items, reverse_charge,
                               total_amount_rounding, primary_vat_sub_totals, secondary_vat_sub_totals,
                               contains_qr_code, contains_xml_attachment));
    return type;
}
// clang-format on

Value InvoiceDataV2::dump_to_values() const
{
    // Goes through the written form, so a field missing from a record type is missing here as
    // well.
    return plain(to_value(*this));
}

TARVIK_PLAIN_RECORD(DocumentInvoiceV2, size_unit, page_size, invoice_data)

}
