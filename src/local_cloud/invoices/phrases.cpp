#include "local_cloud/invoices/phrases.h"

#include "local_cloud/invoices/names.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr double ALIGNED = 0.12;   // so far apart may left edges be, in heights of a word
constexpr int LONG_WORD = 4;       // letters, enough to tell how wide they are
constexpr double SAME_WIDTH = 0.1; // so much may typewritten letters differ
constexpr double ONE_BLANK = 1.4;  // at most, between typewritten words, in widths of a letter
constexpr int LINES_NEARBY = 3;
constexpr double WIDEST_JUSTIFIED = 1.5;
constexpr int BLANKS_OF_LINE = 3; // so many others are as wide, but for two pixels
constexpr int SAME_BLANK = 2;
constexpr double WIDEST_IN_NUMBER = 0.9; // a gap between groups of digits, in heights of a word

std::string plain_form(const std::string& text)
{
    std::string plain = ascii_lower(to_ascii(text));
    auto is_kept = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); };
    auto first = std::ranges::find_if(plain, is_kept);
    auto last = std::find_if(plain.rbegin(), std::make_reverse_iterator(first), is_kept).base();
    return {first, last};
}

bool is_digits(std::string_view text)
{
    return !text.empty() && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

int letters_of(const std::string& text)
{
    return static_cast<int>(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

// The gaps between words whose letters are all as wide as a blank, as tills and old printers write them.
Gaps gaps_of(const std::vector<BoundBox>& words, Gaps gaps)
{
    std::vector<double> widths; // of a letter, in heights of its box
    for (const BoundBox& word : words)
        if (const int letters = letters_of(word.text); letters >= LONG_WORD && word.height() > 0)
            widths.push_back(static_cast<double>(word.width()) / letters / word.height());
    if (widths.empty())
        return gaps;
    const auto middle = widths.begin() + static_cast<std::ptrdiff_t>(widths.size() / 2);
    std::ranges::nth_element(widths, middle);
    const double width = *middle;
    const auto same = std::ranges::count_if(
        widths, [&](double other) { return std::abs(other - width) < SAME_WIDTH * width; });
    if (same * 10 >= std::ssize(widths) * 9)
        gaps.widest_blank = std::max(gaps.widest_blank, ONE_BLANK * width);
    return gaps;
}

// Typewriters part words by the width of a letter, which is wider than other blanks.
bool are_typewritten(const BoundBox& last, const BoundBox& word)
{
    if (last.text.empty() || word.text.empty())
        return false;
    const double one = 1.0 / letters_of(last.text), other = 1.0 / letters_of(word.text),
                 width = last.width() * one;
    return std::abs(width - word.width() * other) <= one + other && // but for whole pixels
           std::abs(word.x_min - last.x_max - width) <= SAME_WIDTH * width + 1;
}

// The same on a picture, where boxes end with the ink of their letters.
class Typewriter
{
public:
    explicit Typewriter(const std::vector<BoundBox>& words)
    {
        std::vector<const BoundBox*> long_words;
        for (const BoundBox& word : words)
            if (letters_of(word.text) >= LONG_WORD)
                long_words.push_back(&word);
        double best = 0, most = TYPED_WORDS * static_cast<double>(long_words.size());
        for (const BoundBox* one : long_words) {
            pitch_ = one->width() / (letters_of(one->text) - 2 * BARE);
            const auto typed = static_cast<double>(
                std::ranges::count_if(long_words, [&](const BoundBox* word) { return has_typed(*word); }));
            if (typed > most) {
                most = typed;
                best = pitch_;
            }
        }
        pitch_ = best;
    }

    bool has_typed(const BoundBox& word) const
    {
        const int letters = letters_of(word.text);
        const double more = word.width() - (letters - 2 * BARE) * pitch_, spare = 2 * BARE * pitch_ + 1;
        return pitch_ > 0 && more <= spare && (letters < LONG_WORD || more >= -spare);
    }
    // How many were typed between the two.
    int blanks(const BoundBox& left, const BoundBox& right) const
    {
        return static_cast<int>(std::lround((right.x_min - bare(right) - left.x_max - bare(left)) / pitch_));
    }

private:
    static constexpr double BARE = 0.15;       // of a letter, at each side of a word
    static constexpr double TYPED_WORDS = 0.6; // of all, where others were printed before

    double bare(const BoundBox& word) const // signs are thin
    {
        return letters_of(word.text) == 1 ? (pitch_ - word.width()) / 2 : BARE * pitch_;
    }

    double pitch_ = 0; // pixels from one letter to the next; 0 = all was printed
};

bool continues(const Phrase& phrase, const BoundBox& word, const Gaps& gaps, const Typewriter& typewriter)
{
    const BoundBox& last = phrase.words.back().box;
    int common = std::min(last.y_max, word.y_max) - std::max(last.y_min, word.y_min);
    int gap = word.x_min - last.x_max, height = std::max(last.height(), word.height());
    if (common * 2 <= std::min(last.height(), word.height()) || gap <= -height / 2)
        return false;
    if (typewriter.has_typed(last) && typewriter.has_typed(word))
        return typewriter.blanks(last, word) <= 1;
    return (gaps.are_exact && are_typewritten(last, word)) ||
           gap < height * (continues_number(phrase.words.back(), {word, {}}) ? WIDEST_IN_NUMBER
                                                                             : gaps.widest_blank);
}

// Letters that were set apart for emphasis are one word: "R e c h n u n g   N r."
std::vector<BoundBox> with_spaced_words(const std::vector<BoundBox>& words)
{
    constexpr double WIDEST = 1.5, NEXT_WORD = 1.7; // gaps, in heights of a letter and in others of the word
    constexpr std::size_t SHORTEST = 4;
    auto is_letter = [](const BoundBox& word) {
        return letters_of(word.text) == 1 && !plain_form(word.text).empty() && !is_digits(word.text);
    };
    std::vector<BoundBox> joined, letters, spaced_words;
    for (const BoundBox& word : words)
        (is_letter(word) ? letters : joined).push_back(word);
    std::ranges::sort(letters, {}, &BoundBox::x_min);
    while (!letters.empty()) {
        std::vector<BoundBox> spaced{letters.front()};
        letters.erase(letters.begin());
        for (auto next = letters.begin(); next != letters.end();) {
            const BoundBox& last = spaced.back();
            const int gap = next->x_min - last.x_max, height = std::max(last.height(), next->height());
            const bool in_row = next->center_point().y > last.y_min && next->center_point().y < last.y_max;
            const int usual = spaced.size() > 1 ? last.x_min - spaced[spaced.size() - 2].x_max : gap;
            if (!in_row) {
                ++next;
                continue;
            }
            if (gap < 0 || gap > WIDEST * height || gap > NEXT_WORD * usual + 1)
                break;
            spaced.push_back(*next);
            next = letters.erase(next);
        }
        if (spaced.size() < SHORTEST) {
            joined.insert(joined.end(), spaced.begin(), spaced.end());
            continue;
        }
        BoundBox& word = spaced_words.emplace_back(spaced.front());
        for (std::size_t i = 1; i < spaced.size(); ++i) {
            word.text += spaced[i].text;
            static_cast<Area&>(word) = Area(word.x_min, std::min(word.y_min, spaced[i].y_min),
                                            spaced[i].x_max, std::max(word.y_max, spaced[i].y_max));
        }
    }
    for (BoundBox& word : spaced_words) { // with the wide blank behind it
        for (const BoundBox& next : spaced_words)
            if (const int gap = next.x_min - word.x_max;
                gap > 0 && gap < 2 * word.width() / letters_of(word.text) &&
                std::abs(next.y_min - word.y_min) < word.height() / 4)
                word.x_max = next.x_min - word.height() / 2;
        joined.push_back(word);
    }
    return joined;
}

// Signs are words of their own, but belong to what they touch: "2026-17".
bool touch(const Phrase::Word& left, const Phrase::Word& right, const Gaps& gaps,
           const Typewriter& typewriter)
{
    if (!left.plain.empty() && !right.plain.empty())
        return false;
    if (typewriter.has_typed(left.box) && typewriter.has_typed(right.box))
        return typewriter.blanks(left.box, right.box) < 1;
    const double beside_digit = is_digits(left.plain) || is_digits(right.plain) ? 1.4 : 1; // a "1" is narrow
    return right.box.x_min - left.box.x_max < right.box.height() * gaps.no_blank * beside_digit;
}

// Letters that were moved together for the eye reach into each other, which parts a word: "VA" and "T".
bool is_rest_of_word(const Phrase::Word& last, const Phrase::Word& word)
{
    auto is_letters = [](const std::string& text) {
        return !text.empty() && std::ranges::all_of(text, [](char c) { return c >= 'a' && c <= 'z'; });
    };
    return word.box.x_min < last.box.x_max && word.box.x_min > last.box.x_min && is_letters(last.plain) &&
           is_letters(word.plain);
}

// Two columns may stand so close that only the lines around tell where the second one begins.
bool begins_column(const Phrase::Word& word, const std::vector<Phrase>& phrases)
{
    int height = word.box.height();
    auto begins_there_too = [&](const Phrase& phrase) {
        const BoundBox& first = phrase.words.front().box;
        int distance = std::abs(first.center_point().y - word.box.center_point().y);
        return std::abs(first.x_min - word.box.x_min) <= height * ALIGNED && distance > height / 2 &&
               distance < height * LINES_NEARBY;
    };
    // No column has text across its edge, as lines of a typewriter do.
    auto crosses = [&](const Phrase& phrase) {
        const double distance = std::abs(phrase.area.center_point().y - word.box.center_point().y);
        return distance > height / 2 && distance < 1.8 * height &&
               std::ranges::any_of(phrase.words, [&](const Phrase::Word& other) {
                   return other.box.x_min < word.box.x_min - height * ALIGNED &&
                          other.box.x_max > word.box.x_min + height / 2;
               });
    };
    return !word.plain.empty() && std::ranges::count_if(phrases, begins_there_too) >= 2 &&
           std::ranges::none_of(phrases, crosses);
}

// "Invoice number Invoice date" above "4711" and "3 May 2026", which begin where its words do.
bool heads_column(const Phrase& phrase, std::size_t word, const std::vector<Phrase>& phrases)
{
    auto has_digits = [](const Phrase& text) {
        return std::ranges::any_of(text.text(), [](char c) { return c >= '0' && c <= '9'; });
    };
    const int height = phrase.words[word].box.height();
    auto stands_below = [&](const Phrase& value, const Phrase::Word& head) {
        const int distance = value.area.center_point().y - head.box.center_point().y;
        return std::abs(value.area.x_min - head.box.x_min) <= height * ALIGNED && distance > height / 2 &&
               distance < height * LINES_NEARBY && has_digits(value);
    };
    auto parts_company = [&] { // "a part of Muster Timber Limited"
        Phrase left = phrase;
        const Phrase right = left.cut_off(word);
        return has_legal_form(right.text()) && !has_legal_form(left.text());
    };
    return !phrase.words[word].plain.empty() && !has_digits(phrase) &&
           std::ranges::any_of(phrases,
                               [&](const Phrase& value) {
                                   return stands_below(value, phrase.words[word]) &&
                                          std::ranges::any_of(phrases, [&](const Phrase& first) {
                                              return stands_below(first, phrase.words.front()) &&
                                                     first.area.x_max < value.area.x_min &&
                                                     std::abs(first.area.y_min - value.area.y_min) <=
                                                         height * ALIGNED;
                                          });
                               }) &&
           !parts_company();
}

// Such as the "059" of "1.059,10", below which amounts without thousands may begin.
bool is_inside_number(const Phrase& phrase, std::size_t word)
{
    return word >= 2 && phrase.words[word].touches_last && phrase.words[word - 1].touches_last &&
           is_digits(phrase.words[word].box.text) && is_digits(phrase.words[word - 2].box.text);
}

// Such as the "50" of "-50", below which amounts without a sign may begin, and the "2026" of "INV/2026".
bool follows_its_sign(const Phrase& phrase, std::size_t word)
{
    static const std::vector<std::string_view> SIGNS{"/", "-", "\u2212", "\u2013",
                                                     "+", "$", "\u20ac", "\u00a3"};
    return phrase.words[word].touches_last && is_digits(phrase.words[word].plain.substr(0, 1)) &&
           std::ranges::count(SIGNS, phrase.words[word - 1].box.text) > 0;
}

// "Muster & Sons Limited" is one text, whatever begins below its words.
bool goes_on(const Phrase& phrase, std::size_t word)
{
    static const Regex OPEN(R"(^(?:&|und|and|of|der|des|von|für|for)$)"),
        END(R"(^(?:GmbH|mbH|mbB|KG|OHG|Ltd|LTD|Limited|LIMITED|LLP|LLC|Inc|PLC|plc)$)");
    return OPEN.find(phrase.words[word - 1].box.text) || END.find(phrase.words[word].box.text);
}

std::vector<Phrase> split_at_columns(const std::vector<Phrase>& phrases)
{
    std::vector<Phrase> split;
    for (Phrase rest : phrases) {
        for (std::size_t i = 1; i < rest.words.size(); ++i)
            if (!continues_number(rest.words[i - 1], rest.words[i]) && !is_inside_number(rest, i) &&
                !follows_its_sign(rest, i) && !goes_on(rest, i) &&
                (begins_column(rest.words[i], phrases) || heads_column(rest, i, phrases))) {
                Phrase next = rest.cut_off(i);
                split.push_back(std::exchange(rest, std::move(next)));
                i = 0;
            }
        split.push_back(std::move(rest));
    }
    return split;
}

// The frames of old programs are made of letters, and dots lead from a label to its value.
std::vector<Phrase> without_drawn_lines(const std::vector<Phrase>& phrases)
{
    constexpr std::size_t SHORTEST = 4;
    auto is_of_frame = [](const std::string& text) { // U+2500 to U+257F
        return text.size() >= 3 && text[0] == '\xE2' && (text[1] == '\x94' || text[1] == '\x95');
    };
    std::vector<Phrase> texts;
    for (Phrase rest : phrases)
        while (!rest.words.empty()) {
            std::size_t begin = 0, end = 0; // of the first line in it
            for (; begin < rest.words.size(); begin = end) {
                const std::string& sign = rest.words[begin].box.text;
                for (end = begin + 1; end < rest.words.size() && rest.words[end].box.text == sign;)
                    ++end;
                if (is_of_frame(sign) || (rest.words[begin].plain.empty() && end - begin >= SHORTEST))
                    break;
            }
            Phrase next = end < rest.words.size() ? rest.cut_off(end) : Phrase{.page = rest.page};
            if (begin == 0) {
                rest = std::move(next);
                continue;
            }
            if (begin < rest.words.size())
                rest.cut_off(begin);
            texts.push_back(std::exchange(rest, std::move(next)));
        }
    return texts;
}

// A scan may show pieces of the rule behind a column of amounts: "17,80 !"
void leave_out_rule(Phrase& phrase)
{
    static const Regex PIECE(R"(^[!'’|.:;,iIl1]$)"), AMOUNT(R"(^\W*[\d ,.]*\d[,.]\d\d$)");
    const std::size_t last = phrase.words.size() - 1;
    if (last < 3 || phrase.words[last].touches_last || !PIECE.find(phrase.words[last].box.text))
        return;
    Phrase amount = phrase;
    amount.cut_off(last);
    if (AMOUNT.find(amount.text()))
        phrase = std::move(amount);
}

// Justified lines have wide blanks, but all of one width.
std::vector<Phrase> with_justified_lines(const std::vector<Phrase>& phrases)
{
    auto in_row = [](const Phrase& a, const Phrase& b) {
        return std::abs(a.area.center_point().y - b.area.center_point().y) < ALIGNED * a.area.height();
    };
    std::vector<Phrase> joined;
    for (const Phrase& phrase : phrases) {
        const int height = phrase.area.height();
        const Phrase* last = joined.empty() ? nullptr : &joined.back();
        const int gap = last ? phrase.area.x_min - last->area.x_max : -1;
        int same = 0;
        if (last && in_row(*last, phrase) && gap > 0 && gap < WIDEST_JUSTIFIED * height)
            for (const Phrase& other : phrases)
                if (in_row(other, phrase)) {
                    for (std::size_t i = 1; i < other.words.size(); ++i)
                        same += !other.words[i].touches_last &&
                                std::abs(other.words[i].box.x_min - other.words[i - 1].box.x_max - gap) <=
                                    SAME_BLANK;
                    for (const Phrase& next : phrases)
                        same += &next != &phrase && in_row(next, phrase) &&
                                std::abs(next.area.x_min - other.area.x_max - gap) <= SAME_BLANK;
                }
        if (same < BLANKS_OF_LINE) {
            joined.push_back(phrase);
            continue;
        }
        joined.back().words.insert(joined.back().words.end(), phrase.words.begin(), phrase.words.end());
        joined.back().area = joined.back().area_from(0);
    }
    return joined;
}

}

bool continues_number(const Phrase::Word& last, const Phrase::Word& word)
{
    return !last.touches_last && is_digits(last.box.text) && last.box.text.size() <= 3 &&
           is_digits(word.box.text) && word.box.text.size() == 3;
}

std::string Phrase::text(std::size_t from) const
{
    std::string text;
    for (std::size_t i = from; i < words.size(); ++i)
        text += (i == from || words[i].touches_last ? "" : " ") + words[i].box.text;
    return text;
}

Area Phrase::area_from(std::size_t from) const
{
    Area whole = words.at(from).box;
    for (std::size_t i = from; i < words.size(); ++i) {
        const BoundBox& box = words[i].box;
        whole = Area(std::min(whole.x_min, box.x_min), std::min(whole.y_min, box.y_min),
                     std::max(whole.x_max, box.x_max), std::max(whole.y_max, box.y_max));
    }
    return whole;
}

Phrase Phrase::cut_off(std::size_t from)
{
    auto first = words.begin() + static_cast<std::ptrdiff_t>(from);
    Phrase rest{.words = {first, words.end()}, .page = page};
    words.erase(first, words.end());
    area = area_from(0);
    rest.area = rest.area_from(0);
    return rest;
}

std::vector<Phrase> phrases_of(const std::vector<BoundBox>& words, int page, const Gaps& usual)
{
    const Gaps gaps = usual.are_exact ? gaps_of(words, usual) : usual;
    const Typewriter typewriter(gaps.are_exact ? std::vector<BoundBox>() : words);
    std::vector<Phrase> phrases;
    for (const BoundBox& word : in_reading_order(with_spaced_words(words))) {
        auto phrase = std::find_if(phrases.rbegin(), phrases.rend(),
                                   [&](const Phrase& p) { return continues(p, word, gaps, typewriter); });
        Phrase& target = phrase != phrases.rend() ? *phrase : phrases.emplace_back(Phrase{.page = page});
        Phrase::Word next{word, plain_form(word.text)};
        if (gaps.are_exact && !target.words.empty() && is_rest_of_word(target.words.back(), next)) {
            Phrase::Word& whole = target.words.back();
            whole.box.text += word.text;
            whole.box.x_max = std::max(whole.box.x_max, word.x_max);
            whole.plain = plain_form(whole.box.text);
            target.area = target.area_from(0);
            continue;
        }
        if (!target.words.empty())
            next.touches_last = touch(target.words.back(), next, gaps, typewriter);
        target.words.push_back(std::move(next));
        target.area = target.area_from(0);
    }
    phrases = without_drawn_lines(phrases);
    if (!gaps.are_exact)
        std::ranges::for_each(phrases, leave_out_rule);
    return split_at_columns(gaps.are_exact ? with_justified_lines(phrases) : phrases);
}

}
