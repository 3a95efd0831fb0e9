#include "tarvik/geometry/structured_text.h"

#include "tarvik/base/text.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/text/characters.h"

#include <algorithm>
#include <cmath>

namespace tarvik::structured {

namespace {

double median(std::vector<double> numbers, double otherwise)
{
    if (numbers.empty())
        return otherwise;
    auto middle = numbers.begin() + static_cast<std::ptrdiff_t>(numbers.size() / 2);
    std::ranges::nth_element(numbers, middle);
    return numbers.size() % 2 ? *middle : (*middle + *std::max_element(numbers.begin(), middle)) / 2;
}

double default_x_tolerance(const std::vector<Char>& chars)
{
    constexpr double LEAST = 1.0, SHARE_OF_HEIGHT = 0.25;
    std::vector<double> heights;
    for (const Char& c : chars)
        heights.push_back(c.height());
    return std::max(LEAST, median(std::move(heights), 0) * SHARE_OF_HEIGHT);
}

bool is_blank(const std::string& text)
{
    return std::ranges::all_of(to_code_points(text), is_white_space);
}

Area area_around(const auto& parts)
{
    Area area = parts.front();
    for (const Area& part : parts) {
        area.x_min = std::min(area.x_min, part.x_min);
        area.y_min = std::min(area.y_min, part.y_min);
        area.x_max = std::max(area.x_max, part.x_max);
        area.y_max = std::max(area.y_max, part.y_max);
    }
    return area;
}

double mean_score(const auto& parts)
{
    double sum = 0;
    for (const auto& part : parts)
        sum += part.score;
    return std::min(1.0, sum / static_cast<double>(parts.size()));
}

void sort_by_corner(auto& parts)
{
    std::ranges::stable_sort(parts, {}, [](const Area& part) { return std::pair(part.y_min, part.x_min); });
}

// Parts whose upper edges lie close to that of the first one in their row; rows from top to bottom.
template <class Part>
std::vector<std::vector<Part>> rows_of(std::vector<Part> parts, double y_tolerance)
{
    sort_by_corner(parts);
    std::vector<std::vector<Part>> rows;
    for (Part& part : parts) {
        if (rows.empty() || part.y_min - rows.back().front().y_min > y_tolerance)
            rows.emplace_back();
        rows.back().push_back(std::move(part));
    }
    for (auto& row : rows)
        std::ranges::stable_sort(row, {}, &Part::x_min);
    return rows;
}

// The most frequent name; of equally frequent ones that which comes first.
std::optional<FontInfo> dominant_font(const std::vector<Char>& chars)
{
    const FontInfo* first = nullptr;
    std::map<std::string, int> counts;
    for (const Char& c : chars) {
        if (!c.font_info)
            continue;
        if (!first)
            first = &*c.font_info;
        if (c.font_info->fontname && !c.font_info->fontname->empty())
            ++counts[*c.font_info->fontname];
    }
    if (counts.empty())
        return first ? std::optional(*first) : std::nullopt;
    FontInfo font{.upright = first->upright};
    int most = 0;
    for (const Char& c : chars) {
        if (!c.font_info || !c.font_info->fontname || c.font_info->fontname->empty())
            continue;
        if (int count = counts[*c.font_info->fontname]; count > most) {
            most = count;
            font.fontname = c.font_info->fontname;
            font.size.reset();
        }
        if (font.fontname == c.font_info->fontname && !font.size)
            font.size = c.font_info->size;
    }
    return font;
}

// Takes a row of characters apart.
class RowWords
{
public:
    RowWords(const WordRules& rules, double x_tolerance, std::vector<Word>& words)
        : keep_blank_chars_(rules.keep_blank_chars), x_tolerance_(x_tolerance), words_(words)
    {
        if (auto* signs = std::get_if<std::string>(&rules.split_at_punctuation))
            punctuation_ = *signs;
        else if (std::get<bool>(rules.split_at_punctuation))
            punctuation_ = WordRules::PUNCTUATION;
    }

    void add(const Char& c)
    {
        if (!keep_blank_chars_ && is_blank(c.text)) {
            end_word();
            previous_edge_.reset();
            return;
        }
        bool is_punctuation = !c.text.empty() && punctuation_.find(c.text) != std::string::npos;
        if (is_punctuation || (previous_edge_ && c.x_min - *previous_edge_ > x_tolerance_))
            end_word();
        chars_.push_back(c);
        previous_edge_ = c.x_max;
        if (is_punctuation)
            end_word();
    }

    void end_word()
    {
        if (chars_.empty())
            return;
        Word word{
            area_around(chars_), {}, mean_score(chars_), dominant_font(chars_), std::exchange(chars_, {})};
        for (const Char& c : word.chars)
            word.text += c.text;
        words_.push_back(std::move(word));
    }

private:
    const bool keep_blank_chars_;
    const double x_tolerance_;
    std::string punctuation_;
    std::vector<Word>& words_;
    std::vector<Char> chars_;
    std::optional<int> previous_edge_;
};

// What all characters of a word have in common.
using GroupKey = std::pair<bool, std::vector<std::pair<double, std::string>>>;

GroupKey group_key(const Char& c, const std::vector<std::string>& attributes)
{
    GroupKey key{!c.font_info || c.font_info->upright, {}};
    for (const std::string& name : attributes) {
        const Field* field = FontInfo::record_type().field(name);
        if (!field)
            throw ValueError("Characters have no font attribute '" + name +
                             "'; there are fontname, size and upright.");
        Value value = c.font_info ? FontInfo::record_type().get(&*c.font_info, *field) : Value();
        key.second.emplace_back(value.is_text() || value.is_null() ? 0 : value.as_number(),
                                value.is_text() ? value.as_text() : std::string());
    }
    return key;
}

double character_width(const std::vector<Char>& chars)
{
    std::vector<double> widths;
    for (const Char& c : chars)
        widths.push_back(c.width());
    return median(std::move(widths), 1.0);
}

std::string in_columns(const Line& line, double character_width)
{
    std::string text;
    std::size_t cursor = 0;
    for (const Word& word : line.words) {
        auto target = static_cast<std::size_t>(std::max(0.0, std::floor(word.x_min / character_width)));
        std::size_t column = std::max(target, cursor + (text.empty() ? 0 : 1));
        text.append(column - cursor, ' ');
        text += word.text;
        cursor = column + to_code_points(word.text).size();
    }
    return text;
}

}

std::string DocumentText::text() const
{
    std::vector<std::string> texts;
    for (const PageText& page : pages)
        texts.push_back(page.text);
    return join(texts, "\n\n");
}

std::vector<Char> ocr_boxes_to_chars(const std::vector<BoundBox>& boxes)
{
    std::vector<Char> chars;
    for (const BoundBox& box : boxes) {
        std::u32string text = to_code_points(box.text);
        int count = static_cast<int>(text.size());
        int width = count > 0 ? std::max(1, box.width() / count) : 0;
        for (int i = 0; i < count; ++i) {
            int begin = box.x_min + i * width;
            int end = i + 1 < count ? begin + width : std::max(box.x_max, begin + 1);
            chars.push_back({Area(begin, box.y_min, end, box.y_max),
                             to_utf8({&text[static_cast<std::size_t>(i)], 1}),
                             box.score,
                             {}});
        }
    }
    return chars;
}

std::vector<Char> crop(const std::vector<Char>& chars, const Area& area, bool relative)
{
    std::vector<Char> inside;
    for (const Char& c : chars)
        if (auto common = c.overlap(area)) {
            Char& part = inside.emplace_back(c);
            static_cast<Area&>(part) = relative ? common->translate(-area.x_min, -area.y_min) : *common;
        }
    return inside;
}

std::vector<Char> filter_chars(const std::vector<Char>& chars, const std::function<bool(const Char&)>& keep)
{
    std::vector<Char> kept;
    std::ranges::copy_if(chars, std::back_inserter(kept), keep);
    return kept;
}

std::vector<Char> within_bbox(const std::vector<Char>& chars, const Area& area)
{
    return filter_chars(chars, [&](const Char& c) {
        int x = c.x_min + c.x_max, y = c.y_min + c.y_max; // twice the centre
        return x >= 2 * area.x_min && x <= 2 * area.x_max && y >= 2 * area.y_min && y <= 2 * area.y_max;
    });
}

std::vector<Char> outside_bbox(const std::vector<Char>& chars, const Area& area)
{
    return filter_chars(chars, [&](const Char& c) { return within_bbox({c}, area).empty(); });
}

std::vector<Word> extract_words(const std::vector<Char>& chars, const WordRules& rules)
{
    std::map<GroupKey, std::vector<Char>> groups;
    for (const Char& c : chars)
        groups[group_key(c, rules.extra_attrs)].push_back(c);

    std::vector<Word> words;
    double x_tolerance = rules.x_tolerance.value_or(default_x_tolerance(chars));
    for (auto& [key, group] : groups)
        for (const auto& row : rows_of(std::move(group), rules.y_tolerance)) {
            RowWords row_words(rules, x_tolerance, words);
            for (const Char& c : row)
                row_words.add(c);
            row_words.end_word();
        }
    sort_by_corner(words);
    return words;
}

std::vector<Line> extract_lines(const std::vector<Char>& chars, const WordRules& rules)
{
    std::vector<Line> lines;
    for (auto& row : rows_of(extract_words(chars, rules), rules.y_tolerance)) {
        std::vector<std::string> texts;
        for (const Word& word : row)
            texts.push_back(word.text);
        lines.push_back({area_around(row), join(texts, " "), mean_score(row), std::move(row)});
    }
    sort_by_corner(lines);
    return lines;
}

std::string extract_text(const std::vector<Char>& chars, bool layout, const WordRules& rules)
{
    std::vector<std::string> texts;
    double width = layout ? character_width(chars) : 0;
    for (const Line& line : extract_lines(chars, rules))
        texts.push_back(layout ? in_columns(line, width) : line.text);
    return join(texts, "\n");
}

std::map<int, std::vector<Char>> group_chars_by_row(const std::vector<Char>& chars, double y_tolerance)
{
    std::vector<Char> sorted = chars;
    std::ranges::stable_sort(sorted, {}, &Char::y_min);
    std::map<int, std::vector<Char>> rows;
    for (Char& c : sorted) {
        if (rows.empty() || c.y_min - rows.rbegin()->first > y_tolerance)
            rows[c.y_min];
        rows.rbegin()->second.push_back(std::move(c));
    }
    return rows;
}

const RecordType& FontInfo::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<FontInfo>("FontInfo")
        .field("fontname", &FontInfo::fontname)
        .field("size", &FontInfo::size).min(0)
        .field("upright", &FontInfo::upright);
    // clang-format on
    return type;
}

const RecordType& Char::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<Char>("Char")
        .base<Area>()
        .field("text", &Char::text).required()
        .field("score", &Char::score).min(0).max(1)
        .field("font_info", &Char::font_info);
    // clang-format on
    return type;
}

const RecordType& Word::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<Word>("Word")
        .base<Area>()
        .field("text", &Word::text).required()
        .field("score", &Word::score).min(0).max(1)
        .fields(TARVIK_MEMBERS(Word, font_info, chars));
    // clang-format on
    return type;
}

const RecordType& Line::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<Line>("Line")
        .base<Area>()
        .field("text", &Line::text).required()
        .field("score", &Line::score).min(0).max(1)
        .field("words", &Line::words);
    // clang-format on
    return type;
}

const RecordType& PageText::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<PageText>("PageText")
        .field("page_index", &PageText::page_index).min(0)
        .fields(TARVIK_MEMBERS(PageText, width, height)).required().min(1)
        .fields(TARVIK_MEMBERS(PageText, text, words, lines));
    // clang-format on
    return type;
}

TARVIK_PLAIN_RECORD(DocumentText, pages)

}
