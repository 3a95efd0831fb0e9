#pragma once

#include "tarvik/invoice/manual/page_search.h"
#include "tarvik/invoice/reader_config.h"

// Each looks for one field of an invoice on its pages, and gives a field without a value when it is not
// there.
namespace tarvik {

using TextField = InvoiceField<std::string>;

// `others` are fields that could be taken for the wanted one: the other party's number...
TextField find_tax_id(const PageSearch& pages, const TextField& ico, const std::vector<TextField>& others);
TextField find_ico(const PageSearch& pages, const TextField& tax_id, const TextField& id,
                   const std::vector<TextField>& others);

// The day on which the goods were delivered: next to the invoice's other dates, or beside its keyword.
InvoiceField<Date> find_tax_date(const PageSearch& pages, const InvoiceData& invoice);
InvoiceField<Date> find_due_date(const PageSearch& pages, const InvoiceData& invoice);

TextField find_variable_symbol(const PageSearch& pages);
std::vector<TextField> find_order_numbers(const PageSearch& pages, const ReaderConfig& config);
InvoiceField<bool> find_vendor_is_not_tax_payer(const PageSearch& pages);
std::vector<InvoiceBankAccount> find_bank_accounts(const PageSearch& pages, const InvoiceData& invoice);
InvoiceField<Decimal> find_exchange_rate(const PageSearch& pages);

}
