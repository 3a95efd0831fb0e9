/*
 * Flattens an invoice into one row of named cells. InvoiceData::to_dict gathers the cells of
 * vendor, customer and both totals and adds its own; bank accounts and items, of which there may
 * be several, become one text a column, joined by "|". Each element takes its place in such a text
 * even without a value, so the same position in the columns of the items belongs to the same item,
 * and likewise for accounts.
 */
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/reader.h"
#include "tarvik/invoice/invoice_data.h"

namespace tarvik {

namespace {

template <class T>
Value value_of(const InvoiceField<T>& field)
{
    // A missing value becomes null, which keeps it apart from an empty text, zero or false.
    return field ? Value(*field.value) : Value();
}
// Chosen over the template for addresses, so that a cell gets their text and not a record.
Value value_of(const InvoiceField<InvoiceAddress>& field)
{
    return field ? Value(field.value->text_form()) : Value();
}

std::string cell_text(const Value& value)
{
    if (value.is_text())
        return value.as_text();
    if (auto* date = value.get_if<Date>())
        return iso_text(*date);
    if (auto* number = value.get_if<Decimal>())
        return number->text();
    // The type is compared by the address of its one description, which must match before the
    // object may be cast.
    if (auto* record = value.get_if<AnyRecord>(); record && record->type == &InvoiceAddress::record_type())
        return static_cast<const InvoiceAddress*>(record->object.get())->text_form();
    return printed(value);
}

// A cell with one value of each element, such as "12.50|8".
template <class T>
Value column(const std::vector<T>& list, auto value)
{
    // Missing values are pushed as null and not skipped, or the later ones would move to the wrong
    // position.
    ValueList values;
    for (const T& element : list)
        values.push_back(value(element));
    return convert_extracted_value(values);
}

ValueMap party_columns(const InvoiceEntity& party, const std::string& prefix)
{
    return {{prefix + "id", value_of(party.id)},
            {prefix + "tax_id", value_of(party.tax_id)},
            {prefix + "ico", value_of(party.ico)},
            {prefix + "address", value_of(party.address)},
            {prefix + "address_recipient", value_of(party.address_recipient)},
            {prefix + "name", value_of(party.name)}};
}

// Takes cells over as they are. Those of the totals were converted in InvoiceTotals::to_dict;
// those of the parties come straight from value_of.
void append(ValueMap& row, const ValueMap& columns)
{
    for (const auto& [name, value] : columns)
        row.set(name, value);
}

}

Value convert_extracted_value(const Value& value)
{
    // A single 12.50 becomes the floating-point number 12.5. Within a list it goes through
    // cell_text instead and keeps its decimal text.
    if (auto* number = value.get_if<Decimal>())
        return number->to_double();
    // These keep their type; other single values, such as dates, leave as text.
    if (value.is_null() || value.is_number() || value.is(Value::Kind::boolean))
        return value;
    if (!value.is_list())
        return cell_text(value);
    // A list becomes text even with a single element, so a column of items holds text whether the
    // invoice has one line or ten.
    std::vector<std::string> texts;
    for (const Value& element : value.as_list())
        texts.push_back(cell_text(element));
    return join(texts, "|");
}

ValueMap InvoiceTotals::to_dict(std::string_view prefix) const
{
    // The prefix is what keeps the columns of the two totals apart in one row, so no other is let
    // through.
    if (prefix != PRIMARY_KEY && prefix != SECONDARY_KEY)
        throw ValueError("Invalid prefix: " + std::string(prefix));
    ValueMap columns;
    auto add = [&](std::string_view name, const Value& value) {
        columns[std::string(prefix).append(name)] = convert_extracted_value(value);
    };
    add(TOTAL_AMOUNT, value_of(total_amount));
    add(TOTAL_AMOUNT_WITHOUT_VAT, value_of(total_amount_without_tax));
    add(TOTAL_AMOUNT_VAT, value_of(total_tax));
    add(AMOUNT_DUE, value_of(amount_due));
    add(CURRENCY, value_of(currency));
    return columns;
}

ValueMap InvoiceCustomer::to_dict() const
{
    return party_columns(*this, "customer_");
}

ValueMap InvoiceVendor::to_dict() const
{
    ValueMap columns = party_columns(*this, "vendor_");
    // Null where nothing was read about it, which is not the same as false.
    columns["vendor_is_not_tax_payer"] = value_of(is_not_tax_payer);
    return columns;
}

ValueMap InvoiceData::to_dict() const
{
    using enum DataColumnNames;
    ValueMap row;
    auto add = [&](DataColumnNames name, const Value& value) {
        row.set(enum_value(name), convert_extracted_value(value));
    };
    // Takes a pointer to a member and reads that field from each account; the next helper does the
    // same for items. The pointer's type is left open, so one helper serves fields of different
    // types.
    auto accounts = [&](DataColumnNames name, auto member) {
        add(name, column(bank_accounts, [&](const InvoiceBankAccount& a) { return value_of(a.*member); }));
    };
    auto lines = [&](DataColumnNames name, auto member) {
        add(name, column(items, [&](const InvoiceItem& item) { return value_of(item.*member); }));
    };

    // A missing language gives an empty text, where the other single fields give null.
    add(LANGUAGE, language ? enum_value(*language) : "");
    append(row, vendor.to_dict());
    append(row, customer.to_dict());
    add(SHIPPING_ADDRESS, value_of(shipping_address));
    add(SHIPPING_ADDRESS_RECIPIENT, value_of(shipping_address_recipient));
    add(INVOICE_NUMBER, value_of(invoice_id));
    add(INVOICE_DATE, value_of(invoice_date));
    add(DUE_DATE, value_of(due_date));
    add(TAX_DATE, value_of(tax_date));
    // The template argument is spelled out because value_of is overloaded and its bare name could
    // not be passed on.
    add(ORDER_NUMBER, column(order_number, value_of<std::string>));
    append(row, primary_total.to_dict(PRIMARY_KEY));
    append(row, secondary_total.to_dict(SECONDARY_KEY));
    add(EXCHANGE_RATE, value_of(exchange_rate));
    add(VARIABLE_SYMBOL, value_of(variable_symbol));
    add(PAYMENT_TERM, value_of(payment_term));
    accounts(IBAN, &InvoiceBankAccount::iban);
    accounts(SWIFT_CODE, &InvoiceBankAccount::swift);
    accounts(BANK_NAME, &InvoiceBankAccount::bank_name);
    accounts(COUNTRY_CODE, &InvoiceBankAccount::country_code);
    // The full number is put together by a method and is no field, so the helper for members
    // cannot fetch it.
    add(BANK_ACCOUNT_NUMBER, column(bank_accounts, [](const InvoiceBankAccount& account) {
            return Value(account.local_account.full_account_number());
        }));
    // The index is a plain member without a place or a missing state, so it is wrapped directly.
    add(ITEM_INDEX, column(items, [](const InvoiceItem& item) { return Value(item.index); }));
    lines(ITEM_DESCRIPTION, &InvoiceItem::description);
    lines(ITEM_QUANTITY, &InvoiceItem::quantity);
    lines(ITEM_UNIT_PRICE, &InvoiceItem::unit_price);
    lines(ITEM_UNIT, &InvoiceItem::unit);
    lines(ITEM_PRODUCT_CODE, &InvoiceItem::product_code);
    lines(ITEM_TAX, &InvoiceItem::tax);
    lines(ITEM_TAX_RATE, &InvoiceItem::tax_rate);
    lines(ITEM_AMOUNT, &InvoiceItem::amount);
    lines(ITEM_AMOUNT_WITHOUT_TAX, &InvoiceItem::amount_without_tax);
    return row;
}

}
