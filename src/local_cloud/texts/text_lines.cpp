#include "local_cloud/texts/text_lines.h"

#include <algorithm>
#include <optional>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_LETTER_HEIGHT = 5;
constexpr int GREATEST_LETTER_HEIGHT = 120;

// Large and hollow, as the borders of buttons are that touch each other.
bool is_outline(const Blot& blot)
{
    constexpr int LEAST_HEIGHT = 32;
    return blot.box.height >= LEAST_HEIGHT && 6 * blot.size < blot.box.area();
}

// Whether b can follow a in a text. Letters of one height share more than half of it, unlike a text and a
// sign that stands between it and the next line.
bool neighbours(const Blot& a, const Blot& b)
{
    int lower = std::min(a.box.height, b.box.height), higher = std::max(a.box.height, b.box.height);
    int common = common_height(a.box, b.box);
    bool is_like_letter = 4 * lower < 3 * higher || 9 * common >= 5 * lower;
    return a.ground == b.ground && b.box.x - right(a.box) <= higher && 9 * lower >= 4 * higher &&
           2 * common >= lower && is_like_letter;
}

// How far a dot, an accent, a comma or a dash is above or below the line that it may belong to; nothing when
// it is something else.
std::optional<int> distance_of_mark(const TextLine& mark, const TextLine& line)
{
    const int height = line.box.height;
    int above = line.box.y - bottom(mark.box), below = mark.box.y - bottom(line.box);
    int distance = std::max({0, above, below});
    bool is_small = mark.blots.size() <= 3 && (mark.blots.size() == 1 ? 5 * mark.box.height <= 3 * height
                                                                      : 3 * mark.box.height <= height);
    // What stands farther from a single letter is another text, and the letter may be an icon or a bar. But a
    // fixed-pitch font leaves as much room behind a minus and before a full stop.
    const cv::Rect &sign = mark.box, &letter = line.box;
    bool is_minus = right(sign) <= letter.x && 2 * sign.width >= 3 * sign.height &&
                    3 * sign.height <= height && 4 * (sign.y - letter.y) > height &&
                    4 * (bottom(letter) - bottom(sign)) > height;
    bool is_stop = sign.x >= right(letter) && 2 * sign.width <= height && 2 * (sign.y - letter.y) > height &&
                   bottom(sign) >= bottom(letter) - 1;
    bool is_near_sign = mark.blots.size() == 1 && (is_minus || is_stop);
    is_small |= is_near_sign && 3 * sign.height <= 2 * height; // the comma of a small font
    int reach = letter.width <= height && !is_near_sign ? height / 4 : 3 * height / 5;
    bool is_beside = -common_width(mark.box, line.box) <= std::max(2, reach);
    bool is_edge = distance > 0 && mark.box.width > height; // of an icon
    bool is_underscore = mark.box.width >= 3 * mark.box.height;
    if (mark.ground != line.ground || !is_small || !is_beside || is_edge || above > std::max(2, height / 3) ||
        below > (is_underscore ? std::max(2, height / 6) : 0))
        return {};
    return distance;
}

void add(TextLine& line, const TextLine& other)
{
    line.box |= other.box;
    line.blots.insert(line.blots.end(), other.blots.begin(), other.blots.end());
}

// Marks belong to the line that they stand closest to. Each dot of an ellipsis follows the one before it, and
// a dash or a dot may connect two texts.
void add_marks(std::vector<TextLine>& lines, std::vector<TextLine> marks)
{
    std::ranges::sort(marks, {}, [](const TextLine& mark) { return mark.box.x; });
    for (const TextLine& mark : marks) {
        std::vector<std::pair<int, TextLine*>> near;
        for (TextLine& line : lines)
            if (auto distance = distance_of_mark(mark, line))
                near.emplace_back(*distance, &line);
        if (near.empty())
            continue;
        auto [distance, nearest] = *std::ranges::min_element(near, {}, [](auto& n) { return n.first; });
        add(*nearest, mark);
        for (auto [other_distance, line] : near) {
            auto [lower, higher] = std::minmax({line->box.height, nearest->box.height});
            int common = common_height(line->box, nearest->box);
            if (line != nearest && other_distance == 0 && distance == 0 && 4 * common >= 3 * lower &&
                5 * common >= 2 * higher && -common_width(line->box, nearest->box) <= lower) {
                add(*nearest, *line);
                line->blots.clear();
                line->box = {};
            }
        }
        std::erase_if(lines, [](const TextLine& line) { return line.blots.empty(); });
    }
}

// The side of a frame or of a quotation, the edge of a shadow.
bool is_bar(const TextLine& row)
{
    constexpr int LEAST_HEIGHT = 24;
    return row.blots.size() == 1 && row.box.height >= LEAST_HEIGHT && 4 * row.box.width < row.box.height;
}

// What is much higher than most of its row is no letter, and may connect several rows: the edge of a shadow
// that lies on them.
std::vector<int> giants(const std::vector<TextLine>& rows, const Ink& ink)
{
    constexpr std::size_t LEAST_LETTERS = 5;
    std::vector<int> found;
    for (const TextLine& row : rows) {
        if (row.blots.size() < LEAST_LETTERS)
            continue;
        std::vector<int> heights;
        for (int blot : row.blots)
            heights.push_back(ink.blots[blot].box.height);
        auto middle = heights.begin() + heights.size() / 2;
        std::ranges::nth_element(heights, middle);
        std::ranges::copy_if(row.blots, std::back_inserter(found),
                             [&](int blot) { return 2 * ink.blots[blot].box.height > 5 * *middle; });
    }
    return found;
}

}

std::vector<TextLine> find_text_lines(const Ink& ink, const std::vector<bool>& taken)
{
    std::vector<int> letters, small;
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
        if (taken[i] || ink.blots[i].box.height > GREATEST_LETTER_HEIGHT || is_outline(ink.blots[i]))
            continue;
        (ink.blots[i].box.height >= LEAST_LETTER_HEIGHT ? letters : small).push_back(i);
    }
    std::sort(letters.begin(), letters.end(),
              [&](int a, int b) { return ink.blots[a].box.x < ink.blots[b].box.x; });

    std::vector<TextLine> rows = rows_of(letters, ink, GREATEST_LETTER_HEIGHT, neighbours), lines, marks;
    if (std::vector<int> others = giants(rows, ink); !others.empty()) {
        std::erase_if(letters, [&](int blot) { return std::ranges::find(others, blot) != others.end(); });
        rows = rows_of(letters, ink, GREATEST_LETTER_HEIGHT, neighbours);
    }
    std::erase_if(rows, is_bar);
    for (const TextLine& row : rows) {
        bool is_mark = std::ranges::any_of(
            rows, [&](const TextLine& other) { return distance_of_mark(row, other).has_value(); });
        (is_mark ? marks : lines).push_back(row);
    }
    for (int blot : small)
        marks.push_back({.box = ink.blots[blot].box, .blots = {blot}, .ground = ink.blots[blot].ground});
    add_marks(lines, std::move(marks));
    return lines;
}

cv::Mat mask_of(const TextLine& line, const Ink& ink)
{
    cv::Mat mask(line.box.size(), CV_8U, cv::Scalar(0));
    for (int blot : line.blots) {
        const cv::Rect& box = ink.blots[blot].box;
        mask(box - line.box.tl()).setTo(255, ink.labels(box) == blot + 1);
    }
    return mask;
}

}
