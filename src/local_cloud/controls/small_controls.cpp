#include "local_cloud/controls/small_controls.h"

#include "local_cloud/controls/cut_out.h"
#include "local_cloud/controls/relief.h"
#include "local_cloud/pixels/boxes.h"

#include <array>
#include <cstdlib>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_BOX = 9, GREATEST_BOX = 26; // on an ordinary display
constexpr int LEAST_CIRCLE = 10;
constexpr int GREATEST_CROSSED = 16;
constexpr int CLEAR_SIZE = 16; // in smaller ones, circles have straight sides and ticks are a blur
constexpr double LIKENESS = 0.55, LARGE_TICK_LIKENESS = 0.5;
constexpr int CLEAR_STEP = 36; // between two colours that a person tells apart, over three channels

int difference(const cv::Vec3b& a, const cv::Vec3b& b)
{
    return std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]);
}

// An "O" is hollow, and its stroke is thicker than the border of a radio button.
bool can_be_letter(const cv::Mat& picture, const cv::Rect& ring)
{
    cv::Point middle = centre(ring);
    cv::Vec3b inside = picture.at<cv::Vec3b>(middle), outside = picture.at<cv::Vec3b>(ring.tl());
    int stroke = 0;
    for (int x = ring.x; x < middle.x; ++x)
        stroke += difference(picture.at<cv::Vec3b>(middle.y, x), inside) > CLEAR_STEP;
    return difference(inside, outside) <= CLEAR_STEP && 10 * stroke >= ring.height;
}

// How much the strongest pixel of a piece differs from the ground beside it.
int strength(const cv::Mat& picture, const cv::Rect& piece)
{
    cv::Vec3b ground = picture.at<cv::Vec3b>(std::max(0, piece.y - 1), std::max(0, piece.x - 1));
    int strongest = 0;
    for (int y = piece.y; y < bottom(piece); ++y)
        for (int x = piece.x; x < right(piece); ++x)
            strongest = std::max(strongest, difference(picture.at<cv::Vec3b>(y, x), ground));
    return strongest;
}

// A word of its own stands on one line with letters of its height, and is as dark as they are.
bool is_lone_letter(const cv::Mat& picture, const cv::Rect& ring, const Ink& ink)
{
    int own = strength(picture, ring);
    return std::any_of(ink.blots.begin(), ink.blots.end(), [&](const Blot& blot) {
        int gap = -common_width(ring, blot.box);
        return gap >= 0 && gap <= ring.height && std::abs(blot.box.y - ring.y) <= 1 &&
               bottom(blot.box) >= bottom(ring) - 1 && 5 * own >= 4 * strength(picture, blot.box);
    });
}

// How many sides of a box are lines of one colour, apart from the corners. Those of B, D or M are not.
int straight_sides(const cv::Mat& picture, const cv::Rect& box)
{
    int corner = std::max(2, box.width / 4);
    std::vector<cv::Vec3b> colours;
    auto add = [&](cv::Point from, cv::Point step) {
        cv::Vec3b colour = picture.at<cv::Vec3b>(from + box.width / 2 * step);
        for (int i = corner; i < box.width - corner; ++i)
            if (difference(picture.at<cv::Vec3b>(from + i * step), colour) > CLEAR_STEP)
                return;
        colours.push_back(colour);
    };
    cv::Point last(right(box) - 1, bottom(box) - 1);
    add(box.tl(), {1, 0});
    add(box.tl(), {0, 1});
    add(last, {-1, 0});
    add(last, {0, -1});
    bool is_one_line = std::ranges::all_of(
        colours, [&](const cv::Vec3b& colour) { return difference(colour, colours.front()) <= CLEAR_STEP; });
    if (colours.size() == 4) // unlike the white above an H
        return difference(colours[0], picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2))) > CLEAR_STEP / 2 ? 4
                                                                                                          : 0;
    return is_one_line ? static_cast<int>(colours.size()) : 0;
}

// Soft shadows make a control a pixel larger than its border.
cv::Rect without_shadow(const cv::Mat& picture, cv::Rect box)
{
    cv::Point middle = centre(box);
    auto is_faint = [&](cv::Point edge, cv::Point inwards) {
        cv::Vec3b ground = picture.at<cv::Vec3b>(edge - inwards);
        return 3 * difference(picture.at<cv::Vec3b>(edge), ground) <
               difference(picture.at<cv::Vec3b>(edge + inwards), ground);
    };
    if (is_faint({middle.x, bottom(box) - 1}, {0, -1}))
        --box.height;
    if (is_faint({right(box) - 1, middle.y}, {-1, 0}))
        --box.width;
    if (is_faint({middle.x, box.y}, {0, 1}))
        box += cv::Point(0, 1), --box.height;
    if (is_faint({box.x, middle.y}, {1, 0}))
        box += cv::Point(1, 0), --box.width;
    return box;
}

// The dotted frame around what has the focus may touch it, and is too short there to be known for what it is.
cv::Rect without_dots(const cv::Mat& picture, cv::Rect box)
{
    constexpr int LONGEST_DOT = 3;
    auto is_dotted = [&](cv::Point from, cv::Point to) {
        const cv::Point step(to.x > from.x, to.y > from.y);
        for (int length = 1; from != to; from += step)
            if (difference(picture.at<cv::Vec3b>(from), picture.at<cv::Vec3b>(from + step)) > CLEAR_STEP)
                length = 1;
            else if (++length > LONGEST_DOT)
                return false;
        return true;
    };
    const cv::Point first = box.tl(), last(right(box) - 1, bottom(box) - 1);
    if (is_dotted(first, {last.x, first.y}))
        ++box.y, --box.height;
    if (is_dotted({first.x, last.y}, last))
        --box.height;
    if (is_dotted(first, {first.x, last.y}))
        ++box.x, --box.width;
    if (is_dotted({last.x, first.y}, last))
        --box.width;
    return box;
}

// The knob of a slider sits on a line, that of a toggle in its track.
bool is_knob(const cv::Mat& picture, const cv::Rect& box)
{
    cv::Rect around = grown(box, 2);
    cv::Vec3b corner = picture.at<cv::Vec3b>(around.tl());
    cv::Point middle = centre(box), last(right(around) - 1, bottom(around) - 1);
    for (cv::Point beside : {cv::Point(around.x, middle.y), cv::Point(last.x, middle.y),
                             cv::Point(middle.x, around.y), cv::Point(middle.x, last.y)})
        if (difference(picture.at<cv::Vec3b>(beside), corner) > CLEAR_STEP / 2)
            return true;
    return false;
}

// The knob of a slider may differ little from its ground, but the line goes on at both sides of it.
bool is_on_line(const cv::Mat& picture, const cv::Rect& box)
{
    constexpr int FAINT = 12;
    const cv::Rect around = grown(box, 2);
    const cv::Point middle = centre(box);
    const cv::Vec3b corner = picture.at<cv::Vec3b>(around.tl());
    const int reach = box.width / 2;
    // The ground may become darker from one end of a side to the other.
    auto is_crossed = [&](cv::Point side, cv::Point along) {
        const cv::Vec3d begin = picture.at<cv::Vec3b>(side - reach * along),
                        end = picture.at<cv::Vec3b>(side + reach * along);
        for (int i = -box.width / 4; i <= box.width / 4; ++i) {
            const cv::Vec3d ground = begin + (end - begin) * (double(i + reach) / (2 * reach));
            const auto colour = picture.at<cv::Vec3b>(side + i * along);
            if (std::min(difference(colour, ground), difference(colour, corner)) > FAINT)
                return true;
        }
        return false;
    };
    return (is_crossed({around.x, middle.y}, {0, 1}) && is_crossed({right(around) - 1, middle.y}, {0, 1})) ||
           (is_crossed({middle.x, around.y}, {1, 0}) && is_crossed({middle.x, bottom(around) - 1}, {1, 0}));
}

// Shares its border with another of its size.
bool is_cell(const cv::Rect& box, const std::vector<Shape>& shapes)
{
    return std::ranges::any_of(shapes, [&](const Shape& other) {
        int across = std::abs(other.box.x - box.x), down = std::abs(other.box.y - box.y);
        return std::abs(other.box.width - box.width) <= 1 && std::abs(other.box.height - box.height) <= 1 &&
               ((across <= 1 && std::abs(down - box.height) <= 1) ||
                (down <= 1 && std::abs(across - box.width) <= 1));
    });
}

// The clock or the calendar in a field for times and dates, the arrow of a list: what follows a check box is
// its text, unless several stand in a row.
bool is_in_field(const cv::Rect& box, const std::vector<Frame>& frames, const std::vector<Shape>& shapes,
                 const Ink& ink, double scale)
{
    constexpr int GREATEST_FIELD_HEIGHT = 60, BORDER = 3, LEAST_LETTER = 5;
    auto is_last_in = [&](const cv::Rect& field) {
        return std::ranges::none_of(ink.blots, [&](const Blot& blot) {
            return blot.box.x >= right(box) && blot.box.height >= LEAST_LETTER &&
                   contains(grown(field, -BORDER), blot.box);
        });
    };
    auto is_one_of_several = [&](const cv::Rect& field) {
        return std::ranges::any_of(shapes, [&](const Shape& other) {
            return contains(field, other.box) && right(other.box) < box.x &&
                   std::abs(other.box.y - box.y) <= 1 && std::abs(other.box.width - box.width) <= 1 &&
                   std::abs(other.box.height - box.height) <= 1;
        });
    };
    return std::ranges::any_of(frames, [&](const Frame& frame) {
        const cv::Rect& field = frame.box;
        const int off_the_middle = std::abs(centre(field).y - centre(box).y); // below the name of the field
        return frame.bordered && !frame.goes_on && contains(field, box) && field.width >= 5 * box.width &&
               field.height <= scale * GREATEST_FIELD_HEIGHT && 6 * off_the_middle <= field.height &&
               box.x - field.x >= 2 * box.width && is_last_in(field) && !is_one_of_several(field);
    });
}

// The round arrow on a button, which has nothing else on it.
bool is_on_button(const cv::Rect& box, const std::vector<Frame>& frames)
{
    constexpr int OFF_MIDDLE = 2;
    return std::ranges::any_of(frames, [&](const Frame& frame) {
        const cv::Point off = centre(frame.box) - centre(box);
        return frame.bordered && !frame.goes_on && !frame.in_row && frame.box.width >= 2 * box.width &&
               frame.box.width <= 3 * box.width &&
               std::abs(frame.box.width - frame.box.height) <= OFF_MIDDLE &&
               std::max(std::abs(off.x), std::abs(off.y)) <= OFF_MIDDLE;
    });
}

// The border is as thick at the top as at the bottom, unlike the head of a calendar.
bool has_even_border(const cv::Mat& picture, const cv::Rect& box)
{
    const cv::Point middle = centre(box);
    auto reach = [&](int step) {
        int y = middle.y;
        while (y > box.y && y < bottom(box) - 1 &&
               difference(picture.at<cv::Vec3b>(y, middle.x), picture.at<cv::Vec3b>(middle)) <= CLEAR_STEP)
            y += step;
        return y;
    };
    return std::abs((reach(-1) - box.y) - (bottom(box) - 1 - reach(1))) <= 1;
}

enum class Side
{
    behind,
    in_front,
};

// Whether a letter that is no higher than this stands beside a control.
bool has_label(const cv::Rect& box, const Ink& ink, int greatest_letter, Side side = Side::behind)
{
    constexpr int LEAST_LETTER = 5;
    return std::ranges::any_of(ink.blots, [&](const Blot& blot) {
        const int gap = side == Side::behind ? blot.box.x - right(box) : box.x - right(blot.box);
        return gap > 1 && gap <= box.width && blot.box.height >= LEAST_LETTER &&
               blot.box.height <= greatest_letter && common_height(blot.box, box) >= LEAST_LETTER;
    });
}

// Between the border of a control and what is in it. Those that are disabled are faint; where a text stands
// right beside them, they are still no part of a picture.
int least_step(const cv::Rect& box, const Ink& ink)
{
    constexpr int FAINT_STEP = 18;
    return has_label(box, ink, box.height) || has_label(box, ink, box.height, Side::in_front) ? FAINT_STEP
                                                                                              : CLEAR_STEP;
}

int brightness(const cv::Vec3b& colour)
{
    return colour[0] + colour[1] + colour[2];
}

// Some older programs fill the box: sunken when it is checked, raised when only a part of its group is.
IconCategory filled_state(const cv::Mat& picture, const cv::Rect& box, const cv::Vec3b& filling)
{
    constexpr int CLEARLY_DARKER = 100;
    const cv::Vec3b outside = picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2));
    const int darker = brightness(outside) - brightness(filling);
    switch (relief(picture, box)) {
    case Relief::SUNKEN:
        return darker > CLEARLY_DARKER ? IconCategory::CHECK : IconCategory::SQUARE;
    case Relief::RAISED:
        return darker > CLEAR_STEP ? IconCategory::MINUS : IconCategory::SQUARE;
    default:
        return IconCategory::SQUARE;
    }
}

// A dark square in a light box, with a gap around it.
bool is_partly_checked(const cv::Mat& picture, const cv::Rect& box)
{
    constexpr int GAP = 1, BORDER = 2;
    const cv::Point middle = centre(box);
    const cv::Vec3b gap = picture.at<cv::Vec3b>(box.y + GAP, middle.x),
                    outside = picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2));
    if (brightness(gap) < brightness(outside))
        return false;
    for (int y = box.y + GAP; y < bottom(box) - GAP; ++y)
        for (int x = box.x + GAP; x < right(box) - GAP; ++x) {
            const bool is_gap = !contains(grown(box, -BORDER), {x, y, 1, 1});
            const int darker = brightness(gap) - brightness(picture.at<cv::Vec3b>(y, x));
            if (is_gap ? std::abs(darker) > 2 * CLEAR_STEP : darker < 2 * CLEAR_STEP)
                return false;
        }
    return true;
}

constexpr double SURE = 0.95;

// An icon on a small button, or one whose outline is a square or a circle, such as a calendar.
bool is_icon(const IconGuess& guess)
{
    using enum IconCategory;
    constexpr std::array MARKS{UNKNOWN, CHECK, X, MINUS, STOP, MAXIMIZE, INFO}; // a check box looks like them
    return guess.odds >= SURE && std::ranges::find(MARKS, guess.category) == MARKS.end();
}

// Some programs don't enlarge their check boxes with the text: a white square right in front of a higher
// letter.
bool is_beside_large_text(const cv::Mat& picture, const cv::Rect& box, const Ink& ink)
{
    constexpr int GREATEST_RATIO = 3, WHITE = 3 * 250;
    return box.width > LEAST_BOX && straight_sides(picture, box) == 4 &&
           brightness(picture.at<cv::Vec3b>(box.tl() + cv::Point(1, 1))) >= WHITE &&
           has_label(box, ink, GREATEST_RATIO * box.height);
}

// What is drawn in a check box stands on this. In small ones a cross goes from corner to corner.
cv::Vec3b ground_in(const cv::Mat& picture, const cv::Rect& inside)
{
    const cv::Point last(right(inside) - 1, bottom(inside) - 1), middle = centre(inside);
    const auto corner = picture.at<cv::Vec3b>(inside.tl()), side = picture.at<cv::Vec3b>(inside.y, middle.x);
    auto all_are = [&](const cv::Vec3b& colour, const auto& points) {
        return std::ranges::all_of(points, [&](cv::Point point) {
            return difference(picture.at<cv::Vec3b>(point), colour) <= CLEAR_STEP;
        });
    };
    const bool is_cross =
        all_are(corner, std::array{last, cv::Point(inside.x, last.y), cv::Point(last.x, inside.y), middle}) &&
        all_are(side, std::array{cv::Point(middle.x, last.y), cv::Point(inside.x, middle.y),
                                 cv::Point(last.x, middle.y)});
    return is_cross ? side : corner;
}

// The state of a check box, or nothing when the square holds something else.
std::optional<IconCategory> state(const cv::Mat& picture, const cv::Rect& box, const Ink& ink,
                                  const GlyphBook& book)
{
    if (is_partly_checked(picture, box))
        return IconCategory::MINUS;
    cv::Rect inside = grown(box, -std::max(2, box.width / 5));
    cv::Vec3b ground = ground_in(picture, inside);
    cv::Mat contrast(inside.size(), CV_16S);
    for (int y = 0; y < contrast.rows; ++y)
        for (int x = 0; x < contrast.cols; ++x)
            contrast.at<short>(y, x) = difference(picture.at<cv::Vec3b>(inside.y + y, inside.x + x), ground);
    // A mark stands out more than the shades of a box that looks like glass or metal.
    cv::Mat mark = contrast > std::max<double>(2 * CLEAR_STEP, cv::norm(contrast, cv::NORM_INF) / 2);
    if (20 * cv::countNonZero(mark) < inside.area()) {
        cv::Vec3b border = picture.at<cv::Vec3b>(box.y, centre(box).x),
                  outside = picture.at<cv::Vec3b>(box.y - 2, centre(box).x);
        bool is_light = cv::sum(ground)[0] > cv::sum(outside)[0]; // unlike a bullet
        int contrast = difference(ground, outside);
        const int least = least_step(box, ink);
        bool is_hollow = contrast > least && (is_light || contrast < 4 * CLEAR_STEP);
        bool is_empty = has_even_border(picture, box) && (is_hollow || difference(ground, border) > least);
        return is_empty ? std::optional(filled_state(picture, box, ground)) : std::nullopt;
    }
    if (relief(picture, box) == Relief::RAISED)
        return {}; // a button with an icon
    cv::Rect place = cv::boundingRect(mark);
    cv::Mat drawn = mark(place);
    const IconGuess guess = book.icon(drawn_on(ground, picture(place + inside.tl())));
    if (is_icon(guess))
        return {};
    if (book.mark(drawn, IconCategory::CHECK) >= (box.width < CLEAR_SIZE ? LIKENESS : LARGE_TICK_LIKENESS))
        return IconCategory::CHECK;
    // A cross on grey closes or deletes something, and so does one on a larger button.
    const bool is_light = brightness(ground) > brightness(picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2))),
               is_small = box.width <= GREATEST_CROSSED || has_label(box, ink, 4 * box.height / 5);
    if (is_light && is_small &&
        (book.mark(drawn, IconCategory::X) >= LIKENESS ||
         (guess.category == IconCategory::X && guess.odds >= SURE)))
        return IconCategory::CHECK;
    constexpr int LEAST_PARTLY_CHECKED = 12; // others open the branch of a tree
    bool is_in_the_middle = std::abs(place.y - (inside.height - place.br().y)) <= 2; // unlike "minimise"
    const int size = cv::countNonZero(drawn);
    bool is_line = place.width >= 2 * place.height && 4 * size >= 3 * place.area();
    bool is_apart = place.x > 0 && place.y > 0 && place.br().x < inside.width && place.br().y < inside.height;
    bool is_square =
        is_apart && std::abs(place.width - place.height) <= 1 && 2 * place.width >= inside.width &&
        std::abs(place.x - (inside.width - place.br().x)) <= 1 && 10 * size >= 9 * place.area() &&
        difference(picture.at<cv::Vec3b>(centre(box)), picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2))) >
            2 * CLEAR_STEP; // unlike a calendar
    if (is_in_the_middle && is_square)
        return IconCategory::MINUS;
    if (box.width >= LEAST_PARTLY_CHECKED && is_in_the_middle && is_line &&
        book.mark(drawn, IconCategory::MINUS) >= LIKENESS)
        return IconCategory::MINUS; // partly checked
    return {};
}

// A ring that is empty or has a dot in it: inside, all pixels at one distance from the middle have one
// colour, or that of its neighbours where it is drawn roughly. Other icons in a ring, such as a person, a
// cross or an "i", are not like that.
bool is_concentric(const cv::Mat& picture, const cv::Rect& box)
{
    const int border = relief(picture, box) == Relief::FLAT ? 2 : 3; // one that is lit has several colours
    cv::Mat inside = picture(grown(box, -std::max(border, box.width / 6)));
    auto distance = [&](int x, int y) { // from the middle, in half pixels
        return cvRound(std::hypot(2 * x - inside.cols + 1, 2 * y - inside.rows + 1));
    };
    struct Circle
    {
        cv::Vec3d sum;
        int pixels = 0;
    };
    std::vector<Circle> circles(distance(0, 0) + 1);
    int contrast = 0;
    for (int y = 0; y < inside.rows; ++y)
        for (int x = 0; x < inside.cols; ++x) {
            Circle& circle = circles[distance(x, y)];
            circle.sum += inside.at<cv::Vec3b>(y, x);
            ++circle.pixels;
            contrast = std::max(contrast, difference(inside.at<cv::Vec3b>(y, x),
                                                     inside.at<cv::Vec3b>(centre({{}, inside.size()}))));
        }
    const int clear = std::max(2 * CLEAR_STEP, contrast / 4); // the edges of a strong dot are uneven
    std::size_t odd = 0;
    for (int y = 0; y < inside.rows; ++y)
        for (int x = 0; x < inside.cols; ++x) {
            int least = distance(x, y), nearest = 1000;
            for (int i = std::max(0, least - 1); i <= std::min<int>(least + 1, circles.size() - 1); ++i)
                if (circles[i].pixels > 0)
                    nearest = std::min(
                        nearest, difference(inside.at<cv::Vec3b>(y, x), circles[i].sum / circles[i].pixels));
            odd += nearest > clear;
        }
    return 20 * odd <= inside.total();
}

// A box may have corners so round that it is nearly a circle, but it fills more of them.
bool fills_corners(const cv::Mat& picture, const cv::Rect& box)
{
    constexpr int STRONG_STEP = 4 * CLEAR_STEP;
    const cv::Vec3b outside = picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2));
    const cv::Rect inner = grown(box, -box.width / 10);
    const cv::Point last(right(inner) - 1, bottom(inner) - 1);
    return std::ranges::all_of(
        std::array{inner.tl(), last, cv::Point(inner.x, last.y), cv::Point(last.x, inner.y)},
        [&](cv::Point corner) { return difference(picture.at<cv::Vec3b>(corner), outside) > STRONG_STEP; });
}

bool is_of_one_colour(const cv::Mat& picture, const cv::Rect& box, int least_step)
{
    cv::Point middle = centre(box);
    for (int y = box.y; y < middle.y; ++y)
        if (difference(picture.at<cv::Vec3b>(y, middle.x), picture.at<cv::Vec3b>(middle)) > least_step)
            return false;
    return true;
}

bool is_plain(const cv::Mat& picture, cv::Point middle)
{
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x)
            if (difference(picture.at<cv::Vec3b>(middle + cv::Point(x, y)), picture.at<cv::Vec3b>(middle)) >
                CLEAR_STEP)
                return false;
    return true;
}

// In dark windows, empty radio buttons are a little darker than what is around them, as fields are, and may
// have no outline that anybody sees.
bool is_sunken_radio_button(const cv::Mat& picture, const cv::Rect& box, const Ink& ink)
{
    constexpr int DARK = 3 * 96, LEAST_STEP = 18, GREATEST_STEP = 3 * 32;
    const int ground = brightness(picture.at<cv::Vec3b>(box.tl() - cv::Point(2, 2))),
              step = ground - brightness(picture.at<cv::Vec3b>(centre(box)));
    return ground <= DARK && step >= LEAST_STEP && step <= GREATEST_STEP && has_label(box, ink, box.height);
}

// A knob fills one end of the track.
bool is_toggle(const cv::Mat& picture, const Shape& shape, const std::vector<Shape>& shapes)
{
    const cv::Rect& box = shape.box;
    if (box.height < 12 || box.height > 40 || 2 * box.width < 3 * box.height ||
        2 * box.width > 5 * box.height || 3 * shape.radius < box.height)
        return false;
    bool has_knob = std::ranges::any_of(shapes, [&](const Shape& knob) {
        return knob.is_circle() && 4 * knob.box.height >= 3 * box.height && contains(box, knob.box) &&
               std::min(knob.box.x - box.x, right(box) - right(knob.box)) <= box.height / 4;
    });
    if (has_knob)
        return true;
    cv::Point left(box.x + box.height / 2, centre(box).y),
        right_end(right(box) - box.height / 2, centre(box).y);
    return is_plain(picture, left) && is_plain(picture, right_end) &&
           difference(picture.at<cv::Vec3b>(left), picture.at<cv::Vec3b>(right_end)) > CLEAR_STEP;
}

// A toggle whose knob is higher than its track: the track goes on at one side of the knob, and ends soon.
std::optional<cv::Rect> toggle_around(const cv::Mat& picture, const cv::Rect& knob)
{
    constexpr int SHADOW = 4;
    const cv::Rect screen({}, picture.size());
    const cv::Point middle = centre(knob);
    for (int outwards : {-1, 1}) {
        const int edge = outwards < 0 ? knob.x : right(knob) - 1,
                  other_edge = knob.x + right(knob) - 1 - edge;
        const cv::Point begin(edge + outwards * SHADOW, middle.y),
            beside(other_edge - outwards * SHADOW, middle.y);
        if (!screen.contains(begin) || !screen.contains(beside))
            continue;
        const auto track = picture.at<cv::Vec3b>(begin), ground = picture.at<cv::Vec3b>(beside);
        auto reach = [&](cv::Point from, cv::Point step) { // on the track
            int length = 0;
            while (length <= knob.width && screen.contains(from) &&
                   difference(picture.at<cv::Vec3b>(from), track) <= CLEAR_STEP)
                from += step, ++length;
            return length;
        };
        const int length = SHADOW + reach(begin, {outwards, 0}),
                  height = reach(begin, {0, -1}) + reach(begin, {0, 1}) - 1;
        if (difference(track, ground) > CLEAR_STEP && 2 * length >= knob.width && length <= knob.width &&
            5 * height >= 2 * knob.height && height < knob.height)
            return cv::Rect(std::min(knob.x, edge + outwards * length), knob.y, knob.width + length,
                            knob.height);
    }
    return {};
}

bool is_of_one_colour(const cv::Mat& inside)
{
    const auto middle = inside.at<cv::Vec3b>(inside.rows / 2, inside.cols / 2);
    return std::all_of(inside.begin<cv::Vec3b>(), inside.end<cv::Vec3b>(),
                       [&](const cv::Vec3b& colour) { return difference(colour, middle) <= CLEAR_STEP; });
}

// The chosen one of several radio buttons may be filled to its edge. Then it stands in one line with another
// and is as large, and its text follows.
bool is_filled_radio_button(const cv::Mat& picture, const Shape& shape, const std::vector<Finding>& found,
                            const Ink& ink)
{
    constexpr int GREATEST_DISTANCE = 400, LEAST_LETTER = 5;
    const cv::Rect& box = shape.box;
    auto is_like = [&](const Finding& other) {
        const cv::Point off = centre(other.box) - centre(box);
        return other.label == TarvikCoreElementLabels::RADIO_BUTTON_ELEMENT &&
               std::abs(other.box.width - box.width) <= 2 &&
               std::min(std::abs(off.x), std::abs(off.y)) <= 1 &&
               std::max(std::abs(off.x), std::abs(off.y)) <= GREATEST_DISTANCE;
    };
    auto is_text = [&](const Blot& blot) {
        const int gap = blot.box.x - right(box);
        return gap > 1 && gap <= 2 * box.width && blot.box.height >= LEAST_LETTER &&
               2 * common_height(blot.box, box) > blot.box.height;
    };
    return shape.is_circle() && is_of_one_colour(picture(grown(box, -box.width / 4))) &&
           std::ranges::any_of(found, is_like) && std::ranges::any_of(ink.blots, is_text);
}

// Unlike the digits in a low field.
bool is_in_one_piece(const cv::Mat& inside)
{
    const auto ground = inside.at<cv::Vec3b>(0, 0);
    cv::Mat strength(inside.size(), CV_16S), labels;
    for (int y = 0; y < inside.rows; ++y)
        for (int x = 0; x < inside.cols; ++x)
            strength.at<short>(y, x) = difference(inside.at<cv::Vec3b>(y, x), ground);
    return cv::connectedComponents(strength > cv::norm(strength, cv::NORM_INF) / 2, labels) <= 2;
}

// The mark in a check box may look like no other. Then it stands in one column with an empty one of its size
// and colours, and its text follows.
bool is_marked_check_box(const cv::Mat& picture, const cv::Rect& box, const std::vector<Finding>& found,
                         const Ink& ink)
{
    constexpr int GREATEST_DISTANCE = 400, LEAST_SIZE = 12, LEAST_LETTER = 5, BORDER = 2; // unlike a branch
    auto is_like = [&](const Finding& other) {
        const cv::Point corner(BORDER, BORDER), off = other.box.tl() - box.tl();
        return other.icon == IconCategory::SQUARE && std::abs(other.box.width - box.width) <= 1 &&
               std::abs(off.x) <= 1 && std::abs(off.y) <= GREATEST_DISTANCE &&
               difference(picture.at<cv::Vec3b>(box.tl()), picture.at<cv::Vec3b>(other.box.tl())) <=
                   CLEAR_STEP &&
               difference(picture.at<cv::Vec3b>(box.tl() + corner),
                          picture.at<cv::Vec3b>(other.box.tl() + corner)) <= CLEAR_STEP;
    };
    auto is_text = [&](const Blot& blot) {
        const int gap = blot.box.x - right(box);
        return gap > 1 && gap <= box.width && blot.box.height >= LEAST_LETTER &&
               2 * common_height(blot.box, box) > blot.box.height;
    };
    return box.width >= LEAST_SIZE && straight_sides(picture, box) == 4 &&
           std::ranges::any_of(found, is_like) && std::ranges::any_of(ink.blots, is_text) &&
           is_in_one_piece(picture(grown(box, -std::max(2, box.width / 8))));
}

// The radio buttons of some older programs are diamonds, lit from above like their other controls. Signs and
// bullets of this form have one colour all around.
bool is_diamond_button(const cv::Mat& picture, const cv::Rect& box)
{
    constexpr int LEAST_SIZE = 9, GREATEST_SIZE = 30;
    if (std::abs(box.width - box.height) > 1 || box.width < LEAST_SIZE || box.width > GREATEST_SIZE ||
        !contains(cv::Rect({}, picture.size()), box))
        return false;
    const cv::Vec3b ground = picture.at<cv::Vec3b>(box.tl());
    auto is_drawn = [&](int x, int y) {
        return difference(picture.at<cv::Vec3b>(y, x), ground) > CLEAR_STEP;
    };
    for (int y = box.y; y < bottom(box); ++y) {
        const double off = std::abs(y + 0.5 - box.y - box.height / 2.0),
                     half = box.width * (0.5 - off / (box.height + 1));
        int first = box.x, last = right(box) - 1;
        while (first < right(box) && !is_drawn(first, y))
            ++first;
        while (last > first && !is_drawn(last, y))
            --last;
        const double middle = box.x + box.width / 2.0;
        if (std::abs(middle - half - first) > 1.5 || std::abs(last + 1 - middle - half) > 1.5)
            return false;
    }
    const cv::Point middle = centre(box);
    return difference(picture.at<cv::Vec3b>(box.y, middle.x),
                      picture.at<cv::Vec3b>(bottom(box) - 1, middle.x)) > CLEAR_STEP &&
           is_plain(picture, middle);
}

// Whether there is as much room at both sides as between two words. A small letter "O" has a thicker stroke.
bool stands_apart(const cv::Rect& box, const Ink& ink)
{
    const int room = box.height < CLEAR_SIZE ? 2 : (box.height + 4) / 5;
    return std::ranges::none_of(ink.blots, [&](const Blot& blot) {
        return !contains(grown(box, 1), blot.box) && common_height(blot.box, box) > 0 &&
               -common_width(blot.box, box) < room;
    });
}

}

std::vector<int> ink_of_outlines(const cv::Mat& picture, const Ink& ink, const std::vector<Shape>& shapes)
{
    constexpr int LEAST_OUTLINE = 12; // smaller letters are a blur
    const cv::Rect screen({}, picture.size());
    std::vector<int> found;
    for (const Shape& shape : shapes) {
        const cv::Rect& box = shape.box;
        if (std::abs(box.width - box.height) > 1 || box.width < LEAST_OUTLINE || box.width > GREATEST_BOX ||
            shape.ground >= 0 || !contains(screen, grown(box, 2)) || can_be_letter(picture, box) ||
            !stands_apart(box, ink))
            continue;
        std::vector<int> drawn;
        for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i)
            if (contains(grown(box, 1), ink.blots[i].box))
                drawn.push_back(i);
        if (shape.is_circle() ? is_concentric(picture, box)
                              : straight_sides(picture, box) == 4 && // unlike a button with a sign on it
                                    is_of_one_colour(picture(grown(box, -std::max(2, box.width / 5)))))
            found.insert(found.end(), drawn.begin(), drawn.end());
    }
    return found;
}

std::vector<Finding> find_small_controls(const cv::Mat& picture, const Ink& ink,
                                         const std::vector<Shape>& shapes, const std::vector<Frame>& frames,
                                         const GlyphBook& book, double scale)
{
    using Label = TarvikCoreElementLabels;
    const double least_box = LEAST_BOX * std::max(1.0, 0.85 * scale); // beside somewhat larger letters
    std::vector<Shape> candidates = shapes;
    for (const Frame& frame : frames) // whose border may be too faint to be ink
        if (!frame.goes_on && !frame.in_row && !frame.is_gap)
            candidates.push_back({.box = frame.box, .inside = frame.box, .radius = frame.corner});
    std::vector<Finding> found;
    auto known = [&](const cv::Rect& box) {
        return std::any_of(found.begin(), found.end(),
                           [&](const Finding& other) { return (other.box & box).area() > 0; });
    };
    std::vector<Shape> tracks = shapes;
    for (const Frame& frame : frames)
        tracks.push_back({.box = frame.box, .inside = frame.box, .radius = frame.radius()});
    for (const Shape& track : tracks)
        if (is_toggle(picture, track, shapes) && !known(track.box))
            found.push_back({.label = Label::TOGGLE_ELEMENT, .box = track.box});
    std::vector<cv::Rect> knobs;
    for (const Shape& shape : tracks)
        if (shape.is_circle())
            knobs.push_back(shape.box);
    for (const Blot& blot : ink.blots) // the shadow of a white one on white
        if (blot.box.width >= CLEAR_SIZE && blot.box.height >= LEAST_BOX &&
            is_plain(picture, centre(blot.box)))
            knobs.push_back(blot.box);
    for (const cv::Rect& knob : knobs)
        if (std::abs(knob.width - knob.height) <= 2 && knob.width >= CLEAR_SIZE &&
            knob.width <= scale * GREATEST_BOX)
            if (auto toggle = toggle_around(picture, knob); toggle && !known(*toggle))
                found.push_back({.label = Label::TOGGLE_ELEMENT, .box = *toggle});
    cv::Rect screen(0, 0, picture.cols, picture.rows);
    for (const Shape& shape : candidates) {
        if (!contains(screen, grown(shape.box, 2)))
            continue; // cut off by the edge of the screen
        cv::Rect box =
            without_shadow(picture, shape.is_circle() ? shape.box : without_dots(picture, shape.box));
        if (std::abs(box.width - box.height) > 1 || box.width > scale * GREATEST_BOX ||
            (box.width < least_box && !is_beside_large_text(picture, box, ink)) || known(box) ||
            is_on_line(picture, box) || is_cell(box, shapes) ||
            is_in_field(box, frames, shapes, ink, scale) || is_on_button(box, frames))
            continue;
        const int sides = straight_sides(picture, box);
        const bool is_solid = shape.is_circle() && fills_corners(picture, box);
        if (shape.is_circle() && !is_solid && (sides < 4 || box.width < CLEAR_SIZE)) {
            if (std::min(box.width, box.height) >= LEAST_CIRCLE && is_concentric(picture, box) &&
                (!is_of_one_colour(picture, box, least_step(box, ink)) ||
                 is_sunken_radio_button(picture, box, ink)) &&
                !is_knob(picture, box) &&
                !(can_be_letter(picture, box) &&
                  (is_within_word(box, ink) || is_lone_letter(picture, box, ink))))
                found.push_back({.label = Label::RADIO_BUTTON_ELEMENT, .box = box});
        } else if ((is_solid || sides >= 3) && !is_within_word(box, ink)) {
            // A large tick goes through one of them.
            if (auto ticked = state(picture, box, ink, book);
                ticked && (sides == 4 || ticked == IconCategory::CHECK))
                found.push_back({.label = Label::CHECK_BOX_ELEMENT, .box = box, .icon = ticked});
        }
    }
    std::erase_if(found, [&](const Finding& control) {
        const cv::Vec3b ground = picture.at<cv::Vec3b>(control.box.tl() - cv::Point(2, 2));
        const auto whole = cut_out_around(picture, control.box);
        const bool is_part =
                       whole && !contains(grown(control.box, 1), whole->box), // as in a magnifying glass
            is_empty_box = control.icon == IconCategory::SQUARE;              // looks like many things
        return (!is_empty_box && is_icon(book.icon(drawn_on(ground, picture(control.box))))) ||
               (whole && (is_part || !is_empty_box) && is_icon(book.icon(whole->drawn)));
    });
    for (const Blot& blot : ink.blots)
        if (!known(blot.box) && is_diamond_button(picture, blot.box))
            found.push_back({.label = Label::RADIO_BUTTON_ELEMENT, .box = blot.box});
    const std::vector<Finding> outlined = found;
    for (const Shape& shape : shapes)
        if (contains(screen, grown(shape.box, 2)) && std::abs(shape.box.width - shape.box.height) <= 1 &&
            shape.box.width <= scale * GREATEST_BOX && !known(shape.box) &&
            is_marked_check_box(picture, shape.box, outlined, ink))
            found.push_back(
                {.label = Label::CHECK_BOX_ELEMENT, .box = shape.box, .icon = IconCategory::CHECK});
    for (const Shape& shape : shapes)
        if (contains(screen, grown(shape.box, 2)) && std::abs(shape.box.width - shape.box.height) <= 1 &&
            shape.box.width >= least_box && shape.box.width <= scale * GREATEST_BOX && !known(shape.box) &&
            is_filled_radio_button(picture, shape, outlined, ink))
            found.push_back({.label = Label::RADIO_BUTTON_ELEMENT, .box = shape.box});
    return found;
}

}
