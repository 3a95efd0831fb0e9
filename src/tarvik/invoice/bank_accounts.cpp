/*
 * Completes bank accounts, since an IBAN tells the local number and the bank, and a local number
 * with its country tells the IBAN. complete_bank_accounts sends each account through completed,
 * which first moves a local number out of the IBAN field and then picks the direction in which to
 * fill. A wrong number is logged and its account kept as it was read, while an account with too
 * little to go on is dropped. Filled fields have no place on the page.
 */
#include "tarvik/invoice/bank_accounts.h"

#include "tarvik/base/ascii.h"
#include "tarvik/invoice/iban.h"
#include "tarvik/invoice/utils.h"
#include "tarvik/logging/logger.h"

#include <optional>

namespace tarvik {

namespace {

const auto text_field = [](const std::string& text) { return create_invoice_field<std::string>(text); };

// The field, or what the IBAN tells where it is empty.
AccountField swift_of(const InvoiceBankAccount& account, const Iban& iban)
{
    return has_text(account.swift) ? account.swift : AccountField(text_field(iban.bic()));
}

// An account with a number that is wrong keeps what was read.
InvoiceBankAccount tried(InvoiceBankAccount (*fill)(const InvoiceBankAccount&),
                         const InvoiceBankAccount& account, const char* task)
{
    try {
        // Just IbanError is held back, so that one misread number does not cost the other
        // accounts; other errors reach the caller.
        return fill(account);
    } catch (const IbanError& error) {
        get_logger("modules.reader.processor.PostProcessor").debug(std::string(task) + ": " + error.what());
        return account;
    }
}

std::optional<InvoiceBankAccount> completed(InvoiceBankAccount account)
{
    if (account.is_complete())
        return account;
    // Must come before the test of the IBAN: it empties that field, so the account goes on to the
    // second way, from the local number to the IBAN.
    if (iban_contains_local_account(text_of(account.iban)))
        account = recreate_invoice_bank_account(account);
    if (has_text(account.iban))
        return tried(fill_local_bank_account_from_iban, account, "Processing local bank account from IBAN");
    const LocalBankAccount& local = account.local_account;
    // A SWIFT code is enough to keep an account, even if no IBAN can be made; without one, number,
    // bank and country are all needed.
    if (has_text(account.swift) ||
        (has_text(local.account_code) && has_text(local.bank_code) && has_text(account.country_code)))
        return tried(fill_iban_from_local_bank_account, account, "Processing IBAN from local bank account");
    return {};
}

}

bool iban_contains_local_account(const std::string& iban)
{
    // "CZ12" passes for an IBAN; "19-123/0100", "cz12" and "C" count as local numbers. The test of
    // the size protects the access to the second letter.
    return !iban.empty() && (iban.find_first_of("/-") != std::string::npos || iban.size() < 2 ||
                             !ascii::is_capital(iban[0]) || !ascii::is_capital(iban[1]));
}

InvoiceBankAccount recreate_invoice_bank_account(const InvoiceBankAccount& account)
{
    InvoiceBankAccount result = account;
    // Local parts that were read in full win over the text in the IBAN field. Otherwise that text
    // is taken apart, together with the bank code if one was read.
    if (!has_text(account.local_account.bank_code) || !has_text(account.local_account.account_code))
        result.local_account = LocalBankAccount::from_acc_number(text_of(account.iban),
                                                                 text_of(account.local_account.bank_code));
    result.iban = {};
    return result;
}

InvoiceBankAccount fill_local_bank_account_from_iban(const InvoiceBankAccount& account)
{
    std::string number = text_of(account.iban);
    if (number.empty())
        return account;
    // Small letters were read behind the number.
    std::erase_if(number, [](char c) { return c >= 'a' && c <= 'z'; });
    Iban iban = Iban::parse(number);
    // Country and bank name follow the IBAN, whatever was read for them; a SWIFT code that was
    // read stays, with its place.
    return {.iban = text_field(number),
            .swift = swift_of(account, iban),
            .bank_name = text_field(iban.bank_name()),
            .country_code = text_field(iban.country_code),
            .local_account = create_local_bank_account(iban.bank_code, iban.branch_code, iban.account_code)};
}

InvoiceBankAccount fill_iban_from_local_bank_account(const InvoiceBankAccount& account)
{
    const LocalBankAccount& local = account.local_account;
    std::string country = text_of(account.country_code);
    // The country that was read goes before the one in the SWIFT code.
    if (country.empty() && has_text(account.swift))
        country = country_of_bic(text_of(account.swift));
    if (country.empty() || !has_text(local.bank_code) || !has_text(local.account_code)) {
        InvoiceBankAccount result = account;
        // Too little for an IBAN, but the country found from the SWIFT code is still handed on. If
        // none was found, the field stays without a value.
        if (!result.country_code)
            result.country_code = text_field(country);
        return result;
    }
    // These refer to the fields of account or to the shared empty text, so nothing is copied; the
    // prefix may be empty.
    const std::string &bank = text_of(local.bank_code), &prefix = text_of(local.account_prefix),
                      &number = text_of(local.account_code);
    Iban iban = Iban::generate(country, bank, number, prefix);
    // Going through text_of drops the place of a SWIFT code that was read, unlike in the other
    // direction.
    return {.iban = text_field(iban.text),
            .swift = text_field(text_of(swift_of(account, iban))),
            .bank_name = text_field(iban.bank_name()),
            .country_code = text_field(country),
            .local_account = create_local_bank_account(bank, prefix, number)};
}

std::vector<InvoiceBankAccount> complete_bank_accounts(const std::vector<InvoiceBankAccount>& accounts)
{
    std::vector<InvoiceBankAccount> result;
    for (const InvoiceBankAccount& account : accounts)
        if (auto complete = completed(account))
            result.push_back(std::move(*complete));
    return result;
}

}
