/*
 * Decides what becomes of a character without a known text. Giving up means throwing an error that
 * names the code and the font, and the strategy with a map ends there too for codes it lacks.
 */
#include "tarvik/pdf/font/fallback.h"

#include "tarvik/base/text.h"

namespace tarvik {

std::string HaltCharFallbackStrategy::handle_undefined_character(const PDFFont& font, int cid) const
{
    throw PDFTextExtractionError("Cannot find character for cid=" + std::to_string(cid) +
                                 " font=" + font.text_form());
}

std::string SinkCharFallbackStrategy::handle_undefined_character(const PDFFont&, int cid) const
{
    return replace_all(char_format_, "{}", std::to_string(cid));
}

std::string CharmapFallbackStrategy::handle_undefined_character(const PDFFont& font, int cid) const
{
    // An empty text in the map is an answer too and does not throw.
    auto known = charmap_.find(cid);
    return known == charmap_.end() ? HaltCharFallbackStrategy::handle_undefined_character(font, cid)
                                   : known->second;
}

}
