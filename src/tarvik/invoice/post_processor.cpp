/*
 * Corrects the merged invoice in a fixed chain of steps that work on one copy of it. The steps on
 * items, accounts, order numbers and totals are free functions; those that need the configuration
 * or the logger are methods. Each returns a flag, and `process` joins the flags to choose between
 * the untouched input and the changed copy, which also gets the earlier items as `raw_items`. The
 * parties are exchanged before the business register is asked for their names.
 */
#include "tarvik/invoice/post_processor.h"

#include "tarvik/base/decimal_arithmetic.h"
#include "tarvik/base/errors.h"
#include "tarvik/invoice/bank_accounts.h"
#include "tarvik/invoice/business_register.h"
#include "tarvik/invoice/item_identifiers.h"
#include "tarvik/record/text_in.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

using Items = std::vector<InvoiceItem>;

bool is_amount(const InvoiceField<Decimal>& field) // neither absent nor zero
{
    return field && !field.value->is_zero();
}

// Every step changes the invoice and tells whether it did.

// Lines behind the one with which the total is reached are sums, notes and the like.
bool keep_items_of_total(Items& items, const InvoiceTotals& totals)
{
    // Without a total that is present and not zero there is nothing to measure the lines against,
    // so they all stay.
    if (!is_amount(totals.total_amount))
        return false;
    Items kept;
    std::size_t until_base = 0;
    Decimal sum;
    for (auto item = items.begin(); item != items.end(); ++item) {
        // Lines without an amount are not copied to `kept`, so they disappear if the list is
        // replaced.
        if (!item->amount)
            continue;
        sum = sum + *item->amount.value;
        kept.push_back(*item);
        if (sum == *totals.total_amount.value) {
            // Lines with 100, 21, 121 and 0 and a total of 121 reach it at the second one: 121 is
            // dropped, while the 0 is kept because it cannot alter the sum. This copy has to come
            // before `items` is replaced, as it still reads from it.
            std::copy_if(item + 1, items.end(), std::back_inserter(kept),
                         [](const InvoiceItem& later) { return later.amount && !is_amount(later.amount); });
            items = std::move(kept);
            return true;
        }
        // Remembers the longest start of the list that adds up to the base, in case the total is
        // never reached. With a base of 100, a total of 121 and lines of 60, 40, 0 and 30, the
        // mark moves from 2 to 3 and the last line is cut off.
        if (is_amount(totals.total_amount_without_tax) && sum == *totals.total_amount_without_tax.value)
            until_base = kept.size();
    }
    if (until_base == 0)
        return false;
    kept.erase(kept.begin() + static_cast<std::ptrdiff_t>(until_base), kept.end());
    items = std::move(kept);
    return true;
}

bool identify_items(Items& items, const ItemIdentifiers& identifiers)
{
    if (items.empty() || identifiers.empty())
        return false;
    items = find_items_identifier(std::move(items), identifiers);
    return true;
}

bool complete_accounts(std::vector<InvoiceBankAccount>& accounts)
{
    if (accounts.empty())
        return false;
    accounts = complete_bank_accounts(accounts);
    return true;
}

bool compute_amounts_without_tax(Items& items)
{
    bool changed = false;
    for (InvoiceItem& item : items) {
        // Needs all four other values, and never overwrites an amount that was read.
        if (item.amount_without_tax || !item.quantity || !item.unit_price || !item.amount || !item.tax)
            continue;
        Decimal amount = *item.quantity.value * *item.unit_price.value;
        // The product is taken only if amount less tax confirms it exactly: 2 x 50 = 100 agrees
        // with 121 - 21, but 3 x 33.33 = 99.99 does not agree with 100.
        if (amount != *item.amount.value - *item.tax.value)
            continue;
        item.amount_without_tax = {amount};
        changed = true;
    }
    return changed;
}

bool sort_order_numbers(std::vector<InvoiceField<std::string>>& numbers)
{
    if (numbers.size() < 2)
        return false;
    // Compares texts, not numbers, so "10" comes before "9".
    std::ranges::stable_sort(numbers, {}, [](const InvoiceField<std::string>& n) { return text_of(n); });
    return true;
}

bool remove_tax(InvoiceTotals& totals, const InvoiceVendor& vendor)
{
    // An unknown tax status is not enough: the field must hold true.
    if (!totals || vendor.is_not_tax_payer.value != true)
        return false;
    bool changed = false;
    // A tax that is already zero is left alone, so that it does not count as a change.
    if (!totals.total_tax || is_amount(totals.total_tax)) {
        totals.total_tax = {Decimal(0)};
        changed = true;
    }
    // The whole amount becomes the base: a total of 121 with base 100 and tax 21 ends with base
    // 121 and tax 0. A missing base differs from the total too and is filled in.
    if (totals.total_amount && totals.total_amount.value != totals.total_amount_without_tax.value) {
        totals.total_amount_without_tax = totals.total_amount;
        changed = true;
    }
    return changed;
}

std::string registered_name(const std::string& ico)
{
    auto company = get_company_data_from_ares(ico);
    // The list is checked for entries first because `front` needs one. An empty name tells the
    // caller that nothing was found.
    if (!company || !(*company)["zaznamy"].is_list() || (*company)["zaznamy"].as_list().empty())
        return "";
    return text_in((*company)["zaznamy"].as_list().front(), "obchodniJmeno");
}

}

PostProcessor::PostProcessor(ReaderConfig config)
    : BaseProcessor(ProcessorNames::POST, std::move(config), "PostProcessor")
{
}

// A tax id that is known as the one party's and was read as the other's shows that they were confused.
bool PostProcessor::change_parties(InvoiceData& invoice) const
{
    // The test for an empty id matters: two missing ids would otherwise compare as equal and
    // exchange the parties.
    auto is_known = [](const std::optional<std::string>& id, const InvoiceEntity& party) {
        return !id.value_or("").empty() && id == party.tax_id.value;
    };
    const char* found = is_known(config_.known_customer_tax_id, invoice.vendor)
                            ? "Found known customer tax id in parsed vendor tax id."
                        : is_known(config_.known_vendor_tax_id, invoice.customer)
                            ? "Found known vendor tax id in parsed customer tax id."
                            : nullptr;
    if (!found)
        return false;
    // Logged before the exchange, while both parties still stand where they were read.
    logger_.debug(fmt::format("{} Assigning 'customer={}' into 'vendor={}' and vice versa", found,
                              printed(invoice.customer), printed(invoice.vendor)));
    // Exchanges only the InvoiceEntity part; `is_not_tax_payer` belongs to the vendor alone and
    // stays there.
    std::swap<InvoiceEntity>(invoice.customer, invoice.vendor);
    return true;
}

bool PostProcessor::take_registered_name(InvoiceEntity& party, const char* kind) const
{
    std::string name;
    // A failed request must not cost the whole invoice: `name` stays empty, and the check below
    // then keeps the name that was read.
    try {
        name = registered_name(text_of(party.ico));
    } catch (const std::exception& error) {
        logger_.warning(
            fmt::format("The business register was not reached, so the {} keeps the name that was "
                        "read: {}",
                        kind, error.what()));
    }
    if (name.empty() || name == party.name.value)
        return false;
    logger_.debug(fmt::format(
        "Found different '{}' company name in ARES than parsed. using it ares_company_name={} instead", kind,
        name));
    party.name = {name};
    return true;
}

InvoiceData PostProcessor::process(PDFRobot*, const ReaderResults& results)
{
    if (results.size() != 1)
        throw ValueError("Input data must contain exactly one invoice-data.");
    const InvoiceData* merged = results.find("merged");
    if (!merged)
        throw ValueError("Input data must contain 'merged' key.");

    InvoiceData invoice = *merged;
    // `|=` runs every step whatever the earlier ones returned; `||` would skip the rest after the
    // first change.
    bool changed = keep_items_of_total(invoice.items, invoice.primary_total);
    changed |= identify_items(invoice.items, config_.item_identifiers);
    changed |= complete_accounts(invoice.bank_accounts);
    changed |= compute_amounts_without_tax(invoice.items);
    changed |= sort_order_numbers(invoice.order_number);
    changed |= remove_tax(invoice.primary_total, invoice.vendor);
    changed |= remove_tax(invoice.secondary_total, invoice.vendor);
    changed |= change_parties(invoice);
    changed |= take_registered_name(invoice.customer, "InvoiceCustomer");
    changed |= take_registered_name(invoice.vendor, "InvoiceVendor");
    if (!changed)
        return *merged;
    // The lines as they were before `keep_items_of_total` and the later steps touched them.
    invoice.raw_items = merged->items;
    return invoice;
}

}
