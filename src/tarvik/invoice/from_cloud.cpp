/*
 * Turns an invoice as the cloud read it into the records of InvoiceData. InvoiceData::from_v2
 * hands each section to the from_v2 of its part. Most of these build a short-lived Converter over
 * the same page ratios, which converts the single fields, while convert_page_box_to_bound_box
 * scales their places from inches to pixels. A section or field that is absent gives empty values
 * and no error, so a partial reading still yields a whole record.
 */
#include "tarvik/invoice/invoice_data.h"

#include <algorithm>

namespace tarvik {

namespace {

// One conversion of a document: every field needs the sizes of the pages.
struct Converter
{
    // Held by reference, so a Converter must not outlive the map; each from_v2 makes its own for
    // the length of one call.
    const PageRatios& ratios;

    template <class T>
    InvoiceField<T> operator()(const std::optional<cloud::FieldDataV2<T>>& field) const
    {
        if (!field)
            return InvoiceField<T>();
        // A box that cannot be converted costs only the place: the value and the page index are
        // passed on even when the size of the page is unknown.
        return create_invoice_field(field->value, convert_page_box_to_bound_box(field->bound_box, ratios),
                                    field->page_index);
    }

    // Fills in place what customer and vendor have in common, so that a field added to
    // InvoiceEntity needs its conversion only here.
    void take_party(InvoiceEntity& party, const cloud::InvoiceEntityV2& from) const
    {
        const Converter& convert = *this;
        party.id = convert(from.id);
        party.tax_id = convert(from.tax_id);
        // An address comes without a place, so only the value is set. It is set even when the
        // address is missing, then to one of empty strings.
        party.address.value = InvoiceAddress::from_v2(from.address);
        party.address_recipient = convert(from.address_recipient);
        party.ico = convert(from.ico);
        party.name = convert(from.name);
    }

    // Takes whatever can be called with a record and the ratios, which is why the from_v2
    // functions of items and accounts can be passed as they are. The order of the records is kept.
    template <class Record>
    auto list(const std::vector<Record>& records, auto convert) const
    {
        // The call inside decltype is never carried out, so front() does no harm on an empty list,
        // which gives an empty result.
        std::vector<decltype(convert(records.front(), ratios))> result;
        for (const Record& record : records)
            result.push_back(convert(record, ratios));
        return result;
    }
};

}

std::optional<BoundBox> convert_page_box_to_bound_box(const std::optional<cloud::PageBoundBox>& box,
                                                      const PageRatios& ratios)
{
    // A missing box and a page without a ratio both end up as end(), so the one test below covers
    // both before the box is read.
    auto ratio = box ? ratios.find(box->page_index) : ratios.end();
    if (ratio == ratios.end())
        return {};
    auto [x, y] = ratio->second;
    // The casts cut off the fraction. At 200 pixels an inch, an x_min of 1.253 gives 250.6 and so
    // 250; an x_max of 1.254 gives 250 too, and right is raised to 251.
    int left = static_cast<int>(box->x_min * x), top = static_cast<int>(box->y_min * y);
    // A thin box may end on the pixel where it begins, which no box may do.
    int right = std::max(static_cast<int>(box->x_max * x), left + 1);
    int bottom = std::max(static_cast<int>(box->y_max * y), top + 1);
    return BoundBox(left, top, right, bottom);
}

InvoiceAddress InvoiceAddress::from_v2(const std::optional<cloud::InvoiceAddressV2>& address)
{
    if (!address)
        return {};
    // The values go by position and all are strings, so they must follow the order of the members:
    // two that are swapped would still compile.
    return {address->house_number.value_or(""),   address->road.value_or(""),
            address->city.value_or(""),           address->postal_code.value_or(""),
            address->street_address.value_or(""), address->country_code_A3.value_or("")};
}

LocalBankAccount LocalBankAccount::from_v2(const std::optional<cloud::LocalBankAccountV2>& account,
                                           const PageRatios& ratios)
{
    if (!account) {
        // Foreign accounts have none, and are complete without it.
        InvoiceField<std::string> none{""};
        // Each field holds an empty text here, unlike the empty field that Converter gives for a
        // missing one. InvoiceBankAccount::is_complete asks for the bank and account code, so the
        // two are not interchangeable.
        return {none, none, none};
    }
    Converter convert{ratios};
    return {convert(account->bank_code), convert(account->account_code), convert(account->account_prefix)};
}

InvoiceBankAccount InvoiceBankAccount::from_v2(const cloud::InvoiceBankAccountV2& account,
                                               const PageRatios& ratios)
{
    Converter convert{ratios};
    return {convert(account.iban), convert(account.swift), convert(account.bank_name),
            convert(account.country_code), LocalBankAccount::from_v2(account.local_account, ratios)};
}

InvoiceItem InvoiceItem::from_v2(const cloud::InvoiceItemV2& item, const PageRatios& ratios)
{
    Converter convert{ratios};
    // The identifier and the tags have no source here and keep their defaults.
    return {.index = item.index,
            .item = convert(item.content),
            .description = convert(item.description),
            .quantity = convert(item.quantity),
            .unit_price = convert(item.unit_price),
            .unit = convert(item.unit),
            .product_code = convert(item.product_code),
            .tax = convert(item.amount_tax),
            .tax_rate = convert(item.tax_rate),
            .amount = convert(item.amount),
            .amount_without_tax = convert(item.amount_without_tax)};
}

InvoiceTotals InvoiceTotals::from_v2(const std::optional<cloud::InvoiceTotalsV2>& totals,
                                     const PageRatios& ratios)
{
    if (!totals)
        return {};
    Converter convert{ratios};
    // By position again: the four amounts share one type, so the compiler would not notice a wrong
    // order.
    return {convert(totals->total_amount), convert(totals->total_amount_without_tax),
            convert(totals->total_tax), convert(totals->amount_due), convert(totals->currency)};
}

InvoiceCustomer InvoiceCustomer::from_v2(const std::optional<cloud::InvoiceEntityV2>& customer,
                                         const PageRatios& ratios)
{
    InvoiceCustomer result;
    if (customer)
        Converter{ratios}.take_party(result, *customer);
    return result;
}

InvoiceVendor InvoiceVendor::from_v2(const std::optional<cloud::InvoiceVendorV2>& vendor,
                                     const PageRatios& ratios)
{
    InvoiceVendor result;
    if (vendor) {
        Converter convert{ratios};
        convert.take_party(result, *vendor);
        result.is_not_tax_payer = convert(vendor->is_not_tax_payer);
    }
    return result;
}

InvoiceData InvoiceData::from_v2(const std::optional<cloud::InvoiceDataV2>& data, Language language,
                                 const PageRatios& ratios)
{
    // The language is dropped as well, so a merge with another reading can still take the language
    // of that one.
    if (!data)
        return {};
    Converter convert{ratios};
    // Brings the conversion of a single field into the form that list() calls. The ratios are
    // already inside convert, so the second argument goes unused.
    auto text = [&](const cloud::TextField& field, const PageRatios&) { return convert(field); };
    return {.language = language,
            .customer = InvoiceCustomer::from_v2(data->customer, ratios),
            .vendor = InvoiceVendor::from_v2(data->vendor, ratios),
            .shipping_address = {InvoiceAddress::from_v2(data->shipping_address)},
            .shipping_address_recipient = convert(data->shipping_address_recipient),
            .invoice_id = convert(data->invoice_id),
            .invoice_date = convert(data->invoice_date),
            .due_date = convert(data->due_date),
            .tax_date = convert(data->tax_date),
            .order_number = convert.list(data->order_number, text),
            .primary_total = InvoiceTotals::from_v2(data->primary_total, ratios),
            .secondary_total = InvoiceTotals::from_v2(data->secondary_total, ratios),
            .exchange_rate = convert(data->exchange_rate),
            .variable_symbol = convert(data->variable_symbol),
            .payment_term = convert(data->payment_term),
            .bank_accounts = convert.list(data->bank_accounts, InvoiceBankAccount::from_v2),
            .items = convert.list(data->items, InvoiceItem::from_v2),
            .raw_items = convert.list(data->raw_items, InvoiceItem::from_v2)};
}

}
