#include "local_cloud/invoice_spelling.h"

#include "local_cloud/invoice_names.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <tuple>

namespace tarvik::local_cloud {
namespace {

constexpr std::size_t LETTERS_PER_MISTAKE = 6;
constexpr double LEAST_SCORE = 0.6;

// So many letters have to be changed, added or left out to get from one to the other.
std::size_t mistakes(const std::string& one, const std::string& other)
{
    std::vector<std::size_t> row(other.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 1; i <= one.size(); ++i) {
        std::size_t before = std::exchange(row[0], i);
        for (std::size_t j = 1; j <= other.size(); ++j) {
            const std::size_t changed = before + (one[i - 1] != other[j - 1]);
            before = row[j];
            row[j] = std::min({changed, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row.back();
}

}

void Spellings::add(const std::vector<Mention>& mentions)
{
    for (const Mention& mention : mentions) {
        const bool is_sure = std::ranges::all_of(
            mention.name.words, [](const Phrase::Word& word) { return word.box.score >= LEAST_SCORE; });
        const bool is_same =
            mention.is_letterhead && std::ranges::any_of(mentions, [&](const Mention& other) {
                return !other.is_letterhead && other.name.text() == mention.name.text();
            });
        if (is_sure && !is_same)
            names_.push_back(mention.spelling);
    }
}

std::string Spellings::of(const std::string& name) const
{
    const std::string key = name_key(name);
    std::map<std::string, std::vector<std::string>> spellings; // by small letters without blanks
    for (const std::string& other : names_)
        if (const std::string other_key = name_key(other);
            mistakes(key, other_key) <= std::max(key.size(), other_key.size()) / LETTERS_PER_MISTAKE)
            spellings[ascii_lower(replace_all(other, " ", ""))].push_back(other);
    // Letters are overlooked, but none are added: what is longer elsewhere was cut here.
    auto is_cut = [&](const std::string& found) {
        const std::string found_key = name_key(found);
        return std::ranges::any_of(names_, [&](const std::string& other) {
            const std::string other_key = name_key(other);
            const std::size_t lost = other_key.size() - std::min(other_key.size(), found_key.size());
            return lost > 0 &&
                   (other_key.starts_with(found_key) || (lost <= other_key.size() / LETTERS_PER_MISTAKE &&
                                                         mistakes(found_key, other_key) == lost));
        });
    };
    const std::vector<std::string>* best = nullptr;
    bool is_clear = false;
    for (const auto& [plain, same] : spellings)
        if (!best || same.size() >= best->size()) {
            is_clear = !best || same.size() > best->size();
            best = &same;
        }
    if (!best || !is_clear || best->size() < 2 || is_cut(best->front()))
        return {};
    // Blanks are easily overlooked, and small letters look like capitals.
    return *std::ranges::max_element(*best, {}, [&](const std::string& spelling) {
        return std::tuple(spelling.size(), std::ranges::count(*best, spelling),
                          ascii_lower(spelling.substr(0, 1)) != spelling.substr(0, 1));
    });
}

}
