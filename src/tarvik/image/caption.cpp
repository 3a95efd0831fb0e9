/*
 * Measures and draws single lines of black text with FreeType, from a font embedded in the binary.
 * Each thread keeps one font per size, and each font keeps the glyphs it has rendered, so a
 * character is rendered once per thread and size. Measuring adds up the same advances that drawing
 * moves the pen by, so a background of the measured width fits the pen's path. Drawing needs
 * pictures of three 8-bit channels.
 */
#include "tarvik/image/caption.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <map>
#include <memory>
#include <unordered_map>

// The font is part of the library, so that no program misses it.
__asm__(".section .rodata\n"
        ".local tarvik_serif_font, tarvik_serif_font_end\n"
        "tarvik_serif_font: .incbin \"" TARVIK_SERIF_FONT "\"\n"
        "tarvik_serif_font_end:\n"
        ".previous\n");
// Declared as arrays so that the names stand for addresses; the difference of the two is the
// length of the font.
extern "C" __attribute__((visibility("hidden"))) const unsigned char tarvik_serif_font[],
    tarvik_serif_font_end[];

namespace tarvik {

namespace {

struct Glyph
{
    cv::Mat coverage; // 0 to 255
    cv::Point offset; // from the pen, which stands on the baseline
    int advance = 0;
};

class Font
{
public:
    explicit Font(int size)
    {
        FT_Library library = nullptr;
        if (FT_Init_FreeType(&library) != 0)
            throw RuntimeError("The font library does not start.");
        library_.reset(library);
        FT_Face face = nullptr;
        // FreeType reads from this memory as long as the face lives and makes no copy; the
        // embedded font outlasts every face.
        if (FT_New_Memory_Face(library, tarvik_serif_font, tarvik_serif_font_end - tarvik_serif_font, 0,
                               &face) != 0)
            throw RuntimeError("The font for captions is damaged; reinstall tarvik.");
        face_.reset(face);
        FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(size));
    }

    // FreeType measures in 64ths of a pixel: 704 >> 6 is 11.
    int ascent() const { return static_cast<int>(face_->size->metrics.ascender >> 6); }
    // The descender is negative below the baseline, so subtracting it adds: 11 - (-3) is 14.
    int height() const { return ascent() - static_cast<int>(face_->size->metrics.descender >> 6); }

    const Glyph& glyph(char32_t character)
    {
        // A character that fails to load keeps its empty glyph, which draws nothing, takes no
        // width and is not tried again.
        auto [entry, is_new] = glyphs_.try_emplace(character);
        if (is_new && FT_Load_Char(face_.get(), character, FT_LOAD_RENDER) == 0) {
            const FT_GlyphSlot slot = face_->glyph;
            const FT_Bitmap& bitmap = slot->bitmap;
            cv::Mat coverage(static_cast<int>(bitmap.rows), static_cast<int>(bitmap.width), CV_8UC1,
                             bitmap.buffer, static_cast<std::size_t>(std::abs(bitmap.pitch)));
            // The bitmap belongs to the face and is overwritten by the next character, hence the
            // clone. FreeType counts the top upwards from the baseline, pictures count downwards,
            // hence the minus.
            entry->second = {coverage.clone(),
                             {slot->bitmap_left, -slot->bitmap_top},
                             static_cast<int>(slot->advance.x >> 6)};
        }
        return entry->second;
    }

private:
    std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> library_{nullptr, FT_Done_FreeType};
    // Declared after library_ so that it is destroyed first; a face must not outlive its library.
    std::unique_ptr<FT_FaceRec_, decltype(&FT_Done_Face)> face_{nullptr, FT_Done_Face};
    std::unordered_map<char32_t, Glyph> glyphs_;
};

Font& font(int size)
{
    thread_local std::map<int, Font> fonts; // pictures are drawn on several threads at a time
    // A font is built only for a size new to this thread. The reference stays valid as the map
    // grows.
    return fonts.try_emplace(size, size).first->second;
}

void blend(cv::Mat& image, const Glyph& glyph, cv::Point position)
{
    // Only the overlap with the picture is visited, so a glyph may lie partly or wholly outside.
    cv::Rect place = cv::Rect(position, glyph.coverage.size()) & cv::Rect({}, image.size());
    for (int y = place.y; y < place.br().y; ++y)
        for (int x = place.x; x < place.br().x; ++x) {
            // Full coverage, 255, gives black. A coverage of 51 leaves 204, so a channel of 200
            // becomes 200 * 204 / 255 = 160.
            int light = 255 - glyph.coverage.at<unsigned char>(y - position.y, x - position.x);
            for (auto& channel : image.at<cv::Vec3b>(y, x).val)
                channel = static_cast<unsigned char>(channel * light / 255);
        }
}

}

cv::Size caption_size(std::string_view text, int font_size)
{
    Font& letters = font(font_size);
    int width = 0;
    for (char32_t character : to_code_points(text))
        width += letters.glyph(character).advance;
    return {width, letters.height()};
}

void write_caption(cv::Mat& image, std::string_view text, int font_size, cv::Point top_left)
{
    Font& letters = font(font_size);
    // The pen runs along the baseline, which lies one ascent below the top edge the caller gives.
    cv::Point pen = top_left + cv::Point(0, letters.ascent());
    for (char32_t character : to_code_points(text)) {
        const Glyph& glyph = letters.glyph(character);
        blend(image, glyph, pen + glyph.offset);
        pen.x += glyph.advance;
    }
}

}
