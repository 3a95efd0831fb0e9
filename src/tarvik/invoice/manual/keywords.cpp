/*
 * Holds the words and patterns with which the finders read an invoice: per language the labels
 * that stand beside the values, and, apart from language, how the values themselves are written.
 * Finders turn the labels into text searches and run the patterns near the boxes found. An empty
 * list means there is nothing to look for, and the finders have to cope with that. Order within a
 * list matters where a search takes the first entry that is found, so exact forms stand before
 * loose ones there.
 */
#include "tarvik/invoice/manual/keywords.h"

namespace tarvik {

// clang-format off
const SearchKeywords& get_keywords_by_language(Language language)
{
    // Built at the first call and kept to the end of the program, so the returned reference stays
    // valid. The named fields have to follow the order of their declaration in SearchKeywords, and
    // a field left out is an empty list. For the variable symbol the first word found wins, so the
    // short "VS" stands last and does not displace a full label.
    static const SearchKeywords CZ{
        .ico = {"IČO", "IČ"},
        .variable_symbol = {"Variabilní symbol", "Variab.symbol", "variabilní", "var. sym.", "var.symbol", "VS"},
        .order_number = {"Objednací číslo", "objednávka", "objednávky", "Vaše obj.", "číslo obj.", "Objedn. č.",
            "OBJ č.", "Obj. č.", "č.obj.", "č.o.", "obj.", "REF"},
        .tax_date = {"DUZP", "D.U.Z.P.", "Datum zd. plnění", "Datum zdan. plnění", "Datum uskut. zdaň.",
            "Datum uskut. plnění", "Datum usk. zdan. plnění", "Datum uskutečnění zd. plnění",
            "Datum zdanitelného plnění", "Den z.p.", "Datum UZP", "Datum uskutečnění ZP",
            "uskutečnění zdanitelného plnění", "uskut. daň. plnění", "uskut. zdan. plnění",
            "uskutecneni zdan. plneni", "zdanitelného plnění", "zdanitelné plnění", "uskutečnění plnění",
            "zd. plneni"},
        .tax_id = {"DIČ"},
        .vendor_is_not_tax_payer = {"Nejsem plátcem DPH", "Nejsem plátce DPH", "Nejsme plátci DPH", "neplátce DPH", "neplátci DPH",
            "není plátcem DPH", "není plátce DPH"},
        .due_date = {"Datum splatnosti", "Splatnost", "Doba splatnosti", "Platebni podminka", "Platebni podminky"},
        .due_date_regex = {R"((\d+)\s?dn[iu] od data faktury)", R"((\d+)\s?dn[iu] od data vystavení faktury)",
            R"((\d+)\s?dn[iu] od data vystavení)", R"(splatnost do (\d+)\s?dn[iu])",
            R"(platba do (\d+)\s?dn[iu])", R"(Behem (\d+)\s?dn[iu])", R"((\d+)\s?dni)"},
        .bank_account = {"Číslo účtu", "Č. účtu", "Č. účtu / kód:", "Bankovní úcet", "Bankovni spojeni", "Bank. spojeni",
            "Účet CZK", "B. Účet", "Účet", "Číslo bankovního účtu", "CZK c. ú.:"},
        .exchange_rate = {"kurz na dokladu", "kurz dokladu", "kurz měny pro doklad", "použit kurz", "za použití kurzu",
            "mena v kurzu", "kurz prepoctu", "kurz EUR:", "kurz PLN", "kurz měny", "kurz"},
    };
    // Without bank account words, local_account can take an account from the customer id but does
    // not search the page. Bare digits beside "DIČ" are no tax id for the finder, because the
    // TAX_ID patterns begin with capital letters.
    static const SearchKeywords SK{
        .ico = {"IČO", "IČ"},
        .variable_symbol = {"Variabilný symbol", "variabilný", "var. sym.", "var.symbol", "VS"},
        .order_number = {"Objednávacie číslo", "Č. objednávky", "objednávka", "objednávky", "REF", "Č.zákazky"},
        .tax_id = {"DIČ", "IČ DPH"},
        .vendor_is_not_tax_payer = {"Nie som platcom DPH", "Nie som platitel DPH", "Nie sme platcami DPH", "neplatca DPH",
            "neplatitel DPH", "neplatim DPH"},
        .due_date = {"Datum splatnosti", "Splatnosť", "Doba splatnosti", "Platobne podmienky", "Plat. podmienky"},
        .due_date_regex = {R"((\d+)\s?dni od data faktúry)", R"((\d+)\s?dní od data vystavenia faktúry)",
            R"((\d+)\s?dní od data vystavenia)", R"(splatnosť do (\d+)\s?dni)", R"(platba do (\d+)\s?dni)",
            R"((\d+)\s?dni)"},
        .exchange_rate = {"pouzity kurz", "za pouzitia kurzu", "kurz meny pre doklad", "kurz na doklade", "kurz meny",
            "kurz czk", "kurz pln", "kurz"},
    };
    // The last due date pattern refuses ages of a debt. "30 days" gives 30, but "over 30 days"
    // gives nothing: the check for "over " stops a match at the 3, and the check for a digit in
    // front stops one at the 0. "30 days past due" fails at the lookahead.
    static const SearchKeywords EN{
        .variable_symbol = {"Variable symbol"},
        .order_number = {"Order number", "Order no", "Order"},
        .tax_id = {"VAT ID", "VAT number", "VAT no", "VAT ID no", "VAT nr:", "VAT", "TAX ID"},
        .due_date = {"Due date", "Payment term", "Payment due", "Payment"},
        .due_date_regex = {R"(within (\d+)\s?days)", R"((\d+)\s?days from the invoice date)", R"((\d+)\s?days due net)",
            R"((\d+)\s?days net)", R"((?<!\bover )(?<!\bpast )(?<!\bthan )(?<!\d)(\d+)\s?days(?! (?:past|after) due))"},
        .exchange_rate = {"Exchange rate", "Currency rate", "Rate", "Currency conversion rate", "Exchange rate applied",
            "Conversion rate", "Rate of exchange", "Applied exchange rate", "FX rate",
            "Foreign exchange rate", "Rate used", "Conversion factor", "Exchange rate for invoice",
            "Rate for currency conversion", "Currency exchange rate", "Rate of currency exchange",
            "Exchange rate for document", "Rate for conversion", "Applied FX rate",
            "Rate for foreign exchange", "Currency rate applied", "Rate for currency"},
    };
    // There are no IČO words here, so for "DE123456789" the finder can look for the digits
    // themselves but has no label to fall back on.
    static const SearchKeywords DE{
        .variable_symbol = {"Variabel symbol"},
        .order_number = {"Bestellnummer", "Bestellnr.", "Bestellung"},
        .tax_id = {"USt-IdNr", "USt-ID", "UStID", "UStNr", "USt-Nr"},
        .exchange_rate = {"Wechselkurs", "Umrechnungskurs", "Angewendeter Wechselkurs", "Fremdwährungskurs",
            "Währungskurs", "Kurs für Währungsumrechnung", "Kurs für Dokument", "Verwendeter Kurs",
            "Umrechnungsfaktor", "Kurs für Rechnung", "Angewendeter Kurs", "Kurs für Fremdwährung",
            "Währungskurs angewendet", "Kurs für Umrechnung", "Kurs"},
    };
    // With a label for the tax id alone, find_variable_symbol ends at once, and order numbers turn
    // up only when the config ignores keywords.
    static const SearchKeywords PL{
        .tax_id = {"NIP"},
    };
    // A language without a case here gets the Czech words from the return below.
    switch (language) {
        case Language::CZ: return CZ;
        case Language::SK: return SK;
        case Language::EN: return EN;
        case Language::DE: return DE;
        case Language::PL: return PL;
    }
    return CZ;
}

namespace regex_keywords {

// The spaced forms catch numbers printed in groups: "12 345 678" fits the third, and
// ico_by_keyword then removes the spaces. The first has no end anchor, so "12345678 Praha" gives
// 12345678, and a longer run of digits is cut after ten.
const std::vector<std::string> ICO{
    R"(^(\d{6,10}))", R"((\d{4}\s\d{2,3}\s\d{2,3}))", R"((\d{2,3}\s\d{2,3}\s\d{2,3}))"};
// The first form takes numbers such as "5. 3. 2024" and allows text behind them. The second takes
// a written month, as in "5. března 2024", and must fill the whole text.
const std::vector<std::string> DATE{
    R"(^(\d\d?[\.\-\/]\ *\d\d?[\.\-\/]\ *\d{2,4}))", R"(^(\d\d?[\.\-]\ *[^\d\s]+\ *\d{4})$)"};
// Short numbers need the whole text to themselves: "FV2024" or "42" fit only when nothing else
// stands there. Runs of four to ten digits are taken from inside a text too. A lone "123" fits
// none of the three.
const std::vector<std::string> VARIABLE_SYMBOL{
    R"((^[a-zA-Z]{1,3}\d{2,7}$))", R"((\d{4,10}))", R"((^\d{2}$))"};
// Used when the config gives no formats. The long forms come first so that a number is not cut
// short: "12345/6/78" is taken whole by the first pattern, while the third would give "12345/6"
// and the last "12345".
const std::vector<std::string> ORDER_NUMBER{
    R"((\d{3,}\/\d{1,}\s?\/\s?\d{2,3}))", R"((\d{3,}[\/\-\\\ ]{1,14}\s?/\s?\d{2,3}))",
    R"(([A-Z]*[\-]?\d{3,}[\/\-\\\ ]{1,14}\d+))", R"(^[\/\ ]{0,4}(\d{5,15}))"};
// The bank code behind the slash is required, the prefix is not: both "19-1234567890/0100" and
// "1234567890/0100" fit. The inner groups do not capture, so group 1 stays the whole account.
const std::vector<std::string> LOCAL_BANK_ACCOUNT{
    R"(((?:\d{2,6}\s?\-)?(?:\d{8,12})(?:\s?/\s?\d{4})))"};
// Both ends are anchored, so the text has to be a tax id and nothing more. "CZ 12345678" fits the
// first pattern, "CHE-123.456.789 MWST" the last. The letters are not checked here;
// tax_id_by_keyword compares the first two with KNOWN_STATE_CODES.
const std::vector<std::string> TAX_ID{
    R"(^([A-Z]{2}\s?\d{8,10})$)", R"(^([A-Z]{2}\s?\d{12})$)", R"(^([A-Z]{3}\s?\d{9})$)",
    R"(^([A-Z]{2}\s?\d{11})$)", R"(^([A-Z]{2}\s?\d{8}[A-Z])$)", R"(^([A-Z]{2}\d{0,2}[A-Z]{0,2}\d{9,10})$)",
    R"(^([A-Z]{2}\s?\d{7}[A-Z]{2})$)", R"(^([A-Z]{2}\s?\d{9}[A-Z]\d{2,3})$)",
    R"(^([A-Z]{2,3}\s?\d{7,8}[A-Z]?)$)",
    R"(^([A-Z]{3}\s?-?\s?\d{3}\s?\.\s?\d{3}\s?\.\s?\d{3}\s?[A-Z]{0,4})$)"};

namespace {
// These three strings must stay above EXCHANGE_RATE, which is put together from them at startup in
// the order of definition.
const std::string DECIMAL_RATE = R"((\d{1,7}\s?[\.\,]\s?\d{1,6}))";
// A whole number counts only between two currencies: "1 EUR = 25 CZK" gives 25, while a lone "25"
// does not fit, since DECIMAL_RATE wants a point or comma with digits behind it.
const std::string WHOLE_RATE = R"((\d{1,7}))";
// Written in lower case, so the pattern meets "EUR" only after find_exchange_rate has made it
// case-insensitive. The group does not capture, which keeps the rate as group 1.
const std::string CURRENCIES = R"((?:euro?|usd|pln|€|\$|gbp|£|chf|sek|dkk|nok|huf|czk|kc))";
}
// The rate alone, or "1 EUR = 25,30 CZK" in many ways.
const std::vector<std::string> EXCHANGE_RATE{
    DECIMAL_RATE,
    R"(1\s?)" + CURRENCIES + R"(\s?(?:\s|\/|per|na|to|for|za|pro|do|v|of|in|na|po|a|s|z|is|=|:)\s?()" + DECIMAL_RATE + "|" +
        WHOLE_RATE + R"()\s?)" + CURRENCIES};

}

namespace order_number_formats {

// The four patterns differ in what may surround the number: the end of the text, a letter or
// separator on both sides, one in front, or one behind. The neighbours stay outside the group, so
// "PO_123456789/001-A" gives "123456789/001".
const std::vector<std::string> PRIMARY_REGEX_9SLASH3{
    R"([\/\ ]{0,2}(\d{9,10}\s?[\\\/\_]\s?\d{3})\ ?[a-z]?$)",
    R"([a-zA-Z\_\-\/\\\.\,\;\:]{1}(\d{9}\s?[\/\\]\s?\d{3})[a-zA-Z\_\:\.\-]{1})",
    R"([a-zA-Z\_\-\/\\\.\,\;\:]{1}(\d{9}\s?[\/\\]\s?\d{3}$))",
    R"((^\d{9}\s?[\/\\]\s?\d{3})[a-zA-Z\_\:\.\-]{1})"};
// The same four surroundings with the short part in front. Only the first pattern also takes four
// digits before the slash.
const std::vector<std::string> PRIMARY_REGEX_3SLASH9{
    R"([\/\ ]{0,2}(\d{3,4}\s?[\\\/\_]\s?\d{9})\ ?[a-z]?$)",
    R"([a-zA-Z\_\-\/\\\.\,\;\:]{1}(\d{3}\s?[\/\\]\s?\d{9})[a-zA-Z\_\:\.\-]{1})",
    R"([a-zA-Z\_\-\/\\\.\,\;\:]{1}(\d{3}\s?[\/\\]\s?\d{9}$))",
    R"((^\d{3}\s?[\/\\]\s?\d{9})[a-zA-Z\_\:\.\-]{1})"};
// Copies both lists above, so it has to be defined after them. Static objects of other source
// files must not read these lists during startup, because C++ does not fix the order between
// files.
const std::vector<std::string> PREDEFINED_REGEX = [] {
    // The first format wants the whole text, as "AB123456". The second wants only the end of it,
    // as "ABC-12/34" with up to three runs of digits.
    std::vector<std::string> formats{R"(^([A-Z]{2}\d{6})$)", R"(([A-Z]{3,4}[-\/\\](?:[-\/\\]?\d+){1,3})$)"};
    formats.insert(formats.end(), PRIMARY_REGEX_9SLASH3.begin(), PRIMARY_REGEX_9SLASH3.end());
    formats.insert(formats.end(), PRIMARY_REGEX_3SLASH9.begin(), PRIMARY_REGEX_3SLASH9.end());
    return formats;
}();

}
// clang-format on

}
