#pragma once

#include "tarvik/pdf/font/fallback.h"
#include "tarvik/pdf/pixel_grid.h"

#include <string>
#include <vector>

namespace tarvik::pdf {

// A glyph on a page. Lines of text run in any direction, so its place is told twice: on the page, and on its
// line.
struct PlacedGlyph
{
    const Glyph* glyph;
    const Font* font;
    Rect box;
    double size;                    // of the font, in points
    float direction_x, direction_y; // in which the line runs
    double begin, end, bottom, top; // in a page space that is turned so that the line runs to the right
    bool is_upright;
};

struct PaintedPath
{
    struct Point
    {
        char kind; // the operator that draws up to here: m, l, c, v, y or h
        double x, y;
    };

    std::vector<Point> points;
    bool is_stroked, is_filled;
    double line_width;
};

struct PageContent
{
    double width = 0, height = 0;
    std::vector<PlacedGlyph> glyphs; // that can be seen, in the order in which they are drawn
    std::vector<PaintedPath> paths;  // only when they were asked for
};

// Runs through what the pages of a file draw. Fonts are read once for all pages.
class PageReader
{
public:
    // The file and the strategy must live as long as this object.
    PageReader(const File& file, const CharFallbackStrategy& strategy, bool with_paths);
    ~PageReader();

    // Its glyphs refer to fonts of this reader and live until the next call.
    PageContent read(int page);

private:
    class Fonts;
    class Interpreter;

    const File& file_;
    const CharFallbackStrategy& strategy_;
    const bool with_paths_;
    const std::unique_ptr<Fonts> fonts_;
};

}
