#include "local_cloud/invoice_spelling.h"

#include "local_cloud/invoice_names.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <map>
#include <numeric>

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

void Spellings::add(const Mention& mention)
{
    if (std::ranges::all_of(mention.name.words,
                            [](const Phrase::Word& word) { return word.box.score >= LEAST_SCORE; }))
        names_.push_back(mention.spelling);
}

std::string Spellings::of(const std::string& name) const
{
    const std::string key = name_key(name);
    std::map<std::string, std::vector<std::string>> spellings; // by what is left without blanks
    for (const std::string& other : names_)
        if (const std::string other_key = name_key(other);
            mistakes(key, other_key) <= std::max(key.size(), other_key.size()) / LETTERS_PER_MISTAKE)
            spellings[replace_all(other, " ", "")].push_back(other);
    const std::vector<std::string>* best = nullptr;
    bool is_clear = false;
    for (const auto& [plain, same] : spellings)
        if (!best || same.size() >= best->size()) {
            is_clear = !best || same.size() > best->size();
            best = &same;
        }
    // Blanks are easily overlooked.
    return best && is_clear && best->size() > 1 ? *std::ranges::max_element(*best, {}, &std::string::size)
                                                : std::string();
}

}
