#include "local_cloud/texts/page_texts.h"

#include "local_cloud/texts/line_picture.h"
#include "local_cloud/texts/words.h"
#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <numeric>
#include <opencv2/imgproc.hpp>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

constexpr int WHITE = 255;
constexpr int INK = 240; // darker than this

// An "l" or the line beside a cell.
bool is_bar(const cv::Rect& box)
{
    return 6 * box.width < box.height;
}

// Whether b may follow a in its row, also behind a blank.
bool follows(const cv::Rect& a, const cv::Rect& b)
{
    constexpr double BLANK = 1.6, CLOSE = 0.5, BESIDE_BAR = 0.35; // in heights of the higher one
    const int lower = std::min(a.height, b.height), higher = std::max(a.height, b.height),
              gap = -common_width(a, b), common = common_height(a, b);
    return 9 * lower >= 4 * higher && gap <= (is_bar(a) || is_bar(b) ? BESIDE_BAR : BLANK) * higher &&
           (gap <= CLOSE * higher ? 2 * common >= lower : 3 * common >= 2 * lower);
}

// From left to right.
std::vector<TextLine> rows_of(std::vector<int> letters, const Ink& ink)
{
    std::ranges::sort(letters, {}, [&](int letter) { return ink.blots[letter].box.x; });
    int highest = 0;
    for (int letter : letters)
        highest = std::max(highest, ink.blots[letter].box.height);
    return rows_of(letters, ink, 2 * highest,
                   [](const Blot& a, const Blot& b) { return follows(a.box, b.box); });
}

// Dots, dashes and accents belong to the row that they stand in, or closest above or below. Those of
// headlines are as large as other letters.
void add_marks(std::vector<TextLine>& rows, std::vector<int> marks, const Ink& ink)
{
    auto is_mark = [&](const TextLine& row) {
        return std::ranges::any_of(rows, [&](const TextLine& other) {
            return 2 * row.box.height <= other.box.height && 2 * row.blots.size() <= other.blots.size() &&
                   common_width(row.box, other.box) > 0 && row.box.y < bottom(other.box) &&
                   other.box.y - bottom(row.box) < other.box.height / 4;
        });
    };
    std::vector<TextLine> texts;
    for (const TextLine& row : rows)
        if (is_mark(row))
            marks.insert(marks.end(), row.blots.begin(), row.blots.end());
        else
            texts.push_back(row);
    rows = std::move(texts);
    std::ranges::sort(marks, {}, [&](int mark) { return ink.blots[mark].box.x; });
    for (int mark : marks) {
        const cv::Rect& box = ink.blots[mark].box;
        TextLine* nearest = nullptr;
        double least = 1;
        for (TextLine& row : rows) {
            const int gap = std::max(0, -common_width(box, row.box)),
                      above = std::max(0, row.box.y - bottom(box)),
                      below = std::max(0, box.y - bottom(row.box));
            const double distance = (3.0 * above + 6.0 * below + gap) / row.box.height;
            if (2 * box.height <= row.box.height && distance < least) {
                least = distance;
                nearest = &row;
            }
        }
        if (nearest) {
            nearest->box |= box;
            nearest->blots.push_back(mark);
        }
    }
}

struct Stroke // columns of a line without a wide gap in them
{
    int begin, end;
};

std::vector<Stroke> strokes_of(const cv::Mat& drawn, int widest_gap)
{
    cv::Mat strongest;
    cv::reduce(drawn, strongest, 0, cv::REDUCE_MAX);
    std::vector<Stroke> strokes;
    for (int x = 0; x < drawn.cols; ++x)
        if (strongest.at<std::uint8_t>(x) == 0)
            continue;
        else if (strokes.empty() || x - strokes.back().end > widest_gap)
            strokes.push_back({x, x + 1});
        else
            strokes.back().end = x + 1;
    return strokes;
}

// How many strokes from this one on are letters that were set apart: "F A K T U R A".
std::size_t spaced_letters(const std::vector<Stroke>& strokes, std::size_t first, int height)
{
    constexpr std::size_t SHORTEST = 4;
    auto gap = [&](std::size_t next) { return strokes[next].begin - strokes[next - 1].end; };
    auto is_letter = [&](std::size_t i) { return strokes[i].end - strokes[i].begin <= height; };
    std::size_t end = first;
    while (end < strokes.size() && is_letter(end) && (end < first + 2 || 2 * gap(end) < 3 * gap(first + 1)))
        ++end;
    return end - first >= SHORTEST ? end - first : 0;
}

// The network knows blanks as they are in other texts, not those of typewriters or between letters that were
// set apart. Gives the columns of the line that it shall see.
std::vector<int> columns_to_read(const cv::Mat& drawn)
{
    const int blank = std::max(3, drawn.rows / 2), beside_letter = std::max(1, drawn.rows / 10);
    const std::vector<Stroke> strokes = strokes_of(drawn, drawn.rows / 3);
    std::vector<int> columns{0};
    std::size_t spaced_end = 0;
    for (std::size_t i = 0; i < strokes.size(); ++i) {
        if (i > 0)
            for (int x = strokes[i - 1].end, room = i < spaced_end ? beside_letter : blank;
                 x < strokes[i].begin && room > 0; ++x, --room)
                columns.push_back(x);
        for (int x = std::max(1, strokes[i].begin); x < strokes[i].end; ++x)
            columns.push_back(x);
        if (i >= spaced_end)
            spaced_end = i + spaced_letters(strokes, i, drawn.rows);
    }
    return columns;
}

std::vector<std::vector<Letter>> read_lines(const std::vector<cv::Mat>& lines, LineReader& reader)
{
    std::vector<std::vector<int>> columns;
    std::vector<cv::Mat> drawn;
    for (const cv::Mat& line : lines) {
        const std::vector<int>& seen = columns.emplace_back(columns_to_read(line));
        cv::Mat& narrowed = drawn.emplace_back(line.rows, static_cast<int>(seen.size()), CV_8U);
        for (int x = 0; x < narrowed.cols; ++x)
            line.col(seen[static_cast<std::size_t>(x)]).copyTo(narrowed.col(x));
    }
    std::vector<std::vector<Letter>> read = reader.read(drawn);
    for (std::size_t i = 0; i < read.size(); ++i)
        for (Letter& letter : read[i]) {
            const auto last = static_cast<double>(columns[i].size() - 1);
            const double column = std::clamp(letter.middle, 0.0, last);
            letter.middle += columns[i][static_cast<std::size_t>(column)] - std::floor(column);
        }
    return read;
}

// O looks like 0, and l like I and 1, but what stands beside them tells which it is. So it does for the end
// of "v.o.s.", which looks like a dollar.
void tell_by_neighbours(std::vector<Letter>& letters)
{
    for (std::size_t i = 0; i < letters.size(); ++i) {
        if (letters[i].character == U'$' && i > 0 && i + 1 < letters.size() &&
            letters[i - 1].character == U'.' && letters[i + 1].character == U'.')
            letters[i].character = U's';
        const char32_t letter = letters[i].character;
        const bool has_last = i > 0 && !letters[i].after_space && u_isalpha(letters[i - 1].character),
                   has_next = i + 1 < letters.size() && !letters[i + 1].after_space &&
                              u_isalpha(letters[i + 1].character),
                   is_capital = has_next && u_isupper(letters[i + 1].character);
        if ((letter == U'O' && (has_last || has_next)) || (letter == U'l' && has_last) ||
            (letter == U'I' && (has_last || is_capital)))
            letters[i].confidence = 1;
    }
}

// "2O26" and "o4683", as digits of old style look, "RO0218" and "8F21COD4", but "C0" and "0HG" are letters.
void correct_zeros(std::string& word)
{
    static const Regex NUMBER(R"(^(?=(?:\D*\d){2})[\doOIl]*[\doO]$)"),
        CODE(R"(^(?=.{8})(?=(?:\D*\d){3})[\dA-FO]+$)"), PADDED(R"(^[A-MQ-Z]O0\d+$)"),
        WORD("^(?=.*[[:upper:]])[[:upper:]0]+$");
    if (NUMBER.find(word) || CODE.find(word) || PADDED.find(word)) {
        std::ranges::replace_if(
            word, [](char c) { return c == 'o' || c == 'O'; }, '0');
        if (NUMBER.find(word))
            std::ranges::replace_if(
                word, [](char c) { return c == 'I' || c == 'l'; }, '1');
    } else if (WORD.find(word)) {
        std::ranges::replace(word, '0', 'O');
    }
}

// The network takes "§" for a dollar.
void correct_sections(std::vector<Finding>& words)
{
    static const std::vector<std::string_view> LAWS{"abs",  "ustg",   "estg", "bgb", "ao",  "gewo", "satz",
                                                    "odst", "zakona", "nr",   "z",   "hgb", "stg"};
    for (std::size_t i = 0; i + 2 < words.size(); ++i)
        if (words[i].text == "$" && u_isdigit(words[i + 1].text.front()) &&
            std::ranges::count(LAWS, ascii_lower(to_ascii(words[i + 2].text))))
            words[i].text = "§";
}

}

std::vector<Finding> read_page(const cv::Mat& page, LineReader& reader)
{
    constexpr int LEAST_HEIGHT = 5, LONGEST_DASH = 3;
    constexpr float FAINTEST_TEXT = 60;
    constexpr double STRONGER = 1.4;
    const Ink ink = blots_of(page < INK);
    std::vector<int> letters, marks, heights;
    for (const Blot& blot : ink.blots)
        if (blot.box.height >= LEAST_HEIGHT)
            heights.push_back(blot.box.height);
    if (heights.empty())
        return {};
    const auto middle = heights.begin() + std::ssize(heights) / 2;
    std::ranges::nth_element(heights, middle);
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
        const cv::Rect& box = ink.blots[i].box;
        if (2 * box.height > *middle)
            letters.push_back(i);
        else if (box.width < LONGEST_DASH * *middle) // not what is left of a rule
            marks.push_back(i);
    }
    std::vector<TextLine> lines = rows_of(letters, ink);
    std::erase_if(lines, [](const TextLine& line) { return line.blots.size() == 1 && is_bar(line.box); });
    add_marks(lines, marks, ink);

    std::vector<cv::Mat> drawn;
    for (const TextLine& line : lines) {
        cv::Mat strength;
        cv::Mat((WHITE - page(line.box)) & mask_of(line, ink)).convertTo(strength, CV_32F);
        drawn.push_back(at_full_strength(strength, FAINTEST_TEXT));
        drawn.back() *= STRONGER; // thin strokes lose most of their ink on paper
    }
    std::vector<std::vector<Letter>> read = read_lines(drawn, reader);
    std::vector<Finding> words;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        tell_by_neighbours(read[i]);
        std::vector<Finding> found = words_of(read[i], lines[i], drawn[i]);
        correct_sections(found);
        for (Finding& word : found)
            correct_zeros(word.text);
        std::ranges::move(found, std::back_inserter(words));
    }
    return words;
}

}
