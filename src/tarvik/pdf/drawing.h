#pragma once

#include "tarvik/pdf/file.h"

#include <string>

namespace tarvik::pdf {

// Something to put on a page. Places are points of the page as it is shown, from its lower left corner.
struct Drawing
{
    std::string operators;
    QPDFObjectHandle resources;
};

// One line of text in a standard font. Its letters stand on (x, y). What these fonts lack is written in
// ASCII.
Drawing text_drawing(const std::string& text, double x, double y, PDFTextFonts font, double size);
double text_width(std::string_view text, PDFTextFonts font, double size);

// A picture file, added to the document once for all its pages.
class Picture
{
public:
    Picture(File& file, const std::filesystem::path& path); // throws FileNotFoundError or ValueError

    int width() const { return width_; }
    int height() const { return height_; }
    Drawing drawing(double x, double y, double width, double height) const; // filled by the picture

private:
    int width_, height_;
    QPDFObjectHandle object_;
};

enum class Layer
{
    over,
    under,
};

// With `is_turned` the drawing turns with the page: its places are those of the page before it is turned.
void draw_on_page(File& file, int page, const Drawing& drawing, Layer layer = Layer::over,
                  bool is_turned = false);
void add_page(File& file, double width, double height, const Drawing& drawing);

}
