/*
 * Fills the gaps that the earlier readers left in an invoice. Their results are merged first, and
 * a finder runs only for a field that is still empty, except for the note on the vendor's VAT
 * status, which is sought each time. The parties are completed before the other fields. The
 * language of the merged data, or a default, picks the keywords for all finders.
 */
#include "tarvik/invoice/manual_processor.h"

#include "tarvik/invoice/manual/finders.h"

namespace tarvik {

namespace {

void complete_parties(InvoiceCustomer& customer, InvoiceVendor& vendor, const PageSearch& pages)
{
    // Tax ids come before the IČOs because find_ico starts from the tax id. Each number found is
    // handed to the next search as one to avoid, so the customer's results narrow the vendor's.
    if (!customer.tax_id)
        customer.tax_id = find_tax_id(pages, customer.ico, {vendor.tax_id});
    if (!vendor.tax_id)
        vendor.tax_id = find_tax_id(pages, vendor.ico, {customer.tax_id});
    if (!customer.ico)
        customer.ico = find_ico(pages, customer.tax_id, customer.id, {vendor.ico, customer.tax_id});
    if (!vendor.ico)
        vendor.ico = find_ico(pages, vendor.tax_id, vendor.id, {customer.ico, vendor.tax_id});
    vendor.is_not_tax_payer = find_vendor_is_not_tax_payer(pages);
}

}

ManualProcessor::ManualProcessor(ReaderConfig config)
    : BaseProcessor(ProcessorNames::MANUAL, std::move(config), "ManualProcessor")
{
}

InvoiceData ManualProcessor::process(PDFRobot* robot, const ReaderResults& results)
{
    InvoiceData known = merge_data(results);
    InvoiceData found{
        .language = language_or_default(&known), .customer = known.customer, .vendor = known.vendor};
    // The robot is dereferenced here, so it must not be null.
    PageSearch pages(*robot, *found.language);
    complete_parties(found.customer, found.vendor, pages);

    found.tax_date = known.tax_date;
    // The search for a tax date needs the cloud result as input and is skipped without one.
    if (const InvoiceData* cloud = results.find(enum_text(ProcessorNames::CLOUD)); cloud && !known.tax_date)
        found.tax_date = find_tax_date(pages, *cloud);
    found.variable_symbol = known.variable_symbol ? known.variable_symbol : find_variable_symbol(pages);
    found.order_number = known.order_number.empty() ? find_order_numbers(pages, config_) : known.order_number;
    found.due_date = known.due_date ? known.due_date : find_due_date(pages, known);
    found.bank_accounts =
        known.bank_accounts.empty() ? find_bank_accounts(pages, known) : known.bank_accounts;
    found.exchange_rate = known.exchange_rate;
    // A rate is sought only when the invoice has totals in both a primary and a secondary form.
    if (!known.exchange_rate && known.primary_total && known.secondary_total)
        found.exchange_rate = find_exchange_rate(pages);
    return found;
}

}
