/*
 * Works out how a name on a scan is spelled by letting all readings of it vote. Spellings::add
 * gathers names and surely read words, with one call for each picture; Spellings::of then takes
 * the names that are alike and settles them word by word through word_of and sure_part, which look
 * the parts up in what add has stored. Where a doubt is left that the votes can't settle, the
 * answer is empty. Lengths are counted in bytes of UTF-8, so an accented letter weighs more than a
 * plain one.
 */
#include "local_cloud/invoices/spelling.h"

#include "local_cloud/invoices/names.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <set>
#include <tuple>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

constexpr std::size_t LETTERS_PER_MISTAKE = 6;
constexpr std::size_t LETTERS_WITHOUT_FIRST = 3; // which logos make larger, at least
constexpr double LEAST_SCORE = 0.6;
constexpr double SURE_SCORE = 0.95; // pictures of one place are often misread in the same way, but not surely

// So many letters have to be changed, added or left out to get from one to the other, or to some part of it.
std::size_t mistakes(const std::string& one, const std::string& other, bool is_part = false)
{
    // One row of the edit distance table: row[j] is the cost of getting from the letters of one
    // seen so far to the first j of other. It starts as 0, 1, 2 and so on; for a part it stays at
    // zero, so the match may begin anywhere in other for nothing.
    std::vector<std::size_t> row(other.size() + 1);
    if (!is_part)
        std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 1; i <= one.size(); ++i) {
        // before keeps the value diagonally above, which the row is about to overwrite.
        std::size_t before = std::exchange(row[0], i);
        for (std::size_t j = 1; j <= other.size(); ++j) {
            const std::size_t changed = before + (one[i - 1] != other[j - 1]);
            before = row[j];
            row[j] = std::min({changed, row[j] + 1, row[j - 1] + 1});
        }
    }
    // The smallest value lets a part end anywhere, too: what follows it in other costs nothing.
    return is_part ? std::ranges::min(row) : row.back();
}

std::string small(const std::string& word)
{
    std::u32string letters = to_code_points(word);
    for (char32_t& letter : letters)
        letter = static_cast<char32_t>(u_tolower(static_cast<UChar32>(letter)));
    return to_utf8(letters);
}

// Whether letters were overlooked in one that stand in the other.
bool lacks_letters(const std::string& word, const std::string& whole)
{
    // If the distance equals the difference in length, letters were only left out, none changed. A
    // whole of up to 11 bytes may have one more, one of 12 bytes two.
    return !name_key(word).empty() && word.size() < whole.size() &&
           mistakes(word, whole) == whole.size() - word.size() &&
           whole.size() - word.size() <= std::max<std::size_t>(1, whole.size() / LETTERS_PER_MISTAKE);
}

// The one that most have and two agree on. Letters are easily overlooked, so there is none where others have
// more of them.
std::string agreed_word(const std::vector<std::string>& spellings)
{
    std::map<std::string, std::size_t> votes;
    for (const std::string& spelling : spellings)
        ++votes[small(spelling)];
    // There has to be at least one spelling, which holds for the groups that Spellings::of passes
    // on.
    const auto& [best, most] = *std::ranges::max_element(votes, {}, [](const auto& v) { return v.second; });
    const bool is_clear = std::ranges::count(votes, most, [](const auto&v) { return v.second; }) == 1,
               is_cut = std::ranges::any_of(
                   votes, [&](const auto&other) { return lacks_letters(best, other.first); });
    if (most < 2 || !is_clear || is_cut)
        return {};
    std::vector<std::string> same;
    for (const std::string& spelling : spellings)
        if (small(spelling) == best)
            same.push_back(spelling);
    // Of the writings that differ only in capitals the most frequent wins, and on a tie one that
    // begins with a capital.
    return *std::ranges::max_element(same, {}, [&](const std::string& spelling) {
        return std::tuple(std::ranges::count(same, spelling),
                          ascii_lower(spelling.substr(0, 1)) != spelling.substr(0, 1));
    });
}

std::string agreed_form(const std::vector<std::string>& forms)
{
    // Forms with the same key count together; within the largest group the longest writing is
    // taken.
    return *std::ranges::max_element(forms, {}, [&](const std::string& form) {
        return std::tuple(
            std::ranges::count_if(
                forms, [key = name_key(form)](const std::string& other) { return name_key(other) == key; }),
            form.size());
    });
}

}

void Spellings::add(const InvoiceLines& lines)
{
    // A set, so a word that stands on one picture five times still counts as one picture in
    // sure_words_.
    std::set<std::string> sure;
    for (const InvoiceLine& line : lines.all())
        for (const Phrase::Word& word : line.words)
            if (word.box.score >= SURE_SCORE)
                sure.insert(small(word.box.text));
    for (const std::string& word : sure)
        ++sure_words_[word];
    const std::vector<Mention> mentions = find_mentions(lines);
    for (const Mention& mention : mentions) {
        const bool is_sure = std::ranges::all_of(
            mention.name.words, [](const Phrase::Word& word) { return word.box.score >= LEAST_SCORE; });
        // A letterhead that reads just like another mention on the picture gets no vote of its
        // own.
        const bool is_same =
            mention.is_letterhead && std::ranges::any_of(mentions, [&](const Mention& other) {
                return !other.is_letterhead && other.name.text() == mention.name.text();
            });
        if (is_sure && !is_same)
            names_.push_back(mention.spelling);
        // Kept whatever the score is, unlike names_.
        if (has_legal_form(mention.spelling))
            companies_.push_back(mention.spelling);
    }
}

std::string Spellings::of(const std::string& name) const
{
    std::map<std::size_t, std::vector<std::vector<std::string>>> names; // without legal form, by their words
    std::vector<std::string> forms;
    for (const std::string& other : names_) {
        if (!is_like(name, other))
            continue;
        // The legal form is voted on apart from the words, so names that differ only in it still
        // support each other.
        const std::string own = without_legal_form(other);
        names[split(own, " ").size()].push_back(split(own, " "));
        forms.push_back(other.substr(own.size()));
    }
    if (names.empty())
        return {};
    // Words are compared by their position, which needs names with the same number of them. On a
    // tie the order of the map gives the group with fewer words.
    const auto& same =
        std::ranges::max_element(names, {}, [](const auto& n) { return n.second.size(); })->second;
    std::vector<std::string> words;
    for (std::size_t i = 0; i < same.front().size(); ++i) {
        std::vector<std::string> spellings;
        for (const std::vector<std::string>& other : same)
            spellings.push_back(other[i]);
        words.push_back(word_of(spellings));
        if (words.back().empty())
            return {};
    }
    std::string found = join(words, " ");
    if (const std::string form = agreed_form(forms); !name_key(found).ends_with(name_key(form)))
        found += form;
    const std::string found_key = name_key(found);
    // Looks at all names, not only the similar ones: a longer one with the same beginning means
    // that something is missing at the end here.
    const bool is_cut = std::ranges::any_of(names_, [&](const std::string& other) {
        const std::string other_key = name_key(other);
        return other_key.size() > found_key.size() && other_key.starts_with(found_key);
    });
    return is_cut ? std::string() : found;
}

std::string Spellings::word_of(const std::vector<std::string>& spellings) const
{
    // What stands between the parts, such as a hyphen, is kept. Without an agreed spelling all of
    // them have to end in the same word once sure_part has corrected them.
    static const Regex PART(R"([^\W_]+)");
    const std::string agreed = agreed_word(spellings);
    std::string found;
    for (const std::string& spelling : agreed.empty() ? spellings : std::vector{agreed}) {
        std::string word;
        std::size_t end = 0;
        while (const auto part = PART.find(spelling, end)) {
            const std::string sure = sure_part(spelling.substr(part->start, part->size()));
            if (sure.empty())
                return {};
            word += spelling.substr(end, part->start - end) + sure;
            end = part->end;
        }
        word += spelling.substr(end);
        if (!found.empty() && found != word)
            return {};
        found = word;
    }
    return found;
}

std::string Spellings::sure_part(const std::string& part) const
{
    const std::string own = small(part);
    const bool is_sure = sure_words_.contains(own) || is_somebody(part);
    std::string found; // elsewhere on the page, as in a logo
    for (const auto& [word, pictures] : sure_words_) {
        // The same key in more bytes, as with "é", which takes two where "e" takes one.
        const bool has_accents = word.size() > own.size() && name_key(word) == name_key(own);
        if (is_sure && !has_accents) {
            // If "emgo" was read here and "lemgo" surely elsewhere, the first letter may be lost,
            // so neither is taken.
            if (own.size() >= LETTERS_WITHOUT_FIRST && word.size() == own.size() + 1 && word.ends_with(own))
                return {};
            continue;
        }
        // A correction has to come from two pictures or more, and from a word that doesn't itself
        // lack letters of this one.
        if (pictures > 1 && word.size() >= LETTERS_PER_MISTAKE && is_like(own, word) &&
            !lacks_letters(word, own)) {
            // With two candidates it stays open which one is meant.
            if (!found.empty())
                return {};
            found = word;
        }
    }
    if (is_sure && found.empty())
        return part;
    // The words are stored in small letters, so the capital has to be put back.
    if (!found.empty() && own.substr(0, 1) != part.substr(0, 1))
        found = ascii_upper(found.substr(0, 1)) + found.substr(1);
    return found;
}

bool Spellings::has_other_company(const std::string& name) const
{
    return std::ranges::any_of(companies_, [&](const std::string& other) { return !is_like(name, other); });
}

bool Spellings::has_part(const std::string& name, const std::string& part)
{
    // The part goes first, as mistakes looks for its first argument within the second. A key of 12
    // letters may have two wrong, one of five none, and an empty key is found in every name.
    const std::string key = name_key(part);
    return mistakes(key, name_key(name), true) <= key.size() / LETTERS_PER_MISTAKE;
}

bool Spellings::is_like(const std::string& name, const std::string& other)
{
    const std::string one = name_key(name), two = name_key(other);
    // The longer key sets the limit, so 11 letters against 12 may be two mistakes apart.
    return mistakes(one, two) <= std::max(one.size(), two.size()) / LETTERS_PER_MISTAKE;
}

}
