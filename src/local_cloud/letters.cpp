#include "local_cloud/letters.h"

#include "local_cloud/boxes.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <opencv2/imgproc.hpp>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

struct RoughPlace // columns of the screen
{
    double left, right;
    double middle() const { return (left + right) / 2; }
};

bool is_alphanumeric(const std::string& letter)
{
    std::u32string text = to_code_points(letter);
    return !text.empty() && u_isalnum(text.front());
}

std::vector<bool> inked_columns(const cv::Mat& mask)
{
    cv::Mat columns;
    cv::reduce(mask, columns, 0, cv::REDUCE_MAX);
    return {columns.begin<std::uint8_t>(), columns.end<std::uint8_t>()};
}

struct Gap
{
    int begin, end; // columns of the line
    int width() const { return end - begin; }
};

// The widest gap between two letters. The recogniser knows their places only roughly.
Gap gap_between(const RoughPlace& a, const RoughPlace& b, const std::vector<bool>& inked, int left)
{
    int from = std::max(0, static_cast<int>(a.middle()) - left);
    int to = std::min<int>(inked.size(), static_cast<int>(std::ceil(b.middle())) - left);
    int between = std::clamp<int>(std::lround((a.right + b.left) / 2) - left, 1, inked.size() - 1);
    Gap widest{between, between};
    for (int x = from; x < to; ++x) {
        int begin = x;
        while (x < to && !inked[x])
            ++x;
        if (x - begin > widest.width())
            widest = {begin, x};
    }
    return widest;
}

// What is drawn of a letter; nothing when its place is not known.
cv::Mat piece(const PlacedLetter& letter, const cv::Mat& line)
{
    constexpr int FAINT = 60;
    if (letter.left >= letter.right)
        return {};
    cv::Mat part = line.colRange(letter.left, letter.right);
    return part(cv::boundingRect(part > FAINT));
}

char32_t first_character(const PlacedLetter& letter)
{
    return to_code_points(letter.text).front();
}

// The digits and letters that a letter can be mistaken for.
std::u32string look_alikes(char32_t letter)
{
    constexpr std::pair<char32_t, std::u32string_view> DIGITS[] = {
        {U'0', U"O"}, {U'1', U"lI"}, {U'2', U"Z"}, {U'5', U"S"}, {U'8', U"B"}};
    for (auto [digit, letters] : DIGITS)
        if (letter == digit)
            return std::u32string(letters);
        else if (letters.find(letter) != letters.npos)
            return {digit};
    return {};
}

// Those that may be a digit, or digits that may be a letter. Words without digits are rarely misread, and
// often in another font than the rest of the line.
std::vector<int> doubtful_letters(const std::vector<PlacedLetter>& letters)
{
    std::vector<int> doubtful;
    for (int begin = 0, end = 0; begin < static_cast<int>(letters.size()); begin = end) {
        for (end = begin + 1; end < static_cast<int>(letters.size()) && letters[end].joins_the_last;)
            ++end;
        auto is_in_number = [&](int i) { // a digit beside another one
            return is_digit(letters[i]) &&
                   ((i > begin && is_digit(letters[i - 1])) || (i + 1 < end && is_digit(letters[i + 1])));
        };
        bool is_pair = end - begin == 2; // such as A5
        bool has_digit = std::any_of(letters.begin() + begin, letters.begin() + end, is_digit);
        for (int i = begin; i < end; ++i)
            if ((is_pair || (has_digit && !letters[i].certainly)) && !is_in_number(i) &&
                !look_alikes(first_character(letters[i])).empty())
                doubtful.push_back(i);
    }
    return doubtful;
}

}

bool is_digit(const PlacedLetter& letter)
{
    return letter.text.size() == 1 && letter.text[0] >= '0' && letter.text[0] <= '9';
}

std::vector<PlacedLetter> place_letters(const Reading& reading, const LinePicture& picture,
                                        const TextLine& line, const cv::Mat& mask)
{
    std::vector<PlacedLetter> letters;
    std::vector<RoughPlace> places;
    for (const ReadWord& word : reading.words)
        for (std::size_t i = 0; i < word.letters.size(); ++i) {
            const Letter& letter = word.letters[i];
            bool joins = i > 0 && is_alphanumeric(letter.text) && is_alphanumeric(word.letters[i - 1].text);
            letters.push_back({.text = letter.text,
                               .confidence = word.confidence,
                               .after_space = i == 0,
                               .joins_the_last = joins,
                               .certainly = word.known});
            places.push_back({picture.column_on_screen(letter.left), picture.column_on_screen(letter.right)});
        }
    std::vector<bool> inked = inked_columns(mask);
    // The recogniser stretches a letter that stands before a space over the one behind it. Then it knows the
    // places of the letters before that one badly too, but it knows that they are one word.
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (RoughPlace& place = places[i - 1]; place.right > places[i].left) {
            place.right = std::min(place.right, place.left + line.box.height);
            letters[i - 1].certainly = true;
        }
    for (std::size_t i = 1; i < letters.size(); ++i) {
        Gap gap = gap_between(places[i - 1], places[i], inked, line.box.x);
        letters[i - 1].right = gap.begin;
        letters[i].left = gap.end;
    }
    if (letters.empty())
        return letters;
    letters.back().right = line.box.width;
    // The recogniser guesses where dots stand, but most of them have their own columns.
    const int widest_dot = std::max(3, line.box.height / 4);
    for (std::size_t i = letters.size() - 1; i > 0 && letters[i].text == "."; --i) {
        int left = letters[i].right;
        while (left > 1 && inked[left - 1])
            --left;
        if (letters[i].right - left > widest_dot)
            break; // it touches the letter before it
        letters[i].left = left;
        while (left > 1 && !inked[left - 1])
            --left;
        letters[i - 1].right = left;
    }
    return letters;
}

std::vector<double> likenesses(const std::vector<PlacedLetter>& letters, const cv::Mat& drawn,
                               const GlyphBook& book)
{
    std::vector<double> found;
    for (const PlacedLetter& letter : letters) {
        cv::Mat seen = piece(letter, drawn);
        found.push_back(seen.empty() ? 0 : book.letter(seen, first_character(letter)));
    }
    return found;
}

void tell_digits_from_letters(std::vector<PlacedLetter>& letters, const cv::Mat& drawn, const GlyphBook& book)
{
    constexpr double CLEARLY = 0.05;
    const std::vector<int> doubtful = doubtful_letters(letters);
    if (doubtful.empty())
        return;

    std::vector<double> fonts;
    for (const PlacedLetter& letter : letters)
        if (cv::Mat seen = piece(letter, drawn); !seen.empty()) {
            std::vector<double> alike = book.letter_by_font(seen, first_character(letter));
            fonts.resize(alike.size());
            std::ranges::transform(fonts, alike, fonts.begin(), std::plus());
        }
    std::size_t font = std::ranges::max_element(fonts) - fonts.begin();
    for (int i : doubtful) {
        cv::Mat seen = piece(letters[i], drawn);
        if (seen.empty())
            continue;
        char32_t read = first_character(letters[i]);
        double best = std::max(GlyphBook::ALIKE, book.letter_by_font(seen, read)[font] + CLEARLY);
        for (char32_t other : look_alikes(read))
            if (double alike = book.letter_by_font(seen, other)[font]; alike > best) {
                best = alike;
                letters[i].text = static_cast<char>(other);
            }
    }
}

}
