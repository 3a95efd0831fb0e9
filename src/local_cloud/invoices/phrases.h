#pragma once

#include "tarvik/geometry/bound_box.h"

#include <string>
#include <vector>

namespace tarvik::local_cloud {

// Words that stand side by side with no more than a blank between them.
struct Phrase
{
    struct Word
    {
        BoundBox box;
        std::string plain;         // small letters without accents and without the signs around them
        bool touches_last = false; // no blank between the one before it and this one
    };

    std::vector<Word> words;
    Area area;
    int page = 0;

    std::string text(std::size_t from = 0) const; // of the words from this one on
    Area area_from(std::size_t from) const;
    Phrase cut_off(std::size_t from); // takes the words from this one on away
};

// Whether these are groups of one number, as "88" and "737" of "88 737.24", if they stand close enough.
bool continues_number(const Phrase::Word& last, const Phrase::Word& word);

// The gaps between words, in heights of their boxes.
struct Gaps
{
    double widest_blank;
    double no_blank; // what is closer touches
    bool are_exact = false;
};
inline constexpr Gaps GAPS_IN_TEXT_LAYER{0.6, 0.08, true};
inline constexpr Gaps GAPS_ON_PICTURE{0.8, 0.25}; // where boxes end with the ink

// In reading order.
std::vector<Phrase> phrases_of(const std::vector<BoundBox>& words, int page, const Gaps& gaps);

}
