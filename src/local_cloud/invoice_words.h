#pragma once

#include <string_view>
#include <vector>

// What stands beside the values of English, Czech and German invoices: small letters without accents, the
// surest label first.
namespace tarvik::local_cloud {

using Labels = std::vector<std::string_view>;

inline const Labels INVOICE_NUMBER{"invoice number", "invoice no",      "cislo faktury", "faktura c",
                                   "faktura cislo",  "rechnungsnummer", "rechnungsnr",   "rechnung nr",
                                   "tax invoice",    "invoice",         "faktura",       "rechnung"};
inline const Labels INVOICE_DATE{"invoice date", "date of issue",  "issue date", "datum vystaveni",
                                 "vystaveno",    "rechnungsdatum", "date",       "datum"};
inline const Labels DUE_DATE{"due date",  "payment due", "datum splatnosti",
                             "splatnost", "fallig am",   "zahlbar bis"};
inline const Labels TAX_DATE{
    "tax date",       "tax point date", "datum zdanitelneho plneni", "datum uskutecneni plneni", "duzp",
    "leistungsdatum", "lieferdatum"};
inline const Labels ORDER_NUMBER{"order number", "order no",      "cislo objednavky", "objednavka c",
                                 "objednavka",   "bestellnummer", "bestellnr",        "po number",
                                 "po no",        "purchase order"};
inline const Labels VARIABLE_SYMBOL{"variable symbol", "variabilni symbol", "var symbol", "vs"};
inline const Labels IBAN{"iban"};
inline const Labels SWIFT{"swift bic", "bic swift", "swift", "bic"};
inline const Labels LOCAL_ACCOUNT{"cislo uctu",    "c uctu", "bankovni spojeni",
                                  "bankovni ucet", "ucet",   "cislo bankovniho uctu"};
inline const Labels TOTAL{"total amount",    "grand total",  "amount due",   "total due",
                          "celkem k uhrade", "k uhrade",     "celkem s dph", "gesamtbetrag",
                          "rechnungsbetrag", "bruttobetrag", "total",        "celkem",
                          "gesamt"};
inline const Labels TOTAL_WITHOUT_TAX{"total without vat", "total excluding vat", "net amount",
                                      "subtotal",          "celkem bez dph",      "zaklad dane",
                                      "nettobetrag",       "zwischensumme"};
inline const Labels TOTAL_TAX{"vat amount",   "total vat", "dph celkem", "mwst", "ust",
                              "umsatzsteuer", "sales tax", "vat",        "dph"};

inline const Labels VENDOR{"supplier",  "vendor",    "seller",          "dodavatel",
                           "lieferant", "verkaufer", "rechnungssteller"};
inline const Labels CUSTOMER{"customer", "buyer", "bill to",           "odberatel",
                             "kupujici", "kunde", "rechnungsempfanger"};
inline const Labels COMPANY_NUMBER{"ico", "ic", "company id", "company number"};
inline const Labels TAX_NUMBER{"dic", "vat id", "vat number", "vat no", "tax id", "ust idnr", "ust id"};

inline const std::vector<const Labels*> ALL_LABELS{
    &INVOICE_NUMBER, &INVOICE_DATE, &DUE_DATE,       &TAX_DATE,  &ORDER_NUMBER,      &VARIABLE_SYMBOL,
    &IBAN,           &SWIFT,        &LOCAL_ACCOUNT,  &TOTAL,     &TOTAL_WITHOUT_TAX, &TOTAL_TAX,
    &VENDOR,         &CUSTOMER,     &COMPANY_NUMBER, &TAX_NUMBER};

}
