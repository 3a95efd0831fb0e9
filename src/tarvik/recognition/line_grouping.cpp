#include "tarvik/recognition/line_grouping.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/distance.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/recognition/cell_borders.h"
#include "tarvik/recognition/phrases.h"
#include "tarvik/text/characters.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>
#include <unordered_set>

namespace tarvik {

namespace {

using Words = std::vector<const BoundBox*>; // of one row or line

using Pieces = std::vector<Words>; // of one row, from left to right

constexpr int ROW_TOLERANCE = 4; // pixels
constexpr int BIG_FONT_HEIGHT = 15;
constexpr double BIG_FONT_HEIGHT_TOLERANCE_COEFFICIENT = 0.8;
constexpr double ICON_HEIGHT_TOLERANCE_COEFFICIENT = 0.8;
constexpr double ICON_SPLIT_MERGE_THRESHOLD = 0.012; // of the screen's size

// What text recognition makes of icons, lines and pictures.
bool is_noise(const BoundBox& word, const std::optional<UiSize>& screen)
{
    std::u32string characters = to_code_points(word.text);
    auto count = static_cast<int>(characters.size());
    if (word.width() > 2 * word.height() * count)
        return true;
    if (count == 1 && word.text.size() > 2 && !is_unidecoded_char(to_ascii(word.text)))
        return true;
    bool is_capitals =
        std::ranges::any_of(characters, is_upper_case) && std::ranges::none_of(characters, is_lower_case);
    return screen && count <= 5 && is_capitals && word.height() > 0.12 * screen->height;
}

std::vector<BoundBox> without_noise(const std::vector<BoundBox>& words, const std::optional<UiSize>& screen)
{
    std::vector<BoundBox> kept;
    std::unordered_set<BoundBox> seen;
    for (const BoundBox& word : words)
        if (!is_noise(word, screen) && seen.insert(word).second)
            kept.push_back(word);
    return kept;
}

bool stand_in_one_row(const BoundBox& word, const BoundBox& next)
{
    bool overlap = word.x_min <= next.x_max && next.x_min <= word.x_max &&
                   std::abs(word.y_max - next.y_max) > ROW_TOLERANCE;
    bool heights_differ = to_code_points(next.text).size() > 1 &&
                          (next.height() * 2 < word.height() || next.height() / 2 > word.height());
    return !overlap && !heights_differ;
}

std::vector<Words> rows_of(const std::vector<BoundBox>& boxes)
{
    Words words;
    for (const BoundBox& box : boxes)
        words.push_back(&box);
    std::ranges::stable_sort(
        words, {}, [](const BoundBox* word) { return std::tuple(word->y_min, word->x_min, word->x_max); });

    std::vector<Words> rows;
    for (const BoundBox* word : words) {
        auto at_same_height = [word](const BoundBox* other) {
            return std::abs(other->y_min - word->y_min) <= ROW_TOLERANCE;
        };
        bool joins = false;
        if (!rows.empty()) {
            auto neighbour = std::ranges::find_if(rows.back(), at_same_height);
            joins = neighbour != rows.back().end() && stand_in_one_row(**neighbour, *word);
        }
        if (!joins)
            rows.emplace_back();
        rows.back().push_back(word);
    }
    return rows;
}

int allowed_gap(int height)
{
    if (height < BIG_FONT_HEIGHT)
        return height;
    return static_cast<int>(std::lround(height * BIG_FONT_HEIGHT_TOLERANCE_COEFFICIENT)) + 1;
}

int allowed_gap_near_icon(int height)
{
    return static_cast<int>(std::lround(height * ICON_HEIGHT_TOLERANCE_COEFFICIENT));
}

// A 1 is narrower than the digits around it: the room beside it belongs to its word.
int gap_between(const BoundBox& word, const BoundBox& next)
{
    constexpr double ROOM_BESIDE_1 = 0.2; // in heights of a line
    const int gap = next.x_min - word.x_max;
    if (!word.text.ends_with('1') && !next.text.starts_with('1'))
        return gap;
    return gap - static_cast<int>(std::lround(ROOM_BESIDE_1 * std::min(word.height(), next.height())));
}

// The first word of a piece says how far the others may stand apart.
std::vector<Words> cut_at_gaps(Words row, int (*gap_for_height)(int))
{
    std::ranges::stable_sort(row, {}, [](const BoundBox* word) { return word->x_min; });
    std::vector<Words> pieces;
    for (const BoundBox* word : row) {
        bool is_near = !pieces.empty() && gap_between(*pieces.back().back(), *word) <=
                                              gap_for_height(pieces.back().front()->height());
        if (!is_near)
            pieces.emplace_back();
        pieces.back().push_back(word);
    }
    return pieces;
}

void drop_lone_words(std::vector<Words>& pieces)
{
    std::erase_if(pieces, [](const Words& piece) { return piece.size() < 2; });
}

// The cells of a table may stand closer together than words do.
std::vector<Words> cut_at_borders(const Words& words, const cv::Mat& picture)
{
    std::vector<Words> pieces;
    for (const BoundBox* word : words) {
        if (pieces.empty() || is_border_between(*pieces.back().back(), *word, picture))
            pieces.emplace_back();
        pieces.back().push_back(word);
    }
    return pieces;
}

// The columns of a list may stand as close to each other as words. In other rows, as that of the list's head,
// there is a wide gap in front of the same column. The cells of a table may all be as close, but they are
// farther apart than the words of other texts.
class Columns
{
public:
    Columns(const std::vector<BoundBox>& words, const cv::Mat& picture)
    {
        for (const Words& row : rows_of(words)) {
            Pieces& cells = rows_.emplace_back();
            for (const Words& line : cut_at_gaps(row, allowed_gap))
                std::ranges::move(cut_at_borders(line, picture), std::back_inserter(cells));
        }
        for (const Pieces& row : rows_)
            for (const Words& words : row)
                for (int blank : blanks_of(words))
                    has_narrow_blanks_ |= blank < 0.9 * letter_width(words);
        if (cut())
            cut(); // now between the rows that were cut
    }

    // The words in front of which the rows were cut.
    std::unordered_set<BoundBox> first_words() const { return {first_words_.begin(), first_words_.end()}; }

private:
    bool cut()
    {
        const std::size_t known = first_words_.size();
        for (std::size_t row = 0; row < rows_.size(); ++row)
            for (std::size_t piece = 0; piece < rows_[row].size(); ++piece) {
                Words& words = rows_[row][piece];
                const Gaps gaps = gaps_of(words);
                std::size_t first = 1;
                while (first < words.size() && !begins_column(row, words, first, gaps))
                    ++first;
                if (first >= words.size())
                    continue;
                const auto column = words.begin() + static_cast<std::ptrdiff_t>(first);
                Words rest(column, words.end());
                words.erase(column, words.end());
                first_words_.push_back(*rest.front());
                rows_[row].insert(rows_[row].begin() + static_cast<std::ptrdiff_t>(piece) + 1,
                                  std::move(rest));
            }
        return first_words_.size() > known;
    }

    static int height_of(const Words& words)
    {
        return (*std::ranges::max_element(words, {}, &BoundBox::height))->height();
    }

    // Signs stand closer to their words, and the dots of "..." to each other.
    static std::vector<int> blanks_of(const Words& words)
    {
        std::vector<int> blanks;
        for (std::size_t i = 1; i < words.size(); ++i)
            if (int gap = gap_between(*words[i - 1], *words[i]);
                words[i]->text != "." && 3 * gap > words[i]->height())
                blanks.push_back(gap);
        return blanks;
    }

    // Without the signs, which are narrow. So is a 1, but it takes as much room as other digits.
    static double letter_width(const Words& words)
    {
        constexpr double ROOM_BESIDE_1 = 0.12; // in widths of a letter
        double letters = 0;
        int width = 0;
        for (const BoundBox* word : words)
            if (std::ranges::any_of(to_code_points(word->text), is_alphanumeric)) {
                letters += static_cast<double>(to_code_points(word->text).size()) -
                           ROOM_BESIDE_1 * (word->text.starts_with('1') + word->text.ends_with('1'));
                width += word->width();
            }
        return letters > 0 ? width / letters : 0;
    }

    // From which width on a gap may be a blank, and from which on it is none. Nothing without blanks.
    struct Gaps
    {
        double blank = 0, wide = 0;
    };

    // Where all gaps are those between columns, there is still no font whose blanks are wider than its
    // letters. They are as wide in fixed-pitch fonts.
    Gaps gaps_of(const Words& words) const
    {
        constexpr double WIDER_THAN_LETTERS = 1.25;
        std::vector<int> blanks = blanks_of(words);
        if (blanks.empty())
            return {};
        auto middle = blanks.begin() + static_cast<std::ptrdiff_t>(blanks.size() / 2);
        std::ranges::nth_element(blanks, middle);
        const double letter = letter_width(words);
        return {std::min<double>(*middle, letter), has_narrow_blanks_ ? letter : WIDER_THAN_LETTERS * letter};
    }

    static int gap_before(const Words& words, std::size_t index)
    {
        return gap_between(*words[index - 1], *words[index]);
    }

    bool is_behind_wide_gap(const Words& words, std::size_t index) const
    {
        const Gaps gaps = gaps_of(words);
        return index > 0 && gaps.blank > 0 && gap_before(words, index) >= gaps.wide;
    }

    // A gap that is no wider than other blanks divides two columns only where the rows close above and below
    // are divided. Amounts stand one below the other at their right ends.
    bool begins_column(std::size_t row, const Words& words, std::size_t index, const Gaps& gaps) const
    {
        constexpr int FAR = 3; // in heights of a line
        const int gap = gap_before(words, index), left = words[index - 1]->x_max, right = words[index]->x_min;
        if (gaps.blank == 0 || gap < gaps.blank)
            return false;
        // What has nothing beside it there is a part of the same column.
        auto in_both = [&](const std::optional<std::size_t>& other) {
            return other && has_text(*other, words.front()->x_min, left) &&
                   has_text(*other, right, words.back()->x_max);
        };
        const std::optional<std::size_t> above = next_column(row, right, -1),
                                         below = next_column(row, right, 1);
        if (gap < gaps.wide)
            return in_both(above) && in_both(below) &&
                   top_of(*below) - top_of(*above) <= 2 * FAR * height_of(words);
        return in_both(above) || in_both(below) || in_both(ends_column(row, left, -1)) ||
               in_both(ends_column(row, left, 1)) || in_both(divided(row, left, right, -1)) ||
               in_both(divided(row, left, right, 1));
    }

    int top_of(std::size_t row) const { return rows_[row].front().front()->y_min; }

    bool has_text(std::size_t row, int begin, int end) const
    {
        return std::ranges::any_of(rows_[row], [&](const Words& piece) {
            return std::ranges::any_of(
                piece, [&](const BoundBox* word) { return word->x_min < end && word->x_max > begin; });
        });
    }

    // The next row in one direction that has a word in this column, if the column begins there. Cells may be
    // empty.
    std::optional<std::size_t> next_column(std::size_t from, int x, int direction) const
    {
        for (auto i = static_cast<std::ptrdiff_t>(from) + direction; const Pieces* row = row_at(i);
             i += direction)
            for (const Words& piece : *row)
                for (std::size_t place = 0; place < piece.size(); ++place) {
                    const BoundBox* word = piece[place];
                    if (word->x_max < x || word->x_min > x + TOLERANCE)
                        continue;
                    if (std::abs(word->x_min - x) > TOLERANCE)
                        return {};
                    const bool begins =
                        place == 0 ? &piece != &row->front() : is_behind_wide_gap(piece, place);
                    if (begins)
                        return static_cast<std::size_t>(i);
                    if (place == 0)
                        return {};
                }
        return {};
    }

    // The next row that has something there, if it ends a column at this place, with another one behind it.
    std::optional<std::size_t> ends_column(std::size_t from, int x, int direction) const
    {
        for (auto i = static_cast<std::ptrdiff_t>(from) + direction; const Pieces* row = row_at(i);
             i += direction)
            for (const Words& piece : *row)
                for (const BoundBox* word : piece)
                    if (word->x_min < x && word->x_max >= x - TOLERANCE) {
                        const bool ends = std::abs(word->x_max - x) <= TOLERANCE && word == piece.back() &&
                                          &piece != &row->back();
                        return ends ? std::optional(static_cast<std::size_t>(i)) : std::nullopt;
                    }
        return {};
    }

    // The next row, if it has a wide gap at this place.
    std::optional<std::size_t> divided(std::size_t from, int begin, int end, int direction) const
    {
        const std::ptrdiff_t next = static_cast<std::ptrdiff_t>(from) + direction;
        const Pieces* row = row_at(next);
        if (!row)
            return {};
        const BoundBox* last = nullptr;
        for (const Words& piece : *row)
            for (std::size_t place = 0; place < piece.size(); ++place) {
                const BoundBox* word = piece[place];
                if (last && last->x_max <= begin + TOLERANCE && word->x_min >= end - TOLERANCE &&
                    (place == 0 || is_behind_wide_gap(piece, place)))
                    return static_cast<std::size_t>(next);
                last = word;
            }
        return {};
    }

    const Pieces* row_at(std::ptrdiff_t i) const
    {
        return i >= 0 && i < static_cast<std::ptrdiff_t>(rows_.size()) ? &rows_[static_cast<std::size_t>(i)]
                                                                       : nullptr;
    }

    static constexpr int TOLERANCE = 3; // of the edges of a column

    std::vector<Pieces> rows_;
    bool has_narrow_blanks_ = false;
    std::vector<BoundBox> first_words_;
};

// Each piece ends in front of such a word.
std::vector<Words> cut_in_front(const Words& words, const std::unordered_set<BoundBox>& first_words)
{
    std::vector<Words> pieces(1);
    for (const BoundBox* word : words) {
        if (first_words.contains(*word))
            pieces.emplace_back();
        pieces.back().push_back(word);
    }
    drop_lone_words(pieces);
    return pieces;
}

int vertical_center(const Area& area)
{
    return area.center_point().y;
}

std::vector<Words> cut_at_elements(const Words& words, const Words& elements)
{
    auto element_of = [&](const BoundBox& word) -> const BoundBox* {
        for (const BoundBox* element : elements)
            if (std::abs(vertical_center(*element) - vertical_center(*words.front())) < ROW_TOLERANCE &&
                element->is_intersecting(word))
                return element;
        return nullptr;
    };
    std::vector<Words> pieces;
    const BoundBox* last_element = nullptr;
    for (const BoundBox* word : words) {
        const BoundBox* element = element_of(*word);
        if (pieces.empty() || element != last_element)
            pieces.emplace_back();
        pieces.back().push_back(word);
        last_element = element;
    }
    drop_lone_words(pieces);
    return pieces;
}

std::vector<Words> sentences_of(const std::vector<BoundBox>& words, const std::vector<BoundBox>& elements,
                                const std::unordered_set<BoundBox>& first_words, const cv::Mat& picture)
{
    Words left_to_right;
    for (const BoundBox& element : elements)
        left_to_right.push_back(&element);
    std::ranges::stable_sort(left_to_right, {}, [](const BoundBox* element) { return element->x_min; });

    std::vector<Words> sentences;
    for (const Words& row : rows_of(words))
        for (const Words& line : cut_at_gaps(row, allowed_gap))
            for (const Words& cell : cut_at_borders(line, picture))
                for (const Words& piece : cut_in_front(cell, first_words))
                    std::ranges::move(cut_at_elements(piece, left_to_right), std::back_inserter(sentences));
    return sentences;
}

std::vector<BoundBox> boxes_of(const Words& words)
{
    std::vector<BoundBox> boxes;
    for (const BoundBox* word : words)
        boxes.push_back(*word);
    return boxes;
}

BoundBox line_of(const Words& sentence)
{
    std::vector<BoundBox> words = align_y_coordinates(boxes_of(sentence));
    return merge_bboxes(words, {.additional_text_boxes = phrases_of_line(words)});
}

std::vector<BoundBox> words_outside(const std::vector<Words>& sentences, const std::vector<BoundBox>& words)
{
    std::unordered_set<const BoundBox*> inside;
    for (const Words& sentence : sentences)
        inside.insert(sentence.begin(), sentence.end());
    std::vector<BoundBox> outside;
    for (const BoundBox& word : words)
        if (!inside.contains(&word))
            outside.push_back(word);
    return in_reading_order(std::move(outside));
}

std::vector<BoundBox> words_of(const BoundBox& line)
{
    std::vector<BoundBox> words;
    for (const BoundBox& box : line.text_boxes)
        if (box.text_type == BBoxExtraConstants::TEXT_TYPE_WORD)
            words.push_back(box);
    return words;
}

// The captions of icons that stand side by side are closer together than words usually are; each icon shall
// keep its own.
std::vector<BoundBox> separate_captions(std::vector<BoundBox> lines, const std::vector<BoundBox>& icons,
                                        const UiSize& screen)
{
    auto is_caption = [&](const BoundBox& line) {
        return std::ranges::any_of(icons, [&](const BoundBox& icon) {
            return calculate_normalized_distance(icon.bottom_middle_point(), line.upper_middle_point(),
                                                 screen) < ICON_SPLIT_MERGE_THRESHOLD;
        });
    };
    auto captions = std::ranges::stable_partition(lines, std::not_fn(is_caption));
    std::vector<BoundBox> new_lines, lone_words;
    for (const BoundBox& line : captions) {
        std::vector<BoundBox> words = words_of(line);
        Words row;
        for (const BoundBox& word : words)
            row.push_back(&word);
        std::vector<Words> pieces = cut_at_gaps(row, allowed_gap_near_icon);
        drop_lone_words(pieces);
        for (const Words& piece : pieces)
            new_lines.push_back(merge_bboxes(boxes_of(piece)));
        std::ranges::move(words_outside(pieces, words), std::back_inserter(lone_words));
    }

    lines.erase(captions.begin(), captions.end());
    lines = in_reading_order(std::move(lines));
    std::ranges::move(new_lines, std::back_inserter(lines));
    std::ranges::move(in_reading_order(std::move(lone_words)), std::back_inserter(lines));
    return lines;
}

}

std::vector<BoundBox> LineGroupingService::create_lines(const std::vector<BoundBox>& ocr_data,
                                                        const std::vector<BoundBox>& ouir_data,
                                                        bool return_unmatched_words,
                                                        const std::optional<UiSize>& ui_size,
                                                        const std::vector<BoundBox>& whole_screen,
                                                        const cv::Mat& picture)
{
    if (ocr_data.empty())
        return {};
    if (std::ranges::any_of(ocr_data, &std::string::empty, &BoundBox::text))
        throw RuntimeError("Some of the OCR boxes do not contain text!");
    if (!ouir_data.empty() && !ui_size)
        throw RuntimeError("If ouir_data are provided also ui_size have to be!");

    std::vector<BoundBox> words = without_noise(ocr_data, ui_size);
    const Columns columns(whole_screen.empty() ? words : without_noise(whole_screen, ui_size), picture);
    std::vector<Words> sentences = sentences_of(words, ouir_data, columns.first_words(), picture);
    std::vector<BoundBox> lines;
    for (const Words& sentence : sentences)
        lines.push_back(line_of(sentence));

    std::vector<BoundBox> icons;
    std::ranges::copy_if(ouir_data, std::back_inserter(icons), [](const BoundBox& element) {
        return element.label == TarvikCoreElementLabels::ICON_ELEMENT;
    });
    if (!icons.empty())
        lines = separate_captions(std::move(lines), icons, *ui_size);
    if (return_unmatched_words)
        std::ranges::move(words_outside(sentences, words), std::back_inserter(lines));
    return lines;
}

}
