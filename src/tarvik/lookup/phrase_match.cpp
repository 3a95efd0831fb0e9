/*
 * Finds a phrase in recognised texts by trying each word that equals its first word as a start,
 * then following the texts from there until the phrase is used up or a word does not fit. Texts of
 * other types in between are passed over.
 */
#include "tarvik/lookup/phrase_match.h"

#include <algorithm>
#include <span>

namespace tarvik {

namespace {

bool is_word(const BoundBox& box)
{
    return box.text_type == BBoxExtraConstants::TEXT_TYPE_WORD;
}

// How many of the next words make up the text; 0 when they don't.
std::size_t words_joined_in(std::string_view text, std::span<const std::string> words)
{
    for (std::size_t i = 0; i < words.size() && text.starts_with(words[i]); ++i) {
        text.remove_prefix(words[i].size());
        if (text.empty())
            return i + 1;
        // Without the limit, a rest of blanks only would give npos, which is more than
        // remove_prefix may take.
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    }
    return 0;
}

std::vector<BoundBox> phrase_at(std::span<const std::string> phrase,
                                std::span<const TextsWithBoxes::value_type> texts, const SameWord& same_word)
{
    std::vector<BoundBox> found;
    for (const auto& [text, box] : texts) {
        if (!is_word(*box))
            continue;
        // The caller's comparison comes first and takes one word; joined words must match exactly.
        // With "as PDF" still wanted, the text "asPDF" counts 2, so one box can stand for several
        // words.
        std::size_t count = same_word(phrase.front(), text) ? 1 : words_joined_in(text, phrase);
        if (count == 0)
            return {};
        found.push_back(*box);
        phrase = phrase.subspan(count);
        if (phrase.empty())
            return found;
    }
    return {};
}

}

std::vector<std::vector<BoundBox>> find_phrase(const std::vector<std::string>& phrase,
                                               const TextsWithBoxes& texts, const SameWord& same_word)
{
    std::vector<std::vector<BoundBox>> found;
    // Each start is tried on its own, so places may overlap: "a a" in the words a, a, a is found
    // twice. The phrase must have at least one word.
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (texts[i].first != phrase.front() || !is_word(*texts[i].second))
            continue;
        if (auto boxes = phrase_at(phrase, std::span(texts).subspan(i), same_word); !boxes.empty())
            found.push_back(std::move(boxes));
    }
    return found;
}

}
