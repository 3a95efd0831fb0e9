/*
 * Scores the texts at the head of the first page and picks the one that most likely names the
 * sender. The constructor measures that page once, for the usual letter height and the lower end
 * of the head. find() then drops lines that are ruled out, joins names that run over several rows
 * and keeps the one with the most evidence(). The lines are only referred to, so they must outlive
 * this object.
 */
#include "local_cloud/invoices/letterhead.h"

#include "local_cloud/invoices/names.h"
#include "local_cloud/invoices/values.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace tarvik::local_cloud {
namespace {

constexpr double HEAD = 0.35;                   // of the page
constexpr double LARGE = 1.3, VERY_LARGE = 1.8; // letters, compared with the usual ones
constexpr int LINES_OF_CONTACT = 4;             // below the name
constexpr std::size_t WORDS_OF_NAME = 9;
constexpr std::size_t SHORTEST_KEY = 5; // of a name that tells something where it stands again
// The least sum from evidence() with which find() accepts a name.
constexpr int ENOUGH_EVIDENCE = 3;

// "Jane M. Doe", "Sisters of Saint Brigid"
bool is_proper_name(const std::string& text)
{
    // Takes two to five capitalised words; the small joining words between them are not counted. A
    // single word fails, and so does a last word of one letter.
    static const Regex NAME(
        R"(^(?:[[:upper:]][\w.'’-]*,? (?:(?:&|\+|and|und|of|the|van|von|de|der|zu|am|a|u) )*){1,4}[[:upper:]][\w'’-]+$)");
    return NAME.find(text).has_value();
}

}

Letterhead::Letterhead(const InvoiceLines& lines) : lines_(lines)
{
    std::vector<int> heights;
    int top = std::numeric_limits<int>::max(), bottom = 0;
    for (const InvoiceLine& line : lines.all())
        if (line.page == 0) {
            heights.push_back(line.area.height());
            top = std::min(top, line.area.y_min);
            bottom = std::max(bottom, line.area.y_max);
        }
    // Without lines on the first page the defaults stay: the head ends at 0 and the usual height
    // is 1.
    if (heights.empty())
        return;
    std::ranges::sort(heights);
    // The median is not moved by a few very large letters. It is at least 1 because evidence()
    // divides by it.
    usual_height_ = std::max(1, heights[heights.size() / 2]);
    // Measured from the text, not from the edge of the paper: a top of 100 and a bottom of 1100
    // end the head at 450. A table whose heads begin at 400 then ends it there.
    end_ = top + static_cast<int>(HEAD * (bottom - top));
    for (const InvoiceLine& line : lines.all())
        if (const auto heads = line.page == 0 ? lines.heads_of_table(line) : std::nullopt)
            end_ = std::min(end_, heads->y_min);
}

std::optional<Phrase> Letterhead::find(const std::vector<Area>& of_others) const
{
    std::optional<Phrase> best;
    // One less than enough, as the comparison below is strict: a sum of 3 passes, and of equal
    // names the first one stays.
    int most = ENOUGH_EVIDENCE - 1;
    for (const InvoiceLine& line : lines_.all()) {
        const std::string text = line.text();
        const Point middle = line.area.center_point();
        const bool is_others = std::ranges::any_of(of_others, [&](const Area& area) {
            return middle.x > area.x_min && middle.x < area.x_max && middle.y > area.y_min &&
                   middle.y < area.y_max;
        });
        // A legal form outweighs a label, a street or a town in the same line, but none of the
        // other reasons to skip it.
        if (line.page != 0 || line.is_continued || is_others || line.area.y_min > end_ ||
            line.words.size() > WORDS_OF_NAME || !is_name(line) || names_trade_alone(text) || is_bank(text) ||
            tells_contact(text) || begins_with_salutation(text) ||
            (!has_legal_form(text) && (!line.label.empty() || is_street(text) || is_town(text))))
            continue;
        const InvoiceLine* below = lines_.below(line);
        const bool is_firm = below && names_trade_alone(below->text()); // "Doe · Roe" above "Solicitors LLP"
        // A row such as "Doe · Roe" was split at its sign, so the whole row is gathered before the
        // trade is added.
        Phrase whole = is_firm ? joined(lines_.whole_row(line), *below) : Phrase(line);
        for (const InvoiceLine* next = is_firm ? nullptr : below;
             next && (is_broken(whole, *next) || begins_with_legal_form(next->text()));
             next = lines_.below(*next))
            whole = joined(std::move(whole), *next);
        const Phrase name = name_in(whole);
        // The 0 of a greeted name can never exceed the least sum.
        if (const int found = is_greeted(name) ? 0 : evidence(name); found > most) {
            most = found;
            best = name;
        }
    }
    return best;
}

bool Letterhead::is_greeted(const Phrase& name) const
{
    static const Regex GREETING(
        R"(^(?:liebe[rs]?|(?:sehr )?geehrte[rs]?|guten tag|hallo|dear|hello|hi|vazen[ya]|mil[ya]|dobry den)\b)");
    // The name must have at least one word. Its first word counts at any length, its last one only
    // from five bytes on.
    const std::string &first = name.words.front().plain, &last = name.words.back().plain;
    return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
        return GREETING.find(plain(line.text())) && std::ranges::any_of(line.words, [&](const auto& word) {
                   // Signs have an empty plain text and would otherwise equal a name that begins
                   // or ends with a sign.
                   return !word.plain.empty() &&
                          (word.plain == first || (word.plain == last && last.size() >= SHORTEST_KEY));
               });
    });
}

int Letterhead::evidence(const Phrase& name) const
{
    const std::string text = name.text();
    const double size = name.page == 0 ? static_cast<double>(letter_height(name)) / usual_height_ : 0;
    // Compared with the middle of the name, so that a line whose box slightly overlaps it from
    // above does not count as standing before it.
    const bool is_first =
        name.page == 0 && std::ranges::none_of(lines_.all(), [&](const InvoiceLine& line) {
            return line.page == 0 && line.area.y_max < name.area.center_point().y && has_letters(line.text());
        });
    const int words =
        4 * has_legal_form(text) + 2 * is_somebody(text) + is_proper_name(text) + 3 * is_again(name);
    const bool has_contact = is_near_contact(name);
    // Large letters or the first place alone prove nothing, as a slogan may have both.
    if (words == 0 && !has_contact) // "Poctivá práce"
        return 0;
    // A proper name (1) above a street (1) has 2 and fails if nothing else speaks for it; standing
    // first makes it 3. One word alone costs 2, so the sum may be negative.
    return words +
           (size > VERY_LARGE ? 3
            : size > LARGE    ? 2
                              : 0) +
           is_first + has_contact - 2 * (name.words.size() == 1);
}

bool Letterhead::is_logo(const Phrase& name) const
{
    return name.page == 0 && letter_height(name) > VERY_LARGE * usual_height_;
}

bool Letterhead::is_broken(const Phrase& upper, const Phrase& lower) const
{
    // All limits grow with the letters: at a height of 40 the edges or middles may differ by less
    // than 10, the heights by 2, and the gap must be below 20.
    const int height = letter_height(upper), gap = lower.area.y_min - upper.area.y_max;
    const Point middle = upper.area.center_point(), other = lower.area.center_point();
    const bool is_aligned = std::abs(upper.area.x_min - lower.area.x_min) < height / 4 ||
                            std::abs(upper.area.x_max - lower.area.x_max) < height / 4 ||
                            std::abs(middle.x - other.x) < height / 4;
    // Text that follows within one height to the right continues the upper row there, so the lower
    // row is no second half of it.
    const bool goes_on = std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
        return line.page == upper.page && std::ranges::any_of(line.words, [&](const Phrase::Word& word) {
                   const int y = word.box.center_point().y;
                   return y > upper.area.y_min && y < upper.area.y_max &&
                          word.box.x_min >= upper.area.x_max && word.box.x_min < upper.area.x_max + height;
               });
    });
    return !goes_on && height > LARGE * usual_height_ &&
           std::abs(height - letter_height(lower)) <= 1 + height / 25 && gap < height / 2 && is_aligned &&
           !has_legal_form(upper.text()) && is_name(lower) && !is_description(lower.text());
}

// Elsewhere, and not only at the head of each page.
bool Letterhead::is_again(const Phrase& name) const
{
    const std::string key = name_key(name.text());
    return key.size() >= SHORTEST_KEY && std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
               // The page is deliberately not compared: a line at the same height on page 2 is
               // skipped as well, since a repeated letterhead is no new evidence.
               const bool is_there = line.area.y_min <= name.area.center_point().y &&
                                     line.area.y_max >= name.area.center_point().y;
               return !is_there && name_key(line.text()).find(key) != std::string::npos;
           });
}

bool Letterhead::is_near_contact(const Phrase& name) const
{
    // The name's own line is looked at too, and columns do not matter. With a lower edge at 200
    // and a usual height of 12, lines that begin above 248 count.
    return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
        const std::string text = line.text();
        return line.page == name.page && line.area.y_max > name.area.center_point().y &&
               line.area.y_min < name.area.y_max + LINES_OF_CONTACT * usual_height_ &&
               (tells_contact(text) || is_town(text) || is_street(text));
    });
}

}
