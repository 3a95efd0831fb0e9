#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/geometry/structured_text.h"
#include "tarvik/pdf/by_page.h"
#include "tarvik/pdf/font/fallback.h"

#include <vector>

namespace tarvik {

// What the text layer of a PDF file holds, page by page, in pixels of the pages' pictures.
struct MinerExtraction
{
    ByPage<std::vector<BoundBox>> page_boxes; // the words
    ByPage<std::vector<structured::Char>> page_chars;
    ByPage<std::vector<BoundBox>> page_edges; // with "orientation" and line "width" in their extra data
    ByPage<std::vector<BoundBox>> page_rects; // with "stroke" and "fill"

    static const RecordType& record_type();
};

struct TextLayerOptions
{
    const CharFallbackStrategy* strategy = nullptr; // nothing = HaltCharFallbackStrategy
    std::vector<std::string> skip_chars = {};       // only separate words
    bool collect_chars = false;
    bool collect_graphics = false;
};

// Texts that cannot be seen, because they are invisible or cut off, count as not there. Throws
// PDFTextExtractionError when the layer is of no use.
MinerExtraction extract_text(const pdf::File& file, int dpi, const TextLayerOptions& options = {});

}
