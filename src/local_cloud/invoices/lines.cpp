/*
 * Splits the phrases of an invoice into lines that start with at most one known label, and finds
 * the neighbours of a line. The constructor cuts each phrase, lets line_of() find the label of
 * each piece and then collects the heads of item columns. Pieces of one phrase lie next to each
 * other in lines_ and are reached by stepping through it; other neighbours are found by their
 * place on the page. The lookups therefore need a line out of all(), not a copy of it, and lines_
 * must not change once the constructor is done. Further checks keep a part of a number from being
 * read as a whole value.
 */
#include "local_cloud/invoices/lines.h"

#include "local_cloud/invoices/headings.h"
#include "local_cloud/invoices/names.h"
#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr double SAME_NUMBER = 2;  // so close are the parts of one that was cut, in heights of a line
constexpr double SAME_ROW = 0.4;   // so far apart are the heads of columns at most, in heights of a line,
constexpr double SAME_BASE = 0.12; // and so far those that look the same
constexpr std::size_t WORDS_OF_HEAD = 4; // behind its label; more are a sentence
constexpr int WIDEST_MARGIN = 4;         // between a centred head and its value, in heights
constexpr int LINES_BELOW = 3;           // so far below its label a value may stand, in heights of the label

struct Label
{
    // Points into the lists of labels, and InvoiceLine::label takes over the same view, so the
    // lists must outlive both.
    std::string_view text;
    std::vector<std::string> words;
    // Such a label may also follow a kind of invoice or the name of another document; see
    // line_of().
    bool names_invoice = false;
};

const std::vector<Label>& all_labels()
{
    // Split once, at the first use, because length_at() compares word by word. The groups for
    // invoices are recognised by their address, not by their content.
    static const std::vector<Label> labels = [] {
        std::vector<Label> result;
        for (const Labels* group : ALL_LABELS)
            for (const std::string& text : *group)
                result.push_back(
                    {text, split(text, " "), group == &INVOICE_NUMBER || group == &INVOICE_TITLE});
        return result;
    }();
    return labels;
}

// A "Schlussrechnung" is a "Rechnung", and "#" is a number.
bool is_word(const Phrase::Word& word, const std::string& wanted)
{
    // Only words that begin with "rechnung" may have something before them, so "rechnungsnummer"
    // also fits "Schlussrechnungsnummer".
    return word.plain == wanted || (wanted.starts_with("rechnung") && word.plain.ends_with(wanted)) ||
           (wanted == "no" && word.box.text == "#");
}

// How many words of the phrase, from this one on, are the label with the signs behind it; 0 = none.
std::size_t length_at(const Phrase& phrase, std::size_t from, const Label& label)
{
    std::size_t next = from;
    // A minus stands apart from the word before it and touches the one behind it. It must stay
    // with the value, or a credit would turn into a charge.
    auto is_minus = [&](std::size_t sign) { // as in "Total -50.00"
        return sign + 1 < phrase.words.size() &&
               phrase.words[sign].box.text.find_first_not_of("-\u2212") == std::string::npos &&
               !phrase.words[sign].touches_last && phrase.words[sign + 1].touches_last;
    };
    // Stops at a sign that is itself the wanted word, as "#" is for "no". With nothing wanted it
    // passes all signs but a minus.
    auto skip_signs = [&](const std::string& wanted) {
        while (next < phrase.words.size() && phrase.words[next].plain.empty() && !is_minus(next) &&
               (wanted.empty() || !is_word(phrase.words[next], wanted)))
            ++next;
    };
    for (const std::string& wanted : label.words) {
        skip_signs(wanted);
        if (next == phrase.words.size() || !is_word(phrase.words[next++], wanted))
            return 0;
    }
    // "RE-4711" and "INV-DE-4711" are numbers, with no label before them.
    for (std::size_t part = next; part + 1 < phrase.words.size() && phrase.words[part].box.text == "-" &&
                                  phrase.words[part].touches_last && phrase.words[part + 1].touches_last;
         part += 2)
        if (has_digits(phrase.words[part + 1].plain))
            return 0;
    // The signs behind the label count towards its length, so that value() begins with the value
    // itself. In "INV-DE-4711" the loop above passes "DE", which has no digits, and gives up at
    // "4711".
    skip_signs("");
    return next - from;
}

// "Faktura / Invoice" is one label.
void add_translation(InvoiceLine& line)
{
    // Needs a label that ends with a slash and has words behind it.
    if (line.label_length == 0 || line.is_label() || line.words[line.label_length - 1].box.text != "/")
        return;
    // Only the length grows; the line keeps the first label. If no label follows the slash, 0 is
    // added and nothing changes.
    std::size_t longest = 0;
    for (const Label& label : all_labels())
        longest = std::max(longest, length_at(line, line.label_length, label));
    line.label_length += longest;
}

// The word behind the sign in "Bescheid-/Rechnungsnummer"; 0 = there is none.
std::size_t behind_other_name(const Phrase& phrase)
{
    static const std::vector<std::string_view> NAMES{"beleg",    "bescheid", "lieferschein",
                                                     "quittung", "receipt",  "statement",
                                                     "document", "doklad",   "dokument"};
    if (phrase.words.empty() || !std::ranges::count(NAMES, phrase.words[0].plain))
        return 0;
    std::size_t next = 1;
    bool has_slash = false;
    for (; next < phrase.words.size() && phrase.words[next].plain.empty(); ++next)
        has_slash |= phrase.words[next].box.text == "/";
    // Without a slash among the signs there is no second name. The result is never 1, as the slash
    // itself takes a place, and line_of() relies on this to tell the case apart.
    return has_slash && next < phrase.words.size() ? next : 0;
}

// Looks for the longest label at the start of the phrase, or behind an owner, a kind or another
// document's name. A heading replaces it only if it is longer.
InvoiceLine line_of(Phrase phrase)
{
    static const std::vector<std::string_view> OWNERS{"ihre", "unsere", "unser", "your",
                                                      "our",  "vase",   "nase"};
    // Of an invoice, before its name: "Zálohová faktura č."
    static const std::vector<std::string_view> KINDS{
        "zalohova", "konecna",      "vydana",  "opravny",  "zjednoduseny", "final",        "sales",
        "service",  "subscription", "job",     "repair",   "fee",          "fortlaufende", "laufende",
        "lfd",      "freight",      "utility", "water",    "energy",       "electricity",  "gas",
        "hotel",    "guest",        "monthly", "progress", "interim"};
    InvoiceLine line{std::move(phrase)};
    // A phrase of one word has nothing behind it to describe, so it counts as neither owner nor
    // kind.
    const std::string first = line.words.size() > 1 ? line.words[0].plain : "";
    const bool has_owner = std::ranges::count(OWNERS, first), has_kind = std::ranges::count(KINDS, first);
    const std::size_t other_name = behind_other_name(line);
    for (const Label& label : all_labels())
        for (std::size_t start : {std::size_t{0}, std::size_t{1}, other_name}) {
            // The bool serves as a position: with an owner, as in "Ihre Rechnung", the label
            // starts at word 1, otherwise at word 0. If there is no other name, the third start is
            // 0 again and changes nothing.
            const bool may_start = start == has_owner || (start == 1 && has_kind && label.names_invoice) ||
                                   (start > 1 && label.names_invoice);
            const std::size_t length = may_start ? length_at(line, start, label) : 0;
            // The words before the label count as well, since label_length is measured from the
            // start of the line. Of equally long labels the first in the lists stays.
            if (length > 0 && length + start > line.label_length) {
                line.label = label.text;
                line.label_length = length + start;
            }
        }
    if (const Heading heading = heading_in(line); heading.length > line.label_length) {
        line.label = heading.label;
        line.label_length = heading.length;
    }
    // Comes before the test for a currency, which must see only what is left behind both names.
    add_translation(line);
    // The currency becomes part of the label, so is_label() holds and the amount is looked for
    // beside or below instead of in "EUR".
    if (line.label_length > 0 && !line.is_label() && is_currency(line.value())) // "Total EUR"
        line.label_length = line.words.size();
    return line;
}

// "Muster GmbH · Hauptstr. 1 · 01067 Dresden" is one row of several texts.
bool is_separator(const Phrase::Word& word)
{
    return word.box.text == "\u00b7" || word.box.text == "\u2022" || word.box.text == "|";
}

// In "Datum: 1. 3. 2026 Splatnost: 15. 3. 2026" the second label follows the value of the first one. Bank
// codes have labels that mean nothing else, wherever they stand.
bool begins_next_line(const Phrase& phrase, std::size_t word)
{
    // Labels are compared by their text, so one that stands in several lists belongs to each of
    // them.
    auto is_of = [](const Labels& labels, const Label& label) {
        return std::ranges::find(labels, label.text) != labels.end();
    };
    // Which belongs to the "19" of "19 % VAT", or ends "(contract 12)".
    if (phrase.words[word].box.text == "%" || phrase.words[word].box.text == ")")
        return false;
    static const Regex ORDINAL(R"(^\d\d?$)"); // "less 1. Teilrechnung Nr. 4711" is about another invoice
    const std::string& last = phrase.words[word - 1].box.text;
    // length_at() skips signs at its start, so it would find "Teilrechnung" from the period on.
    // Without this test the "1" before that period would pass for a finished value.
    const bool is_counted = word > 1 && phrase.words[word].box.text == "." && ORDINAL.find(last);
    const bool follows_value = (has_digits(last) && !is_counted) || last == "%";
    // "Use of the hall, invoice no. 4711", "Water bill - invoice no. 4711"
    const bool follows_sign = phrase.words[word - 1].box.text == "," ||
                              (phrase.words[word - 1].plain.empty() && !phrase.words[word - 1].touches_last &&
                               !phrase.words[word].touches_last);
    // Behind a value any label begins a new line, behind a sign only that of an invoice number,
    // and bank codes do so anywhere. The word before is read above, so the position must be at
    // least 1.
    return std::ranges::any_of(all_labels(), [&](const Label& label) {
        return (follows_value || is_of(IBAN, label) || is_of(SWIFT, label) ||
                (follows_sign && is_of(INVOICE_NUMBER, label))) &&
               length_at(phrase, word, label) > 0;
    });
}

bool are_in_row(const InvoiceLine& a, const InvoiceLine& b, double tolerance)
{
    // The higher of the two lines sets the limit: heights of 20 and 10 with a tolerance of 0.4
    // allow 8 between the middles.
    return a.page == b.page && std::abs(a.area.center_point().y - b.area.center_point().y) <=
                                   tolerance * std::max(a.area.height(), b.area.height());
}

}

InvoiceLines::InvoiceLines(const std::vector<Phrase>& phrases, PlaceOnPage place) : place_(std::move(place))
{
    // A copy, because it is cut up from the front while its pieces are added.
    for (Phrase rest : phrases) {
        bool is_continued = false, follows_sign = false;
        auto add = [&](Phrase phrase) {
            lines_.push_back(line_of(std::move(phrase)));
            // False for the first piece of a phrase and true for all later ones. The walks back in
            // whole_row() and next_row() stop at that first piece.
            lines_.back().is_continued = std::exchange(is_continued, true);
            lines_.back().is_separated = follows_sign;
        };
        for (std::size_t i = 1; i < rest.words.size(); ++i)
            if (const bool is_separated = i > 1 && is_separator(rest.words[i - 1]);
                is_separated || begins_next_line(rest, i)) {
                // The words from here on are taken off first; the second cut then drops the
                // separator. As a separator counts only from the second word on, the piece before
                // it is never empty.
                Phrase next = rest.cut_off(i);
                if (is_separated)
                    rest.cut_off(i - 1);
                add(std::exchange(rest, std::move(next)));
                // Set after the piece was added, since it describes the next one, which stands
                // behind the sign.
                follows_sign = is_separated;
                // The loop raises it to 1, so the search goes on at the second word of the rest.
                i = 0;
            }
        add(std::move(rest));
    }
    // Pointers into lines_ may be kept only from here on, as it no longer grows; right_of() also
    // needs all lines in place.
    for (const InvoiceLine& line : lines_) // but "Price with VAT   12.50"
        if (std::ranges::find(ITEM_COLUMN, line.label) != ITEM_COLUMN.end() && !has_digits(line.text()) &&
            line.words.size() <= line.label_length + WORDS_OF_HEAD)
            if (const InvoiceLine* right = right_of(line); !right || !has_digits(right->text()))
                columns_.push_back(&line);
    // "Leistung am" beside "Rechnungsnummer" heads no items.
    std::erase_if(columns_, [&](const InvoiceLine* column) {
        return std::ranges::any_of(lines_, [&](const InvoiceLine& line) {
            return are_in_row(*column, line, SAME_ROW) && (std::ranges::count(INVOICE_NUMBER, line.label) ||
                                                           std::ranges::count(DUE_DATE, line.label));
        });
    });
}

// "VAT 20 %" still asks for the amount.
bool InvoiceLines::says_more(const InvoiceLine& line)
{
    const std::string value = line.value();
    // An opening bracket behind the label is already counted with the label, which leaves "please
    // quote)". A closing bracket at the end with no other before it therefore marks a remark.
    const bool is_remark =
        value.ends_with(')') && value.find_first_of("()") == value.size() - 1; // "(please quote)"
    return has_letters(value) && !value.ends_with('%') && !is_remark;
}

bool InvoiceLines::is_part(const InvoiceLine& line) const
{
    // Exactly three digits in the first word, as in the "523" that follows "27".
    auto begins_with_group = [](const InvoiceLine& text) { // of digits
        const std::string& first = text.words.front().box.text;
        return first.size() == 3 && first.find_first_not_of("0123456789") == std::string::npos;
    };
    // Being close is not enough: the last word on the left and the first on the right must also
    // fit together as one number.
    auto is_near = [&](const InvoiceLine& left, const InvoiceLine& right) {
        return right.area.x_min - left.area.x_max < SAME_NUMBER * line.area.height() &&
               continues_number(left.words.back(), right.words.front());
    };
    const InvoiceLine *left = left_of(line), *right = right_of(line);
    if (right && (right->text() == "%" || is_near(line, *right)))
        return true;
    // A line with a label of its own starts something new and cannot continue the number on its
    // left.
    if (left && line.label.empty() && is_near(*left, line))
        return true;
    // A narrow cell breaks "27 523.43" after its first group.
    const std::string own = line.value();
    // For "27" above "523.43" the right edges must differ by less than half a height and the gap
    // must be below one height.
    if (own.size() <= 3 && has_digits(own) && !has_letters(own))
        if (const InvoiceLine* next = below(line))
            if (begins_with_group(*next) &&
                std::abs(next->area.x_max - line.area.x_max) < line.area.height() / 2 &&
                next->area.y_min - line.area.y_max < line.area.height())
                return true;
    // The same test seen from the lower half, so that "523.43" alone is not taken for the amount
    // either.
    return begins_with_group(line) && std::ranges::any_of(lines_, [&](const InvoiceLine& above) {
               const std::string text = above.text();
               return above.page == line.page && text.size() <= 3 && has_digits(text) && !has_letters(text) &&
                      std::abs(above.area.x_max - line.area.x_max) < line.area.height() / 2 &&
                      above.area.y_max <= line.area.center_point().y &&
                      line.area.y_min - above.area.y_max < line.area.height();
           });
}

bool InvoiceLines::goes_on_below(const InvoiceLine& label, const InvoiceLine& value) const
{
    const InvoiceLine* next = below(value);
    const int height = value.area.height();
    // Only a line of nothing but digits, at most one height below, can be the rest of the value.
    // One that follows a text with a colon answers that text instead.
    if (!next || !has_digits(next->text()) ||
        next->text().find_first_not_of("0123456789") != std::string::npos ||
        next->area.y_min - value.area.y_max > height || answers_another(*next))
        return false;
    // With a label before it, it is a value of its own.
    return std::ranges::none_of(lines_, [&](const InvoiceLine& before) {
        // Looks in the row of the digits for a line that begins between the label's left edge,
        // less one height, and the digits.
        const int middle = before.area.center_point().y;
        return before.page == next->page && middle > next->area.y_min && middle < next->area.y_max &&
               before.area.x_min > label.area.x_min - height && before.area.x_min < next->area.x_min;
    });
}

bool InvoiceLines::is_whole(const InvoiceLine& value) const
{
    // Without a neighbour on the left the value stands for its own label, as in beside(), where
    // both are in one line.
    const InvoiceLine* label = left_of(value);
    return !is_part(value) && !goes_on_below(label ? *label : value, value);
}

// Serves under() when nothing overlaps the head from below. The choice must be mutual: the value
// is the nearest below the head, and the head is the nearest to the value in its own row.
// Otherwise a value would be taken from the column next to it.
const InvoiceLine* InvoiceLines::in_column(const InvoiceLine& head) const
{
    const int height = head.area.height();
    auto distance = [](const InvoiceLine& one, const InvoiceLine& other) {
        // The gap between the two sides, negative if they overlap: from 100–200 to 230–260 it is
        // 30.
        return std::max(one.area.x_min - other.area.x_max, other.area.x_min - one.area.x_max);
    };
    auto nearest_in_row = [&](const InvoiceLine& from, int y_min, int y_max) {
        const InvoiceLine* best = nullptr;
        for (const InvoiceLine& line : lines_)
            if (const int middle = line.area.center_point().y;
                line.page == from.page && middle > y_min && middle < y_max &&
                (!best || distance(line, from) < distance(*best, from)))
                best = &line;
        return best;
    };
    const InvoiceLine* value =
        head.is_label() ? nearest_in_row(head, head.area.y_max, head.area.y_max + LINES_BELOW * height)
                        : nullptr;
    // With a head 10 high, the middle of the value lies less than 30 below it and the gap to the
    // side is less than 40.
    const bool is_its = value && distance(*value, head) < WIDEST_MARGIN * height &&
                        nearest_in_row(*value, head.area.y_min, head.area.y_max) == &head;
    return is_its ? value : nullptr;
}

bool InvoiceLines::answers_another(const InvoiceLine& line) const
{
    const InvoiceLine* left = left_of(line);
    // Any text with a colon counts, whether its label is known or not.
    return left && left->text().ends_with(':');
}

bool InvoiceLines::is_head_of_column(const InvoiceLine& line) const
{
    return std::ranges::any_of(
        columns_, [&](const InvoiceLine* column) { return are_in_row(*column, line, SAME_ROW); });
}

std::optional<Area> InvoiceLines::heads_of_table(const InvoiceLine& column) const
{
    // Compared by address, so a copy of a column's head finds nothing.
    if (std::ranges::find(columns_, &column) == columns_.end())
        return {};
    Area heads = column.area;
    // Only the sides grow to take in the other heads; top and bottom remain those of the given
    // column.
    for (const InvoiceLine& line : lines_)
        if (are_in_row(column, line, SAME_BASE)) {
            heads.x_min = std::min(heads.x_min, line.area.x_min);
            heads.x_max = std::max(heads.x_max, line.area.x_max);
        }
    return heads;
}

Phrase InvoiceLines::row_from(const InvoiceLine& line) const
{
    Phrase row = line;
    // The pieces of a phrase follow each other directly, so the row ends at the first line that is
    // not continued, or at the end of the list.
    const InvoiceLine* end = lines_.data() + lines_.size();
    for (const InvoiceLine* next = &line + 1; next < end && next->is_continued; ++next)
        row = joined(std::move(row), *next);
    return row;
}

Phrase InvoiceLines::whole_row(const InvoiceLine& line) const
{
    const InvoiceLine* first = &line;
    while (first->is_continued)
        --first;
    return row_from(*first);
}

const InvoiceLine* InvoiceLines::next_row(const InvoiceLine& line) const
{
    const InvoiceLine* first = &line;
    while (first->is_continued)
        --first;
    // Searched from the first piece, because a later one may have nothing below it within its own
    // width.
    return below(*first);
}

const InvoiceLine* InvoiceLines::right_of(const InvoiceLine& line) const
{
    if (const InvoiceLine* next = &line + 1; next < lines_.data() + lines_.size() && next->is_continued)
        return next; // even if they touch
    return nearest(line, [&](const Area& area) {
        // The middle of the other line must lie within this one's height. This need not hold the
        // other way round if one of them is much taller.
        bool same_row = area.center_point().y > line.area.y_min && area.center_point().y < line.area.y_max;
        return same_row ? area.x_min - line.area.x_max : -1;
    });
}

const InvoiceLine* InvoiceLines::left_of(const InvoiceLine& line) const
{
    // The piece before it always exists, as the first piece of a phrase is never marked as
    // continued.
    if (line.is_continued)
        return &line - 1;
    return nearest(line, [&](const Area& area) {
        bool same_row = area.center_point().y > line.area.y_min && area.center_point().y < line.area.y_max;
        return same_row ? line.area.x_min - area.x_max : -1;
    });
}

const InvoiceLine* InvoiceLines::above(const InvoiceLine& line) const
{
    return nearest(line, [&](const Area& area) {
        bool same_column = area.x_min < line.area.x_max && area.x_max > line.area.x_min;
        // Measured to the middle of the other line, so one whose box overlaps this one slightly
        // still counts. At a height of 10 its middle may be less than 30 above.
        int distance = line.area.y_min - area.center_point().y;
        return same_column && distance < LINES_BELOW * line.area.height() ? distance : -1;
    });
}

const InvoiceLine* InvoiceLines::below(const InvoiceLine& line) const
{
    return nearest(line, [&](const Area& area) {
        bool same_column = area.x_min < line.area.x_max && area.x_max > line.area.x_min;
        int distance = area.center_point().y - line.area.y_max; // boxes of neighbouring lines may overlap
        return same_column && distance < LINES_BELOW * line.area.height() ? distance : -1;
    });
}

const InvoiceLine* InvoiceLines::nearest(const InvoiceLine& from,
                                         const std::function<int(const Area&)>& distance) const
{
    const InvoiceLine* best = nullptr;
    int least = std::numeric_limits<int>::max();
    for (const InvoiceLine& line : lines_) {
        // The line itself and other pages are left out before the distance is asked for.
        int apart = &line == &from || line.page != from.page ? -1 : distance(line.area);
        // Of equally near lines the first in the list wins; if none counts, the result is null.
        if (apart >= 0 && apart < least) {
            least = apart;
            best = &line;
        }
    }
    return best;
}

}
