#include "local_cloud/texts/look_alikes.h"

#include "local_cloud/texts/pitch.h"

#include <algorithm>
#include <cmath>
#include <opencv2/core.hpp>
#include <opencv2/imgproc.hpp>
#include <optional>
#include <string_view>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

constexpr std::u32string_view SAME_SHAPE = U"cosvwxzCOSVWXZ";
constexpr std::u32string_view LOW = U"aemnrugpqy", HIGH = U"ABDEFGHJKLMNPQRTUYbdhkl123456789";

bool is_one_of(char32_t letter, std::u32string_view letters)
{
    return letters.find(letter) != letters.npos;
}

// The arms of a T or an f may hang over the letter behind them.
int top_of(const PlacedLetter& letter, const cv::Mat& drawn)
{
    constexpr int CLEAR = 64;
    int width = letter.end - letter.begin;
    bool is_round = is_one_of(letter.character, U"cosCOS");
    int begin = letter.begin + (is_one_of(letter.character, SAME_SHAPE) ? width / 2 : 0);
    int end = letter.end - (is_round ? width / 4 : 0);
    for (int y = 0; y < drawn.rows; ++y)
        for (int x = begin; x < end; ++x)
            if (drawn.at<std::uint8_t>(y, x) >= CLEAR)
                return y;
    return 0;
}

// Where most of these letters begin.
std::optional<int> common_top(const std::vector<PlacedLetter>& letters, const cv::Mat& drawn,
                              std::u32string_view of)
{
    std::vector<int> tops;
    for (const PlacedLetter& letter : letters)
        if (is_one_of(letter.character, of))
            tops.push_back(top_of(letter, drawn));
    if (tops.empty())
        return {};
    auto middle = tops.begin() + tops.size() / 2;
    std::nth_element(tops.begin(), middle, tops.end());
    return *middle;
}

void tell_by_height(std::vector<PlacedLetter>& letters, const cv::Mat& drawn)
{
    constexpr double SURE = 0.98;
    std::optional<int> low = common_top(letters, drawn, LOW), high = common_top(letters, drawn, HIGH);
    if (!low && !high) {
        if (letters.size() == 1 && letters.front().size_confidence < SURE &&
            is_one_of(letters.front().character, U"coszvw"))
            letters.front().character =
                u_toupper(letters.front().character); // as on keys and in heads of tables
        return;
    }
    const int least_difference = std::max(2, drawn.rows / 5);
    const double small = low ? *low : *high + least_difference,
                 large = high ? *high : *low - least_difference;
    if (small - large < 2)
        return;
    for (PlacedLetter& letter : letters) {
        if (letter.character != U'0' && !is_one_of(letter.character, SAME_SHAPE))
            continue;
        double size = (small - top_of(letter, drawn)) / (small - large); // 0 = a small letter, 1 = a capital
        bool is_clear = low && high && small - large >= 3 && std::abs(size - 0.5) >= 0.4;
        if (letter.character == U'0')
            letter.character = is_clear && size < 0.5 ? U'o' : U'0';
        else if (is_clear || letter.size_confidence < SURE)
            letter.character = size >= 0.5 ? u_toupper(letter.character) : u_tolower(letter.character);
    }
}

// What stands as high as its neighbours' strokes and has no gap below a dot is no i.
bool is_dotless(const PlacedLetter& letter, const std::optional<int>& low, const cv::Mat& drawn)
{
    constexpr double SURE = 0.9;
    if (letter.character != U'i' || letter.confidence >= SURE || !low || letter.begin >= letter.end)
        return false;
    const int top = top_of(letter, drawn);
    if (top >= *low)
        return false;
    cv::Mat stroke;
    cv::reduce(drawn(cv::Range(top, *low + 1), cv::Range(letter.begin, letter.end)), stroke, 1,
               cv::REDUCE_MAX);
    double faintest = 0, clearest = 0;
    cv::minMaxLoc(stroke, &faintest, &clearest);
    return faintest >= 0.95 * clearest;
}

// A plus has an upright stroke without gaps.
bool is_division(const PlacedLetter& letter, const cv::Mat& drawn)
{
    constexpr int CLEAR = 64;
    if (letter.character != U'+' || letter.end - letter.begin < 3)
        return false;
    const int third = (letter.end - letter.begin) / 3;
    cv::Mat stroke;
    cv::reduce(drawn.colRange(letter.begin + third, letter.end - third), stroke, 1, cv::REDUCE_MAX);
    int pieces = 0;
    for (int y = 0; y < stroke.rows; ++y)
        pieces += stroke.at<std::uint8_t>(y) >= CLEAR && (y == 0 || stroke.at<std::uint8_t>(y - 1) < CLEAR);
    return pieces == 3;
}

// The first ring of a percent sign may seem to be a digit, which has no room of its own.
void drop_rings(std::vector<PlacedLetter>& letters)
{
    for (std::size_t i = 1; i < letters.size(); ++i) {
        const PlacedLetter &ring = letters[i - 1], &sign = letters[i];
        if (sign.character == U'%' && u_isdigit(ring.character) && sign.begin <= ring.end &&
            4 * (ring.end - ring.begin) <= sign.end - sign.begin)
            letters.erase(letters.begin() + static_cast<std::ptrdiff_t>(i) - 1);
    }
}

// The letters beside one in its word; 0 at its ends.
struct Neighbours
{
    char32_t last = 0, next = 0, second_next = 0;
    bool begins = false; // after a blank, not after a sign
};

Neighbours neighbours(const std::vector<PlacedLetter>& letters, std::size_t i, int line_height)
{
    auto begins =
        [&](std::size_t place) { // a box may stand in front of a text, and its tick is read as a sign
            return letters[place].after_space ||
                   3 * (letters[place].begin - letters[place - 1].end) > line_height;
        };
    Neighbours found{.begins = i == 0 || begins(i)};
    if (i > 0 && !found.begins && u_isalnum(letters[i - 1].character))
        found.last = letters[i - 1].character;
    if (i + 1 < letters.size() && !begins(i + 1) && u_isalnum(letters[i + 1].character))
        found.next = letters[i + 1].character;
    if (found.next != 0 && i + 2 < letters.size() && !begins(i + 2) && u_isalnum(letters[i + 2].character))
        found.second_next = letters[i + 2].character;
    return found;
}

char32_t told_by_neighbours(char32_t letter, bool is_sure, const Neighbours& beside)
{
    constexpr std::u32string_view VOWELS = U"aeiouyáéěíóúůýäöü";
    auto [last, next, second_next, begins] = beside;
    if (letter == U'O' || letter == U'0') {
        if (u_isdigit(last) && (u_isdigit(next) || next == 0 || u_islower(next)))
            return U'0';
        if (u_isupper(last) && (u_isupper(next) || u_islower(next)))
            return U'O';
        if (!is_sure && last == 0 && u_islower(next) && u_islower(second_next)) // as in "Oct"
            return U'O';
    }
    if (letter == U'I' || letter == U'l' || letter == U'1') {
        if ((u_isdigit(last) && (u_isdigit(next) || next == 0)) || (last == 0 && u_isdigit(next)))
            return U'1';
        if (letter == U'1')
            return letter;
        if (u_isupper(last) && !u_islower(next) && !u_isdigit(next))
            return U'I';
        if (last != 0 && u_islower(next) && !u_isdigit(last))
            return U'l';
        if (begins && u_islower(next) && !is_one_of(next, VOWELS) && next != U'l')
            return U'I';
    }
    return letter;
}

// A cross in front of a caption, such as "Close", is higher than an x and has more room. In "xAxis" it is
// none.
bool is_cross(const std::vector<PlacedLetter>& letters, std::size_t i, const cv::Mat& drawn)
{
    if (i + 2 >= letters.size() || !is_one_of(letters[i].character, U"xX") ||
        !u_isupper(letters[i + 1].character) || !u_islower(letters[i + 2].character))
        return false;
    const std::optional<int> low = common_top(letters, drawn, LOW);
    return low && top_of(letters[i], drawn) < *low &&
           letters[i + 1].begin - letters[i].end > letters[i + 2].begin - letters[i + 1].end;
}

// The stroke between two digits that is no 1, and leans.
bool is_slash(const std::vector<PlacedLetter>& letters, std::size_t i, const cv::Mat& drawn)
{
    constexpr double SURE = 0.9;
    constexpr int CLEAR = 110;
    const PlacedLetter& letter = letters[i];
    if (!is_one_of(letter.character, U"Il|") || letter.confidence >= SURE || i == 0 ||
        i + 1 == letters.size() || !u_isdigit(letters[i - 1].character) ||
        !u_isdigit(letters[i + 1].character))
        return false;
    cv::Mat strokes;
    cv::connectedComponents(drawn >= CLEAR, strokes, 8, CV_32S);
    const int middle = std::clamp(static_cast<int>(letter.middle), 0, drawn.cols - 1);
    int stroke = 0;
    for (int y = drawn.rows / 3; y < drawn.rows && stroke == 0; ++y)
        stroke = strokes.at<int>(y, middle);
    if (stroke == 0)
        return false;
    auto middle_of = [&](int begin, int end) {
        const cv::Moments ink = cv::moments(strokes.rowRange(begin, end) == stroke, true);
        return ink.m00 > 0 ? ink.m10 / ink.m00 : 0;
    };
    const int third = drawn.rows / 3;
    return 10 * (middle_of(0, third) - middle_of(drawn.rows - third, drawn.rows)) >= drawn.rows;
}

std::optional<double> median(std::vector<double> values)
{
    if (values.empty())
        return {};
    auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
    std::ranges::nth_element(values, middle);
    return *middle;
}

// Whether the word in front of this one has digits and capitals.
bool is_behind_code(const std::vector<PlacedLetter>& letters, std::size_t begin)
{
    bool has_digit = false, has_capital = false;
    for (std::size_t i = begin; letters[begin].after_space && i-- > 0;) {
        has_digit |= u_isdigit(letters[i].character);
        has_capital |= u_isupper(letters[i].character);
        if (letters[i].after_space)
            break;
    }
    return has_digit && has_capital;
}

// In codes such as "KT01.917" or "SW1A 0AA" both may stand beside capitals and digits, but a zero is as wide
// as the digits, and takes as much room. An O is wider, also in "8 Oct", and about as wide as other capitals.
void tell_zeros(std::vector<PlacedLetter>& letters)
{
    constexpr double SURE = 0.98, SURE_IN_LONG_NUMBER = 0.995;
    constexpr std::size_t LONG_NUMBER = 8;
    std::vector<double> widths, capitals, steps;
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const int width = letters[i].end - letters[i].begin;
        if (is_one_of(letters[i].character, U"23456789"))
            widths.push_back(width);
        if (is_one_of(letters[i].character, U"ACDGHKNRUVXY"))
            capitals.push_back(width);
        if (i > 0 && u_isdigit(letters[i - 1].character) && u_isdigit(letters[i].character) &&
            !letters[i].after_space)
            steps.push_back(letters[i].middle - letters[i - 1].middle);
    }
    const std::optional<double> usual_width = median(widths), usual_step = median(steps),
                                usual_capital = median(capitals);
    const bool is_fixed_pitch = pitch_of({letters.begin(), letters.end()}).has_value();
    const double sure = widths.size() >= LONG_NUMBER ? SURE_IN_LONG_NUMBER : SURE;
    for (std::size_t i = 0; i + 1 < letters.size(); ++i) {
        PlacedLetter &letter = letters[i], &next = letters[i + 1];
        const double width = letter.end - letter.begin, step = next.middle - letter.middle;
        const bool begins = i == 0 || letter.after_space,
                   is_behind_number = i > 0 && letter.after_space && u_isdigit(letters[i - 1].character);
        if (letter.character == U'O' && !next.after_space) {
            const bool is_narrow = usual_width && 7 * width <= 9 * *usual_width,
                       takes_room_of_digit = usual_step && 100 * step <= 106 * *usual_step,
                       is_no_capital = !is_fixed_pitch && usual_capital && 100 * width <= 88 * *usual_capital;
            if ((usual_width && u_isdigit(next.character) && letter.confidence < sure &&
                 (is_narrow || takes_room_of_digit)) ||
                (u_isupper(next.character) && is_no_capital && is_behind_code(letters, i)))
                letter.character = U'0';
        } else if (usual_width && letter.character == U'0' && begins && i + 2 < letters.size() &&
                   u_islower(next.character) && u_islower(letters[i + 2].character) && !next.after_space &&
                   !letters[i + 2].after_space && (is_behind_number || 8 * width >= 9 * *usual_width)) {
            letter.character = U'O';
        }
    }
}

// What stands alone between the signs of a number, as in "11:13:45", is a part of it. "I-9" is none, and no
// more is the I in "5, I think".
void tell_parts_of_numbers(std::vector<PlacedLetter>& letters)
{
    constexpr std::u32string_view JOINING = U"/:.,'";
    auto at = [&](std::size_t i) { return i < letters.size() ? letters[i].character : 0; };
    auto has_room = [&](std::size_t i) { return i >= letters.size() || letters[i].after_space; };
    for (std::size_t begin = 0, end = 0; begin < letters.size(); begin = std::max(end, begin + 1)) {
        for (end = begin; is_one_of(at(end), U"Il|");)
            ++end;
        const bool follows = begin > 1 && !has_room(begin) && is_one_of(at(begin - 1), JOINING) &&
                             u_isdigit(at(begin - 2)) && !u_isalpha(at(end)),
                   precedes = !has_room(end) && is_one_of(at(end), JOINING) && !has_room(end + 1) &&
                              u_isdigit(at(end + 1)) &&
                              (begin == 0 || has_room(begin) || !u_isalnum(at(begin - 1)));
        if (follows || precedes)
            for (std::size_t i = begin; i < end; ++i)
                letters[i].character = U'1';
    }
}

}

void tell_look_alikes_apart(std::vector<PlacedLetter>& letters, const cv::Mat& drawn)
{
    constexpr double SURE = 0.9;
    drop_rings(letters);
    tell_by_height(letters, drawn);
    tell_zeros(letters);
    for (std::size_t i = 0; i < letters.size(); ++i)
        if (is_slash(letters, i, drawn))
            letters[i].character = U'/';
    tell_parts_of_numbers(letters);
    if (letters.size() == 1 && letters.front().character == U'l')
        letters.front().character = U'1';
    if (letters.size() > 1 && is_one_of(letters[0].character, U"l|") && letters[1].after_space &&
        u_islower(letters[1].character))
        letters[0].character = U'I'; // as in "I am"
    const std::optional<int> low = common_top(letters, drawn, LOW);
    for (PlacedLetter& letter : letters)
        if (is_dotless(letter, low, drawn))
            letter.character = U'l';
    for (std::size_t i = 0; i < letters.size(); ++i)
        letters[i].character = is_division(letters[i], drawn)
                                   ? U'÷'
                                   : told_by_neighbours(letters[i].character, letters[i].confidence >= SURE,
                                                        neighbours(letters, i, drawn.rows));
    for (std::size_t i = 0; i < letters.size(); ++i)
        if ((i == 0 || letters[i].after_space) && is_cross(letters, i, drawn))
            letters[i + 1].after_space = true;
}

}
