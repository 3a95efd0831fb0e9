#include "local_cloud/phrases.h"

#include "tarvik/base/text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/text/normalize.h"

#include <algorithm>

namespace tarvik::local_cloud {
namespace {

constexpr double WIDEST_BLANK = 0.6, TOUCHING = 0.08; // of the words' height

std::string plain_form(const std::string& text)
{
    std::string plain = ascii_lower(to_ascii(text));
    auto is_kept = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); };
    auto first = std::ranges::find_if(plain, is_kept);
    auto last = std::find_if(plain.rbegin(), std::make_reverse_iterator(first), is_kept).base();
    return {first, last};
}

bool continues(const Phrase& phrase, const BoundBox& word)
{
    const BoundBox& last = phrase.words.back().box;
    int common = std::min(last.y_max, word.y_max) - std::max(last.y_min, word.y_min);
    int gap = word.x_min - last.x_max, height = std::max(last.height(), word.height());
    return common * 2 > std::min(last.height(), word.height()) && gap > -height / 2 &&
           gap < height * WIDEST_BLANK;
}

}

std::string Phrase::text(std::size_t from) const
{
    std::string text;
    for (std::size_t i = from; i < words.size(); ++i) {
        // Signs are words of their own, but belong to what they touch: "2026-17".
        bool touches =
            i > from && words[i].box.x_min - words[i - 1].box.x_max < words[i].box.height() * TOUCHING;
        text += (text.empty() || touches ? "" : " ") + words[i].box.text;
    }
    return text;
}

Area Phrase::area_from(std::size_t from) const
{
    Area whole = words.at(from).box;
    for (std::size_t i = from; i < words.size(); ++i) {
        const BoundBox& box = words[i].box;
        whole = Area(std::min(whole.x_min, box.x_min), std::min(whole.y_min, box.y_min),
                     std::max(whole.x_max, box.x_max), std::max(whole.y_max, box.y_max));
    }
    return whole;
}

std::vector<Phrase> phrases_of(const std::vector<BoundBox>& words, int page)
{
    std::vector<Phrase> phrases;
    for (const BoundBox& word : in_reading_order(words)) {
        auto phrase = std::find_if(phrases.rbegin(), phrases.rend(),
                                   [&](const Phrase& p) { return continues(p, word); });
        Phrase& target = phrase != phrases.rend() ? *phrase : phrases.emplace_back(Phrase{.page = page});
        target.words.push_back({word, plain_form(word.text)});
        target.area = target.area_from(0);
    }
    return phrases;
}

}
