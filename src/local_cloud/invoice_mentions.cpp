/*
 * Turns the recognised lines of an invoice into a list of the parties named on it, each with name,
 * address, role and a score of how much it looks like the sender. The lines are first cut into
 * pieces at commas, dashes and the like, and those of sold items are dropped. Then several passes
 * run in a fixed order and share one growing list: addresses in one row, stacked addresses,
 * headings, lone companies, and a signed person at the top. Later passes look up what earlier ones
 * found, so that one party is not listed twice. The score comes last, since it compares the
 * mentions with each other.
 */
#include "local_cloud/invoice_mentions.h"

#include "local_cloud/invoice_names.h"
#include "local_cloud/invoice_tax_ids.h"
#include "local_cloud/invoice_values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr int LINES_OF_ADDRESS = 7;      // at most
constexpr double SAME_PARAGRAPH = 1.1;   // so far apart are its lines at most, in their heights
constexpr double ABOVE_SMALLER = 1.3;    // and in those of the smaller one,
constexpr double ABOVE_TOWN = 2.2;       // or so far, where an old rule leaves a blank row above the town
constexpr double SAME_EDGE = 0.6;        // so far apart may the edges of lines be
constexpr int WIDEST_INDENT = 4;         // in heights of a line
constexpr double SMALL_PRINT = 0.8;      // the sender's row above an address, beside whose letters
constexpr double WIDE_BLANK = 1.8;       // between two parts of one row, in its height
constexpr double LARGER_LETTERS = 1.3;   // of a title, compared with the address below it
constexpr std::size_t WORDS_OF_NAME = 8; // at most; more are a sentence
constexpr std::size_t LONGEST_NAME = 90; // bytes; what is longer is a sentence
// Less than the 4 points of an address in one row, and more than the 2 of a telephone line beside
// a name.
constexpr int SIGNED = 3;                // the evidence that a name below the letter is

// A part of a line between commas and the like.
struct Piece : Phrase
{
    // Points into the InvoiceLines, which must outlive the piece and leave its lines in place.
    // Lines are compared by this address, not by their text.
    const InvoiceLine* line = nullptr;
    bool is_continued = false; // stands behind another piece of its row
};

// An empty area gets no special treatment, its corners count like others. So a mention starts from
// the area of its town or name, not from a default one.
Area united(const Area& a, const Area& b)
{
    return {std::min(a.x_min, b.x_min), std::min(a.y_min, b.y_min), std::max(a.x_max, b.x_max),
            std::max(a.y_max, b.y_max)};
}

// The whole text has to be the code: "01067", "D-01067", "A-1010" or "110 00". Four digits without
// the letter of a country are not enough, as they may be a year or a number.
bool is_postal_code(const std::string& text)
{
    static const Regex CODE(R"(^(?:\d{5}|[A-Z]{1,2}-\d{4,5}|\d{3} \d\d)$)");
    return CODE.find(text).has_value();
}

// Not symmetric: the middle of a has to lie within the height of b. A small line from 40 to 50
// shares the row of a logo from 0 to 60, since 45 is inside, but the logo with its middle at 30
// does not share the row of the line.
bool share_row(const Area& a, const Area& b)
{
    return a.center_point().y > b.y_min && a.center_point().y < b.y_max;
}

// The head of a column may carry the same label, so callers ask is_head_of_column as well.
bool is_sum(const InvoiceLine& line)
{
    static const std::vector<const Labels*> SUMS{&TOTAL, &TOTAL_WITHOUT_TAX, &TOTAL_TAX, &AMOUNT_DUE};
    return std::ranges::any_of(
        SUMS, [&](const Labels* labels) { return std::ranges::find(*labels, line.label) != labels->end(); });
}

// The word may end a longer one, as in "Eingangsrechnung", but must not go on: "Rechnungsadresse"
// is no title. Folding to ASCII first lets one spelling stand for those with and without accents.
bool is_title(const Phrase& phrase)
{
    static const Regex TITLE(
        R"((?:rechnung|invoice|faktura|gutschrift|credit note|dobropis|danovy doklad)\b)");
    return TITLE.find(ascii_lower(to_ascii(phrase.text()))).has_value();
}

// "Stonegate Management" above "LLC", "Kettler &" above "Sons", "Zahnarztpraxis" above "Dr. Novak".
bool is_continued(const Phrase& upper, const Phrase& lower)
{
    // One sign is enough. Four of them look at one side alone, but a practice needs both:
    // "Zahnarztpraxis" above a street is complete, above "Dr. Novak" it is not.
    static const Regex OPEN(R"((?:&|\+|-|\b(?:und|and|a))$)"), GOES_ON(R"(^(?:&|\+|und\b|and\b))"),
        PRACTICE(R"(^(?i:[[:alpha:]]*(?:praxis|kanzlei|büro|ordinace|kancelář))$)"),
        TITLED(R"(^(?i:dr|mag|prof|dipl|ing|mudr|judr|mvdr)\b)");
    return (PRACTICE.find(upper.text()) && TITLED.find(lower.text())) ||
           begins_with_legal_form(lower.text()) || names_trade_alone(lower.text()) ||
           OPEN.find(upper.text()) || GOES_ON.find(lower.text());
}

// The upper part is taken by value, so the piece it was copied from stays as it is. What is
// neither words nor area, such as the page, comes from the upper part.
Phrase joined(Phrase upper, const Phrase& lower)
{
    upper.words.insert(upper.words.end(), lower.words.begin(), lower.words.end());
    upper.area = united(upper.area, lower.area);
    return upper;
}

// "Meisterbetrieb der Innung", "Member of the Guild", "Est. 1962"
bool is_description(const std::string& text)
{
    // "Meisterbetrieb" counts alone or before a small word such as "der", so "Meisterbetrieb
    // Huber" may still be a name. A legal form overrules the pattern: "Certified Plumbers Ltd" is
    // a company.
    static const Regex DESCRIPTION(
        R"(^(?i:(?:meister|fach|innungs|ausbildungs|familien)betrieb(?: (?:der|des|für|im|in|seit|nach)\b|$)|)"
        R"(mitglied\b|member of\b|öffentlich \w+er?\b|staatlich \w+er?\b|vereidigte|bestellte|zertifizierte?r?\b|)"
        R"((?:körperschaft|anstalt|stiftung) des öffentlichen rechts|(?:seit|since|est\.?|established|gegründet) \d|)"
        R"((?:regulated|licensed|insured|bonded|supervised|accredited|powered|printed|created|member) (?:and \w+ )?by\b|)"
        R"((?:fully )?(?:licensed|certified|accredited|approved|authorised|authorized|chartered|qualified) |)"
        R"(člen \w|rodinná firma|autorizovan))");
    return !has_legal_form(text) && DESCRIPTION.find(text);
}

bool is_name(const Phrase& phrase)
{
    // The salutations and departments are refused only if nothing but punctuation follows:
    // "Familie" is no name, "Familie Huber" may be one. The last salutation takes whatever ends
    // with the word "an" or "to", such as "Bill to:".
    static const Regex SALUTATION(
        R"(^(?i:herrn?|frau|herrn? und frau|eheleute|firma|familie|mr|mrs|mr and mrs|ms|.*\b(?:an|to))\W*$)"),
        DEPARTMENT(
            R"(^(?i:the (?:clerk|manager|directors?|secretary|treasurer|owners?|occupier)|)"
            R"(accounts? (?:payable|department)|finance (?:department|team)|buchhaltung|rechnungsprüfung)\W*$)"),
        SOMEBODY_ELSE(
            R"(^(?i:(?:\d\. ?)?(?:vorst(?:and|ände)|vorsitz|geschäftsführ|ansprechpartner|sachbearbeit|bearbeiter|jednatel|kontakt|contact)|c/o|f\.?a\.?o\b|for the attention|z\. ?hd|z\. ?h\.|zu händen|p\. ?a\.|p\.? ?adr|att(?:n|ention)\b|inh\.|inhaber\b|vystavil\b|p\. ?p\.))"),
        TITLE_ALONE(R"(^(?i:(?:mag|dr|prof|dipl|ing)[. ]*)+$)"),
        OTHER_VALUE(R"(\w: ?[^ ]*\d)"), // "Meter: 7GMT0041"
        DATE(R"(^(?i:jan|feb|mar|apr|ma[iy]|jun|jul|aug|sep|o[ck]t|nov|de[cz])[a-z]*\.? \d|^\d)"),
        SENTENCE(
            R"(\b(?:ist|sind|können|kann|werden|wird|wurden?|haben|hat|bitte|is|are|will|may|must|have|has|please|můžete|prosíme|jsou|bude)\b)");
    const std::string text = phrase.text();
    const auto digits = std::ranges::count_if(text, [](char c) { return c >= '0' && c <= '9'; });
    // Digits must make up less than half of the bytes: "Studio 54" has 2 of 9 and passes, "0351
    // 4711" has 8 of 9 and fails. An empty text fails here, too, as 0 is not less than 0. A
    // leading digit or a date is forgiven with a legal form, so "1a Reifen GmbH" passes and "1a
    // Reifen" does not.
    return text.size() <= LONGEST_NAME && 2 * digits < std::ssize(text) && !text.ends_with(':') &&
           !SALUTATION.find(text) && !DEPARTMENT.find(text) && !SOMEBODY_ELSE.find(text) &&
           !TITLE_ALONE.find(text) && !OTHER_VALUE.find(text) && (has_legal_form(text) || !DATE.find(text)) &&
           !SENTENCE.find(text) && !(begins_with_legal_form(text) && phrase.words.size() == 1) &&
           text.find('@') == text.npos && !text.starts_with("www.") && !is_title(phrase) &&
           !is_description(text) && std::ranges::any_of(phrase.words, [](const Phrase::Word& word) {
               return has_letters(word.plain) && word.plain.size() > 1;
           });
}

// As only the sender's own details do.
bool tells_contact(const std::string& text)
{
    // Capitals matter, and most words must stand alone, so "Hotel" is no telephone. A
    // "Geschäftsführer" after "Herrn" or "Frau" is the person a letter goes to and does not count.
    // A bare number such as "0351 / 4711" has to fill the text from its beginning to its end.
    static const Regex CONTACT(
        R"(@|www\.|\b(?:Tel|TEL|Phone|Telephone|Ph|Fon|Telefon|Fax|Mobil|IBAN|BIC|HR[AB]|FN|Amtsgericht|Registergericht|Firmenbuch\w*|Handelsregister\w*|Rejstříkový|(?<!errn )(?<!Frau )Geschäftsführ\w*|Registered|Zapsan\w*)\b|)"
        R"(\+\d\d[ (]*\d{2}|\(\d{3}\) \d{3}|(?<![\w/-])\d{3}-\d{3}-\d{4}\b|^(?:T|P|M|Tel)?[.: ]*0\d{2,4}[ /-]+\d[\d -]*$)");
    return CONTACT.find(text).has_value();
}

// The second value is the label's place in its list, and read_heading takes a lower one for the
// stronger heading. The lists are tried in this order, so a label found in two of them gets the
// earlier role. With Role::unknown the place means nothing.
std::pair<Role, std::size_t> role_of(std::string_view label)
{
    const std::pair<const Labels*, Role> roles[] = {
        {&VENDOR, Role::vendor}, {&CUSTOMER, Role::customer}, {&DELIVERY, Role::other}};
    for (const auto& [labels, role] : roles)
        if (auto found = std::ranges::find(*labels, label); found != labels->end())
            return {role, found - labels->begin()};
    return {Role::unknown, 0};
}

// "The Old Dairy, Mill Lane, Totnes TQ9 5JS" names nobody.
bool is_house(const std::string& text, const std::string& street)
{
    static const Regex HOUSE(
        R"(^(?:The )?Old |\b(?:House|Cottage|Farm|Barn|Yard|Rectory|Lodge|Court|Wharf|Estate|Business Park|Building|Tower|Floor)$)");
    // A number in the street speaks for a name in front of it, so "Mill House, 4 High Street" may
    // name somebody. add_row hands over an empty street where a company stands above, and then
    // "Mill House" is part of the address in any case.
    return HOUSE.find(text) && !has_digits(street) && !has_legal_form(text);
}

// "Total Fitness Ltd" has none.
bool has_label(const InvoiceLine& line)
{
    // Words that begin a company's name can be taken for a label. With a legal form in the line,
    // the label is believed only if it stands for a party, fills the line or ends with a colon.
    // The index needs a label_length above 0 wherever label is not empty.
    return !line.label.empty() &&
           (role_of(line.label).first != Role::unknown || line.is_label() || !has_legal_form(line.text()) ||
            line.words[line.label_length - 1].box.text.ends_with(':'));
}

// Judges the first words up to end. The phrase is a copy because cut_off shortens the one it is
// called on and returns the remainder. A front part that passes for a town as well is refused, so
// that no cut is made behind it.
bool ends_with_street(Phrase phrase, std::size_t end)
{
    phrase.cut_off(end);
    return is_street(phrase.text()) && !is_town(phrase.text());
}

bool ends_with_town(Phrase phrase, std::size_t end)
{
    phrase.cut_off(end);
    return is_town(phrase.text());
}

// "Muster, s.r.o.", "Muster, výrobní družstvo"
bool goes_on_with_form(const std::string& text)
{
    // The small letter tells the rest of a name from the next one: "Muster, výrobní družstvo"
    // stays together, while "Muster, Novak GmbH" is cut at the comma.
    static const Regex SMALL_LETTER("^[[:lower:]]");
    return begins_with_legal_form(text) || (SMALL_LETTER.find(text) && has_legal_form(text));
}

bool begins_contact(const std::string& text)
{
    // Case does not matter here, unlike in tells_contact, because the word must come first. It
    // must also be complete, so "Telford" does not begin a contact.
    static const Regex CONTACT(R"(^(?i:tel|telefon|telephone|phone|ph|fon|fax|mob|mobile?|e-?mail)\b)");
    return CONTACT.find(text).has_value();
}

// Gives at least one piece for each line, in the order of the lines and from left to right within
// them. Code that walks to a neighbour in the list, such as start_of_row, depends on this order.
// "Acme Ltd, 4 Mill Lane, York" becomes three pieces, and the last two are marked as continued.
std::vector<Piece> pieces_of(const InvoiceLines& lines)
{
    std::vector<Piece> pieces;
    for (const InvoiceLine& line : lines.all()) {
        Phrase rest = line;
        bool is_continued = line.is_continued;
        // The first piece of a line takes over the mark of the line itself, and exchange sets it
        // for those that follow.
        auto add = [&](Phrase&& part) {
            pieces.push_back({std::move(part), &line, std::exchange(is_continued, true)});
        };
        // The label of "Customer: Acme Ltd, 4 Mill Lane" is no part of the name.
        if (line.label_length > 0 && !line.is_label() &&
            line.words[line.label_length - 1].box.text.ends_with(':')) {
            Phrase value = rest.cut_off(line.label_length);
            add(std::exchange(rest, std::move(value)));
            // The value starts a row of its own. Marked as continued, it would be passed over by
            // row_above, and start_of_row would walk from it back into the label.
            is_continued = false;
        }
        // Starting at 1 and stopping before the last word leaves at least one word on both sides
        // of a cut, so a sign at either end of the line stays where it is. After a cut, i is set
        // to 0 and raised to 1 by the loop, and the remainder is searched from its beginning.
        for (std::size_t i = 1; i + 1 < rest.words.size(); ++i) {
            if (has_digits(rest.words[i].box.text) && is_town(rest.text(i)) && ends_with_street(rest, i)) {
                Phrase next = rest.cut_off(i); // "Hauptstr. 1  01067 Dresden"
                add(std::exchange(rest, std::move(next)));
                // What is left has passed for a town as a whole, so signs inside it cut no more.
                break;
            }
            if (begins_contact(rest.text(i)) &&
                ends_with_town(rest, i)) { // "Keighley BD21 4QT Mob: 07700 900418"
                Phrase next = rest.cut_off(i);
                add(std::exchange(rest, std::move(next)));
                i = 0;
                continue;
            }
            const std::string& sign = rest.words[i].box.text;
            // Blanks are needed on both sides, otherwise "Baden-Baden" would fall apart. Commas
            // and semicolons cut without them.
            const bool is_dash = (sign == "-" || sign == "–" || sign == "/") && !rest.words[i].touches_last &&
                                 !rest.words[i + 1].touches_last;
            // "Muster Papier – Novák & Sohn OHG"
            const bool is_in_name = is_dash && sign != "/" && !has_digits(line.text()) &&
                                    has_legal_form(line.text()) &&
                                    !has_legal_form(rest.text().substr(0, rest.text().find(sign)));
            if ((sign != "," && sign != ";" && !is_dash) || is_in_name || goes_on_with_form(rest.text(i + 1)))
                continue;
            // First the part behind the sign is taken off, then the sign itself, whose remainder
            // is thrown away. In the other order the sign would begin the next piece.
            Phrase next = rest.cut_off(i + 1);
            rest.cut_off(i);
            add(std::exchange(rest, std::move(next)));
            i = 0;
        }
        add(std::move(rest));
    }
    return pieces;
}

// Finds everybody who is named.
class Mentions
{
public:
    explicit Mentions(const InvoiceLines& lines) : lines_(lines), pieces_(pieces_of(lines))
    {
        // Must run before the other passes: it erases pieces, and from then on indices and
        // pointers into pieces_ are kept and have to stay valid.
        leave_out_items();
        // Rows come before stacks, because add_stack leaves a town alone that already lies in a
        // mention. A bare postal code is tried as well, for rows whose town went to the next line.
        for (std::size_t i = 0; i < pieces_.size(); ++i)
            if (is_town(pieces_[i].text()) || is_postal_code(pieces_[i].text()))
                add_row(i);
        // From the end: "1290 Ridge Avenue" looks like a town, until there is one below it.
        for (std::size_t i = pieces_.size(); i-- > 0;)
            if (is_town(pieces_[i].text()))
                add_stack(i);
        // By now the addresses are known, so a heading gives its role to the mention with the
        // address instead of making a second one from the name alone.
        for (const InvoiceLine& line : lines_.all())
            read_heading(line);
        for (const Piece& piece : pieces_)
            add_company(piece);
        add_letterhead();
        // Waits for the passes above, since is_letterhead compares a mention with the others. The
        // points are added, so a signed letterhead keeps those it was given.
        for (Mention& mention : found_)
            mention.evidence += evidence(mention);
        // Also true when nothing was found, so the title is the last resort for an invoice without
        // addresses and companies.
        if (std::ranges::all_of(found_, [](const Mention& mention) { return mention.evidence == 0; }))
            add_title();
        for (Mention& mention : found_) // recognition takes the last letter for a digit
            mention.spelling = with_whole_legal_form(mention.name.text());
    }

    // Empties the list, so it can be called once.
    std::vector<Mention> take() { return std::move(found_); }

private:
    // What is sold stands between the heads of the columns and the first total or party.
    void leave_out_items()
    {
        struct Border
        {
            Area area;
            int page = 0;
            bool is_head = false;
        };
        std::vector<Border> borders;
        for (const InvoiceLine& line : lines_.all())
            if (const auto heads = lines_.heads_of_table(line))
                borders.push_back({*heads, line.page, true});
            else if (names_vendor(line)) // who stands in the same row
                borders.push_back({{line.area.x_min, line.area.y_min, line.area.x_max, line.area.y_min + 1},
                                   line.page,
                                   false});
            else if ((is_sum(line) && !lines_.is_head_of_column(line)) ||
                     (line.is_label() && role_of(line.label).first != Role::unknown))
                borders.push_back({line.area, line.page, false});
        std::erase_if(pieces_, [&](const Piece& piece) {
            const Border* last = nullptr;
            for (const Border& border : borders) {
                const bool is_beside =
                    piece.area.x_max < border.area.x_min || piece.area.x_min > border.area.x_max;
                // A head of a table works only on what overlaps it from left to right, so a column
                // of text beside the table is kept. The other borders work across the whole width.
                if (border.page == piece.page && border.area.y_max <= piece.area.center_point().y &&
                    !(border.is_head && is_beside) && (!last || border.area.y_min > last->area.y_min))
                    last = &border;
            }
            return last && last->is_head && !is_imprint(piece);
        });
    }

    // "Remit to: Acme Ltd", below all that is sold.
    static bool names_vendor(const InvoiceLine& line)
    {
        // A label that fills its line is no case for this, leave_out_items tests it separately.
        // The first condition also guards the index.
        return line.label_length > 0 && line.words[line.label_length - 1].box.text.ends_with(':') &&
               role_of(line.label).first == Role::vendor && has_legal_form(line.value());
    }

    // "Muster GmbH, HRB 4711, IBAN ..." at the foot of a page, where no total was seen before it.
    bool is_imprint(const Piece& piece) const
    {
        // The name has to be in the piece itself, but the register or tax number may stand in
        // lines that continue the row.
        const std::string row = row_from(*piece.line).second;
        return has_legal_form(piece.text()) && (tells_contact(row) || european_tax_number_in(row));
    }

    // The middle of the phrase has to lie within the height of the mention, while any overlap from
    // left to right will do. As the area of an address covers its rows, its street leads to the
    // mention as well as its name. The pointer is good until found_ grows again.
    Mention* at(const Phrase& phrase)
    {
        auto mention = std::ranges::find_if(found_, [&](const Mention& m) {
            const Point middle = phrase.area.center_point();
            return m.name.page == phrase.page && middle.y > m.area.y_min && middle.y < m.area.y_max &&
                   phrase.area.x_min < m.area.x_max && phrase.area.x_max > m.area.x_min;
        });
        return mention == found_.end() ? nullptr : &*mention;
    }

    // Walks back from the town to the first piece of its row. Separate lines are joined as well if
    // a street stands on the left and the gap is small: with letters 20 high it must be under 36.
    std::size_t start_of_row(std::size_t piece) const
    {
        auto continues = [&](const Piece& left, const Piece& right) { // "Hauptstr. 1   01067 Dresden"
            const int gap = right.area.x_min - left.area.x_max;
            return right.is_continued ||
                   (share_row(left.area, right.area) && left.page == right.page && gap > 0 &&
                    gap < WIDE_BLANK * right.area.height() && is_street(left.text()));
        };
        while (piece > 0 && continues(pieces_[piece - 1], pieces_[piece]))
            --piece;
        return piece;
    }

    // "Muster GmbH, Hauptstr. 1, 01067 Dresden"
    void add_row(std::size_t town)
    {
        const std::size_t start = start_of_row(town);
        std::size_t street = start;
        while (street < town && !is_street(pieces_[street].text()))
            ++street;
        // Without a recognised street the piece before the town is taken for it, if another one is
        // left for the name: "Muster GmbH, Am Anger, 07743 Jena" gives the middle one.
        if (street == town && town > start + 1) // "Am Anger", where houses have no numbers
            --street;
        if (street == start || street == town)
            return;
        const Piece& own = pieces_[name_in_row(start, street)];
        const Piece* above = row_above(pieces_[start]);
        const bool has_name_above = above && has_legal_form(above->text()) && is_name(*above);
        if (!is_name(own) || is_house(own.text(), has_name_above ? "" : pieces_[street].text()))
            return;
        // A name with a legal form is final. Otherwise a better one is looked for, first in the
        // rows right above, then among the largest letters of the page.
        const Piece* title = has_legal_form(own.text()) ? nullptr : title_above(pieces_[start]);
        if (!title && !has_legal_form(own.text()))
            title = title_of_page(own);
        const Piece& named = whole_name(title && is_better_name(title->text(), own.text()) ? *title : own);
        Mention mention{.name = name_in(named), .area = pieces_[town].area, .is_in_row = true};
        // A title taken from above lies inside the area, too, so that add_company and read_heading
        // find this mention there and do not list it again.
        mention.area = united(mention.area, united(own.area, named.area));
        set_address(mention, pieces_[street], pieces_[town]);
        // The line below then holds the name of the town and is made part of the area, to belong
        // to this address for the passes that follow.
        if (is_postal_code(pieces_[town].text())) // the row was too long
            if (const InvoiceLine* town_name = lines_.below(*pieces_[start].line))
                mention.area = united(mention.area, town_name->area);
        found_.push_back(std::move(mention));
    }

    // "Muster Telecom, Customer Service, PO Box 1180, ..." begins with the name, but a sentence may end with
    // it.
    std::size_t name_in_row(std::size_t start, std::size_t street) const
    {
        // A legal form wins wherever it stands. Without one the first piece is the name, unless it
        // has more than eight words and so is a sentence; then the piece right before the street
        // is taken. The caller ensures that start lies before street.
        for (std::size_t i = start; i < street; ++i)
            if (has_legal_form(pieces_[i].text()))
                return i;
        return pieces_[start].words.size() <= WORDS_OF_NAME ? start : street - 1;
    }

    // "Waterworks, 4 Mill Lane, York" stands below "Waterworks Upper Valley".
    const Piece& whole_name(const Piece& name) const
    {
        // The blank at the end makes the name stop at a word: "Water" does not lead to "Waterworks
        // Upper Valley". The longer name must be higher up, in larger letters and alone in its
        // line. A name with a legal form is returned as it is.
        const std::string text = name.text() + " ";
        auto whole = std::ranges::find_if(pieces_, [&](const Piece& piece) {
            return piece.page == name.page && piece.area.y_max < name.area.center_point().y &&
                   piece.area.height() > name.area.height() &&
                   piece.words.size() == piece.line->words.size() && piece.words.size() <= WORDS_OF_NAME &&
                   !has_label(*piece.line) && piece.text().starts_with(text) && is_name(piece);
        });
        return has_legal_form(text) || whole == pieces_.end() ? name : *whole;
    }

    // Whether the name stands alone in another row, too, as below a letter.
    bool is_signed(const Piece& name) const
    {
        static const Regex TRADES(R"(^(?i: (?:is|are) (?:a|the) trading| ?t/a | trading as| ist ein))");
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            const std::string text = line.text();
            if (!has_legal_form(text) && ascii_lower(text).starts_with(ascii_lower(name.text())) &&
                TRADES.find(text.substr(name.text().size()))) // "Pennine Pipework is a trading name of ..."
                return true;
            const bool is_below = line.page == name.page
                                      ? line.area.y_min > name.area.y_max
                                      : line.area.y_min != name.area.y_min; // no head of another page
            return is_below && name_key(line.text()) == name_key(name.text()) &&
                   !lines_.below(line); // no title of a table
        });
    }

    // Depends on what was found so far: it asks whether a mention on the first page ends above the
    // name.
    bool is_first(const Piece& name) const
    {
        return name.page == 0 && std::ranges::none_of(found_, [&](const Mention& m) {
                   return m.name.page == 0 && m.area.y_max < name.area.y_min;
               });
    }

    // Letterheads have the address right of the name, too.
    const Piece* name_beside(const Piece& street) const
    {
        // Being beside the street is not enough. The name must also have a legal form, be signed,
        // or be written larger: beside letters 20 high it needs more than 26.
        const InvoiceLine* left = lines_.left_of(*street.line);
        const Piece* name = left && !has_label(*left) ? first_piece(*left) : nullptr;
        return name && is_first(*name) && is_name(*name) && !is_street(name->text()) &&
                       (has_legal_form(name->text()) || is_signed(*name) ||
                        name->area.height() > LARGER_LETTERS * street.area.height())
                   ? name
                   : nullptr;
    }

    // "Jane Doe" above all else, who signs it.
    void add_letterhead()
    {
        static const Regex PERSON(R"(^(?:[[:upper:]][\w.'’-]*,? ){1,3}[[:upper:]][\w'’-]+$)");
        for (const Piece& piece : pieces_)
            if (piece.page == 0 && piece.words.size() == piece.line->words.size() &&
                piece.line->label.empty() && PERSON.find(piece.text()) && is_name(piece) &&
                is_signed(piece)) {
                // The first signed person ends the search even if he is already part of a mention,
                // so no second person further down is taken instead.
                if (!at(piece) && is_first(piece))
                    found_.push_back({.name = piece, .area = piece.area, .evidence = SIGNED});
                return;
            }
    }

    // "The Guild of Bookbinders" above all else, to whose account the money goes.
    void add_title()
    {
        // The topmost piece of the first page that has one. With no pieces at all this is the end
        // of the list, which must be tested before anything is read from it.
        const auto title = std::ranges::min_element(
            pieces_, {}, [](const Piece& piece) { return std::pair(piece.page, piece.area.y_min); });
        if (title == pieces_.end() || title->words.size() != title->line->words.size() ||
            title->words.size() < 2 || !title->line->label.empty() || has_digits(title->text()) ||
            !is_name(*title) || at(*title))
            return;
        static const Regex TRADES_AS("^(?i:t/a|trading as) "); // whose name stands before it
        std::string key = name_key(title->text());
        // The name may be repeated without its article. As the key is looked for inside other
        // keys, a name that begins with "Theatre" is still found after losing three letters.
        if (key.starts_with("the"))
            key.erase(0, 3);
        const bool is_again = std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            return line.area.y_min > title->area.y_max && !has_legal_form(line.text()) &&
                   !TRADES_AS.find(line.text()) && name_key(line.text()).find(key) != std::string::npos;
        });
        if (is_again)
            found_.push_back({.name = *title, .area = title->area, .evidence = SIGNED});
    }

    // A company, or larger letters than the small ones of the address below.
    const Piece* title_above(const Piece& row)
    {
        const Piece* title = nullptr;
        const Piece* next = row_above(row);
        for (int rows = 0; next && rows < 3; next = row_above(*next), ++rows)
            if (is_name(*next) &&
                (has_legal_form(next->text()) || next->area.height() > LARGER_LETTERS * row.area.height()))
                title = next;
        return title;
    }

    // In the largest letters, beside or above the address.
    const Piece* title_of_page(const Piece& row) const
    {
        const Piece* title = nullptr;
        for (const Piece& piece : pieces_)
            if (piece.page == row.page && piece.area.y_min < row.area.y_max && is_name(piece) &&
                piece.area.height() > LARGER_LETTERS * row.area.height() &&
                (!title || piece.area.height() > title->area.height()))
                title = &piece;
        return title;
    }

    // "Muster Bakery" above "John Muster, 4 Mill Lane", and "Jane Doe" above "Translator, 4 Mill Lane" if she
    // signs it.
    bool is_better_name(const std::string& title, const std::string& name) const
    {
        auto times = [&](const std::string& text) {
            return std::ranges::count_if(lines_.all(), [key = name_key(text)](const InvoiceLine& line) {
                return name_key(line.text()).find(key) != std::string::npos;
            });
        };
        // How many words of the one are in the other.
        auto common = [](const std::string& words, const std::string& other) {
            return std::ranges::count_if(split(words, " "), [key = name_key(other)](const std::string& word) {
                return key.find(name_key(word)) != std::string::npos;
            });
        };
        static const Regex SMALL_LETTER("^[[:lower:]]");
        if (has_legal_form(title) || SMALL_LETTER.find(name)) // "plumber, 4 Mill Lane"
            return true;
        if (common(title, name) == std::ssize(split(title, " ")))
            return false;
        return common(name, title) > 0 || (times(title) > 1 && times(title) > times(name));
    }

    // Name, street and town one below the other.
    void add_stack(std::size_t town)
    {
        // Already part of an address, for instance of a row or of a stack further down.
        if (at(pieces_[town]))
            return;
        const std::size_t start = start_of_row(town);
        std::vector<const Piece*> rows; // from the town upwards
        for (const Piece* row = &pieces_[start]; row && rows.size() < LINES_OF_ADDRESS; row = row_above(*row))
            rows.push_back(row);
        // Index 0 is the row of the town, and higher ones lie above it. For "Herr Novak",
        // "Hauptstr. 1", "07743 Jena" from top to bottom, street becomes 1 and the name is looked
        // for from 2 on. A street in the same row as the town leaves it at 0, and the name from 1
        // on.
        std::size_t street = start == town; // "4 Mill Lane, York YO1 6HX" is both
        const bool is_in_row = std::any_of(pieces_.begin() + static_cast<std::ptrdiff_t>(start),
                                           pieces_.begin() + static_cast<std::ptrdiff_t>(town),
                                           [](const Piece& piece) { return is_street(piece.text()); });
        while (!is_in_row && street < rows.size() && !is_street(rows[street]->text()))
            ++street;
        if (street == rows.size()) { // there are villages without streets, but not every number is a town's
            // A town has to show a letter among its last three bytes: "07743 Jena" does, a text
            // that ends with "4711" does not. The row above the town then takes the place of the
            // street.
            if (!has_letters(pieces_[town].text().substr(pieces_[town].text().size() - 3)))
                return;
            street = 1;
        }
        const bool has_name = street + 1 < rows.size();
        // row_above also accepts rows that share just a middle or a right edge. For an address in
        // one row that is too little, so here the left edges must be less than one height apart.
        const bool is_below_name = // not only below the middle of a title
            has_name && (!is_in_row || std::abs(rows[street + 1]->area.x_min - rows[street]->area.x_min) <
                                           rows[street]->area.height());
        if (!is_below_name) {
            // Nobody above, so the sender may stand on the left. If there is nobody either, a row
            // above that is out of line is still used as the name.
            if (const Piece* beside = street < rows.size() ? name_beside(*rows[street]) : nullptr) {
                Mention mention{.name = name_in(*beside), .area = pieces_[town].area, .is_in_row = true};
                mention.area = united(mention.area, united(beside->area, rows[street]->area));
                set_address(mention, *rows[street], pieces_[town]);
                found_.push_back(std::move(mention));
                return;
            }
            if (!has_name)
                return;
        }
        // Starts at the topmost row and goes down past what is no name or is contained in the next
        // row, as "Muster" above "Muster Bakery". It stops right above the street, and that row is
        // tested later.
        std::size_t name = rows.size() - 1;
        while (name > street + 1 &&
               (!is_name(*rows[name]) || // a logo says less than the name below it
                name_key(rows[name - 1]->text()).find(name_key(rows[name]->text())) != std::string::npos))
            --name;
        // A legal form is worth more than the topmost place: with "Jane Doe" above "Acme Ltd" the
        // company becomes the name. A name broken in two counts by its upper half; the "A " stands
        // in for a name, so that a lower half which is nothing but a form is recognised. If no row
        // qualifies, the choice above stays.
        for (std::size_t i = name; i > street; --i) {
            const std::string text = rows[i]->text();
            const bool has_form = has_legal_form(text)
                                      ? i == name || !names_trade_alone(text)
                                      : i > street + 1 && is_continued(*rows[i], *rows[i - 1]) &&
                                            has_legal_form("A " + rows[i - 1]->text());
            if (has_form && is_name(*rows[i])) {
                name = i;
                break;
            }
        }
        if (!is_name(*rows[name]))
            return;
        static const Regex SMALL_WORD(R"(^[[:lower:]]{5,}\b)"); // "Základní škola, příspěvková", "organizace"
        Phrase whole = *rows[name];
        // The lower half begins with a small word of at least five letters and makes a legal form
        // together with the line above. Then the whole upper line is used, because pieces_of has
        // cut it at its comma, unless it has a label, which would get into the name.
        const bool breaks = name > street + 1 && SMALL_WORD.find(rows[name - 1]->text()) &&
                            has_legal_form(rows[name]->line->text() + " " + rows[name - 1]->text());
        if (breaks && rows[name]->line->label.empty())
            whole = *rows[name]->line;
        if (breaks || (name > street + 1 && is_continued(whole, *rows[name - 1])))
            whole = joined(std::move(whole), *rows[name - 1]);
        Mention mention{.name = name_in(whole), .area = pieces_[town].area, .is_stacked = true};
        // The rows between name and town are covered, too. Later calls of at and row_above
        // therefore see the paragraph as taken.
        for (std::size_t i = 0; i <= name; ++i)
            mention.area = united(mention.area, rows[i]->area);
        set_address(mention, *rows[street], pieces_[town]);
        found_.push_back(std::move(mention));
    }

    // "D-01067 Dresden" gives "01067" and "Dresden", with the code first. "York YO1 6HX" gives
    // "York" and "YO1 6HX", with the code last. If neither form fits, the postal code and town are
    // left as they were and only the street is set.
    static void set_address(Mention& mention, const Phrase& street, const Phrase& town)
    {
        static const Regex PARTS(R"(^(?:[A-Z]{1,3}[- ]{1,3})?(\d{3} ?\d{2}|\d{4,5}) (\D.*)$)"),
            BRITISH(R"(^(.*\S)[ ,]+([A-Z]{1,2}\d[A-Z\d]? \d[A-Z]{2}|[A-Z]\d[\dW] [A-Z\d]{4})$)");
        mention.street = street.text();
        const std::string text = town.text();
        if (auto parts = PARTS.search(text)) {
            mention.postal_code = std::string(*parts->group(1));
            mention.town = std::string(*parts->group(2));
        } else if (auto turned = BRITISH.search(text)) {
            mention.town = std::string(*turned->group(1));
            mention.postal_code = std::string(*turned->group(2));
        }
    }

    // The one above it in the same paragraph.
    const Piece* row_above(const Piece& row)
    {
        const Piece *nearest = nullptr, *indented = nullptr;
        const bool is_apart = is_town(row.text());
        const Area whole = row_from(*row.line).first;
        for (const Piece& piece : pieces_) {
            const int height = std::max(row.area.height(), piece.area.height());
            const double gap = is_apart && is_street(piece.text()) ? ABOVE_TOWN : SAME_PARAGRAPH;
            // A letterhead above the first address is no part of it.
            const double widest =
                std::min(gap * height,
                         std::max(gap, ABOVE_SMALLER) * std::min(row.area.height(), piece.area.height()));
            if (piece.is_continued || piece.page != row.page ||
                piece.area.center_point().y >= row.area.y_min || row.area.y_min - piece.area.y_max >= widest)
                continue;
            // With letters 20 high, edges may differ by less than 12. Left edges are those of the
            // pieces, but right edges and middles are taken from the whole rows, as a piece may be
            // just the beginning of one.
            auto meet = [&](int a, int b) { return std::abs(a - b) < SAME_EDGE * height; };
            const Area other = row_from(*piece.line).first;
            const bool is_aligned = meet(piece.area.x_min, row.area.x_min) ||
                                    meet(other.x_max, whole.x_max) ||
                                    meet(other.center_point().x, whole.center_point().x);
            const int indent = piece.area.x_min - row.area.x_min; // where a scan has lost a word
            // Aligned and indented rows compete separately, and an indented one is used only if
            // none is aligned. It must be shifted to the right by less than four heights.
            const Piece*& found = is_aligned ? nearest : indented;
            if ((is_aligned || (indent > 0 && indent < WIDEST_INDENT * height)) &&
                (!found || piece.area.y_max > found->area.y_max))
                found = &piece;
        }
        nearest = nearest ? nearest : indented;
        // The nearest row decides alone: if it is a label, a title, a contact, small print or part
        // of another mention, the search does not go on above it. Small print means under 16 above
        // a row 20 high.
        const bool is_end = !nearest || has_label(*nearest->line) || is_title(*nearest) || at(*nearest) ||
                            tells_contact(nearest->text()) ||
                            nearest->area.height() < SMALL_PRINT * row.area.height();
        return is_end ? nullptr : nearest;
    }

    // "Bill to:" and the name behind it, below it or right of it.
    void read_heading(const InvoiceLine& line)
    {
        const auto [role, rank] = role_of(line.label);
        const bool has_value = line.label_length > 0 && !line.is_label();
        static const std::vector<std::string_view> WEAK{"from", "von", "to", "an", "pro", "for", "fur"};
        // Such short words are often just part of a text. Without a colon they may give a role to
        // a mention that exists, but do not make a new one.
        const bool is_weak = std::ranges::count(WEAK, line.label) > 0 &&
                             !line.words[line.label_length - 1].box.text.ends_with(':');
        if (role == Role::unknown ||
            (has_value && !line.words[line.label_length - 1].box.text.ends_with(':')) ||
            (line.text().ends_with('.') && !has_legal_form(line.value())) || // a sentence's end
            line.text().ends_with('#'))                                      // "Customer #"
            return;
        const Phrase* name = nullptr;
        if (has_value) {
            // pieces_of has cut the line behind the colon, so the value is the first piece that
            // begins further right. It may be gone with the sold items, and then there is no name.
            auto value = std::ranges::find_if(
                pieces_, [&](const Piece& p) { return p.line == &line && p.area.x_min > line.area.x_min; });
            name = value != pieces_.end() && is_name(*value) ? &*value : nullptr;
        } else {
            const InvoiceLine *right = lines_.right_of(line), *below = lines_.below(line);
            if (right && !is_name(*right) && right->label.empty()) // "Customer 11720"
                return;
            // A number below is the value of a column, such as that of a customer number, unless a
            // colon marks the line as a heading.
            const bool is_above_number = below && !has_letters(below->text());
            if (line.text().ends_with('#') || (is_above_number && !line.text().ends_with(':')) ||
                ends_sentence(line))
                return;
            // Steps over up to two lines that are no names, such as a salutation or a department.
            for (int rows = 0; below && !is_name(*below) && rows < 2; ++rows)
                below = lines_.below(*below);
            // What stands below goes before what stands on the right. A line with its own label is
            // passed over, since it begins something else.
            for (const InvoiceLine* candidate : {below, right})
                if (!name && candidate && is_name(*candidate) && !has_label(*candidate))
                    name = first_piece(*candidate);
        }
        if (!name)
            return;
        Mention* mention = at(*name);
        // "Customer" may head a column, and "to" end a sentence.
        const bool names_party =
            has_legal_form(name->text()) || (name->words.size() > 1 && !has_digits(name->text()));
        if (!mention && (is_weak || !names_party))
            return;
        // The area is that of the name alone, as no address was found around it. Adding to found_
        // may move its elements, so the pointer is taken from the new one.
        if (!mention)
            mention = &found_.emplace_back(Mention{.name = name_in(*name), .area = name->area});
        // A lower rank replaces the role: after rank 3, rank 1 wins, while another 3 changes
        // nothing and the first heading stays.
        if (mention->role == Role::unknown || rank < mention->rank) {
            mention->role = role;
            mention->rank = rank;
            mention->heading = line.area;
        }
    }

    // "...dass keine Umsatzsteuer" above "an."
    bool ends_sentence(const InvoiceLine& line) const
    {
        // The row above must be long, at least eight words, begin at the same left edge and be
        // less than one height away. A colon at the end keeps the line a heading.
        const InvoiceLine* above = lines_.above(line);
        return line.text().ends_with('.') ||
               (above && !line.text().ends_with(':') && above->words.size() >= WORDS_OF_NAME &&
                std::abs(above->area.x_min - line.area.x_min) < line.area.height() &&
                line.area.y_min - above->area.y_max < line.area.height());
    }

    const Piece* first_piece(const InvoiceLine& line) const // none of an item
    {
        // Compares addresses, so the line must be one of lines_, no copy. The result is nullptr if
        // leave_out_items has dropped its pieces.
        auto piece = std::ranges::find(pieces_, &line, &Piece::line);
        return piece == pieces_.end() ? nullptr : &*piece;
    }

    // "von Adler Partner mbB" below the letterhead "VON ADLER", but not "von Muster GmbH".
    bool is_noble(const InvoiceLine& line) const
    {
        static const Regex NAME(R"(^von \S+)");
        const std::string text = plain(line.text());
        const auto name = NAME.find(text);
        // The first two words must begin another line higher up. The same text again does not
        // count, or a repeated heading would prove itself.
        return name && std::ranges::any_of(lines_.all(), [&](const InvoiceLine& other) {
                   const std::string head = plain(other.text());
                   return head != text && head.starts_with(text.substr(0, name->end)) &&
                          other.area.y_max < line.area.y_min;
               });
    }

    void add_company(const Piece& piece)
    {
        const std::string text = piece.text();
        // Names inside a known address end here, so a company is added only where it stands
        // without one.
        if (!has_legal_form(text) || is_bank(text) || at(piece) ||
            (has_label(*piece.line) && !is_noble(*piece.line)))
            return;
        const InvoiceLine* above = lines_.above(*piece.line);
        // The other half stands in the line above, and a mention made from this one would hold
        // just the end of the name.
        if (begins_with_legal_form(text) || names_trade_alone(text) || (above && is_continued(*above, piece)))
            return; // the end of a name, as in a logo
        const Phrase name = name_in(piece);
        // What is tested is the result of name_in, not the piece, as the two may differ. Neither
        // is_in_row nor is_stacked is set, so is_letterhead does not count it as an address.
        if (is_name(name))
            found_.push_back({.name = name, .area = piece.area});
    }

    // What stands beside or below the name speaks of the sender, or names him again.
    int evidence(const Mention& mention) const
    {
        const std::string street = name_key(mention.street);
        int result = mention.is_in_row ? 4 : 0;
        if (is_letterhead(mention))
            result += 2;
        bool is_below_total = false;
        // Grows with each line that belongs to the mention, and the next line is measured from
        // there. So a block of several contact lines is followed down to its end, as long as the
        // lines come from top to bottom.
        Area area = mention.area;
        for (const InvoiceLine& line : lines_.all()) {
            const auto [row, text] = row_from(line);
            const bool is_there = line.page == mention.name.page;
            auto meet = [&](int a, int b) { return std::abs(a - b) < line.area.height(); };
            // Lines inside the area count, too, as they begin no higher than it. Others must
            // follow with less than one height between and share an edge or the middle.
            const bool is_below = line.area.y_min >= area.y_min &&
                                  line.area.y_min - area.y_max < line.area.height() &&
                                  (meet(row.x_min, area.x_min) || meet(row.x_max, area.x_max) ||
                                   meet(row.center_point().x, area.center_point().x));
            const bool is_behind =
                line.is_continued && share_row(line.area, area) && line.area.x_min > area.x_min;
            if (is_there && (is_below || is_behind)) {
                const bool has_tax_id = std::ranges::find(TAX_NUMBER, line.label) != TAX_NUMBER.end() ||
                                        european_tax_number_in(is_below ? text : line.text());
                if (tells_contact(is_below ? text : line.text()) || has_tax_id) {
                    // A line with a tax number gives 1 point even if it also tells a contact,
                    // because customers' numbers are printed as well.
                    result += has_tax_id ? 1 : 2;
                    area = united(area, line.area);
                } else if (is_below && line.words.size() <= 2 && !has_digits(line.text()) &&
                           !line.is_label()) {
                    // Gives no points, but closes the gap to a contact line that follows.
                    area = united(area, line.area); // such as the country
                }
            } else if (street.size() >= 6 && tells_contact(line.text()) &&
                       name_key(line.text()).find(street) != std::string::npos) {
                result += 2;
            }
            // Compared with the area of the mention itself, not the grown one, and heads of
            // columns do not count as totals.
            is_below_total |= is_there && is_sum(line) && !lines_.is_head_of_column(line) &&
                              line.area.y_max < mention.area.y_min;
        }
        return result + (is_below_total ? 3 : 0);
    }

    // Above all addresses, in larger letters than they have.
    bool is_letterhead(const Mention& mention) const
    {
        const Area& name = mention.name.area;
        const auto smaller = std::ranges::count_if(lines_.all(), [&](const InvoiceLine& line) {
            return line.page == 0 && LARGER_LETTERS * line.area.height() < name.height();
        });
        return mention.name.page == 0 && 2 * smaller > std::ssize(lines_.all()) &&
               std::ranges::all_of(found_, [&](const Mention& other) {
                   // Other addresses on the first page must begin lower and have smaller names.
                   // The mention is told from the others by its address in memory, so it has to be
                   // an element of found_.
                   const bool has_town = other.is_in_row || other.is_stacked;
                   return &other == &mention || other.name.page != 0 || !has_town ||
                          (name.y_min < other.name.area.y_min &&
                           name.height() > LARGER_LETTERS * other.name.area.height());
               });
    }

    // With the lines that stand behind it.
    std::pair<Area, std::string> row_from(const InvoiceLine& line) const
    {
        std::pair<Area, std::string> row{line.area, line.text()};
        const InvoiceLine* end = lines_.all().data() + lines_.all().size();
        for (const InvoiceLine* next = &line + 1; next < end && next->is_continued; ++next) {
            row.first = united(row.first, next->area);
            row.second += " " + next->text();
        }
        return row;
    }

    // A reference, no copy, and the pieces point into it as well, so the lines must stay alive and
    // unchanged while this object is used.
    const InvoiceLines& lines_;
    std::vector<Piece> pieces_;
    std::vector<Mention> found_;
};

}

// The mentions come in the order of the passes, not of the page, and include those without a role
// or evidence. The list is empty if nobody was found.
std::vector<Mention> find_mentions(const InvoiceLines& lines)
{
    return Mentions(lines).take();
}

}
