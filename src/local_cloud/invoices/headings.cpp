/*
 * Tells whether a phrase begins with a heading for one of the parties or places of an invoice, in
 * English, German or Czech, and how many words it takes. heading_in gathers the words up to a
 * colon or the end of the phrase, in their plain form, and compares them as a whole with patterns,
 * most of them built by heading_of. The result is a common label such as "customer", whatever the
 * page calls it, or an empty Heading.
 */
#include "local_cloud/invoices/headings.h"

#include "tarvik/text/regex.h"

namespace tarvik::local_cloud {
namespace {

// Once the text is longer than this, heading_in stops gathering.
constexpr std::size_t LONGEST = 60; // letters; more are a sentence

// Any of the words with articles and the like around them, without accents: "Jméno a adresa odběratele",
// "Customer / bill payer".
Regex heading_of(const std::string& words)
{
    // The group is needed because the words are alternatives, and the pattern around them must
    // hold for each. It is bound at both ends, so one foreign word spoils the match: "customer
    // address" is a heading, "customer service hours" is not.
    const std::string any = "(?:" + words + ")";
    return Regex("^(?:(?:an|fur|to|for|pro|the|your|our|main|ihre?|unsere?|der|die|den|das|vase?|nase?|nas|"
                 "udaje|adresa|jmeno|nazev|"
                 "name|anschrift|adresse|details|address|und|and|a|o|of) )*" +
                 any + "(?: (?:" + any +
                 "|address|details?|information|info|name|data|daten|angaben|adresse|anschrift|adresa|udaje|"
                 "jmeno|nazev|and|und|oder|or|a|nebo))*$");
}

}

Heading heading_in(const Phrase& phrase)
{
    // As with the other patterns here, the words must be in small letters without accents, since
    // they are compared with the plain form. Being static, they are built once, at the first call.
    static const Regex CUSTOMER = heading_of(
        R"((?:bill ?)?pay[eo]r|customer|client|buyer|purchaser|debtor|tenant|lessee|licensee|hirer|renter|homeowner|subscriber|policy ?holder|guarantor|applicant|permittee|taxpayer|ratepayer|exhibitor|advertiser|)"
        R"((?:pet|vehicle|property|animal|home) owner|responsible (?:party|person)|(?:invoice|bill) recipient|addressee|who (?:s |is )?(?:paying|pays)|booked by|ordered by|)"
        R"((?:bill|billed|billing|invoice|invoiced|charges?|charged|all charges|bill charges|sold|statement|send (?:the )?(?:invoice|bill)|fees|provided|supplied|prepared|issued|addressed|rendered|work (?:done|performed|carried out)|services (?:provided|rendered)) (?:to|for)|)"
        R"((?:on |for the |in )?account (?:of|with)|(?:ihre|your|vase) (?:daten|details|anschrift|adresse|address|adresa|udaje)|)"
        R"(kunde|kundin|(?:erwerb|abnehm|bezieh|bestell|kauf|miet|pacht|zahl|schuldn|auftraggeb|antragstell|eigentum|wohnungseigentum|halt|tierhalt|fahrzeughalt|tierbesitz|patientenbesitz)er(?:in)?|inserent(?:in)?|)"
        R"((?:kunden|faktura|rechnungs)(?:daten|adresse|anschrift|empfanger|empfangerin|adressat|adressatin)|(?:versicherungs|leasing|lizenz|leistungs|darlehens)nehmer(?:in)?|)"
        R"((?:zahlungs|gebuhren|abgabe|abgaben|beitrags|kosten|steuer)(?:pflichtiger?|schuldner|schuldnerin|trager)|debitor|bauherr(?:in|schaft)?|mandant(?:in)?|klient(?:in|ka)?|)"
        R"((?:rechnung|faktura|berechnet|verrechnet|fakturiert|abgerechnet|rechnung geht|ausgestellt) (?:an|fur)|)"
        R"(odberatele?|zakazni[kc][aei]?|kupujici(?:ho)?|objedna(?:va)?tele?|objednavajici|platc[ei]|platce poplatku|platici|najemce|stavebnik|investor|poplatnik|dluznik|pojistnik|zadatele?|inzerent|)"
        R"(komu|pro koho|odebira|kupuje|plati|objednava|kdo (?:plati|kupuje|objednava)|(?:komu|pro koho) (?:fakturujeme|uctujeme|vystavujeme|vystaveno)|(?:fakturujeme|uctujeme|fakturovano|vystaveno) (?:komu|pro|na|vam|pro koho)|)"
        R"(prijemce (?:faktury|dokladu|sluzby|plneni))");
    // Those who receive a service need not be the ones who pay. They are kept apart from the
    // customers and get a label of their own: "pet owner" is a customer, but "owner" alone belongs
    // here.
    static const Regex SERVED = heading_of(
        R"(guest|patient|member|student|pupil|attendee|participant|owner|gast|patientin|mitglied|teilnehmer(?:in)?|bewohner(?:in)?|versicherte[rn]?|)"
        R"(pacient(?:ka)?|host|ucastnik|majitel|vlastnik|uzivatel)");
    static const Regex VENDOR = heading_of(
        R"(seller|vendor|supplier|contractor|(?:service )?provider|landlord|lessor|licensor|payee|biller|merchant|about us|who (?:s |is )?billing|)"
        R"((?:our|unsere|nase) (?:details|address|company|business|daten|anschrift|adresse|udaje|adresa)|)"
        R"((?:issued|invoiced|billed|provided|sold|supplied) by|(?:invoice|bill) from|)"
        R"(lieferant(?:in)?|(?:verkauf|rechnungsleg|rechnungsstell|rechnungsausstell|auftragnehm|vermiet|verpacht|leistungserbring|unternehm|dienstleist|leasinggeb|lizenzgeb|glaubig)er(?:in)?|)"
        R"(leistender unternehmer|(?:rechnung|ausgestellt) von|)"
        R"(dodavatele?|prodavajici(?:ho)?|prodejce|pronajimatele?|zhotovitele?|poskytovatele?|vystavitele?|fakturujici|od koho|dodava|prodava|vystavuje|)"
        R"(kdo (?:vystavuje|fakturuje|prodava|uctuje|dodava))");
    static const Regex DELIVERY = heading_of(
        R"(shipper|consignee|consignor|consigned to|(?:ship|shipped|collected|collect|pick ?up|picked up) from|)"
        R"((?:delivery|shipping|collection|installation|property|premises|job|project|event|venue) (?:address|location|site)|)"
        R"((?:liefer|waren|objekt|montage|installations|leistungs|baustellen|einsatz|versand)(?:adresse|anschrift|empfanger|ort|stelle)|mietobjekt|)"
        R"(odesilatel|misto (?:instalace|montaze|odberu|realizace|akce|urceni|stavby)|adresa (?:dodani|instalace|objektu|stavby|mista))");
    // These are compared as they stand, without the articles and additions that heading_of allows.
    static const Regex PAID(
        R"(^(?:please )?(?:pay|remit|mail|send|make)(?: (?:all )?(?:cheques?|checks?|payments?|remittances?))?(?: payable)? to$)"),
        RECIPIENT("^(?:empfanger(?:in)?|recipient|prijemce|account)$"), // of the invoice, or of money
        FEMALE("^(?:in|innen|r)$");                                     // "Kund:in", "Auftraggeber*in"
    std::string text;
    std::size_t length = 0;
    bool has_colon = false;
    // The words are counted as they are read, so length ends up as the number of words in the
    // heading, its colon included.
    while (length < phrase.words.size() && !has_colon && text.size() <= LONGEST) {
        const Phrase::Word& word = phrase.words[length++];
        // A colon with a word right behind it is inside a word, as in "Kund:in", and doesn't end
        // the heading.
        const bool goes_on = length < phrase.words.size() && phrase.words[length].touches_last;
        has_colon = word.box.text.ends_with(':') && !goes_on;
        // Signs have no plain form: they count in length but leave no trace in the text, so
        // "Customer / bill payer" is compared as "customer bill payer" with a length of 4. A
        // female ending that touches its word is joined without a blank: "kund" and "in" make
        // "kundin".
        if (!word.plain.empty())
            text += (text.empty() || (word.touches_last && FEMALE.find(word.plain)) ? "" : " ") + word.plain;
    }
    // Words are left over without a colon, so the text grew too long for a heading. After a colon,
    // more words are welcome: "Customer: Smith" gives a length of 1, and the rest is the value.
    if (length < phrase.words.size() && !has_colon)
        return {};
    // The first pattern that fits wins.
    for (const auto& [heading, label] : {std::pair(&VENDOR, "supplier"), std::pair(&CUSTOMER, "customer"),
                                         std::pair(&DELIVERY, "deliver to"), std::pair(&PAID, "payable to")})
        if (heading->find(text))
            return {label, length};
    // Tried last, since these words say less: "invoice recipient" is already found as a customer,
    // while a bare "recipient" may also be whoever gets the money.
    return SERVED.find(text) || RECIPIENT.find(text) ? Heading{SERVED_PERSON, length} : Heading();
}

}
