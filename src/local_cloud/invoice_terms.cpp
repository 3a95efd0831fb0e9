/*
 * Finds the invoice date, the due date and the tax date in the text lines of an invoice, by labels
 * in English, German and Czech. The lines are first read for dates and for terms of payment; a
 * date that is not part of a period gets a role and a sureness from the words before it, behind
 * it, beside it or above it. The fields are filled afterwards: the surest date of a role wins, and
 * a missing due date may be reckoned from the invoice date and the term. The invoice number has to
 * be set before, since it tells this invoice's date from those of other papers.
 */
#include "local_cloud/invoice_terms.h"

#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>

namespace tarvik::local_cloud {
namespace {

enum class Role
{
    none,
    issue,
    due,
    payment, // "Payment date", which may also tell when it was paid
    tax
};

// What a text says about the date behind it, and how surely. That it is another date may be sure, too.
struct Meaning
{
    Role role = Role::none;
    int sureness = -1; // it says nothing
};

constexpr std::size_t WORDS_OF_SENTENCE = 6; // at least, in a whole line
// It is larger than what the patterns for days (three digits) and weeks (7 * 99 = 693) can yield,
// so it wins when the longest term of a sentence is taken.
constexpr int NEXT_MONTHS_END = 10000;       // a term that no number of days tells
constexpr int OTHER_SIDE =
    20; // so far from a date is what stands on the other side of the page, in its heights
// Their order is the ranking: surest() prefers the higher number, and the rules of a line compare
// them with < and >=. A new level has to fit in between, above the -1 of a text that says nothing.
constexpr int LONE_DATE = 0, DATE_ALONE = 1, PLACE_AND_DATE = 2, INVOICE_OF_DATE = 3, NAMED_DATE = 4;

// Words of paying, which alone tell no date. They confirm that "by 3 May" or "30 days" is about
// payment, and are sought in the whole sentence around it.
const Regex& payment()
{
    static const Regex WORDS(
        R"(zahl(?!ung(?:sart|seingang))|uberweis|begleich|ausgleich|netto|ohne abzug|fallig|abbuch|buchen|)"
        R"(einzug|einzieh|lastschrift|\bgeld|splatn|uhrad|zaplat|platb|\bpay|\bdue\b|\bnet\b|\bterms|remit|settle|transfer|gleichen|)"
        R"(debit|collect|anweis|\bkonto\b|\baccount\b|\bucet\b)");
    return WORDS;
}

// The first pattern that fits decides, so the order of the checks is part of the rules. The
// patterns are in lower case without accents, so callers pass the label through plain() first.
Meaning meaning_of(const std::string& label)
{
    static const Regex PAID(
        R"((?<!be )\bpaid|bezahlt|gezahlt|beglichen|uhrazen|zaplacen|received|erhalten|eingegangen|\bnext\b|reading)"),
        DUE_UNTIL( // whatever the sentence told before
            R"(\b(?:zahlbar|fallig|payable|splatn[aeyo]) (?:bis|bis zum|am|by|on|do|dne)\W*$)"),
        DUE(R"(\bdue\b|fallig|zahlbar|zahlungs(?:ziel|termin|frist)|zahl(?:termin|bar)|zu zahlen|zu begleichen|zahlungseingang|splatn|)"
            R"(uhradi?te?\b|(?:zahlung|zahlen|uberweisen|begleichen|abzug)\W(?:[a-z]+\W+)?(?:bis|spatestens)\W*$|zaplat\w*.* (?:do|nejpozdeji|dne)\W*$|to be paid|settlement|)"
            R"((?:uhrad[aey]|platb[ay]|zaplaceni) do\W*$|termin (?:uhrady|platby)|\bsplat\b|(?:datum|den) spl\b|inkas\w* dne|inkasovan|)"
            R"((?:pay(?:able|ment)?|paid|remit|reach us)\b[^.]* (?:by|on|before|until|deadline|no later(?: than)?)\W*$|\bvaluta\b|)"
            R"((?:last|latest) (?:payment date|date for payment)|(?:collection|direct debit) date|letzter zahlungstag|)"
            R"((?:einzug|abbuchung|lastschrift|abgebucht) (?:am|zum|per)\W*$|buchen wir)"),
        TAX(R"((?:leistungs|liefer|ausfuhrungs)\W?(?:datum|dat|tag|zeitpunkt)|\blief\W*datum|)"
            R"((?:datum|tag|zeitpunkt)\W(?:der )?(?:leistung|lieferung|ausfuhrung)|tax ?(?:point|date)|)"
            R"((?:supply|service|delivery|work|job|completion|performance|ship(?:ping|ment)?) date|(?:date|time) (?:of )?(?:supply|supplied|services?|delivery|work|comple|performance)|)"
            R"(^\W*(?:(?:work|service|job)s?\W)?(?:delivered|supplied|performed|completed|carried out)(?: on)?\W*$|)"
            R"(\bd\W?u\W?z\W?p\b|\buzp\b|zdan|uskut|\busk\b|\bzd\W+pl|(?:datum|den) (?:plneni|dodani|dodavky|poskytnuti|provedeni)|^\W*plneni (?:ke )?dn[ei]|)"
            R"(lieferschein\b.*\bv(?:om)?\W*$|^\W*(?:lieferung|leistung|ausfuhrung|montage|arbeiten|leistungserbringung|geliefert|ausgefuhrt|durchgefuhrt|erbracht)\W*)"
            R"((?:erbracht |erfolgt |ausgefuhrt |durchgefuhrt )?(?:am|vom)?\W*$)"),
        PAYMENT(R"(^\W*(?:payment date|date of payment|zahl(?:ungs)?datum|datum (?:platby|uhrady))\W*$)"),
        ISSUE(
            R"(^\W*date\W+(?:(?:and|&) )?tax ?point|^\W*(?:nummer|nr|number|no|cislo)\W+(?:(?:und|and|a) )?(?:datum|date)\b|(?:rechnungs?|beleg|faktura|fakturen|fakturierungs|ausstellungs?|ausfertigungs|ausgabe|erstell(?:ungs?)?|abrechnungs|gutschrifts?|)"
            R"(dokument(?:en)?|bescheid|brief|schreibens?|\b(?:re|rg|rech|rechn)\W?)\W?datum|)"
            R"((?:datum|tag) (?:der|des) (?:rechnung|beleg|ausstell|erstell|fakt|bescheid)|)"
            R"(ausgestellt|fakturiert|\b(?:rechnungs(?:stell|leg)|ausstell)ung\W*(?:am|vom)?\W*$|rechnung erstellt|belegtag|rechnungstag|)"
            R"(\b(?:inv(?:oice)?|bill(?:ing)?|issu(?:e|ing)|doc(?:ument)?|credit(?: note)?|statement|notice|posting)\W* (?:date|dt)\b|)"
            R"(date of (?:this )?(?:issue|invoice|bill)|date (?:issued|raised|created|prepared|invoiced|sent)|)"
            R"(^\W*(?:(?:invoice|bill) )?(?:issued?|raised|created|prepared|sent)(?: on)?\W*$|\binvoiced\b|invoice dated|\bbilled on|)"
            R"(\bvyst|vyhotov|datum (?:faktury|dokladu|vydani)|fakturac|fakturovano dne)"),
        OF_INVOICE(
            R"(^\W*(?:[a-z]+\W+)?[a-z]*(?:rechnung|faktura|invoice|gutschrift|credit note|dobropis|beleg|doklad|bescheid)\b.*)"
            R"((?:\bvom|\bof|\bdated?|\bze dne|\bzo dna|\bfrom|\bdatum|,)\W*$)"),
        OTHER(
            R"(^\W*(?:zu|zur|ihre?|k|ke|for|your|original|re|ref|storno)\b|bestell|\border|auftrag|angebot|quot|objednav|)"
            R"(zeitraum|period|obdobi|lieferschein|dodaci list|delivery note|gultig|valid)"),
        PLACE(
            R"(^(?!.*\b(?:bis|by|before|until|do|on)\b)[\d ]*(?:[^\d,.:]|\bst\.){2,30},\W*(?:den|dne|dna|am)?\W*$|)" // also "St. Gallen,"
            R"(^\W*(?:ve? [a-z]+(?: [a-z]+){0,3},? (?:dne|dna)|[a-z]+ den)\W*$)"),
        FROM(R"(^\W*(?:vom|zo dna|ze dne)\W*$)"), // which also tells of other papers
        LATER(
            R"(erstmals|\bnext\b|ab dem|kunftig|neue[rn]? (?:abschlag|rate)|dalsi zaloh|pristi|nova zaloha|zaloha od)"),
        ALONE(
            R"(^\W*(?:datum|date|dated|dne|den|erstellt(?: am)?|created(?: on)?|druckdatum|gedruckt(?: am)?|print(?:ed)?(?: date| on)?|vytisteno)(?:\W*\(.*\)|\W*dat(?:um|e))?\W*$)");
    auto has = [&](const Regex& pattern) { return pattern.find(label).has_value(); };
    // Comes before PAID because the end of the label counts more than what was said earlier: a
    // label that ends in "payable by" is a due date even if "received" stands before it.
    if (has(DUE_UNTIL) && !has(LATER))
        return {Role::due, NAMED_DATE};
    // Role none with full sureness is an answer of its own: it keeps the weaker rules from taking
    // this date for one of the invoice.
    if (has(PAID) || has(LATER))
        return {Role::none, NAMED_DATE};
    if (has(ISSUE))
        return {Role::issue, NAMED_DATE};
    if (has(PAYMENT))
        return {Role::payment, NAMED_DATE};
    if (has(DUE))
        return {Role::due, NAMED_DATE};
    if (has(TAX))
        return {Role::tax, NAMED_DATE};
    if (has(OTHER))
        return {Role::none, NAMED_DATE};
    // Asked after OTHER, so that "your invoice of" or "order ... of" is already settled as the
    // date of another paper.
    if (has(OF_INVOICE))
        return {Role::issue, INVOICE_OF_DATE};
    if (has(PLACE))
        return {Role::issue, PLACE_AND_DATE};
    if (has(FROM))
        return {Role::issue, LONE_DATE};
    return has(ALONE) ? Meaning{Role::issue, DATE_ALONE} : Meaning{};
}

// A term of payment in days, with the line that told it, so that a due date reckoned from it can
// point to a place on the page.
struct Term
{
    int days = 0; // or NEXT_MONTHS_END
    const InvoiceLine* line = nullptr;
};

// The constructor does all the reading and fill() only chooses among the results. It keeps a
// reference to the lines and pointers into them, so they have to outlive it.
class Dates
{
public:
    // number_ has to be set before the body runs, because read_dates() already compares labels
    // with it.
    Dates(const InvoiceLines& lines, SlashDates order, const std::string& number)
        : lines_(lines), number_(plain(number))
    {
        for (const InvoiceLine& line : lines.all()) {
            read_dates(line, order);
            read_term(line);
        }
    }

    // The steps build on each other: the invoice date comes first, since the due date is checked
    // against it and, if need be, reckoned from it.
    void fill(cloud::InvoiceDataV2& invoice) const
    {
        invoice.invoice_date = surest(Role::issue);
        invoice.due_date = surest(Role::due);
        invoice.tax_date = surest(Role::tax);
        // Dates of periods count here as well, so a single differing date anywhere keeps the tax
        // date from standing in for the invoice date.
        const bool is_only_date =
            invoice.tax_date && !asks_for_date() &&
            std::ranges::all_of(all_, [&](const Date& date) { return date == *invoice.tax_date->value; });
        if (!invoice.invoice_date && (has_tax_point_ || is_only_date))
            invoice.invoice_date = invoice.tax_date;
        // Without an invoice date there is nothing to check or reckon against, so a due date stays
        // as it was read.
        if (!invoice.invoice_date)
            return;
        const Date issue = *invoice.invoice_date->value;
        // Has to come before the next two steps: a due date before the issue is dropped here,
        // which lets the payment date or the term fill the gap.
        if (invoice.due_date && *invoice.due_date->value < issue)
            invoice.due_date.reset();
        // A payment date may also be the day the invoice was paid, so it counts as due only if it
        // is later than the issue; the same day is not enough.
        if (const cloud::DateField payment = surest(Role::payment);
            !invoice.due_date && payment && *payment->value > issue)
            invoice.due_date = payment;
        if (!invoice.due_date)
            invoice.due_date = end_of_term(issue);
        // Who asks takes the third date near two others for the tax date, but all that stand there have been
        // read.
        auto is_third = [&](const Date& date) { return date != issue && date != *invoice.due_date->value; };
        // The check for a due date has to stand first, as is_third reads its value. The date
        // itself stays; only its place on the page is removed.
        if (invoice.due_date && !invoice.tax_date && std::ranges::any_of(all_, is_third))
            invoice.due_date->bound_box.reset();
    }

private:
    struct Found
    {
        Meaning meaning;
        cloud::FieldDataV2<Date> date;
    };

    // Finds what looks like a date; date_in() decides whether it is one. The \1 asks for the same
    // separator on both sides of a month's name, as in "3-May-26", so a new capturing group before
    // it would break it.
    static const Regex& date_pattern()
    {
        static const Regex DATE(
            R"((?<![\d/-])(?:\d{4}\s?[-/.]\s?\d\d?\s?[-/.]\s?\d\d?|\d\d?\s?[./-]\s?\d\d?\s?[./-]\s?(?:\d{4}|\d\d)|)"
            R"(\d\d?\s?(?:\.|st|nd|rd|th)?\s?(?:of )?[^\W\d]{3,12}\.?,?\s?\d{4}|\d\d?([-/.])[^\W\d]{3,9}\1(?:\d{4}|\d\d)|)"
            R"([^\W\d]{3,12}\.?\s?\d\d?(?:st|nd|rd|th)?(?:,\s?|\s)\d{4})(?!\d))");
        return DATE;
    }

    // Gives each date that can be read and is not part of a period a meaning, from the text
    // between it and the date before.
    void read_dates(const InvoiceLine& line, SlashDates order)
    {
        static const Regex GOES_ON(R"(^\s*(?:-|\u2013|bis|to|do|until)\s*\d)"),
            BOTH(R"(\bdate\W+(?:(?:and|&) )?tax ?point)"),
            WENT_ON(R"(\d\.?\s*(?:-|\u2013|bis|to|do|until)\s*$)");
        const std::string text = line.text();
        std::size_t start = 0;
        for (auto span = date_pattern().find(text); span; span = date_pattern().find(text, span->end)) {
            static const Regex SENTENCE_END(R"((?:[^\W\d]{5,}|\))\. (?=[[:upper:]]))");
            std::string before = text.substr(start, span->start - start);
            // Drops finished sentences, so that only the last one labels the date. Five letters or
            // a bracket must stand before the full stop, so that short forms such as "Nr." or
            // "St." do not end a sentence.
            while (const auto end = SENTENCE_END.find(before))
                before.erase(0, end->end);
            const std::string after = text.substr(span->end);
            // In "1 May 2026 to 31 May 2026" the first date is followed by "to 31" and the second
            // is preceded by "2026 to", so both are left out.
            const bool is_period = GOES_ON.find(plain(after)) || WENT_ON.find(text.substr(0, span->start));
            const auto date = date_in(text.substr(span->start, span->size()), order);
            // Moves on even if the date is unreadable or part of a period, so that the label of
            // the next date does not reach back over it.
            start = span->end;
            // Before the check for periods, since fill() also looks at their dates.
            if (date)
                all_.push_back(*date);
            if (!date || is_period)
                continue;
            found_.push_back({meaning(line, plain(before), plain(after), plain(text.substr(0, span->start))),
                              lines_.field(*date, line.area_from(word_at(line, span->start)), line.page)});
            const InvoiceLine *left = lines_.left_of(line), *head = lines_.above(line);
            // "Date and tax point" names two dates in one, so the same date is stored again as the
            // tax date. The words may stand before it, to its left or above it.
            for (const std::string& label : {before, left ? left->text() : "", head ? head->text() : ""})
                if (found_.back().meaning.role == Role::issue && BOTH.find(plain(label))) {
                    found_.push_back({{Role::tax, NAMED_DATE}, found_.back().date});
                    break;
                }
        }
    }

    // The text's length less that of the text from the next word on is where the next word starts.
    // In "Datum: 3 May 2026" byte 7 gives word 1, as word 1 starts at 7 and word 2 at 9.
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
        const Meaning meaning = meaning_of(label);
        const std::string text = label.substr(0, label.find_last_not_of(" ,;:/|") + 1);
        // A label that says nothing by itself but ends in the invoice number still tells its date.
        // Numbers of one or two characters are left out, as they could end a label by chance.
        if (meaning.sureness < 0 && number_.size() > 2 && text.ends_with(number_))
            return {Role::issue, INVOICE_OF_DATE}; // "Receipt 4711   3 May 2026"
        // With the number 4711, "invoice 4711 of" keeps its meaning, while "invoice 4500 of"
        // becomes the date of another invoice. Without a known number the label is believed.
        const bool is_another = meaning.sureness == INVOICE_OF_DATE && has_digits(label) &&
                                !number_.empty() && label.find(number_) == std::string::npos;
        return is_another ? Meaning{Role::none, NAMED_DATE} : meaning;
    }

    // `before` begins behind the date before.
    Meaning meaning(const InvoiceLine& line, const std::string& before, const std::string& after,
                    const std::string& all_before) const
    {
        const Meaning own = meaning_in_line(line, before, after, all_before);
        // Only the first date of a line can continue the line above; where `before` was cut at an
        // earlier date or sentence, the two texts differ.
        const InvoiceLine* above = all_before == before ? lines_.above(line) : nullptr;
        // The line above must be long enough to be a sentence and start at nearly the same left
        // edge, within half a line's height; otherwise it is a label or another block.
        if (own.sureness >= 0 || !above || !has_letters(before) || above->words.size() < WORDS_OF_SENTENCE ||
            std::abs(above->area.x_min - line.area.x_min) > line.area.height() / 2)
            return own;
        // The line goes on where the one above ends, perhaps within a word.
        std::string whole = plain(above->text());
        // A hyphen at the end is dropped and the parts are joined without a space: "aus-" above
        // "gestellt am" becomes "ausgestellt am", which names the issue.
        whole = whole.ends_with('-') ? whole.substr(0, whole.size() - 1) + before : whole + " " + before;
        const Meaning sentence =
            meaning_of(whole.substr(whole.rfind(". ") == whole.npos ? 0 : whole.rfind(". ") + 2));
        // Joined lines are a guess, so only a label that names its date outright may count.
        return sentence.sureness == NAMED_DATE ? sentence : own;
    }

    // Tries the nearest text first: the words in the line, then the text to the left, then the
    // text above, and last a date that stands alone. The first answer ends the search, so moving a
    // step changes which label wins.
    Meaning meaning_in_line(const InvoiceLine& line, const std::string& before, const std::string& after,
                            const std::string& all_before) const
    {
        // Patterns that end in $ are meant for the text before the date, those that begin with ^
        // mostly for the text behind it or for a whole label.
        static const Regex UNTIL(
            R"(\b(?:bis|by|before|until|than|do|am|on|zum|dne)\b(?:\W+(?:zum|zu|spatestens|langstens|einschliesslich|inklusive|dem|dne|nejpozdeji|or|around|about))*)"
            R"((?:\W+[a-z]+(?:,|\W*\())?\W*$)"), // "by Friday, 3 May"
            ON(R"(\b(?:am|vom|on|dne|dna)\W*$)"),
            DONE(
                R"(^[^.]*\b(?:berechnen (?:wir|ich)|durchgefuhrt|erbracht|ausgefuhrt|geleistet|geliefert)e[nr]?\b)"),
            ON_DAY(R"(\b(?:am|on)\W*$)"), // "I delivered them on 3 May" has the verb at its end in German
            DELIVERED(R"(^[^.,;]*\b(?:durchgefuhrt|erbracht|ausgefuhrt|geleistet|geliefert|ubergeben)\b)"),
            DONE_ON(
                R"((?:(?:lieferung|leistung|montage|ausfuhrung|arbeiten)(?: (?:und|u\.) [a-z]+)?|carried out|performed|completed|delivered|supplied|provided|durchgefuhrt|erbracht|ausgefuhrt|)"
                R"(provedene|dodane)\W+(?:on|am|dne|dna)\W*$)"),
            NEXT_TEXT(R"(^\s*[/|;\u2013\u00b7-])"),
            DISCOUNT(R"(^(?:[^.,;]|[.,]\d|abzg?l?\.)*(?:\bskonto|discount|slev|zlav|%))"),
            DISCOUNT_UNTIL(
                R"((?:\bskonto|discount|slev|zlav|%|bei zahlung|if paid|when paid|pri (?:uhrade|platbe))[^,;]*$)"),
            FROM(R"(^\W*(?:vom|zo dna|ze dne)\W*$)"),
            OTHER_INVOICES(
                R"(^\W*(?:(?:outstanding|previous|prior|unpaid|open|past due) (?:invoices|balances|items|statements)|)"
                R"(offene (?:posten|rechnungen)|(?:fruhere|bisherige) rechnungen|neuhrazene|predchozi))"),
            TIME(R"(^\s*\d\d?:\d\d\b)"), // of a till
            NEXT_DATE(R"(\d\d?[./]\s?\d)");
        // What follows the next date belongs to that one, so a discount mentioned there must not
        // count here.
        const std::string rest =
            after.substr(0, NEXT_DATE.find(after) ? NEXT_DATE.find(after)->start : after.size());
        // "2 % discount if paid by 3 May" looks like a due date, so the discount is ruled out
        // before the other rules see it.
        if (DISCOUNT.find(rest) || DISCOUNT_UNTIL.find(before))
            return {Role::none, NAMED_DATE};
        const bool is_from = FROM.find(before).has_value(); // which also tells of other papers
        if (has_letters(before)) {
            if (Meaning own = meaning_before(before);
                own.sureness >= 0 && !is_from &&
                (own.sureness != PLACE_AND_DATE || !has_letters(after) || NEXT_TEXT.find(after)))
                return own.sureness < NAMED_DATE && is_sold(line, before) ? Meaning{} : own;
            // In German the verb may follow the date, as in "am 3. Mai geliefert", so the words
            // behind it are checked as well.
            if (DONE_ON.find(before) || (ON.find(before) && DONE.find(after)) ||
                (ON_DAY.find(before) && DELIVERED.find(after)))
                return {Role::tax, INVOICE_OF_DATE};
            // "by" or "on" alone says little, so the sentence, with the lines it may run over, has
            // to speak of payment.
            if (!is_from && UNTIL.find(before) && payment().find(sentence(line, all_before + " " + after)))
                return {Role::due, INVOICE_OF_DATE};
        }
        const InvoiceLine *left = lines_.left_of(line), *head = lines_.above(line);
        // A colon may stand as a text of its own between label and date, so it is stepped over.
        while (left && left->text() == ":")
            left = lines_.left_of(*left);
        // In a row of values, their heads stand above.
        if (left && head && plain(left->text()) == number_ &&
            meaning_of(plain(head->text())).sureness >= DATE_ALONE)
            left = nullptr;
        if (left && FROM.find(plain(left->text()))) // a label of its own
            return {Role::issue, DATE_ALONE};
        // A text with its own date is no label for this one. What stands before the date is added,
        // as the label may be split between the two.
        if (left && has_letters(left->text()) && !date_pattern().find(left->text()))
            if (Meaning beside = meaning_before(plain(left->text()) + " " + before); beside.sureness >= 0)
                return beside.sureness == INVOICE_OF_DATE && is_sold(line, plain(left->text())) ? Meaning{}
                                                                                                : beside;
        // From here on the date has no words before it. Words that no rule knew leave it without a
        // meaning rather than let it pass as a lone date.
        if (has_letters(before))
            return is_from ? Meaning{Role::issue, before.find(':') == before.npos ? LONE_DATE : DATE_ALONE}
                           : Meaning{};
        // The title of a list of other invoices may stand over its first column, so the search
        // goes left from the head above the date.
        for (const InvoiceLine* title = head; title; title = lines_.left_of(*title))
            if (OTHER_INVOICES.find(plain(title->text())))
                return {Role::none, NAMED_DATE};
        // Heads of columns are left out, because the dates below them belong to what is sold.
        if (head && !has_digits(head->text()) && !lines_.is_head_of_column(*head)) {
            if (Meaning above = meaning_of(plain(head->text()));
                above.sureness >= 0 && above.sureness != PLACE_AND_DATE)
                return above;
            // "Date of" above "supply" says nothing by its lower row alone, but joined it names
            // the tax date.
            if (const InvoiceLine* start = lines_.above(*head); start && !has_digits(start->text()))
                if (Meaning above = meaning_of(plain(start->text() + " " + head->text()));
                    above.sureness >= 0 && above.sureness != PLACE_AND_DATE) // a label in two rows
                    return above;
        }
        const InvoiceLine* right = lines_.right_of(line);
        const bool follows_text = left && has_letters(left->text()) &&
                                  line.area.x_min - left->area.x_max < OTHER_SIDE * line.area.height();
        const bool is_left_alone = // "3 May 2026" on the left, "Project: 4711" on the right
            !left && right && right->area.x_min - line.area.x_max > OTHER_SIDE * line.area.height();
        // The weakest guess, made on the first page only: no words may follow, and no near text
        // may claim the date. A time of day behind it is allowed, as on receipts.
        const bool is_alone = line.page == 0 && !has_letters(after) && (!follows_text || is_in_head(line)) &&
                              (!right || !has_letters(right->text()) || is_left_alone || TIME.find(after));
        return is_alone ? Meaning{Role::issue, LONE_DATE} : Meaning{};
    }

    // Right of all other texts around, above what is sold.
    bool is_in_head(const InvoiceLine& line) const
    {
        // The line passes its own test, since its left edge is not beyond its right one. For a
        // height of 10, texts more than 40 higher or lower do not matter.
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

    // Its own date may stand there, but was misread.
    bool asks_for_date() const
    {
        // If a line is labelled as the invoice date and does not mean the tax date, fill() must
        // not put the tax date in its place.
        return std::ranges::any_of(lines_.all(), [](const InvoiceLine& line) {
            return std::ranges::find(INVOICE_DATE, line.label) != INVOICE_DATE.end() &&
                   meaning_of(plain(line.text())).role != Role::tax;
        });
    }

    // What is sold has dates, too: "Safety course, 3 May 2026   780.00".
    bool is_sold(const InvoiceLine& line, const std::string& label) const
    {
        // A label with the invoice number speaks of the invoice, even if an amount stands in the
        // same row.
        if (!number_.empty() && label.find(number_) != std::string::npos)
            return false;
        // Two decimals are required, so that a quantity or an article number to the right is not
        // taken for a price.
        static const Regex PRICE(R"(^\D{0,5}\d[\d.,' ]*[.,]\d\d\b)");
        for (const InvoiceLine* next = lines_.right_of(line); next; next = lines_.right_of(*next))
            if (PRICE.find(next->text()) && amount_in(next->text()))
                return true;
        return false;
    }

    // With the lines around, where it was broken.
    std::string sentence(const InvoiceLine& line, const std::string& text) const
    {
        const InvoiceLine *above = lines_.above(line), *below = lines_.below(line);
        // Lines belong together if their left edges differ by less than a line's height; others
        // are likely another block.
        auto belongs = [&](const InvoiceLine* other) {
            return other && std::abs(other->area.x_min - line.area.x_min) < line.area.height();
        };
        return (belongs(above) ? plain(above->text()) + " " : "") + text +
               (belongs(below) ? " " + plain(below->text()) : "");
    }

    // The longest of a sentence: the shorter ones have a discount.
    void read_term(const InvoiceLine& line)
    {
        static const Regex DAYS(
            R"(\b(\d{1,3}|[a-z]+)\s?(?:\(\w+\)\s?)?(?:kalender|calendar )?(?:tage?n?|days?|dn[uiy]|dni)\b)"),
            WEEKS(R"(\b(\d{1,2}|[a-z]+)\s?(?:wochen?|weeks?|tydn[a-z]*)\b)"),
            NET(R"(\bnet(?:to)?\s?(\d{1,3})\b(?!\s?%|[.,]\d))"),
            OTHER(
                R"(reklam|ruckgab|rucksend|widerruf|return|refund|complain|beanstand|mahn|verzug|\blate\b|overdue|interest|zins|)"
                R"(penale|warrant|garantie|gultig|valid|kundig|cancel|notice|monatsende|end of (?:the )?month|\beom\b|konce? mesice)"),
            DISCOUNT(R"(\bskonto|discount|slev|zlav|\d ?% )"),
            NEXT_MONTH(
                R"((?:end|last day) of (?:the )?(?:(?:next|following) month|month (?:following|after))|)"
                R"((?:ende|letzten(?: tag)?) des (?:folge|(?:nachsten|kommenden|folgenden) )monats|)"
                R"(konce (?:nasledujiciho|pristiho|dalsiho) mesice)"),
            TAX_POINT(R"(^(?:date\W+(?:and )?)?tax point)"),
            NO_DISCOUNT(R"(ohne (?:abzug|\bskonto)|kein\w* skonto|\bskonto\w* (?:ist )?nicht|no discount)");
        const InvoiceLine *left = lines_.left_of(line), *above = lines_.above(line),
                          *below = lines_.below(line);
        const std::string own = plain(line.text());
        // Kept across all lines and set before any sentence is skipped, since a tax point needs no
        // words of payment.
        has_tax_point_ |= TAX_POINT.find(own).has_value();
        const bool goes_on = below && std::abs(below->area.x_min - line.area.x_min) < line.area.height();
        std::string around;
        for (const InvoiceLine* label : {left, above})
            around += label ? plain(label->text()) + " " : "";
        std::size_t start = 0;
        // The line below is added so that a term broken over two lines, "within 14" and "days", is
        // still found.
        for (const std::string& sentence : split(own + (goes_on ? " " + plain(below->text()) : ""), ". ")) {
            // Such a sentence is read when its own line comes up. "pay within 14 days." has 19
            // characters, and the next sentence starts at 18 + 2 = 20, so it is skipped here.
            const bool is_next_line = start >= own.size();
            start += sentence.size() + 2;
            // The word of payment may come from a label to the left or above. OTHER also knows
            // "end of the month", so the end of the next month has to be exempt from it.
            if (is_next_line || !payment().find(around + sentence) ||
                (OTHER.find(sentence) && !NEXT_MONTH.find(sentence)))
                continue;
            std::vector<int> terms =
                NEXT_MONTH.find(sentence) ? std::vector{NEXT_MONTHS_END} : terms_in(sentence, {&DAYS, &NET});
            for (int weeks : terms_in(sentence, {&WEEKS}))
                terms.push_back(7 * weeks);
            // A single term beside a discount is taken as that of the discount and skipped, unless
            // the text denies a discount. "2 % Skonto 10 Tage, 30 Tage netto" has two, and the
            // longer one, 30, is kept.
            if (!terms.empty() &&
                (terms.size() > 1 || !DISCOUNT.find(sentence) || NO_DISCOUNT.find(sentence)))
                terms_.push_back({std::ranges::max(terms), &line});
        }
    }

    // Collects the numbers in the first group of each pattern, as digits or as words, so every
    // pattern passed in needs that group.
    static std::vector<int> terms_in(const std::string& sentence, const std::vector<const Regex*>& patterns)
    {
        static const std::map<std::string, int, std::less<>> WORDS{
            {"einer", 1}, {"one", 1},     {"zwei", 2},      {"two", 2},      {"dvou", 2},
            {"drei", 3},  {"three", 3},   {"vier", 4},      {"four", 4},     {"sieben", 7},
            {"acht", 8},  {"zehn", 10},   {"vierzehn", 14}, {"zwanzig", 20}, {"dreissig", 30},
            {"seven", 7}, {"ten", 10},    {"fourteen", 14}, {"thirty", 30},  {"sixty", 60},
            {"sedmi", 7}, {"deseti", 10}, {"ctrnacti", 14}, {"triceti", 30}};
        std::vector<int> terms;
        for (const Regex* pattern : patterns)
            for (auto match = pattern->search(sentence); match;
                 match = pattern->search(sentence, match->span()->end)) {
                const std::string number(*match->group(1));
                int days = 0;
                // The patterns allow at most three digits, so the number fits. A word that is not
                // in the table leaves 0 and is dropped below, as in "working days".
                if (has_digits(number))
                    std::from_chars(number.data(), number.data() + number.size(), days);
                else if (auto word = WORDS.find(number); word != WORDS.end())
                    days = word->second;
                if (days > 0)
                    terms.push_back(days);
            }
        return terms;
    }

    // Gives nothing if the surest dates disagree, as a wrong date is worse than a missing one.
    cloud::DateField surest(Role role) const
    {
        const Found* best = nullptr;
        bool is_clear = true;
        for (const Found& found : found_) {
            if (found.meaning.role != role || (best && found.meaning.sureness < best->meaning.sureness))
                continue;
            const bool is_surer = !best || found.meaning.sureness > best->meaning.sureness;
            // Two different dates of equal sureness make the role unclear, and a third that
            // repeats the first does not mend that; only a surer one starts afresh.
            is_clear = is_surer || (is_clear && *found.date.value == *best->date.value);
            if (is_surer)
                best = &found;
        }
        return best && is_clear ? cloud::DateField(best->date) : std::nullopt;
    }

    // Counts only if all terms found agree; with 14 days in one place and 30 in another there is
    // no due date.
    cloud::DateField end_of_term(const Date& issue) const
    {
        if (terms_.empty() ||
            std::ranges::any_of(terms_, [&](const Term& t) { return t.days != terms_[0].days; }))
            return {};
        Date start = issue;
        int days = terms_[0].days;
        if (days == NEXT_MONTHS_END) { // the day before the month after it
            // An issue in November gives 12, so 12 / 12 = 1 year on and month 12 % 12 + 1 = 1: 1
            // January less a day is 31 December. December gives 13 and leads to 31 January.
            const int months = issue.month + 1;
            start = {issue.year + months / 12, months % 12 + 1, 1};
            days = -1;
        }
        // 30 days from 3 May 2026 end on 2 June 2026.
        const DateTime end = DateTime({.year = start.year, .month = start.month, .day = start.day}) +
                             std::chrono::hours(24) * days;
        // The date stands nowhere on the page, so the field points to the line that told the term.
        return lines_.field(end.date(), terms_[0].line->area, terms_[0].line->page);
    }

    const InvoiceLines& lines_;
    // In plain text like the labels it is compared with, and empty if the number is unknown.
    const std::string number_; // of the invoice
    // Also holds dates with the role none, which surest() passes over.
    std::vector<Found> found_;
    std::vector<Date> all_; // also those of periods
    std::vector<Term> terms_;
    bool has_tax_point_ = false; // as British invoices call their date
};

}

// Expects invoice_id to be filled already; without it the number is empty and the rules that
// compare it do not apply.
void read_dates(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines, SlashDates order)
{
    Dates(lines, order, invoice.invoice_id ? *invoice.invoice_id->value : "").fill(invoice);
}

}
