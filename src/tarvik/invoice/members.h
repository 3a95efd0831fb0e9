/*
 * Hands generic code the fields of a record as one flat tuple in which a name and its pointer to
 * member take turns. `members` picks the tuple by the record's type while compiling, and
 * `for_each_member` pairs the entries up again and calls an action for each pair. A field that is
 * not listed here is passed over, so a new field of a record also has to go into its tuple.
 */
#pragma once

#include "tarvik/invoice/invoice_data.h"
#include "tarvik/record/members.h"

#include <tuple>

// The one list of each record's fields. Tables, merging and the search for boxes walk it.
namespace tarvik::invoice {

// A type without a branch makes this return void, and `for_each_member` then fails to compile
// instead of skipping the record.
template <class Record>
auto members()
{
    // `if constexpr` drops the branches of the other types, so each record can have a tuple type
    // of its own.
    if constexpr (std::is_same_v<Record, InvoiceAddress>)
        return std::tuple(TARVIK_MEMBERS(InvoiceAddress, house_number, road, city, postal_code,
                                         street_address, country_code_A3));
    else if constexpr (std::is_same_v<Record, LocalBankAccount>)
        return std::tuple(TARVIK_MEMBERS(LocalBankAccount, bank_code, account_code, account_prefix));
    else if constexpr (std::is_same_v<Record, InvoiceBankAccount>)
        return std::tuple(
            TARVIK_MEMBERS(InvoiceBankAccount, iban, swift, bank_name, country_code, local_account));
    else if constexpr (std::is_same_v<Record, InvoiceItem>)
        return std::tuple(TARVIK_MEMBERS(InvoiceItem, index, item, description, quantity, unit_price, unit,
                                         product_code, tax, tax_rate, amount, amount_without_tax, identifier,
                                         tags));
    else if constexpr (std::is_same_v<Record, InvoiceTotals>)
        return std::tuple(TARVIK_MEMBERS(InvoiceTotals, total_amount, total_amount_without_tax, total_tax,
                                         amount_due, currency));
    else if constexpr (std::is_same_v<Record, InvoiceCustomer>)
        return std::tuple(TARVIK_MEMBERS(InvoiceEntity, id, tax_id, address, address_recipient, ico, name));
    else if constexpr (std::is_same_v<Record, InvoiceVendor>)
        return std::tuple_cat(members<InvoiceCustomer>(),
                              std::tuple(TARVIK_MEMBERS(InvoiceVendor, is_not_tax_payer)));
    else if constexpr (std::is_same_v<Record, InvoiceData>)
        return std::tuple(TARVIK_MEMBERS(
            InvoiceData, language, customer, vendor, shipping_address, shipping_address_recipient, invoice_id,
            invoice_date, due_date, tax_date, order_number, primary_total, secondary_total, exchange_rate,
            variable_symbol, payment_term, bank_accounts, items, raw_items));
}

// Calls `action(name, pointer to member)` for each field in its order.
template <class Record>
void for_each_member(auto&& action)
{
    auto list = members<Record>();
    [&]<std::size_t... I>(std::index_sequence<I...>)
    {
        (action(std::get<2 * I>(list), std::get<2 * I + 1>(list)), ...);
    }
    (std::make_index_sequence<std::tuple_size_v<decltype(list)> / 2>());
}

}
