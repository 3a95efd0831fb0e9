/*
 * Tells company names from the text around them on an invoice, with patterns for legal forms,
 * streets, towns and banks. The shared LEGAL_FORM is behind the checks for "GmbH", "Ltd" and the
 * like; name_in() uses it to strip a sentence or heading before a name and remarks behind it.
 * name_key() gives the form in which two names are compared. The patterns are static locals, built
 * at the first call, and nothing else is kept between calls.
 */
#include "local_cloud/invoice_names.h"

#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>

namespace tarvik::local_cloud {
namespace {

// Those that may be a part of other words stand alone, with the capitals that they are written with.
const std::string LEGAL_FORM =
    "(?:"
    R"(g?G(?:es)?\.? ?m\.? ?b\.? ?H\.?|[^\W\d]{4,}(?:ges\.? ?m\.? ?b\.? ?H\.?|gmbH|GmbH)|G?GMBH|mb[BH]|KGaA|KG|OHG|OG|UG(?: ?\((?i:haft)\w*\)?)?|)"
    R"(e?GbR|GBR|[eE]\. ?(?:K|V|G|U|Kfm|Kfr)(?:\.|$)|e(?:K|V|G|U)|PartG(?: ?mbB)?|PartGmbB|Partnerschaft mbB|)"
    R"((?i:(?:spol\. ?)?s\. ?r\. ?[o0]\.?|s\.?r?\.[o0]\.|spol\. ?s ?r\. ?[o0]\.?|a\. ?s\.|v\. ?o\. ?s\.|k\. ?s\.|z\. ?s\.|z\. ?ú\.|o\. ?p\. ?s\.)|p\. ?o\.|příspěvková organizace|zapsaný (?:spolek|ústav)|družstvo|)"
    R"(P\. ?C\.|P\. ?A\.|P\.?L\.?L\.?C\.?|L\. ?P\.|CIC|CLG|(?:Ltd|LTD|Limited|LIMITED|LLP|PLC|Plc|plc|LLC|L\.L\.C|Incorporated|Inc|INC|Corp|CORP|DAC)(?:\.(?! [^\W\d]))?(?! ?(?:VAT|TAX))|)"
    R"((?:AG|SE|Co|CO|Company|Corporation)(?!\.? ?[^\W\d])\.?|)"
    R"(B\.V\.|N\.V\.|S\.A\.|SARL|SAS|S\.L\.|S\.p\.A\.|S\.r\.l\.|[Ss]p\. ?z ?o\. ?o\.|Kft\.|d\.o\.o\.|ApS|A/S))"
    R"((?: ?(?:&|\+|und|u\.) ?Co\.?(?: ?(?:KGaA|KG|OHG))?)?(?![\w-]))";

// Needs a word character or a closing bracket and then a separator before the form, so "GmbH"
// alone has none. The span begins at the separator: in "Muster GmbH" it starts at 6, and cutting
// there leaves "Muster" without a blank.
std::optional<Regex::Span> legal_form(const std::string& text)
{
    static const Regex FORM(R"((?<=[\w)])[ ,.-]+)" + LEGAL_FORM);
    return FORM.find(text);
}

// "Goods remain the property of Muster Ltd", "Empfänger: Muster GmbH"
Phrase without_sentence(Phrase phrase)
{
    static const Regex SENTENCE(
        R"(\b(?i:is|are|remains?|please|ist|sind|gilt|gelten|bleibt|bleiben|wird|werden|bitte|je|jsou|zůstává)\b.* )"
        R"((?:of|to|by|with|der|von|an|auf|durch|mit|firmy|společnosti)(?: the| die| den)?$)"),
        HEADING(R"(^[^\W\d][\w-]*(?: [\w-]+){0,4}:$)"), OWNER(R"(^(?i:inh)\w*:$)");
    // The first cut that fits wins. The part before it may hold no legal form and the part behind
    // it must, or a company's own name would be thrown away. "Inhaber:" is not cut off like other
    // headings.
    for (std::size_t i = 1; i < phrase.words.size(); ++i) {
        Phrase rest = phrase;
        Phrase name = rest.cut_off(i);
        const std::string text = rest.text();
        if (!has_legal_form(text) && has_legal_form(name.text()) &&
            (SENTENCE.find(text) || (HEADING.find(text) && !OWNER.find(text))))
            return name;
    }
    return phrase;
}

}

bool has_legal_form(const std::string& text)
{
    return legal_form(text).has_value();
}

bool begins_with_legal_form(const std::string& text)
{
    // Unlike legal_form() this takes a form with nothing before it, and "(haftungsbeschränkt)" on
    // its own.
    static const Regex FORM(R"(^(?:\((?i:haftungsbeschränkt)\)|)" + LEGAL_FORM + ")");
    return FORM.find(text).has_value();
}

std::string with_whole_legal_form(const std::string& name)
{
    static const Regex CZECH(R"((?<= )s?\.? ?r?\. ?[o0]\.?$)");
    // "Novák r.o." has the key "ro" at its end and becomes "Novák s.r.o."; a zero read for the o
    // gives "sr0" and is mended too. A form whose key is already "sro", such as "s. r. o.", keeps
    // its blanks and points.
    auto form = CZECH.find(name);
    return form && name_key(name.substr(form->start)) != "sro" ? name.substr(0, form->start) + "s.r.o."
                                                               : name;
}

// "Rechtsanwälte Partnerschaft mbB", "Steuerberatungsgesellschaft mbH"
bool names_trade_alone(const std::string& text)
{
    static const Regex TRADES(
        R"(^(?i:(?:[\w-]*(?:anwält\w*|anwalts\w*|berat\w*|prüf\w*|architekt\w*|ingenieur\w*|notare?|partnerschaft|gesellschaft|verwaltung|)"
        R"(solicitors|accountants|architects|consultants|surveyors|engineers|attorneys|lawyers)|und|and|für|mit|at law|[&,/-])[ ,.]*)+$)");
    // Everything before the legal form has to be trade words; one other word, such as a surname,
    // makes it false.
    const auto form = legal_form(text);
    return form && TRADES.find(text.substr(0, form->start));
}

bool is_bank(const std::string& text)
{
    // Found inside words too, so "Volksbank" counts. The text loses its accents first, since the
    // list is plain ASCII in small letters.
    static const Regex BANK(
        "bank|sparkasse|sporitelna|raiffeisen|barclays|lloyds|hsbc|natwest|csob|building society|"
        "credit union|paypal");
    return BANK.find(ascii_lower(to_ascii(text))).has_value();
}

bool is_street(const std::string& text)
{
    // "Hauptstr. 12 a" fits by the number at its end, "12-14 High Street" by the one at its start.
    // Other texts that end in a word and a number fit as well, such as "Invoice 77".
    static const Regex STREET(
        R"([^\W\d]\.?,? ?\d+ ?[a-zA-Z]?(?: ?[-–/+] ?\d+ ?[a-zA-Z]?)*$|^\d+[a-zA-Z]?(?:[-–/]\d+)? [^\W\d]|)"
        R"((?i:\b(?:road|street|lane|avenue|drive|close|mews|quay|boulevard|p\.? ?o\.? box|postfach|unit|suite)\b))");
    return STREET.find(text).has_value();
}

bool is_american_town(const std::string& text)
{
    // The state has to be one of the listed codes: "Austin, TX 78701" fits, while other pairs of
    // capitals before five digits don't.
    static const Regex STATE_AND_CODE(
        R"(\b(?:A[KLRZ]|C[AOT]|D[CE]|FL|GA|HI|I[ADLN]|K[SY]|LA|M[ADEINOST]|N[CDEHJMVY]|O[HKR]|PA|RI|S[CD]|T[NX]|UT|V[AT]|W[AIVY]) \d{5}(?:-\d{4})?$)");
    return STATE_AND_CODE.find(text).has_value();
}

bool is_town(const std::string& text)
{
    static const Regex TOWN(
        R"(^(?:[A-Z]{1,3}[- ]{1,3})?(?:\d{4,5}|\d{3} \d\d|\d\d-\d{3}|\d{4} ?[A-Z]{2}) [^\W\d][^\d:]*(?: \d{1,2})?(?:[-–][^\d]*)?$|)"
        R"(\b[A-Z]{1,2}\d[A-Z\d]? \d[A-Z]{2}$|\b[A-Z]\d[\dW] [A-Z\d]{4}$|)"
        R"(^Co\.? [A-Z][a-z]+$|^[^\W\d].*\b(?:NSW|VIC|QLD|SA|WA|TAS|ACT|NT),? \d{4}$|\b[A-Z]{2},? [A-Z]\d[A-Z] ?\d[A-Z]\d$)");
    return TOWN.find(text) || is_american_town(text);
}

Phrase name_in(Phrase phrase)
{
    static const Regex BEFORE(
        R"(^(?i:.*\b(?:payable to|pay to|remit to|(?:cheque|check)s? to|laute(?:nd|t) auf|zu ?gunsten(?: von| der)?|in favou?r of|ve prospěch|trading (?:name|style) of|(?:division|subsidiary|brand|part) of|(?:überweisung|zahlung)(?:en)?(?: bitte)? an|payments? to)(?: die| the)?|herrn?|frau|firma|fa\.|an|to|společnost|©(?: ?\d{4})?)\W*$)"),
        BEHIND(R"(^\W*(?:(?:\w+ )?(?:[Aa]ccount|[Kk]onto|účet)\b|[.,;:(·|–-]|[^\W\dA-Z]|.*\d))"),
        NAME_GOES_ON(R"(^\W*(?:&|und\b|and\b))");
    phrase = without_sentence(std::move(phrase));
    // Goes from the back, so the last introducing word wins: in "payable to Firma Muster GmbH" the
    // cut is behind "Firma", not behind "to".
    for (std::size_t i = phrase.words.size() - 1; i > 0; --i) {
        Phrase rest = phrase;
        Phrase name = rest.cut_off(i);
        if (BEFORE.find(rest.text())) {
            phrase = name;
            break;
        }
    }
    const std::string text = phrase.text();
    // What follows the form goes if it starts with a small letter, a mark or a word for an
    // account, or holds a digit. "und Partner" starts with a small letter but belongs to the name,
    // hence the second pattern.
    if (auto form = legal_form(text)) {
        const std::string behind = text.substr(form->end);
        if (BEHIND.find(behind) && !NAME_GOES_ON.find(behind))
            while (phrase.words.size() > 1 && phrase.text().size() > form->end)
                phrase.cut_off(phrase.words.size() - 1);
    }
    // Marks at the end go, but for the point of "Ltd." and the bracket of "(haftungsbeschränkt)".
    while (phrase.words.size() > 1 && phrase.words.back().plain.empty() &&
           phrase.words.back().box.text != "." && phrase.words.back().box.text != ")")
        phrase.cut_off(phrase.words.size() - 1);
    return phrase;
}

std::string name_key(const std::string& text)
{
    std::string key = ascii_lower(to_ascii(text));
    std::erase_if(key, [](char c) { return (c < 'a' || c > 'z') && (c < '0' || c > '9'); });
    // "Mueller" becomes "muller" and so equals "Müller". Words that have these letters by nature
    // change too, "Bauer" to "baur", so a key is for comparing with other keys, not for showing.
    for (const char* umlaut : {"ae", "oe", "ue"})
        key = replace_all(key, umlaut, std::string(1, umlaut[0]));
    return key;
}

}
