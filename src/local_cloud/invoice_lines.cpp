/*
 * Cuts the phrases of a document into lines that begin with their label, and finds the neighbours
 * of a line where its value may stand. The constructor does all the cutting; `right_of` and
 * `below` then only supply a distance to `nearest`, where a negative one rules a line out. The
 * pointers they return lead into `lines_` and live no longer than it does.
 */
#include "local_cloud/invoice_lines.h"

#include "local_cloud/invoice_values.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr int LINES_BELOW = 3; // so far below its label a value may stand, in heights of the label

struct Label
{
    std::string_view text;
    std::vector<std::string> words;
};

const std::vector<Label>& all_labels()
{
    // Built at the first call and kept, so the labels are split into words only once.
    static const std::vector<Label> labels = [] {
        std::vector<Label> result;
        for (const Labels* group : ALL_LABELS)
            for (std::string_view text : *group)
                result.push_back({text, split(text, " ")});
        return result;
    }();
    return labels;
}

// How many words of the phrase, from this one on, are the label with the signs behind it; 0 = none.
std::size_t length_at(const Phrase& phrase, std::size_t from, const Label& label)
{
    std::size_t next = from;
    // Signs are words without any plain text. For a label of two words, a phrase of first word,
    // colon, second word, colon gives a length of 4.
    auto skip_signs = [&] {
        while (next < phrase.words.size() && phrase.words[next].plain.empty())
            ++next;
    };
    for (const std::string& wanted : label.words) {
        skip_signs();
        if (next == phrase.words.size() || phrase.words[next++].plain != wanted)
            return 0;
    }
    skip_signs();
    return next - from;
}

InvoiceLine line_of(Phrase phrase)
{
    InvoiceLine line{std::move(phrase)};
    // The longest label wins, so one that begins with a shorter label is not mistaken for it. Of
    // equally long ones the first is kept.
    for (const Label& label : all_labels())
        if (std::size_t length = length_at(line, 0, label); length > line.label_length) {
            line.label = label.text;
            line.label_length = length;
        }
    return line;
}

// In "Datum: 1. 3. 2026 Splatnost: 15. 3. 2026" the second label follows the value of the first one. Bank
// codes have labels that mean nothing else, wherever they stand.
bool begins_next_line(const Phrase& phrase, std::size_t word)
{
    auto is_of = [](const Labels& labels, const Label& label) {
        return std::ranges::find(labels, label.text) != labels.end();
    };
    // Reads the word before, so `word` must be at least 1.
    bool follows_value = has_digits(phrase.words[word - 1].box.text);
    return std::ranges::any_of(all_labels(), [&](const Label& label) {
        return (follows_value || is_of(IBAN, label) || is_of(SWIFT, label)) &&
               length_at(phrase, word, label) > 0;
    });
}

}

InvoiceLines::InvoiceLines(const std::vector<Phrase>& phrases, PlaceOnPage place) : place_(std::move(place))
{
    for (Phrase rest : phrases) {
        for (std::size_t i = 1; i < rest.words.size(); ++i)
            if (begins_next_line(rest, i)) {
                Phrase next = rest.cut_off(i);
                // What stands before the label becomes a line of its own, and the part from the
                // label on takes its place as the rest.
                lines_.push_back(line_of(std::exchange(rest, std::move(next))));
                // The loop raises it to 1 again, which passes over the label that the new rest
                // begins with.
                i = 0;
            }
        lines_.push_back(line_of(std::move(rest)));
    }
}

bool InvoiceLines::says_more(const InvoiceLine& line)
{
    return has_letters(line.value());
}

const InvoiceLine* InvoiceLines::right_of(const InvoiceLine& line) const
{
    return nearest(line, [&](const Area& area) {
        bool same_row = area.center_point().y > line.area.y_min && area.center_point().y < line.area.y_max;
        // Lines that touch have distance 0 and count; one that begins before this one ends gets a
        // negative distance and does not.
        return same_row ? area.x_min - line.area.x_max : -1;
    });
}

const InvoiceLine* InvoiceLines::below(const InvoiceLine& line) const
{
    return nearest(line, [&](const Area& area) {
        bool same_column = area.x_min < line.area.x_max && area.x_max > line.area.x_min;
        // Measured to the centre of the other line: below a label 20 high that ends at 120, a
        // centre at 179 still counts and one at 180 does not.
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
        // The line itself is known by its address, so `from` has to be an element of `lines_` and
        // not a copy. Of equally near lines the first one wins.
        int apart = &line == &from || line.page != from.page ? -1 : distance(line.area);
        if (apart >= 0 && apart < least) {
            least = apart;
            best = &line;
        }
    }
    return best;
}

}
