#include "local_cloud/texts/texts.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/texts/access_keys.h"
#include "local_cloud/texts/badges.h"
#include "local_cloud/texts/cursors.h"
#include "local_cloud/texts/line_picture.h"
#include "local_cloud/texts/pitch.h"
#include "local_cloud/texts/points.h"
#include "local_cloud/texts/selections.h"
#include "local_cloud/texts/unread.h"
#include "local_cloud/texts/words.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <limits>
#include <string_view>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

// Icons look like no letter, or only faintly, or like a sign that is larger than those of texts. One or two
// dots alone may be anything.
bool is_text(const std::vector<Letter>& letters, const cv::Mat& drawn, double scale)
{
    constexpr double SURE = 0.6, VERY_SURE = 0.95;
    constexpr double LEAST_ICON = 15, ICON_TO_TEXT = 11; // pixels on any display, and on an ordinary one
    constexpr std::u32string_view DOTS = U".·•", ICONS = U"+xX<>«»‹›←→↑↓=*/\\|^~";
    double sum = 0;
    std::size_t signs = 0; // the sides of small frames look like them
    for (const Letter& letter : letters) {
        sum += letter.confidence;
        signs += !u_isalnum(letter.character);
    }
    bool is_doubtful = letters.size() > 1 && 2 * signs > letters.size();
    if (letters.empty() || sum < (is_doubtful ? VERY_SURE : SURE) * letters.size())
        return false;
    auto is_dot = [&](const Letter& letter) { return DOTS.find(letter.character) != DOTS.npos; };
    if (letters.size() > 1)
        return letters.size() > 2 || !std::ranges::all_of(letters, is_dot);
    const Letter& only = letters.front();
    if (u_isalnum(only.character) && 2 * drawn.cols > 3 * drawn.rows)
        return false; // no letter is so wide
    if (std::max(drawn.cols, drawn.rows) >= std::max(LEAST_ICON, ICON_TO_TEXT * scale))
        return only.confidence >= VERY_SURE && ICONS.find(only.character) == ICONS.npos;
    return !is_dot(only);
}

// An icon beside a text may look like a plus or an x, but it is higher than the letters. In "<-" it stands
// beside none.
void drop_icons(std::vector<Finding>& words, const TextLine& line, const Ink& ink)
{
    constexpr std::string_view SIGNS = "+xX<>=*";
    auto height = [&](const Finding& word) {
        int highest = 0;
        for (int blot : line.blots)
            if (2 * common_width(ink.blots[blot].box, word.box) > ink.blots[blot].box.width)
                highest = std::max(highest, ink.blots[blot].box.height);
        return highest;
    };
    auto is_icon = [&](const Finding& word, const Finding& beside) {
        const int letters = height(beside); // nothing where they touch the sign
        return word.text.size() == 1 && SIGNS.find(word.text) != SIGNS.npos && letters > 0 &&
               u_isalnum(to_code_points(beside.text).front()) && 2 * height(word) >= 3 * letters;
    };
    // The tip of the arrow of a button that opens a menu. A full stop stands close to its word.
    for (std::size_t i = words.size(); i-- > 1;) {
        const cv::Rect &dot = words[i].box, &word = words[i - 1].box;
        const bool has_room = i + 1 == words.size() || 2 * (words[i + 1].box.x - right(dot)) > dot.height;
        if (words[i].text == "." && u_isalnum(to_code_points(words[i - 1].text).back()) && has_room &&
            5 * (dot.x - right(word)) > 2 * dot.height)
            words.erase(words.begin() + static_cast<std::ptrdiff_t>(i));
    }
    if (words.size() > 1 && is_icon(words.front(), words[1]))
        words.erase(words.begin());
    if (words.size() > 1 && is_icon(words.back(), words[words.size() - 2]))
        words.pop_back();
}

// An arrow or a cross is a text in one program and an icon in another, and looks the same.
std::optional<IconCategory> icon_like(const std::vector<Finding>& words)
{
    if (words.size() != 1)
        return {};
    for (auto [sign, category] : {std::pair("›", IconCategory::V_FORWARD),
                                  {">", IconCategory::V_FORWARD},
                                  {"‹", IconCategory::V_BACKWARD},
                                  {"<", IconCategory::V_BACKWARD},
                                  {"x", IconCategory::X},
                                  {"+", IconCategory::PLUS},
                                  {"→", IconCategory::ARROW_FORWARD},
                                  {"←", IconCategory::ARROW_BACKWARD},
                                  {"↑", IconCategory::ARROW_UPWARD},
                                  {"↓", IconCategory::ARROW_DOWNWARD}})
        if (words.front().text == sign)
            return category;
    return {};
}

// The line without the icons beside its words.
TextLine line_of(const std::vector<Finding>& words, const TextLine& line, const Ink& ink)
{
    TextLine text{.ground = line.ground};
    for (int blot : line.blots) {
        const cv::Rect& box = ink.blots[blot].box;
        int common = 0;
        for (const Finding& word : words)
            common += std::max(0, common_width(box, word.box));
        if (2 * common < box.width)
            continue;
        text.box |= box;
        text.blots.push_back(blot);
    }
    return text;
}

// The rows of a selection in which its text stands, when icons on it are higher.
std::optional<DrawnLine> without_icons(const std::vector<Finding>& words, const DrawnLine& selection,
                                       const Ink& ink)
{
    const cv::Rect& whole = selection.line.box;
    TextLine text = line_of(words, selection.line, ink);
    text.box = cv::Rect(whole.x, text.box.y, whole.width, text.box.height) & whole;
    if (text.box.empty() || text.box.height == whole.height)
        return {};
    cv::Mat drawn = selection.drawn.rowRange(text.box.y - whole.y, bottom(text.box) - whole.y).clone();
    return DrawnLine{std::move(text), std::move(drawn)};
}

// The only letter of a line that is much wider, because of a radio button or an icon beside it; nothing when
// there is no such thing.
TextLine lone_letter(const Letter& letter, const TextLine& line, const Ink& ink)
{
    const int middle = line.box.x + cvRound(letter.middle);
    auto blot = std::ranges::find_if(line.blots, [&](int blot) {
        const cv::Rect& box = ink.blots[blot].box;
        return box.x - 1 <= middle && middle <= right(box);
    });
    if (blot == line.blots.end() || 2 * ink.blots[*blot].box.width > line.box.width)
        return {};
    TextLine text{.ground = line.ground};
    for (int other : line.blots)
        if (common_width(ink.blots[other].box, ink.blots[*blot].box) > 0) {
            text.box |= ink.blots[other].box;
            text.blots.push_back(other);
        }
    return text;
}

std::vector<std::vector<Letter>> read(LineReader& reader, std::vector<DrawnLine>& lines)
{
    std::vector<cv::Mat> pictures;
    for (DrawnLine& line : lines) {
        erase_access_keys(line);
        pictures.push_back(line.drawn);
    }
    return reader.read(pictures);
}

double display_scale(const std::vector<DrawnLine>& lines, const std::vector<std::vector<Letter>>& letters)
{
    constexpr int COMMON_HEIGHT = 12; // of lines, without the space between them
    std::vector<int> heights;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const cv::Rect& box = lines[i].line.box;
        if (letters[i].size() > 1 && box.width > 2 * box.height) // unlike icons
            heights.push_back(box.height);
    }
    if (heights.size() < 3)
        return 1;
    auto middle = heights.begin() + heights.size() / 2;
    std::ranges::nth_element(heights, middle);
    return std::clamp(double(*middle) / COMMON_HEIGHT, 1.0, 3.0);
}

// The words of each line.
std::vector<std::vector<Finding>> words_on(const std::vector<DrawnLine>& lines,
                                           const std::vector<std::vector<Letter>>& letters, double scale)
{
    std::vector<std::vector<Finding>> words(lines.size());
    for (std::size_t i = 0; i < lines.size(); ++i)
        if (is_text(letters[i], lines[i].drawn, scale))
            words[i] = words_of(letters[i], lines[i].line, lines[i].drawn);
    return words;
}

struct ReadLine
{
    TextLine line;
    std::vector<Finding> words;
};

// Reads numbers again together with the digits beside them that belong to no text. What is still no part of
// them takes the whole number away: better none than a half.
void complete_numbers(std::vector<ReadLine>& lines, const cv::Mat& picture, const FlatAreas& flat,
                      const Ink& ink, LineReader& reader, double scale)
{
    std::vector<bool> is_read(ink.blots.size());
    for (const ReadLine& line : lines)
        for (int blot : line.line.blots)
            is_read[blot] = true;
    for (ReadLine& line : lines)
        for (std::vector<int> more; !(more = unread_digits(line.line, line.words, ink, is_read)).empty();) {
            TextLine whole = line.line;
            for (int blot : more) {
                whole.blots.push_back(blot);
                is_read[blot] = true;
            }
            for (int blot : whole.blots) // those of a selection may reach beyond its box
                whole.box |= ink.blots[blot].box;
            const DrawnLine drawn = draw_line(picture, flat, ink, whole);
            const std::vector<Letter> letters = reader.read({drawn.drawn}).front();
            std::size_t known = 0;
            for (const Finding& word : line.words)
                known += to_code_points(word.text).size();
            line.line = whole;
            if (letters.size() > known && is_text(letters, drawn.drawn, scale))
                line.words = words_of(letters, drawn.line, drawn.drawn);
            else
                std::erase_if(line.words, [](const Finding& word) {
                    return u_isdigit(to_code_points(word.text).front());
                });
        }
}

}

Texts find_texts(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink, LineReader& reader,
                 std::vector<bool>& taken)
{
    std::vector<bool> no_letters = taken;
    auto exclude = [&](const std::vector<DrawnLine>& lines) {
        for (const DrawnLine& line : lines)
            for (int blot : line.line.blots)
                no_letters[blot] = true;
    };
    std::vector<DrawnLine> drawn = find_selections(picture, flat, ink);
    exclude(drawn);
    const std::size_t selections = drawn.size();
    std::vector<DrawnLine> badges = find_badges(picture, flat, ink, no_letters);
    exclude(badges);
    std::ranges::move(badges, std::back_inserter(drawn));
    const std::size_t signs = drawn.size();
    for (const TextLine& line : find_text_lines(ink, no_letters))
        drawn.push_back(draw_line(picture, flat, ink, line));

    std::vector<std::vector<Letter>> letters = read(reader, drawn);
    Texts found{.scale = display_scale(drawn, letters)};
    const double icon_scale =
        flat.is_paper ? std::numeric_limits<double>::infinity() : found.scale; // a lone digit is none there
    std::vector<DrawnLine> whole;
    std::vector<DividedLine> divided = take_divided_lines(drawn, letters, signs, ink);
    for (DividedLine& line : divided)
        whole.push_back(draw_line(picture, flat, ink, std::move(line.line)));
    std::vector<std::vector<Letter>> at_once = read(reader, whole);
    for (std::size_t i = 0; i < divided.size(); ++i) // nothing that a part had told may be lost
        letters.push_back(
            std::move(at_once[i].size() < divided[i].letters.size() ? divided[i].letters : at_once[i]));
    std::ranges::move(whole, std::back_inserter(drawn));
    take_out_cursors(drawn, letters, ink, reader);
    for (std::size_t i = 0; i < drawn.size(); ++i)
        letters[i] = without_halves(with_points(std::move(letters[i]), drawn[i].drawn), drawn[i].drawn);
    std::vector<ReadLine> kept;
    auto keep = [&](std::vector<Finding> words, const TextLine& line) {
        kept.push_back({line, std::move(words)});
        for (int blot : line.blots)
            taken[blot] = true;
    };
    std::vector<DrawnLine> narrowed; // lines without the icons beside them, which had made them higher
    std::vector<std::vector<Finding>> words = words_on(drawn, letters, icon_scale);
    for (std::size_t i = 0; i < drawn.size(); ++i) {
        const TextLine& line = drawn[i].line;
        if (i < signs) {
            auto text = i < selections ? without_icons(words[i], drawn[i], ink) : std::nullopt;
            if (text)
                narrowed.push_back(*std::move(text));
            else if (!words[i].empty())
                keep(words[i], i < selections ? line_of(words[i], line, ink) : line);
            continue;
        }
        if (words[i].empty() && letters[i].size() == 1) {
            if (TextLine text = lone_letter(letters[i].front(), line, ink); !text.blots.empty())
                narrowed.push_back(draw_line(picture, flat, ink, std::move(text)));
            continue;
        }
        drop_icons(words[i], line, ink);
        TextLine text = line_of(words[i], line, ink);
        if (text.blots.empty())
            continue;
        if (text.box.height >= line.box.height)
            keep(words[i], text);
        else
            narrowed.push_back(draw_line(picture, flat, ink, std::move(text)));
    }
    letters = read(reader, narrowed); // which may become lower
    words = words_on(narrowed, letters, icon_scale);
    for (std::size_t i = 0; i < narrowed.size(); ++i)
        if (!words[i].empty())
            keep(words[i], narrowed[i].line);
    complete_numbers(kept, picture, flat, ink, reader, found.scale);
    for (const ReadLine& line : kept) {
        found.words.insert(found.words.end(), line.words.begin(), line.words.end());
        if (auto category = icon_like(line.words))
            found.icons.push_back({.label = TarvikCoreElementLabels::ICON_ELEMENT,
                                   .box = line.words.front().box,
                                   .score = line.words.front().score,
                                   .icon = *category});
        for (int blot : line.line.blots)
            taken[blot] = true;
    }
    return found;
}

}
