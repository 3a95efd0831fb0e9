#pragma once

#include "tarvik/invoice/invoice_data.h"

#include <string>
#include <vector>

namespace tarvik {

// Whether what was read as an IBAN is an account number as banks write it within their country.
bool iban_contains_local_account(const std::string& iban);

// Moves such a number from the IBAN to the local account.
InvoiceBankAccount recreate_invoice_bank_account(const InvoiceBankAccount& account);

// Both throw IbanError when a number is none.
InvoiceBankAccount fill_local_bank_account_from_iban(const InvoiceBankAccount& account);
InvoiceBankAccount fill_iban_from_local_bank_account(const InvoiceBankAccount& account);

// The accounts with what their numbers tell of them. Those that name no account are left out.
std::vector<InvoiceBankAccount> complete_bank_accounts(const std::vector<InvoiceBankAccount>& accounts);

}
