/*
 * Turns the font dictionary of a PDF file into an object that takes strings apart into glyphs with
 * a text, a width and a kind. Font::load() picks the class, and its constructor reads heights,
 * widths and encodings. After that, next_glyph() cuts one code off the front of the bytes it is
 * given. Fonts with one-byte codes prepare all 256 glyphs at once; composite fonts make a glyph
 * when its code first occurs and keep it. Both pass the text through Glyph::set_text(), which also
 * sets the kind.
 */
#include "tarvik/pdf/font/font.h"

#include "tarvik/base/text.h"
#include "tarvik/pdf/font/character_maps.h"
#include "tarvik/pdf/font/font_names.h"
#include "tarvik/pdf/font/font_program.h"
#include "tarvik/text/characters.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fmt/format.h>
#include <unicode/uchar.h>

namespace tarvik::pdf {

namespace {

constexpr double THOUSANDTH = 0.001; // of the font size: the unit of widths and heights

// The name also serves to look up standard fonts, so it must be valid text and never empty.
std::string font_name(QPDFObjectHandle dictionary)
{
    std::string name = valid_utf8(name_in(dictionary.getKeyIfDict("/BaseFont")));
    return name.empty() ? "unknown" : name;
}

bool is_embedded(QPDFObjectHandle descriptor)
{
    return std::ranges::any_of(std::array{"/FontFile", "/FontFile2", "/FontFile3"},
                               [&](const char* key) { return descriptor.getKeyIfDict(key).isStream(); });
}

// Letters that a font draws as one: "\ufb01" is "fi", as people write it.
std::string without_ligatures(std::string text)
{
    static constexpr std::array<std::pair<std::string_view, std::string_view>, 7> LIGATURES{
        {{"\ufb00", "ff"},
         {"\ufb01", "fi"},
         {"\ufb02", "fl"},
         {"\ufb03", "ffi"},
         {"\ufb04", "ffl"},
         {"\ufb05", "st"},
         {"\ufb06", "st"}}};
    // Only a text that is a ligature and nothing else is replaced; one inside a longer text stays.
    auto ligature = std::ranges::find(LIGATURES, text, &std::pair<std::string_view, std::string_view>::first);
    return ligature == LIGATURES.end() ? std::move(text) : std::string(ligature->second);
}

// A missing or unreadable stream gives an empty map, which CompositeFont::text() takes as a sign
// to look elsewhere.
UnicodeMap to_unicode(QPDFObjectHandle dictionary)
{
    std::string file = stream_bytes(dictionary.getKeyIfDict("/ToUnicode"));
    return file.empty() ? UnicodeMap() : UnicodeMap(file);
}

// A font of up to 256 glyphs.
class SimpleFont : public Font
{
public:
    // The order matters: widths of standard fonts are looked up by the texts of the encoding, then
    // the file's own widths replace them, and only then may /ToUnicode change the texts.
    SimpleFont(std::string kind, QPDFObjectHandle dictionary) : Font(std::move(kind), font_name(dictionary))
    {
        QPDFObjectHandle descriptor = dictionary.getKeyIfDict("/FontDescriptor");
        const StandardFont* standard = standard_font(name());
        // For a standard font that does not come along, every reader takes its own, whatever the file says of
        // it.
        if (standard && !is_embedded(descriptor))
            set_heights(standard->ascent * THOUSANDTH, standard->descent * THOUSANDTH);
        else
            read_heights(descriptor);

        read_encoding(dictionary.getKeyIfDict("/Encoding"), descriptor, standard);
        // Set only after read_encoding(), which must still see null for a font that is not a
        // standard one. The similar font lends nothing but widths.
        if (!standard)
            standard = &similar_standard_font(name());
        double missing_width = number_in(descriptor.getKeyIfDict("/MissingWidth")) * THOUSANDTH;
        for (Glyph& glyph : glyphs_) {
            auto characters = to_code_points(glyph.text);
            // Widths are known by character, so a glyph with no text or with several characters
            // gets the missing width.
            auto known_width = characters.size() == 1 ? glyph_width(*standard, characters[0]) : std::nullopt;
            glyph.width = known_width.value_or(missing_width);
        }
        read_widths(dictionary, THOUSANDTH);
        read_texts(dictionary);
    }

    // The bytes must not be empty. Any byte is a valid index, since there are 256 glyphs.
    Glyph& next_glyph(std::string_view& bytes) override
    {
        Glyph& glyph = glyphs_[static_cast<unsigned char>(bytes.front())];
        bytes.remove_prefix(1);
        return glyph;
    }

protected:
    // For Type3Font, which calls the read functions itself because its widths have another unit.
    explicit SimpleFont(QPDFObjectHandle dictionary) : Font("PDFType3Font", font_name(dictionary)) {}

    // Three layers, each over the one before: a table for all codes, the names in the font program
    // if the file names no base encoding, and the /Differences.
    void read_encoding(QPDFObjectHandle encoding, QPDFObjectHandle descriptor, const StandardFont* standard)
    {
        // The encoding may be a name itself or a dictionary that names its base; anything else
        // leaves `base` empty.
        std::string base = name_in(encoding.isDictionary() ? encoding.getKey("/BaseEncoding") : encoding);
        const char16_t* characters = base == "WinAnsiEncoding"          ? WIN_ANSI_ENCODING
                                     : base == "MacRomanEncoding"       ? MAC_ROMAN_ENCODING
                                     : !standard                        ? STANDARD_ENCODING
                                     : standard->name == "Symbol"       ? SYMBOL_ENCODING
                                     : standard->name == "ZapfDingbats" ? DINGBATS_ENCODING
                                                                        : STANDARD_ENCODING;
        for (std::uint32_t code = 0; code < glyphs_.size(); ++code) {
            glyphs_[code].code = code;
            // A zero in the table means that the code has no character, so the text stays empty.
            if (characters[code])
                append_utf8(glyphs_[code].text, characters[code]);
        }
        if (base.empty())
            for (const char* key : {"/FontFile", "/FontFile3"})
                if (std::string program = stream_bytes(descriptor.getKeyIfDict(key)); !program.empty()) {
                    // Must yield a name for each of the 256 codes; an empty one leaves the text of
                    // the table in place.
                    auto names = glyph_names(program);
                    for (std::size_t code = 0; code < glyphs_.size(); ++code)
                        set_name(glyphs_[code], names[code]);
                }
        // A number sets the code, and each name takes the next one: [65 /A /B 97 /a] names 65, 66
        // and 97. Numbers too large become 256, where names are skipped until another number
        // comes.
        std::size_t code = 0;
        if (QPDFObjectHandle differences = encoding.getKeyIfDict("/Differences"); differences.isArray())
            for (QPDFObjectHandle item : differences.getArrayAsVector()) {
                if (item.isNumber())
                    code = static_cast<std::size_t>(std::clamp(number_in(item), 0.0, 256.0));
                else if (code < glyphs_.size())
                    set_name(glyphs_[code++], name_in(item));
            }
    }

    void read_widths(QPDFObjectHandle dictionary, double unit)
    {
        // The first width belongs to /FirstChar: with 32 and [250 333], code 32 gets 250 units and
        // code 33 gets 333. Codes outside the list keep the width they had.
        auto code = static_cast<std::size_t>(
            std::clamp(number_in(dictionary.getKeyIfDict("/FirstChar")), 0.0, 256.0));
        for (double width : numbers_in(dictionary.getKeyIfDict("/Widths")))
            if (code < glyphs_.size())
                glyphs_[code++].width = width * unit;
    }

    // Must run last, since set_text() derives the kind from the final text. It runs for glyphs
    // without an entry in /ToUnicode too, or their kind would not be set.
    void read_texts(QPDFObjectHandle dictionary)
    {
        UnicodeMap texts = to_unicode(dictionary);
        for (Glyph& glyph : glyphs_) {
            // Depends on the code, not on the text: word spacing in PDF applies to the one-byte
            // code 32, whatever it shows.
            glyph.is_word_space = glyph.code == ' ';
            const std::string* text = texts.find(glyph.code);
            glyph.set_text(text ? *text : glyph.text);
        }
    }

private:
    static void set_name(Glyph& glyph, const std::string& name)
    {
        if (name.empty() || name == ".notdef")
            return;
        // Replaces the text of the table even if the name is unknown, as the glyph is then not
        // what the table says.
        glyph.text = text_of_glyph(name);
        // Fonts of scanned letters are named by their codes only, "a65" or "x41": those of ASCII.
        if (glyph.text.empty() && glyph.code > ' ' && glyph.code < 0x7F &&
            (name.substr(1) == std::to_string(glyph.code) ||
             name.substr(1) == fmt::format("{:02X}", glyph.code)))
            glyph.text = static_cast<char>(glyph.code);
    }

    // Indexed by code.
    std::array<Glyph, 256> glyphs_;
};

// A font whose glyphs are little pictures, drawn in units of its own.
class Type3Font : public SimpleFont
{
public:
    explicit Type3Font(QPDFObjectHandle dictionary) : SimpleFont(dictionary)
    {
        auto matrix = numbers_in(dictionary.getKeyIfDict("/FontMatrix"));
        // Without a usable matrix, the units are thousandths as in other fonts.
        if (matrix.size() != 6)
            matrix = {THOUSANDTH, 0, 0, THOUSANDTH, 0, 0};
        auto box = numbers_in(dictionary.getKeyIfDict("/FontBBox"));
        // A matrix may turn the glyphs upside down, so the larger product is the ascent. With a
        // box from -20 to 80 and a scale of 0.01 the heights are 0.8 and -0.2; with -0.01 they are
        // 0.2 and -0.8.
        if (box.size() == 4 && box[3] > box[1])
            set_heights(std::max(box[1] * matrix[3], box[3] * matrix[3]),
                        std::min(box[1] * matrix[3], box[3] * matrix[3]));
        // No descriptor and no standard font: the base is a named encoding or the standard one,
        // and no font program is searched for names.
        read_encoding(dictionary.getKeyIfDict("/Encoding"), QPDFObjectHandle::newNull(), nullptr);
        read_widths(dictionary, matrix[0]);
        read_texts(dictionary);
    }
};

// A font of any number of glyphs, for which a map takes strings apart.
class CompositeFont : public Font
{
public:
    explicit CompositeFont(QPDFObjectHandle dictionary) : Font("PDFCIDFont", font_name(dictionary))
    {
        QPDFObjectHandle encoding = dictionary.getKeyIfDict("/Encoding");
        if (encoding.isStream())
            codes_ = std::make_shared<CharacterMap>(stream_bytes(encoding));
        else
            codes_ = CharacterMap::named(name_in(encoding));
        // Ensures that `codes_` is never null, which the other methods rely on. Codes then have
        // two bytes and are the characters themselves.
        if (!codes_)
            codes_ = CharacterMap::named("Identity-H");

        texts_ = to_unicode(dictionary);
        // /ToUnicode can be a name instead of a stream. `texts_` is empty then, and the codes
        // themselves are taken as Unicode.
        codes_are_unicode_ = name_in(dictionary.getKeyIfDict("/ToUnicode")).starts_with("Identity");
        QPDFObjectHandle descendants = dictionary.getKeyIfDict("/DescendantFonts");
        // The descendant has the widths, the descriptor and the collection; some files may give it
        // without the array around it.
        font_ = descendants.isArray() && descendants.getArrayNItems() > 0 ? descendants.getArrayItem(0)
                                                                          : descendants;
        descriptor_ = font_.getKeyIfDict("/FontDescriptor");
        read_heights(descriptor_);
        read_widths();
    }

    bool is_vertical() const override { return codes_->is_vertical(); }

    Glyph& next_glyph(std::string_view& bytes) override
    {
        CharacterCode code = codes_->next_code(bytes);
        bytes.remove_prefix(static_cast<std::size_t>(code.length));
        // The length is part of the key, because the one-byte code 20 and the two-byte code 0020
        // are different codes: 0x100000020 and 0x200000020. References to glyphs stay valid when
        // the map grows.
        auto [place, is_new] = glyphs_.try_emplace(std::uint64_t(code.length) << 32 | code.code);
        Glyph& glyph = place->second;
        if (is_new) {
            // Widths go by character but /ToUnicode goes by code, so both are needed here.
            std::uint32_t character = codes_->character(code);
            glyph.code = code.code;
            glyph.width = width(character);
            glyph.is_word_space = code.length == 1 && code.code == ' ';
            glyph.set_text(text(code.code, character));
        }
        return glyph;
    }

private:
    struct Width
    {
        std::uint32_t first, last;
        double width;
    };

    // For example, [1 [500 600] 10 12 700] gives character 1 a width of 0.5, character 2 one of
    // 0.6, and 10 to 12 one of 0.7 each. An incomplete group at the end is dropped.
    void read_widths() // [first [width width...] first last width ...]
    {
        QPDFObjectHandle list = font_.getKeyIfDict("/W");
        auto items = list.isArray() ? list.getArrayAsVector() : std::vector<QPDFObjectHandle>();
        auto character = [&](std::size_t i) {
            return static_cast<std::uint32_t>(std::clamp(number_in(items[i]), 0.0, 65535.0));
        };
        for (std::size_t i = 0; i + 1 < items.size();) {
            std::uint32_t first = character(i);
            if (items[i + 1].isArray()) {
                for (double width : numbers_in(items[i + 1])) {
                    widths_.push_back({first, first, width * THOUSANDTH});
                    ++first;
                }
                i += 2;
            } else if (i + 2 < items.size()) {
                widths_.push_back({first, character(i + 1), number_in(items[i + 2]) * THOUSANDTH});
                i += 3;
            } else {
                break;
            }
        }
        // width() needs this order for its binary search. Of entries with the same start, the one
        // listed last counts.
        std::ranges::stable_sort(widths_, {}, &Width::first);
        // A font without /DW has a default width of 1000 thousandths, the whole font size.
        default_width_ = number_in(font_.getKeyIfDict("/DW"), 1000) * THOUSANDTH;
    }

    double width(std::uint32_t character) const
    {
        // Steps to the first entry that starts behind the character; only the one before it can
        // hold the character.
        auto after = std::ranges::upper_bound(widths_, character, {}, &Width::first);
        bool is_listed = after != widths_.begin() && character <= std::prev(after)->last;
        return is_listed ? std::prev(after)->width : default_width_;
    }

    // The file's own map comes first, then codes that are Unicode themselves, then what is known
    // of the characters. An empty result makes the glyph's kind `unknown`.
    std::string text(std::uint32_t code, std::uint32_t character)
    {
        if (const std::string* text = texts_.find(code))
            return *text;
        if (char32_t same = code; codes_are_unicode_ && same < 0x10000)
            return to_utf8({&same, 1});
        // A map that has texts but not this one leaves the character undefined; the collection is
        // not asked.
        if (!texts_.empty())
            return {};
        // Looked up only when first needed, since it may read whole files. The result is never
        // null, so this happens once per font.
        if (!characters_)
            characters_ = texts_of_characters();
        const std::string* text = characters_->find(character);
        return text ? *text : std::string();
    }

    // For files that tell nothing themselves: what the collection or the font's own file knows.
    std::shared_ptr<const UnicodeMap> texts_of_characters()
    {
        QPDFObjectHandle system = font_.getKeyIfDict("/CIDSystemInfo");
        auto entry = [&](const char* key) {
            QPDFObjectHandle value = system.getKeyIfDict(key);
            return value.isString() ? value.getStringValue() : std::string();
        };
        // A name such as "Adobe-Identity" is no listed collection, so the font's own file has to
        // help.
        if (auto texts = texts_of_collection(entry("/Registry") + "-" + entry("/Ordering")))
            return texts;

        // These texts are by glyph number, not by character.
        UnicodeMap glyphs = truetype_characters(stream_bytes(descriptor_.getKeyIfDict("/FontFile2")), name());
        std::string order = stream_bytes(font_.getKeyIfDict("/CIDToGIDMap"));
        // Without a stream here, characters and glyph numbers are taken to be the same.
        if (order.empty())
            return std::make_shared<UnicodeMap>(std::move(glyphs));
        auto texts = std::make_shared<UnicodeMap>();
        // Two bytes per character, the high one first: character 3 has bytes 6 and 7, and 00 24
        // there means glyph 36. An odd byte at the end is ignored.
        for (std::uint32_t character = 0; 2 * character + 1 < order.size(); ++character) {
            auto byte = [&](std::size_t at) {
                return static_cast<std::uint32_t>(static_cast<unsigned char>(order[at]));
            };
            if (const std::string* text = glyphs.find(byte(2 * character) << 8 | byte(2 * character + 1)))
                texts->add(character, *text);
        }
        return texts;
    }

    std::shared_ptr<const CharacterMap> codes_;
    UnicodeMap texts_; // by code
    bool codes_are_unicode_ = false;
    QPDFObjectHandle font_, descriptor_;
    std::vector<Width> widths_;
    double default_width_ = 1;
    // By character, unlike `texts_`; null until text() first needs it.
    std::shared_ptr<const UnicodeMap> characters_;
    std::unordered_map<std::uint64_t, Glyph> glyphs_;
};

}

// Text and kind belong together, so a new text should come in through here.
void Glyph::set_text(std::string new_text)
{
    text = without_ligatures(std::move(new_text));
    auto characters = to_code_points(text);
    auto all = [&](auto is) { return std::ranges::all_of(characters, is); };
    // Must be asked first, because a test of all characters is true when there are none.
    if (characters.empty())
        kind = unknown;
    else if (all(is_white_space))
        kind = blank;
    else if (text == "_" || all(is_alphanumeric))
        kind = letter;
    else if (all([](char32_t c) { return (U_GET_GC_MASK(c) & U_GC_M_MASK) != 0; }))
        kind = mark;
    else
        kind = sign;
}

// Any other or missing subtype is read as a Type 1 font.
std::unique_ptr<Font> Font::load(QPDFObjectHandle dictionary)
{
    std::string kind = name_in(dictionary.getKeyIfDict("/Subtype"));
    if (kind == "Type0")
        return std::make_unique<CompositeFont>(dictionary);
    if (kind == "Type3")
        return std::make_unique<Type3Font>(dictionary);
    return std::make_unique<SimpleFont>(kind == "TrueType" ? "PDFTrueTypeFont" : "PDFType1Font", dictionary);
}

void Font::set_heights(double ascent, double descent)
{
    ascent_ = ascent;
    descent_ = descent;
}

// A value that is 0 or at least three times the font size leaves the height as it was. An /Ascent
// of 750 gives 0.75 and one of 5000 is ignored.
void Font::read_heights(QPDFObjectHandle descriptor)
{
    // Files are found with wrong signs, with zeros, and with nonsense.
    double ascent = std::abs(number_in(descriptor.getKeyIfDict("/Ascent"))) * THOUSANDTH;
    // Always made negative, as the descent lies below the baseline: both 212 and -212 give -0.212.
    double descent = -std::abs(number_in(descriptor.getKeyIfDict("/Descent"))) * THOUSANDTH;
    constexpr double NONSENSE = 3;
    if (ascent != 0 && ascent < NONSENSE)
        ascent_ = ascent;
    if (descent != 0 && descent > -NONSENSE)
        descent_ = descent;
}

}
