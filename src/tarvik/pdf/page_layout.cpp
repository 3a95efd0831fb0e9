/*
 * Turns the glyphs of a page, in the order in which they were drawn, into lines, words and single
 * characters. lines_of cuts the list wherever two neighbours do not fit together and sorts the
 * pieces; words_of and characters_of walk over its result and change to pixels through the
 * PixelGrid. Lines are only views into page.glyphs, so the PageContent must stay alive and
 * unchanged while they are in use. Words holds the word being built and drops those that were
 * drawn twice.
 */
#include "tarvik/pdf/page_layout.h"

#include "tarvik/base/text.h"
#include "tarvik/geometry/plain_text.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <unicode/unorm2.h>
#include <unordered_map>

namespace tarvik::pdf {

namespace {

constexpr double WIDEST_GAP = 1.0; // on one line, in widths of a letter
constexpr double WORD_GAP = 0.15;  // between two words, in sizes of a letter
constexpr double STEP_BACK = 0.3;  // as accents need it that are drawn apart from their letter, in font sizes
constexpr double SAME_WORD = 0.5;  // common part of two boxes that show one word, drawn twice to look bold
constexpr std::size_t MOST_COMPARED = 1000; // for that: a page may consist of dots

bool is_same_direction(const PlacedGlyph& a, const PlacedGlyph& b)
{
    return std::abs(a.direction_x - b.direction_x) + std::abs(a.direction_y - b.direction_y) < 0.01;
}

bool steps_back(const PlacedGlyph& before, const PlacedGlyph& glyph)
{
    // At size 10 a glyph may begin up to 3 units before its predecessor. Further back means that
    // the text goes on elsewhere, as at the start of a next line.
    return glyph.begin < before.begin - STEP_BACK * std::max(before.size, glyph.size);
}

bool is_on_line_of(const PlacedGlyph& before, const PlacedGlyph& glyph)
{
    // Half of the lower glyph must lie within the height of the other, so a raised figure stays on
    // the line: one from 706 to 712 beside a letter from 700 to 710 shares 4 of its 6 units.
    double common_height = std::min(before.top, glyph.top) - std::max(before.bottom, glyph.bottom);
    double lower_height = std::min(before.top - before.bottom, glyph.top - glyph.bottom);
    double wider = std::max(before.end - before.begin, glyph.end - glyph.begin);
    return is_same_direction(before, glyph) && common_height >= lower_height / 2 &&
           glyph.begin - before.end <= WIDEST_GAP * wider && !steps_back(before, glyph);
}

bool begins_word(const PlacedGlyph& before, const PlacedGlyph& glyph)
{
    // At size 10 and a width of 6, a gap of 1.4 still joins two glyphs and one of 1.6 separates
    // them.
    return glyph.begin - before.end > WORD_GAP * std::max(glyph.size, glyph.end - glyph.begin);
}

Rect around(const PlacedGlyph& first, const PlacedGlyph& last)
{
    // Only the two ends of a word count. In other directions the last glyph may lie left of the
    // first or below it, so each side is found by comparison.
    if (first.is_upright && first.direction_x > 0)
        return {first.box.left, first.box.bottom, last.box.right, last.box.top};
    return {std::min(first.box.left, last.box.left), std::min(first.box.bottom, last.box.bottom),
            std::max(first.box.right, last.box.right), std::max(first.box.top, last.box.top)};
}

// Old fonts of TeX have no accented letters: an accent is drawn, and then a letter under it. Empty for
// anything else.
std::string accented_letter(const PlacedGlyph& accent, const PlacedGlyph& letter)
{
    static const std::unordered_map<std::string, char32_t> ACCENTS{
        {"`", 0x300}, {"´", 0x301}, {"ˆ", 0x302}, {"^", 0x302}, {"˜", 0x303},
        {"~", 0x303}, {"¯", 0x304}, {"˘", 0x306}, {"˙", 0x307}, {"¨", 0x308},
        {"˚", 0x30A}, {"˝", 0x30B}, {"ˇ", 0x30C}, {"¸", 0x327}, {"˛", 0x328}};
    if (accent.glyph->kind != Glyph::sign || letter.glyph->kind != Glyph::letter)
        return {};
    // Negative where the two do not touch. With less than half of its width over the letter, the
    // accent is a sign of its own.
    double common = std::min(accent.end, letter.end) - std::max(accent.begin, letter.begin);
    if (common < (accent.end - accent.begin) / 2)
        return {};
    auto mark = ACCENTS.find(accent.glyph->text);
    std::u32string text = to_code_points(letter.glyph->text);
    if (mark == ACCENTS.end() || text.size() != 1)
        return {};
    char32_t base = text[0] == U'ı' ? U'i' : text[0]; // which has lost its dot to the accent
    UErrorCode error = U_ZERO_ERROR;
    // One character for both, as é for e and 0x301, or a negative number where Unicode has none;
    // words_of then treats the two glyphs separately.
    auto whole = unorm2_composePair(unorm2_getNFCInstance(&error), static_cast<UChar32>(base),
                                    static_cast<UChar32>(mark->second));
    if (whole < 0)
        return {};
    char32_t character = static_cast<char32_t>(whole);
    return to_utf8({&character, 1});
}

// Collects the words of a page.
class Words
{
public:
    explicit Words(const PixelGrid& grid) : grid_(grid) {}

    void add(const PlacedGlyph& glyph) { add(glyph, glyph.glyph->text); }
    // The text may differ from the glyph's own, as for an accented letter. The glyph is kept by
    // its address until the word ends.
    void add(const PlacedGlyph& glyph, const std::string& text)
    {
        if (text_.empty())
            first_ = &glyph;
        text_ += text;
        last_ = &glyph;
    }

    // May be called with no word begun: an empty text is not kept either.
    void end_word()
    {
        if (text_.find_first_not_of('_') != std::string::npos) // underscores alone are lines to write on
            keep(grid_.area(around(*first_, *last_)));
        text_.clear();
    }
    void note_blank() { gap_ = Gap::blank; }
    void begin_line() { gap_ = Gap::unknown; }

    std::vector<BoundBox> take() { return std::move(words_); }

private:
    // Noted for the next word that is kept. In "foo, bar" FOLLOWS_BLANK is not set for foo, which
    // begins the line, is false for the comma and true for bar.
    enum class Gap
    {
        none,
        blank,
        unknown
    }; // before the next word

    void keep(const Area& area)
    {
        std::vector<Area>& places = places_[text_];
        auto recent = places | std::views::reverse | std::views::take(MOST_COMPARED);
        // Comparing x first spares the costlier iou for boxes side by side. A box of 20 by 10
        // pixels and its copy one pixel to the right share 190 of 210, so the copy is dropped; 10
        // pixels apart they share 100 of 300 and both stay. A dropped word leaves gap_ to the next
        // one.
        if (std::ranges::any_of(recent, [&](const Area& place) {
                return place.x_min < area.x_max && area.x_min < place.x_max && place.iou(area) >= SAME_WORD;
            }))
            return;
        places.push_back(area);
        BoundBox& word = words_.emplace_back(area.x_min, area.y_min, area.x_max, area.y_max,
                                             TarvikCoreElementLabels::TEXT_ELEMENT, 1.0);
        word.text = text_;
        word.text_type = BBoxExtraConstants::TEXT_TYPE_WORD;
        if (gap_ != Gap::unknown)
            word.extra_data.set(FOLLOWS_BLANK, gap_ == Gap::blank);
        gap_ = Gap::none;
    }

    const PixelGrid& grid_;
    Gap gap_ = Gap::unknown;
    std::string text_; // of the word that is not ended yet
    const PlacedGlyph *first_ = nullptr, *last_ = nullptr;
    std::vector<BoundBox> words_;
    std::unordered_map<std::string, std::vector<Area>> places_; // of each text
};

}

Lines lines_of(const PageContent& page)
{
    Lines lines;
    const auto& glyphs = page.glyphs;
    for (std::size_t begin = 0, end = 0; begin < glyphs.size(); begin = end) {
        // Each glyph is compared with its direct predecessor, not with the first of the line, so a
        // line may slowly rise or sink.
        for (end = begin + 1; end < glyphs.size() && is_on_line_of(glyphs[end - 1], glyphs[end]);)
            ++end;
        lines.emplace_back(&glyphs[begin], end - begin);
    }

    // Lines whose first letters stand side by side are read from left to right.
    auto top = [](auto line) { return line.front().box.top; };
    auto left = [](auto line) { return line.front().box.left; };
    std::ranges::stable_sort(lines, std::greater(), top);
    for (auto begin = lines.begin(); begin != lines.end();) {
        // The highest line left decides: if its first letter reaches from 700 to 710, a line with
        // its top at 706 belongs to the same row, and one at 704 waits for the next.
        double middle = (begin->front().box.top + begin->front().box.bottom) / 2;
        auto end = std::find_if(begin, lines.end(), [&](auto line) { return top(line) < middle; });
        // Takes at least one line, or a box with its top under its bottom would keep the loop in
        // place for ever.
        end = std::max(end, begin + 1);
        std::ranges::stable_sort(begin, end, {}, left);
        begin = end;
    }
    return lines;
}

std::vector<BoundBox> words_of(const Lines& lines, const PixelGrid& grid,
                               const std::vector<std::string>& skip_chars)
{
    Words words(grid);
    for (const auto& line : lines) {
        words.begin_line();
        for (std::size_t i = 0; i < line.size(); ++i) {
            const PlacedGlyph& glyph = line[i];
            if (i > 0 && begins_word(line[i - 1], glyph)) {
                // In this order: end_word uses up the gap before the old word and resets it, so a
                // blank noted earlier would go to the wrong word.
                words.end_word();
                words.note_blank();
            }
            if (i + 1 < line.size())
                if (std::string letter = accented_letter(glyph, line[i + 1]); !letter.empty()) {
                    // Takes accent and letter in one step. The gap before the accent has been
                    // looked at above; the box is that of the letter alone.
                    words.add(line[++i], letter);
                    continue;
                }
            Glyph::Kind kind = glyph.glyph->kind;
            bool is_skipped =
                !skip_chars.empty() && std::ranges::find(skip_chars, glyph.glyph->text) != skip_chars.end();
            if (is_skipped || kind == Glyph::blank || kind == Glyph::unknown) {
                words.end_word();
                words.note_blank();
            } else if (kind == Glyph::letter || kind == Glyph::mark) {
                words.add(glyph);
            } else {
                // The first call closes what stands before the sign, the second keeps the sign
                // from joining what follows.
                words.end_word();
                words.add(glyph);
                words.end_word();
            }
        }
        words.end_word();
    }
    return words.take();
}

// Gives one entry for each glyph, blanks and copies included, in the order of the lines.
std::vector<structured::Char> characters_of(const Lines& lines, const PixelGrid& grid)
{
    std::vector<structured::Char> characters;
    for (const auto& line : lines)
        for (const PlacedGlyph& glyph : line)
            characters.push_back({grid.area(glyph.box), glyph.glyph->text, 1.0,
                                  structured::FontInfo{glyph.font->name(), glyph.size, glyph.is_upright}});
    return characters;
}

}
