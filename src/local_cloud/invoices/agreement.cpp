/*
 * Merges two readings of the same invoice into one. A value found by one reading only is kept, and
 * a value on which the two differ is dropped, so a gap is preferred to a doubtful value. Addresses
 * are the exception, as they are not compared. Orders and bank accounts are judged by their first
 * entry alone.
 */
#include "local_cloud/invoices/agreement.h"

#include "tarvik/base/text.h"

namespace tarvik::local_cloud {
namespace {

template <class T>
void agree(std::optional<cloud::FieldDataV2<T>>& one, const std::optional<cloud::FieldDataV2<T>>& other)
{
    if (!one) {
        one = other;
    } else if (other && one->value != other->value) {
        // Blanks are easily overlooked.
        if constexpr (std::is_same_v<T, std::string>)
            if (replace_all(*one->value, " ", "") == replace_all(*other->value, " ", "")) {
                // The longer spelling has kept more blanks: of "AB 123" and "AB123" the first
                // stays.
                if (one->value->size() < other->value->size())
                    one = other;
                return;
            }
        one.reset();
    }
}

void agree(cloud::InvoiceEntityV2& one, const cloud::InvoiceEntityV2& other)
{
    agree(one.name, other.name);
    agree(one.tax_id, other.tax_id);
    agree(one.ico, other.ico);
    // The address of the first reading stands even if the other differs.
    if (!one.address)
        one.address = other.address;
}

// The local number goes before the IBAN. A missing part stays empty, so an account without prefix
// gives "-123456/0800" in both readings and still compares equal.
std::string number_of(const cloud::InvoiceBankAccountV2& account)
{
    auto text = [](const cloud::TextField& field) { return field ? *field->value : std::string(); };
    const auto& local = account.local_account;
    return local
               ? text(local->account_prefix) + "-" + text(local->account_code) + "/" + text(local->bank_code)
               : text(account.iban);
}

}

cloud::InvoiceDataV2 agreed(cloud::InvoiceDataV2 one, const cloud::InvoiceDataV2& other)
{
    agree(one.invoice_id, other.invoice_id);
    agree(one.invoice_date, other.invoice_date);
    agree(one.due_date, other.due_date);
    agree(one.tax_date, other.tax_date);
    agree(one.variable_symbol, other.variable_symbol);
    if (one.order_number.empty())
        one.order_number = other.order_number;
    else if (!other.order_number.empty()) {
        // Further orders of the first reading stay if the first ones agree; otherwise the whole
        // list goes.
        agree(one.order_number.front(), other.order_number.front());
        if (!one.order_number.front())
            one.order_number.clear();
    }
    agree(*one.vendor, *other.vendor);
    agree(*one.customer, *other.customer);
    // This has to follow the two merges above. If one reading has "Alfa" only as vendor and the
    // other only as customer, each fills the other's gap and both names become "Alfa".
    if (one.vendor->name && one.customer->name && one.vendor->name->value == one.customer->name->value) {
        one.vendor->name.reset(); // taken for one of them here and for the other there
        one.customer->name.reset();
    }
    cloud::InvoiceTotalsV2& totals = *one.primary_total;
    agree(totals.total_amount, other.primary_total->total_amount);
    agree(totals.total_amount_without_tax, other.primary_total->total_amount_without_tax);
    agree(totals.total_tax, other.primary_total->total_tax);
    agree(totals.amount_due, other.primary_total->amount_due);
    agree(totals.currency, other.primary_total->currency);
    if (one.bank_accounts.empty())
        one.bank_accounts = other.bank_accounts;
    else if (!other.bank_accounts.empty() &&
             number_of(one.bank_accounts.front()) != number_of(other.bank_accounts.front()))
        one.bank_accounts.clear();
    return one;
}

}
