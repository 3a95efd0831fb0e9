/*
 * Lists the labels that tell which value a piece of invoice text belongs to, one table for each
 * kind of value. Many labels begin or end with a label of another table, so a match in one table
 * is only sure once the longer labels of the others are ruled out. ALL_LABELS points to each of
 * the tables, and a new table has to be entered there by hand. The tables are inline, so the whole
 * program shares one object for each, and a pointer from ALL_LABELS can be compared with the
 * address of a table.
 */
#pragma once

#include <string_view>
#include <vector>

// What stands beside the values of English, Czech, Slovak and German invoices: small letters without accents,
// the surest label first.
namespace tarvik::local_cloud {

using Labels = std::vector<std::string_view>;

// clang-format off
inline const Labels INVOICE_NUMBER{
    "invoice number", "invoice no", "invoice nr", "invoice id", "cislo faktury", "faktura c", "faktura cislo",
    "rechnungsnummer", "rechnungsnr", "rechnungs nr", "rechnung nr", "re nr", "rg nr", "faktura nr", "fakturanummer",
    "fakturennummer", "credit note no", "credit note number", "gutschrift nr", "gutschriftnummer", "gutschriftsnummer",
    "dobropis c", "dobropis cislo", "danovy doklad c", "faktura danovy doklad c", "faktura danovy doklad cislo",
    "evidencni cislo", "bill number", "bill no", "invoice ref", "invoice reference", "inv no", "inv number",
    "tax invoice no", "tax invoice number", "bill id", "credit memo no", "credit memo number", "honorarnote nr",
    "kostennote nr", "rechnungs id", "re nummer", "c faktury", "faktura id", "rechnung id", "rechnungs nummer", "rgnr",
    "rg nummer", "rechnung zl", "rechnungszahl", "fakturanr", "fakturennr", "cislo danoveho dokladu", "evidencni cislo danoveho dokladu"};
// "evidencni cislo dokladu" belongs here, but its beginning "evidencni cislo" is a label of
// INVOICE_NUMBER. Whoever compares beginnings has to let the longer label win across tables, not
// just within one.
inline const Labels DOCUMENT_NUMBER{
    "belegnummer", "beleg nr", "cislo dokladu", "doklad c", "doklad cislo", "ev cislo", "document number", "document no",
    "document id", "dokumentnummer", "dokumentnr", "dokument nr", "belegnr", "evidencni cislo dokladu", "bescheid nr",
    "bescheidnummer", "bescheidnr", "bon nr", "quittung nr", "quittungsnummer", "receipt no", "receipt number",
    "statement no", "statement number", "pro number", "pro no"};
// Whose number follows at once: "Beleg 4711".
inline const Labels DOCUMENT_TITLE{"beleg", "bon", "quittung", "doklad", "receipt", "bill"};
// These name the document itself and promise no number. "invoice" also begins "invoice number",
// "invoice date", "invoice total" and "invoice to", which belong to four other tables.
inline const Labels INVOICE_TITLE{
    "honorarnote", "kostennote", "gebuhrennote", "credit memo", "faktura danovy doklad", "tax invoice", "credit invoice",
    "credit note", "gutschrift", "gutschriftsanzeige", "gutschriftanzeige", "rechnungskorrektur", "credit advice",
    "opravny danovy doklad", "service invoice", "sales invoice", "commercial invoice", "repair invoice", "final invoice",
    "dobropis", "invoice", "faktura", "rechnung"};
// Such a word does not say what is numbered: "cislo" begins "cislo faktury", "cislo objednavky"
// and "cislo uctu", an invoice, an order and an account. It means something only where no longer
// label fits.
inline const Labels LONE_NUMBER{
    "number", "nummer", "cislo", "nr"};
// The bare "date" and "datum" stand last, as they also begin labels of other dates: "date due" and
// "datum splatnosti" are due dates, "datum dodania" is a tax date.
inline const Labels INVOICE_DATE{
    "invoice date", "date of issue", "issue date", "issued on", "issued", "datum vystaveni", "datum vystavenia", "vystaveno",
    "vystavene", "datum vyhotovenia", "datum faktury", "fakturacny datum", "rechnungsdatum", "ausstellungsdatum", "belegdatum",
    "ausgestellt am", "date", "datum"};
// "zu zahlen bis" asks for a date, while "zu zahlen" without the last word is a label of TOTAL and
// asks for an amount. The same holds for "due" here and "amount due" in AMOUNT_DUE.
inline const Labels DUE_DATE{
    "due date", "date due", "payment due date", "payment due", "payable by", "pay by", "datum splatnosti", "splatnost",
    "splatne do", "splatne", "falligkeitsdatum", "fallig am", "fallig", "zahlbar bis", "bezahlbar bis", "zu zahlen bis", "due"};
// The days of delivery or service, "lieferdatum" and "leistungsdatum", count as the tax date too.
inline const Labels TAX_DATE{
    "tax date", "tax point date", "datum zdanitelneho plneni", "datum uskutecneni plneni", "duzp", "datum dodania",
    "datum zdanitelneho plnenia", "leistungsdatum", "lieferdatum"};
// The labels that name a number come before the bare "order", which may as well be a plain word in
// a sentence.
inline const Labels ORDER_NUMBER{
    "order number", "order no", "cislo objednavky", "objednavka c", "objednavka cislo", "objednavka", "bestellnummer",
    "bestellnr", "bestell nr", "bestellungsnummer", "po number", "po no", "purchase order", "order"};
inline const Labels VARIABLE_SYMBOL{"variable symbol", "variabilni symbol", "variabilny symbol", "var symbol", "vs"};
inline const Labels IBAN{"iban"};
// The double labels come first. If "swift" were taken out of "swift bic", "bic" would be left
// standing before the value.
inline const Labels SWIFT{"swift bic", "bic swift", "swift", "bic"};
// Full stops are left out as accents are: "č. účtu" is written "c uctu". A label entered with its
// full stop would differ in form from the rest.
inline const Labels LOCAL_ACCOUNT{"cislo uctu", "c uctu", "bankovni spojeni", "bankovni ucet", "ucet", "cislo bankovniho uctu", "cislo u", "c u", "bankove spojenie", "bankovy ucet"};
// The single words at the end are the weakest: "total" also begins "total due", "total tax" and
// "total net", which are three different amounts in three other tables.
inline const Labels TOTAL{
    "total amount", "grand total", "invoice total", "total payable", "total including vat", "total incl vat", "total inc vat",
    "celkem k uhrade", "celkem k zaplaceni", "castka k uhrade", "celkom k uhrade", "suma k uhrade", "spolu k uhrade",
    "k uhrade", "k zaplaceni", "celkem s dph", "celkom s dph", "spolu s dph", "gesamtbetrag", "rechnungsbetrag",
    "rechnungssumme", "gesamtsumme", "endbetrag", "endsumme", "bruttobetrag", "summe brutto", "gesamt brutto", "zahlbetrag",
    "zu zahlen", "zu zahlender betrag", "invoice total", "amount payable", "cena celkem", "cena s dph", "cena s dani",
    "celkova cena", "total", "celkem", "celkom", "spolu", "gesamt", "summe"};
// What is still to be paid, which may be less than the total: of 1000 with 400 paid in advance,
// 600 is due. "noch zu zahlen" contains "zu zahlen" from TOTAL, so the longer label has to be
// tried before it.
inline const Labels AMOUNT_DUE{
    "amount due", "total due", "balance due", "noch zu zahlen", "offener betrag", "gesamt fallig", "splatna castka",
    "splatna ciastka", "zbyva uhradit", "zostava uhradit"};
// "celkem bez dph" begins with a label of TOTAL and ends with one of TOTAL_TAX, yet means neither.
// Only the whole label tells the net amount from the other two.
inline const Labels TOTAL_WITHOUT_TAX{
    "total without vat", "total excluding vat", "total excl vat", "total net", "net total", "net amount", "subtotal",
    "sub total", "celkem bez dph", "celkom bez dph", "spolu bez dph", "zaklad dane", "castecny soucet", "mezisoucet",
    "medzisucet", "cena bez dph", "cena bez dane", "nettobetrag", "nettosumme", "zwischentotal", "summe netto", "gesamt netto", "zwischensumme"};
// The short names of the tax also begin labels of TAX_NUMBER: "vat" is an amount, but "vat id",
// "ust id" and "mwst nr" introduce a number of the company.
inline const Labels TOTAL_TAX{
    "vat amount", "total vat", "vat total", "total tax", "tax amount", "dph celkem", "dph celkom", "dph spolu", "mwst", "ust",
    "mehrwertsteuer", "umsatzsteuer", "sales tax", "vat", "dph"};

// The word after "zahlbar" decides: "zahlbar an" names the vendor, "zahlbar durch" the customer
// and "zahlbar bis" the due date. These entries must not be shortened to their common beginning.
inline const Labels VENDOR{
    "supplier", "vendor", "seller", "bill from", "invoice from", "issued by", "dodavatel", "prodavajici", "predavajuci",
    "zhotovitel", "poskytovatel", "lieferant", "verkaufer", "rechnungssteller", "leistungserbringer", "auftragnehmer",
    "absender", "vermieter", "sold by", "remit to", "remit payment to", "konto zahlbar an", "zahlbar an", "payable to",
    "account payable to", "ode mne", "from", "von", "account holder", "account name", "kontoinhaber", "zahlungsempfanger",
    "majitel uctu"};
// The prepositions at the end are the least sure. "to" and "an" also close vendor labels such as
// "payable to" and "zahlbar an", and "pro" begins "pro number" in DOCUMENT_NUMBER.
inline const Labels CUSTOMER{
    "customer", "buyer", "bill to", "billed to", "billing to", "billing address", "invoice to", "invoiced to", "invoice for",
    "sold to", "prepared for", "odberatel", "kupujici", "kupujuci", "zakaznik", "objednatel", "fakturacni adresa",
    "rechnungsempfanger", "leistungsempfanger", "rechnungsadresse", "rechnungsanschrift", "rechnung an", "auftraggeber",
    "kaufer", "besteller", "mieter", "mandant", "zahlbar durch", "fakturujeme vam", "uctujeme vam", "najemce", "klient", "hirer", "kundin", "auftraggeberin", "mieterin", "komu",
    "invoice address", "kunde", "client", "to", "an", "pro", "for", "fur"};
// A place of delivery is neither of the two parties. Without this table the "to" in "ship to" or
// the "an" in "lieferung an" could pass for the customer label.
inline const Labels DELIVERY{
    "deliver to", "delivered to", "delivery address", "delivery to", "ship to", "shipped to", "shipping address",
    "job site", "job location", "site address", "service address", "service location", "event location",
    "baustelle", "einsatzort", "leistungsort", "bauvorhaben", "lieferadresse", "lieferanschrift", "lieferung an", "warenempfanger",
    "dodaci adresa", "misto dodani", "misto plneni", "konecny prijemce", "miesto dodania"};
// "ic" is also the beginning of "ic dph", which is a tax number and stands in the next table.
inline const Labels COMPANY_NUMBER{"ico", "ic", "company id", "company number"};
// Hyphens are written as blanks or dropped, so "USt-IdNr." is found here as "ust idnr" and "ust id
// nr".
inline const Labels TAX_NUMBER{
    "ic dph", "dic", "vat id", "vat number", "vat no", "vat reg no", "vat registration no", "vat registration number",
    "vat registration", "vat reg", "tax id", "tax identifier", "fed tax id", "federal tax id", "ein", "tin", "tax number", "tax no",
    "ust idnr", "ust id nr", "ust id no", "ust id", "ustid", "umsatzsteuer id", "umsatzsteuer identifikationsnummer", "uid nr", "uid nummer",
    "uid", "mwst nr", "mwst nummer", "btw nr", "btw nummer", "btw ust nr", "cvr", "cvr nr", "cvr vat",
    "steuernummer", "steuer nr", "st nr"};
// How the columns of items are called. A "Total" among them is no total of the invoice.
inline const Labels ITEM_COLUMN{
    "description", "item", "quantity", "qty", "price", "unit price", "popis", "polozka", "mnozstvi", "mnozstvo", "mnoz", "cena", "hours", "rate", "services", "leistung", "leistungen", "ansatz", "gegenstand",
    "jednotkova cena", "beschreibung", "bezeichnung", "artikel", "menge", "anzahl", "preis", "einzelpreis", "stuckpreis"};
// clang-format on

inline const std::vector<const Labels*> ALL_LABELS{
    &INVOICE_NUMBER, &DOCUMENT_NUMBER, &DOCUMENT_TITLE,    &INVOICE_TITLE,   &LONE_NUMBER, &INVOICE_DATE,
    &DUE_DATE,       &TAX_DATE,        &ORDER_NUMBER,      &VARIABLE_SYMBOL, &IBAN,        &SWIFT,
    &LOCAL_ACCOUNT,  &TOTAL,           &TOTAL_WITHOUT_TAX, &TOTAL_TAX,       &AMOUNT_DUE,  &ITEM_COLUMN,
    &VENDOR,         &CUSTOMER,        &DELIVERY,          &COMPANY_NUMBER,  &TAX_NUMBER};

}
