/*
 * Builds the tab that has an uploaded invoice read by the cloud and shows the answer. The table
 * VALUES drives both halves: invoice_tab makes a text element for each entry, and process_invoice
 * later fills the element of the same name, so a new entry is displayed and filled without further
 * code. A request renders the PDF, passes the page sizes to the cloud processor along with the
 * file, then sets pictures, items, single values and the secondary total.
 */
#include "cli/deploy/invoice_pages.h"
#include "cli/deploy/reader_app.h"
#include "tarvik/base/text.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/load.h"
#include "tarvik/constants/reader.h"
#include "tarvik/invoice/cloud_processor.h"
#include "tarvik/pdf/page_images.h"
#include "tarvik/run/localization.h"

namespace tarvik::cli {

namespace {

using web::Request;

// The form is picked at compile time, and if constexpr discards the branches that would not
// compile for T. Types without a branch of their own must convert to std::string. An unset field
// gives an empty text.
template <class T>
std::string text_of(const InvoiceField<T>& field)
{
    if (!field)
        return "";
    if constexpr (std::is_same_v<T, Date>)
        return iso_text(*field.value);
    else if constexpr (std::is_same_v<T, Decimal>)
        return field.value->text();
    else if constexpr (std::is_same_v<T, InvoiceAddress>)
        return field.value->text_form();
    else
        return *field.value;
}

// The names of the messages, without "reader.", and what stands there.
struct ShownValue
{
    // Serves as the id of the result element too, so it must be unique within the tab.
    const char* name;
    // A plain function pointer, which is why the lambdas in VALUES cannot capture anything.
    std::string (*text)(const InvoiceData&);
};

// Puts one account on a line, in the order of the invoice; without accounts the text is empty.
std::string accounts(const InvoiceData& invoice, std::string (*text)(const InvoiceBankAccount&))
{
    std::vector<std::string> texts;
    for (const InvoiceBankAccount& account : invoice.bank_accounts)
        texts.push_back(text(account));
    return join(texts, "\n");
}

// The member may be a path such as customer.id, because the macro pastes it after "invoice.".
#define FIELD(name, member)                                                                                  \
    {                                                                                                        \
        name, [](const InvoiceData& invoice) { return text_of(invoice.member); }                             \
    }
// The order here is the order on the screen, and invoice_tab splits the list by position. Moving
// or adding entries can shift others to the other column.
const std::vector<ShownValue> VALUES{
    {"language",
     [](const InvoiceData& invoice) { return invoice.language ? enum_text(*invoice.language) : ""; }},
    FIELD("customer_id", customer.id),
    FIELD("customer_tax_id", customer.tax_id),
    FIELD("customer_ico", customer.ico),
    FIELD("customer_address", customer.address),
    FIELD("customer_address_recipient", customer.address_recipient),
    FIELD("customer_name", customer.name),
    FIELD("vendor_id", vendor.id),
    FIELD("vendor_tax_id", vendor.tax_id),
    FIELD("vendor_ico", vendor.ico),
    FIELD("vendor_address", vendor.address),
    FIELD("vendor_address_recipient", vendor.address_recipient),
    FIELD("vendor_name", vendor.name),
    {"bank_account",
     [](const InvoiceData& invoice) {
         return accounts(invoice, [](const InvoiceBankAccount& account) {
             // The slash stays when one part is unset, so an account with just an IBAN ends in " /
             // ".
             return text_of(account.iban) + " / " + text_of(account.swift);
         });
     }},
    {"local_bank_account",
     [](const InvoiceData& invoice) {
         return accounts(invoice, [](const InvoiceBankAccount& account) {
             return account.local_account.full_account_number();
         });
     }},
    FIELD("invoice_number", invoice_id),
    FIELD("invoice_date", invoice_date),
    FIELD("due_date", due_date),
    FIELD("tax_date", tax_date),
    {"order_number",
     [](const InvoiceData& invoice) {
         std::vector<std::string> numbers;
         for (const auto& number : invoice.order_number)
             numbers.push_back(text_of(number));
         return join(numbers, ", ");
     }},
    FIELD("total_amount", primary_total.total_amount),
    FIELD("total_tax", primary_total.total_tax),
    FIELD("total_amount_without_tax", primary_total.total_amount_without_tax),
    FIELD("amount_due", primary_total.amount_due),
    FIELD("currency", primary_total.currency),
    FIELD("variable_symbol", variable_symbol),
};
#undef FIELD

// Looks up the translation at the time of the call, so VALUES can hold bare names: "due_date" asks
// for "reader.due_date".
std::string label(const std::string& name)
{
    return gettext("reader." + name);
}

void process_invoice(Request& request)
{
    const auto file = request.file("invoice");
    if (!file)
        throw web::UserError(label("process_file") + ": PDF?");
    const std::vector<Screen> pages = convert_pdf_to_images(*file).images;
    PageSizes sizes;
    // The size is taken before the new entry is inserted, so keys run from 0: the first page gets
    // 0, the second 1. These are the pixel sizes of the same pictures that are drawn on below.
    for (const Screen& page : pages)
        sizes[int(sizes.size())] = {double(page.width()), double(page.height())};
    const auto client =
        std::make_shared<CloudClient>(CloudClientOptions::from_tarvik_config(load_default_config()));
    const InvoiceData invoice = CloudProcessor({}, client).read(*file, sizes, {});
    request.set_pictures("invoice_pages", render_invoice_images(invoice, pages));
    set_items(request, "invoice_items", invoice);
    for (const ShownValue& value : VALUES)
        request.set(value.name, value.text(invoice));
    // An absent secondary total is sent as an empty map, so the element is set in either case.
    request.set("secondary_total",
                invoice.secondary_total ? invoice.secondary_total.to_dict(SECONDARY_KEY) : ValueMap());
}

}

Tab invoice_tab()
{
    using namespace web;
    constexpr std::size_t LEFT = 15;
    Elements left, right;
    // Both branches are lvalues, so the element is added to the chosen vector itself. The first 15
    // entries, up to "local_bank_account", go left, and the other 11 go right.
    for (const ShownValue& value : VALUES)
        (left.size() < LEFT ? left : right).push_back(result_text(value.name, label(value.name)));
    // Goes before the last element, between "currency" and "variable_symbol". The right column
    // must not be empty here, or end() - 1 would be invalid.
    right.insert(right.end() - 1, result_json("secondary_total", label("secondary_total")));
    return {tab(label("title_invoice_reader"),
                {row({upload("invoice", "PDF", ".pdf,.PDF"),
                      button("process_invoice", label("process_file"), {"invoice"})}),
                 row({panel(1, left), panel(1, right), column(3, {result_pictures("invoice_pages")})}),
                 result_table("invoice_items", "")}),
            {{"process_invoice", process_invoice}}};
}

}
