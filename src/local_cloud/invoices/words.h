/*
 * Holds the label texts that tell which field of an invoice a value belongs to, one list per
 * field. The longer families are built by combined() when the program starts, from stems and words
 * for "number", "date" or "to", while the others are written out. ALL_LABELS then gathers pointers
 * to the lists, except the two building blocks for numbers and INVOICE_FOR, so a new list has to
 * be added there too. One text may stand in several lists, so a match in one does not rule out
 * another. A label with capitals or accents could not equal a text that went through plain().
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

// What stands beside the values of English, Czech, Slovak and German invoices: small letters without accents,
// the surest label first.
namespace tarvik::local_cloud {

using Labels = std::vector<std::string>;

// Each of the one with each of the other, in front of the `others`.
inline Labels combined(const Labels& first, std::string_view between, const Labels& second,
                       Labels others = {})
{
    Labels result;
    // The order of the result is the order of trust, so the outer loop runs over `first`:
    // {"invoice", "bill"} with {"date", "datum"} gives "invoice date", "invoice datum", "bill
    // date", "bill datum". Repeated texts are kept, and an empty `first` or `second` leaves just
    // the `others`.
    for (const std::string& one : first)
        for (const std::string& other : second)
            result.push_back(one + std::string(between) + other);
    // Appended last, so the `others` rank behind every pair. This lets calls be nested: the
    // innermost list is built first and ends up at the very end.
    result.insert(result.end(), others.begin(), others.end());
    return result;
}

// clang-format off
inline const Labels WORDS_FOR_NUMBER{
    "number", "no", "num", "nr", "nummer", "id", "ref", "reference", "ref no", "reference no", "code", "serial no", "serial number",
    "c", "cislo", "zl", "zahl", "kennzeichen"};
// These stand before the noun, as in "cislo faktury", while WORDS_FOR_NUMBER are put behind it, as
// in "faktura cislo". Both lists must stay above the lists built from them, because variables here
// are initialised in the order of their definition and combined() copies their contents.
inline const Labels CZECH_NUMBERS{
    "cislo", "c", "evidencni cislo", "evidencni c", "ev cislo", "ev c", "poradove cislo", "oznaceni"};
// Four nested products in falling rank: spaced pairs such as "invoice no", then the short German
// stems such as "re nr", then compounds joined without a space such as "rechnungsnummer", then
// Czech phrases such as "cislo faktury", and a few single labels at the end. The short stems have
// their own smaller set of number words, so "r code" is never formed. A stem added to the first
// set is paired with every word for a number.
inline const Labels INVOICE_NUMBER = combined(
    {"invoice", "rechnungs", "rechnung", "faktura", "inv", "tax invoice", "vat invoice", "credit note", "credit memo", "bill", "billing",
     "fee note", "rechn", "rech", "fakturen", "gutschrift", "gutschrifts", "honorarnote", "kostennote", "liquidation",
     "liquidations", "rechnungsbeleg", "abrechnungs", "abr", "abrg", "invoice credit", "invoice document", "work order invoice", "faktura vydana", "fa", "danovy doklad", "faktura danovy doklad", "danovy doklad faktura", "dobropis", "vyuctovani"},
    " ", WORDS_FOR_NUMBER, combined(
    {"re", "rg", "r"}, " ", {"nummer", "nr", "no", "number", "id"}, combined( // but an "R-Code" is a lawyer's own
    {"rechnungs", "rechnung", "re", "rg", "r", "faktura", "fakturen", "gutschrift", "gutschrifts", "rechnungsbeleg"}, "", {"nummer", "nr"}, combined(
    CZECH_NUMBERS, " ", {"faktury", "danoveho dokladu", "fa", "vyuctovani", "dobropisu", "vystavene faktury"},
    {"rechnungs belegnummer", "rechnungsreferenz", "rechnungskennzeichen", "inv", "nummer der rechnung", "nr der rechnung", "evidencni cislo"}))));
// Built like INVOICE_NUMBER, for papers that call themselves a document, receipt or ticket:
// "doklad cislo", then "belegnummer", then "cislo dokladu". German compounds need the product with
// the empty separator, since the first one yields just "beleg nummer".
inline const Labels DOCUMENT_NUMBER = combined(
    {"beleg", "document", "doc", "doklad", "dokl", "dokument", "dokumenten", "bescheid", "gebuhrenbescheid", "predpis", "vymer", "platebni vymer", "rozhodnuti",
     "uctenka", "paragon", "stvrzenka", "ticket", "service ticket", "job ticket", "work ticket", "delivery ticket", "bon", "quittung", "quittungs", "receipt",
     "statement", "voucher", "folio", "pro"}, " ", WORDS_FOR_NUMBER, combined(
    {"beleg", "dokument", "dokumenten", "bescheid", "quittungs"}, "", {"nummer", "nr"}, combined(
    CZECH_NUMBERS, " ", {"dokladu", "dokl"},
    {"ev cislo", "ev c", "identifikator dokladu", "kassenzeichen", "buchungszeichen"})));
// Whose number follows at once: "Beleg 4711".
inline const Labels DOCUMENT_TITLE{"beleg", "vorschreibung", "bon", "quittung", "doklad", "uctenka", "paragon", "stvrzenka", "receipt", "bill"};
// The bare words "invoice", "faktura" and "rechnung" come last because they are also parts of
// longer titles: "credit invoice" and "invoice receipt" have to be tried before "invoice".
inline const Labels INVOICE_TITLE{
    "danovy doklad", "doklad o prodeji danovy doklad",     "honorarnote", "kostennote", "gebuhrennote", "credit memo", "faktura danovy doklad", "tax invoice", "credit invoice",
    "credit note", "gutschrift", "gutschriftsanzeige", "gutschriftanzeige", "rechnungskorrektur", "credit advice",
    "opravny danovy doklad", "fee note", "liquidation", "vyuctovani", "service invoice", "sales invoice", "commercial invoice", "repair invoice", "final invoice",
    "faktura dodaci list", "dodaci list faktura", "rechnung lieferschein", "lieferschein rechnung", "rechnung quittung", "invoice delivery note",
    "delivery note invoice", "invoice packing slip", "invoice receipt", "invoice statement", "dobropis", "invoice", "faktura", "rechnung"};
// What was done follows, as a rule, or whom it is for.
inline const Labels INVOICE_FOR = combined({"invoice", "rechnung", "abrechnung", "faktura"}, " ", {"for", "fur", "pro"});
// These do not say what they number, and several of them are also the second half of labels such
// as "invoice no", so they are weaker evidence than INVOICE_NUMBER.
inline const Labels LONE_NUMBER{
    "number", "nummer", "cislo", "nr", "no", "fortlaufende nr", "poradove cislo", "docket no", "vorgangsnummer", "vorgangs nr"};
// The product puts a space between its parts, giving "rechnungs datum", so the compound
// "rechnungsdatum" is written out. The bare "date" and "datum" close the list, as they also occur
// in "due date" and "datum splatnosti", which mean another day.
inline const Labels INVOICE_DATE = combined(
    {"invoice", "bill", "billing", "document", "issue", "statement", "rechnungs", "faktura", "belegs"}, " ", {"date", "datum"}, {
    "invoice date", "date of issue", "issue date", "issued on", "issued", "datum vystaveni", "datum vystavenia", "vystaveno",
    "vystavene", "datum vyhotovenia", "datum faktury", "fakturacny datum", "rechnungsdatum", "ausstellungsdatum", "belegdatum",
    "ausgestellt am", "date", "datum"});
// A payment term such as "zahlungsziel" may be followed by a number of days instead of a date. The
// bare "due" comes last, since it is also part of "amount due", which labels money.
inline const Labels DUE_DATE{
    "due date", "date due", "payment due date", "payment due", "payable by", "pay by", "datum splatnosti", "splatnost",
    "splatne do", "splatne", "falligkeitsdatum", "fallig am", "fallig", "zahlbar bis", "bezahlbar bis", "zu zahlen bis", "zahlungsfrist", "zahlungsziel", "zahlungstermin",
    "falligkeit", "due"};
// The day of supply, which decides the tax period and can differ from the day of issue. Czech
// "plneni" and Slovak "plnenia" are separate entries because removing accents does not make them
// equal.
inline const Labels TAX_DATE{
    "tax date", "tax point date", "datum zdanitelneho plneni", "datum uskutecneni plneni", "duzp", "datum dodania",
    "datum zdanitelneho plnenia", "leistungsdatum", "lieferdatum", "leistungszeitpunkt", "date of supply", "service date"};
inline const Labels ORDER_NUMBER{
    "order number", "order no", "cislo objednavky", "objednavka c", "objednavka cislo", "objednavka", "bestellnummer",
    "bestellnr", "bestell nr", "bestellungsnummer", "po number", "po no", "purchase order", "order"};
// The number that Czech and Slovak bank transfers carry so that the payee can match a payment to
// its invoice.
inline const Labels VARIABLE_SYMBOL{"variable symbol", "variabilni symbol", "variabilny symbol", "var symbol", "vs"};
inline const Labels IBAN{"iban"};
// Two names of one code. The pairs come first, as each single word is also the beginning of a
// pair.
inline const Labels SWIFT{"swift bic", "bic swift", "swift", "bic"};
// "c u" is what remains of "č. ú." without accents and dots. The value has the form of
// "19-2000145399/0800", with the bank's code behind the slash.
inline const Labels LOCAL_ACCOUNT{"cislo uctu", "c uctu", "bankovni spojeni", "bankovni ucet", "ucet", "cislo bankovniho uctu", "cislo u", "c u", "bankove spojenie", "bankovy ucet"};
// The sum with tax. The single words at the end also begin labels of other sums: "total" begins
// "total net", and "celkem" begins "celkem bez dph", so a longer label must win over them.
inline const Labels TOTAL{
    "total amount", "grand total", "invoice total", "total payable", "total including vat", "total incl vat", "total inc vat",
    "celkem k uhrade", "celkem k zaplaceni", "castka k uhrade", "celkom k uhrade", "suma k uhrade", "spolu k uhrade",
    "k uhrade", "k zaplaceni", "celkem s dph", "celkom s dph", "spolu s dph", "gesamtbetrag", "rechnungsbetrag",
    "rechnungssumme", "gesamtsumme", "endbetrag", "endsumme", "bruttobetrag", "summe brutto", "gesamt brutto", "zahlbetrag",
    "zu zahlen", "zu zahlender betrag", "invoice total", "amount payable", "cena celkem", "cena s dph", "cena s dani",
    "celkova cena", "total", "celkem", "celkom", "spolu", "gesamt", "summe"};
// What is still to be paid, which is less than the total after a deposit: of 1000 with 300 paid,
// 700 remain. "noch zu zahlen" contains "zu zahlen" from TOTAL, so the two lists can match the
// same text.
inline const Labels AMOUNT_DUE{
    "amount due", "total due", "balance due", "noch zu zahlen", "offener betrag", "gesamt fallig", "splatna castka",
    "splatna ciastka", "zbyva uhradit", "zostava uhradit"};
inline const Labels TOTAL_WITHOUT_TAX{
    "total without vat", "total excluding vat", "total excl vat", "total net", "net total", "net amount", "subtotal",
    "sub total", "celkem bez dph", "celkom bez dph", "spolu bez dph", "zaklad dane", "castecny soucet", "mezisoucet",
    "medzisucet", "cena bez dph", "cena bez dane", "nettobetrag", "nettosumme", "zwischentotal", "summe netto", "gesamt netto", "zwischensumme"};
// The short names of the tax come last, because "vat" also begins "vat no" and "dph" ends "celkem
// s dph". A rate may stand between label and sum: from "21 % 210,00 Kč" amount_in() takes 210.
inline const Labels TOTAL_TAX{
    "vat amount", "total vat", "vat total", "total tax", "tax amount", "dph celkem", "dph celkom", "dph spolu", "mwst", "ust",
    "mehrwertsteuer", "umsatzsteuer", "sales tax", "vat", "dph"};

// Whoever receives the money counts as the vendor, hence the account holders and beneficiaries.
// Small differences turn the meaning round: "prijemce platby" is the payee, but "prijemce" alone
// belongs to CUSTOMER.
inline const Labels VENDOR{
    "supplier", "vendor", "seller", "issuer", "provider", "service provider", "contractor", "anbieter", "rechnungsaussteller", "aussteller", "rechnungsteller", "fakturuje", "bill from", "invoice from", "issued by", "dodavatel", "prodavajici", "predavajuci",
    "zhotovitel", "poskytovatel", "lieferant", "verkaufer", "rechnungssteller", "leistungserbringer", "auftragnehmer",
    "absender", "vermieter", "sold by", "remit to", "remit payment to", "konto zahlbar an", "zahlbar an", "payable to",
    "account payable to", "ode mne", "from", "von", "account holder", "account name", "kontoinhaber", "zahlungsempfanger", "prijemce platby", "beneficiary", "begunstigter", "empfangerin name firma", "empfanger name firma",
    "majitel uctu"};
// The product also yields every label of INVOICE_FOR, such as "invoice for", so what follows may
// be the work done instead of a name. The bare prepositions at the end are the weakest labels,
// being common words in any sentence.
inline const Labels CUSTOMER = combined(
    {"bill", "billed", "billing", "invoice", "invoiced", "sold", "statement", "charge", "charged", "account", "supplied", "fees", "prepared",
     "issued", "addressed", "rechnung", "abrechnung", "gutschrift", "faktura", "vystaveno"}, " ", {"to", "for", "an", "fur", "pro", "komu"}, {
    "customer", "buyer", "bill to", "billed to", "billing to", "billing address", "invoice to", "invoiced to", "invoice for",
    "sold to", "prepared for", "odberatel", "kupujici", "kupujuci", "zakaznik", "objednatel", "fakturacni adresa",
    "rechnungsempfanger", "leistungsempfanger", "rechnungsadresse", "rechnungsanschrift", "rechnung an", "auftraggeber",
    "kaufer", "besteller", "mieter", "mandant", "zahlbar durch", "fakturujeme vam", "uctujeme vam", "najemce", "klient", "hirer", "kundin", "auftraggeberin", "mieterin", "komu",
    "invoice address", "billing details", "fakturacni udaje", "fakturacni udaje zakaznika", "rechnungsdaten", "adresat", "prijemce faktury", "prijemce", "kontoinhaberin auftraggeberin name firma", "kunde", "client", "to", "an", "pro", "for", "fur"});
// Where goods went or work was done, kept apart from CUSTOMER because that address need not be the
// billed one. "konecny prijemce" contains the customer's label "prijemce".
inline const Labels DELIVERY{
    "deliver to", "delivered to", "delivery address", "delivery to", "ship to", "shipped to", "shipping address",
    "job site", "job location", "site address", "service address", "service location", "event location",
    "baustelle", "einsatzort", "leistungsort", "bauvorhaben", "lieferadresse", "lieferanschrift", "lieferung an", "warenempfanger",
    "dodaci adresa", "dodaci udaje", "doruceni", "misto dodani", "misto plneni", "konecny prijemce", "miesto dodania", "verbrauchsstelle", "lieferstelle",
    "abnahmestelle", "odberne misto", "supply address", "site"};
// "ic" is also the start of "ic dph", which labels a tax number, so the longer label has to be
// preferred.
inline const Labels COMPANY_NUMBER{"ico", "ic", "company id", "company number"};
// Takes in both VAT numbers, such as "ust idnr", and national tax numbers, such as "steuernummer".
// Many begin with a word that alone labels a sum in TOTAL_TAX, such as "vat", "ust" or "mwst".
inline const Labels TAX_NUMBER{
    "ic dph", "dic", "vat id", "vat number", "vat no", "vat reg no", "vat registration no", "vat registration number",
    "vat registration", "vat reg", "tax id", "tax identifier", "fed tax id", "federal tax id", "ein", "tin", "tax number", "tax no",
    "ust idnr", "ust id nr", "ust id no", "ust id", "ustid", "umsatzsteuer id", "umsatzsteuer identifikationsnummer", "uid nr", "uid nummer",
    "uid", "mwst nr", "mwst nummer", "btw nr", "btw nummer", "btw ust nr", "cvr", "cvr nr", "cvr vat",
    "steuernummer", "steuernr", "steuer nr", "st nr"};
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
