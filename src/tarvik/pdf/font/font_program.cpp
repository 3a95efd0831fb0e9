/*
 * Finds out from the bytes of a font what its glyphs stand for, in two separate ways. glyph_names
 * lets FreeType walk through the codes of a font and notes the name of each glyph.
 * truetype_characters reads the cmap table itself: it finds the table in the font's directory, has
 * one subtable chosen by platform and encoding, and decodes it by its format into GlyphCharacters.
 * Its numbers come through Table, so a broken offset yields zeros, and glyph 0 is never recorded.
 */
#include "tarvik/pdf/font/font_program.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/font/font_names.h"

#include <algorithm>
#include <fmt/format.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_IDS_H
#include <span>

namespace tarvik::pdf {

namespace {

// Big-endian numbers at places that the file itself names: outside the file there is nothing but zeros.
class Table
{
public:
    explicit Table(std::string_view bytes) : bytes_(bytes) {}

    std::size_t size() const { return bytes_.size(); }
    // Clamped because substr throws for a start behind the end.
    Table from(std::size_t offset) const { return Table(bytes_.substr(std::min(offset, bytes_.size()))); }
    std::uint32_t u8(std::size_t at) const
    {
        return at < size() ? static_cast<unsigned char>(bytes_[at]) : 0;
    }
    std::uint32_t u16(std::size_t at) const { return u8(at) << 8 | u8(at + 1); }
    std::uint32_t u32(std::size_t at) const { return u16(at) << 16 | u16(at + 2); }

private:
    std::string_view bytes_;
};

struct Subtable
{
    std::uint32_t platform, encoding, offset;

    std::pair<std::uint32_t, std::uint32_t> kind() const { return {platform, encoding}; }
};

std::vector<Subtable> subtables(const Table& cmap)
{
    std::vector<Subtable> tables;
    // The count is only the file's claim, so the size limits it as well: 20 bytes have room for
    // the records at 4 and 12 and no more.
    for (std::size_t i = 0, at = 4; i < cmap.u16(2) && at + 8 <= cmap.size(); ++i, at += 8)
        tables.push_back({cmap.u16(at), cmap.u16(at + 2), cmap.u32(at + 4)});
    return tables;
}

// A later match replaces an earlier one until a break ends the search. With (0, 3), (1, 0), (3, 1)
// an ordinary font gets (3, 1) and stops there. A symbolic font goes on after (3, 1), and stops at
// (3, 0) only if the list is sorted. Of several entries like the current best, the first stays.
// The result refers into the given vector.
const Subtable& preferred(const std::vector<Subtable>& tables, bool is_symbolic)
{
    const Subtable* best = nullptr;
    for (const Subtable& table : tables) {
        auto [platform, encoding] = table.kind();
        if (best && best->kind() == table.kind())
            continue;
        if ((platform == 0 && (encoding == 0 || encoding == 1 || encoding == 3)) ||
            table.kind() == std::pair(1u, 0u)) {
            best = &table;
        } else if (table.kind() == std::pair(3u, 1u)) {
            best = &table;
            if (!is_symbolic)
                break;
        } else if (is_symbolic && table.kind() == std::pair(3u, 0u)) {
            best = &table;
            if (std::ranges::is_sorted(tables, {}, &Subtable::kind))
                break;
        }
    }
    if (best)
        return *best;
    std::vector<std::string> listed;
    for (const Subtable& table : tables)
        listed.push_back(fmt::format("CMAPSubtable(platform_id={}, encoding_id={}, offset={})",
                                     table.platform, table.encoding, table.offset));
    throw PDFTextExtractionError("Couldnt find preffered subtable=[" + join(listed, ", ") + "]");
}

// Collects which character leads to which glyph.
class GlyphCharacters
{
public:
    void add(std::uint32_t character, std::uint32_t glyph)
    {
        if (glyph != 0 && character != 0 && character <= 0x10FFFF &&
            (character < 0xD800 || character >= 0xE000)) {
            std::string text;
            append_utf8(text, character);
            characters.add(glyph, std::move(text));
        }
    }

    UnicodeMap characters;
};

void read_format_2(const Table& table, GlyphCharacters& glyphs) // codes of one or two bytes
{
    constexpr std::size_t HEADERS = 6 + 512;
    for (std::uint32_t high = 0; high < 256; ++high) {
        std::size_t header = HEADERS + table.u16(6 + 2 * high);
        std::uint32_t first = table.u16(header), count = std::min(table.u16(header + 2), 256u);
        for (std::uint32_t i = 0; i < count; ++i) {
            // The offset at header + 6 is counted from its own place, hence header + 6 twice. A
            // header at HEADERS means key 0, whose codes are single bytes; elsewhere high byte
            // 0x81 and low byte 0x42 make 0x8142.
            std::uint32_t glyph = table.u16(header + 6 + table.u16(header + 6) + 2 * i);
            glyphs.add(header == HEADERS ? first + i : high << 8 | ((first + i) & 0xFF),
                       glyph == 0 ? 0 : (glyph + table.u16(header + 4)) & 0xFFFF);
        }
    }
}

void read_format_4(const Table& table, GlyphCharacters& glyphs) // segments
{
    // The file stores twice the number of segments. For two of them the ends start at 14, the
    // starts at 20 after two bytes of padding, the deltas at 24 and the offsets at 28.
    std::size_t segments = table.u16(6) / 2;
    std::size_t ends = 14, starts = ends + 2 * segments + 2, deltas = starts + 2 * segments;
    std::size_t offsets = deltas + 2 * segments;
    std::uint32_t next = 0; // segments are sorted and never overlap
    for (std::size_t i = 0; i < segments; ++i) {
        std::uint32_t first = table.u16(starts + 2 * i), last = table.u16(ends + 2 * i);
        std::uint32_t delta = table.u16(deltas + 2 * i), offset = table.u16(offsets + 2 * i);
        // Starting no lower than `next` handles each code once at most, however many overlapping
        // segments a broken table claims.
        for (std::uint32_t code = std::max(first, next); code <= last && code != 0xFFFF; ++code) {
            // A nonzero offset counts from its own place in the offsets array. The sum with delta
            // wraps at 16 bits, which allows negative steps: code 65 with delta 65507 gives glyph
            // 36.
            std::uint32_t glyph =
                offset == 0 ? code : table.u16(offsets + 2 * i + offset + 2 * (code - first));
            glyphs.add(code, glyph == 0 ? 0 : (glyph + delta) & 0xFFFF);
        }
        next = std::max(next, last + 1);
    }
}

void read_format_12(const Table& table, GlyphCharacters& glyphs) // long segments
{
    std::uint32_t next = 0;
    for (std::size_t i = 0, at = 16; i < table.u32(12) && at + 12 <= table.size(); ++i, at += 12) {
        // Without the cap, a last code of 0xFFFFFFFF would keep the loop below from ever ending,
        // and last + 1 would wrap to 0.
        std::uint32_t first = table.u32(at), last = std::min(table.u32(at + 4), 0x10FFFFu);
        for (std::uint32_t code = std::max(first, next); code <= last; ++code)
            glyphs.add(code, table.u32(at + 8) + (code - first));
        next = std::max(next, last + 1);
    }
}

}

std::array<std::string, 256> glyph_names(std::string_view program)
{
    std::array<std::string, 256> names;
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library) != 0)
        return names;
    auto* bytes = reinterpret_cast<const FT_Byte*>(program.data());
    if (FT_New_Memory_Face(library, bytes, static_cast<FT_Long>(program.size()), 0, &face) == 0) {
        // FreeType selects a Unicode map by itself if it can. The Adobe one has the codes of the
        // font's own encoding, which are wanted here.
        for (FT_CharMap map : std::span(face->charmaps, static_cast<std::size_t>(face->num_charmaps)))
            if (map->platform_id == TT_PLATFORM_ADOBE)
                FT_Set_Charmap(face, map);
        FT_UInt glyph = 0;
        char name[64];
        for (FT_ULong code = FT_Get_First_Char(face, &glyph); glyph != 0;
             code = FT_Get_Next_Char(face, code, &glyph))
            if (code < names.size() && FT_Get_Glyph_Name(face, glyph, name, sizeof name) == 0)
                names[code] = name;
    }
    FT_Done_FreeType(library); // and the face
    return names;
}

UnicodeMap truetype_characters(std::string_view program, const std::string& font_name)
{
    const Table file(program);
    // The directory has its count at 4 and entries of 16 bytes from 12 on, each with its tag first
    // and the table's offset 8 bytes later.
    for (std::size_t i = 0, entry = 12; i < file.u16(4); ++i, entry += 16) {
        if (program.substr(std::min(entry, program.size()), 4) != "cmap")
            continue;
        Table cmap = file.from(file.u32(entry + 8));
        // The vector from subtables lives until the end of this statement, so the offset has to be
        // taken here and the reference must not be kept.
        Table table = cmap.from(preferred(subtables(cmap), is_symbolic_font(font_name)).offset);
        GlyphCharacters glyphs;
        switch (std::uint32_t format = table.u16(0)) {
        case 0:
            for (std::uint32_t code = 0; code < 256; ++code)
                glyphs.add(code, table.u8(6 + code));
            break;
        case 2:
            read_format_2(table, glyphs);
            break;
        case 4:
            read_format_4(table, glyphs);
            break;
        case 6:
            for (std::uint32_t i = 0; i < table.u16(8); ++i)
                glyphs.add(table.u16(6) + i, table.u16(10 + 2 * i));
            break;
        case 12:
            read_format_12(table, glyphs);
            break;
        default:
            throw PDFTextExtractionError(fmt::format("Unhandled cmap format: {}", format));
        }
        return glyphs.characters;
    }
    return {};
}

}
