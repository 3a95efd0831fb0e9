#pragma once

#include "local_cloud/invoices/lines.h"

namespace tarvik::local_cloud {

// Lines of which each goes on where the last one ends, as in a letter. Any other line is one of its own.
struct Paragraph
{
    struct Part
    {
        std::size_t start = 0; // in the text
        const InvoiceLine* line = nullptr;
    };

    std::string text; // a word that was broken is whole again
    std::vector<Part> parts;

    std::size_t part_at(std::size_t byte) const;
    std::size_t end_of(std::size_t part) const;
    // The sentence around this place.
    std::pair<std::size_t, std::size_t> sentence_at(std::size_t byte) const;
};

std::vector<Paragraph> paragraphs_of(const InvoiceLines& lines);

}
