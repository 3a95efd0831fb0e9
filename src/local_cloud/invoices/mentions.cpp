/*
 * Finds who is named on an invoice and gathers for each party a name, its place, its address, a
 * role and evidence that it is the sender. Lines are first cut into pieces at commas, dashes and
 * the like, and pieces of the table of items are dropped. Then come four searches: addresses in
 * one row, stacked addresses, names at headings, and companies with a legal form. They share the
 * list of mentions found so far, through which later searches skip or complete what earlier ones
 * took, so their order matters. Scores, assignees and the letterhead follow once that list is
 * full.
 */
#include "local_cloud/invoices/mentions.h"

#include "local_cloud/invoices/headings.h"
#include "local_cloud/invoices/letterhead.h"
#include "local_cloud/invoices/names.h"
#include "local_cloud/invoices/tax_ids.h"
#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr int ROWS_OF_BANK = 8;           // around the name of an account's holder, in heights of a line
constexpr int LINES_OF_ADDRESS = 7;       // at most
constexpr std::size_t ROWS_TO_STREET = 3; // above the town, where a part of it may stand between
constexpr double SAME_PARAGRAPH = 1.1;    // so far apart are its lines at most, in their heights
constexpr double NEXT_PARAGRAPH = 0.6;    // begins with a blank so much wider than those between the rows
constexpr double ABOVE_SMALLER = 1.3;     // and in those of the smaller one,
constexpr double ABOVE_TOWN = 2.7;        // or so far, where an old rule leaves a blank row above the town
constexpr double SAME_EDGE = 0.6;         // so far apart may the edges of lines be
constexpr int WIDEST_INDENT = 4;          // in heights of a line
constexpr double ROWS_OF_SENTENCE = 2.5;  // around a name in it, in their heights
constexpr double SMALL_PRINT = 0.76;      // the sender's row above an address, beside whose letters
constexpr int WIDEST_GAP = 3;             // between the parts of a sender's row, in its height
constexpr double WIDE_BLANK = 1.8;        // between two parts of one row, in its height
constexpr double LARGER_LETTERS = 1.3;    // of a title, compared with the address below it
constexpr std::size_t WORDS_OF_NAME = 8;  // at most; more are a sentence

// A part of a line between commas and the like.
struct Piece : Phrase
{
    // Points into the caller's lines, which must outlive the piece. Some searches compare this
    // address to tell which line a piece comes from, so a copied line would not be recognised.
    const InvoiceLine* line = nullptr;
    bool is_continued = false; // stands behind another piece of its row
};

// The whole text has to be the code: "01067", "A-1090" and "675 73" pass. Four bare digits do not,
// which also keeps a year out.
bool is_postal_code(const std::string& text)
{
    static const Regex CODE(R"(^(?:\d{5}|[A-Z]{1,2}-\d{4,5}|\d{3} \d\d)$)");
    return CODE.find(text).has_value();
}

// Not symmetric: the middle of `a` must lie within `b`. If `a` spans 100 to 120 and `b` 105 to
// 200, the middle 110 lies in `b`, but the middle of `b`, 152, does not lie in `a`.
bool share_row(const Area& a, const Area& b)
{
    return a.center_point().y > b.y_min && a.center_point().y < b.y_max;
}

// Looks at the label alone, so a name that starts with such a word may pass too. is_sum() asks for
// an amount as well.
bool begins_like_sum(const InvoiceLine& line)
{
    static const std::vector<const Labels*> SUMS{&TOTAL, &TOTAL_WITHOUT_TAX, &TOTAL_TAX, &AMOUNT_DUE};
    return std::ranges::any_of(
        SUMS, [&](const Labels* labels) { return std::ranges::find(*labels, line.label) != labels->end(); });
}

// "Stonegate Management" above "LLC", "Kettler &" above "Sons", "Zahnarztpraxis" above "Dr. Novak",
// "Evangelische" above "Kirchengemeinde", "Gasthaus" above "Zum Hirschen", "Rotes Kreuz" above "Kreisverband
// Kiel".
bool is_continued(const Phrase& upper, const Phrase& lower)
{
    // OPEN is tied to the end of the upper row and GOES_ON to the start of the lower one. "im
    // Haus" is excepted from GOES_ON, because it does not carry on a name.
    static const Regex OPEN(
        R"((?:&|\+|-|\b(?:für|der|des) [[:lower:]]+e[nr]?|\b(?:und|and|a|für|for|of|of the|der|des|pro|am|im|in|in the|an der|bei|zum|zur|vom|u|v|ve|na|nad|pod|při|at|at the|near|(?i:gebr\.?|gebrüder|familie|st\.|saint|sankt|sv\.)))$)"),
        GOES_ON(
            R"(^(?:&|\+|(?:und|and|für|des|der|of|for|pro|zum|zur|am|im(?! Haus)|při)\b|)"
            R"((?i:(?:kreis|orts|landes|bezirks|regional|stadt|diözesan|zweig|gau)(?:verband|verein|gruppe|stelle)|sektion|(?:oblastní|místní|základní|krajská) (?:spolek|organizace|skupina|sdružení))\b))"),
        OF_WHOM(R"( [[:upper:]][[:lower:]]+(?:ischer|licher|eutscher)$)"), // "Verband Deutscher"
        ADJECTIVE(
            R"(^(?i:[^\W\d-]*(?:-?[^\W\d]+(?:ische|liche|ige|ierte)[rns]?|ský|ská|ské|cký|cká|cké|ní|městský|obecní))$)"),
        KIND_ALONE( // with adjectives, but without a name
            R"(^(?i:(?:[^\W\d]+(?:ische|liche|ige|ierte)[rns]? |(?:ev|evang|kath|röm)\.-?(?:kath\.)? ?|[^\W\d]+(?:ský|ská|ské|cký|cká|cké|ní|ný|ná|né) )*(?:)"
            R"((?:praxis|büro|institut|studio|kanzlei|zentrum|atelier|agentur|werkstatt|fachgeschäft|fachbetrieb|planungsbüro|ingenieurbüro) für (?:[^\W\d]+(?:, | und | & ))*[^\W\d]+|)"
            R"([[:alpha:]-]*(?:praxis|ordination|verwaltung|unternehmen|unternehmung|geschäft|laden|markt|center|zentrum|heim|residenz|klinik|agentur|kanzlei|büro|gasthaus|gasthof|wirtshaus|gaststätte|restaurant|hotel|pension|café|cafe|apotheke|autohaus|weingut|schule|kindergarten|kita|bücherei|feuerwehr|museum|galerie|theater|verlag|verein|)"
            R"(bäckerei|gärtnerei|tischlerei|schreinerei|schlosserei|spenglerei|druckerei|fleischerei|metzgerei|fleischhauerei|konditorei|brauerei|brennerei|kellerei|molkerei|käserei|wäscherei|näherei|schneiderei|glaserei|zimmerei|malerei|sattlerei|töpferei|fischerei|imkerei|werkstatt|werkstätte|betrieb|handlung|handel|)"
            R"(salon|studio|atelier|kiosk|imbiss|bistro|pizzeria|kneipe|eisdiele|eiscafé|trafik|tankstelle|fahrschule|musikschule|tanzschule|spedition|reitstall|gemeinde|gemeindeamt|pfarre|pfarrei|pfarramt|genossenschaft|lagerhaus|maschinenring|stiftung)|stadt|)"
            R"(ordinace|kancelář|hostinec|hospoda|penzion|restaurace|lékárna|škola|školka|knihovna|muzeum|divadlo|[^\W\d]+(?:nářství|řství|ctví|nictví)|cukrárna|kavárna|pekárna|prádelna|prodejna|tiskárna|autoservis|autodoprava|potraviny|obec|město|městys|farnost|statek|farma|úřad|spolek|sbor dobrovolných hasičů|jednota|)"
            R"(parish council|parochial church council|pcc|friends of))$)"),
        OWNER(R"(^(?i:inh|inhaber|fam|familie|herrn?|frau|z\.|c/o|–|-)\b)");
    // A bare kind of business takes the next row only if that is a name, and neither a street nor
    // an owner. If the lower row starts with the upper one, as "Gasthaus Linde" below "Gasthaus",
    // it is already complete and nothing is joined on this ground.
    return (KIND_ALONE.find(upper.text()) && !OWNER.find(lower.text()) && !is_street(lower.text()) &&
            is_name(lower) && !lower.text().starts_with(upper.text())) ||
           ADJECTIVE.find(upper.text()) || OF_WHOM.find(upper.text()) ||
           begins_with_legal_form(lower.text()) || names_trade_alone(lower.text()) ||
           OPEN.find(upper.text()) || GOES_ON.find(lower.text());
}

// Gives the role of a label and its rank, which is its place in the list. A lower rank is surer,
// and read_heading() lets it replace a higher one. The order within the lists therefore matters.
std::pair<Role, std::size_t> role_of(std::string_view label)
{
    const std::pair<const Labels*, Role> roles[] = {
        {&VENDOR, Role::vendor}, {&CUSTOMER, Role::customer}, {&DELIVERY, Role::other}};
    // A label that stood in two lists would get the role of the first: vendor before customer
    // before delivery.
    for (const auto& [labels, role] : roles)
        if (auto found = std::ranges::find(*labels, label); found != labels->end())
            return {role, found - labels->begin()};
    // One behind the last index of CUSTOMER, so each label of that list outranks it.
    if (label == SERVED_PERSON)
        return {Role::customer, CUSTOMER.size()};
    return {Role::unknown, 0};
}

// "The Old Dairy, Mill Lane, Totnes TQ9 5JS" names nobody.
bool is_house(const std::string& text, const std::string& street)
{
    // "Old ..." must be the whole text with one word behind it, while the other words need only
    // come last, as in "Mill House".
    static const Regex HOUSE(
        R"(^(?:The )?Old [^ ]+$|\b(?:House|Cottage|Farm|Barn|Yard|Rectory|Vicarage|Lodge|Court|Wharf|Estate|(?:Business|Retail|Trading|Science) Park|Buildings?|Tower|Floor|Works|Mills?|Centre|Chambers|Maltings|Granary|Villa|Grange|Arcade|Depot)$)");
    // A street with a number does not need the house, so "Mill House, 4 Mill Lane" keeps "Mill
    // House" as a possible name. Callers pass an empty street to switch this exception off.
    return HOUSE.find(text) && !has_digits(street) && !has_legal_form(text);
}

// A name may begin with them: "An Post", "Von der Aue".
bool is_weak_label(const InvoiceLine& line)
{
    static const std::vector<std::string_view> WEAK{"from", "von", "to", "an", "pro", "for", "fur"};
    // A colon makes "From:" a full heading, but the label of a served person stays weak even with
    // one.
    return line.label == SERVED_PERSON || (std::ranges::count(WEAK, line.label) > 0 && !line.has_colon());
}

// Takes the phrase by value, because cut_off() shortens it to the words before `end` and the
// caller still needs the rest. What also reads as a town is refused.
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
    static const Regex SMALL_LETTER("^[[:lower:]]");
    // A part with a capital at its start and a form further on, such as "Acme Ltd", stays a piece
    // of its own, since it may be another party.
    return begins_with_legal_form(text) || (SMALL_LETTER.find(text) && has_legal_form(text));
}

bool begins_contact(const std::string& text)
{
    // "ph" must not be followed by ". D" or ".D" in either case, or the degree "Ph.D." would be
    // read as a telephone.
    static const Regex CONTACT(
        R"(^(?i:tel|telefon|telephone|phone|ph(?!\. ?d)|fon|fax|mob|mobile?|e-?mail)\b)");
    return CONTACT.find(text).has_value();
}

// "Eva Muster, MSc", "Jan Novák, Ph.D."
bool begins_with_degree(const std::string& text)
{
    // The degree must fill the text up to its end or the next comma or semicolon. "MAS" alone
    // matches, "MAS Handels GmbH" does not.
    static const Regex DEGREE(
        R"(^(?:[BM]\.? ?(?:Sc|Eng|Ed|A)|MBA|MPA|MIM|MAS|LL\. ?[BM]|Ph\. ?D|Th\. ?D|CSc|DrSc|DiS|CPA|Esq|M\.? ?D|D\. ?[DV]\. ?[SM]|D[DV][SM]|DMD|P\. ?E|R\.? ?N|F?RICS|MRICS|FCA|ACA|FCCA|ACCA|MRCVS|CEng|RIBA)\b\.?(?:$| ?[,;]))");
    return DEGREE.find(text).has_value();
}

std::vector<Piece> pieces_of(const InvoiceLines& lines)
{
    // Wants two capitalised names around the joining word, and then the end or a comma: "Roe &
    // Moe" in "Doe, Roe & Moe".
    static const Regex LAST_PARTNER(R"(^[[:upper:]][\w'’-]+ (?:&|and|und|a) [[:upper:]][\w'’-]+(?:$| ?,))");
    std::vector<Piece> pieces;
    for (const InvoiceLine& line : lines.all()) {
        Phrase rest = line;
        // The first piece inherits the state of its line. The exchange in add() then marks the
        // following ones as continued, and ends_row() and start_of_row() go by that mark.
        bool is_continued = line.is_continued;
        auto add = [&](Phrase&& part) {
            pieces.push_back({std::move(part), &line, std::exchange(is_continued, true)});
        };
        // The label of "Customer: Acme Ltd, 4 Mill Lane" is no part of the name.
        if (line.has_colon() && !line.is_label()) {
            Phrase value = rest.cut_off(line.label_length);
            add(std::exchange(rest, std::move(value)));
            // The value begins a row of its own, so the walk back from its town does not take the
            // heading along as a continued piece.
            is_continued = false;
        }
        // A separator is sought neither in the first nor in the last word, so no piece can become
        // empty. A comma at the very end stays where it is.
        for (std::size_t i = 1; i + 1 < rest.words.size(); ++i) {
            // Both sides have to fit: from this word to the end it is a town, and before it a
            // street. As the town takes all the rest, nothing is left to cut and the loop ends.
            if (has_digits(rest.words[i].box.text) && is_town(rest.text(i)) && ends_with_street(rest, i)) {
                Phrase next = rest.cut_off(i); // "Hauptstr. 1  01067 Dresden"
                add(std::exchange(rest, std::move(next)));
                break;
            }
            if (begins_contact(rest.text(i)) &&
                ends_with_town(rest, i)) { // "Keighley BD21 4QT Mob: 07700 900418"
                Phrase next = rest.cut_off(i);
                add(std::exchange(rest, std::move(next)));
                // The loop adds one, so the search goes on at the second word of the new rest.
                i = 0;
                continue;
            }
            const std::string& sign = rest.words[i].box.text;
            // A dash or slash separates only with blanks on both sides. "Baden-Baden" or "24-26"
            // stays whole.
            const bool is_dash = (sign == "-" || sign == "–" || sign == "/") && !rest.words[i].touches_last &&
                                 !rest.words[i + 1].touches_last;
            // "Muster Papier – Novák & Sohn OHG" is a name, but "Hans Muster – Nelkenweg 14" more than that.
            const bool is_in_name = is_dash && !has_digits(line.text());
            // "Doe, Roe & Moe"
            const bool is_list = sign == "," && i == 1 && LAST_PARTNER.find(rest.text(i + 1));
            // The sign is passed over where a comma belongs to the name: before further partners,
            // a legal form or a degree.
            if (is_list || (sign != "," && sign != ";" && !is_dash) || is_in_name ||
                goes_on_with_form(rest.text(i + 1)) || begins_with_degree(rest.text(i + 1)))
                continue;
            // The first cut takes what stands behind the sign, the second drops the sign itself.
            // So "Muster GmbH, Hauptstr. 1" gives two pieces without the comma.
            Phrase next = rest.cut_off(i + 1);
            rest.cut_off(i);
            add(std::exchange(rest, std::move(next)));
            i = 0;
        }
        // A line gives at least this one piece, even if nothing was cut. The pieces keep the order
        // of the lines.
        add(std::move(rest));
    }
    return pieces;
}

// Finds everybody who is named.
class Mentions
{
public:
    // Runs the whole search and keeps a reference to the lines, which must outlive this object.
    // at() knows only what has been found so far, so moving a step changes the result.
    explicit Mentions(const InvoiceLines& lines)
        : lines_(lines), letterhead_(lines), pieces_(pieces_of(lines))
    {
        // Has to come first: it removes pieces, while the later steps hold indexes and pointers to
        // them.
        leave_out_items();
        // Rows go before stacks, so that add_stack() skips towns already taken and row_above()
        // stops at such a row instead of climbing through it.
        for (std::size_t i = 0; i < pieces_.size(); ++i)
            if (is_town(pieces_[i].text()) || (is_postal_code(pieces_[i].text()) && ends_row(i)))
                add_row(i);
        // From the end: "1290 Ridge Avenue" looks like a town, until there is one below it.
        for (std::size_t i = pieces_.size(); i-- > 0;)
            if (is_town(pieces_[i].text()) || is_lone_code(i))
                add_stack(i);
        // Only now, because a heading should give its role to an address already found rather than
        // start a second mention.
        for (const InvoiceLine& line : lines_.all())
            read_heading(line);
        // Last of the searches, for companies which neither an address nor a heading has claimed.
        for (const Piece& piece : pieces_)
            add_company(piece);
        for (Mention& mention : found_) {
            // Waits until the searches are over, because is_letterhead() compares a mention with
            // all the others.
            mention.evidence += evidence(mention);
            if (mention.rank == CUSTOMER.size() && is_headline(mention.name)) // "Mr & Mrs Doe" let a house
                mention.role = Role::unknown;
        }
        // Must precede the next loop: an assignee gets the role "other" here, and its area then
        // counts among those of others.
        leave_out_assignees();
        // Places on the first page that are not the sender's: customers, others, and stacked
        // addresses for which neither a role nor evidence speaks.
        std::vector<Area> of_others;
        for (Mention& mention : found_) {
            mention.prominence = letterhead_.evidence(mention.name);
            if (mention.name.page == 0 &&
                (mention.role == Role::customer || mention.role == Role::other ||
                 (mention.role == Role::unknown && mention.is_stacked && mention.evidence == 0)))
                of_others.push_back(mention.area);
        }
        // Not compared with found_, so the same name may occur a second time, here without an
        // address. Consumers can tell it by is_letterhead.
        if (const auto name = letterhead_.find(of_others))
            found_.push_back({.name = *name,
                              .area = name->area,
                              .prominence = letterhead_.evidence(*name),
                              .is_letterhead = true,
                              .is_logo = letterhead_.is_logo(*name)});
        // After the letterhead was added, so that it gets a spelling too. The name itself stays as
        // it was read.
        for (Mention& mention : found_) // recognition takes the last letter for a digit
            mention.spelling = with_whole_legal_form(mention.name.text());
    }

    // Moves the list out, so it can be taken once; a second call would get an empty one.
    std::vector<Mention> take() { return std::move(found_); }

private:
    // What is sold stands between the heads of the columns and the first total or party.
    void leave_out_items()
    {
        // Below a head of a table come items, below any other border they end.
        struct Border
        {
            Area area;
            int page = 0;
            bool is_head = false;
        };
        // The border of a named vendor is only 1 high, at the upper edge of its line. If that runs
        // from 500 to 530, the border ends at 501, and the vendor's own name with its middle at
        // 515 is already behind it and kept. A total counts from its lower edge.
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
        // The nearest border above the middle of a piece decides. With heads at 300 to 320 and a
        // total at 700 to 720, a piece at 500 goes and one at 730 stays. Without a border above
        // it, a piece is kept.
        std::erase_if(pieces_, [&](const Piece& piece) {
            const Border* last = nullptr;
            for (const Border& border : borders) {
                // Heads bind only what stands below their own width, so text beside the table
                // survives. Other borders end the items over the whole width.
                const bool is_beside =
                    piece.area.x_max < border.area.x_min || piece.area.x_min > border.area.x_max;
                if (border.page == piece.page && border.area.y_max <= piece.area.center_point().y &&
                    !(border.is_head && is_beside) && (!last || border.area.y_min > last->area.y_min))
                    last = &border;
            }
            // An imprint is kept even below the heads, because it may be the only place that names
            // the sender in full.
            return last && last->is_head && !is_imprint(piece);
        });
    }

    // "Remit to: Acme Ltd", below all that is sold.
    static bool names_vendor(const InvoiceLine& line)
    {
        return line.has_colon() && role_of(line.label).first == Role::vendor && has_legal_form(line.value());
    }

    // "Muster GmbH, HRB 4711, IBAN ..." at the foot of a page, where no total was seen before it.
    bool is_imprint(const Piece& piece) const
    {
        // The legal form must be in this piece, but the telephone or tax number may stand in
        // another part of the row.
        const std::string row = lines_.row_from(*piece.line).text();
        return has_legal_form(piece.text()) && (tells_contact(row) || european_tax_number_in(row));
    }

    // But "Total Produce" has no amount.
    bool is_sum(const InvoiceLine& line) const
    {
        // A label that fills its line is enough. Otherwise digits must follow it, in the same line
        // or in the next one to the right.
        const InvoiceLine* right = lines_.right_of(line);
        return begins_like_sum(line) &&
               (line.is_label() || has_digits(line.value()) || (right && has_digits(right->text())));
    }

    // "Total Fitness Ltd" has none.
    bool has_label(const InvoiceLine& line) const
    {
        static const Regex NAME(R"(^\d{1,3} [[:upper:]][[:lower:]]+$)"); // "Number 9 Café"
        if (std::ranges::count(LONE_NUMBER, line.label) && !line.has_colon() && NAME.find(line.value()))
            return false;
        // Four tests in turn: there is a label; a weak one such as "von" fills its line; one of a
        // sum has an amount; and one without a role that stands before a legal form needs a colon,
        // or else it is taken for a part of the company's name.
        return !line.label.empty() && (line.is_label() || !is_weak_label(line)) &&
               (!begins_like_sum(line) || is_sum(line)) &&
               (role_of(line.label).first != Role::unknown || line.is_label() ||
                !has_legal_form(line.text()) || line.has_colon());
    }

    // Finds the first mention whose area holds the middle of the phrase in height and overlaps it
    // in width. The pointer leads into found_, so it is good only until another mention is added.
    Mention* at(const Phrase& phrase)
    {
        auto mention = std::ranges::find_if(found_, [&](const Mention& m) {
            const Point middle = phrase.area.center_point();
            return m.name.page == phrase.page && middle.y > m.area.y_min && middle.y < m.area.y_max &&
                   phrase.area.x_min < m.area.x_max && phrase.area.x_max > m.area.x_min;
        });
        return mention == found_.end() ? nullptr : &*mention;
    }

    bool ends_row(std::size_t piece) const
    {
        return piece + 1 == pieces_.size() || !pieces_[piece + 1].is_continued;
    }

    // "Supervision, Coaching, Teamentwicklung"
    bool begins_list(const Piece& piece) const
    {
        // The index comes from the address of the piece, which must therefore be an element of
        // pieces_ and not a copy.
        return piece.words.size() == 1 && !ends_row(static_cast<std::size_t>(&piece - pieces_.data()));
    }

    // "Malmö SE" between the other cells of a row
    bool is_in_table(const InvoiceLine& line) const
    {
        // Needs a neighbour on both sides, and the right one must be a bare number, such as an
        // amount.
        const InvoiceLine *left = lines_.left_of(line), *right = lines_.right_of(line);
        return left && right && has_digits(right->text()) && !has_letters(right->text());
    }

    // "1090 Wien, Porzellangasse 31"
    bool is_before_street(std::size_t town) const
    {
        // ends_row() is asked first and so guarantees that the next piece exists. A telephone
        // number behind the town could pass for a street, hence the last test.
        return !ends_row(town) && is_street(pieces_[town + 1].text()) &&
               !tells_contact(pieces_[town + 1].text());
    }

    // "Lhota 12" above "675 73"
    bool is_lone_code(std::size_t piece) const
    {
        // The code must fill its line, and the street above must have letters and begin less than
        // one height to the left or right of it. Otherwise a loose number would start an address.
        const Piece& code = pieces_[piece];
        const InvoiceLine* street = lines_.above(*code.line);
        return is_postal_code(code.text()) && code.words.size() == code.line->words.size() &&
               !code.is_continued && ends_row(piece) && street && has_letters(street->text()) &&
               is_street(street->text()) &&
               std::abs(street->area.x_min - code.area.x_min) < code.area.height();
    }

    // Goes back to the first piece of the row, and stays where it is if nothing belongs before it.
    std::size_t start_of_row(std::size_t piece) const
    {
        auto continues = [&](const Piece& left, const Piece& right) { // "Hauptstr. 1   01067 Dresden"
            const int gap = right.area.x_min - left.area.x_max;
            // Pieces of one line belong together in any case. Separate lines do only if the left
            // one is a street and the blank is less than 1.8 heights, which is 54 at a height of
            // 30.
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
        // The first piece that reads as a street; if none does, `street` ends up equal to `town`,
        // and the next steps treat that as not found.
        std::size_t street = start;
        while (street < town && !is_street(pieces_[street].text()))
            ++street;
        // In "Muster GmbH, Am Anger, 04838 Eilenburg" the start is 0 and the town 2, so the piece
        // before the town, 1, becomes the street. With only one piece before the town, that is the
        // name.
        if (street == town && town > start + 1) // "Am Anger", where houses have no numbers
            --street;
        // In "Muster GmbH, 1090 Wien, Porzellangasse 31" the town is 1 and the street becomes 2.
        if (street == town && is_before_street(town))
            ++street;
        // Without a piece before both street and town nobody is named in this row. name_in_row()
        // relies on this, as it needs at least one piece to choose from.
        if (street == start || street == town || start == town)
            return;
        // The name ends before whichever comes first, the street or the town.
        std::size_t name = name_in_row(start, std::min(street, town));
        Phrase whole = pieces_[name];
        while (name > start && are_one(pieces_[name - 1], whole)) // "Praxis für Ergotherapie, Eva Muster"
            whole = joined(pieces_[--name], whole);
        while (++name < std::min(street, town) && are_one(whole, pieces_[name]))
            whole = joined(std::move(whole), pieces_[name]);
        Phrase own = name_in(std::move(whole));
        // Null if nothing of the same paragraph stands above, or if that is a heading, contact
        // details or a mention already found.
        const Piece* above = row_above(pieces_[start]);
        Area area = united(pieces_[town].area, pieces_[start].area);
        // "Abteilung Fußball, Parkweg 1, 04838 Eilenburg" below "SV Muster e.V.", "Orchard End, Pound Lane,
        // York" below "Jane Doe"
        if (above && is_name(*above) && !has_legal_form(own.text()) && !is_somebody(own.text()) &&
            name_key(own.text()).find(name_key(above->text())) == std::string::npos &&
            letter_height(*above) > LARGER_LETTERS * letter_height(own)) {
            // The row above now replaces the name in the row, because its letters are more than
            // 1.3 times as high: 40 above 30 is enough, 39 is not.
            Phrase headline = *above;
            // Climbs while the letters differ by no more than 2 from the row above the address,
            // and puts each new row in front. A legal form ends it, as that is a company by
            // itself.
            for (const Piece* row = row_above(*above);
                 row && is_name(*row) && !has_legal_form(row->text()) &&
                 std::abs(letter_height(*row) - letter_height(*above)) <= 2;
                 row = row_above(*row))
                headline = joined(lines_.row_from(*row->line), headline); // "Büro für Bau, Statik und Umwelt"
            own = name_in(headline);
            area = united(area, headline.area);
        }
        // Below a company, "Mill House, 4 Mill Lane, York" is its address and not another party.
        // The empty street makes is_house() say so despite the number; the row is given up here
        // and add_stack() can join it to the company.
        const bool has_company_above = above && has_legal_form(above->text()) && is_name(*above);
        if (!is_name(own) || is_house(own.text(), has_company_above ? "" : pieces_[street].text()) ||
            (is_bank(own.text()) && !has_legal_form(own.text()) && is_beside_account(own)))
            return;
        Mention mention{.name = own, .area = area, .is_in_row = true};
        set_address(mention, pieces_[street], pieces_[town]);
        if (begins_with_salutation(pieces_[start].text()) || is_salutation(pieces_[start].text()))
            set_addressee(mention);
        if (is_postal_code(pieces_[town].text())) // the row was too long
            if (const InvoiceLine* town_name = lines_.below(*pieces_[start].line))
                mention.area = united(mention.area, town_name->area);
        found_.push_back(std::move(mention));
    }

    // "Muster Telecom, Customer Service, PO Box 1180, ..." begins with the name, but a sentence may end with
    // it.
    std::size_t name_in_row(std::size_t start, std::size_t street) const
    {
        // A legal form is the surest sign, so its first piece wins over earlier ones.
        for (std::size_t i = start; i < street; ++i)
            if (has_legal_form(pieces_[i].text()))
                return i;
        std::size_t name = start; // behind "Accounts Payable"
        while (name + 1 < street && !is_name(pieces_[name]))
            ++name;
        // More than eight words are a sentence, at whose end the name may stand; then the piece
        // just before the street is taken. The caller must pass a `street` beyond `start`.
        return pieces_[name].words.size() <= WORDS_OF_NAME ? name : street - 1;
    }

    // Name, street and town one below the other.
    void add_stack(std::size_t town)
    {
        // The town already belongs to an address, from a row or from a stack further down.
        if (at(pieces_[town]))
            return;
        const std::size_t start = start_of_row(town);
        const std::vector<const Piece*> rows = rows_from(pieces_[start]);
        // A town directly above a town is a list of places, unless the upper one may also be a
        // street, as "1290 Ridge Avenue" may.
        const bool is_column_of_towns =
            rows.size() > 1 && start == town && is_town(rows[1]->text()) && !is_street(rows[1]->text());
        const std::optional<std::size_t> street = street_in(rows, start, town);
        // Above the street there must be at least one row left, or there is no place for a name.
        if (is_column_of_towns || !street || *street + 1 >= rows.size() ||
            rows[*street]->words.size() > WORDS_OF_NAME) // a sentence
            return;
        const std::size_t name = name_row(rows, *street);
        if (!is_name(*rows[name]) || begins_list(*rows[name]) ||
            (is_bank(rows[name]->text()) && !has_legal_form(rows[name]->text()) &&
             is_beside_account(*rows[name])))
            return;
        Mention mention{
            .name = name_in(whole_name(rows, name, *street)), .area = pieces_[town].area, .is_stacked = true};
        // From the town up to the first row of the name. Rows above it, such as an unknown
        // heading, stay outside and are not claimed.
        for (std::size_t i = 0; i <= name; ++i)
            mention.area = united(mention.area, rows[i]->area);
        set_address(mention, is_before_street(town) ? pieces_[town + 1] : *rows[*street], pieces_[town]);
        // Asks all rows, also those above the name, since "Herrn" may stand in a row of its own.
        // Logos are passed over.
        const bool is_addressed = std::ranges::any_of(rows, [&](const Piece* row) {
            static const Regex CLERK(
                R"([/,–-] ?(?:Herrn?|Frau|Mr|Mrs|Ms|pan|paní)\b)"); // "Einkauf / Frau Muster"
            return !letterhead_.is_logo(*row) &&
                   (is_salutation(row->text()) || is_attention(row->text()) ||
                    begins_with_salutation(row->text()) || CLERK.find(row->text()));
        });
        if (is_addressed)
            set_addressee(mention);
        found_.push_back(std::move(mention));
    }

    // Of one paragraph, from this one upwards.
    std::vector<const Piece*> rows_from(const Piece& last)
    {
        // Index 0 is the lowest row, that of the town, and the index grows upwards. All methods
        // that take `rows` count on this.
        std::vector<const Piece*> rows;
        int widest = std::numeric_limits<int>::min(); // blank between two rows so far
        for (const Piece* row = &last; row && rows.size() < LINES_OF_ADDRESS; row = row_above(*row)) {
            const int gap = rows.empty() ? widest : rows.back()->area.y_min - row->area.y_max;
            // Judged only when three rows, and so two blanks, are known. After blanks of 6 and 8
            // and at a height of 30, the next one may be up to 8 + 18 = 26; a wider one begins
            // another paragraph.
            if (rows.size() > 2 && gap > widest + NEXT_PARAGRAPH * row->area.height())
                break;
            widest = std::max(widest, gap);
            rows.push_back(row);
        }
        return rows;
    }

    // Which row of an address the street is; nothing if it is none.
    std::optional<std::size_t> street_in(const std::vector<const Piece*>& rows, std::size_t start,
                                         std::size_t town) const
    {
        // Used as an index: 1 if the town is the first piece of its row, so that the search starts
        // a row higher, and 0 if something stands before it.
        const std::size_t first = start == town; // "4 Mill Lane, York YO1 6HX" is both
        const bool is_in_row =
            is_before_street(town) || std::any_of(pieces_.begin() + static_cast<std::ptrdiff_t>(start),
                                                  pieces_.begin() + static_cast<std::ptrdiff_t>(town),
                                                  [](const Piece& piece) { return is_street(piece.text()); });
        if (is_in_row) {
            const InvoiceLine* left = first < rows.size() ? lines_.left_of(*rows[first]->line) : nullptr;
            return left && has_legal_form(left->text()) ? std::nullopt // whose address this is
                                                        : std::optional(first);
        }
        // Goes up to row 3 at most, from the town upwards, so the lowest street wins.
        for (std::size_t street = first; street < rows.size() && street <= ROWS_TO_STREET; ++street)
            if (is_street(rows[street]->text()))
                return street;
        // There are villages without streets, but not every number is a town's.
        const std::string text = pieces_[town].text();
        // "Lhota 12" ends in a number, so without a street it is not accepted as a town. A British
        // code such as "6HX" ends in letters and passes.
        if (!has_letters(text.substr(text.size() - 3)))
            return {};
        // The truth value becomes the index. With "Muster GmbH" in row 1 it is 0, so the name is
        // sought from row 1 on. Otherwise it is 1: that row is taken for the street, and the name
        // must stand above it.
        return !(rows.size() > 1 && has_legal_form(rows[1]->text()) && !names_trade_alone(rows[1]->text()));
    }

    // Which row above the street the name begins with.
    std::size_t name_row(const std::vector<const Piece*>& rows, std::size_t street) const
    {
        static const Regex CAPITAL("[[:upper:]]"), INITIALS("^[[:upper:]]{2,4}$");
        // English names have capitals only, but "Responsible party" doesn't.
        static const Regex SMALL_WORD(
            R"(^[[:upper:]].* (?!(?:and|the|for|with|from|near|upon|under|over|trading|formerly|dba)\b)[[:lower:]]{3,}\b)"),
            ENGLISH(R"(\b[A-Z]{1,2}\d[A-Z\d]? ?(?:\d[A-Z]{2}|[A-Z\d]{4})$)");
        // Row 0 holds the town, whose form tells whether the address is American or British.
        const std::string town = rows[0]->text();
        const bool is_english = is_american_town(town) || ENGLISH.find(town);
        // Starts at the top and steps down past rows that do not begin a name: headings, lists,
        // lone words or large initials above a fuller name, and rows repeated in the one below. It
        // halts just above the street, which requires a row there.
        std::size_t name = rows.size() - 1;
        while (name > street + 1 &&
               (!is_name(*rows[name]) ||
                (is_english && SMALL_WORD.find(rows[name]->text()) && !has_legal_form(rows[name]->text())) ||
                begins_list(*rows[name]) || // a logo says less than the name below it
                (rows[name]->words.size() == 1 && !has_form_below(rows, name, street) &&
                 rows[name - 1]->words.size() > 1 && // an unknown heading
                 is_name(*rows[name - 1]) && !is_street(rows[name - 1]->text()) &&
                 !letterhead_.is_logo(*rows[name]) && !has_legal_form(rows[name]->text())) ||
                ((!CAPITAL.find(rows[name]->text()) ||
                  (INITIALS.find(rows[name]->text()) &&
                   letter_height(*rows[name]) > LARGER_LETTERS * letter_height(*rows[name - 1]))) &&
                 rows[name - 1]->words.size() > 1 && is_name(*rows[name - 1])) ||
                name_key(rows[name - 1]->text()).find(name_key(rows[name]->text())) != std::string::npos))
            --name;
        // A company further down beats a person or department above it: "Jane Doe" above "Acme
        // Ltd" gives "Acme Ltd". A row that only starts with the form is passed over, because it
        // is the end of a name.
        for (std::size_t i = name; i > street; --i) {
            const std::string text = rows[i]->text();
            if (has_legal_form(text) && is_name(*rows[i]) && !begins_with_legal_form(text) &&
                (i == name || !names_trade_alone(text))) {
                name = i;
                break;
            }
        }
        // Goes up again where the steps before settled on the lower half of a name, such as "Sons
        // Ltd" below "Kettler &".
        while (name + 1 < rows.size() && is_name(*rows[name + 1]) && are_one(*rows[name + 1], *rows[name]))
            ++name;
        // A person is known by a salutation, or by being greeted in the letter when the next row
        // is not.
        auto names_clerk = [&](const Piece& row, const Piece& next) {
            return begins_with_salutation(row.text()) ||
                   (letterhead_.is_greeted(row) && !letterhead_.is_greeted(next) &&
                    !has_legal_form(row.text()) && !is_somebody(row.text()));
        };
        if (name > street + 1) // "Mrs Doe" works for the business below her
            if (const std::string below = rows[name - 1]->text();
                names_clerk(*rows[name], *rows[name - 1]) && is_name(*rows[name - 1]) && !has_digits(below) &&
                !is_house(below, "") &&
                (is_somebody(below) ||
                 (begins_with_salutation(rows[name]->text()) && has_form_below(rows, name - 1, street)) ||
                 (is_english && has_digits(rows[street]->text())))) // or else it is the house's
                --name;
        return name;
    }

    // "muster", "Kommunikationsdesign" and "GmbH" in a narrow column are one name.
    static bool has_form_below(const std::vector<const Piece*>& rows, std::size_t row, std::size_t street)
    {
        // A row with a form of its own is complete and looks for no other.
        if (has_legal_form(rows[row]->text()))
            return false;
        // For "muster", "Kommunikationsdesign" and "GmbH" above the street, the second row is a
        // name and lets the search go on, and the third begins with the form, so the first has one
        // below it.
        for (std::size_t i = row - 1; i > street; --i) {
            const std::string text = rows[i]->text();
            if (begins_with_legal_form(text))
                return true;
            const bool ends_name = begins_with_legal_form(rows[i - 1]->text()); // "Verwaltung" of a "GmbH"
            if (has_legal_form(text) || has_digits(text) || (!is_name(*rows[i]) && !ends_name))
                return false;
        }
        return false;
    }

    // With the rows below it on which the name goes on.
    Phrase whole_name(const std::vector<const Piece*>& rows, std::size_t first, std::size_t street) const
    {
        static const Regex SMALL_WORD(R"(^[[:lower:]]{5,}\b)"); // "Základní škola, příspěvková", "organizace"
        static const Regex NAMED_BY_HOUSE(
            R"(^(?:Společenství vlastníků|Bytové družstvo|SVJ|WEG|(?:Wohnungs)?[Ee]igentümergemeinschaft|Hausgemeinschaft)\b)");
        const InvoiceLine& line = *rows[first]->line;
        Phrase whole = *rows[first];
        // Such owners are named after their house. The whole row is taken, as its address may have
        // been cut off at a comma. If it has no digits and another row lies before the street, a
        // street in that row is part of the name.
        if (line.label.empty() && NAMED_BY_HOUSE.find(line.text())) {
            whole = lines_.row_from(line);
            if (first > street + 1 && !has_digits(whole.text()) && is_street(rows[first - 1]->text()))
                return joined(std::move(whole), lines_.row_from(*rows[first - 1]->line));
        }
        // Adds rows downwards until one does not continue the name, and stops before the street.
        for (std::size_t i = first; i > street + 1; --i) {
            const Piece &row = *rows[i], &next = *rows[i - 1];
            // The form itself may be split: neither "příspěvková" nor "organizace" has one alone,
            // but both rows together do. The lower row must start with a small word of at least
            // five letters.
            const bool breaks_form = row.line->label.empty() && !has_legal_form(whole.text()) &&
                                     SMALL_WORD.find(next.text()) && !is_beside_party(next.text()) &&
                                     has_legal_form(row.line->text() + " " + next.text());
            if (!breaks_form && !are_one(whole, next) && !has_form_below(rows, i, street))
                break;
            // The piece may hold only what was left after a cut at a comma, but the joined name
            // needs the full row. Done at the first step only, or rows already joined would be
            // lost.
            if (i == first && (breaks_form || names_trade_alone(next.text())))
                whole = behind_title(lines_.whole_row(*row.line));
            whole = joined(std::move(whole), next);
        }
        return with_form_behind(std::move(whole));
    }

    // Old programs leave two blanks before it: "Hans Muster  e.U."
    Phrase with_form_behind(Phrase name) const
    {
        // Measures from the last word and not from the area, because a name over several rows can
        // be wider than its last row. At a height of 30 the form must follow within less than 54.
        for (const InvoiceLine& line : lines_.all())
            if (const int gap = line.area.x_min - name.words.back().box.x_max;
                line.page == name.page && share_row(line.area, name.words.back().box) && gap > 0 &&
                gap < WIDE_BLANK * line.area.height() && !has_legal_form(name.text()) &&
                begins_with_legal_form(line.text()))
                return joined(std::move(name), line);
        return name;
    }

    // Old programs leave two blanks: "Ing.  Hans Muster".
    Phrase behind_title(Phrase title) const
    {
        // Taken before the loop. The next line must start within one height behind a title that
        // ends with a full stop, and be a name itself.
        const int height = title.area.height();
        for (const InvoiceLine& line : lines_.all())
            if (title.text().ends_with('.') && line.page == title.page && share_row(line.area, title.area) &&
                line.area.x_min > title.area.x_max && line.area.x_min < title.area.x_max + height &&
                is_name(line))
                return joined(std::move(title), line);
        return title;
    }

    // The rank also serves as a mark: the constructor takes the role back from such a mention if
    // its name is a headline.
    static void set_addressee(Mention& mention)
    {
        mention.role = Role::customer;
        mention.rank = CUSTOMER.size(); // any heading is surer
    }

    static void set_address(Mention& mention, const Phrase& street, const Phrase& town)
    {
        // "A-1090 Wien" gives "1090" and "Wien". BRITISH has the town first, so its groups are
        // read the other way round: "York YO1 6HX" gives "York" and "YO1 6HX". A text that fits
        // neither sets the street only.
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

    // "Kunde: Muster GmbH", below which the address may begin at the heading.
    static bool is_answered_heading(const InvoiceLine& line)
    {
        return line.has_colon() && !line.is_label() && role_of(line.label).first != Role::unknown;
    }
    static bool is_answer(const Piece& piece)
    {
        // pieces_of() makes the label and the value two pieces that are both not continued. Only
        // the value starts to the right of the line's own left edge.
        return is_answered_heading(*piece.line) && !piece.is_continued &&
               piece.area.x_min > piece.line->area.x_min;
    }

    // The one above it in the same paragraph.
    const Piece* row_above(const Piece& row)
    {
        // Above an answer stands its heading's surroundings, not the rest of its address.
        if (is_answer(row))
            return nullptr;
        const Piece *nearest = nullptr, *indented = nullptr;
        const bool is_apart = is_town(row.text());
        const Area whole = lines_.row_from(*row.line).area;
        // Looks for the lowest piece above that is close enough, separately for aligned and
        // indented ones.
        for (const Piece& piece : pieces_) {
            const int height = std::max(row.area.height(), piece.area.height());
            // Between two rows of height 30 the blank must be less than min(33, 39) = 33. With
            // heights 40 and 30 it is min(44, 39) = 39, so the smaller row sets the limit. From a
            // town up to a street of the same height 30 it may reach 81.
            const double gap = is_apart && is_street(piece.text()) ? ABOVE_TOWN : SAME_PARAGRAPH;
            // A letterhead above the first address is no part of it.
            const double widest =
                std::min(gap * height,
                         std::max(gap, ABOVE_SMALLER) * std::min(row.area.height(), piece.area.height()));
            // Only the starts of rows count. Of a heading with its value in the same line, the
            // value is considered and the label is not.
            if (piece.is_continued || piece.page != row.page ||
                (is_answered_heading(*piece.line) && !is_answer(piece)) ||
                piece.area.center_point().y >= row.area.y_min || row.area.y_min - piece.area.y_max >= widest)
                continue;
            auto meet = [&](int a, int b) { return std::abs(a - b) < SAME_EDGE * height; };
            // Right edges and middles are compared for whole rows, as a piece may be just the
            // first part of a row that is centred or set flush right.
            const Area other = lines_.row_from(*piece.line).area;
            const bool is_aligned = meet(piece.area.x_min, row.area.x_min) ||
                                    (is_answer(piece) && meet(piece.line->area.x_min, row.area.x_min)) ||
                                    meet(other.x_max, whole.x_max) ||
                                    meet(other.center_point().x, whole.center_point().x);
            const int indent = piece.area.x_min - row.area.x_min; // where a scan has lost a word
            // A reference to one of the two pointers, so the lines below update the right one.
            const Piece*& found = is_aligned ? nearest : indented;
            if ((is_aligned || (indent > 0 && indent < WIDEST_INDENT * row.area.height())) &&
                (!found || piece.area.y_max > found->area.y_max))
                found = &piece;
        }
        // An aligned row wins even if an indented one is nearer.
        nearest = nearest ? nearest : indented;
        // An unfit row ends the address and is not skipped, or the search would run on into the
        // text above it. Below a row of height 40, one less than 30.4 high is small print, unless
        // it begins with a salutation.
        const bool is_end = !nearest || (has_label(*nearest->line) && !is_answer(*nearest)) ||
                            is_beside_heading(*nearest->line) || is_title(*nearest) || at(*nearest) ||
                            tells_contact(nearest->text()) ||
                            (nearest->area.height() < SMALL_PRINT * row.area.height() &&
                             !begins_with_salutation(nearest->text()));
        return is_end ? nullptr : nearest;
    }

    // "Ehrengast" beside "Rechnungssteller", each above a name
    bool is_beside_heading(const InvoiceLine& line) const
    {
        constexpr std::size_t WORDS_OF_HEADING = 4;
        // The row below must look like a party, have no label and start within half a height of
        // the heading. A number to the right speaks against it.
        auto heads_name = [&](const InvoiceLine& heading) {
            const InvoiceLine *below = lines_.below(heading), *right = lines_.right_of(heading);
            return below && !(right && has_digits(right->text())) && names_party(*below) &&
                   std::abs(below->area.x_min - heading.area.x_min) < heading.area.height() / 2 &&
                   below->area.y_min - heading.area.y_max < heading.area.height() && below->label.empty() &&
                   is_name(*below);
        };
        // An unknown word counts as a heading only beside a known one: lower edges and heights may
        // differ by 2 at most, and both must stand above a name.
        return !line.is_label() && line.words.size() <= WORDS_OF_HEADING && !has_digits(line.text()) &&
               !has_legal_form(line.text()) && heads_name(line) &&
               std::ranges::any_of(lines_.all(), [&](const InvoiceLine& other) {
                   return other.page == line.page && other.is_label() && !is_weak_label(other) &&
                          std::abs(other.area.y_max - line.area.y_max) <= 2 &&
                          std::abs(other.area.height() - line.area.height()) <= 2 &&
                          role_of(other.label).first != Role::unknown && heads_name(other);
               });
    }

    static bool names_account(const InvoiceLine& line)
    {
        static const std::vector<std::string_view> HOLDER{"account holder", "account name", "kontoinhaber",
                                                          "majitel uctu"};
        return std::ranges::count(HOLDER, line.label) > 0;
    }

    // The holder of a bank account gets the money, that of an account with the sender pays it.
    bool is_near_account(const InvoiceLine& holder) const
    {
        static const Regex BANK(
            R"(\b(?:iban|bic|swift|sort(?:ing)? code|routing|aba|blz|bank\w*|\w+bank|sparkasse)\b)");
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            // Eight heights up or down, which is less than 240 at a height of 30. The pattern has
            // small letters only, so it is matched against plain() text.
            return line.page == holder.page &&
                   std::abs(line.area.y_min - holder.area.y_min) < ROWS_OF_BANK * holder.area.height() &&
                   BANK.find(plain(line.text()));
        });
    }

    // As the address of a bank where the money goes, not of one that gets an invoice.
    bool is_beside_account(const Phrase& bank) const
    {
        // Leaves out "bank" and "sparkasse", which is_near_account() accepts: the bank's own name
        // would match them and prove nothing.
        static const Regex ACCOUNT(
            R"(\b(?:iban|bic|swift|sort(?:ing)? code|routing|aba|blz|konto|kontonummer|account no|account number|ucet|uctu)\b)");
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            // The account has to overlap the bank in width, so one in another column does not
            // count.
            return line.page == bank.page && line.area.x_min < bank.area.x_max &&
                   line.area.x_max > bank.area.x_min &&
                   std::abs(line.area.y_min - bank.area.y_min) < ROWS_OF_BANK * bank.area.height() &&
                   ACCOUNT.find(plain(line.text()));
        });
    }

    // "Bill to:" and the name behind it, below it or right of it.
    void read_heading(const InvoiceLine& line)
    {
        const auto [role, rank] = role_of(line.label);
        const bool has_value = line.label_length > 0 && !line.is_label();
        // A label with text behind it needs a colon, or it may just be the beginning of a phrase.
        // The holder of an account is the vendor only if bank details are near.
        if (role == Role::unknown || (has_value && !line.has_colon()) ||
            (line.text().ends_with('.') && !has_legal_form(line.value())) || // a sentence's end
            line.text().ends_with('#') ||                                    // "Customer #"
            (is_weak_label(line) && letterhead_.is_logo(line)) ||            // "PRO"
            (role == Role::vendor && names_account(line) && !is_near_account(line)))
            return;
        const Phrase* name = nullptr;
        if (has_value) {
            // The first piece to the right of the label. There may be none left if the line
            // belonged to the table of items.
            auto value = std::ranges::find_if(
                pieces_, [&](const Piece& p) { return p.line == &line && p.area.x_min > line.area.x_min; });
            name = value != pieces_.end() && (is_name(*value) || at(*value)) ? &*value : nullptr;
        } else {
            const InvoiceLine *right = first_right_of(line), *below = lines_.below(line);
            auto named_in = [&](const InvoiceLine* place) {
                const Piece* piece = place && !has_label(*place) ? first_piece(*place) : nullptr;
                return piece && is_name(*piece) ? piece : nullptr;
            };
            // Something unlabelled to the right that is no name is the answer already, so the rows
            // below are not tried.
            if (right && !named_in(right) && right->label.empty()) // "Customer 11720"
                return;
            const bool is_above_number = below && !has_letters(below->text());
            if ((is_above_number && !line.text().ends_with(':')) || ends_sentence(line))
                return;
            // Passes over up to two rows that are no names.
            for (int rows = 0; below && !is_name(*below) && rows < 2; ++rows)
                below = lines_.below(*below);
            const InvoiceLine* next = below ? lines_.below(*below) : nullptr;
            if (next && !at(*below) && at(*next) && at(*next)->is_stacked) // "Gasthaus Linde", "Muster GbR"
                below = next;
            const Piece *under = named_in(below), *beside = named_in(right);
            // 1 for a name, 1 more if it looks like a party and 2 more if it is already a mention.
            // An address found below gets at least 3 and beats a new name beside with 2; if both
            // are equal, the one below wins.
            auto worth = [&](const Piece* piece) {
                return piece ? 1 + names_party(*piece) + 2 * !!at(*piece) : 0;
            };
            name = worth(beside) > worth(under) ? beside : under;
        }
        if (!name)
            return;
        Mention* mention = at(*name);
        // A weak label, or a text that does not look like a party, may add a role to a known
        // mention but not create one.
        if (!mention && (is_weak_label(line) || !names_party(*name)))
            return;
        // `name` points into pieces_, so it stays valid when found_ grows.
        if (!mention)
            mention = &found_.emplace_back(Mention{.name = name_in(*name), .area = name->area});
        // The surer heading wins, and of two with equal rank the one read first.
        if (mention->role == Role::unknown || rank < mention->rank) {
            mention->role = role;
            mention->rank = rank;
            mention->heading = line.area;
        }
    }

    // "Customer" may head a column, and "to" end a sentence.
    static bool names_party(const Phrase& name)
    {
        const std::string text = name.text();
        return has_legal_form(text) ||
               (name.words.size() > 1 && !has_digits(text) && !is_street(text) && !is_bank(text));
    }

    // The first of the rows beside whose middle the heading stands.
    const InvoiceLine* first_right_of(const InvoiceLine& heading) const
    {
        // Begins with the direct neighbour and replaces it by a line more than one height further
        // left, or by a higher one in the same column. Only lines that overlap the heading in
        // height are candidates.
        const InvoiceLine* first = lines_.right_of(heading);
        for (const InvoiceLine& line : lines_.all()) {
            const bool overlaps = line.page == heading.page && line.area.y_min < heading.area.y_max &&
                                  line.area.y_max > heading.area.y_min;
            const bool is_nearer = !first || line.area.x_min < first->area.x_min - heading.area.height() ||
                                   (std::abs(line.area.x_min - first->area.x_min) < heading.area.height() &&
                                    line.area.y_min < first->area.y_min);
            if (overlaps && line.area.x_min > heading.area.x_max && is_nearer)
                first = &line;
        }
        return first;
    }

    // "...dass keine Umsatzsteuer" above "an."
    bool ends_sentence(const InvoiceLine& line) const
    {
        // A short line directly below eight or more words, with the same left edge, is the end of
        // their last sentence. A colon saves it from this test, but not from the one for the full
        // stop.
        const InvoiceLine* above = lines_.above(line);
        return line.text().ends_with('.') ||
               (above && !line.text().ends_with(':') && above->words.size() >= WORDS_OF_NAME &&
                std::abs(above->area.x_min - line.area.x_min) < line.area.height() &&
                line.area.y_min - above->area.y_max < line.area.height());
    }

    const Piece* first_piece(const InvoiceLine& line) const // none of an item
    {
        // Compares addresses, so `line` must come from lines_ itself and not be a copy.
        auto piece = std::ranges::find(pieces_, &line, &Piece::line);
        return piece == pieces_.end() ? nullptr : &*piece;
    }

    void add_company(const Piece& piece)
    {
        const std::string text = piece.text();
        // A bank, a cell of a table or what a mention already covers is no new company. Labelled
        // lines were left to read_heading(), except those with the label of a served person.
        if (!has_legal_form(text) || is_bank(text) || at(piece) || is_beside_party(text) ||
            is_in_table(*piece.line) ||
            (has_label(*piece.line) && piece.line->label != SERVED_PERSON)) // "Empfänger: Muster GmbH"
            return;
        const InvoiceLine* above = lines_.above(*piece.line);
        Phrase whole = name_in(piece);
        // If the name began in the line above, both make one. An upper line that is no name or has
        // a label gives up the company altogether, rather than storing half a name.
        if (above && are_one(*above, whole)) {
            Phrase upper = *above;
            if (names_trade_alone(text)) // "Doe · Roe" above "Solicitors LLP"
                upper = lines_.whole_row(*above);
            if (!is_name(upper) || has_label(*above))
                return;
            whole = joined(std::move(upper), piece);
        } else if (begins_with_legal_form(text) || names_trade_alone(text)) {
            return; // the end of a name, as in a logo
        }
        const Phrase name = name_in(whole);
        if (is_name(name))
            found_.push_back({.name = name, .area = whole.area});
    }

    // Rows that make one name, which may stand as one elsewhere.
    bool are_one(const Phrase& upper, const Phrase& lower) const
    {
        // Small words such as "von" or "van" may begin a surname, so they are no sign that the row
        // above goes on.
        static const Regex SMALL_LETTER("^(?!(?:von|van|de|der|zu|vom|zum|zur)\\b)[[:lower:]]{3}");
        // Checked first, because these rows must not be joined whatever the patterns below say.
        if (is_beside_party(lower.text()) || is_closing(upper.text()))
            return false;
        if (is_continued(upper, lower) || letterhead_.is_broken(upper, lower) ||
            (SMALL_LETTER.find(lower.text()) && has_legal_form(lower.text())))
            return true;
        // The last resort: "Stonegate" above "Management" is one name if some line has both words
        // in a row. If the upper row has a legal form, it is complete and this is not tried.
        const std::string both = plain(upper.text() + " " + lower.text());
        return !has_legal_form(upper.text()) &&
               std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
                   return plain(line.text()).find(both) != std::string::npos;
               });
    }

    // "Our claims are assigned to Acme Factoring Ltd", who is paid, but has sold nothing.
    void leave_out_assignees()
    {
        // Names are collected first, so that the second pass also reaches mentions of the same
        // company that stand far from the sentence.
        std::vector<std::string> names;
        for (const Mention& mention : found_)
            if (is_assignee(mention))
                names.push_back(name_key(mention.name.text()));
        for (Mention& mention : found_)
            if (std::ranges::count(names, name_key(mention.name.text())) > 0)
                mention.role = Role::other;
    }

    bool is_assignee(const Mention& mention) const
    {
        static const Regex ASSIGNED(
            R"((?i:abgetreten|abtretung|befreiende|factoring|faktoring|factored|assigned|assignment|discharge|postoup))"),
            TO(R"(\b(?i:an|to|by|with|durch|von|společnosti|firmě|na účet)(?: (?:die|der|den|the))? ?:?$)");
        const Area& name = mention.name.area;
        // `all` holds the words around the name, `before` just those above it or to its left. For
        // "Our claims are assigned to" before a name, "assigned" is found in `all`, and `before`
        // ends with "to".
        std::string before, all;
        for (const InvoiceLine& line : lines_.all())
            if (line.page == mention.name.page &&
                (line.area.x_min < name.x_max || share_row(line.area, name)) &&
                std::abs(line.area.center_point().y - name.center_point().y) <
                    ROWS_OF_SENTENCE * name.height())
                for (const Phrase::Word& word : line.words) {
                    // The blank separates the words; trim() removes the last one again, since TO
                    // must match at the very end.
                    const std::string text = word.box.text + " ";
                    all += text;
                    if (word.box.center_point().y < name.y_min ||
                        (share_row(word.box, name) && word.box.x_max <= name.x_min))
                        before += text;
                }
        return ASSIGNED.find(all) && TO.find(trim(before));
    }

    // What stands beside or below the name speaks of the sender, or names him again.
    int evidence(const Mention& mention) const
    {
        // The key must have at least six characters before it is searched for, because an empty or
        // very short one would be found in almost any line.
        const std::string street = name_key(mention.street);
        int result = mention.is_in_row ? 4 : 0;
        if (is_letterhead(mention))
            result += 2;
        if (has_logo(mention.name))
            result += 3;
        bool is_below_total = false;
        // Grows with each line that is accepted, so details several rows below the address are
        // reached one after the other. This counts on the lines coming from top to bottom.
        Area area = mention.area;
        for (const InvoiceLine& line : lines_.all()) {
            const Phrase whole_row = lines_.row_from(line);
            const Area& row = whole_row.area;
            const std::string text = whole_row.text();
            const bool is_there = line.page == mention.name.page;
            auto meet = [&](int a, int b) { return std::abs(a - b) < line.area.height(); };
            const bool is_below = line.area.y_min >= area.y_min &&
                                  line.area.y_min - area.y_max < line.area.height() &&
                                  (meet(row.x_min, area.x_min) || meet(row.x_max, area.x_max) ||
                                   meet(row.center_point().x, area.center_point().x));
            // Another part of the same line counts at any distance, a separate line only within
            // three heights.
            const bool is_behind =
                share_row(line.area, area) && line.area.x_min > area.x_min &&
                (line.is_continued || line.area.x_min - area.x_max < WIDEST_GAP * line.area.height());
            if (is_there && (is_below || is_behind)) {
                // Below the name the whole row is read, but beside it only this line, as the rest
                // of that row may belong to somebody else.
                const bool has_tax_id = std::ranges::count(TAX_NUMBER, line.label) ||
                                        european_tax_number_in(is_below ? text : line.text());
                if (tells_contact(is_below ? text : line.text()) || has_tax_id) {
                    // Contact details give 2, but a line with a tax number just 1, even if it has
                    // both. So an address in one row below the total, with one telephone line
                    // under it, gets 4 + 2 + 3 = 9 without letterhead or logo.
                    result += has_tax_id ? 1 : 2;
                    area = united(area, line.area);
                } else if (is_below && line.words.size() <= 2 && !has_digits(line.text()) &&
                           !line.is_label()) {
                    area = united(area, line.area); // such as the country
                }
            } else if (street.size() >= 6 && tells_contact(line.text()) &&
                       name_key(line.text()).find(street) != std::string::npos) {
                result += 2;
            }
            // Measured from the mention's own area and not the grown one.
            is_below_total |= is_there && is_sum(line) && !lines_.is_head_of_column(line) &&
                              line.area.y_max < mention.area.y_min;
        }
        return result + (is_below_total ? 3 : 0);
    }

    // Somewhere in very large letters.
    bool is_headline(const Phrase& name) const
    {
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            return letterhead_.is_logo(line) && name_key(line.text()) == name_key(name.text());
        });
    }

    // A part of a company's name or its initials in larger letters.
    bool has_logo(const Phrase& phrase) const
    {
        const std::string name = phrase.text();
        constexpr std::size_t SHORTEST_PART = 4, SHORTEST_INITIALS = 3;
        // "Muster Bau Technik GmbH" has the initials of its first three words, as the form is
        // removed before. A large "MBT" or a longer beginning of the name then fits. A word with
        // an empty key adds nothing.
        std::string initials;
        for (const std::string& word : split(without_legal_form(name), " "))
            initials += name_key(word).substr(0, 1);
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            const std::string logo = name_key(line.text());
            // Only the first page counts, and only a name with a legal form can have a logo here.
            return line.page == 0 && letter_height(line) > LARGER_LETTERS * letter_height(phrase) &&
                   has_legal_form(name) &&
                   ((logo.size() >= SHORTEST_PART && name_key(name).starts_with(logo)) ||
                    (logo.size() >= SHORTEST_INITIALS && initials.starts_with(logo)));
        });
    }

    // Above all addresses, in larger letters than they have.
    bool is_letterhead(const Mention& mention) const
    {
        const Area& name = mention.name.area;
        const int height = letter_height(mention.name);
        // Lines of the first page are compared with the lines of all pages: of 50 in total at
        // least 26 must be clearly smaller than the name.
        const auto smaller = std::ranges::count_if(lines_.all(), [&](const InvoiceLine& line) {
            return line.page == 0 && LARGER_LETTERS * line.area.height() < height;
        });
        return mention.name.page == 0 && 2 * smaller > std::ssize(lines_.all()) &&
               std::ranges::all_of(found_, [&](const Mention& other) {
                   const bool has_town = other.is_in_row || other.is_stacked;
                   // The mention is told from the others by its address, so it must be an element
                   // of found_. Names without a town do not matter here.
                   return &other == &mention || other.name.page != 0 || !has_town ||
                          (name.y_min < other.name.area.y_min &&
                           height > LARGER_LETTERS * letter_height(other.name));
               });
    }

    const InvoiceLines& lines_;
    const Letterhead letterhead_;
    // In the order of the lines, with the parts of one line next to each other; ends_row() and
    // start_of_row() depend on it.
    std::vector<Piece> pieces_;
    std::vector<Mention> found_;
};

}

// The searching object lives only for this call, and its list is moved out before it goes.
std::vector<Mention> find_mentions(const InvoiceLines& lines)
{
    return Mentions(lines).take();
}

}
