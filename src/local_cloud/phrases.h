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
        std::string plain; // small letters without accents and without the signs around them
    };

    std::vector<Word> words;
    Area area;
    int page = 0;

    std::string text(std::size_t from = 0) const; // of the words from this one on
    Area area_from(std::size_t from) const;
};

// In reading order.
std::vector<Phrase> phrases_of(const std::vector<BoundBox>& words, int page);

}
