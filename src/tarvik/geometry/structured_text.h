#pragma once

#include "tarvik/geometry/area.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace tarvik {
struct BoundBox;
}

// Texts that know where each of their characters stands, in pixels: of a PDF page or of any recognised
// picture.
namespace tarvik::structured {

using tarvik::operator==; // where argument-dependent look-up finds it

struct FontInfo
{
    std::optional<std::string> fontname;
    std::optional<double> size;
    bool upright = true; // neither turned nor mirrored

    static const RecordType& record_type();
};

struct Char : Area
{
    std::string text; // usually one character; several for a ligature
    double score = 1.0;
    std::optional<FontInfo> font_info;

    static const RecordType& record_type();
};

struct Word : Area
{
    std::string text;
    double score = 1.0;
    std::optional<FontInfo> font_info; // of most of its characters
    std::vector<Char> chars;

    static const RecordType& record_type();
};

struct Line : Area
{
    std::string text;
    double score = 1.0;
    std::vector<Word> words;

    static const RecordType& record_type();
};

struct PageText
{
    int page_index = 0;
    int width = 1;
    int height = 1;
    std::string text;
    std::vector<Word> words;
    std::vector<Line> lines;

    static const RecordType& record_type();
};

struct DocumentText
{
    std::vector<PageText> pages;

    std::string text() const; // of all pages, with an empty line between them
    static const RecordType& record_type();
};

// Takes recognised words apart. Their characters get equal shares of the width, but at least a pixel.
std::vector<Char> ocr_boxes_to_chars(const std::vector<BoundBox>& boxes);

// What lies in the area, cut off at its edges; with `relative` counted from its corner.
std::vector<Char> crop(const std::vector<Char>& chars, const Area& area, bool relative = false);
std::vector<Char> within_bbox(const std::vector<Char>& chars, const Area& area); // whose centre lies in it
std::vector<Char> outside_bbox(const std::vector<Char>& chars, const Area& area);
std::vector<Char> filter_chars(const std::vector<Char>& chars, const std::function<bool(const Char&)>& keep);

// How characters become words.
struct WordRules
{
    static constexpr const char* PUNCTUATION = ".,;:!?()[]{}\"'";

    std::optional<double> x_tolerance;    // widest gap in a word; nothing = by the characters' height
    double y_tolerance = 3.0;             // between the upper edges of one line
    std::vector<std::string> extra_attrs; // fields of FontInfo that are the same in a whole word
    std::variant<bool, std::string> split_at_punctuation =
        false;                     // true, or which signs are words of their own
    bool keep_blank_chars = false; // in words, where they end them otherwise

    static const RecordType& record_type();
};

std::vector<Word> extract_words(const std::vector<Char>& chars, const WordRules& rules = {});
std::vector<Line> extract_lines(const std::vector<Char>& chars, const WordRules& rules = {});

// The lines one below the other; with `layout` words keep their columns, as in a table.
std::string extract_text(const std::vector<Char>& chars, bool layout = false, const WordRules& rules = {});

// The characters of each row by the upper edge of its first one.
std::map<int, std::vector<Char>> group_chars_by_row(const std::vector<Char>& chars, double y_tolerance = 3.0);

}
