#include "local_cloud/texts/cursors.h"

#include "local_cloud/pixels/boxes.h"

#include <algorithm>
#include <cmath>
#include <opencv2/imgproc.hpp>
#include <optional>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

std::optional<DrawnLine> without(const DrawnLine& line, const cv::Rect& cursor)
{
    DrawnLine text{line.line, line.drawn.clone()};
    text.drawn((cursor & line.line.box) - line.line.box.tl()).setTo(0);
    const cv::Rect rest = cv::boundingRect(text.drawn);
    if (rest.empty())
        return {};
    text.drawn = text.drawn(rest).clone();
    text.line.box = rest + line.line.box.tl();
    return text;
}

// A p or q loses its stroke with the cursor: then a letter is left that isn't sure, or was surer before. No
// digit, sign or letter with an accent has such a stroke.
bool is_better(const std::vector<Letter>& text, const std::vector<Letter>& with_cursor, double column)
{
    constexpr double SURE = 0.9, CLEAR = 0.03;
    if (text.empty())
        return false;
    const Letter& nearest = *std::ranges::min_element(
        text, {}, [&](const Letter& letter) { return std::abs(letter.middle - column); });
    const bool is_at_end = column < text.front().middle || column > text.back().middle;
    if (!u_isalpha(nearest.character) || (nearest.character > U'z' && is_at_end))
        return nearest.confidence >= SURE;
    auto least = [](const std::vector<Letter>& letters) {
        return letters.empty() ? 0 : std::ranges::min(letters, {}, &Letter::confidence).confidence;
    };
    return least(text) >= SURE &&
           (least(with_cursor) + CLEAR < least(text) || text.size() > with_cursor.size());
}

}

void take_out_cursors(std::vector<DrawnLine>& lines, std::vector<std::vector<Letter>>& letters,
                      const Ink& ink, LineReader& reader)
{
    struct Try
    {
        std::size_t line;
        DrawnLine text;
        double column;
    };
    std::vector<Try> tries;
    std::vector<cv::Mat> pictures;
    for (const cv::Rect& cursor : ink.possible_cursors)
        for (std::size_t i = 0; i < lines.size(); ++i)
            if (contains(lines[i].line.box, cursor))
                if (std::optional<DrawnLine> text = without(lines[i], cursor)) {
                    pictures.push_back(text->drawn);
                    const double column = cursor.x - text->line.box.x + cursor.width / 2.0;
                    tries.push_back({i, *std::move(text), column});
                }
    std::vector<std::vector<Letter>> read = reader.read(pictures);
    for (std::size_t i = 0; i < tries.size(); ++i)
        if (is_better(read[i], letters[tries[i].line], tries[i].column)) {
            lines[tries[i].line] = std::move(tries[i].text);
            letters[tries[i].line] = std::move(read[i]);
        }
}

}
