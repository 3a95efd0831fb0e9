#include "tarvik/recognition/phrases.h"

#include "tarvik/base/text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/text/characters.h"

#include <algorithm>
#include <tuple>

namespace tarvik {

namespace {

using Words = std::vector<BoundBox>;

constexpr std::string_view SPLIT_SPECIAL_CHARACTERS = ":/|=+*.";
constexpr std::u32string_view IGNORE_SPECIAL_CHARACTERS = U":/|=+*.()-";

bool splits(const std::string& text)
{
    return text != "." && text.find_first_not_of(SPLIT_SPECIAL_CHARACTERS) == std::string::npos;
}

bool is_insignificant(const std::string& text)
{
    return std::ranges::all_of(to_code_points(text), [](char32_t c) {
        return is_upper_case(c) || is_digit(c) ||
               IGNORE_SPECIAL_CHARACTERS.find(c) != std::u32string_view::npos;
    });
}

std::vector<Words> cut_at_punctuation(const Words& words)
{
    std::vector<Words> pieces(1), joined_by_dash;
    int bracket_depth = 0;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& text = words[i].text;
        bool is_bracket = text == "(" || text == ")", is_dash = text == "-";
        if (is_bracket)
            bracket_depth += text == "(" ? 1 : -1;
        if (is_dash && i > 0 && i + 1 < words.size())
            joined_by_dash.push_back({words[i - 1], words[i], words[i + 1]});

        if (is_bracket || (bracket_depth == 0 && (is_dash || splits(text))))
            pieces.emplace_back();
        else
            pieces.back().push_back(words[i]);
    }
    if (pieces.size() == 1)
        pieces.clear(); // the line itself
    pieces.insert(pieces.end(), joined_by_dash.begin(), joined_by_dash.end());
    return pieces;
}

Words without_insignificant_ends(Words words)
{
    std::ranges::stable_sort(words, {},
                             [](const BoundBox& word) { return std::tuple(word.y_min, word.x_min); });
    bool first_goes = to_code_points(words.front().text).size() == 1 || is_insignificant(words.front().text);
    bool last_goes = is_insignificant(words.back().text);
    if (!first_goes && !last_goes)
        return {};
    return {words.begin() + first_goes, words.end() - last_goes};
}

}

std::vector<BoundBox> phrases_of_line(const std::vector<BoundBox>& words)
{
    std::vector<Words> groups = cut_at_punctuation(words);
    groups.push_back(without_insignificant_ends(words));

    std::vector<BoundBox> phrases;
    for (const Words& group : groups) {
        if (group.size() < 2)
            continue;
        BoundBox phrase = merge_bboxes(group);
        if (std::ranges::find(phrases, phrase) == phrases.end())
            phrases.push_back(std::move(phrase));
    }
    return in_reading_order(std::move(phrases));
}

}
