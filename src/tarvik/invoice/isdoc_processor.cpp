/*
 * Gets the XML of an ISDOC invoice from a file or a PDF attachment and maps it to InvoiceData. The
 * parser checks the root element, then fills parties, dates, orders, payment, totals and items,
 * each from its own part of the tree. Missing elements read as empty texts, so the helpers rarely
 * test for them. Parties come before the recipients, because the customer's recipient may be taken
 * from the customer's name.
 */
#include "tarvik/invoice/isdoc_processor.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/invoice/isdoc_element.h"
#include "tarvik/invoice/isdoc_items.h"
#include "tarvik/pdf/pdf_robot.h"
#include "tarvik/text/amount.h"

#include <algorithm>
#include <unicode/locid.h>

namespace tarvik {

namespace {

using isdoc::Element;

const auto text_field = [](const std::string& text) { return create_invoice_field<std::string>(text); };

InvoiceField<Date> date_field(const std::string& text)
{
    // An empty text never reaches the date parser; it gives a field without a value.
    return text.empty() ? InvoiceField<Date>() : InvoiceField<Date>{parse_date(text)};
}

std::string country_code_A3(const std::string& code)
{
    // ICU turns the two-letter code into three letters, "CZ" into "CZE". A text of another length
    // gives an empty code.
    return code.size() == 2 ? icu::Locale("", code.c_str()).getISO3Country() : "";
}

InvoiceField<InvoiceAddress> address_of(const Element& address)
{
    // Without this a missing address would become an address made of empty texts instead of a
    // field without a value.
    if (!address)
        return {};
    return {InvoiceAddress{.house_number = address.text("BuildingNumber"),
                           .road = "",
                           .city = address.text("CityName"),
                           .postal_code = address.text("PostalZone"),
                           .street_address = address.text("StreetName"),
                           .country_code_A3 = country_code_A3(address.text("Country/IdentificationCode"))}};
}

// The VAT number: companies have others too, of digits only.
std::string tax_id_of(const Element& party)
{
    // The first number with a letter wins: "CZ12345678" is taken, "12345678" is passed over.
    for (const Element& scheme : party.all("PartyTaxScheme"))
        if (std::string id = scheme.text("CompanyID"); std::ranges::any_of(id, ascii::is_letter))
            return id;
    return "";
}

void take_party(InvoiceEntity& party, const Element& from)
{
    party.tax_id = text_field(tax_id_of(from));
    party.address = address_of(from.at("PostalAddress"));
    party.ico = text_field(from.text("PartyIdentification/ID"));
    party.name = text_field(from.text("PartyName/Name"));
}

// Single values come from the first payment that yields them, while bank accounts are collected
// from all the payment details, repeated ones included.
void take_payment(InvoiceData& invoice, const Element& means)
{
    for (const Element& payment : means.all("Payment")) {
        if (!invoice.payment_term)
            invoice.payment_term = text_field(payment.text("PaymentMeansCode"));
        for (const Element& details : payment.all("Details")) {
            if (!invoice.due_date)
                invoice.due_date = date_field(details.text("PaymentDueDate"));
            if (!invoice.variable_symbol)
                invoice.variable_symbol = text_field(details.text("VariableSymbol"));
            invoice.bank_accounts.push_back({.iban = text_field(details.text("IBAN")),
                                             .swift = text_field(details.text("BIC")),
                                             .bank_name = text_field(details.text("Name")),
                                             .local_account = LocalBankAccount::from_acc_number(
                                                 details.text("ID"), details.text("BankCode"))});
        }
    }
}

// The external order number is preferred, and the sales order number stands in for an empty one.
// Spaces are dropped, so "OBJ 12 34" becomes "OBJ1234"; a reference with neither number is
// skipped.
std::vector<InvoiceField<std::string>> order_numbers(const Element& references)
{
    std::vector<InvoiceField<std::string>> numbers;
    for (const Element& reference : references.all("OrderReference")) {
        std::string number = reference.text("ExternalOrderID");
        if (number.empty())
            number = reference.text("SalesOrderID");
        if (!number.empty())
            numbers.push_back({replace_all(number, " ", "")});
    }
    return numbers;
}

// `currency` is the end of the names of the amounts: "Curr" for the foreign ones.
InvoiceTotals totals_of(const Element& invoice, const std::string& currency, const std::string& currency_code)
{
    // The suffix lands on the last name of the path: with "Curr",
    // "LegalMonetaryTotal/PayableAmount" is read as "LegalMonetaryTotal/PayableAmountCurr".
    auto amount = [&](const std::string& path) {
        return InvoiceField<Decimal>{convert_to_decimal(invoice.text(path + currency))};
    };
    InvoiceTotals totals{.total_amount = amount("LegalMonetaryTotal/TaxInclusiveAmount"),
                         .total_amount_without_tax = amount("LegalMonetaryTotal/TaxExclusiveAmount"),
                         .amount_due = amount("LegalMonetaryTotal/PayableAmount"),
                         .currency = text_field(invoice.text(currency_code))};
    // A path leads to the first element of each name, so with several rates the subtotal path
    // would give the tax of one rate alone. Then the local tax is read from the sum, and the
    // foreign one is left to the subtraction below.
    bool one_rate = invoice.at("TaxTotal").all("TaxSubTotal").size() <= 1;
    if (one_rate)
        totals.total_tax = amount("TaxTotal/TaxSubTotal/TaxAmount");
    else if (currency.empty())
        totals.total_tax = amount("TaxTotal/TaxAmount");
    auto is_amount = [](const InvoiceField<Decimal>& field) { return field && !field.value->is_zero(); };
    // Fills in a tax that was not read: 121 with tax less 100 without gives 21. Both amounts must
    // be present and not zero, or the difference would pass a whole total off as tax.
    if (!totals.total_tax && is_amount(totals.total_amount) && is_amount(totals.total_amount_without_tax))
        totals.total_tax = {*totals.total_amount.value - *totals.total_amount_without_tax.value};
    return totals;
}

void take_totals(InvoiceData& invoice, const Element& from)
{
    InvoiceTotals local = totals_of(from, "", "LocalCurrencyCode");
    InvoiceTotals foreign = totals_of(from, "Curr", "ForeignCurrencyCode");
    invoice.exchange_rate = {convert_to_decimal(from.text("CurrRate"))};
    // A rate of 1 says nothing when there are not two sets of totals to convert between, so the
    // field is emptied.
    if (invoice.exchange_rate.value == Decimal(1) && !(local && foreign))
        invoice.exchange_rate = {};
    // Foreign totals take the first place when there are any, and the local ones move to the
    // second. Otherwise the local totals are primary and the secondary ones stay unset.
    invoice.primary_total = foreign ? foreign : local;
    if (foreign)
        invoice.secondary_total = local;
}

std::optional<std::string> attached_isdoc(const PDFRobot& robot)
{
    // The first attachment with the ending wins, in capitals or not: "Invoice.ISDOC" counts too.
    for (const PDFAttachment& attachment : robot.file_attachments())
        if (ascii_lower(attachment.name).ends_with(".isdoc"))
            return *attachment.content;
    return {};
}

}

InvoiceData parse_isdoc(std::string_view xml)
{
    // Must live until the end of the function, because the elements below point into its tree.
    isdoc::Document document(xml);
    Element root = document.root();
    // Well-formed XML of another kind gives an empty invoice, whereas malformed XML has already
    // thrown.
    if (root.name() != "Invoice")
        return {};
    InvoiceData invoice;
    take_party(invoice.customer, root.at("AccountingCustomerParty/Party"));
    take_party(invoice.vendor, root.at("AccountingSupplierParty/Party"));
    Element buyer = root.at("BuyerCustomerParty/Party");
    invoice.shipping_address = address_of(buyer.at("PostalAddress"));
    invoice.shipping_address_recipient = text_field(buyer.text("PartyName/Name"));
    // Without a separate recipient the customer's own name is used, which take_party has set
    // above.
    invoice.customer.address_recipient =
        invoice.shipping_address_recipient ? invoice.shipping_address_recipient : invoice.customer.name;
    invoice.vendor.address_recipient = text_field(root.text("SellerSupplierParty/Party/PartyName/Name"));
    invoice.invoice_id = text_field(root.text("ID"));
    invoice.invoice_date = date_field(root.text("IssueDate"));
    invoice.tax_date = date_field(root.text("TaxPointDate"));
    invoice.order_number = order_numbers(root.at("OrderReferences"));
    take_payment(invoice, root.at("PaymentMeans"));
    take_totals(invoice, root);
    invoice.items = isdoc::items_of(root.at("InvoiceLines"));
    return invoice;
}

ISDOCProcessor::ISDOCProcessor(ReaderConfig config)
    : BaseProcessor(ProcessorNames::ISDOC, std::move(config), "ISDOCProcessor")
{
}

InvoiceData ISDOCProcessor::process(PDFRobot* robot, const ReaderResults&)
{
    std::optional<std::string> content;
    // A given path wins over the robot, whose attachments are then not looked at. The robot may be
    // null; with neither source the result is an empty invoice.
    if (isdoc_path)
        content = read_file(*isdoc_path);
    else if (robot)
        content = attached_isdoc(*robot);
    return content ? parse_isdoc(*content) : InvoiceData();
}

}
