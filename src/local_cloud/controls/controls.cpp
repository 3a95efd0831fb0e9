#include "local_cloud/controls/controls.h"

#include "local_cloud/controls/letter_sizes.h"
#include "local_cloud/controls/neighbours.h"
#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/drawing.h"
#include "local_cloud/pixels/groups.h"

#include <array>
#include <cstdlib>
#include <map>
#include <set>

namespace tarvik::local_cloud {
namespace {

// In pixels of an ordinary display.
constexpr int LEAST_HEIGHT = 14;
constexpr int GREATEST_LINE_HEIGHT = 80; // of a button with one line of text
constexpr int LEAST_FIELD_HEIGHT = 16;
constexpr int GREATEST_FIELD_HEIGHT = 60;
constexpr int LEAST_TOOL = 20;
constexpr int GREATEST_TOOL = 48;    // a button with only a sign
constexpr int GREATEST_PICTURE = 96; // of a button with only a picture
constexpr int GREATEST_BUTTON_WIDTH = 640;
constexpr int GREATEST_SHADED_WIDTH = 160; // of one whose text begins at the left
constexpr int GREATEST_AREA_HEIGHT = 700;
constexpr int LEAST_FIELD_WIDTH = 28;
constexpr int LEAST_AREA_WIDTH = 90;
constexpr int AREA_PADDING = 20;     // at most, between the corner of a text area and its text
constexpr int NAME_PADDING = 24;     // the same above its name, which stands in an empty one
constexpr int FIELD_PADDING = 44;    // the same for a field, with the magnifying glass in front of the text
constexpr int BUTTON_PADDING = 24;   // of ordinary buttons; wider ones may have an arrow, off the middle
constexpr int ARROW = 16;            // of a list that drops down
constexpr int GREATEST_ICON_GAP = 8; // between an icon and the text that it belongs to
constexpr int GREATEST_LEADING_GAP = 14; // the same when it stands in front of the text
constexpr std::size_t LINES_OF_CARD = 4;
constexpr int ACCENT = 3; // of a capital that touches the border
constexpr int GREATEST_BADGE = 24;
constexpr int DARK = 96;           // at most, the green of a dark ground
constexpr int FOCUS = 3;           // by which a focus frame stands out
constexpr int LEAST_CONTRAST = 24; // of a button without a border to what is around it

using Label = TarvikCoreElementLabels;

// What stands in a frame.
struct Content
{
    cv::Rect text;  // around all words
    cv::Rect whole; // also around the icon beside a single line of them, or what else is drawn
    int lines = 0;
    int letter_height = 0;
    int capital = 0;    // the height of one, in a single line
    int wide_gaps = 0;  // between the words of one line
    int widest_gap = 0; // between words, or icons where there are none
    std::size_t letters = 0;
    bool is_sign = false;   // such as a plus
    bool is_number = false; // of digits alone
    bool is_mixed = false;  // lines of very different heights, as a figure below its name
    bool is_named = false;  // two lines, of which the upper one is smaller, as the name of a field is
    bool has_arrow = false; // behind the text, as lists that drop down have
    bool has_cross = false; // which takes a label away
    bool is_shaded = false; // what it stands on
    bool has_grip = false;  // which makes the frame larger, as those of text areas do
};

void add_words(Content& content, const cv::Rect& frame, const std::vector<Finding>& words)
{
    std::vector<const Finding*> inside;
    std::vector<int> heights;
    std::string text;
    const cv::Rect within_border = grown(frame, -1);
    for (const Finding& word : words)
        if (within_border.contains(centre(word.box)) && word.box.y + ACCENT >= frame.y) {
            inside.push_back(&word);
            heights.push_back(capital_height(word.text, word.box.height));
            content.letters += word.text.size();
            text += word.text;
        }
    if (inside.empty())
        return;
    std::ranges::nth_element(heights, heights.begin() + heights.size() / 2);
    content.letter_height = heights[heights.size() / 2];

    std::ranges::sort(inside, {}, [](const Finding* word) { return word->box.x; });
    struct Line
    {
        cv::Rect box;
        std::string text;
        int capital() const { return capital_height(text, box.height); }
    };
    std::vector<Line> lines;
    for (const Finding* word : inside) {
        const cv::Rect& box = word->box;
        auto line = std::ranges::find_if(lines, [&](const Line& other) {
            return 5 * common_height(box, other.box) > 2 * std::min(box.height, other.box.height);
        });
        if (line == lines.end()) {
            lines.push_back({box, word->text});
            continue;
        }
        const int gap = box.x - right(line->box);
        content.wide_gaps += 2 * gap > 3 * content.letter_height;
        content.has_cross =
            word->text == "x" && 2 * gap > content.letter_height && gap < 2 * content.letter_height;
        content.widest_gap = std::max(content.widest_gap, gap);
        line->box |= box;
        line->text += word->text;
    }
    content.lines = static_cast<int>(lines.size());
    for (const Line& line : lines)
        content.text |= line.box;
    const auto [lowest, highest] = std::ranges::minmax(lines, {}, &Line::capital);
    content.is_mixed = lines.size() <= LINES_OF_CARD && 2 * highest.capital() > 3 * lowest.capital();
    if (lines.size() == 2) {
        const auto [upper, lower] =
            std::ranges::minmax(lines, {}, [](const Line& line) { return line.box.y; });
        const int name = upper.capital(), value = lower.capital();
        content.is_named = 10 * name <= 9 * value && 2 * value <= 3 * name; // unlike a figure on a tile
    }
    content.whole = content.text;
    content.capital = capital_height(text, content.text.height);
    content.is_sign = text.find_first_not_of("+-=*<>|") == std::string::npos;
    content.is_number = text.find_first_not_of("0123456789") == std::string::npos;
}

void add_icons(Content& content, const cv::Rect& frame, const std::vector<Finding>& icons, double scale)
{
    for (const Finding& icon : icons) {
        const cv::Rect& box = icon.box;
        if (!contains(grown(frame, 1), box) || contains(grown(box, 2), frame))
            continue;
        int gap = -common_width(box, content.text);
        const int greatest_gap = std::max<int>(scale * GREATEST_ICON_GAP, 4 * content.letter_height / 5);
        if (content.lines > 0 && box.x >= right(content.text)) {
            content.has_arrow |= icon.icon == IconCategory::V_DOWNWARD;
            content.has_cross |= icon.icon == IconCategory::X && gap <= scale * GREATEST_ICON_GAP;
        }
        bool is_near = std::max(gap, -common_height(box, content.text)) <= greatest_gap;
        bool leads =
            content.lines == 1 && right(box) <= content.text.x && gap <= scale * GREATEST_LEADING_GAP;
        if (content.lines == 0 && !content.whole.empty())
            content.widest_gap = std::max(content.widest_gap, -common_width(box, content.whole));
        if (content.lines == 0 || is_near || leads)
            content.whole |= box;
    }
}

cv::Rect drawing_in(const Frame& frame, const cv::Mat& picture, double scale)
{
    constexpr int BORDER = 3;
    return drawn_in(
        picture,
        grown(frame.box, -std::max({static_cast<int>(scale * BORDER), frame.corner / 2, frame.border})),
        frame.colour);
}

// Between the things drawn in a frame.
int widest_gap(const Frame& frame, const cv::Rect& drawn, const cv::Mat& picture)
{
    int widest = 0, last = drawn.x;
    for (int x = drawn.x; x < right(drawn); ++x)
        for (int y = drawn.y; y < bottom(drawn); ++y)
            if (apart(picture.at<cv::Vec3b>(y, x), frame.colour) >= CLEAR) {
                widest = std::max(widest, x - last);
                last = x;
                break;
            }
    return widest;
}

// Buttons of many programs become darker from top to bottom, fields do not.
bool is_shaded(const Frame& frame, const cv::Mat& picture)
{
    constexpr int MARGIN = 6, STRONG = 40;
    const int faint = frame.colour[1] < DARK ? 2 : 4;
    const cv::Rect& box = frame.box;
    auto change = [&](int x) {
        return apart(picture.at<cv::Vec3b>(box.y + box.height / 5, x),
                     picture.at<cv::Vec3b>(box.y + 4 * box.height / 5, x));
    };
    const int at_left = change(box.x + MARGIN), at_right = change(right(box) - MARGIN);
    return std::min(at_left, at_right) >= faint && std::max(at_left, at_right) <= STRONG;
}

// Two slanting lines in the lower right corner.
bool has_grip(const Frame& frame, const cv::Mat& picture, double scale)
{
    constexpr int REACH = 11, LEAST_HEIGHT = 34; // of two lines; lower frames have arrows there
    if (frame.box.height < scale * LEAST_HEIGHT)
        return false;
    const int clear = frame.colour[1] < DARK ? CLEAR / 2 : CLEAR; // on dark ground they are fainter
    auto is_drawn = [&](cv::Point point) {
        return apart(picture.at<cv::Vec3b>(point), frame.colour) >= clear;
    };
    auto is_line_at = [&](cv::Point middle) {
        return is_drawn(middle) && is_drawn(middle + cv::Point(1, -1)) && is_drawn(middle + cv::Point(-1, 1));
    };
    // They may lie on the diagonal or beside it.
    auto lines = [&](std::initializer_list<cv::Point> places) {
        int lines = 0;
        bool was_drawn = true; // the border
        for (int i = frame.border; i < frame.border + REACH; ++i) {
            const bool is_line = std::ranges::any_of(places, [&](cv::Point beside) {
                return is_line_at(frame.box.br() - cv::Point(i, i) + beside);
            });
            lines += is_line && !was_drawn;
            was_drawn = is_line;
        }
        return lines;
    };
    return lines({{0, 0}, {1, 0}}) == 2 || lines({{0, 0}}) == 2;
}

// One that is no icon to us, such as a pale one.
void add_sign_in_front(Content& content, const cv::Rect& drawn)
{
    if (drawn.x < content.whole.x && right(drawn) <= right(content.whole) + 1)
        content.whole |= drawn;
}

bool is_centred(const cv::Rect& content, const cv::Rect& box, double scale)
{
    int left = content.x - box.x, right_side = right(box) - right(content);
    int top = content.y - box.y, below = bottom(box) - bottom(content);
    int tolerance = std::max(6, box.width / 12);
    if (left > scale * BUTTON_PADDING)
        tolerance = std::max<int>(tolerance, scale * ARROW);
    return std::abs(left - right_side) <= tolerance && std::abs(top - below) <= std::max(6, box.height / 3);
}

// Where an hour or an amount is typed, there is hardly more room than for that, but all of it on one side of
// the digits.
bool is_short_field(const Frame& frame, const Content& content, double scale)
{
    constexpr int LEAST_OFF = 4, GREATEST_WIDTH = 64;
    const int before = content.text.x - frame.box.x, behind = right(frame.box) - right(content.text);
    return content.is_number && !content.is_shaded && frame.outlined && frame.even && !frame.in_row &&
           frame.box.width <= scale * GREATEST_WIDTH && std::abs(behind - before) >= scale * LEAST_OFF;
}

// The button at the end of a list has another colour than a selected text in front of it. The arrow on it may
// be too small for an icon.
bool ends_with_arrow(const Frame& frame, const cv::Mat& picture)
{
    constexpr int CLEAR = 48;
    const cv::Rect& box = frame.box;
    if (frame.even || box.width < 2 * box.height)
        return false;
    const int side = box.height / 2;
    cv::Rect middle(right(box) - side - side / 2, box.y + side - side / 2, side, side);
    const auto ground = picture.at<cv::Vec3b>(middle.y, right(middle) - 1);
    if (apart(ground, frame.colour) < CLEAR)
        return false;
    while (2 * middle.width > side && apart(picture.at<cv::Vec3b>(middle.tl()), ground) >= CLEAR) {
        ++middle.x; // the button is narrower than high
        --middle.width;
    }
    int drawn = 0;
    for (int y = middle.y; y < bottom(middle); ++y)
        for (int x = middle.x; x < right(middle); ++x)
            drawn += apart(picture.at<cv::Vec3b>(y, x), ground) >= CLEAR;
    return 25 * drawn >= middle.area() && 2 * drawn <= middle.area();
}

bool is_neutral(const cv::Vec3b& colour)
{
    return tint(colour) <= (std::max({colour[0], colour[1], colour[2]}) < 96 ? 40 : 24);
}

Content content_of(const Frame& frame, const cv::Mat& picture, const std::vector<Finding>& words,
                   const std::vector<Finding>& icons, double scale)
{
    Content content;
    add_words(content, frame.box, words);
    add_icons(content, frame.box, icons, scale);
    if (content.lines == 0 && frame.box.height >= scale * LEAST_TOOL &&
        frame.box.height <= scale * GREATEST_PICTURE) {
        const cv::Rect drawn = drawing_in(frame, picture, scale), &box = frame.box;
        const cv::Rect middle = drawn & cv::Rect(box.x, box.y + box.height / 4, box.width, box.height / 2);
        const bool has_others = // which are no icons to us; the focus may draw its frame into a field
            !content.whole.empty() && 2 * widest_gap(frame, middle, picture) < box.width &&
            2 * middle.width > box.width;
        if (content.whole.empty() || has_others) {
            content.whole = drawn;
            content.widest_gap = widest_gap(frame, drawn, picture);
        }
    }
    content.is_shaded = is_shaded(frame, picture);
    content.has_grip = !content.is_shaded && has_grip(frame, picture, scale);
    if (content.lines == 1 && !is_neutral(frame.colour)) {
        if (!is_centred(content.whole, frame.box, scale))
            add_sign_in_front(content, drawing_in(frame, picture, scale));
        content.has_arrow |= ends_with_arrow(frame, picture);
    }
    return content;
}

// Most fields are white, grey or black. Others have a tint, because they are required or wrong, or a selected
// text. Messages have tints too, but stand in higher boxes, or in such without a clear border.
bool is_colour_of_field(const Frame& frame, const Content& content, double scale)
{
    constexpr int LEAST_TINT = 480; // over three channels
    constexpr int GREATEST_HEIGHT = 40;
    constexpr int FAINT_TINT = 16;
    if (is_neutral(frame.colour))
        return !frame.is_dark_on_light && (frame.bordered || tint(frame.colour) <= FAINT_TINT);
    if (content.has_arrow && !frame.even)
        return true;
    const auto [width, height] = std::pair(frame.box.width, frame.box.height);
    bool is_low = height <= scale * GREATEST_HEIGHT;
    if (content.lines > 0)
        is_low = width <= 12 * height ? 2 * height <= 9 * content.capital
                                      : height <= 4 * content.capital && width <= 16 * height;
    return frame.outlined && !frame.in_row && is_low && cv::norm(frame.colour, cv::NORM_L1) >= LEAST_TINT;
}

bool is_field(const Frame& frame, const Content& content, double scale)
{
    const cv::Rect& box = frame.box;
    int padding = std::min(content.text.x - box.x, right(box) - right(content.text));
    bool is_message = content.lines == 1 && box.height > 4 * content.capital && box.width > 15 * box.height;
    // The head of a window or page, often with another text at its other end.
    bool is_head =
        !frame.bordered &&
        (box.width > 40 * box.height ||
         (content.lines == 1 && 2 * content.widest_gap > box.width && box.width > 15 * box.height));
    if (is_message || is_head || frame.striped || (content.is_sign && !frame.bordered))
        return false;
    return box.height >= scale * LEAST_FIELD_HEIGHT && box.height <= scale * GREATEST_FIELD_HEIGHT &&
           box.width >= scale * LEAST_FIELD_WIDTH && 4 * box.width >= 5 * box.height &&
           is_colour_of_field(frame, content, scale) &&
           (content.lines == 0 ? frame.even || frame.bordered : padding <= scale * FIELD_PADDING);
}

std::optional<Label> kind_with_line(const Frame& frame, const Content& content, double scale)
{
    const cv::Rect& box = frame.box;
    bool is_badge = (!is_neutral(frame.colour) || (!frame.bordered && content.letters <= 3)) &&
                    box.height <= scale * GREATEST_BADGE && 10 * box.height <= 27 * content.letter_height &&
                    box.width - content.text.width <= box.height;
    bool is_selection = 10 * box.height < (frame.bordered ? 12 : 16) * content.letter_height;
    bool is_monogram = !frame.bordered && !frame.in_row && !is_neutral(frame.colour) &&
                       content.letters <= 2 && 20 * box.width < 23 * box.height;
    if (content.wide_gaps >= 2 || is_selection || is_badge || is_monogram || content.has_cross)
        return {};
    int padding = content.text.x - box.x;
    bool is_list = content.has_arrow && padding <= scale * GREATEST_ICON_GAP,
         ends_with_sign = 2 * content.widest_gap > box.width; // such as the cross that empties a field
    bool has_two_texts = content.widest_gap > 4 * content.letter_height; // such as a search and its button
    bool begins_at_left =
        content.is_shaded && !content.has_arrow && box.width <= scale * GREATEST_SHADED_WIDTH;
    if (!is_list && !ends_with_sign && !has_two_texts && !frame.notched &&
        box.width <= scale * GREATEST_BUTTON_WIDTH && !is_short_field(frame, content, scale) &&
        (begins_at_left || is_centred(content.whole, box, scale)))
        return Label::BUTTON_ELEMENT;
    if (frame.goes_on)
        return {};
    return is_field(frame, content, scale) ? std::optional(Label::INPUT_ELEMENT) : std::nullopt;
}

std::optional<Label> kind_without_text(const Frame& frame, const Content& content, double scale)
{
    const cv::Rect &box = frame.box, &sign = content.whole;
    constexpr int LEAST_MARGIN = 2;
    bool has_sign = std::max(sign.width, sign.height) > scale * 4; // more than the dot of a password
    bool is_visible = frame.bordered || frame.contrast >= LEAST_CONTRAST;
    if (has_sign && is_visible && 20 * box.width >= 19 * box.height &&
        contains(grown(box, -LEAST_MARGIN), sign) && box.width <= 4 * box.height &&
        is_centred(sign, box, scale))
        return Label::BUTTON_ELEMENT;
    // The dots of a password stand at one end, and at the other may be the eye that shows it.
    bool is_password = 2 * content.widest_gap > box.width;
    if ((2 * sign.width > box.width && !is_password) || frame.goes_on)
        return {};
    return is_field(frame, content, scale) ? std::optional(Label::INPUT_ELEMENT) : std::nullopt;
}

// A large button with a picture above its text. Both stand in the middle together.
bool is_tile(const Frame& frame, const Content& content, const cv::Mat& picture, double scale)
{
    constexpr int GREATEST_WIDTH = 200, GREATEST_HEIGHT = 160;
    const cv::Rect& box = frame.box;
    bool is_visible = frame.bordered || frame.contrast >= LEAST_CONTRAST;
    if (content.lines != 1 || !is_visible || !frame.even || frame.goes_on || frame.in_row ||
        box.width > scale * GREATEST_WIDTH || box.height > scale * GREATEST_HEIGHT ||
        box.height < 4 * content.text.height || content.text.y < centre(box).y)
        return false;
    const cv::Rect drawn = drawing_in(frame, picture, scale);
    return drawn.height >= 2 * content.text.height && is_centred(drawn, box, scale) &&
           is_centred(content.text, {box.x, content.text.y, box.width, content.text.height}, scale);
}

bool is_text_area(const Frame& frame, const Content& content, double scale)
{
    const cv::Rect& box = frame.box;
    bool is_table = content.wide_gaps >= 2 * std::max(1, content.lines);
    bool is_named_field = content.is_named && box.height <= scale * GREATEST_FIELD_HEIGHT;
    bool has_room = content.lines == 0 || bottom(box) - bottom(content.text) > 3 * content.letter_height;
    bool is_filled = frame.stands_out && frame.even; // and a line below it is all the border that it needs
    bool is_visible = frame.bordered || content.has_grip ||
                      (frame.underlined && (is_named_field || is_filled)) ||
                      (frame.is_sunken && frame.even && has_room);
    const int padding = content.lines == 1 ? NAME_PADDING : AREA_PADDING;
    const bool is_alone = !content.is_mixed && !frame.in_row && !frame.goes_on;
    return is_visible && (is_alone || content.has_grip) && !frame.striped && !frame.divided && !is_table &&
           is_neutral(frame.colour) && box.width >= LEAST_AREA_WIDTH &&
           box.height <= scale * GREATEST_AREA_HEIGHT &&
           (!frame.notched || content.has_grip) && // a group of other things
           (content.lines == 0 || content.has_grip ||
            (content.text.x - box.x <= scale * AREA_PADDING && content.text.y - box.y <= scale * padding));
}

std::optional<Label> kind(const Frame& frame, const Content& content, double scale)
{
    if (content.has_grip && is_text_area(frame, content, scale))
        return Label::TEXT_AREA_ELEMENT;
    const cv::Rect& box = frame.box;
    int above = content.text.y - box.y, below = bottom(box) - bottom(content.text);
    bool is_at_top = content.lines == 1 && box.height > 40 * scale && below > above + content.letter_height;
    if (content.lines == 2 && box.height <= scale * GREATEST_FIELD_HEIGHT && box.width > 3 * box.height &&
        is_text_area(frame, content, scale))
        return Label::INPUT_ELEMENT; // with its name above the value
    bool is_picture = content.lines == 0 && 2 * content.whole.height > box.height;
    const int highest = content.lines == 0 ? GREATEST_FIELD_HEIGHT : GREATEST_LINE_HEIGHT;
    if (content.lines > 1 || (box.height > scale * highest && !is_picture) || is_at_top)
        return is_text_area(frame, content, scale) ? std::optional(Label::TEXT_AREA_ELEMENT) : std::nullopt;
    return content.lines == 1 ? kind_with_line(frame, content, scale)
                              : kind_without_text(frame, content, scale);
}

// Buttons that stand close below each other are as high as one another. Unlike cells, they have gaps between
// them or another colour than what is beside them.
bool is_in_stack(const Frame& frame, const std::vector<Frame>& frames)
{
    constexpr int BORDER = 2, GREATEST_GAP = 6;
    const cv::Rect& box = frame.box;
    return std::ranges::any_of(frames, [&](const Frame& other) {
        int gap = -common_height(box, other.box);
        return gap >= (frame.stands_out ? -BORDER : 1) && gap <= GREATEST_GAP &&
               std::abs(box.x - other.box.x) <= BORDER && std::abs(box.width - other.box.width) <= BORDER &&
               std::abs(box.height - other.box.height) <= BORDER;
    });
}

bool is_beside(const cv::Rect& box, const cv::Rect& other)
{
    constexpr int BORDER = 2;
    return std::abs(common_width(box, other)) <= BORDER && std::abs(box.y - other.y) <= BORDER &&
           std::abs(box.height - other.height) <= BORDER;
}

// Texts that begin at the left of frames side by side stand in the cells of a table or its head, not in
// controls.
std::vector<cv::Rect> find_cells(const std::vector<Frame>& frames, const std::vector<Finding>& words,
                                 const std::vector<Finding>& icons, double scale)
{
    constexpr int LEAST_TEXTS = 2;
    auto is_joined_field = [](const Frame& frame) {
        constexpr int WHITE = 254, FAINT = 6;
        const auto& [blue, green, red] = frame.colour.val;
        return !frame.goes_on && frame.outlined && frame.contrast >= FAINT &&
               (frame.is_sunken || std::min({blue, green, red}) >= WHITE);
    };
    std::vector<const Frame*> in_row;
    for (const Frame& frame : frames)
        if (frame.in_row && !frame.is_gap && !is_joined_field(frame) &&
            frame.box.height <= scale * GREATEST_FIELD_HEIGHT &&
            4 * frame.box.width > 5 * frame.box.height) // unlike the buttons of a tool bar
            in_row.push_back(&frame);
    Groups rows(in_row.size());
    std::vector<int> at_left(in_row.size()); // where such a text begins
    for (std::size_t i = 0; i < in_row.size(); ++i) {
        const cv::Rect& box = in_row[i]->box;
        Content content;
        add_words(content, box, words);
        add_icons(content, box, icons, scale);
        if (content.lines > 0 && !content.has_arrow && !is_centred(content.whole, box, scale))
            at_left[i] = content.text.x;
        for (std::size_t j = 0; j < i; ++j) {
            const cv::Rect& other = in_row[j]->box;
            if (is_beside(box, other))
                rows.join(i, j);
        }
    }
    std::map<int, std::set<int>> texts;
    for (std::size_t i = 0; i < in_row.size(); ++i)
        if (at_left[i] > 0)
            texts[rows.of(i)].insert(at_left[i]);
    std::vector<cv::Rect> cells;
    for (std::size_t i = 0; i < in_row.size(); ++i)
        if (texts[rows.of(i)].size() >= LEAST_TEXTS)
            cells.push_back(in_row[i]->box);
    return cells;
}

// Of a table without visible lines. The text of the next row begins exactly one frame lower, and so does that
// of another column.
bool is_highlighted_cell(const cv::Rect& box, const Content& content, const std::vector<Finding>& words,
                         double scale)
{
    constexpr int ALIGNED = 2;
    if (content.lines != 1 || is_centred(content.whole, box, scale))
        return false;
    auto middle = [](const cv::Rect& word) { return word.y + word.height / 2; };
    auto has_next = [&](const cv::Rect& text, int way) {
        return std::ranges::any_of(words, [&](const Finding& word) {
            return std::abs(word.box.x - text.x) <= ALIGNED &&
                   std::abs(middle(word.box) - middle(text) - way) <= ALIGNED;
        });
    };
    return std::ranges::any_of(std::array{box.height, -box.height}, [&](int way) {
        return has_next(content.text, way) && std::ranges::any_of(words, [&](const Finding& word) {
                   return std::abs(middle(word.box) - middle(content.text)) <= ALIGNED &&
                          common_width(word.box, box) <= 0 && has_next(word.box, way);
               });
    });
}

// In a field for dates, one part of the text may be selected from the top to the bottom. What is left and
// right of it seems to have a frame, and is the same field.
std::vector<cv::Rect> find_selected_parts(const std::vector<Frame>& frames, const std::vector<Finding>& words)
{
    std::vector<cv::Rect> selected;
    for (const Frame& frame : frames) {
        if (frame.is_gap || is_neutral(frame.colour))
            continue;
        Content content;
        add_words(content, frame.box, words);
        if (content.lines == 1 && 3 * (frame.box.width - content.text.width) <= frame.box.height)
            selected.push_back(frame.box);
    }
    return selected;
}

// A panel has check boxes or radio buttons in it. In a long text one of its letters may look like them.
bool is_panel(const cv::Rect& frame, const Content& content, const std::vector<Finding>& small)
{
    constexpr int LINES = 6;
    auto inside = std::ranges::count_if(
        small, [&](const Finding& control) { return contains(grown(frame, 1), control.box); });
    return LINES * inside > content.lines;
}

// A cell of a row whose upright sides go on, such as the empty one in the head of a table.
bool is_cell_of_row(const Frame& frame, const std::vector<Frame>& frames)
{
    constexpr int BORDER = 2;
    const cv::Rect& box = frame.box;
    return frame.in_row && std::ranges::any_of(frames, [&](const Frame& row) {
               return row.goes_on && std::abs(row.box.y - box.y) <= BORDER &&
                      std::abs(row.box.height - box.height) <= BORDER && row.box.x < box.x - BORDER &&
                      right(row.box) > right(box) + BORDER;
           });
}

// Fields without gaps between them, each with its name beside its first line. Cells have theirs in a
// cell.
bool is_named_area(const Frame& frame, const std::vector<Frame>& frames, const cv::Mat& picture,
                   const std::vector<Finding>& words, double scale)
{
    constexpr int BORDER = 4, LEAST_HEIGHT = 20, LEAST_WIDTH = 200, FIRST_LINE = 28, GREATEST_GAP = 100;
    auto is_blank = [&](int begin, int end, int y) {
        for (int x = begin; x < end; ++x)
            if (apart(picture.at<cv::Vec3b>(y, x), picture.at<cv::Vec3b>(y, begin)) >= CLEAR / 2)
                return false;
        return true;
    };
    auto has_name = [&](const cv::Rect& box) {
        return std::ranges::any_of(words, [&](const Finding& word) {
            const int gap = box.x - right(word.box), y = centre(word.box).y - box.y;
            return word.text.size() > 1 && gap > BORDER && gap <= scale * GREATEST_GAP && y > 0 &&
                   y <= scale * FIRST_LINE && is_blank(right(word.box) + 2, box.x - 2, centre(word.box).y);
        });
    };
    auto is_area = [&](const Frame& one) {
        return one.bordered && one.stands_out && !one.in_row && !one.divided && !one.striped &&
               one.box.height >= scale * LEAST_HEIGHT && one.box.width >= scale * LEAST_WIDTH &&
               has_name(one.box);
    };
    return frame.goes_on && is_area(frame) && std::ranges::any_of(frames, [&](const Frame& next) {
               const int gap = std::min(std::abs(next.box.y - bottom(frame.box)),
                                        std::abs(frame.box.y - bottom(next.box)));
               return gap <= BORDER && std::abs(next.box.x - frame.box.x) <= BORDER && is_area(next);
           });
}

// Most of a field may be covered by its selected text. What is behind that tells its colour.
void uncover_selected(Frame& frame, const std::vector<Frame>& frames, const cv::Mat& picture)
{
    constexpr int MARGIN = 5, LEAST_REST = 16;
    const cv::Rect& box = frame.box;
    if (!frame.outlined || is_neutral(frame.colour))
        return;
    for (const Frame& other : frames) {
        const cv::Rect &selected = other.box,
                       rest(right(selected) + MARGIN, box.y + MARGIN,
                            right(box) - right(selected) - 2 * MARGIN, box.height - 2 * MARGIN);
        if (apart(other.colour, frame.colour) > 0 || !contains(box, selected) ||
            selected.x - box.x > MARGIN || selected.y - box.y > MARGIN ||
            bottom(box) - bottom(selected) > MARGIN || rest.width < LEAST_REST || rest.height <= 0)
            continue;
        const auto colour = picture.at<cv::Vec3b>(rest.tl());
        if (!is_neutral(colour) || !drawn_in(picture, rest, colour).empty())
            continue;
        frame.colour = colour;
        frame.even = true;
        frame.is_dark_on_light = false;
        return;
    }
}

// A part of the row of a radio button on which the pointer rests, beside the frame of the focus.
bool is_part_of_choice(const Frame& frame, const std::vector<Frame>& frames,
                       const std::vector<Finding>& small)
{
    constexpr int BORDER = 2;
    const cv::Rect& box = frame.box;
    return frame.in_row && !frame.bordered && std::ranges::any_of(frames, [&](const Frame& row) {
               return !row.bordered && !row.is_gap && row.colour == frame.colour &&
                      row.box.width > box.width + BORDER && std::abs(row.box.y - box.y) <= BORDER &&
                      std::abs(bottom(row.box) - bottom(box)) <= BORDER &&
                      contains(grown(row.box, BORDER), box) &&
                      std::ranges::any_of(small, [&](const Finding& control) {
                          return contains(row.box, control.box) && right(control.box) <= box.x + BORDER;
                      });
           });
}

// An upright line that ends just before the border at the top and at the bottom.
bool is_text_cursor(int x, const Frame& field, const cv::Mat& picture)
{
    constexpr int STRONG = 100, SAME = 8;
    const int middle = centre(field.box).y;
    if (x < field.box.x || x >= right(field.box))
        return false;
    auto length = [&](int step) { // from the middle to the ground around it; 0 when the line has no such end
        int y = middle;
        while (y > field.box.y && y < bottom(field.box) - 1 &&
               apart(picture.at<cv::Vec3b>(y, x), field.colour) >= STRONG)
            y += step;
        const bool is_inside = y > field.box.y && y < bottom(field.box) - 1;
        return is_inside && apart(picture.at<cv::Vec3b>(y, x), field.colour) <= SAME ? std::abs(y - middle)
                                                                                     : 0;
    };
    return 3 * std::min(length(-1), length(1)) >= field.box.height;
}

// What is left or right of the cursor in a low field, whose sides that seems to join.
bool is_beside_cursor(const Frame& frame, const std::vector<Frame>& frames, const cv::Mat& picture)
{
    constexpr int BORDER = 2;
    const cv::Rect& box = frame.box;
    auto has_cursor_at = [&](const Frame& field, int side) {
        for (int x = side - BORDER; x <= side + BORDER; ++x)
            if (is_text_cursor(x, field, picture))
                return true;
        return false;
    };
    return frame.in_row && std::ranges::any_of(frames, [&](const Frame& field) {
               const cv::Rect& whole = field.box;
               if (field.is_gap || field.in_row || !contains(grown(whole, BORDER), box) ||
                   whole.height - box.height > 2 * BORDER || whole.width - box.width <= 2 * BORDER)
                   return false;
               return std::abs(box.x - whole.x) <= BORDER
                          ? has_cursor_at(field, right(box))
                          : std::abs(right(box) - right(whole)) <= BORDER && has_cursor_at(field, box.x);
           });
}

// The frames that can be controls, the smallest first.
std::vector<Frame> candidates(std::vector<Frame> frames, const cv::Mat& picture,
                              const std::vector<Finding>& words, const std::vector<Finding>& icons,
                              const std::vector<Finding>& small, double scale)
{
    const std::vector<cv::Rect> cells = find_cells(frames, words, icons, scale),
                                selected = find_selected_parts(frames, words);
    auto is_letter = [&](const cv::Rect& box) {
        return std::ranges::any_of(words, [&](const Finding& word) {
            return box.height <= word.box.height + 2 && box.width <= word.box.width + 2 &&
                   10 * (box & word.box).area() > 7 * box.area();
        });
    };
    auto is_disc = [&](const Frame& frame) { // a sign or a portrait
        return 50 * frame.radius() >= 21 * frame.box.height && 5 * frame.box.width <= 6 * frame.box.height &&
               frame.box.width <= scale * GREATEST_TOOL;
    };
    const std::vector<Frame> seen = frames;
    for (Frame& frame : frames) {
        uncover_selected(frame, seen, picture);
        if (is_named_area(frame, seen, picture, words, scale)) {
            frame.goes_on = false;
            ++frame.border; // those of two fields stand side by side
        }
    }
    std::erase_if(frames, [&, all = frames](const Frame& frame) {
        const cv::Rect& box = frame.box;
        return (frame.goes_on && !is_in_stack(frame, all) && !has_grip(frame, picture, scale)) ||
               is_cell_of_row(frame, all) || is_beside_cursor(frame, all, picture) ||
               is_part_of_choice(frame, all, small) || frame.is_gap || box.height < LEAST_HEIGHT ||
               3 * box.width < 2 * box.height || is_disc(frame) || is_letter(box) ||
               std::ranges::count(cells, box) > 0 ||
               std::ranges::any_of(selected, [&](const cv::Rect& part) { return is_beside(box, part); });
    });
    std::ranges::sort(frames, {}, [](const Frame& frame) { return frame.box.area(); });
    return frames;
}

bool is_number(const Finding& control, const std::vector<Finding>& words)
{
    return control.label == Label::INPUT_ELEMENT || std::ranges::any_of(words, [&](const Finding& word) {
               return control.box.contains(centre(word.box)) &&
                      word.text.find_first_not_of("0123456789") == std::string::npos;
           });
}

// Whether a frame is that around a number and the buttons which change it, beside it or on top of each other.
bool is_number_field(const cv::Rect& box, const std::vector<Finding>& parts,
                     const std::vector<Finding>& words)
{
    constexpr std::size_t MOST_PARTS = 3;
    auto is_number_here = [&](const Finding& part) { return is_number(part, words); };
    return parts.size() > 1 && parts.size() <= MOST_PARTS &&
           std::ranges::count_if(parts, is_number_here) == 1 &&
           std::ranges::all_of(parts, [&](const Finding& part) {
               return is_number_here(part) ||
                      (10 * part.box.width <= 13 * box.height &&
                       (box.height - part.box.height <= 6 || 5 * part.box.height >= 2 * box.height));
           });
}

// Unlike the numbers of pages, of which more follow.
bool stands_alone(const cv::Rect& box, const std::vector<Frame>& frames)
{
    return std::ranges::none_of(
        frames, [&](const Frame& other) { return !other.is_gap && is_beside(box, other.box); });
}

// Groups of controls have their name in the border too, but that is as large as what stands in them.
bool is_group_with_name(const Frame& frame, const Content& content, const std::vector<Finding>& parts,
                        const std::vector<Finding>& words)
{
    const cv::Rect& box = frame.box;
    std::string name;
    cv::Rect place;
    for (const Finding& word : words)
        if (word.box.y < box.y && bottom(word.box) > box.y && common_width(word.box, box) > 0) {
            name += word.text;
            place |= word.box;
        }
    return name.empty() ||
           (content.lines == 1 && 10 * capital_height(name, place.height) > 9 * content.capital) ||
           std::ranges::any_of(parts, [&](const Finding& part) { return part.box.x < centre(box).x; });
}

// The glow around a control has several edges, of which each may seem to be a frame. None of them contains
// the others.
bool is_glow(const cv::Rect& box, const cv::Rect& control)
{
    const int common = (box & control).area();
    return !contains(grown(box, FOCUS), control) && 10 * common >= 7 * (box.area() + control.area() - common);
}

// Two buttons that fill a frame, one below the other.
bool is_stack(const cv::Rect& box, const std::vector<Finding>& parts)
{
    return parts.size() == 2 && std::ranges::all_of(parts, [&](const Finding& part) {
               return 10 * part.box.width >= 9 * box.width && 5 * part.box.height >= 2 * box.height;
           });
}

// A text area has no more in it than the arrows of its scroll bar.
bool holds_controls(const std::vector<Finding>& parts, double scale)
{
    constexpr int GREATEST_ARROW = 24;
    return std::ranges::any_of(parts,
                               [&](const Finding& part) { return part.box.width > scale * GREATEST_ARROW; });
}

// Several controls side by side have a frame around them too.
bool is_group(const cv::Rect& box, Label label, const std::vector<Finding>& parts, double scale)
{
    if (is_stack(box, parts))
        return true;
    if (std::max(box.width, box.height) <= scale * GREATEST_TOOL)
        return false; // an icon with frames in it
    bool is_row = label == Label::BUTTON_ELEMENT && std::ranges::any_of(parts, [&](const Finding& part) {
                      return box.height - part.box.height <= 2 && box.width - part.box.width > scale * ARROW;
                  });
    if (is_row)
        return true;
    int width = 0;
    for (const Finding& part : parts)
        width += part.box.width;
    if (parts.size() == 1)
        return (2 * width > box.width || parts[0].label != Label::BUTTON_ELEMENT) &&
               (box.height - parts[0].box.height > scale * 8 || box.width - parts[0].box.width > scale * 60);
    return 5 * width > 3 * box.width;
}

bool is_around_controls(const Frame& frame, Label label, const Content& content,
                        const std::vector<Finding>& parts, const std::vector<Finding>& words, double scale)
{
    if (frame.notched && is_group_with_name(frame, content, parts, words))
        return true;
    auto is_field = [](const Finding& part) { return part.label == Label::INPUT_ELEMENT; };
    if (parts.size() > 1 && std::ranges::any_of(parts, is_field))
        return true;
    return label == Label::TEXT_AREA_ELEMENT ? holds_controls(parts, scale)
                                             : is_group(frame.box, label, parts, scale);
}

// Where a text with bold words and pictures is written: a bar of small buttons, and below it room for nothing
// but text. Returns that room.
std::vector<cv::Rect> find_editors(const std::vector<Frame>& frames, const std::vector<Finding>& controls,
                                   const std::vector<Finding>& words, const std::vector<Finding>& icons,
                                   double scale)
{
    constexpr int BORDER = 5, GREATEST_BAR = 110, LEAST_ROOM = 50, GREATEST_FOOT = 40, LEAST_TOOLS = 3;
    constexpr std::size_t LONGEST_SIGN = 2;
    auto are_in_line = [&](const cv::Rect& whole, const cv::Rect& part) {
        return std::abs(part.x - whole.x) <= BORDER && std::abs(right(part) - right(whole)) <= BORDER;
    };
    auto inside = [](const cv::Rect& box) {
        return [box](const Finding& finding) { return box.contains(centre(finding.box)); };
    };
    auto is_bar = [&](const cv::Rect& bar) {
        auto is_tool = [&](const Finding& word) {
            return word.text.size() <= LONGEST_SIGN && inside(bar)(word);
        };
        return std::ranges::count_if(icons, inside(bar)) + std::ranges::count_if(words, is_tool) >=
               LEAST_TOOLS;
    };
    auto is_room = [&](const cv::Rect& room) {
        Content content;
        add_words(content, room, words);
        return std::ranges::none_of(controls, inside(room)) && std::ranges::none_of(icons, inside(room)) &&
               content.wide_gaps <= content.lines / 2;
    };
    std::vector<cv::Rect> editors;
    for (const Frame& whole : frames) {
        const cv::Rect& box = whole.box;
        if (!whole.bordered || whole.goes_on || whole.in_row || box.height > scale * GREATEST_AREA_HEIGHT)
            continue;
        for (const Frame& lower : frames) {
            const cv::Rect& room = lower.box;
            const cv::Rect bar(box.x, box.y, box.width, room.y - box.y);
            if ((whole.divided || lower.outlined) && are_in_line(box, room) &&
                bar.height >= scale * LEAST_TOOL && bar.height <= scale * GREATEST_BAR &&
                room.height >= scale * LEAST_ROOM && room.height > bar.height &&
                bottom(room) <= bottom(box) + BORDER && bottom(box) - bottom(room) <= scale * GREATEST_FOOT &&
                is_bar(bar) && is_room(room)) {
                editors.push_back(room);
                break;
            }
        }
    }
    return editors;
}

// In place of its parts, but for such as the arrow of a list.
void add_control(std::vector<Finding>& found, Label label, const cv::Rect& box)
{
    std::erase_if(found, [&](const Finding& other) {
        bool is_part = other.label == Label::BUTTON_ELEMENT && label != Label::BUTTON_ELEMENT &&
                       other.box.x > centre(box).x;
        return contains(grown(box, FOCUS), other.box) && !is_part;
    });
    found.push_back({.label = label, .box = box});
}

}

std::vector<Frame> take_dashed_frames(std::vector<Finding>& icons, const std::vector<Finding>& words,
                                      const cv::Mat& picture)
{
    constexpr int BORDER = 3;
    std::vector<Frame> frames;
    std::erase_if(icons, [&](const Finding& icon) {
        const cv::Rect inside = grown(icon.box, -BORDER);
        if (2 * icon.box.width < 3 * icon.box.height ||
            std::ranges::none_of(words, [&](const Finding& word) { return contains(inside, word.box); }))
            return false;
        frames.push_back({.box = icon.box,
                          .border = BORDER,
                          .bordered = true,
                          .outlined = true,
                          .even = true,
                          .colour = picture.at<cv::Vec3b>(inside.tl())});
        return true;
    });
    return frames;
}

std::vector<Finding> find_controls(const cv::Mat& picture, const std::vector<Frame>& frames,
                                   const std::vector<Finding>& words, const std::vector<Finding>& icons,
                                   const std::vector<Finding>& small, double scale)
{
    std::vector<Finding> found;
    for (const Frame& frame : candidates(frames, picture, words, icons, small, scale)) {
        const Content content = content_of(frame, picture, words, icons, scale);
        if (is_panel(frame.box, content, small))
            continue;
        auto label =
            is_tile(frame, content, picture, scale) ? Label::BUTTON_ELEMENT : kind(frame, content, scale);
        if (label == Label::BUTTON_ELEMENT && is_highlighted_cell(frame.box, content, words, scale))
            continue;
        auto is_inside = [&](const Finding& other) { return contains(grown(frame.box, FOCUS), other.box); };
        std::vector<Finding> parts;
        std::ranges::copy_if(found, std::back_inserter(parts), is_inside);
        if (is_number_field(frame.box, parts, words) && stands_alone(frame.box, frames)) {
            for (Finding& part : found)
                if (is_inside(part) && is_number(part, words))
                    part.label = Label::INPUT_ELEMENT;
            continue;
        }
        auto is_glow_of = [&](const Finding& other) { return is_glow(frame.box, other.box); };
        if (label && !is_around_controls(frame, *label, content, parts, words, scale) &&
            std::ranges::none_of(found, is_glow_of))
            add_control(found, *label, frame.box);
    }
    correct_by_neighbours(found, frames, words, small, picture, scale);
    for (const cv::Rect& editor : find_editors(frames, found, words, icons, scale))
        found.push_back({.label = Label::TEXT_AREA_ELEMENT, .box = editor});
    return found;
}

}
