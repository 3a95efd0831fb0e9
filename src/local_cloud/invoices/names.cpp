/*
 * Tells what a piece of text from an invoice can be, such as a name, a street, a town, a bank or a
 * closing, and cuts a name out of the words around it. The tests are free functions over German,
 * English and Czech expressions, which are built once, at first use, and share no changing state.
 * Much rests on the legal form: where legal_form finds one, several tests give way and let the
 * text be a company. name_in cuts and is_name judges; neither calls the other, so a caller who
 * needs both combines them. Clues such as "Frau" or "phG:" can be gone after name_in.
 */
#include "local_cloud/invoices/names.h"

#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>

namespace tarvik::local_cloud {
namespace {

constexpr std::size_t LONGEST_NAME = 120; // bytes; what is longer is a sentence

// Those that may be a part of other words stand alone, with the capitals that they are written with.
const std::string LEGAL_FORM =
    "(?:"
    R"((?:Gesellschaft )?m\. ?b\. ?H\.?|g?G(?:es|en)?\.? ?m\.? ?b\.? ?H\.?|[^\W\d]{4,}(?:ges\.? ?m\.? ?b\.? ?H\.?|gmbH|GmbH)|G?GMBH|mb[BH]|KGaA|KG|OHG|OG|g?UG(?: ?\((?i:haft)\w*\)?)?|)"
    R"(e?GbR|GBR|[eE]\. ?(?:K|V|G|U|Kfm|Kfr)(?:\.|$)|e(?:K|V|Gen|G|U)|PartG(?: ?mbB)?|PartGmbB|Partnerschaft mbB|)"
    R"((?i:(?:spol\. ?)?s\. ?r\. ?[o0]\.?|s\.?r?\.[o0]\.|spol\. ?s ?r\. ?[o0]\.?|a\. ?s\.|v\. ?o\. ?s\.|k\. ?s\.|z\. ?s\.|z\. ?ú\.|o\. ?p\. ?s\.)|p\. ?o\.|příspěvková organizace|zapsaný (?:spolek|ústav)|družstvo|)"
    R"((?:[Aa]kciová|[Kk]omanditní|[Vv]eřejná obchodní) společnost|[Ss]polečnost s ručením omezeným|(?:Aktien|Kommandit)gesellschaft|[Oo]ffene Handelsgesellschaft|)"
    R"(Gesellschaft (?:mit beschränkter Haftung|bürgerlichen Rechts)|[Ee]ingetragener? (?:Verein|Genossenschaft|Kaufmann|Kauffrau)|)"
    R"((?:(?:A )?Professional|Public Benefit) Corporation|[Pp]ublic [Ll]imited [Cc]ompany|Designated Activity Company|)"
    R"(P\. ?C\.|P\. ?A\.|P\.?L\.?L\.?C\.?|L\. ?P\.|CIC|CLG|(?:Ltd|LTD|Limited|LIMITED|LLP|PLC|Plc|plc|LLC|L\.L\.C|Incorporated|Inc|INC|Corp|CORP|DAC)(?:\.(?! [^\W\d]))?(?! ?(?:VAT|TAX))|)"
    R"((?:AG|SE|Co|CO|Company|Corporation)(?!\.? ?[^\W\d]| \d{5})\.?|)"
    R"(B\.V\.|N\.V\.|S\.A\.|SARL|SAS|S\.L\.|S\.p\.A\.|S\.r\.l\.|[Ss]p\. ?z ?o\. ?o\.|Kft\.|d\.o\.o\.|ApS|A/S))"
    R"((?: ?(?:&|\+|und|u\.) ?Co\.?(?: ?(?:KGaA|KG|OHG))?)?(?![\w-]))";

// Something has to stand before the form, so "GmbH" alone has none. The span begins at the blank
// or comma before the form, which lets callers cut there without trimming. Short forms such as
// "AG" or "Co" do not count if a letter follows, so that "Co. Cork" stays a county.
std::optional<Regex::Span> legal_form(const std::string& text)
{
    // "Acme Company, Inc." has two.
    static const Regex FORM(R"((?<=[\w)])[ ,.-]+)" + LEGAL_FORM + "(?:[ ,]+" + LEGAL_FORM + ")*");
    return FORM.find(text);
}

// "Goods remain the property of Muster Ltd", "Empfänger: Muster GmbH"
Phrase without_sentence(Phrase phrase)
{
    // SENTENCE wants a verb and, at the end, a preposition that leads to the name. HEADING is at
    // most five words with a colon behind them. OWNER is an exception to it: "Inhaber: Muster
    // GmbH" stays whole, and is_beside_party can still tell by the first word that this is not the
    // party itself.
    static const Regex SENTENCE(
        R"(\b(?i:is|are|was|were|has|have|had|remains?|please|ist|sind|wurden?|hat|haben|gilt|gelten|bleibt|bleiben|wird|werden|bitte|je|jsou|byl[aoyi]?|zůstává)\b.* )"
        R"((?:of|to|by|with|der|von|an|auf|durch|mit|firmy|společnosti)(?: the| die| den)?$)"),
        HEADING(R"(^[^\W\d][\w-]*(?: [\w-]+){0,4}:$)"), OWNER(R"(^(?i:inh)\w*:$)");
    // Tries each split from the left; after cut_off, rest holds the first i words and name those
    // behind. For "Goods remain the property of Muster Ltd" the first that fits is i = 5, with
    // "Goods remain the property of" before "Muster Ltd".
    for (std::size_t i = 1; i < phrase.words.size(); ++i) {
        Phrase rest = phrase;
        Phrase name = rest.cut_off(i);
        const std::string text = rest.text();
        // The form has to be in the part that is kept and not in the part that is dropped.
        // Otherwise a company that is the subject of the sentence would be lost.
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

// Drops what stands behind the form too: "Muster GmbH Wien" becomes "Muster". Two forms in a row
// go together, so "Acme Company, Inc." becomes "Acme". A name without a form comes back unchanged.
std::string without_legal_form(const std::string& name)
{
    const auto form = legal_form(name);
    return form ? name.substr(0, form->start) : name;
}

// Unlike has_legal_form, this wants nothing before the form, so it is true for "GmbH" alone. That
// suits a row which only goes on with the name of the row above, and is_name uses it to refuse a
// single word of this kind.
bool begins_with_legal_form(const std::string& text)
{
    static const Regex FORM(R"(^(?:\((?i:haftungsbeschränkt)\)|)" + LEGAL_FORM + ")");
    return FORM.find(text).has_value();
}

// Repairs a Czech form at the end that was read with a letter missing or with a zero: "Novák r.o."
// and "Novák s.r.0." both become "Novák s.r.o.".
std::string with_whole_legal_form(const std::string& name)
{
    // The leftmost match counts, so in "Novák s. r. o." it begins at the "s" and not at the "r".
    static const Regex CZECH(R"((?<= )[sS]?\.? ?r?\. ?[o0]\.?$)");
    auto form = CZECH.find(name);
    // A form whose key is "sro" is complete, and the name keeps the spelling and blanks that it
    // has.
    return form && name_key(name.substr(form->start)) != "sro" ? name.substr(0, form->start) + "s.r.o."
                                                               : name;
}

// "Rechtsanwälte Partnerschaft mbB", "Steuerberatungsgesellschaft mbH"
bool names_trade_alone(const std::string& text)
{
    // The whole text before the form has to consist of these words, joined by "und", "&" and the
    // like. One foreign word is enough to fail: "Rechtsanwälte" fits, "Huber Rechtsanwälte" does
    // not, because "Huber" tells who it is.
    static const Regex TRADES(
        R"(^(?i:(?:[\w-]*(?:anwält\w*|anwalts\w*|berat\w*|prüf\w*|architekt\w*|ingenieur\w*|notare?|partnerschaft|gesellschaft|verwaltung|agentur|bereitstellung|dienstleistung|dienstleistungen|überlassung|)"
        R"(structural|civil|mechanical|property|building|cleaning|maintenance|drainage|waste|consulting|chartered|certified|public|professional|patent|registered|land|quantity|solicitors|accountants|architects|consultants|surveyors|engineers|attorneys|lawyers|services|contractors|roofing|electrical|scaffolding|landscaping|joinery|haulage|)"
        R"((?:kommunikations|grafik|graphik|web|medien|produkt|industrie|foto|mode|licht|raum|textil|garten|möbel)-?(?:design|gestaltung)|)"
        R"((?:haus|gebäude|elektro|kälte|klima|heizungs|heiz|sanitär|lüftungs|licht|ton|veranstaltungs|bühnen|medien|medizin|dental|labor|umwelt|förder|antriebs|sicherheits|mess|regel|steuerungs|)"
        R"(automatisierungs|kommunikations|netzwerk|computer|energie|solar|pumpen|schweiß|land|kommunal|dach|fenster|tor|aufzugs|verpackungs|druckluft|werkzeug|kunststoff|oberflächen|fahrzeug)-?technik|)"
        R"((?:gebäude|glas|textil|industrie|büro|fassaden|teppich|kanal|rohr|unterhalts)-?reinigung|)"
        R"((?:metall|stahl|holz|tief|hoch|straßen|innenaus|trocken|garten|landschafts|anlagen|maschinen|werkzeug|treppen|fenster|messe|laden|möbel|gerüst|apparate|fahrzeug|ofen|brunnen|zaun|formen|sonder)-?bau|)"
        R"((?<![\w-])(?:(?:zimmer|schreiner|tischler|spengler|schlosser|dachdecker|glaser|maler|druck|bäck|metzg|fleisch|gärtn|brau|kell|wäsch|polst)(?:er)?ei|)"
        R"(spedition|logistik|transporte?|immobilien|handels?|vertriebs?|reisen|stahlhandel|holzhandel|baustoffe|merchants|supplies|solutions|holdings?|sons|brothers)|)"
        R"((?:gebäude|haus|hausmeister|garten|winter|reinigungs|party|kurier|umzugs|abschlepp|pflege)-?(?:service|dienste?)|(?:elektro|sanitär|heizungs)-?installation(?:en)?)|und|and|für|mit|at law|[&,/-])[ ,.]*)+$)");
    // Without a legal form the answer is no, even if the text is nothing but trades.
    const auto form = legal_form(text);
    return form && TRADES.find(text.substr(0, form->start));
}

// Without accents. Other words may stand before the German ones: "Malermeisterbetrieb".
bool is_somebody(const std::string& text)
{
    // TITLE and ENGLISH want whole words, while GERMAN and CZECH want just the end of one, because
    // these languages write compounds. So "Malerbetrieb" counts by "betrieb", but "Finn" is not an
    // "inn".
    static const Regex TITLE(
        R"(\b(?:dr|mag|mag\.? ?a|prof|ing|dipl|di|arch|mudr|judr|mvdr|mddr|phdr|rndr|paeddr|mgr|bc|mba|phd|cpa|esq|dds|dmd|md|dvm|rn|frics|mrics|riba)\b)"),
        GERMAN(
            R"((?:meister|betrieb|werkstatt|werkstatte|praxis|ordination|apotheke|kanzlei|anwalt|anwalte|anwaltin|notar|notariat|notarin|berater|beraterin|beratung|buro|atelier|studio|erei|)"
            R"(haus|hof|markt|handlung|handel|grosshandel|vertrieb|versand|verlag|druck|bau|bauten|technik|service|dienst|dienste|pflege|reinigung|transporte|spedition|reisen|)"
            R"(garten|gartner|gut|weinbau|weingut|kellerei|brauerei|muhle|gasthof|gasthaus|gaststatte|wirtschaft|restaurant|cafe|pension|hotel|museum|theater|galerie|)"
            R"(verein|verband|bund|club|gilde|innung|kammer|kirche|kirchengemeinde|pfarramt|pfarre|pfarrei|stiftung|gemeinde|gemeindeamt|marktgemeinde|stadt|stadtgemeinde|stadtwerke|werke|amt|landkreis|verwaltung|)"
            R"(schule|kindergarten|kita|universitat|akademie|institut|agentur|werbung|fotografie|fotograf|fotografin|grafik|design|gestaltung|ubersetzungen|lektorat|ingenieur|architekt|architekten|architektur|sachverstandiger|)"
            R"(installateur|installationen|elektro|sanitar|heizung|dachdecker|maler|tischler|schreiner|zimmerer|schlosser|schmied|gebr|gebruder|sohn|sohne|tochter|partner|kollegen|familie|inh|inhaber|inhaberin)\b)"),
        ENGLISH(
            R"(\b(?:(?:& |and )?(?:sons?|daughters?|bros|brothers|co|partners|associates|company)|plumbing|heating|roofing|joinery|carpentry|electrical|electrics|electric|building|builders?|construction|contractors?|landscaping|gardening|)"
            R"(gardens?|nursery|farms?|farm shop|bakery|butchers?|grocers?|catering|cafe|inn|arms|tavern|pub|hotel|restaurant|kitchen|shop|stores?|supplies|supply|tools?|hire|rentals?|motors?|garage|auto|tyres?|tires?|haulage|transport|)"
            R"(trucking|cleaning|services?|solutions|consulting|consultancy|design|designs|studios?|photography|translations?|editorial|illustration|printing|press|books?|solicitors?|attorneys?|law|accountants?|accounting|bookkeeping|)"
            R"(surveyors?|surveying|architects?|engineers?|engineering|clinic|surgery|practice|dental|dentistry|veterinary|vets?|physiotherapy|therapy|pharmacy|school|college|academy|university|church|parish|council|town|city|county|)"
            R"(trust|guild|society|association|club|committee|foundation|charity|hall|library|theatre|theater|painting|decorating|flooring|welding|fencing|logistics|feed|seed|hardware|lumber|timber|fuels?|tea ?rooms?|coffee|deli|salon|barbers?|hair|beauty|gym|fitness|dance|music|piano|pottery|crafts?|gifts?|florists?|flowers|funerals?|taxis?|travel|hoa|poa|pta|homeowners|condominiums?|apartments|brewing|brewery|roasters|laundromat|laundry|furniture|kitchens|bathrooms|tiling|carpets|curtains|interiors|bridal|jewell?ers|jewell?ery|opticians|estates|lettings|properties|wines|bakers|cakes|toys|pets|grooming|signs|graphics|media|films|records|software|systems|security|alarms|locksmiths|removals|storage|recycling|scaffolding|paving|dairy|meats|seafood|poultry|honey|foods|bistro|diner|grill|brasserie|lodge|institute|department|police|museums?|hospital|hospice|housing|tours|boats?|marquees?|events|cycles|bikes?|kennels|stables)\b)"),
        CZECH(
            R"((?:[sc]tvi|[sc]tvo|arna|arstvi|servis|doprava|autodoprava|stavby|stavebniny|elektro|instalace|zahradnictvi|pila|mlyn|hospoda|hostinec|restaurace|penzion|hotel|kavarna|cukrarna|lekarna|ordinace|kancelar|)"
            R"(advokat|advokatka|notar|notarka|architekt|ucetni|preklady|fotografie|grafika|atelier|studio|farnost|sbor|obec|mesto|mestys|skola|skolka|univerzita|ustav|knihovna|muzeum|divadlo|spolek|klub|svaz|asociace|druzstvo|spolecenstvi|synove|syn|bratri|statek|farma|vinarstvi|pivovar)\b)");
    // The lists are in lower case and without accents because the text is compared that way. A new
    // entry has to be written like that too, "buro" and not "büro", or it will not be found.
    const std::string words = ascii_lower(to_ascii(text));
    return TITLE.find(words) || GERMAN.find(words) || ENGLISH.find(words) || CZECH.find(words);
}

// True for a row that names the kind of document, such as "Rechnung" or "Tax Invoice", also when
// it is printed with spaced letters.
bool is_title(const Phrase& phrase)
{
    // TITLE takes a title word at the end of a compound or behind other words, as in
    // "Schlussrechnung". SPACED is compared with name_key, which drops the blanks, so "R E C H N U
    // N G" fits. Its entries have to be spelled as name_key returns them, that is, without
    // accents, "ae", "oe" or "ue".
    static const Regex TITLE(
        R"(^(?!the ).*(?:rechnung|invoice|faktura|fakture|faktury|gutschrift|credit note|dobropis|danovy doklad)\b)"),
        SPACED(
            R"(^(?:honorarnote|rechnung|invoice|faktura|gutschrift|creditnote|dobropis|danovydoklad|taxinvoice|statement|quittung|kostennote|liquidation|vyuctovani|receipt)$)");
    static const Regex COMPANY(
        R"(^(?!(?i:rechnung|invoice|faktura|gutschrift|ihre|your|vaše)\b))"); // "Kastner Rechnungswesen KG"
    const std::string text = phrase.text();
    // A legal form makes it a company unless the row begins with a title word: "Muster Faktura
    // GmbH" is no title, "Rechnung Muster GmbH" is one.
    return (TITLE.find(ascii_lower(to_ascii(text))) && !(COMPANY.find(text) && has_legal_form(text))) ||
           SPACED.find(name_key(text));
}

// "Mit freundlichen Grüßen", "Yours sincerely"
bool is_closing(const std::string& text)
{
    // The German greetings and the Czech ones may go on behind the match, but "danke" and the
    // English ones have to fill the row. Otherwise "Thank you for your order" would pass for the
    // end of a letter.
    static const Regex CLOSING(
        R"(^(?i:(?:mit|viele|beste|herzliche|liebe|schöne|freundliche|kollegiale|es)\b.*\bgr(?:ü|ue|u)(?:ß|ss)\w*|hochachtungsvoll|mit (?:vorzüglicher |ausgezeichneter )?hochachtung|)"
        R"((?:vielen|besten|herzlichen) dank|s (?:pozdravem|úctou|přátelským pozdravem)|děkuj(?:i|eme))\b|)"
        R"(^(?i:danke|(?:with )?(?:(?:kind(?:est)?|best|warm(?:est)?|many) )?(?:regards|wishes)|(?:yours )?(?:very )?(?:sincerely|faithfully|truly|respectfully)(?: yours)?|)"
        R"((?:many )?thanks|thank you|cheers|(?:signed )?(?:for and )?on behalf of)\W*$)");
    // "Mit freundlichen Grüßen Muster GmbH" in one row is not counted as a closing, since it would
    // take the name with it.
    return CLOSING.find(text) && !has_legal_form(text);
}

// "Meisterbetrieb der Innung", "Member of the Guild", "Est. 1962"
bool is_description(const std::string& text)
{
    static const Regex DESCRIPTION(
        R"(^(?i:(?:meister|fach|innungs|ausbildungs|familien)betrieb(?: (?:der|des|für|im|in|seit|nach)\b|$)|)"
        R"(mitglied\b|member of\b|öffentlich \w+er?\b|staatlich \w+er?\b|vereidigte|bestellte|zertifizierte?r?\b|)"
        R"((?:körperschaft|anstalt|stiftung) des öffentlichen rechts|(?:seit|since|est\.?|established|gegründet) \d|)"
        R"((?:regulated|licensed|insured|bonded|supervised|accredited|powered|printed|created|member) (?:and \w+ )?by\b|)"
        R"((?:fully )?(?:licensed|certified|accredited|approved|authorised|authorized|chartered|qualified) |)"
        R"(člen \w|rodinná firma|autorizovan))");
    // These words are looked for anywhere in the text, as a slogan may have them in any place.
    static const Regex SLOGAN(R"(\b(?i:you|your|yours|wir|ihnen|ihre?|euch|vás|vám|vaše)\b)");
    static const Regex SERVICES(R"(^[^\W\d]+(?:(?: [–/|-]|,) [^\W\d]+)+$)"); // "Feed - Fencing - Fuel"
    // The legal form wins over all three: "Your Home Ltd" is a company although "your" sounds like
    // a slogan.
    return !has_legal_form(text) && (DESCRIPTION.find(text) || SERVICES.find(text) || SLOGAN.find(text));
}

// Above the name of who gets a letter.
bool is_salutation(const std::string& text)
{
    // The row may hold nothing but such words, in any number: "An die Firma" and "Herrn Dr." fit,
    // "Herrn Muster" does not, because a name is in it.
    static const Regex SALUTATION(
        R"(^(?i:(?:(?:an|to|the|die|den|das|firma|fa|herrn?|frau|und|and|familie|fam|eheleute|messrs|mr|mrs|ms|miss|mx|dr|prof|)"
        R"(professor|sir|madam|vážený|vážená|vážení|pan|paní|pán|pani|manželé|p|pí)\b[ .,/&]*)+)$)");
    return SALUTATION.find(text).has_value();
}

// "Frau Erna Muster", "Mr and Mrs Doe"
bool begins_with_salutation(const std::string& text)
{
    // Something has to follow the word, so "Frau" alone does not fit; is_salutation is there for
    // that.
    static const Regex SALUTATION(
        R"(^(?i:herrn?|frau|eheleute|mr|mrs|ms|miss|messrs|vážen\w+|pan|paní|pán|pani)\b\.?.)");
    return SALUTATION.find(text) && !has_legal_form(text);
}

// "z. Hd. Herrn Muster"
bool is_attention(const std::string& text)
{
    // The second part takes a title with exactly one word behind it. "Frau Muster" is a person to
    // ask for at a company, while "Frau Erna Muster" may be the customer herself. The title has to
    // be there still, and name_in drops "Frau", so ask before that.
    static const Regex ATTENTION(
        R"(^(?i:f\.?a\.?o\b|for the attention|z\. ?hd|z\. ?h\.|zu händen|att(?:n|ention)\b|k rukám|k\. ?r\.)|)"
        R"(^(?i:herrn?|frau|mr|mrs|ms|miss|p|pí|pan|paní)\b\.? [^\W\d][\w'’-]+$)"); // "Frau Muster"
    return ATTENTION.find(text).has_value();
}

Area united(const Area& a, const Area& b)
{
    return {std::min(a.x_min, b.x_min), std::min(a.y_min, b.y_min), std::max(a.x_max, b.x_max),
            std::max(a.y_max, b.y_max)};
}

// The words of the lower phrase come behind those of the upper one, so the order of the arguments
// is the order of reading. The area has to grow along with the words to cover both rows.
Phrase joined(Phrase upper, const Phrase& lower)
{
    upper.words.insert(upper.words.end(), lower.words.begin(), lower.words.end());
    upper.area = united(upper.area, lower.area);
    return upper;
}

// The tallest word decides, so that a dash or another low word does not make the row look smaller.
// Without words it is 0.
int letter_height(const Phrase& phrase)
{
    int height = 0;
    for (const Phrase::Word& word : phrase.words)
        height = std::max(height, word.box.height());
    return height;
}

// "phG: Muster Verwaltungs GmbH"
bool is_beside_party(const std::string& text)
{
    // Most of these count at the beginning of the row only, but "phG" and "Komplementär" also
    // further behind. A legal form does not help here, as the general partner of a company has one
    // too. name_in cuts "phG:" off as a heading if a company follows, so this has to see the text
    // before that.
    static const Regex SOMEBODY_ELSE(
        R"(\b(?:Schlichtungsstelle|Verbraucherzentrale|Bundesnetzagentur|Ombudsman|Ombudsstelle|Aufsichtsbehörde)\b|^Berufshaftpflicht|)"
        R"((?i:\bphg\b|\bkomplementär|\bpers[^ ]* haft)|^(?:HR[AB]|FN|Amtsgericht|Registergericht)\b|)"
        R"(^(?i:i\. ?[av]\.|ppa\b|gez\.|vertreten durch|(?:\d\. ?)?(?:vorst(?:and|ände)|vorsitz|geschäftsführ|ansprechpartner|sachbearbeit|bearbeiter|jednatel|kontakt|contact)|c/o|p\. ?a\.|p\.? ?adr|inh\.|inhaber\b|vystavil\b|p\. ?p\.))");
    return is_attention(text) || SOMEBODY_ELSE.find(text);
}

// But "The Kiosk @ The Old Mill" has none.
bool has_mail_address(const std::string& text)
{
    static const Regex MAIL(R"(@(?! [[:upper:]]))");
    return MAIL.find(text).has_value();
}

// Many reasons to refuse and few to accept: what is left over when no test objects is taken for a
// name.
bool is_name(const Phrase& phrase)
{
    // DEPARTMENT has to fill the row, so "Werkstatt" is refused but "Werkstatt Huber" is not; a
    // numbered department is known by its beginning. ENDS_OPEN is for rows like "Rechnung an",
    // whose name comes later. DATE also refuses what begins with a digit, except an ordinal before
    // two capitalised words, as in "1. Wiener Ruderclub". SENTENCE is case-sensitive on purpose:
    // with capitals, "Will" and "May" are left to be names.
    static const Regex ENDS_OPEN(R"(^(?i:.*\b(?:an|to))\W*$)"),
        NUMBERED_DEPARTMENT(
            R"(^(?i:(?:fach|geschäfts)bereich|fachdienst|sachgebiet|dezernat|referat|abteilung|abt\.|odbor|oddělení|úsek|dept\.?)\b)"),
        DEPARTMENT(
            R"(^(?i:(?:the )?(?:(?:hon|honorary|deputy|acting|general|managing|finance|company|club|parish|town|estates?|practice|school|church|surgery|office|facilities|site|property|business|chief|executive|head|senior|vice|catering|bar|events?)\b[ .-]*)*)"
            R"((?:trustees?|treasurer|secretary|clerk|managers?|directors?|owners?|proprietors?|proprietress|occupiers?|head ?teacher|headmaster|headmistress|principal|bursar|governors|governing body|wardens?|churchwardens?|)"
            R"(chair(?:man|woman|person)?|president|captain|committee|executors?|landlord|landlady|licensee|office|vicar|rector|minister|matron|provost|registrar|librarian|curator|administrator|superintendent|pastor|)"
            R"(board(?: of (?:management|governors|directors|trustees))?)|)"
            R"((?:(?:an )?(?:der|die|den|das) )?(?:vorstand|direktion|direktor(?:in)?|geschäftsführung|geschäftsleitung|schulleitung|schulleiter(?:in)?|leitung|heimleitung|kassierer?(?:in)?|kassenwart(?:in)?|schatzmeister(?:in)?|rezeption|pfarrkanzlei|pfarrbüro|)"
            R"((?:ober)?bürgermeister(?:in)?|magistrat|gemeindevorstand|kämmerei|stadtkasse|gemeindekasse|kirchenvorstand|pfarrgemeinderat|obmann|obfrau|präsident(?:in)?)|)"
            R"(ředitel(?:ka|ství)?|starost(?:a|ka)|vedení|předsed(?:a|kyně)|výbor|)"
            R"((?:the )?accounts? (?:payable|dept|department|office)|accounting|accounts|finance(?: dept| department| team)?|purchas(?:e|ing)(?: ledger| department)?|)"
            R"((?:kreditoren|finanz|lohn|debitoren)?buchhaltung|rechnungs(?:prüfung|eingang|stelle|wesen)|einkauf|rechnungswesen|verwaltung|sekretariat|poststelle|zentrale|geschäftsstelle|hauptsitz|firmensitz|hauptverwaltung|niederlassung|filiale|betriebsstätte|werkstatt|büro|)"
            R"((?:head|registered|main|branch|sales) office|showroom|workshop|provozovna|sídlo|pobočka|kancelář|)"
            R"(účtárna|fakturace|ekonomick(?:é|ý) (?:oddělení|úsek)|finanční odbor|podatelna|sekretariát)\W*$)"),
        TITLE_ALONE(R"(^(?i:(?:mag|dr|prof|dipl|ing)[. ]*)+$|^(?i:unterschrift|signature|podpis)\b)"),
        OTHER_VALUE(R"(\w: ?[^ ]*\d)"), // "Meter: 7GMT0041"
        OFFICE(R"(^[^:]{3,}: )"),       // "Der Kassenwart: Hans Muster"
        DATE(
            R"(^(?i:jan|feb|mar|apr|ma[iy]|jun|jul|aug|sep|o[ck]t|nov|de[cz])[a-z]*\.? \d|^\d(?!(?:\.|st|nd|rd|th) [[:upper:]][^\W\d]* [[:upper:]]))"),
        SENTENCE(
            R"(\b(?:ist|sind|können|kann|werden|wird|wurden?|haben|hat|bitte|is|are|will|may|must|have|has|please|můžete|prosím|prosíme|uhraďte|zaplaťte|jsou|bude)\b)");
    static const Regex MONEY(R"(\b(?:EUR|Kč|DPH|MwSt|USt|VAT|(?i:netto|brutto))\b|€)"),
        DAY(R"(\b\d\d?[./]\d\d?[./]\d{2,4}\b)"),
        COUNTRY(
            R"(^(?i:united (?:kingdom|states(?: of america)?)|usa|uk|england|scotland|wales|northern ireland|(?:republic of )?ireland|éire|deutschland|germany|österreich|austria|schweiz|switzerland|česk[áé] republika|czech republic|czechia|česko|slovensko|slovakia|slovenská republika|italia|italien|italy|france|frankreich|nederland|niederlande|netherlands|polska|polen|poland)$)");
    const std::string text = phrase.text();
    // At least half digits is too many: "4711 Bar" has 4 of 8 and fails. An empty text fails as
    // well, since 0 is not less than 0.
    const auto digits = std::ranges::count_if(text, [](char c) { return c >= '0' && c <= '9'; });
    // A legal form lifts the tests for money, days, towns, dates and offices, but none of the
    // others. So "24 Hours" is refused for its first digit, and "24 Hours Ltd" is accepted. At the
    // end, at least one word needs letters and more than one byte, which refuses loose signs and
    // initials.
    return text.size() <= LONGEST_NAME && 2 * digits < std::ssize(text) && !text.ends_with(':') &&
           !is_salutation(text) && !is_closing(text) && !ENDS_OPEN.find(text) && !DEPARTMENT.find(text) &&
           !NUMBERED_DEPARTMENT.find(text) && !is_beside_party(text) && !TITLE_ALONE.find(text) &&
           !OTHER_VALUE.find(text) && !COUNTRY.find(text) &&
           (has_legal_form(text) || (!MONEY.find(text) && !DAY.find(text) && !is_town(text) &&
                                     !DATE.find(text) && !OFFICE.find(text))) &&
           !SENTENCE.find(text) && !(begins_with_legal_form(text) && phrase.words.size() == 1) &&
           !has_mail_address(text) && !text.starts_with("www.") && !is_title(phrase) &&
           !is_description(text) && std::ranges::any_of(phrase.words, [](const Phrase::Word& word) {
               return has_letters(word.plain) && word.plain.size() > 1;
           });
}

// As only the sender's own details do.
bool tells_contact(const std::string& text)
{
    // Numbers with a country code or in the American form count anywhere. Plain groups such as
    // "123 456 789" have to fill the row, as amounts and customer numbers look the same.
    // "Geschäftsführer" does not count behind "Herrn", "Frau" or "den", where a letter is
    // addressed to him.
    static const Regex CONTACT(
        R"(@(?! [[:upper:]])|www\.|\b(?:[Tt]el|TEL|[[:alpha:]]*telefon|[Hh]otline|[Mm]ob(?=\.)|Phone|Telephone|Ph(?!\. ?D)|Fon|Telefon|Fax|Mobil|IBAN|BIC|HR[AB]|FN|Amtsgericht|Registergericht|Firmenbuch\w*|Handelsregister\w*|Rejstříkový|(?<!errn )(?<!Frau )(?<!den )Geschäftsführ(?:er(?:in)?\b|ung:)|Registered|Zapsan\w*)\b|)"
        R"(\+\d\d[ (]*\d{2}|\(\d{3}\) \d{3}|(?<![\w/-])\d{3}[-.]\d{3}[-.]\d{4}\b|)"
        R"(^(?:T|P|M|F|Tel)?[.: ]*\(?0[\d ]{1,6}\)?(?: ?[/–-] ?| )\d[\d –-]{4,}$|^\d{3} \d{3} \d{3}$)");
    return CONTACT.find(text).has_value();
}

bool is_bank(const std::string& text)
{
    // Long words count inside of others too, the short names at the end just as whole words, since
    // a few letters turn up by chance. A title at the beginning means a person.
    static const Regex BANK("^(?!(?:dr|mr|mrs|ms|miss|prof|mag|ing)\\b).*(?:bank|sparkasse|sporitelna|"
                            "raiffeisen(?!-?(?:lagerhaus|markt|waren))|barclays|lloyds|" // but "Dr Marchbank"
                            "hsbc|natwest|csob|building society|credit "
                            "union|paypal|\\b(?:aib|p?tsb|santander|monzo|revolut|n26|bawag|moneta)\\b)");
    return BANK.find(ascii_lower(to_ascii(text))).has_value();
}

bool is_street(const std::string& text)
{
    // The number may stand behind the name, "Hauptstraße 12a", or before it, "12 Mill Lane", or be
    // written out, "Two Harbour Place". The last part needs no number and finds a word like "road"
    // or "Postfach" anywhere.
    static const Regex STREET(
        R"([^\W\d]\.?,? ?\d+ ?[a-zA-Z]?(?: ?[-–/+] ?\d+ ?[a-zA-Z]?)*$|^\d+[a-zA-Z]?(?:[-–/]\d+)? (?:[^\W\d]|\d+(?:st|nd|rd|th)\b)|)"
        R"(^(?i:one|two|three|four|five|ten) (?:[^\W\d]+ )+(?i:place|plaza|square|center|centre|court|way|park|tower|drive)$|)"
        R"((?i:\b(?:road|street|lane|avenue|drive|close|mews|quay|boulevard|p\.? ?o\.? box|postfach|unit|suite)\b))");
    // "12 March 2024" would otherwise be house number 12.
    static const Regex DATE(
        R"(^\d\d?(?:\.|st|nd|rd|th)? (?i:jan|feb|mar|mär|apr|ma[iy]|jun|jul|aug|sep|o[ck]t|nov|de[cz])[a-z]*\.? \d)");
    // "Mill Lane Nurseries" is named after one.
    static const Regex NAMED_AFTER(
        R"(^\D*\b(?i:road|street|lane|avenue|drive|close|mews|quay|boulevard)\b (\D+)$)");
    // Matches only without any digit in the text, so with a house number it stays a street. The
    // group is what stands behind the word for the street.
    const auto named = NAMED_AFTER.search(text);
    const std::string behind(named ? *named->group(1) : std::string_view());
    // "VFW Post 2210"
    static const Regex BRANCH(
        R"(\b(?:Post|Local|Lodge|Troop|Pack|District|Chapter|Council|Squadron|Company) \d+$)");
    // Just the part behind is asked for a trade: "Mill Lane Bakery" is a business because of
    // "Bakery". The whole text would not do, since "Church Street North" has a "church" in it and
    // is still a street.
    return STREET.find(text) && !DATE.find(text) && !BRANCH.find(text) &&
           !(named && (has_legal_form(text) || is_somebody(behind)));
}

bool is_american_town(const std::string& text)
{
    // The state has to stand right before the code, and the code at the end. The abbreviations are
    // case-sensitive, or the word "in" before five digits would be Indiana.
    static const Regex STATE_AND_CODE(
        R"(\b(?:Alabama|Alaska|Arizona|Arkansas|California|Colorado|Connecticut|Delaware|Florida|Georgia|Hawaii|Idaho|Illinois|Indiana|Iowa|Kansas|Kentucky|Louisiana|Maine|Maryland|Massachusetts|Michigan|Minnesota|Mississippi|Missouri|Montana|Nebraska|Nevada|)"
        R"(New (?:Hampshire|Jersey|Mexico|York)|(?:North|South) (?:Carolina|Dakota)|Ohio|Oklahoma|Oregon|Pennsylvania|Rhode Island|Tennessee|Texas|Utah|Vermont|Virginia|Washington|West Virginia|Wisconsin|Wyoming|)"
        R"(A[KLRZ]|C[AOT]|D[CE]|FL|GA|HI|I[ADLN]|K[SY]|LA|M[ADEINOST]|N[CDEHJMVY]|O[HKR]|PA|RI|S[CD]|T[NX]|UT|V[AT]|W[AIVY]) \d{5}(?:-\d{4})?$)");
    return STATE_AND_CODE.find(text).has_value();
}

bool is_town(const std::string& text)
{
    // A code in front needs a word behind it that does not begin with three small letters, so
    // "2500 pieces" is not a town. British, Canadian and Australian codes are looked for at the
    // end instead. An Irish or British county such as "Co. Cork" fits without a code.
    static const Regex TOWN(
        R"(^(?:(?:A|AT|B|BE|CH|CZ|D|DE|DK|E|ES|F|FL|FR|GB|H|HR|HU|I|IE|IT|L|LI|LU|N|NL|NO|P|PL|PT|S|SE|SI|SK)[- ]{1,3})?(?:\d{4,5}|\d{3} \d\d|\d\d-\d{3}|\d{4} ?[A-Z]{2}) (?![[:lower:]]{3})[^\W\d][^\d:]*(?: \d{1,2})?(?:[-–][^\d]*)?$|)"
        R"(\b[A-Z]{1,2}\d[A-Z\d]? \d[A-Z]{2}$|\b[A-Z]\d[\dW] [A-Z\d]{4}$|)"
        R"(^Co\.? [A-Z][a-z]+$|^[^\W\d].*\b(?:NSW|VIC|QLD|SA|WA|TAS|ACT|NT),? \d{4}$|\b[A-Z]{2},? [A-Z]\d[A-Z] ?\d[A-Z]\d$)");
    return TOWN.find(text) || is_american_town(text);
}

// Cuts away what leads to the name and what follows it, in several steps that each leave at least
// one word. The phrase must have a word to begin with, as a loop below counts down from size() -
// 1. The result need not be a name; is_name tells that.
Phrase name_in(Phrase phrase)
{
    // BEFORE is clear enough to be cut off before any name. TO and PAYMENT are weaker and need a
    // company behind them, since "An" may belong to the name and a sentence about paying may end
    // in anything. BEHIND and NAME_GOES_ON look at the text after the legal form.
    static const Regex BEFORE(
        R"(^(?i:.*\b(?:payable to|on behalf of|im auftrag(?: von| der)?|im namen(?: von| der)?|pay to|remit to|(?:cheque|check)s? to|laute(?:nd|t) auf|zu ?gunsten(?: von| der)?|in favou?r of|ve prospěch|trading (?:name|style) of|(?:division|subsidiary|brand|part) of|(?:überweisung|zahlung)(?:en)?(?: bitte)? an|payments? to|(?:ausschließlich|nur|only|exclusively|solely) (?:an|to)|výhradně)(?: die| the)?|herrn?|frau|společnost|©(?: ?\d{4})?)\W*$)"),
        TO(R"(^(?i:an|to)\W*$)"), // but "An Post"
        TO_THE(R"(^An (?:die|den|das)$)"), OPENS(R"(^[(&+"'„“‚‘]$)"),
        TITLE(R"(^(?i:firma|fa\.|(?:mr|mrs|ms|miss)\.?)$)"), // but "Fa. Muster", "Mr & Mrs Doe"
        PAYMENT(
            R"(^(?i:.*\b(?:pay\w*|transfer\w*|remit\w*|cheques?|checks?|eft|bacs|überweis\w*|zahl\w*|lastschrift\w*|einzug\w*|plat\w*|uhra\w*|úhrad\w*|převod\w*)\b.*\b(?:to|by|an|auf|von|durch|pro|společnosti|firmě|prospěch)(?: the| die| den)?)$)"),
        BEHIND(R"(^\W*(?:(?:\w+ )?(?:[Aa]ccount|[Kk]onto|účet)\b|[.,;:(·|–-]|[^\W\dA-Z]|.*\d))"),
        NAME_GOES_ON(R"(^\W*(?:&|und\b|and\b)|^\W+)" + LEGAL_FORM); // "Muster Company, Inc."
    static const Regex OPERATED(
        R"(\b(?i:(?:betrieb|marke|unternehmen|geschäftsbereich|bereich|projekt|service|angebot|(?:zweig)?niederlassung) (?:de[rs]|von)|)"
        R"((?:betrieben|geführt) (?:von|durch)(?: de[rm])?|(?:operated|run|owned|managed) by|brand of|provozuje|provozovatel(?:em je)?|značka)\W*$)"),
        ARTICLE("^(?:die|der|den|dem|the)$"), // "an die Muster GmbH"
        ACCOUNT(R"(^[A-Z]{2,}[-/]?\d{2,}$)"); // of the customer, before his name
    phrase = without_sentence(std::move(phrase));
    // A bracket, a quotation mark or "&" in front may belong to the name and stays.
    while (phrase.words.size() > 1 && phrase.words[0].plain.empty() && !OPENS.find(phrase.words[0].box.text))
        phrase = phrase.cut_off(1); // "· Familie Muster"
    // Cuts before a company, at the shortest beginning that fits: "Eine Marke der Muster GmbH"
    // leaves "Muster GmbH". An article or a customer number counts as the first word only, so
    // "KD-4711 Muster GmbH" loses its number.
    for (std::size_t i = 1; i < phrase.words.size(); ++i) {
        Phrase rest = phrase;
        Phrase name = rest.cut_off(i);
        if (has_legal_form(name.text()) && !has_legal_form(rest.text()) &&
            (OPERATED.find(rest.text()) ||
             (i == 1 &&
              (ARTICLE.find(rest.text()) || (ACCOUNT.find(rest.text()) && name.words.size() > 1))))) {
            phrase = name;
            // Starts again at 1 with the shorter phrase, as another such beginning may follow. It
            // ends because each cut takes at least one word.
            i = 0;
        }
    }
    // Counts down so that the longest beginning is cut: if two of these expressions follow each
    // other, the name stands behind the second one. There is one cut at most.
    for (std::size_t i = phrase.words.size() - 1; i > 0; --i) {
        Phrase rest = phrase;
        Phrase name = rest.cut_off(i);
        // A title goes only if at least two words are left and the first is not "&" or "and". "Mr
        // John Doe" becomes "John Doe", while "Fa. Muster" and "Mr & Mrs Doe" stay whole.
        if (BEFORE.find(rest.text()) || TO_THE.find(rest.text()) ||
            (TITLE.find(rest.text()) && name.words.size() > 1 && !name.words[0].plain.empty() &&
             name.words[0].plain != "and") ||
            (PAYMENT.find(rest.text()) && has_legal_form(name.text())) ||
            (TO.find(rest.text()) && has_legal_form(name.text()))) {
            phrase = name;
            break;
        }
    }
    const std::string text = phrase.text();
    if (auto form = legal_form(text)) {
        const std::string behind = text.substr(form->end);
        // "Muster GmbH Konto 4711" is cut back to "Muster GmbH", but "Muster GmbH Wien" stays, as
        // a capitalised word without digits may be part of the name. form->end remains valid
        // during the loop because words are dropped at the end only.
        if (BEHIND.find(behind) && !NAME_GOES_ON.find(behind))
            while (phrase.words.size() > 1 && phrase.text().size() > form->end)
                phrase.cut_off(phrase.words.size() - 1);
    }
    // Loose signs at the end go, but a full stop may belong to an abbreviation, and a closing
    // bracket to one that was opened within the name.
    while (phrase.words.size() > 1 && phrase.words.back().plain.empty() &&
           phrase.words.back().box.text != "." && phrase.words.back().box.text != ")")
        phrase.cut_off(phrase.words.size() - 1);
    return phrase;
}

// For comparing names, not for showing them: case, accents, blanks and punctuation do not matter.
// "Müller & Söhne" and "Mueller & Soehne" both give "mullersohne".
std::string name_key(const std::string& text)
{
    std::string key = ascii_lower(to_ascii(text));
    std::erase_if(key, [](char c) { return (c < 'a' || c > 'z') && (c < '0' || c > '9'); });
    // Also shortens where no umlaut is meant, "Bauer" to "baur". That does no harm as long as both
    // sides of a comparison are keys.
    for (const char* umlaut : {"ae", "oe", "ue"})
        key = replace_all(key, umlaut, std::string(1, umlaut[0]));
    return key;
}

}
