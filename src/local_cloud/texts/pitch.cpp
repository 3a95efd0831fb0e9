#include "local_cloud/texts/pitch.h"

#include "local_cloud/pixels/boxes.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <unicode/uchar.h>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr double TOLERANCE = 0.2; // of the pitch

bool is_whole(double cells)
{
    return std::round(cells) >= 1 && std::abs(cells - std::round(cells)) <= TOLERANCE;
}

// From one letter to the next, and how many cells that takes in a fixed-pitch font.
struct Step
{
    double width = 0;
    int cells = 0;
    bool has_blank = false, has_sign = false;
};

// A comma may stand beside the middle of its cell. Where letters tell the pitch, it is only counted.
std::vector<Step> steps_of(const std::vector<Letter>& letters)
{
    auto is_sign = [&](std::size_t i) { return !u_isalnum(letters[i].character); };
    bool tell_pitch = false;
    for (std::size_t i = 1; i < letters.size(); ++i)
        tell_pitch |= !is_sign(i - 1) && !is_sign(i) && !letters[i].after_space;
    std::vector<Step> steps;
    const Letter* last = nullptr;
    Step step;
    for (std::size_t i = 0; i < letters.size(); ++i) {
        step.cells += 1 + letters[i].after_space;
        step.has_blank |= letters[i].after_space;
        step.has_sign |= is_sign(i);
        if (tell_pitch && is_sign(i))
            continue;
        if (last) {
            step.width = letters[i].middle - last->middle;
            steps.push_back(step);
        }
        last = &letters[i];
        step = {.has_sign = is_sign(i)};
    }
    return steps;
}

// The letters of two lines as those of one.
std::vector<Letter> joined(std::vector<Letter> letters, std::vector<Letter> behind, int distance,
                           bool has_blank)
{
    behind.front().after_space = has_blank;
    for (Letter& letter : behind) {
        letter.middle += distance;
        letters.push_back(letter);
    }
    return letters;
}

bool follows(const cv::Rect& line, const cv::Rect& next)
{
    const int gap = next.x - right(line);
    return gap > 0 && 2 * gap <= 3 * std::max(line.height, next.height) &&
           2 * common_height(line, next) > std::min(line.height, next.height);
}

}

std::optional<double> pitch_of(const std::vector<Letter>& letters)
{
    constexpr std::size_t LEAST_LETTERS = 3;
    if (letters.size() < LEAST_LETTERS)
        return {};
    const std::vector<Step> steps = steps_of(letters);
    std::vector<double> within_words;
    for (const Step& step : steps)
        if (step.cells == 1)
            within_words.push_back(step.width);
    if (within_words.empty())
        return {};
    auto middle = within_words.begin() + static_cast<std::ptrdiff_t>(within_words.size() / 2);
    std::ranges::nth_element(within_words, middle);
    double cells = 0, width = 0;
    for (const Step& step : steps) {
        cells += std::max(1.0, std::round(step.width / *middle));
        width += step.width;
    }
    const double pitch = width / cells;

    // The room beside a comma may look like a blank; others tell how wide these are.
    const bool has_plain_blank = std::ranges::any_of(steps, [&](const Step& step) {
        return step.has_blank && !step.has_sign && is_whole(step.width / pitch) &&
               std::lround(step.width / pitch) >= step.cells;
    });
    std::size_t others = 0, signs = 0, other_signs = 0; // a few letters may be misread
    for (const Step& step : steps) {
        signs += step.has_sign;
        const int spare = step.has_blank && step.has_sign && has_plain_blank;
        if (is_whole(step.width / pitch) && std::lround(step.width / pitch) >= step.cells - spare)
            continue;
        if (step.has_blank)
            return {};
        ++others;
        other_signs += step.has_sign;
    }
    return 6 * others <= letters.size() && 8 * other_signs <= signs ? std::optional(pitch) : std::nullopt;
}

std::vector<DividedLine> take_divided_lines(std::vector<DrawnLine>& lines,
                                            std::vector<std::vector<Letter>>& letters, std::size_t first,
                                            const Ink& ink)
{
    struct Part
    {
        std::size_t line;
        cv::Rect box;
        std::vector<Letter> letters;
        std::vector<std::size_t> others;
    };
    std::vector<Part> parts;
    for (std::size_t i = first; i < lines.size(); ++i)
        if (!letters[i].empty())
            parts.push_back({i, lines[i].line.box, letters[i], {}});
    std::ranges::sort(parts, {}, [](const Part& part) { return part.box.x; });

    for (std::size_t i = parts.size(); i-- > 0;) // the day of "4. 3. 2026" tells no pitch, but the year does
        for (std::size_t j = i + 1; j < parts.size(); ++j) {
            Part &part = parts[i], &next = parts[j];
            if (part.letters.empty() || next.letters.empty() ||
                lines[part.line].line.ground != lines[next.line].line.ground || !follows(part.box, next.box))
                continue;
            std::vector<Letter> both;
            for (int cells : {2, 1}) { // there is a blank, or only the room beside a point
                std::vector<Letter> letters =
                    joined(part.letters, next.letters, next.box.x - part.box.x, cells == 2);
                const std::optional<double> pitch = pitch_of(letters);
                const double step = letters[part.letters.size()].middle - part.letters.back().middle;
                if (both.empty() && pitch && std::lround(step / *pitch) == cells)
                    both = std::move(letters);
            }
            if (both.empty())
                continue;
            part.letters = std::move(both);
            part.box |= next.box;
            part.others.push_back(next.line);
            std::ranges::move(next.others, std::back_inserter(part.others));
            next.letters.clear();
        }

    std::vector<DividedLine> whole;
    std::vector<std::size_t> taken;
    for (const Part& part : parts) {
        if (part.others.empty() || part.letters.empty())
            continue;
        TextLine line{.ground = lines[part.line].line.ground};
        auto add = [&](std::size_t i) {
            for (int blot : lines[i].line.blots) {
                line.box |= ink.blots[blot].box;
                line.blots.push_back(blot);
            }
            taken.push_back(i);
        };
        add(part.line);
        std::ranges::for_each(part.others, add);
        whole.push_back({std::move(line), part.letters});
    }
    std::ranges::sort(taken, std::greater());
    for (std::size_t i : taken) {
        lines.erase(lines.begin() + static_cast<std::ptrdiff_t>(i));
        letters.erase(letters.begin() + static_cast<std::ptrdiff_t>(i));
    }
    return whole;
}

}
