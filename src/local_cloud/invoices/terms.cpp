/*
 * Finds when an invoice was issued, when its goods or work were supplied and when it must be paid,
 * from the wording around each date. While being built, `Dates` goes through the paragraphs and
 * collects dates with a role and a rank of sureness, and payment terms by sentence. `fill` then
 * chooses among them: the date of issue first, since the window for due dates, the year of short
 * dates and the end of a term all depend on it. Dates that contradict each other with equal
 * sureness mostly leave a field empty rather than guessed. Labels are matched as `plain` returns
 * them, so the patterns for them are in lower case and without accents.
 */
#include "local_cloud/invoices/terms.h"

#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <optional>
#include <tuple>
#include <utility>

namespace tarvik::local_cloud {
namespace {

// The role decides which field a date may fill. An `event` is only a fallback for the tax date,
// and a `payment` one only for the due date.
enum class Role
{
    // With a high sureness this is a finding too: it keeps a date that surely belongs to something
    // else from being tried with weaker rules.
    none,
    issue,
    due,
    event,   // a day on which something was done
    payment, // "Payment date", which may also tell when it was paid
    tax
};

// What a text says about the date behind it, and how surely. That it is another date may be sure, too.
struct Meaning
{
    Role role = Role::none;
    // It lies below every rank, so `sureness >= 0` asks whether a label said anything at all.
    int sureness = -1; // it says nothing
};

// No calendar day is 0, so it can share a field with real days. `month_in` relies on this value
// when it finds no day number.
constexpr int LAST_DAY = 0;               // of a month
constexpr int LONGEST_TERM = 12;          // in months: what is due later is a retention, a service or misread
constexpr std::size_t WORDS_OF_LABEL = 5; // at most, with its signs
constexpr int OTHER_SIDE =
    20; // so far from a date is what stands on the other side of the page, in its heights
// What seems to be a date of another year is a number, or a birthday.
constexpr int FIRST_YEAR = 1990, LAST_YEAR = 2050;
// Ranks from weakest to surest. They are compared with < and >, and `best` drops the weaker ones,
// so a new rank must be put in at its right place in this order.
constexpr int LONE_DATE = 0, DATE_ALONE = 1, PLACE_AND_DATE = 2, INVOICE_OF_DATE = 3, NAMED_DATE = 4;

// What was done for the customer, as participles.
const std::string DONE_IN_GERMAN =
    "(?:(?:durch|aus)gefuhrt|erbracht|geleistet|(?:aus|an)?geliefert|ubergeben|abgeschlossen|fertiggestellt|"
    "(?:de)?montiert|installiert|eingebaut|aufgestellt|verlegt|repariert|gereinigt|gewartet|abgeholt|"
    "zugestellt|abgehalten|untersucht|behandelt|operiert|geimpft|beraten|begutachtet|besichtigt|vermessen|"
    "gefahren|befordert|transportiert|umgezogen|gespielt|aufgetreten|fotografiert|gefilmt|gedreht|"
    "unterrichtet|"
    "geschult|gedolmetscht|ubersetzt|gemaht|geschnitten|gefallt|gepflanzt|gestrichen|lackiert|tapeziert|"
    "verputzt|"
    "gemauert|betoniert|gebohrt|gefliest|gedeckt|ausgetauscht|getauscht|gewechselt|erneuert|instandgesetzt|"
    "behoben|"
    "angeschlossen|entsorgt|geleert|entleert|geraumt|gestreut|gewaschen|gekehrt|serviert|bewirtet)";
// Kept as strings, not as patterns, because they are built into several larger ones. The German
// part is also used alone, for sentences with the verb behind the date.
const std::string DONE =
    "(?:" + DONE_IN_GERMAN +
    "|carried out|performed|completed|delivered|supplied|provided|done|fitted|installed|repaired|serviced|"
    "cleaned|took place|examined|treated|attended|inspected|photographed|filmed|played|painted|planted|towed|"
    "moved|emptied|replaced|tested|taught|translated|catered|"
    "(?:proved|dod|pred|dokonc|doruc|uskutecn|nainstalov|namontov|oprav|osetr|vysetr|vymen|uklid|uklizen|"
    "vycist|"
    "odvez|preprav|prelozen|vymalov)[ae]n[aoyeiu]u?|probehl[aoiy])";

// Tells whether a sentence is about paying at all. Both a date behind "by" and a period such as
// "30 days" count only if this matches.
const Regex& payment()
{
    // Compiled once, at the first call, like the other static patterns here.
    static const Regex WORDS(
        R"(zahl(?!ung(?:sart|seingang))|uberweis|erbitte|erbeten|poukaz|let (?:us|me) have|begleich|ausgleich|netto|ohne abzug|fallig|abbuch|buchen|)"
        R"(einzug|einzieh|ziehen .*\bein\b|(?:be|is) charged|strhn|inkas|belaste|lastschrift|\bgeld|splatn|uhrad|zapla[ct]|platb|\bpay|\bdue\b|\bnett?\b|\bterms|remit|settle|transfer|gleichen|)"
        R"(debit|collect|anweis|teilbetr|\braten\b|instal+ment|konto\b|(?:from|of|after) (?:the )?(?:date of (?:the |this )?)?(?:invoice|bill)\b|)"
        R"((?:ab|nach) rechnung|od(?:e dne)? (?:data )?vystaveni|\baccount\b|\bucet\b)");
    return WORDS;
}

// Reads the text in front of a date, or a label beside or above it. Many labels match several
// patterns, so the order of the checks below is what decides: "date and tax point" also has the
// words of a tax date, but is found as the date of issue first.
Meaning meaning_of(const std::string& label)
{
    static const Regex PAID(
        R"((?<!be )\bpaid|bezahlt|gezahlt|beglichen|(?:uhrazen|zaplacen)(?!i)|received|erhalten|eingegangen|\bnext\b|reading)"),
        OTHER_DUE( // "MOT due 14 March 2027"
            R"(\b(?:mot|service|inspection|booster|vaccinations?|calibration|maintenance|check-?up|hu|au|hu\W+au|tuv|wartung|prufung|hauptuntersuchung|impfung|auffrischung|eichung|inspektion|)"
            R"(revize|kontrola|ockovani|preockovani|stk|prohlidka)\W+(?:(?:is|will be|again|wieder|ist|wird|date)\W+)*(?:due|fallig|splatn))"),
        BIRTH(
            R"(\b(?:geb|geboren|geburtsdatum|born|dob|d\.o\.b|date of birth|nar|narozen\w?|datum narozeni)\W*(?:(?:am|on|dne)\W*)?$)"),
        PLANNED(R"(expected|estimated|requested|planned|voraussichtl|wunsch|geplant|predpoklad|pozadovan)"),
        DUE_UNTIL( // whatever the sentence told before
            R"(\b(?:zahlbar|fallig|payable|splatn[aeyo]) (?:bis|bis zum|am|by|on|do|dne)\W*$)"),
        DUE(R"(\bdue\b|\bdeadline\b|fallig|zahlbar|zahlungs(?:ziel|termin|frist)|zahl(?:termin|bar)|zu zahlen|zu begleichen|zahlungseingang|splatn|splatit|)"
            R"(uhradi?te?\b|(?:zahlung|zahlen|uberweisen|begleichen|abzug)\W(?:[a-z]+\W+)?(?:bis|spatestens)\W*$|zaplat\w*.* (?:do|nejpozdeji|dne)\W*$|to be paid|settlement|)"
            R"((?:uhrad[aey]|platb[ay]|zaplaceni) do\W*$|termin (?:uhrady|platby)|\bsplat\b|(?:datum|den) spl\b|inkas\w* dne|inkasovan|)"
            R"((?:pay(?:able|ment)?|paid|remit|funds)\b[^.]* (?:by|on|before|until|deadline|no later(?: than)?)\W*$|\bvaluta\b|)"
            R"((?:last|latest) (?:payment date|date for payment)|(?:collection|direct debit) date|letzter zahlungstag|)"
            R"((?:einzug|abbuchung|lastschrift|abgebucht) (?:am|zum|per)\W*$|buchen wir|)"
            R"(^\W*(?:(?:zaplatit )?do kdy(?: zaplatit)?|kdy zaplatit|nejpozdeji|bis wann|spatestens|when to pay|no later than|at the latest)\W*$)"),
        TAX(R"((?:leistungs|liefer|ausfuhrungs|versand|einsatz|arbeits|veranstaltungs|behandlungs|untersuchungs|montage|reparatur|wartungs|service|)"
            R"(abhol|ubergabe|zustell)\W?(?:datum|dat|tag|zeitpunkt)|\blief\W*datum|)"
            R"((?:datum|tag|zeitpunkt)\W(?:der )?(?:leistung|lieferung|ausfuhrung)|tax ?(?:p(?:oin)?t|date)|)"
            R"((?:supply|service|delivery|work|job|event|visit|treatment|installation|repair|fitting|pick-?up|completion|performance|ship(?:ping|ment)?) date|(?:date|time) (?:of )?(?:supply|supplied|services?|delivery|work|visit|event|treatment|repair|installation|comple|performance)|)"
            R"(^\W*(?:(?:work|service|job)s?\W)?(?:delivered|supplied|performed|completed|carried out|done)(?: on)?\W*$|)"
            R"(\bd\W?u\W?z\W?p\b|\buzp\b|zdan|uskut|\busk\b|\bzd\W+pl|(?:datum|den) (?:plneni|dodani|dodavky|poskytnuti|provedeni)|^\W*plneni (?:ke )?dn[ei]|^\W*(?:datum )?plneni\W*$|)"
            R"(lieferschein\b.*\bv(?:om)?\W*$|^\W*(?:(?:(?:an|aus)?lieferung|leistung|ausfuhrung|montage|arbeiten|leistungserbringung|zustellung|abnahme|geliefert|ausgefuhrt|durchgefuhrt|erbracht)\W*(?:(?:und|oder)\W)?){1,2})"
            R"((?:erbracht |erfolgt |ausgefuhrt |durchgefuhrt )?(?:am|vom)?\W*$)"),
        DONE_THEN("^\\W*(?:[a-z]+\\W+){0,2}" + DONE + "\\W+(?:am|on|dne|dna)\\W*$"), // "Untersucht am"
        FIRST_DUE( // of a rent, but not the next prepayment
            R"(^(?!.*(?:abschl|vorausz|neue)).*\bfallig\W+erstmals (?:am|zum)\W*$)"),
        OCCASION( // "Ihre Weihnachtsfeier am"
            R"(\b(?:ihr(?:e[mrns]?)?|your|vas[ei]?(?:ho|mu)?)\W+(?:[a-z]+\W+){0,2}?[a-z]*(?:fest|feier|hochzeit|geburtstag|jubilaum|veranstaltung|tagung|)"
            R"(seminar|schulung|konzert|empfang|umzug|fahrt|aufenthalt|party|wedding|event|reception|function|celebration|visit|stay|conference|)"
            R"(concert|oslav[aeu]|svatb[aeu]|akc[ei]|vecirek|vecirku|skoleni|pobyt)\W+(?:[a-z]+\W+){0,3}?(?:am|vom|on|of|dne|ze dne)\W*$)"),
        APPOINTMENT( // which may be kept or not, unless the invoice is younger
            R"(\b(?:liefer|leistungs|ausfuhrungs|montage|einbau|einsatz|reparatur|wartungs|service|behandlungs|abhol|reinigungs)termin\W*(?:(?:war|am|vom)\W*)*$|)"
            R"(^\W*(?:termin (?:dodani|dodavky|plneni|provedeni|montaze)|appointment(?: date)?)\W*$)"),
        PAYMENT(R"(^\W*(?:payment date|date of payment|zahl(?:ungs)?datum|datum (?:platby|uhrady))\W*$)"),
        ISSUE(
            R"(^\W*date\W+(?:(?:and|&) )?tax ?p(?:oin)?t|^\W*(?:nummer|nr|number|no|cislo)\W+(?:(?:und|and|a) )?(?:datum|date)\b|(?:rechnungs?|beleg|faktura|fakturen|fakturierungs|ausstellungs?|ausfertigungs|ausgabe|erstell(?:ungs?)?|abrechnungs|gutschrifts?|)"
            R"(dokument(?:en)?|bescheid|brief|schreibens?|\b(?:re|rg|rech|rechn))\W{0,2}(?:(?:und|u|bzw)\W+(?:leistungs|liefer|versand)\W?)?dat(?:um)?\b|)"
            R"((?:datum|tag) (?:der|des) (?:rechnung|beleg|ausstell|erstell|fakt|bescheid)|)"
            R"(ausgestellt|fakturiert|\b(?:rechnungs(?:stell|leg)|ausstell)ung\W*(?:am|vom)?\W*$|rechnung erstellt|belegtag|rechnungstag|)"
            R"(\b(?:inv(?:oice)?|bill(?:ing)?|issu(?:e|ing)|doc(?:ument)?|credit(?: note)?|statement|notice|posting)\W* (?:date|dt)\b|)"
            R"(date of (?:this )?(?:issue|invoice|bill)|date (?:issued|raised|created|prepared|invoiced|sent)|)"
            R"(^\W*(?:(?:invoice|bill) )?(?:issued?|raised|created|prepared|sent)(?: on)?\W*$|\binvoiced\b|invoice dated|\bbilled on|^\W*billed\W*$|)"
            R"(\bvyst|vyhotov|datum (?:faktury|dokladu|vydani)|fakturac|fakturovano dne)"),
        OF_INVOICE(
            R"(^\W*(?:[a-z]+\W+)?[a-z]*(?:rechnung|faktura|invoice|gutschrift|credit note|dobropis|beleg|doklad|bescheid)\b.*)"
            R"((?:\bvom|\bof|\bdated?|\bze dne|\bzo dna|\bfrom|\bdatum|,)\W*$)"),
        OTHER(
            R"(^(?!.*\b(?:wird|werden|will|be)\b)\W*(?:zu|zur|ihre?|k|ke|for|your|original|re|ref|storno)\b(?![-/]?\d)|bestell|\border|auftrag|angebot|quot|objednav|)"
            R"(zeitraum|period|obdobi|lieferschein|dodaci list|delivery note|gultig|valid|\bweek|\bwoche|kalenderwoche|\btyden)"),
        PLACE(
            R"(^(?!.*\b(?:bis|by|before|until|do|on)\b)[\d ]*(?:[^\d,.:]|\bst\.){2,30},\W*(?:den|dne|dna|am)?\W*$|)" // also "St. Gallen,"
            R"(^\W*(?:ve? [a-z]+(?: [a-z]+){0,3},?(?: (?:dne|dna))?|[a-z]+ den)\W*$)"),
        FROM(R"(^\W*(?:vom|zo dna|ze dne)\W*$)"), // which also tells of other papers
        LATER(
            R"(erstmals|\bnext\b|ab dem|kunftig|neue[rn]? (?:abschlag|rate)|dalsi zaloh|pristi|nova zaloha|zaloha od)"),
        DATE_PAID(R"(^\W*date paid\W*$)"), // of a receipt
        ALONE(
            R"(^\W*(?:dat|datum|date|dated|dne|den|erstellt(?: am)?|created(?: on)?|druckdatum|gedruckt(?: am)?|print(?:ed)?(?: date| on)?|vytisteno)(?:\W*\(.*\)|\W*dat(?:um|e))?\W*$)");
    auto has = [&](const Regex& pattern) { return pattern.find(label).has_value(); };
    // Has to come before PAID, which would find "paid" in "date paid" and reject it. The lowest
    // rank lets a date with a real label win over it.
    if (has(DATE_PAID))
        return {Role::issue, LONE_DATE};
    // Before DUE, which would take the "due" of "MOT due" for the day to pay by.
    if (has(OTHER_DUE) || has(BIRTH))
        return {Role::none, NAMED_DATE};
    // Before PAID, because a sentence may first tell what was received and then end in "payable
    // by"; its end is what belongs to the date.
    if (has(DUE_UNTIL) && !has(LATER))
        return {Role::due, NAMED_DATE};
    // Before LATER, which has "erstmals" as well and would reject it.
    if (has(FIRST_DUE))
        return {Role::due, LONE_DATE};
    if (has(PAID) || has(LATER))
        return {Role::none, NAMED_DATE};
    if (has(ISSUE))
        return {Role::issue, NAMED_DATE};
    if (has(PAYMENT))
        return {Role::payment, NAMED_DATE};
    if (has(DUE))
        return {Role::due, NAMED_DATE};
    // An "estimated delivery date" is known not to be the day of supply, so it gets no role but
    // full sureness, and no weaker rule is tried on it.
    if (has(TAX) || has(DONE_THEN))
        return {has(PLANNED) ? Role::none : Role::tax, NAMED_DATE};
    if (has(APPOINTMENT) && !has(PLANNED))
        return {Role::event, NAMED_DATE};
    if (has(OCCASION))
        return {Role::event, LONE_DATE};
    // After TAX, so that "Lieferschein 12 vom" still gives the day of supply, and before
    // OF_INVOICE, so that "zu Rechnung 4711 vom" isn't taken for this invoice's own date.
    if (has(OTHER))
        return {Role::none, NAMED_DATE};
    if (has(OF_INVOICE))
        return {Role::issue, INVOICE_OF_DATE};
    if (has(PLACE))
        return {Role::issue, PLACE_AND_DATE};
    if (has(FROM))
        return {Role::issue, LONE_DATE};
    // A label that matches nothing returns a sureness of -1, which sends the caller on to the next
    // place to look.
    return has(ALONE) ? Meaning{Role::issue, DATE_ALONE} : Meaning{};
}

// A time to pay in.
struct Term
{
    // A period in weeks or fortnights is turned into days when it is read, so it needs no kind of
    // its own.
    enum class Kind
    {
        days,        // from the invoice's date on
        months,      // up to the same day of a later one
        day_of_month // so many months later
    };
    Kind kind = Kind::days;
    int count = 0; // of the days or months
    // Used by `day_of_month` only; `months` takes the day from the date it counts from.
    int day = LAST_DAY;
    // The count then starts at the day of supply instead of the date of issue, and has no end
    // while that day is unknown.
    bool is_from_delivery = false;
};

std::chrono::year_month_day calendar_day(const Date& date)
{
    return std::chrono::year(date.year) / date.month / date.day;
}

// The calendar types convert only explicitly, and month and day only to unsigned, hence the double
// casts.
Date date_of(const std::chrono::year_month_day& day)
{
    return {static_cast<int>(day.year()), static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day()))};
}

// Goes by way of `sys_days`, as only those can be subtracted to give days: 31 January and 1 March
// 2026 are 29 apart. The order of the two doesn't matter.
int days_between(const Date& one, const Date& other)
{
    return std::abs(static_cast<int>(
        (std::chrono::sys_days(calendar_day(one)) - std::chrono::sys_days(calendar_day(other))).count()));
}

// That day of the month so many months later, or its last one if it has none such.
Date months_later(const Date& date, int months, int day)
{
    using namespace std::chrono;
    // Adding to a year and month carries over the year: November 2026 and 3 months are February
    // 2027.
    const year_month month = year(date.year) / date.month + std::chrono::months(months);
    const year_month_day last(month / std::chrono::last);
    // A day the month doesn't have may still be formed and compared, field by field: 30 February
    // 2027 is greater than 28 February 2027, so the latter is returned.
    return date_of(day == LAST_DAY || month / day > last ? last : month / day);
}

// Nothing if it begins with a delivery on a day that isn't known.
std::optional<Date> end_of(const Term& term, const Date& issue, const std::optional<Date>& delivery)
{
    // The inner term is built without its last field, which is then false, so this calls itself
    // just once, with the delivery in place of the issue.
    if (term.is_from_delivery)
        return delivery ? end_of({term.kind, term.count, term.day}, *delivery, {}) : std::nullopt;
    // 3 May 2026 and 14 days give 17 May 2026: the day of issue itself isn't counted.
    if (term.kind == Term::Kind::days)
        return date_of(std::chrono::sys_days(calendar_day(issue)) + std::chrono::days(term.count));
    // From 31 January 2026 a term of 1 month ends on 28 February. For the 10th of the next month,
    // an issue on 3 May gives 10 June.
    return months_later(issue, term.count, term.kind == Term::Kind::months ? issue.day : term.day);
}

// Gathers all evidence in the constructor, and `fill` weighs it afterwards. The two steps are
// apart because a later paragraph may hold a surer date, or the term that tells two dates from
// each other.
class Dates
{
public:
    // `lines` and `paragraphs` are kept as references and have to outlive this object. The number
    // goes through `plain` once, so that it can be compared with labels that did, too.
    Dates(const InvoiceLines& lines, const std::vector<Paragraph>& paragraphs, SlashDates order,
          const std::string& number)
        : lines_(lines), paragraphs_(paragraphs), order_(order), number_(plain(number))
    {
        // In their given order, since a date joined to the one before it by "and" looks at the
        // last one found.
        for (const Paragraph& paragraph : paragraphs_) {
            read_dates(paragraph);
            read_terms(paragraph);
        }
    }

    void fill(cloud::InvoiceDataV2& invoice)
    {
        // `issue_date` may use the terms to tell two dates apart, so they must have been read by
        // now.
        invoice.invoice_date = issue_date();
        invoice.tax_date = surest(Role::tax);
        // Where a tax point is printed and the best date of issue is only a guess without a label,
        // the tax point replaces that guess.
        if (has_tax_point_ && invoice.tax_date && !has_named_issue())
            invoice.invoice_date = invoice.tax_date;
        // A page may show nothing but the day of supply. That day serves as the date of issue only
        // if every date read equals it, those of periods included, and no line is labelled as an
        // invoice date, which would mean that one was there but not read.
        const bool is_only_date =
            invoice.tax_date && !asks_for_date() &&
            std::ranges::all_of(all_, [&](const Date& date) { return date == *invoice.tax_date->value; });
        if (!invoice.invoice_date && (has_tax_point_ || is_only_date))
            invoice.invoice_date = invoice.tax_date;
        // Without a date of issue there is no window to check a due date against, no year for
        // short dates and no start for a term. Only a due date written in full can then be used.
        if (!invoice.invoice_date) {
            invoice.due_date = surest(Role::due);
            return;
        }
        const Date issue = *invoice.invoice_date->value;
        // The same day a year later: an issue on 29 February 2028 allows due dates up to 28
        // February 2029.
        const Date latest = months_later(issue, LONGEST_TERM, issue.day);
        // Both ends of the window are allowed, so an invoice may be due on its own day. A date
        // outside it is left out before the surest are compared, so it can't hide a good one.
        invoice.due_date = surest(Role::due, issue, latest);
        // Short dates are read only when something is missing, as their year has to be guessed
        // from the date of issue. They join the others in `found_`, so both fields are chosen
        // again below.
        if (!invoice.due_date || !invoice.tax_date) {
            for (const Paragraph& paragraph : paragraphs_)
                read_short_dates(paragraph, issue);
            if (!invoice.due_date)
                invoice.due_date = surest(Role::due, issue, latest);
            if (!invoice.tax_date)
                invoice.tax_date = surest(Role::tax);
            // A sentence that the delivery was on the date of the invoice counts less than a day
            // of supply that is written out, and more than an event.
            if (!invoice.tax_date && is_delivered_then_)
                invoice.tax_date = invoice.invoice_date;
            // An event after the date of issue is not taken: what was still to come can't be told
            // from what was done.
            if (!invoice.tax_date)
                invoice.tax_date = surest(Role::event, {}, issue);
        }
        // Only a later day counts. A "payment date" on or before the day of issue may tell when
        // the money came.
        if (const cloud::DateField payment = surest(Role::payment);
            !invoice.due_date && payment && *payment->value > issue)
            invoice.due_date = payment;
        // Several instalments are equally sure and differ, so `surest` gave nothing. Of 1 June, 1
        // July and 1 August the first is taken, as that is when paying has to begin.
        if (const auto due = best(Role::due, issue, latest);
            !invoice.due_date && has_instalments_ && !due.empty())
            invoice.due_date =
                (*std::ranges::min_element(due, {}, [](const Found* one) { return *one->date.value; }))->date;
        // Last, so that any date written out wins over a computed one, and after the tax date is
        // settled, because a term may begin with the delivery.
        if (!invoice.due_date)
            invoice.due_date = end_of_term(issue, invoice.tax_date ? invoice.tax_date->value : std::nullopt);
        // Who asks takes what looks like a third date near two others for the tax date, but all that stand
        // there have been read, and American invoices have none.
        auto is_third = [&](const Date& date) { return date != issue && date != *invoice.due_date->value; };
        // `is_third` reads the due date, so the check that there is one has to stay in front. The
        // due date itself is kept and only its box is dropped.
        if (invoice.due_date && !invoice.tax_date &&
            (order_ == SlashDates::month_first || std::ranges::any_of(all_, is_third)))
            invoice.due_date->bound_box.reset();
    }

private:
    // One reading of one date. The same date may be held twice under different roles, when one
    // label names both.
    struct Found
    {
        Meaning meaning;
        cloud::FieldDataV2<Date> date;
    };

    // Where a date stands, with the texts around it as `plain` ones.
    struct Place
    {
        // The line in which the date begins; its neighbours on the page are searched for labels.
        const InvoiceLine& line;
        std::string before;          // in the line, behind the date before it
        std::string after;           // in the line
        std::string sentence_before; // behind the date before it
        std::string sentence_after;
        // All of it, across other dates, for rules that ask what the sentence is about rather than
        // what stands next to the date.
        std::string sentence;
    };

    // Finds what has the form of a date; `date_in` then decides whether it is one. The list, the
    // neighbours and the listed items are all tested with this same pattern.
    static const Regex& date_pattern()
    {
        // The looks to either side keep it from matching within longer numbers. A short year
        // behind a month's name must begin with 2 or 3 and not go on as an amount or a quantity:
        // "3 May 26" matches, but the 26 of "3 May 26.50" isn't taken for a year.
        static const Regex DATE(
            R"((?<![\d/-])(?:\d{4}\s?[-/.]\s?\d\d?\s?[-/.]\s?\d\d?|\d\d?\s?[./-]\s?\d\d?\s?[./-]\s?(?:\d{4}|\d\d)|)"
            R"(\d\d?\s?(?:\.|st|nd|rd|th)?\s?(?:of )?[^\W\d]{3,12}\.?,?\s?\d{4}|\d\d?([-/.])[^\W\d]{3,9}\1(?:\d{4}|\d\d)|)"
            R"(\d\d?\.? ?(?i:jan|feb|m[aä]r|apr|ma[iy]|jun|jul|aug|sep|o[ck]t|nov|de[cz])[a-z]{0,6}\.? '?[23]\d(?!\s?(?:[.,:%]?\d|[€$£%]|\p{Ll}))|)"
            R"([^\W\d]{3,12}\.?\s?\d\d?(?:st|nd|rd|th)?(?:,\s?|\s)\d{4})(?!\d))");
        return DATE;
    }

    // Takes each date in the paragraph, drops what isn't a usable one, gives the rest a meaning
    // and stores it. One date may be stored for two roles, and two dates may be merged into one.
    void read_dates(const Paragraph& paragraph)
    {
        // BOTH finds labels that name the date of issue and the day of supply for one date; AND
        // finds two dates joined by nothing but "and".
        static const Regex BOTH(
            R"(\bdate\W+(?:(?:and|&) )?tax ?p(?:oin)?t|datum (?:vystaveni|vyhotoveni)\W+(?:a |i )?(?:duzp|zdan|uskut)|)"
            R"((?:rechnungs?|belegs?|datum)\W+(?:und |entspricht |auch )?\W*(?:liefer|leistungs|versand)\w*datum|)"
            R"((?:liefer|leistungs)(?:datum)?\W+(?:und |entspricht )?\W*rechnungsdatum)"),
            AND(R"(^\W*(?:und|and|a|&)\W*$)");
        const std::string& text = paragraph.text;
        const std::vector<Meaning> listed = meanings_of_list(paragraph);
        std::size_t last = 0, count = 0;
        for (auto span = date_pattern().find(text); span; span = date_pattern().find(text, span->end)) {
            // The list has one meaning for each match of the pattern, so the count has to move on
            // even for matches that are skipped further down, or the labels would shift.
            const Meaning* in_list = listed.empty() ? nullptr : &listed[count++];
            // The end of this match is kept even if it turns out to be no date, so that the text
            // before the next one never reaches back across it.
            const Place place = place_of(paragraph, *span, std::exchange(last, span->end));
            auto date = date_in(text.substr(span->start, span->size()), order_);
            // Tested after parsing, because a bank's sort code such as 20-11-26 also reads as a
            // date.
            if (date &&
                (date->year < FIRST_YEAR || date->year > LAST_YEAR || is_sort_code(place, text, *span)))
                date.reset();
            // Before the check for periods: their ends have no role, but `fill` has to know that
            // other dates are on the page.
            if (date)
                all_.push_back(*date);
            // The first and last day of a period are neither issue nor due date, and their labels
            // speak of the period.
            if (!date || is_period(text, *span))
                continue;
            if (in_list) {
                add(paragraph, span->start, *date, *in_list);
                continue;
            }
            Meaning own = meaning(place);
            if (!found_.empty() && found_.back().meaning.role == Role::tax &&
                AND.find(place.sentence_before)) {
                // "Carried out on 3 May 2026 and 5 May 2026" leaves only 5 May, with the label of
                // the first. Kept side by side, two equally sure dates would leave the field
                // empty.
                own = found_.back().meaning; // done on two days: the later one counts
                found_.pop_back();
            }
            add(paragraph, span->start, *date, own);
            // The label for both may stand before the date, in the cell to its left or in the
            // heading above, so each is tried until one matches.
            const InvoiceLine *left = lines_.left_of(place.line), *head = lines_.above(place.line);
            for (const std::string& label :
                 {place.before, left ? plain(left->text()) : "", head ? head_text(*head) : ""})
                if (found_.back().meaning.role == Role::issue && BOTH.find(label)) {
                    // The second entry shares the date and its box with the first and differs in
                    // the role alone. Leaving the loop here keeps it from being added twice.
                    found_.push_back({{Role::tax, NAMED_DATE}, found_.back().date});
                    break;
                }
        }
    }

    // "Issued / Due: 3 May 2026 / 17 May 2026", or with the labels above.
    std::vector<Meaning> meanings_of_list(const Paragraph& paragraph) const
    {
        // Dates make a list only if nothing but one slash or bar stands between each two; one
        // other gap and the paragraph is read in the normal way.
        static const Regex NEXT(R"(^\s*[/|]\s*$)"), SIGN(R"(\s*[/|]\s*)");
        const std::string& text = paragraph.text;
        const auto first = date_pattern().find(text);
        std::size_t count = 0;
        for (auto date = first, last = first; date; date = date_pattern().find(text, date->end), ++count)
            if (count > 0 && !NEXT.find(text.substr(last->end, date->start - last->end)))
                return {};
            else
                last = date;
        // A single date has nothing to be paired with and is read by the normal rules.
        if (count < 2)
            return {};
        // The labels are what stands before the first date. If that has no letters, the paragraph
        // that begins in the line above is taken instead.
        std::string labels = plain(text.substr(0, first->start));
        if (!has_letters(labels))
            for (const Paragraph& other : paragraphs_)
                if (other.parts[0].line == lines_.above(*paragraph.parts[0].line))
                    labels = plain(other.text);
        // "issued / due:" is split at the slash into "issued" and "due:", which mean issue and
        // due, in the order of the dates.
        std::vector<Meaning> result;
        for (std::size_t start = 0; start < labels.size();) {
            const auto sign = SIGN.find(labels, start);
            result.push_back(
                meaning_of(labels.substr(start, sign ? sign->start - start : std::string::npos)));
            start = sign ? sign->end : labels.size();
        }
        // With more or fewer labels than dates nobody can tell which belongs to which, so the list
        // is given up.
        return result.size() == count ? result : std::vector<Meaning>();
    }

    // "Sort code 20-11-26", "20-11-26, account 12345678"
    bool is_sort_code(const Place& place, const std::string& text, const Regex::Span& number) const
    {
        // The form alone isn't enough, as it is also a common way to write dates. A label must
        // stand before it, to its left or above, or an account number of eight digits must follow.
        static const Regex FORM(R"(^\d\d-\d\d-\d\d$)"), LABEL(R"(\b(?:sort(?:ing)?(?: ?code)?|s/c)\W*$)"),
            ACCOUNT(R"(^\W*a(?:cc?(?:oun)?t?|/c)\b\D{0,12}\d{8}(?!\d))");
        const InvoiceLine *left = lines_.left_of(place.line), *head = lines_.above(place.line);
        return FORM.find(text.substr(number.start, number.size())) &&
               (LABEL.find(place.before) || ACCOUNT.find(plain(text.substr(number.end))) ||
                (left && LABEL.find(plain(left->text()))) || (head && LABEL.find(plain(head->text()))));
    }

    // "1. 5. - 31. 5. 2026"
    static bool is_period(const std::string& text, const Regex::Span& date)
    {
        // Looks both ways, so that either end of a period is found: in "1 May 2026 - 31 May 2026"
        // the first is followed by "- 31", and the second comes after "2026 -".
        static const Regex GOES_ON(R"(^\s*(?:-|\u2013|bis|to|do|until|through)\s*(?:\d\d?(?!\d)|\d{4}-\d\d|)"
                                   R"((?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*\.? \d))"),
            WENT_ON(
                R"((?:(?<![\d,])(?<!\d{3}\.)\d\d?\.?|20\d\d|(?<!\d{3})[./-]\d\d|(?<![.,\d]\d)\d [^\W\d]{3,})\s*(?:-|\u2013|bis|to|do|until|through)\s*$)");
        return GOES_ON.find(plain(text.substr(date.end))) || WENT_ON.find(text.substr(0, date.start));
    }

    // "By 29 June", "bis Ende August": the nearest one to the date of the invoice.
    void read_short_dates(const Paragraph& paragraph, const Date& issue)
    {
        // A day and month that a year follows are excluded, as `read_dates` has had those. Only
        // the end of a month may carry a year here, since it has no day for the other pattern to
        // find.
        static const Regex SHORT(
            R"((?<![\w./,-])(?:\d\d?\.\s?\d\d?\.(?!\s?\d)|\d\d?/\d\d?(?![\w/])|)"
            R"(\d\d?(?:\.|st|nd|rd|th)?\s(?:of )?[^\W\d]{3,12}\b(?!\.?,?\s?\d{4})|)"
            R"([^\W\d]{3,12}\.?\s\d\d?(?:st|nd|rd|th)?\b(?!\.?\d|,?\s\d{4}|[.,:]\d))|)"
            R"((?<!\w)(?i:ende|(?:the )?end of|konce|ultimo)\s[^\W\d]{3,12}\b(?:\s\d{4})?)");
        const std::string& text = paragraph.text;
        std::size_t last = 0, next = 0;
        for (auto span = SHORT.find(text); span; span = SHORT.find(text, next)) {
            const auto date = nearest_date(text.substr(span->start, span->size()), issue);
            // After a false match it goes on at the next blank, not behind the match: "Invoice 29"
            // in "Invoice 29 June" is no date, but "29 June" is, and would be lost otherwise.
            // Without a further blank, the end of the text stops the search.
            next = date ? span->end : std::min(text.find(' ', span->start), text.size());
            if (!date || is_period(text, *span))
                continue;
            const Meaning found = meaning(place_of(paragraph, *span, std::exchange(last, span->end)));
            // Since the year was guessed, only events and well labelled dates are kept. A date of
            // issue is refused, because the year was derived from that very date.
            if (found.role == Role::event || (found.sureness >= INVOICE_OF_DATE && found.role != Role::issue))
                add(paragraph, span->start, *date, found);
        }
    }

    // Tries the year of the invoice and those next to it. With an issue on 20 December 2026, "15
    // January" is 339 days away in 2026 but 26 in 2027, so it becomes 15 January 2027.
    std::optional<Date> nearest_date(std::string day, const Date& issue) const
    {
        static const Regex END_OF_MONTH(R"((?i)^(?:ende|(?:the )?end of|konce|ultimo)\s)"), YEAR(R"(\d{4}$)");
        const auto month = END_OF_MONTH.find(day);
        // The end of a month is parsed as its first day, which every month has, and moved to the
        // last one below.
        if (month)
            day = "1 " + day.substr(month->end);
        // What joins day and year follows the way the day is written: "29.6." gives "29.6.2026",
        // "29/6" gives "29/6/2026" and "29 June" gives "29 June 2026".
        const char* const blank = day.ends_with('.') ? "" : day.find('/') != day.npos ? "/" : " ";
        std::optional<Date> nearest;
        for (int year : {issue.year, issue.year - 1, issue.year + 1})
            if (auto date = date_in(YEAR.find(day) ? day : fmt::format("{}{}{}", day, blank, year), order_)) {
                if (month)
                    date = months_later(*date, 0, LAST_DAY);
                // Only a smaller distance replaces a candidate, so at a tie the invoice's own year
                // stays, being tried first.
                if (!nearest || days_between(issue, *date) < days_between(issue, *nearest))
                    nearest = date;
            }
        return nearest;
    }

    // Cuts the paragraph around one date into the texts that the rules need. `last` is the end of
    // the date before it, or 0, and no text in front of the date reaches back past it.
    Place place_of(const Paragraph& paragraph, const Regex::Span& date, std::size_t last) const
    {
        const std::string& text = paragraph.text;
        // A date may run over a line break: its line is the one it begins in, but the text behind
        // it is taken from the line it ends in.
        const std::size_t part = paragraph.part_at(date.start), start = paragraph.parts[part].start,
                          end = paragraph.end_of(paragraph.part_at(date.end - 1));
        const auto [sentence, end_of_sentence] = paragraph.sentence_at(date.start);
        static const Regex DAY( // "on 2 and 3 May", "by Friday, 3 May"
            R"(\b(?:\d\d?(?:\.|st|nd|rd|th)?(?:\s?\d\d?\.)? (?:und|u\.|and|a|&)|)"
            R"((?:mo|diens|donners|frei|sams)n?tag|mittwoch|sonn(?:tag|abend)|(?:mon|tues|wednes|thurs|fri|satur|sun)day|)"
            R"((?:mo|di|mi|do|fr|sa|so)[.,]|mon|tue|wed|thu|fri|sat|sun|pondeli|utery|stred[auy]|ctvrt(?:ek|ka)|pat(?:ek|ku)|sobot[auy]|nedel[ei])\W*(?:(?:den|dem|the)\W*)?$)");
        // Yields an empty text if the range is turned round, as when a sentence ends within the
        // date; the difference would otherwise wrap to a huge size. A weekday or a first day right
        // before the date is cut off, so that "by Friday," is matched as "by".
        auto between = [&](std::size_t from, std::size_t to) {
            std::string part = plain(text.substr(from, std::max(from, to) - from));
            if (const auto day = to == date.start ? DAY.find(part) : std::nullopt)
                part.erase(day->start);
            return part;
        };
        Place place{*paragraph.parts[part].line,
                    between(std::max({start, last, sentence}), date.start),
                    between(date.end, end),
                    between(std::max(last, sentence), date.start),
                    between(date.end, end_of_sentence),
                    between(sentence, end_of_sentence)};
        // With "payable by" at the end of one line and the date at the start of the next, the
        // label is in the sentence only. It isn't used if another date stands earlier in this
        // line.
        if (!has_letters(place.before) && start > sentence && last < start) // the line goes on here
            place.before = place.sentence_before;
        return place;
    }

    // The box begins with the word that holds the date, so that a label in front of it in the same
    // line isn't marked as well.
    void add(const Paragraph& paragraph, std::size_t byte, const Date& date, const Meaning& meaning)
    {
        const Paragraph::Part& part = paragraph.parts[paragraph.part_at(byte)];
        found_.push_back(
            {meaning, lines_.field(date, part.line->area_from(word_at(*part.line, byte - part.start)),
                                   part.line->page)});
    }

    // The length of the whole text less that from the next word on is where the next word begins.
    // In "Due 3 May" byte 4 gives word 1, as the words begin at 0, 4 and 6. A byte behind the last
    // word gives the last word.
    static std::size_t word_at(const InvoiceLine& line, std::size_t byte)
    {
        std::size_t word = 0;
        while (word + 1 < line.words.size() && line.text().size() - line.text(word + 1).size() <= byte)
            ++word;
        return word;
    }

    // "Invoice 4711 of" tells the date of this invoice only where that is its number.
    Meaning meaning_before(const std::string& label) const
    {
        // An order's label normally rejects the date, but not if it names the invoice as well and
        // ends in this invoice's number.
        static const Regex ORDER(
            R"((?:order|auftrag|lieferschein|delivery note|dodaci list)\W+(?:(?:und|and|a)\W+)?(?:rechnung|invoice|faktura))");
        const Meaning meaning = meaning_of(label);
        // Signs and blanks at the end are cut, so that "4711:" and "4711 /" end in the number. If
        // nothing else is there, the text becomes empty.
        const std::string text = label.substr(0, label.find_last_not_of(" ,;:/|(") + 1);
        // Numbers of one or two characters are not used, since too many labels end in them by
        // chance.
        if (meaning.sureness < 0 && number_.size() > 2 && text.ends_with(number_))
            return {Role::issue, INVOICE_OF_DATE}; // "Receipt 4711   3 May 2026"
        if (meaning.role == Role::none && number_.size() > 2 && text.ends_with(number_) && ORDER.find(label))
            return {Role::issue, INVOICE_OF_DATE}; // "Work order / invoice 4711   3 May 2026"
        // With the number 4712, "invoice 4711 of" is about another invoice and its date is surely
        // not ours. Without digits in the label, or with no number known, the label is taken at
        // its word.
        const bool is_another = meaning.sureness == INVOICE_OF_DATE && has_digits(label) &&
                                !number_.empty() && label.find(number_) == std::string::npos;
        return is_another ? Meaning{Role::none, NAMED_DATE} : meaning;
    }

    // The line decides if it has a label that is surer than a bare "date". Otherwise the rest of
    // the sentence is asked, then whether it tells of something done, and only then does a weak
    // finding count.
    Meaning meaning(const Place& place) const
    {
        const Meaning own = meaning_in_line(place);
        if (own.sureness > DATE_ALONE || (own.sureness >= 0 && !is_event(place)))
            return own;
        // The text is longer than the line's only if the sentence began further up. From so far
        // away nothing but a clear label is accepted.
        if (place.sentence_before.size() > place.before.size())
            if (const Meaning sentence = meaning_before(place.sentence_before);
                sentence.sureness == NAMED_DATE)
                return sentence;
        return is_event(place) ? Meaning{Role::event, LONE_DATE} : own;
    }

    // "RECHNUNGS- UND" above "LIEFERDATUM" is one heading.
    std::string head_text(const InvoiceLine& head) const
    {
        // A line that ends in "and", a hyphen, a slash or an ampersand is unfinished, so it is put
        // before the heading. The result can then name both dates, which `read_dates` looks for.
        static const Regex OPEN(R"((?:\b(?:und|and|a)|[-/&])$)");
        const InvoiceLine* above = lines_.above(head);
        const std::string start = above ? plain(above->text()) : "";
        return (OPEN.find(start) ? start + " " : "") + plain(head.text());
    }

    // Of a label that began in the row above, or goes on below.
    Meaning meaning_of_two_rows(const InvoiceLine& label) const
    {
        // The other row can be the missing half only if it has no digits and no number to its
        // right; with one, it is a complete label with its own value.
        auto is_half = [&](const InvoiceLine* other) {
            const InvoiceLine* value = other ? lines_.right_of(*other) : nullptr;
            return other && !has_digits(other->text()) && !(value && has_digits(value->text()));
        };
        const InvoiceLine *above = lines_.above(label), *below = lines_.below(label);
        const Meaning whole =
            is_half(above) ? meaning_of(plain(above->text() + " " + label.text())) : Meaning{};
        // The row above goes first and the one below is tried only if that gave nothing: "Date of"
        // above "invoice" is a date of issue.
        return whole.sureness < 0 && is_half(below) ? meaning_of(plain(label.text() + " " + below->text()))
                                                    : whole;
    }

    // "By the rules that the meeting adopted on 3 May, we charge", "As agreed on 3 May, we charge"
    static bool is_arranged_then(const Place& place)
    {
        // Words for agreeing, ordering or deciding, in German, English and Czech. They mark the
        // day of the arrangement, which is not the day of the work.
        static const std::string ARRANGED =
            R"((?:beschl[ou]ss|genehmig|verabschied|unterzeich|unterschr|besproch|vereinbar|abgesproch|gebucht|reservier|angemeldet|beantrag|bestell|beauftrag|)"
            R"(adopted|approved|resolved|decided|signed|agreed|discussed|booked|reserved|ordered|requested|schval|odsouhlas|podeps|dohod|objedn|rezerv))";
        // In German the verb may come behind the date, so the text after it is searched too, but
        // only its first words. Contracts, statutes and price lists "vom" some day count as well.
        static const Regex BEFORE(
            "\\b" + ARRANGED +
            R"(\w*\W+(?:[a-z]+\W+){0,5}(?:am|vom|on|of|dne)\W*$|)"
            R"(\b(?:vertrag(?:e?s)?|satzung|\w*ordnung|preisliste|tarif|smlouvy|ceniku)\W+(?:am|vom|ze dne)\W*$)"),
            BEHIND("^\\W*(?:[a-z]+\\W+){0,2}" + ARRANGED);
        return BEFORE.find(place.sentence_before) || BEHIND.find(place.sentence_after);
    }

    // "On Saturday, 3 May, we played": what the letter bills was done then, unless it was only arranged.
    static bool is_event(const Place& place)
    {
        // The sentence has to speak for the sender, by "we" or "our", and have "on" before the
        // date. A word for paying, ordering or agreeing anywhere in it rules it out.
        static const Regex ON(R"(\b(?:am|on|dne)(?:\W+[a-z]+)?\W*$)"),
            OURS(R"(\b(?:wir|ich|uns|unser\w*|we|our|i|vam|jsme)\b)"),
            ARRANGED(
                R"(bespr|vereinbar|telefon|bestell|beauftrag|angebot|mahn|zahl|agreed|order|quot|pa(?:y|id)|smlouv|objedn|zaplat)");
        return ON.find(place.sentence_before) && OURS.find(place.sentence) &&
               !ARRANGED.find(place.sentence) && !is_arranged_then(place);
    }

    // Goes from the nearest text to the farthest: the discount behind the date, the words before
    // it in the line, the cell to the left, the heading above and at last the bare position on the
    // page. The first that says something decides, so a rule moved up takes dates from those below
    // it.
    Meaning meaning_in_line(const Place& place) const
    {
        static const Regex UNTIL(
            R"(\b(?:bis|by|before|until|than|do|am|on|zum|dne|spatestens|nejpozdeji)\b(?:\W+(?:zum|zu|spatestens|langstens|einschliesslich|inklusive|dem|dne|nejpozdeji|or|around|about|just|shortly|after|ve?))*)"
            R"((?:\W+[a-z]+(?:,|\W*\())?\W*$)"), // "by Friday, 3 May"
            ON(R"(\b(?:am|vom|on|dne|dna)\W*$)"), DONE_WORK("^[^.]*\\b" + DONE_IN_GERMAN + "e[nr]?\\b"),
            CHARGED(R"(^[^.]*\bberechnen (?:wir|ich)\b)"),
            FOR_WORK(R"(^\W*(?:for|fur)\b(?!.*\b(?:order|quot|angebot|bestell|auftrag)))"),
            WORKING_ON(R"(^\W*(?:to|for) [a-z]{3,}ing\b[^.]* on\W*$)"), // "To servicing your boiler on"
            ON_DAY(R"(\b(?:am|on)\W*$)"), // "I delivered them on 3 May" has the verb at its end in German
            WAS_PAID(
                R"(\b(?:haben?|hat|wurden?|have|has|was|were)\b.*\b(?:(?:be|ge)zahlt|beglichen|erhalten|uberwiesen|eingegangen|paid|received)\b)"),
            DELIVERED("^[^.,;]*\\b(?:" + DONE_IN_GERMAN + "|fand(?:en)?)\\b"),
            DONE_ON(
                "\\b(?:(?:an|aus)?lieferung|leistung|montage|ausfuhrung|arbeiten|ubergabe|abnahme|zustellung|"
                "abholung|einbau|reparatur|wartung|reinigung|inspektion|untersuchung|behandlung|beratung|"
                "einsatz|" +
                DONE +
                R"()(?: (?:und|u\.|and|a|der|des|von|ihre[sr]?|at|in|bei|im|v|na) [a-z]+(?: [a-z]+){0,2})?\W+(?:on|am|vom|dne|dna)\W*$)"),
            TAX_BEHIND( // "on 3 May 2026 (tax point)"
                R"(^\W*[(,][^:(]*\b(?:zdanitelneho plneni|uskutecneni plneni|duzp|leistungsdatum|lieferdatum|tax point)\b[^:]*$|)"
                R"(^\W*coz je\b[^.]*\b(?:zdan|uskut|duzp))"), // "which is the day of supply, too:"
            NEXT_TEXT(R"(^\s*[/|;\u2013\u00b7-])"), NEXT_LABEL(R"(^\s*[/|;]\s*[a-z ]+:)"),
            DISCOUNT(R"(^(?:[^.,;]|[.,]\d|abzg?l?\.)*(?:\bskonto|discount|slev|zlav|%))"),
            DISCOUNT_UNTIL(
                R"((?:\bskonto|discount|slev|zlav|%|bei zahlung|if paid|when paid|pri (?:uhrade|platbe))(?:(?!\b(?:oder|or|nebo|bzw|sonst)\b)[^,;])*$)"),
            WITHOUT_DISCOUNT(R"(^\W*(?:rein )?(?:netto?\b(?!\W*[\d$])|ohne (?:abzug|\bskonto))\b)"),
            FROM(R"(^\W*(?:vom|zo dna|ze dne)\W*$)"),
            OTHER_INVOICES(
                R"(^\W*(?:(?:outstanding|previous|prior|unpaid|open|past due) (?:invoices|balances|items|statements)|)"
                R"(offene (?:posten|rechnungen)|(?:fruhere|bisherige) rechnungen|neuhrazene|predchozi))"),
            TIME(R"(^\W*\d\d?:\d\d\b)"), // of a till
            NEXT_DATE(
                R"(\d\d?[./]\s?\d\d?[./]|\d\d?(?:\.|st|nd|rd|th)? [a-z]{3,9}\.? 20\d\d|[a-z]{3,9} \d\d?, 20\d\d)");
        const InvoiceLine& line = place.line;
        const std::string &before = place.before, &after = place.after;
        const auto next = NEXT_DATE.find(place.sentence_after);
        const InvoiceLine* right = lines_.right_of(line);
        // What follows the date: the sentence up to the next date or, if nothing with letters
        // follows in the line, the cell to the right. Without the cut, a discount for the next
        // date would be charged to this one.
        const std::string rest = has_letters(after) || !right
                                     ? place.sentence_after.substr(0, next ? next->start : std::string::npos)
                                     : plain(right->text());
        // Must come before the test for a discount, which would find the word in "by 17 May 2026
        // without discount" and reject the day on which the full sum is due.
        if (UNTIL.find(before) && WITHOUT_DISCOUNT.find(rest))
            return {Role::due, NAMED_DATE};
        // The last day for a discount isn't the due date. It is marked as surely something else,
        // so that "by" and the words for paying can't make it one further down. A discount that is
        // the label of the next value doesn't count.
        if ((DISCOUNT.find(rest) && !NEXT_LABEL.find(rest)) || DISCOUNT_UNTIL.find(before))
            return {Role::none, NAMED_DATE};
        const bool is_from = FROM.find(before).has_value(); // which also tells of other papers
        if (has_letters(before)) {
            const bool is_done = DONE_ON.find(before) || WORKING_ON.find(before);
            // Before `meaning_before`, which takes a leading "for" as a sign of another paper:
            // "For servicing your boiler on" tells the day of the work.
            if (is_done && FOR_WORK.find(before))
                return {Role::tax, INVOICE_OF_DATE};
            // "Vom" alone waits until the neighbours were asked. A word for paying is passed over
            // if work is what was dated, and "Wien, am" counts only if the line ends there or a
            // new item begins, since within a sentence it is no letterhead.
            if (Meaning own = meaning_before(before);
                own.sureness >= 0 && !is_from && !(is_done && own.role == Role::due) &&
                (own.sureness != PLACE_AND_DATE || !has_letters(after) || NEXT_TEXT.find(after)))
                return own.sureness < NAMED_DATE && is_sold(line, before) ? Meaning{} : own;
            if (TAX_BEHIND.find(rest))
                return {Role::tax, NAMED_DATE};
            // These are read from a sentence, not from a label, and rank lower, so a printed
            // delivery date wins over them.
            if (is_done || (ON.find(before) && DONE_WORK.find(rest)) ||
                (ON.find(before) && CHARGED.find(rest) && !is_arranged_then(place)) ||
                (ON_DAY.find(before) && DELIVERED.find(rest)))
                return {Role::tax, INVOICE_OF_DATE};
            if (ON_DAY.find(before) && WAS_PAID.find(place.sentence))
                return {Role::none, NAMED_DATE};
            // Ranks below a label such as "due date", so that one is preferred when both are on
            // the invoice.
            if (!is_from && UNTIL.find(before) && payment().find(place.sentence))
                return {Role::due, INVOICE_OF_DATE};
        }
        const InvoiceLine *left = lines_.left_of(line), *head = lines_.above(line);
        // A colon may stand in a cell of its own between the label and the value.
        while (left && left->text() == ":")
            left = lines_.left_of(*left);
        // In a row of values, their heads stand above.
        if (left && head && plain(left->text()) == number_ &&
            meaning_of(plain(head->text())).sureness >= DATE_ALONE)
            left = nullptr;
        if (left && FROM.find(plain(left->text()))) { // a label of its own
            const InvoiceLine* above = lines_.above(*left);
            const Meaning other = above ? meaning_of(plain(above->text())) : Meaning{};
            return other.role == Role::none && other.sureness == NAMED_DATE // "Zu Rechnung 4711" above "vom"
                       ? other
                       : Meaning{Role::issue, DATE_ALONE};
        }
        // A neighbour with a date of its own isn't a label but another value, or a label already
        // used up.
        if (left && has_letters(left->text()) && !date_pattern().find(left->text())) {
            // The words in the line are added to those on the left, as a label may be spread over
            // both.
            if (Meaning beside = meaning_before(plain(left->text()) + " " + before); beside.sureness >= 0)
                return beside.sureness == INVOICE_OF_DATE && is_sold(line, plain(left->text())) ? Meaning{}
                                                                                                : beside;
            if (const Meaning beside = meaning_of_two_rows(*left); beside.role != Role::none)
                return beside;
        }
        // Text that stands before the date in its line but says nothing ends the search here: a
        // heading above would belong to the whole line, not to the date in it.
        if (has_letters(before))
            return is_from ? Meaning{Role::issue, before.find(':') == before.npos ? LONE_DATE : DATE_ALONE}
                           : Meaning{};
        // Goes from the heading to the left along its row, because the title of a list of other
        // invoices may stand over its first column only.
        for (const InvoiceLine* title = head; title; title = lines_.left_of(*title))
            if (OTHER_INVOICES.find(plain(title->text())))
                return {Role::none, NAMED_DATE};
        // A row with digits holds values, and a heading of the table of items belongs to what is
        // sold; neither labels this date.
        if (head && !has_digits(lines_.row_from(*head).text()) && !lines_.is_head_of_column(*head) &&
            !is_listed(line)) {
            // A line above that ends in a comma, as those of an address may, looks like a place
            // before a date, so that meaning is refused here.
            if (Meaning above = meaning_of(head_text(*head));
                above.sureness >= 0 && above.sureness != PLACE_AND_DATE)
                return above;
            if (const Meaning above = meaning_of_two_rows(*head);
                above.sureness >= 0 && above.sureness != PLACE_AND_DATE)
                return above;
        }
        const bool follows_text = left && has_letters(left->text()) &&
                                  line.area.x_min - left->area.x_max < OTHER_SIDE * line.area.height();
        const bool is_left_alone = // "3 May 2026" on the left, "Project: 4711" on the right
            !left && right && right->area.x_min - line.area.x_max > OTHER_SIDE * line.area.height();
        // A date without a label is taken for that of the issue only on the first page, and only
        // if no text belongs to it, apart from the time on a till receipt. It has the lowest rank,
        // so anything labelled wins.
        const bool is_alone = line.page == 0 && (!has_letters(after) || TIME.find(after)) &&
                              (!follows_text || is_in_head(line)) &&
                              (!right || !has_letters(right->text()) || is_left_alone || TIME.find(after));
        return is_alone ? Meaning{Role::issue, LONE_DATE} : Meaning{};
    }

    // Right of all other texts around, above what is sold.
    bool is_in_head(const InvoiceLine& line) const
    {
        // Lines count as around it if they are on the same page and within four of its heights.
        // None of them may begin right of where it ends, and no heading of the item table may
        // stand above it.
        return std::ranges::all_of(lines_.all(),
                                   [&](const InvoiceLine& other) {
                                       return other.page != line.page ||
                                              other.area.x_min <= line.area.x_max ||
                                              std::abs(other.area.y_min - line.area.y_min) >
                                                  4 * line.area.height();
                                   }) &&
               std::ranges::none_of(lines_.all(), [&](const InvoiceLine& other) {
                   return other.page == line.page && other.area.y_max < line.area.y_min &&
                          lines_.is_head_of_column(other);
               });
    }

    // One of several dates of what is sold, each with its price.
    bool is_listed(const InvoiceLine& line) const
    {
        // Two rows in succession are needed, both with a price to the right and the lower one
        // beginning with a date. One such row alone might be a date with the total beside it.
        const InvoiceLine* next = lines_.below(line);
        const auto date = next ? date_pattern().find(next->text()) : std::nullopt;
        return date && date->start == 0 && is_sold(line, "") && is_sold(*next, "");
    }

    // Its own date may stand there, but was misread.
    bool asks_for_date() const
    {
        // A line marked as the invoice date doesn't count if its words mean the day of supply, for
        // then its date has been read as that.
        return std::ranges::any_of(lines_.all(), [](const InvoiceLine& line) {
            return std::ranges::find(INVOICE_DATE, line.label) != INVOICE_DATE.end() &&
                   meaning_of(plain(line.text())).role != Role::tax;
        });
    }

    // What is sold has dates, too: "Safety course, 3 May 2026   780.00".
    bool is_sold(const InvoiceLine& line, const std::string& label) const
    {
        // A label with this invoice's own number is its title and no item, even with an amount in
        // the same row.
        if (!number_.empty() && label.find(number_) != std::string::npos)
            return false;
        // Two decimals are required, so a quantity or an item number isn't taken for a price.
        static const Regex PRICE(R"(^\D{0,5}\d[\d.,' ]*[.,]\d\d\b)");
        for (const InvoiceLine* next = lines_.right_of(line); next; next = lines_.right_of(*next))
            if (PRICE.find(next->text()) && amount_in(next->text()))
                return true;
        return false;
    }

    // Goes through the sentences and keeps the periods for paying. Each sentence gives one entry,
    // so that `end_of_term` can take the longest period in it and compare the sentences with each
    // other.
    void read_terms(const Paragraph& paragraph)
    {
        static const Regex OTHER(
            R"(reklam|ruckgab|rucksend|widerruf|return|refund|complain|claim|beanstand|mahn|verzug|\blate\b|overdue|interest|zins|)"
            R"(penale|prodlen|\burok|warrant|garantie|gultig|valid|kundig|cancel|notice)"),
            UNCLEAR(R"(monatsende|end of (?:the )?month|\beom\b|konce? mesice)"), // "30 days end of month"
            ITS_TERM(R"(\d+.?(?:day|tage?|week|wochen?|month|monate?|dni)s? $)"),
            DISCOUNT(R"(\bskonto|discount|slev|zlav|\d ?% )"),
            DELIVERED_THEN(
                R"((?:liefer|leistungs)\w*(?:datum|tag|zeitpunkt)\W+(?:=|entspricht|ist gleich)\W+(?:dem |das )?(?:rechnungs|ausstellungs)datum|)"
                R"((?:entspricht|ist) (?:das |der )?(?:liefer|leistungs)\w* dem rechnungsdatum|)"
                R"(rechnungsdatum (?:entspricht|ist gleich|ist zugleich|ist auch) (?:dem |das )?(?:liefer|leistungs))"),
            TAX_POINT(R"(^(?:date\W+(?:and )?)?tax p(?:oin)?t)"),
            INSTALMENTS(
                R"(teilbetrag|teilzahlung|\braten\b|\brate\b[^.]* (?:fallig|bis)\b|instal+ment|splatk)"),
            WITHOUT_IT(R"(\bnet(?:to)? \d\d\b)"), // "2% 10, net 30"
            NO_DISCOUNT(R"(ohne (?:abzug|\bskonto)|kein\w* skonto|\bskonto\w* (?:ist )?nicht|no discount)");
        // By line and not by paragraph, because the label has to be at the beginning and may be in
        // any line. The flags are only ever set, so one paragraph is enough for the whole invoice.
        for (const Paragraph::Part& part : paragraph.parts)
            has_tax_point_ |= TAX_POINT.find(plain(part.line->text())).has_value();
        has_instalments_ |= INSTALMENTS.find(plain(paragraph.text)).has_value();
        is_delivered_then_ |= DELIVERED_THEN.find(plain(paragraph.text)).has_value();
        for (std::size_t start = 0; start < paragraph.text.size();) {
            const auto [from, to] = paragraph.sentence_at(start);
            // The loop ends only because a sentence ends behind where it starts.
            start = to;
            std::string sentence = plain(paragraph.text.substr(from, to - from));
            const InvoiceLine& line = *paragraph.parts[paragraph.part_at(from)].line;
            // "30 days" may have its label beside or above it, as with "Payment terms". Only short
            // texts without a full stop count, since a longer one is a sentence of its own.
            std::string around;
            for (const InvoiceLine* label : {lines_.left_of(line), lines_.above(line)})
                if (label && label->words.size() <= WORDS_OF_LABEL && !label->text().ends_with('.'))
                    around += plain(label->text()) + " ";
            const auto month = month_in(sentence);
            if (const auto other =
                    month ? std::nullopt : OTHER.find(sentence)) { // "..., or we charge interest"
                // Everything from such a word on is dropped: in "Pay within 14 days, or interest
                // is due after 30 days" only the 14 days remain. A period right before the word
                // belongs to it and goes as well.
                sentence.erase(other->start);
                if (const auto term = ITS_TERM.find(sentence)) // "90 day warranty"
                    sentence.erase(term->start);
            }
            // "30 days end of month" can be counted in more than one way, so it gives no term
            // rather than a wrong date.
            if (!payment().find(around + sentence) || (!month && UNCLEAR.find(sentence)))
                continue;
            std::vector<Term> terms = month ? std::vector{*month} : periods_in(sentence);
            // A single period in a sentence with a discount is the time for the discount, and the
            // full term isn't known. It is kept if there are several, if the discount is ruled
            // out, or if "net 30" names the full one.
            if (!terms.empty() && (terms.size() > 1 || !DISCOUNT.find(sentence) ||
                                   NO_DISCOUNT.find(sentence) || WITHOUT_IT.find(sentence)))
                terms_.emplace_back(std::move(terms), &line);
        }
    }

    // "By the end of next month", "bis zum 10. des Folgemonats".
    static std::optional<Term> month_in(const std::string& sentence)
    {
        // The group holds the day, if there is one: "by the 10th of the following month" is day
        // 10. "End of next month" has none and gives 0, which is LAST_DAY.
        static const Regex NEXT_MONTH(
            R"(\b(?:end|last|ende|ultimo|letzten|konce|posledniho|(\d\d?))(?:\.|st|nd|rd|th)?(?: (?:tag|day|dne))?)"
            R"((?: of)?(?: the| des)? (?:(?:next|following) month|month (?:following|after)|folgemonat|)"
            R"((?:nachsten|kommenden|folgenden|darauffolgenden) monats|(?:nasledujiciho|pristiho|dalsiho) mesice))"),
            THIS_MONTH(
                R"(\b(?:bis|by|before|until|do|zum)\W+(?:zum |the )?(?:monatsende|ende (?:des|dieses) (?:laufenden )?monats|)"
                R"(end of (?:the |this )?month|konce (?:tohoto )?mesice))");
        if (const auto next = NEXT_MONTH.search(sentence))
            return Term{Term::Kind::day_of_month, 1,
                        next->group(1) ? number_of(std::string(*next->group(1))) : 0};
        // No months are added here, so an invoice of 3 May is due on 31 May.
        return THIS_MONTH.find(sentence) ? std::optional(Term{Term::Kind::day_of_month}) : std::nullopt;
    }

    static std::vector<Term> periods_in(const std::string& sentence)
    {
        // A count is a number, in which the letter o may stand for a misread 0, or one or two
        // words. It may be repeated in brackets, as in "thirty (30) days".
        static const std::string COUNT = R"(\b(\d[\do]{0,2}|[a-z]+(?:-[a-z]+)?)[\s-]?(?:\([\w -]+\)\s?)?)";
        static const Regex DAYS(COUNT + R"((?:kalender|calendar )?(?:tage?n?|days?|dn[uiy]|dni)\b)"),
            WEEKS(COUNT + R"((?:wochen?|weeks?|tydn[a-z]*)\b)"), FORTNIGHT(R"(\b(a|one)\Wfortnight\b)"),
            NET(R"(\bnet(?:to)?\s?(\d{1,3})\b(?!\s?%|[.,]\d))"),
            MONTHS(
                R"(\b(?:innerhalb|binnen|within|do)(?: von)? (\d|[a-z]+) (?:monat(?:en?|s)?|months?|mesic[eu]?)\b)");
        // "14 days from delivery" counts from the supply, but not if an invoice is named soon
        // after, as then that is where the count begins.
        static const Regex FROM_DELIVERY(
            R"(^\W*(?:netto )?(?:of|from|after|following|ab|nach|od|po)\W(?!.{0,50}(?:rechnung|invoice|\bbill|faktur))(?:[a-z]+\W+){0,2}?)"
            R"((?:(?:waren)?(?:aus|an)?liefer|leistung|montage|einbau|abnahme|fertigstell|ubergabe|versand|deliver|fitting|install|completion|)"
            R"(suppl|collection|dispatch|dodan|dodav|predan|prevzeti|proveden|uskutecn|zdanit|duzp))");
        // Periods after which interest is due or reminders are sent are no time to pay in, though
        // they have the same form. They are known by the words just before or behind them.
        static const Regex LATE( // "Balances over 30 days accrue interest"
            R"(\b(?:over|past|beyond|exceeding|older than|(?<!no )(?<!not )(?:more|longer) than|uber|(?:langer|alter) als|(?<!nicht )mehr als|(?:vice|dele|starsi|starsich) nez)\W*$)"),
            AFTER_DUE(
                R"(^\W*(?:past due|overdue|(?:after|from|past) (?:the |its )?due|nach (?:der |ihrer )?falligkeit|po (?:datu )?splatnosti))");
        std::vector<Term> terms;
        // The last value turns the count into the unit of the term: "2 weeks" and "a fortnight"
        // are both 14 days. "Net 30 days" matches twice, which does no harm, as only the longest
        // period counts.
        for (const auto& [pattern, kind, count] :
             {std::tuple(&DAYS, Term::Kind::days, 1), std::tuple(&NET, Term::Kind::days, 1),
              std::tuple(&WEEKS, Term::Kind::days, 7), std::tuple(&FORTNIGHT, Term::Kind::days, 14),
              std::tuple(&MONTHS, Term::Kind::months, 1)})
            for (auto match = pattern->search(sentence); match;
                 match = pattern->search(sentence, match->span()->end))
                if (const int number = number_of(std::string(*match->group(1))); number > 0) {
                    const std::string behind = sentence.substr(match->span()->end);
                    if (!LATE.find(sentence.substr(0, match->span()->start)) && !AFTER_DUE.find(behind))
                        terms.push_back(
                            {kind, count * number, LAST_DAY, FROM_DELIVERY.find(behind).has_value()});
                }
        return terms;
    }

    // Takes digits or a number written out, in the forms that the languages use after "within".
    static int number_of(std::string text) // 0 = it is none
    {
        static const std::map<int, std::string_view> WORDS{{1, "a one einem einer eines jednoho"},
                                                           {2, "two zwei dvou dva"},
                                                           {3, "three drei tri"},
                                                           {4, "four vier ctyr"},
                                                           {5, "five funf peti pet"},
                                                           {6, "six sechs sesti sest"},
                                                           {7, "seven sieben sedmi sedm"},
                                                           {8, "eight acht osmi osm"},
                                                           {10, "ten zehn deseti deset"},
                                                           {12, "twelve zwolf dvanacti dvanact"},
                                                           {14, "fourteen vierzehn ctrnacti ctrnact"},
                                                           {15, "fifteen funfzehn patnacti patnact"},
                                                           {20, "twenty zwanzig dvaceti dvacet"},
                                                           {21, "twenty-one einundzwanzig"},
                                                           {28, "twenty-eight achtundzwanzig"},
                                                           {30, "thirty dreissig triceti tricet"},
                                                           {45, "forty-five funfundvierzig"},
                                                           {60, "sixty sechzig sedesati sedesat"},
                                                           {90, "ninety neunzig devadesati devadesat"}};
        int number = 0;
        // Only in a text with digits, so that "3o" becomes 30 but "two" keeps its o.
        if (has_digits(text)) // "3o" was misread
            std::ranges::replace(text, 'o', '0');
        if (std::from_chars(text.data(), text.data() + text.size(), number).ec == std::errc())
            return number;
        const auto word = std::ranges::find_if(WORDS, [&](const auto& entry) {
            // The blanks around both make it match whole words only; without them "ein" would be
            // found in "einem".
            return fmt::format(" {} ", entry.second).find(" " + text + " ") != std::string::npos;
        });
        return word == WORDS.end() ? 0 : word->first;
    }

    // The surest ones that differ.
    std::vector<const Found*> best(Role role, const Date& first = {}, const Date& last = {9999, 12, 31}) const
    {
        // These point into `found_`, so they must not be kept across a call of `add`, which may
        // move its elements.
        std::vector<const Found*> result;
        for (const Found& found : found_) {
            if (found.meaning.role != role || *found.date.value < first || *found.date.value > last)
                continue;
            // A surer date throws out all collected so far, and a weaker one fails the test below,
            // so those left share one rank.
            if (!result.empty() && found.meaning.sureness > result[0]->meaning.sureness)
                result.clear();
            if (result.empty() || (found.meaning.sureness == result[0]->meaning.sureness &&
                                   std::ranges::none_of(result, [&](const Found* other) {
                                       // The same day found again is no contradiction. The first
                                       // finding stays, and with it its place on the page.
                                       return other->date.value == found.date.value;
                                   })))
                result.push_back(&found);
        }
        return result;
    }

    // Returns a date only if there is just one candidate: two different ones of equal rank give
    // nothing, and the caller goes on to its next source.
    cloud::DateField surest(Role role, const Date& first = {}, const Date& last = {9999, 12, 31}) const
    {
        const auto found = best(role, first, last);
        return found.size() == 1 ? cloud::DateField(found[0]->date) : std::nullopt;
    }

    // A bare position or "vom" is only LONE_DATE and doesn't count; even a plain "Date" does.
    bool has_named_issue() const
    {
        const auto found = best(Role::issue);
        return !found.empty() && found[0]->meaning.sureness > LONE_DATE;
    }

    cloud::DateField issue_date() const
    {
        const auto found = best(Role::issue);
        // If the term counted from one ends on the other, the first is the date of issue and the
        // second the due date. Both orders are tried, as either may have been found first.
        if (found.size() == 2) // "Date 30.11.2026", and below "10 days net: Date 10.12.2026"
            for (const auto& [one, other] : {std::pair(found[0], found[1]), std::pair(found[1], found[0])})
                if (const auto end = end_of_term(*one->date.value); end && end->value == other->date.value)
                    return one->date;
        // Lists on later pages have a "Date", too.
        if (!found.empty() && found[0]->meaning.sureness == DATE_ALONE) {
            // Only for dates labelled with a mere "Date". If the first page has just one of them,
            // it wins over those of the later pages; with two it stays undecided.
            auto is_first = [](const Found* one) { return one->date.page_index == 0; };
            if (std::ranges::count_if(found, is_first) == 1)
                return (*std::ranges::find_if(found, is_first))->date;
        }
        return surest(Role::issue);
    }

    // The longest term of a sentence: the shorter ones have a discount.
    cloud::DateField end_of_term(const Date& issue, const std::optional<Date>& delivery = {}) const
    {
        // Each sentence is counted from the date of issue by itself, and all must end on the same
        // day, or there is no result.
        std::optional<Date> end;
        for (const auto& [terms, line] : terms_) {
            std::optional<Date> longest;
            for (const Term& term : terms)
                longest = std::max(longest, end_of(term, issue, delivery));
            // One sentence that can't be counted voids the others as well, since it may mean a
            // different day.
            if (!longest || (end && *end != *longest))
                return {};
            end = longest;
        }
        // The date isn't printed anywhere, so its box is that of the line where the first sentence
        // with a term begins.
        return end ? cloud::DateField(lines_.field(*end, terms_[0].second->area, terms_[0].second->page))
                   : std::nullopt;
    }

    const InvoiceLines& lines_;
    const std::vector<Paragraph>& paragraphs_;
    const SlashDates order_;
    // As `plain` text, and empty if unknown; the rules that use it check for that, or for its
    // length.
    const std::string number_; // of the invoice
    std::vector<Found> found_;
    std::vector<Date> all_;                                               // also those of periods
    // The pointers lead into the lines given to the constructor, and are used for the box of a
    // computed date.
    std::vector<std::pair<std::vector<Term>, const InvoiceLine*>> terms_; // of each sentence
    bool has_tax_point_ = false; // as British invoices call their date
    bool has_instalments_ = false;
    bool is_delivered_then_ = false; // on the date of the invoice
};

}

// Sets the invoice, tax and due dates, replacing what was there. The invoice's number has to be
// read before this, as it tells the date of this invoice from those of others it mentions; without
// one, those rules are left out.
void read_dates(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines,
                const std::vector<Paragraph>& paragraphs, SlashDates order)
{
    Dates(lines, paragraphs, order, invoice.invoice_id ? *invoice.invoice_id->value : "").fill(invoice);
}

}
