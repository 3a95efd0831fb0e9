/*
 * Checks how codes and glyphs of PDF fonts are turned into text, and how font names lead to the
 * standard fonts. The inputs are small handmade ones: character map programs as strings, and
 * TrueType files put together byte by byte by the two helpers. Those files give each subtable a
 * different letter for the same glyph, so the letter found tells which subtable was read.
 */
#include "support/message_of.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/pdf/font/character_maps.h"
#include "tarvik/pdf/font/font_names.h"
#include "tarvik/pdf/font/font_program.h"

#include <ctime>
#include <gmock/gmock.h>

namespace tarvik::pdf {

using testing::HasSubstr;

namespace {

std::string big_endian(std::initializer_list<std::pair<int, std::uint32_t>> numbers) // (bytes, number)
{
    std::string bytes;
    // The highest byte goes first, and the cast keeps the lowest eight bits of what was shifted:
    // {2, 12} gives a byte 0 and a byte 12.
    for (auto [size, number] : numbers)
        for (int shift = 8 * (size - 1); shift >= 0; shift -= 8)
            bytes += static_cast<char>(number >> shift);
    return bytes;
}

// A TrueType file with nothing but its character map. Each part of the map leads from a code of its own, "A"
// for the first one, to glyph 7.
std::string truetype(const std::vector<std::pair<std::uint32_t, std::uint32_t>>& kinds,
                     std::uint32_t format = 6)
{
    std::string map = big_endian({{2, 0}, {2, static_cast<std::uint32_t>(kinds.size())}}), parts;
    // Offsets count from the start of the map: 4 bytes of header and 8 for each record, then parts
    // of 12 bytes. Three kinds thus have their parts at 28, 40 and 52.
    std::uint32_t place = 4 + 8 * static_cast<std::uint32_t>(kinds.size()), code = 'A';
    for (auto [platform, encoding] : kinds) {
        map +=
            big_endian({{2, platform}, {2, encoding}, {4, place + static_cast<std::uint32_t>(parts.size())}});
        // Format, length, language, first code, number of codes and the glyph. Another format
        // changes just the first number, which is enough to have it refused.
        parts += big_endian({{2, format}, {2, 12}, {2, 0}, {2, code++}, {2, 1}, {2, 7}});
    }
    // The header takes 12 bytes and the single table record 16, hence the table offset of 28.
    return big_endian({{4, 0x10000}, {2, 1}, {6, 0}}) + "cmap" +
           big_endian({{4, 0}, {4, 28}, {4, static_cast<std::uint32_t>(map.size() + parts.size())}}) + map +
           parts;
}

}

TEST(PdfFont, CountsNoCodesThatMeanNothing)
{
    const std::clock_t start = std::clock();
    // The range spans all 32-bit codes but gives an empty text. Walking through it code by code
    // would take far too long, which the clock below would show.
    const UnicodeMap map("<0000> <ffffffff> <> endbfrange <05> <0041> endbfchar");
    ASSERT_TRUE(map.find(5));
    EXPECT_EQ(*map.find(5), "A");
    EXPECT_LT((std::clock() - start) / CLOCKS_PER_SEC, 2);
}

TEST(PdfFont, ChoosesAmongTheCharacterMapsOfAFont)
{
    struct Case
    {
        std::vector<std::pair<std::uint32_t, std::uint32_t>> kinds;
        const char* font;
        const char* character;
    };
    // The letter is the position of the expected subtable, "A" for the first. Arial takes (3, 1)
    // and falls back to (1, 0), while Symbol prefers (3, 0) wherever it stands.
    const Case CASES[] = {
        {{{0, 3}, {1, 0}, {3, 1}}, "Arial", "C"}, {{{1, 0}, {3, 0}}, "Symbol", "B"},
        {{{3, 0}, {1, 0}}, "Symbol", "B"}, // not sorted: the walk goes on
        {{{3, 1}, {3, 1}}, "Symbol", "A"}, // of two equal ones the first
        {{{3, 0}, {1, 0}}, "Arial", "B"},
    };
    for (const Case& c : CASES) {
        const std::string* text = truetype_characters(truetype(c.kinds), c.font).find(7);
        ASSERT_TRUE(text) << c.font;
        EXPECT_EQ(*text, c.character) << c.font;
    }
    EXPECT_THAT(message_of<PDFTextExtractionError>([] {
                    truetype_characters(truetype({{3, 0}}), "Arial");
                }),
                HasSubstr("Couldnt find preffered subtable=[CMAPSubtable(platform_id=3, encoding_id=0"));
    EXPECT_EQ(message_of<PDFTextExtractionError>([] {
                  truetype_characters(truetype({{3, 1}}, 14), "Arial");
              }),
              "Unhandled cmap format: 14");
    EXPECT_TRUE(truetype_characters("no font", "Arial").empty());
}

TEST(PdfFont, ReadsCharacterMaps)
{
    // Whatever comes first wins: 5 stays "A", and the last range fills only the codes that are
    // still free, such as 0x30 with 0x78 + 0x30 = 0xa8. A list in brackets has one text for each
    // code, which may be several letters or a surrogate pair.
    UnicodeMap texts("2 beginbfchar <05> <0041> <05> <0042> endbfchar "
                     "2 beginbfrange <0010> <0012> <0061> <0020> <0021> [<00660069> <D83DDE00>] endbfrange "
                     "1 beginbfrange <0000> <FFFFFFFF> <0078> endbfrange");
    const std::pair<std::uint32_t, const char*> CASES[] = {
        {5, "A"}, {0x12, "c"}, {0x20, "fi"}, {0x21, "😀"}, {0x30, "\u00a8"}};
    for (auto [code, text] : CASES) {
        ASSERT_TRUE(texts.find(code)) << code;
        EXPECT_EQ(*texts.find(code), text);
    }

    auto japanese = CharacterMap::named("90ms-RKSJ-H"); // one byte for "A", two for others
    ASSERT_TRUE(japanese);
    CharacterCode first = japanese->next_code("A\x82\xa0"), second = japanese->next_code("\x82\xa0");
    EXPECT_EQ(first.length, 1);
    EXPECT_EQ(second.length, 2);
    EXPECT_EQ(*texts_of_collection("Adobe-Japan1")->find(japanese->character(second)), "あ");
    EXPECT_FALSE(CharacterMap::named("../cMap/Adobe-Japan1/90ms-RKSJ-H")) << "names come from strangers";
}

TEST(PdfFont, KnowsCommonFontsByName)
{
    EXPECT_EQ(standard_font("TimesNewRomanPSMT")->name, "Times-Roman");
    EXPECT_EQ(standard_font("Calibri-Bold")->name, "Helvetica-Bold");
    EXPECT_EQ(standard_font("Symbol-Bold")->name, "Symbol");
    EXPECT_EQ(standard_font("Arial,Bold"), nullptr);
    // Unlike the exact lookup above, this one returns a font for unknown names too. It ignores the
    // subset prefix, and here the bold style as well.
    EXPECT_EQ(similar_standard_font("ABCDEF+Georgia-Bold").name, "Times-Roman");
    EXPECT_EQ(similar_standard_font("DejaVuSerif").name, "Times-Roman");
    EXPECT_EQ(similar_standard_font("ComicSansMS").name, "Helvetica");
    EXPECT_TRUE(is_symbolic_font("ZapfDingbats"));
    EXPECT_FALSE(is_symbolic_font("ABCDEF+Symbol"));

    // A suffix after a dot is dropped, and underscores join several glyphs. A lone surrogate such
    // as D800 is no character and gives no text, like a name that tells nothing.
    const std::pair<const char*, const char*> GLYPHS[] = {
        {"Tcaron", "Ť"}, {"f_i", "fi"}, {"a.small", "a"}, {"uni20AC", "€"},      {"u1F600", "😀"},
        {"a20", "✔"},    {"g12", ""},   {"uniD800", ""},  {"parenleftbigg", "("}};
    for (auto [name, text] : GLYPHS)
        EXPECT_EQ(text_of_glyph(name), text) << name;
}

}
