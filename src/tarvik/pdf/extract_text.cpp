/*
 * Goes through the pages with one reader and turns what each shows into lines, then into words
 * and, on request, single characters, edges and rectangles. One grid per page, made of its height
 * and the dpi, serves all of them, so their boxes share the same pixels.
 */
#include "tarvik/pdf/extract_text.h"

#include "tarvik/pdf/page_graphics.h"
#include "tarvik/pdf/page_layout.h"

namespace tarvik {

TARVIK_PLAIN_RECORD(MinerExtraction, page_boxes, page_chars, page_edges, page_rects)

MinerExtraction extract_text(const pdf::File& file, int dpi, const TextLayerOptions& options)
{
    // Used when the options name no strategy; it holds no state, so all calls can share it.
    static const HaltCharFallbackStrategy halt;
    pdf::PageReader reader(file, options.strategy ? *options.strategy : halt, options.collect_graphics);
    MinerExtraction found;
    for (int page = 0; page < file.number_of_pages(); ++page) {
        pdf::PageContent content = reader.read(page);
        pdf::PixelGrid grid(content.height, dpi);
        pdf::Lines lines = lines_of(content);
        found.page_boxes[page] = words_of(lines, grid, options.skip_chars);
        if (options.collect_chars)
            found.page_chars[page] = characters_of(lines, grid);
        if (options.collect_graphics) {
            pdf::Graphics graphics = graphics_of(content, grid);
            found.page_edges[page] = std::move(graphics.edges);
            found.page_rects[page] = std::move(graphics.rects);
        }
    }
    return found;
}

}
