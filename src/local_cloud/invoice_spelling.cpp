/*
 * Puts together the likeliest spelling of a company name from several faulty readings of it. add()
 * collects the names of one picture; of() then takes those that resemble the given name, lets
 * their words vote position by position and adds the legal form that is most common among them. It
 * returns nothing rather than a doubtful name, as after a tie or a word without two votes. of()
 * sees only what was added before, so the pictures have to come first.
 */
#include "local_cloud/invoice_spelling.h"

#include "local_cloud/invoice_names.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <tuple>

namespace tarvik::local_cloud {
namespace {

// Used in divisions without remainder: a key of 17 letters may differ in 2, one of 5 in none.
constexpr std::size_t LETTERS_PER_MISTAKE = 6;
// One word below this keeps a name out of names_, though not out of companies_.
constexpr double LEAST_SCORE = 0.6;

// So many letters have to be changed, added or left out to get from one to the other.
std::size_t mistakes(const std::string& one, const std::string& other)
{
    std::vector<std::size_t> row(other.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 1; i <= one.size(); ++i) {
        // row[j] is the distance from the letters of one read so far to the first j of other;
        // before keeps the value diagonally above, which the step overwrites. "mster" to "muster"
        // gives 1. Bytes are counted, so an accented letter in UTF-8 can cost two.
        std::size_t before = std::exchange(row[0], i);
        for (std::size_t j = 1; j <= other.size(); ++j) {
            const std::size_t changed = before + (one[i - 1] != other[j - 1]);
            before = row[j];
            row[j] = std::min({changed, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row.back();
}

// Whether letters were overlooked in one that stand in the other.
bool lacks_letters(const std::string& word, const std::string& whole)
{
    // A distance equal to the difference in length means that letters were only left out, none
    // changed: "mller" for "muller". A whole of 12 letters may lack 2.
    return word.size() < whole.size() && mistakes(word, whole) == whole.size() - word.size() &&
           whole.size() - word.size() <= std::max<std::size_t>(1, whole.size() / LETTERS_PER_MISTAKE);
}

// The one that most have, or that two agree on; letters are overlooked, but none are added.
std::string agreed_word(const std::vector<std::string>& spellings)
{
    std::map<std::string, std::size_t> votes;
    for (const std::string& spelling : spellings)
        ++votes[ascii_lower(spelling)];
    std::string best;
    std::size_t most = 1;
    bool is_clear = false;
    for (const auto& [word, own] : votes) {
        // A reading that lacks letters votes for the full one as well: of "Muster" and "Mster" the
        // first gets 2 votes, the second 1. Words with accents get just their own votes.
        std::size_t count = own;
        for (const auto& [other, others] : votes)
            if (is_ascii(word) && lacks_letters(other, word))
                count += others;
        if (count > most || (count == most && best.empty() && count > 1)) {
            best = word;
            most = count;
            is_clear = true;
        } else if (count == most && !best.empty()) {
            is_clear = false;
        }
    }
    // The winner may itself be cut: "Nová" twice and "Novák" once gives nothing, since the accent
    // kept "Novák" from getting the votes of the others.
    const bool is_cut =
        std::ranges::any_of(votes, [&](const auto& other) { return lacks_letters(best, other.first); });
    if (!is_clear || is_cut)
        return {};
    std::vector<std::string> same;
    for (const std::string& spelling : spellings)
        if (ascii_lower(spelling) == best)
            same.push_back(spelling);
    // The most frequent use of capitals wins, and on a tie one that starts with a capital.
    return *std::ranges::max_element(same, {}, [&](const std::string& spelling) {
        return std::tuple(std::ranges::count(same, spelling),
                          ascii_lower(spelling.substr(0, 1)) != spelling.substr(0, 1));
    });
}

std::string agreed_form(const std::vector<std::string>& forms)
{
    // Forms are counted by their key, so "GmbH" and "G.m.b.H." support each other; among equal
    // counts the longest is taken. The list must not be empty.
    return *std::ranges::max_element(forms, {}, [&](const std::string& form) {
        return std::tuple(
            std::ranges::count_if(
                forms, [key = name_key(form)](const std::string& other) { return name_key(other) == key; }),
            form.size());
    });
}

}

void Spellings::add(const std::vector<Mention>& mentions)
{
    for (const Mention& mention : mentions) {
        const bool is_sure = std::ranges::all_of(
            mention.name.words, [](const Phrase::Word& word) { return word.box.score >= LEAST_SCORE; });
        // The same text in the letterhead and elsewhere on one picture is one reading, not two
        // votes.
        const bool is_same =
            mention.is_letterhead && std::ranges::any_of(mentions, [&](const Mention& other) {
                return !other.is_letterhead && other.name.text() == mention.name.text();
            });
        if (is_sure && !is_same)
            names_.push_back(mention.spelling);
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
        const std::string own = without_legal_form(other);
        // Words can be compared by position only among names with the same number of them, so the
        // largest such group decides below. The forms come from all similar names.
        names[split(own, " ").size()].push_back(split(own, " "));
        forms.push_back(other.substr(own.size()));
    }
    if (names.empty())
        return {};
    const auto& same =
        std::ranges::max_element(names, {}, [](const auto& n) { return n.second.size(); })->second;
    std::vector<std::string> words;
    for (std::size_t i = 0; i < same.front().size(); ++i) {
        std::vector<std::string> spellings;
        for (const std::vector<std::string>& other : same)
            spellings.push_back(other[i]);
        words.push_back(agreed_word(spellings));
        if (words.back().empty())
            return {};
    }
    std::string found = join(words, " ");
    // Not added again if the name already ends with it. If most readings have no form, the empty
    // one wins and nothing is added.
    if (const std::string form = agreed_form(forms); !name_key(found).ends_with(name_key(form)))
        found += form;
    const std::string found_key = name_key(found);
    // A longer reading that begins with the result shows that its end may be missing: "Muster Bau"
    // beside "Muster Bau Nord".
    const bool is_cut = std::ranges::any_of(names_, [&](const std::string& other) {
        const std::string other_key = name_key(other);
        return other_key.size() > found_key.size() && other_key.starts_with(found_key);
    });
    return is_cut ? std::string() : found;
}

bool Spellings::has_other_company(const std::string& name) const
{
    return std::ranges::any_of(companies_, [&](const std::string& other) { return !is_like(name, other); });
}

bool Spellings::is_like(const std::string& name, const std::string& other)
{
    const std::string one = name_key(name), two = name_key(other);
    return mistakes(one, two) <= std::max(one.size(), two.size()) / LETTERS_PER_MISTAKE;
}

}
