/*
 * Finds input fields that are drawn only as a line below their text. Thin flat areas become lines,
 * the words above each line become its content, and pairs that look like headings, heads of tables
 * or rows of lists are dropped. The rest are candidates: the colours under the lists already
 * found, and those of the candidates that are certain by themselves, tell which lines mark fields
 * on this page. Each candidate with a line of such a colour becomes a finding. Ratios are compared
 * as products of integers, so that no division rounds them.
 */
#include "local_cloud/controls/underlined_fields.h"

#include "local_cloud/controls/letter_sizes.h"
#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

using Label = TarvikCoreElementLabels;

struct Line // below a field, or between other things
{
    cv::Rect box;
    cv::Vec3b colour, ground;

    int contrast() const { return apart(colour, ground); }
};

// The line must lie within 3 pixels of the upper or lower edge of the frame and share 8 tenths of
// its width: 160 common pixels are enough for a frame 200 wide.
bool is_side_of(const cv::Rect& line, const Frame& frame)
{
    constexpr int BORDER = 3;
    const cv::Rect& box = frame.box;
    const int to_side = std::min(std::abs(line.y - box.y), std::abs(bottom(line) - bottom(box)));
    return !frame.is_gap && to_side <= BORDER && 10 * common_width(line, box) >= 8 * box.width;
}

// Lines with two free ends and the same ground above and below, unlike the edge of a panel.
std::vector<Line> free_lines(const cv::Mat& picture, const FlatAreas& flat, const std::vector<Frame>& frames,
                             double scale)
{
    constexpr int LEAST_WIDTH = 60, GREATEST_WIDTH = 1000, THICKEST = 3, BESIDE = 3, ALIKE = 8, FAINT = 24;
    const cv::Rect screen({}, picture.size());
    std::vector<Line> lines;
    for (const FlatArea& area : flat.areas) {
        const cv::Rect& box = area.box;
        // The box must fit into the picture with 3 pixels around it, because the colours on all
        // four sides are read there. An area that fills less than 9 tenths of its box is no
        // straight line.
        if (box.width < scale * LEAST_WIDTH || box.width > scale * GREATEST_WIDTH ||
            box.height > scale * THICKEST || 10 * area.size < 9 * box.area() ||
            !contains(screen, grown(box, BESIDE)))
            continue;
        const cv::Point middle = centre(box);
        const Line line{box, area.colour, picture.at<cv::Vec3b>(box.y - BESIDE, middle.x)};
        // The ends of a box are exclusive, so the samples below and to the right subtract 1 to
        // stand 3 pixels off, like those above and to the left.
        auto is_bare = [&](int x, int y) { return apart(picture.at<cv::Vec3b>(y, x), line.ground) <= ALIKE; };
        if (line.contrast() < FAINT || !is_bare(middle.x, bottom(box) + BESIDE - 1) ||
            !is_bare(box.x - BESIDE, middle.y) || !is_bare(right(box) + BESIDE - 1, middle.y) ||
            std::ranges::any_of(frames, [&](const Frame& frame) { return is_side_of(box, frame); }))
            continue;
        // On an enlarged display, one of its rows may be half covered.
        auto is_other_half = [&](const Line& other) {
            return std::abs(other.box.x - box.x) <= 1 && std::abs(other.box.width - box.width) <= 2 &&
                   common_height(other.box, box) == 0;
        };
        auto half = std::ranges::find_if(lines, is_other_half);
        if (half == lines.end()) {
            lines.push_back(line);
            continue;
        }
        // A half covered row is mixed with the ground and therefore paler, so the joined line
        // takes the colour of the stronger half.
        half->box |= box;
        if (half->contrast() < line.contrast())
            half->colour = line.colour;
    }
    return lines;
}

struct Row // of words
{
    cv::Rect box;
    std::string text;
    int widest_gap = 0;

    int capital() const { return capital_height(text, box.height); }
};

// The lowest one in a place; empty where there is none.
Row last_row(const cv::Rect& place, const std::vector<Finding>& words)
{
    std::vector<const Finding*> inside;
    for (const Finding& word : words)
        if (place.contains(centre(word.box)))
            inside.push_back(&word);
    if (inside.empty())
        return {};
    // The word that reaches lowest decides which row is meant.
    const cv::Rect last =
        (*std::ranges::max_element(inside, {}, [](const Finding* word) { return bottom(word->box); }))->box;
    // A word stays on the row if it shares more than half of the smaller of the two heights: with
    // heights of 20 and 12, 7 common pixels keep it and 6 do not.
    std::erase_if(inside, [&](const Finding* word) {
        return 2 * common_height(word->box, last) <= std::min(word->box.height, last.height);
    });
    // From left to right, so that the text is joined in reading order and each gap is measured
    // from the words before it.
    std::ranges::sort(inside, {}, [](const Finding* word) { return word->box.x; });
    Row row;
    for (const Finding* word : inside) {
        // Without this test the distance from the left edge of the picture would count as a gap
        // before the first word.
        if (!row.box.empty())
            row.widest_gap = std::max(row.widest_gap, word->box.x - right(row.box));
        row.box |= word->box;
        row.text += word->text;
    }
    return row;
}

// What differs most from the ground.
cv::Vec3b colour_of(const cv::Mat& picture, const cv::Rect& text, const cv::Vec3b& ground)
{
    // Starting with the ground means that a box without any other colour gives the ground back,
    // which is a contrast of 0.
    cv::Vec3b strongest = ground;
    for (int y = text.y; y < bottom(text); ++y)
        for (int x = text.x; x < right(text); ++x)
            if (const auto colour = picture.at<cv::Vec3b>(y, x);
                apart(colour, ground) > apart(strongest, ground))
                strongest = colour;
    return strongest;
}

// How much most texts on the same ground differ from it.
int common_contrast(const cv::Mat& picture, const std::vector<Finding>& words, const cv::Vec3b& ground)
{
    constexpr int ALIKE = 8;
    std::vector<int> contrasts;
    // The pixel diagonally before the word, kept inside the picture, tells which ground the word
    // stands on.
    for (const Finding& word : words)
        if (const cv::Point corner(std::max(0, word.box.x - 1), std::max(0, word.box.y - 1));
            apart(picture.at<cv::Vec3b>(corner), ground) <= ALIKE)
            contrasts.push_back(apart(colour_of(picture, word.box, ground), ground));
    if (contrasts.empty())
        return 0;
    // Three quarters of the way up, so that some pale texts do not lower the result: of 8
    // contrasts it is the one at index 6, the second greatest. The index stays below the size for
    // any list that is not empty.
    const auto strong = contrasts.begin() + static_cast<std::ptrdiff_t>(3 * contrasts.size() / 4);
    std::ranges::nth_element(contrasts, strong);
    return *strong;
}

// What stands on a line: the rows of a text, the last one first, and the row above them.
struct Content
{
    // The front is the row next to the line and the back is the topmost one. The methods below
    // need at least one row.
    std::vector<Row> text;
    Row above;

    int capital() const { return text.front().capital(); }
    int room_above() const { return text.back().box.y - bottom(above.box); }
    // As the name of a field, which has moved up there when something was typed.
    bool has_small_name() const
    {
        // With capitals of 10 pixels in the text, those of the name may have 9 at most, and the
        // room between the two 16 at most.
        constexpr int INDENT = 3;
        return !above.box.empty() && std::abs(above.box.x - text.back().box.x) <= INDENT &&
               10 * above.capital() <= 9 * capital() && 5 * room_above() <= 8 * capital();
    }
};

// Climbs from the line, one row at a time, for as long as the rows belong to one text. The first
// row that does not, or an empty one, becomes `above`. If nothing stands on the line, both parts
// stay empty.
Content content_above(const cv::Rect& line, const std::vector<Finding>& words, double scale)
{
    constexpr int REACH = 70, MARGIN = 2;
    Content content;
    for (int end = line.y;;) {
        const int top = std::max(0, end - static_cast<int>(scale * REACH));
        Row row = last_row({line.x - MARGIN, top, line.width + 2 * MARGIN, end - top}, words);
        // The next row of the same text is at most one capital away, begins at the same place and
        // has capitals of more than 9 tenths. Below a text with capitals of 10, a row with 9
        // therefore ends the climb, which leaves a small name in `above` for `has_small_name`.
        auto goes_on = [&](const Row& below) {
            return end - bottom(row.box) <= below.capital() && std::abs(row.box.x - below.box.x) <= MARGIN &&
                   10 * row.capital() > 9 * below.capital();
        };
        if (row.box.empty() || (!content.text.empty() && !goes_on(content.text.back()))) {
            content.above = std::move(row);
            return content;
        }
        // The next search ends where this row begins, so the same row is not found twice.
        end = row.box.y;
        content.text.push_back(std::move(row));
    }
}

struct Candidate
{
    Line line;
    Content content;

    int gap() const { return line.box.y - bottom(content.text.front().box); }
    // At most 1.8 capitals: 18 pixels for capitals of 10.
    bool is_close() const { return 5 * gap() <= 9 * content.capital(); }
};

// Unlike a heading, the head of a table and the name of a tab.
bool can_be_field(const Candidate& candidate, const std::vector<Finding>& small, double scale)
{
    constexpr int PADDING = 20, GREATEST_CAPITAL = 16, OFF_MIDDLE = 8;
    // Has to come first, as everything below reads the front row.
    if (candidate.content.text.empty())
        return false;
    const Row& text = candidate.content.text.front();
    const cv::Rect& line = candidate.line.box;
    const int before = text.box.x - line.x, behind = right(line) - right(text.box);
    const cv::Rect between(line.x, text.box.y, line.width, line.y - text.box.y);
    // Words more than one and a half capitals apart are like the columns of a table. A text that
    // begins far from the start of the line, or has nearly equal room on both sides as the name of
    // a tab does, is no value either. Large capitals belong to headings.
    return 2 * text.widest_gap <= 3 * text.capital() && before <= scale * PADDING &&
           std::abs(before - behind) > OFF_MIDDLE && text.capital() <= scale * GREATEST_CAPITAL &&
           std::ranges::none_of(small,
                                [&](const Finding& control) { return (control.box & between).area() > 0; });
}

// As far below another line as above this one, as the rows of lists and tables are.
bool is_between_lines(const Candidate& candidate, const std::vector<Line>& lines)
{
    // If another line ends at 100, the text reaches from 112 to 130 and its own line begins at
    // 142, there are 12 pixels on both sides and this is a row. Both ends of the lines must also
    // agree, so a line of another width does not count.
    constexpr int TOLERANCE = 4;
    const cv::Rect &text = candidate.content.text.back().box, &line = candidate.line.box;
    return std::ranges::any_of(lines, [&](const Line& other) {
        return std::abs(text.y - bottom(other.box) - candidate.gap()) <= TOLERANCE &&
               std::abs(other.box.x - line.x) <= TOLERANCE &&
               std::abs(right(other.box) - right(line)) <= TOLERANCE;
    });
}

// It has its small name above its text, or only that name in it: pale, or in the colour of the line where it
// has the focus or is wrong. The lines of tables and lists are paler than those of fields.
bool is_certain(const Candidate& candidate, const cv::Mat& picture, const std::vector<Finding>& words)
{
    constexpr int CLEAR_LINE = 64, TINTED = 64, ALIKE = 64;
    const auto& [line, content] = candidate;
    const Row& text = content.text.front();
    if (line.contrast() < CLEAR_LINE)
        return false;
    // A small name above is proof enough if the text is also near the line; the colours are not
    // asked then.
    if (content.has_small_name())
        return candidate.is_close();
    // Without such a name the text must stand by itself, more than two capitals below the next
    // row, on a line at least one and a half times as wide. That keeps out underlined words and
    // paragraphs.
    const bool is_alone = content.above.box.empty() || content.room_above() > 2 * content.capital();
    if (!is_alone || 2 * line.box.width < 3 * text.box.width)
        return false;
    const cv::Vec3b colour = colour_of(picture, text.box, line.ground);
    // Either the line is tinted and the text has nearly its colour, or the text is close to the
    // line and pale: where the usual contrast is 200, at most 170.
    return (tint(line.colour) >= TINTED && apart(line.colour, colour) <= ALIKE) ||
           (candidate.is_close() &&
            20 * apart(colour, line.ground) <= 17 * common_contrast(picture, words, line.ground));
}

// Where its value stands, or will stand below its name.
Finding field_on(const Candidate& candidate)
{
    constexpr int MARGIN = 3;
    const auto& [line, content] = candidate;
    const int capital = content.capital(), gap = candidate.gap();
    // A single row more than 2.4 capitals above the line is only the name, with room for a value
    // below it: with capitals of 10, from a gap of 25 on. The box then begins under the name.
    const bool is_empty = content.text.size() == 1 && 5 * gap > 12 * capital && !content.has_small_name();
    // Otherwise the box reaches as far above the text as the line is below it, but by one capital
    // at most and not beyond the picture.
    const int top = is_empty ? bottom(content.text.front().box) + MARGIN
                             : std::max(0, content.text.back().box.y - std::min(gap, capital));
    const cv::Rect box(line.box.x, top, line.box.width, bottom(line.box) - top);
    return {.label = content.text.size() > 1 || box.height > 4 * capital ? Label::TEXT_AREA_ELEMENT
                                                                         : Label::INPUT_ELEMENT,
            .box = box};
}

}

std::vector<Finding> find_underlined_fields(const cv::Mat& picture, const FlatAreas& flat,
                                            const std::vector<Frame>& frames,
                                            const std::vector<Finding>& words,
                                            const std::vector<Finding>& lists,
                                            const std::vector<Finding>& small, double scale)
{
    constexpr int ALIKE = 8;
    std::vector<Candidate> candidates;
    // All lines are gathered before any is judged, because `is_between_lines` compares each with
    // the others.
    const std::vector<Line> lines = free_lines(picture, flat, frames, scale);
    for (const Line& line : lines)
        if (Candidate candidate{line, content_above(line.box, words, scale)};
            can_be_field(candidate, small, scale) && !is_between_lines(candidate, lines))
            candidates.push_back(std::move(candidate));
    if (candidates.empty())
        return {};
    // All fields of a page have the same line.
    std::vector<cv::Vec3b> colours;
    // The box of an underlined list ends with the row of its line, so its lowest row in the middle
    // has the colour of that line.
    for (const Finding& list : lists)
        colours.push_back(picture.at<cv::Vec3b>(bottom(list.box) - 1, centre(list.box).x));
    for (const Candidate& candidate : candidates)
        if (is_certain(candidate, picture, words))
            colours.push_back(candidate.line.colour);
    std::vector<Finding> fields;
    // A candidate that is not certain gets in by the colour of its line alone. If no colour was
    // gathered, there are no fields.
    for (const Candidate& candidate : candidates)
        if (std::ranges::any_of(colours, [&](const cv::Vec3b& colour) {
                return apart(colour, candidate.line.colour) <= ALIKE;
            }))
            fields.push_back(field_on(candidate));
    return fields;
}

}
