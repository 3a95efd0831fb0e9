/*
 * Turns text and pictures into PDF operators with the resources they name, and puts them on pages.
 * A drawing is first made on its own, in points from the lower left corner, and only then placed:
 * on an existing page as a form with its own resources, or as the whole content of a new page.
 * Text is measured and written through the same encoding step, so both see the same codes. A
 * picture's pixels enter the file when the object is constructed, and its drawings only refer to
 * them, so they belong in that same file.
 */
#include "tarvik/pdf/drawing.h"

#include "tarvik/base/text.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/image_file.h"
#include "tarvik/pdf/font/font_names.h"
#include "tarvik/pdf/matrix.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <fmt/format.h>
#include <opencv2/imgproc.hpp>
#include <qpdf/QPDFPageObjectHelper.hh>

namespace tarvik::pdf {

namespace {

// Codes of the characters in WinAnsiEncoding.
std::string encoded(const std::string& text)
{
    std::string codes;
    for (char32_t character : to_code_points(text)) {
        // The position in the table is the code. Zero is kept out of the search, and a character
        // without a code is replaced by its ASCII form, so the result can differ in length from
        // the number of characters.
        auto* code = std::find(std::begin(WIN_ANSI_ENCODING), std::end(WIN_ANSI_ENCODING), character);
        if (character != 0 && code != std::end(WIN_ANSI_ENCODING))
            codes += static_cast<char>(code - WIN_ANSI_ENCODING);
        else
            codes += to_ascii(to_utf8({&character, 1}));
    }
    return codes;
}

// Hexadecimal strings need no escapes for brackets or backslashes: the codes of "A(" become
// <4128>.
std::string hex_string(const std::string& codes)
{
    return "<" + to_hex(as_bytes(codes)) + ">";
}

// The entries are written in PDF syntax and added key by key to the stream's own dictionary
// instead of replacing it.
QPDFObjectHandle new_stream(File& file, const std::string& bytes, const std::string& entries = {})
{
    QPDFObjectHandle stream = file.objects().newStream(bytes);
    if (!entries.empty())
        for (auto& [key, value] : QPDFObjectHandle::parse(entries).getDictAsMap())
            stream.getDict().replaceKey(key, value);
    return stream;
}

// Fixed decimals are needed, since PDF numbers have no exponent form such as 1e-05.
std::string printed(const Matrix& m)
{
    return fmt::format("{:.4f} {:.4f} {:.4f} {:.4f} {:.4f} {:.4f} cm\n", m.a, m.b, m.c, m.d, m.e, m.f);
}

}

Drawing text_drawing(const std::string& text, double x, double y, PDFTextFonts font, double size)
{
    // The signs of the two symbol fonts have no places in that encoding.
    bool has_letters = font != PDFTextFonts::SYMBOL && font != PDFTextFonts::ZAPF_DINGBATS;
    // The font name in the operators and the one in the resources have to stay the same, or the
    // viewer cannot find the font.
    return {fmt::format("BT /TarvikFont1 {:.4f} Tf {:.4f} {:.4f} Td {} Tj ET\n", size, x, y,
                        hex_string(encoded(text))),
            QPDFObjectHandle::parse(fmt::format(
                "<< /Font << /TarvikFont1 << /Name /F1 /Type /Font /Subtype /Type1 /BaseFont /{} {} >> >> >>",
                enum_text(font), has_letters ? "/Encoding /WinAnsiEncoding" : ""))};
}

double text_width(std::string_view text, PDFTextFonts font, double size)
{
    const StandardFont& glyphs = *standard_font(enum_text(font));
    double width = 0;
    // The code has to be unsigned because it is used as an index: 0xE9 must mean 233, not -23. A
    // glyph without a known width adds nothing. The sum is for a font of size 1 and is scaled at
    // the end.
    for (unsigned char code : encoded(std::string(text)))
        width += glyph_width(glyphs, WIN_ANSI_ENCODING[code]).value_or(0);
    return width * size;
}

Picture::Picture(File& file, const std::filesystem::path& path)
{
    if (!std::filesystem::is_regular_file(path))
        throw FileNotFoundError("Image " + path.string() + " does not exist");
    cv::Mat image = load_image(path);
    if (image.empty())
        throw ValueError("Image " + path.string() + " cannot be read");
    width_ = image.cols;
    height_ = image.rows;

    std::string extension = ascii_lower(path.extension().string()), bytes, filter;
    if (extension == ".jpg" || extension == ".jpeg") { // a photograph would become ten times as large
        auto jpeg = encode_image(image, ".jpg");
        bytes.assign(jpeg.begin(), jpeg.end());
        filter = "/Filter /DCTDecode";
    } else {
        // OpenCV keeps blue first, while /DeviceRGB reads the raw samples red first. They are
        // copied as one block, so the rows must lie in memory without gaps: 10 by 4 pixels give
        // 120 bytes.
        cv::cvtColor(image, image, cv::COLOR_BGR2RGB);
        bytes.assign(image.datastart, image.dataend);
    }
    object_ = new_stream(
        file, bytes,
        fmt::format("<< /Type /XObject /Subtype /Image /Width {} /Height {} /ColorSpace /DeviceRGB "
                    "/BitsPerComponent 8 {} >>",
                    width_, height_, filter));
}

// An image fills the unit square, so the matrix stretches and then moves it. With a size of 200 by
// 100 at (50, 20), the corner (1, 1) lands on (250, 120). The surrounding q and Q keep that matrix
// from what follows.
Drawing Picture::drawing(double x, double y, double width, double height) const
{
    QPDFObjectHandle resources = QPDFObjectHandle::parse("<< /XObject << >> >>");
    resources.getKey("/XObject").replaceKey("/TarvikImage", object_);
    return {fmt::format("q {:.4f} 0 0 {:.4f} {:.4f} {:.4f} cm /TarvikImage Do Q\n", width, height, x, y),
            resources};
}

void draw_on_page(File& file, int index, const Drawing& drawing, Layer layer, bool is_turned)
{
    PageBox box = file.page_box(index);
    // A page of 595 by 842 that is turned by 90 degrees is shown as 842 by 595. An upright drawing
    // gets the shown size. One that turns with the page gets 595 by 842, and its rotation is set
    // to 0 so that the matrix below does not undo the turn. The size also becomes the form's
    // /BBox, which clips the drawing.
    double width = is_turned ? box.width : box.shown_width(),
           height = is_turned ? box.height : box.shown_height();
    if (is_turned)
        box.rotation = 0;
    QPDFObjectHandle form = new_stream(
        file, drawing.operators,
        fmt::format("<< /Type /XObject /Subtype /Form /BBox [0 0 {:.4f} {:.4f}] >>", width, height));
    form.getDict().replaceKey("/Resources", drawing.resources);

    with_pdf_errors([&] {
        QPDFPageObjectHelper page(file.page(index));
        // Resources may be inherited or shared with other pages. The second argument asks for a
        // copy in that case, so that the new name appears on this page only.
        QPDFObjectHandle resources = page.getAttribute("/Resources", true);
        if (!resources.isDictionary()) {
            resources = QPDFObjectHandle::newDictionary();
            file.page(index).replaceKey("/Resources", resources);
        }
        resources.mergeResources(QPDFObjectHandle::parse("<< /XObject << >> >>"));
        int number = 1;
        // The number goes up until the name is free, so a second drawing on the page does not
        // replace the first: /TarvikStamp1, then /TarvikStamp2.
        std::string name = resources.getUniqueResourceName("/TarvikStamp", number);
        resources.getKey("/XObject").replaceKey(name, form);

        std::string stamp = "q\n" + printed(from_shown_page(box)) + name + " Do\nQ\n";
        bool is_over = layer == Layer::over; // what the page leaves behind shall not change the drawing
        // Under the page, the stamp runs before the old contents, which then paint over it. Over
        // the page, the old contents are put between q and Q, and the stamp follows with the
        // graphics state restored. The line break before that Q keeps it apart from the last
        // operator of the page.
        page.addPageContents(new_stream(file, is_over ? "q\n" : stamp), true);
        if (is_over)
            page.addPageContents(new_stream(file, "\nQ\n" + stamp), false);
    });
}

void add_page(File& file, double width, double height, const Drawing& drawing)
{
    // The box starts at the origin and there is no rotation, so the drawing's places are already
    // those of the page and need no form or matrix.
    QPDFObjectHandle page = QPDFObjectHandle::parse(
        fmt::format("<< /Type /Page /MediaBox [0 0 {:.4f} {:.4f}] >>", width, height));
    page.replaceKey("/Resources", drawing.resources);
    page.replaceKey("/Contents", new_stream(file, drawing.operators));
    file.add_page(file.objects().makeIndirectObject(page));
}

}
