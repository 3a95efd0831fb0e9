/*
 * Turns glyph names into text, and font names into a standard font or a verdict on their style. A
 * glyph's name is split into parts, and each is sought in GLYPH_NAMES, then there again without an
 * ending for size, then read as hexadecimal digits. Font names are sought whole in a map built on
 * first use, while the serif and symbolic tests look only at the family, the piece before the
 * first hyphen of the normalized name. The binary searches need GLYPH_NAMES sorted by name and
 * widths sorted by character.
 */
#include "tarvik/pdf/font/font_names.h"

#include "tarvik/base/text.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>
#include <unordered_set>

namespace tarvik::pdf {

namespace {

// Fonts that are drawn with a standard one where they are missing.
constexpr std::pair<std::string_view, std::string_view> OTHER_NAMES[] = {
    {"Helvetica", "ArialNarrow ArialBlack Arial-Black Arial ArialMT ArialUnicodeMS Calibri CenturyGothic "
                  "ItcSymbol-Book ItcSymbol-Medium SegoeUISymbol"},
    {"Helvetica-Bold", "ArialNarrow-Bold ArialBlack-Bold Arial-Black-Bold Arial-Bold Arial-BoldMT "
                       "ArialUnicodeMS-Bold Calibri-Bold CenturyGothic-Bold ItcSymbol-Bold LucidaSans-Demi"},
    {"Helvetica-BoldOblique",
     "ArialNarrow-BoldItalic ArialBlack-BoldItalic Arial-Black-BoldItalic Arial-BoldItalic "
     "Arial-BoldItalicMT ArialUnicodeMS-BoldItalic Helvetica-BoldItalic Calibri-BoldItalic "
     "CenturyGothic-BoldItalic ItcSymbol-BoldItalic"},
    {"Helvetica-Oblique",
     "ArialNarrow-Italic ArialBlack-Italic Arial-Black-Italic Arial-Italic Arial-ItalicMT "
     "ArialUnicodeMS-Italic Helvetica-Italic Calibri-Italic CenturyGothic-Italic ItcSymbol-BookItalic "
     "ItcSymbol-MediumItalic"},
    {"Courier", "CourierNew CourierNewPSMT LucidaConsole"},
    {"Courier-Bold", "CourierNew-Bold CourierNewPS-BoldMT LucidaConsole-Bold"},
    {"Courier-BoldOblique",
     "Courier-BoldItalic CourierNew-BoldItalic CourierNewPS-BoldItalicMT LucidaConsole-BoldItalic"},
    {"Courier-Oblique", "Courier-Italic CourierNew-Italic CourierNewPS-ItalicMT LucidaConsole-Italic"},
    {"Symbol", "Symbol-Bold Symbol-BoldItalic Symbol-Italic"},
    {"Times-Roman", "TimesNewRoman TimesNewRomanPS TimesNewRomanPSMT"},
    {"Times-Bold", "TimesNewRoman-Bold TimesNewRomanPS-Bold TimesNewRomanPS-BoldMT TimesNewRomanPSMT-Bold"},
    {"Times-BoldItalic", "TimesNewRoman-BoldItalic TimesNewRomanPS-BoldItalic TimesNewRomanPS-BoldItalicMT "
                         "TimesNewRomanPSMT-BoldItalic"},
    {"Times-Italic", "TimesNewRoman-Italic TimesNewRomanPS-Italic TimesNewRomanPS-ItalicMT "
                     "TimesNewRomanPSMT-Italic NuptialScript"},
    {"ZapfDingbats", "Wingdings Wingdings-Regular"},
};

constexpr const char* SERIF_FONTS =
    "Adobe Jenson,Adobe Text,Albertus,Aldus,Alexandria,Algerian,American Typewriter,Antiqua,Apex,Arno,Aster,"
    "Aurora,Baskerville,Bell,Bembo,Bembo Schoolbook,Benguiat,Berkeley Old Style,Bernhard Modern,Berthold "
    "City,"
    "Bodoni,Bauer Bodoni,Book Antiqua,Bookman,Bordeaux Roman,Californian FB,Calisto,Calvert,Capitals,Cambria,"
    "Cartier,Caslon,Catull,Centaur,Century Old Style,Century Schoolbook,Chaparral,Charis SIL,Cheltenham,"
    "Cholla Slab,Clarendon,Clearface,Cochin,Colonna,Computer Modern,Concrete Roman,Constantia,Cooper Black,"
    "Corona,Ecotype,Egyptienne,Elephant,Excelsior,Fairfield,FF Scala,Folkard,Footlight,FreeSerif,Friz "
    "Quadrata,"
    "Garamond,Gentium,Georgia,Gloucester,Goudy Old Style,Goudy Schoolbook,Goudy Pro Font,Granjon,"
    "Guardian Egyptian,Heather,Hercules,High Tower Text,Hiroshige,Hoefler Text,Humana Serif,Imprint,"
    "Ionic No. 5,Janson,Joanna,Korinna,Lexicon,LiberationSerif,Liberation Serif,Linux "
    "Libertine,Literaturnaya,"
    "Lucida,Lucida Bright,Melior,Memphis,Miller,Minion,Modern,Mona Lisa,Mrs Eaves,MS Serif,Museo Slab,New "
    "York,"
    "Nimbus Roman,NPS Rawlinson Roadway,NuptialScript,Palatino,Perpetua,Plantin,Plantin Schoolbook,Playbill,"
    "Poor Richard,Rawlinson Roadway,Renault,Requiem,Rockwell,Roman,Rotis Serif,Sabon,Scala,Seagull,Sistina,"
    "Souvenir,STIX,Stone Informal,Stone Serif,Sylfaen,Times,Trajan,Trinité,Trump Mediaeval,Utopia,Vale Type,"
    "Bitstream Vera,Vera Serif,Versailles,Wanted,Weiss,Wide Latin,Windsor,XITS";

// The name must be spelled as in STANDARD_FONTS, because the result of the search is used without
// a check. A new row in OTHER_NAMES therefore needs a standard name on its left.
const StandardFont& standard(std::string_view name)
{
    return *std::ranges::find(STANDARD_FONTS, name, &StandardFont::name);
}

// The values point into STANDARD_FONTS, so they stay valid as long as the program runs. emplace
// keeps what is there already: a standard name wins over an alias of the same spelling, and an
// earlier alias over a later one.
std::unordered_map<std::string, const StandardFont*> fonts_by_name()
{
    std::unordered_map<std::string, const StandardFont*> fonts;
    for (const StandardFont& font : STANDARD_FONTS)
        fonts.emplace(font.name, &font);
    for (auto [font, names] : OTHER_NAMES)
        for (const std::string& name : split(names, " "))
            fonts.emplace(name, &standard(font));
    return fonts;
}

std::string family(const std::string& name)
{
    return split(normalize_font_name(name), "-").front();
}

// "20AC" as a character; nothing for what is no hexadecimal number or no character.
std::optional<char32_t> from_hex(std::string_view digits)
{
    std::uint32_t code = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
    // from_chars stops at the first character that is no digit, hence the look at where it ended:
    // "20G0" would otherwise pass as 0x20. D800 to DFFF are surrogates, no characters of their
    // own.
    if (error != std::errc() || end != digits.data() + digits.size() || code == 0 || code > 0x10FFFF ||
        (code >= 0xD800 && code < 0xE000))
        return {};
    return code;
}

// Takes "uni" with groups of four digits, so that the length leaves 3 when divided by 4, or "u"
// with four to six digits. "uni00410042" has 11 letters and gives "AB". One bad group voids the
// whole name. A "uni" name of another length fails in the second form too, as "n" is no
// hexadecimal digit.
std::string text_of_numbered_glyph(std::string_view name)
{
    std::string text;
    if (name.starts_with("uni") && name.size() >= 7 && name.size() % 4 == 3) {
        for (std::size_t i = 3; i < name.size(); i += 4) {
            auto character = from_hex(name.substr(i, 4));
            if (!character)
                return {};
            append_utf8(text, *character);
        }
    } else if (name.starts_with("u") && name.size() >= 5 && name.size() <= 7) {
        if (auto character = from_hex(name.substr(1)))
            append_utf8(text, *character);
    }
    return text;
}

std::string_view text_of_named_glyph(std::string_view name)
{
    const GlyphName* end = GLYPH_NAMES + GLYPH_NAME_COUNT;
    const GlyphName* known =
        std::lower_bound(GLYPH_NAMES, end, name,
                         [](const GlyphName& glyph, std::string_view name) { return glyph.name < name; });
    return known != end && known->name == name ? known->text : std::string_view();
}

// "parenleftbigg", "summationdisplay": signs of formulas, which fonts have in several sizes, and in parts.
std::string_view text_of_large_glyph(std::string_view name)
{
    // None of these endings is the end of another, so at most one fits and their order does not
    // matter. "parenleftbigg" is sought as "parenleft".
    for (std::string_view size : {"bigg", "Bigg", "big", "Big", "text", "display", "tp", "bt", "mid", "ex"})
        if (name.ends_with(size))
            return text_of_named_glyph(name.substr(0, name.size() - size.size()));
    return {};
}

}

std::string text_of_glyph(std::string_view name)
{
    std::string text;
    // What follows the first dot is dropped: "f_i.small" leaves "f" and "i", whose texts are
    // joined in that order. A part that stays unknown adds nothing.
    for (const std::string& part : split(name.substr(0, name.find('.')), "_")) {
        std::string_view known = text_of_named_glyph(part);
        if (known.empty())
            known = text_of_large_glyph(part);
        text += known.empty() ? text_of_numbered_glyph(part) : std::string(known);
    }
    return text;
}

// Compares the whole name as it stands: "Arial-Bold" finds Helvetica-Bold, while "ABCDEF+Arial"
// finds nothing. normalize_font_name brings "Arial,Bold" into the spelling that the map has.
const StandardFont* standard_font(std::string_view name)
{
    static const auto fonts = fonts_by_name();
    auto found = fonts.find(std::string(name));
    return found == fonts.end() ? nullptr : found->second;
}

// Always gives a font, but one of two regular faces: "Garamond-Bold" gets the widths of
// Times-Roman.
const StandardFont& similar_standard_font(std::string_view name)
{
    return standard(is_serif_font(std::string(name)) ? "Times-Roman" : "Helvetica");
}

std::optional<double> glyph_width(const StandardFont& font, char32_t character)
{
    // Compared as char32_t, though the table holds 16 bits: a character above FFFF is then not
    // found, instead of being cut down to a wrong one. A width of 278 comes back as 0.278.
    auto found = std::ranges::lower_bound(
        font.widths, character, {}, [](const GlyphWidth& glyph) -> char32_t { return glyph.character; });
    if (found == font.widths.end() || found->character != character)
        return {};
    return found->width / 1000.0;
}

std::string normalize_font_name(std::string name)
{
    std::ranges::replace_if(
        name, [](char letter) { return letter == ',' || letter == '_'; }, '-');
    return name;
}

// "ABCDEF+Garamond-Bold" has the family "ABCDEF+Garamond", whose pieces around the plus are tested
// one by one. The list is compared exactly, while "serif" may stand anywhere in a piece and in any
// case.
bool is_serif_font(const std::string& name)
{
    static const auto serif_fonts = [] {
        auto names = split(SERIF_FONTS, ",");
        return std::unordered_set<std::string>(names.begin(), names.end());
    }();
    return std::ranges::any_of(split(family(name), "+"), [&](const std::string& piece) {
        return serif_fonts.contains(piece) || ascii_lower(piece).find("serif") != std::string::npos;
    });
}

// Only the family has to match, and exactly, so "Symbol,Bold" counts. The answer steers which
// subtable truetype_characters prefers.
bool is_symbolic_font(const std::string& name)
{
    std::string wanted = family(name);
    return wanted == "Dingbats" || wanted == "Symbol" || wanted == "ZapfDingbats";
}

}
