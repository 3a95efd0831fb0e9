#include "local_cloud/texts/line_reader.h"

#include "tarvik/image/screen.h"

#include <algorithm>
#include <cmath>
#include <opencv2/imgproc.hpp>
#include <string_view>
#include <unicode/uchar.h>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr int GREATEST_LINE = 22; // higher ones are made smaller
constexpr int GAP = 36;           // from here on two texts side by side don't influence each other
constexpr int BATCH = 1 << 16;    // columns that the network reads at once

constexpr std::size_t REMEMBERED_LINES = 4000;

constexpr double SURE = 0.9; // a line with a letter of which the network is less sure is read again

// A line as the network reads it, and where it stands among the others.
struct Place
{
    cv::Mat drawn;
    double scale = 1;
    int strip = 0, left = 0;
};

cv::Mat resized(const cv::Mat& line, double scale)
{
    auto side = [&](int length) { return std::max(1, static_cast<int>(std::lround(length * scale))); };
    cv::Mat result;
    cv::resize(line, result, {side(line.cols), side(line.rows)}, 0, 0,
               scale > 1 ? cv::INTER_CUBIC : cv::INTER_AREA);
    return result;
}

std::vector<Place> sized(const std::vector<cv::Mat>& lines)
{
    std::vector<Place> places;
    for (const cv::Mat& line : lines)
        if (line.rows <= GREATEST_LINE)
            places.push_back({.drawn = line});
        else {
            double scale = double(GREATEST_LINE) / line.rows;
            places.push_back({.drawn = resized(line, scale), .scale = scale});
        }
    return places;
}

// Puts the lines side by side on strips that are as long as the longest one needs. Gives the number of
// strips.
int arrange(std::vector<Place>& places, int strip_width)
{
    std::vector<int> used; // columns of each strip
    for (Place& place : places) {
        int width = (place.drawn.cols + GAP + 3) / 4 * 4; // letters look the same wherever their line stands
        auto strip = std::ranges::find_if(used, [&](int columns) { return columns + width <= strip_width; });
        place.strip = static_cast<int>(strip - used.begin());
        if (strip == used.end())
            used.push_back(GAP / 2);
        place.left = used[place.strip];
        used[place.strip] += width;
    }
    return static_cast<int>(used.size());
}

// What the network sees in neighbouring columns may be one letter that it can't tell for sure: small or
// large, a dash of one length or another.
bool are_the_same(char32_t a, char32_t b)
{
    for (std::u32string_view alike : {U"-—", U"Il1|", U"0O", U"5$S"})
        if (alike.find(a) != alike.npos && alike.find(b) != alike.npos)
            return true;
    return u_toupper(a) == u_toupper(b);
}

// Neighbouring columns with the same guess are one letter.
std::vector<Letter> letters_of(const std::vector<Guess>& guesses, const Place& place)
{
    std::vector<Letter> found;
    bool after_space = false;
    const int first = place.left - GAP / 6, end = place.left + place.drawn.cols + GAP / 6;
    for (int begin = first, next = first; begin < end; begin = next) {
        char32_t letter = guesses[begin].letter;
        for (next = begin + 1; next < end && guesses[next].letter == letter;)
            ++next;
        if (letter == U' ')
            after_space = !found.empty();
        if (letter == 0 || letter == U' ')
            continue;
        char32_t beside = begin > first ? guesses[begin - 1].letter : 0;
        if (beside != 0 && beside != U' ' && are_the_same(letter, beside))
            continue;
        const Guess& surest =
            *std::max_element(guesses.begin() + begin, guesses.begin() + next,
                              [](const Guess& a, const Guess& b) { return a.odds < b.odds; });
        double confidence = surest.odds + surest.odds_of_twin;
        found.push_back({.character = letter,
                         .middle = ((begin + next) / 2.0 - place.left) / place.scale,
                         .confidence = confidence,
                         .size_confidence = surest.odds / confidence,
                         .after_space = std::exchange(after_space, false)});
    }
    return found;
}

double least_confidence(const std::vector<Letter>& letters)
{
    return letters.empty() ? 0 : std::ranges::min(letters, {}, &Letter::confidence).confidence;
}

// Columns that are drawn on, without a gap.
struct Stroke
{
    int begin, end;
    bool is_text; // whether a letter was read there
};

std::vector<Stroke> strokes_of(const std::vector<Letter>& letters, const cv::Mat& line)
{
    constexpr int CLEAR = 64;
    const int near = std::max(1, line.rows / 8);
    cv::Mat columns;
    cv::reduce(line, columns, 0, cv::REDUCE_MAX);
    std::vector<Stroke> strokes;
    auto letter = letters.begin();
    for (int begin = 0, end = 0; begin < line.cols; begin = end + 1) {
        for (end = begin; end < line.cols && columns.at<std::uint8_t>(end) >= CLEAR;)
            ++end;
        if (end == begin)
            continue;
        while (letter != letters.end() && letter->middle < begin - near)
            ++letter;
        strokes.push_back({begin, end, letter != letters.end() && letter->middle < end + near});
    }
    return strokes;
}

// How wide letters are, as parts of their font's size.
double usual_width(char32_t letter)
{
    constexpr std::u32string_view NARROW = U".,:;'!|iIjl[]()\"`ftr-", WIDE = U"mwMW%@—";
    return NARROW.find(letter) != NARROW.npos ? 0.35 : WIDE.find(letter) != WIDE.npos ? 0.9 : 0.6;
}

// How wide the letters are drawn, by the distances between them; nothing for a few letters.
double font_size(const std::vector<Letter>& letters)
{
    constexpr std::size_t LEAST_PAIRS = 3;
    std::vector<double> sizes;
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (!letters[i].after_space)
            sizes.push_back(2 * (letters[i].middle - letters[i - 1].middle) /
                            (usual_width(letters[i].character) + usual_width(letters[i - 1].character)));
    if (sizes.size() < LEAST_PAIRS)
        return 0;
    auto middle = sizes.begin() + static_cast<std::ptrdiff_t>(sizes.size() / 2);
    std::ranges::nth_element(sizes, middle);
    return *middle;
}

// How far a letter reaches to each side of its middle.
double reach_of(const Letter& letter, double size)
{
    return size * usual_width(letter.character) / 2;
}

// What is drawn on between two columns.
cv::Mat ink_in(const cv::Mat& line, double begin, double end)
{
    constexpr int CLEAR = 64;
    const cv::Range range(std::max(0, cvRound(begin)), std::min(line.cols, cvRound(end)));
    return range.size() > 0 ? cv::Mat(line.colRange(range) >= CLEAR) : cv::Mat();
}

int inked_columns(const cv::Mat& ink)
{
    cv::Mat columns;
    if (!ink.empty())
        cv::reduce(ink, columns, 0, cv::REDUCE_MAX);
    return columns.empty() ? 0 : cv::countNonZero(columns);
}

// The columns that are drawn on between two letters that are farther apart than they need.
int overlooked_between(const Letter& a, const Letter& b, double size, const cv::Mat& line)
{
    const double room = b.after_space ? 1.3 : 1, // the digits beside a blank may be wider than usual
        reach_a = room * reach_of(a, size), reach_b = room * reach_of(b, size);
    if (b.middle - a.middle < 1.55 * (reach_a + reach_b) ||
        (b.after_space && !(u_isdigit(a.character) && u_isdigit(b.character))))
        return 0;
    const int inked = inked_columns(ink_in(line, a.middle + reach_a, b.middle - reach_b));
    return inked >= size / 6 ? inked : 0;
}

// The columns of what looks like one more digit beside the one at an end of the line (-1 or 1). Icons are
// higher or wider.
int overlooked_beside(const Letter& digit, int end, double size, const cv::Mat& line)
{
    if (!u_isdigit(digit.character))
        return 0;
    const double reach = reach_of(digit, size), near = digit.middle + end * 1.5 * reach,
                 far = digit.middle + end * 6 * reach;
    const cv::Mat ink = ink_in(line, std::min(near, far), std::max(near, far));
    if (inked_columns(ink) < size / 6)
        return 0;
    const cv::Rect beside = cv::boundingRect(ink),
                   known = cv::boundingRect(ink_in(line, digit.middle - reach, digit.middle + reach));
    const bool is_digit = beside.width <= 2.2 * reach && std::abs(beside.y - known.y) <= 1 &&
                          std::abs(beside.br().y - known.br().y) <= 1;
    return is_digit ? beside.width : 0;
}

// The columns of what stands amid the letters or right beside them, but was read as none of them.
int overlooked(const std::vector<Letter>& letters, const cv::Mat& line)
{
    const int before = line.rows / 4, behind = line.rows / 2; // a check box may stand before the text
    std::vector<Stroke> strokes = strokes_of(letters, line);
    int count = 0;
    if (const double size = font_size(letters); size > 0) {
        count += overlooked_beside(letters.front(), -1, size, line) +
                 overlooked_beside(letters.back(), 1, size, line);
        for (std::size_t i = 1; i < letters.size(); ++i)
            count += overlooked_between(letters[i - 1], letters[i], size, line);
    }
    for (std::size_t i = 0; i < strokes.size(); ++i) {
        Stroke& stroke = strokes[i];
        if (stroke.is_text)
            continue;
        stroke.is_text =
            (i > 0 && strokes[i - 1].is_text && stroke.begin - strokes[i - 1].end <= behind) ||
            (i + 1 < strokes.size() && strokes[i + 1].is_text && strokes[i + 1].begin - stroke.end <= before);
        if (stroke.is_text)
            count += stroke.end - stroke.begin;
    }
    return count;
}

}

std::vector<Letter> without_halves(std::vector<Letter> letters, const cv::Mat& line)
{
    const double size = font_size(letters);
    if (size <= 0)
        return letters;
    std::vector<bool> left_out(letters.size());
    auto leave_out_number = [&](std::size_t from) {
        auto is_part = [&](std::size_t i) { return !u_isalpha(letters[i].character); };
        for (std::size_t i = from; i < letters.size() && is_part(i); ++i)
            left_out[i] = true;
        for (std::size_t i = from; i-- > 0 && is_part(i);)
            left_out[i] = true;
    };
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (u_isdigit(letters[i].character) && u_isdigit(letters[i - 1].character) &&
            overlooked_between(letters[i - 1], letters[i], size, line) > 0)
            leave_out_number(i);
    if (overlooked_beside(letters.front(), -1, size, line) > 0)
        leave_out_number(0);
    if (overlooked_beside(letters.back(), 1, size, line) > 0)
        leave_out_number(letters.size() - 1);
    std::vector<Letter> rest;
    for (std::size_t i = 0; i < letters.size(); ++i)
        if (!left_out[i])
            rest.push_back(letters[i]);
    return rest;
}

std::vector<std::vector<Letter>> LineReader::read(const std::vector<cv::Mat>& lines)
{
    std::vector<std::vector<Letter>> found(lines.size());
    std::vector<std::string> keys;
    std::vector<std::size_t> unknown;
    std::vector<cv::Mat> pictures; // of these
    {
        std::lock_guard lock(mutex_);
        for (std::size_t i = 0; i < lines.size(); ++i) {
            keys.push_back(sha1_hash_img(lines[i]));
            if (auto old = older_.extract(keys[i]))
                known_.insert(std::move(old));
            if (auto known = known_.find(keys[i]); known != known_.end()) {
                found[i] = known->second;
            } else {
                unknown.push_back(i);
                pictures.push_back(lines[i]);
            }
        }
    }
    std::vector<std::vector<Letter>> read = read_new(pictures);
    std::lock_guard lock(mutex_);
    for (std::size_t k = 0; k < unknown.size(); ++k)
        known_[keys[unknown[k]]] = found[unknown[k]] = std::move(read[k]);
    if (known_.size() > REMEMBERED_LINES)
        older_ = std::exchange(known_, {});
    return found;
}

std::vector<std::vector<Letter>> LineReader::read_new(const std::vector<cv::Mat>& lines)
{
    std::vector<std::vector<Letter>> found = read_once(lines);
    std::vector<std::size_t> doubtful, incomplete;
    for (std::size_t i = 0; i < lines.size(); ++i)
        if (!found[i].empty() && (least_confidence(found[i]) < SURE || overlooked(found[i], lines[i]) > 0))
            doubtful.push_back(i);
    read_again(lines, doubtful, 1.3, found);
    for (std::size_t i : doubtful)
        if (overlooked(found[i], lines[i]) > 0)
            incomplete.push_back(i);
    read_again(lines, incomplete, 1.6, found);
    return found;
}

void LineReader::read_again(const std::vector<cv::Mat>& lines, const std::vector<std::size_t>& doubtful,
                            double size, std::vector<std::vector<Letter>>& found)
{
    std::vector<cv::Mat> others; // the same lines in another size
    for (std::size_t i : doubtful) {
        bool fits = size * lines[i].rows <= GREATEST_LINE;
        others.push_back(
            resized(lines[i], fits ? size : std::min(1.0, double(GREATEST_LINE) / lines[i].rows) / size));
    }
    std::vector<std::vector<Letter>> again = read_once(others);
    for (std::size_t k = 0; k < doubtful.size(); ++k) {
        std::vector<Letter>& letters = found[doubtful[k]];
        const cv::Mat& line = lines[doubtful[k]];
        for (Letter& letter : again[k])
            letter.middle *= double(line.cols) / others[k].cols;
        int before = overlooked(letters, line), now = overlooked(again[k], line);
        if (now < before ? least_confidence(again[k]) >= SURE
                         : now == before && least_confidence(again[k]) > least_confidence(letters))
            letters = std::move(again[k]);
    }
}

std::vector<std::vector<Letter>> LineReader::read_once(const std::vector<cv::Mat>& lines)
{
    constexpr int WIDTH_STEP = 256; // the network is slow to get used to another width
    constexpr int HEIGHT = LetterNetwork::HEIGHT;
    if (lines.empty())
        return {};
    std::vector<Place> places = sized(lines);
    int longest =
        std::ranges::max(places, {}, [](const Place& place) { return place.drawn.cols; }).drawn.cols;
    int width = (longest + 2 * GAP + WIDTH_STEP - 1) / WIDTH_STEP * WIDTH_STEP;
    int strips = arrange(places, width), at_once = std::max(1, BATCH / width);

    std::vector<std::vector<Guess>> guesses;
    for (int begin = 0; begin < strips; begin += at_once) {
        int end = std::min(strips, begin + at_once);
        cv::Mat input({end - begin, 1, HEIGHT, width}, CV_32F, cv::Scalar(0));
        for (const Place& place : places)
            if (place.strip >= begin && place.strip < end) {
                const cv::Mat& drawn = place.drawn;
                cv::Mat strip(HEIGHT, width, CV_32F, input.ptr<float>(place.strip - begin));
                drawn.convertTo(strip({place.left, (HEIGHT - drawn.rows) / 2, drawn.cols, drawn.rows}),
                                CV_32F, 1 / 255.0);
            }
        for (std::vector<Guess>& strip : network_.read(input))
            guesses.push_back(std::move(strip));
    }
    std::vector<std::vector<Letter>> found;
    for (const Place& place : places)
        found.push_back(letters_of(guesses[place.strip], place));
    return found;
}

}
