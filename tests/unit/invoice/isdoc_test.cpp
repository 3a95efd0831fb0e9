/*
 * Feeds ISDOC documents, an XML format for invoices, to parse_isdoc and checks the InvoiceData
 * that comes out. One large document with a foreign currency covers parties, orders, lines, totals
 * and payments, including values that have to be calculated because the XML does not state them.
 * Smaller ones cover a single currency, a root element of another kind, and input that must be
 * refused with a ValueError.
 */
#include "tarvik/invoice/isdoc_processor.h"

#include "support/message_of.h"
#include "tarvik/base/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Wraps the content in an Invoice root with the ISDOC namespace as its default, so the tests can
// write plain element names and the parser still has to cope with the namespace.
std::string isdoc(const std::string& content)
{
    return R"(<?xml version="1.0" encoding="UTF-8"?><Invoice xmlns="http://isdoc.cz/namespace/2013" version="6.0.2">)" +
           content + "</Invoice>";
}

TEST(Isdoc, TellsAnInvoiceInTwoCurrencies)
{
    InvoiceData invoice = parse_isdoc(isdoc(R"(
        <ID>F1</ID><IssueDate>2026-03-01</IssueDate><LocalCurrencyCode>CZK</LocalCurrencyCode>
        <ForeignCurrencyCode>EUR</ForeignCurrencyCode><CurrRate>25.0</CurrRate>
        <AccountingSupplierParty><Party>
          <PartyIdentification><ID>12345678</ID></PartyIdentification><PartyName><Name>Šrouby</Name></PartyName>
          <PostalAddress><StreetName>Lidická</StreetName><BuildingNumber>7</BuildingNumber><CityName>Brno</CityName>
            <PostalZone>60200</PostalZone><Country><IdentificationCode>CZ</IdentificationCode></Country></PostalAddress>
          <PartyTaxScheme><CompanyID>12345678</CompanyID></PartyTaxScheme>
          <PartyTaxScheme><CompanyID>CZ12345678</CompanyID></PartyTaxScheme></Party></AccountingSupplierParty>
        <AccountingCustomerParty><Party><PartyName><Name>Acme</Name></PartyName>
          <PostalAddress><Country><IdentificationCode>CZE</IdentificationCode></Country></PostalAddress></Party>
        </AccountingCustomerParty>
        <OrderReferences><OrderReference><ExternalOrderID>12 34</ExternalOrderID></OrderReference><OrderReference/>
          <OrderReference><SalesOrderID>S5</SalesOrderID></OrderReference></OrderReferences>
        <InvoiceLines><InvoiceLine><ID>1</ID><InvoicedQuantity unitCode="ks">3</InvoicedQuantity>
            <LineExtensionAmountCurr>100.00</LineExtensionAmountCurr><LineExtensionAmount>2500</LineExtensionAmount>
            <LineExtensionAmountTaxInclusiveCurr>121.00</LineExtensionAmountTaxInclusiveCurr>
            <Item><Description>Bolt</Description></Item><Note>M8</Note></InvoiceLine>
          <InvoiceLine><InvoicedQuantity>0</InvoicedQuantity><LineExtensionAmountCurr>10</LineExtensionAmountCurr>
            <LineExtensionAmountTaxInclusiveCurr>12.1</LineExtensionAmountTaxInclusiveCurr></InvoiceLine></InvoiceLines>
        <TaxTotal><TaxSubTotal><TaxAmount>1000</TaxAmount></TaxSubTotal><TaxSubTotal><TaxAmount>50</TaxAmount></TaxSubTotal>
          <TaxAmount>1050</TaxAmount></TaxTotal>
        <LegalMonetaryTotal><TaxExclusiveAmount>5000</TaxExclusiveAmount><TaxExclusiveAmountCurr>200</TaxExclusiveAmountCurr>
          <TaxInclusiveAmount>6050</TaxInclusiveAmount><TaxInclusiveAmountCurr>242</TaxInclusiveAmountCurr></LegalMonetaryTotal>
        <PaymentMeans><Payment><PaymentMeansCode>42</PaymentMeansCode><Details><PaymentDueDate>2026-03-15</PaymentDueDate>
            <ID>19-2000145399</ID><BankCode>0800</BankCode><IBAN>CZ6508000000192000145399</IBAN>
            <VariableSymbol>7</VariableSymbol></Details></Payment>
          <Payment><Details><ID>1</ID><BankCode>0100</BankCode></Details></Payment></PaymentMeans>)"));
    EXPECT_EQ(invoice.invoice_id.value, "F1");
    EXPECT_EQ(invoice.invoice_date.value, (Date{2026, 3, 1}));
    // Two CompanyID elements are given, and the first only repeats the ICO. The one with the
    // country in front is the tax number.
    EXPECT_EQ(invoice.vendor.tax_id.value, "CZ12345678");
    EXPECT_EQ(invoice.vendor.ico.value, "12345678");
    // The document says CZ; the address holds the three-letter CZE.
    EXPECT_EQ(invoice.vendor.address.value->text_form(), "Lidická 7 , 60200 Brno CZE");
    EXPECT_FALSE(invoice.vendor.address_recipient);
    // The customer's code is CZE where two letters are expected, and it is left empty rather than
    // taken over.
    EXPECT_EQ(invoice.customer.address.value->country_code_A3, "");
    EXPECT_EQ(invoice.customer.address_recipient.value, "Acme");
    // The space inside 12 34 is removed, the empty reference is skipped, and the supplier's own
    // number serves where the customer's is absent.
    EXPECT_THAT(invoice.order_number,
                ElementsAre(InvoiceField<std::string>{"1234"}, InvoiceField<std::string>{"S5"}));
    // With a foreign currency, the amounts ending in Curr make the primary total and the local
    // ones the secondary.
    EXPECT_EQ(invoice.primary_total.currency.value, "EUR");
    // No tax is stated in euros, so it is the difference: 242 - 200 = 42.
    EXPECT_EQ(invoice.primary_total.total_tax.value->text(), "42");
    // The sum that stands directly in TaxTotal, not one of the 1000 and 50 in the subtotals before
    // it. With it 5000 + 1050 = 6050 holds.
    EXPECT_EQ(invoice.secondary_total.total_tax.value->text(), "1050");
    EXPECT_TRUE(invoice.secondary_total.is_valid());
    EXPECT_EQ(invoice.exchange_rate.value->text(), "25.0");
    EXPECT_EQ(invoice.due_date.value, (Date{2026, 3, 15}));
    EXPECT_EQ(invoice.variable_symbol.value, "7");
    // Each payment brings an account of its own, while the due date and the variable symbol come
    // from the first, the one that has them.
    ASSERT_EQ(invoice.bank_accounts.size(), 2u);
    EXPECT_EQ(invoice.bank_accounts[0].local_account.full_account_number(), "19-2000145399/0800");

    ASSERT_EQ(invoice.items.size(), 2u);
    EXPECT_EQ(invoice.items[0].description.value, "Bolt\nM8");
    EXPECT_EQ(invoice.items[0].unit.value, "ks");
    // Calculated from the line without tax: 100.00 / 3, rounded to two places.
    EXPECT_EQ(invoice.items[0].unit_price.value->text(), "33.33");
    // Also a difference, 121.00 - 100.00.
    EXPECT_EQ(invoice.items[0].tax.value->text(), "21.00");
    // The line has no text of its own in the XML, so one is put together from its fields, each
    // closed by a line break. The amount without tax is not among them.
    EXPECT_EQ(invoice.items[0].item.value, "Bolt\nM8\n3\nks\n33.33\n21.00\n121.00\n");
    EXPECT_FALSE(invoice.items[1].unit_price); // nobody can divide by that quantity
    EXPECT_EQ(invoice.items[1].amount.value->text(), "12.1");
}

TEST(Isdoc, HasOneCurrencyWithARateOfOne)
{
    InvoiceData invoice = parse_isdoc(
        isdoc("<LocalCurrencyCode>CZK</LocalCurrencyCode><CurrRate>1</CurrRate><LegalMonetaryTotal>"
              "<TaxInclusiveAmount>121</TaxInclusiveAmount><TaxExclusiveAmount>100</TaxExclusiveAmount></"
              "LegalMonetaryTotal>"));
    // Without a TaxTotal the tax is again the difference, 121 - 100.
    EXPECT_EQ(invoice.primary_total.total_tax.value->text(), "21");
    // A rate of 1 with no foreign currency says nothing, so neither a second total nor a rate is
    // reported.
    EXPECT_FALSE(invoice.secondary_total);
    EXPECT_FALSE(invoice.exchange_rate);
    // Well-formed XML with another root is simply no invoice: the result is empty and nothing is
    // thrown. The processor does the same when it has no robot.
    EXPECT_EQ(parse_isdoc("<Order/>"), InvoiceData());
    EXPECT_EQ(ISDOCProcessor().process(nullptr, {}), InvoiceData());
}

TEST(Isdoc, RefusesWhatCannotBeRead)
{
    EXPECT_THAT(message_of<ValueError>([] { parse_isdoc("<Invoice><ID>"); }),
                HasSubstr("no well-formed XML"));
    // Dates have to be in the ISO form, and the message repeats the text that was not.
    EXPECT_THAT(message_of<ValueError>([] { parse_isdoc(isdoc("<IssueDate>1.3.2026</IssueDate>")); }),
                HasSubstr("1.3.2026"));
    // A document that declares entities is refused as a whole, before any field is returned.
    EXPECT_THAT(
        message_of<ValueError>([] {
            parse_isdoc(
                "<!DOCTYPE x [<!ENTITY a SYSTEM 'file:///etc/passwd'>]><Invoice><ID>&a;</ID></Invoice>");
        }),
        HasSubstr("entities of its own"));
}

}
}
