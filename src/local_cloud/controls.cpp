#include "local_cloud/controls.h"

#include "local_cloud/boxes.h"

#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_HEIGHT = 15;
constexpr int GREATEST_LINE_HEIGHT = 72; // of a button with one line of text
constexpr int GREATEST_FIELD_HEIGHT = 60;
constexpr int GREATEST_SIGN = 48;
constexpr int GREATEST_BUTTON_WIDTH = 640;
constexpr int GREATEST_AREA_HEIGHT = 700;
constexpr int LEAST_FIELD_WIDTH = 36;
constexpr int LEAST_AREA_WIDTH = 90;
constexpr int FIELD_PADDING = 24;    // at most, between the side of a field and its text
constexpr int GREATEST_ICON_GAP = 8; // between an icon and the text that it belongs to
constexpr int FIELD_SIGN = 20;       // such as the magnifying glass in front of the text
constexpr int ARROW = 16;            // of a list that drops down; pushes the text off the middle

using Label = TarvikCoreElementLabels;

// What stands in a shape and in no smaller one.
struct Content
{
    cv::Rect text; // around all words, and the icon beside a single line of them
    cv::Rect icon; // the last one, where there is no text
    int icons = 0;
    int lines = 0;
    int widest_gap = 0; // between its words
    bool has_shapes = false;
};

struct Neighbours
{
    bool beside = false, stacked = false; // share a side with a shape of the same height, or the same width
};

Neighbours neighbours(const Shape& shape, const std::vector<Shape>& shapes)
{
    Neighbours found;
    const cv::Rect& a = shape.inside;
    for (const Shape& other : shapes) {
        const cv::Rect& b = other.inside;
        if (other.ground < 0 || &other == &shape)
            continue;
        int gap_x = -common_width(a, b), gap_y = -common_height(a, b);
        found.beside |=
            gap_x >= 0 && gap_x <= 3 && std::abs(a.y - b.y) <= 1 && std::abs(a.height - b.height) <= 1;
        found.stacked |=
            gap_y >= 0 && gap_y <= 3 && std::abs(a.x - b.x) <= 1 && std::abs(a.width - b.width) <= 1;
    }
    return found;
}

std::vector<Content> contents(const std::vector<Shape>& shapes, const std::vector<Finding>& words,
                              const std::vector<Finding>& icons, const std::vector<Finding>& small,
                              double scale)
{
    std::vector<Content> contents(shapes.size());
    auto smallest_around = [&](const cv::Rect& box, int except) {
        int best = -1;
        for (int i = 0; i < static_cast<int>(shapes.size()); ++i)
            if (i != except && shapes[i].ground >= 0 && contains(shapes[i].box, box) &&
                shapes[i].box.area() > box.area() &&
                (best < 0 || shapes[i].box.area() < shapes[best].box.area()))
                best = i;
        return best;
    };
    for (int i = 0; i < static_cast<int>(shapes.size()); ++i)
        if (int around = smallest_around(shapes[i].box, i);
            around >= 0 && shapes[i].ground >= 0 && !shapes[i].is_circle()) // that is part of an icon
            contents[around].has_shapes = true;
    for (const Finding& control : small)
        if (int around = smallest_around(control.box, -1); around >= 0)
            contents[around].has_shapes = true;
    for (const Finding& word : words)
        if (int around = smallest_around(word.box, -1); around >= 0) {
            Content& content = contents[around];
            bool new_line = content.lines == 0 || word.box.y >= bottom(content.text);
            if (!new_line)
                content.widest_gap = std::max(content.widest_gap, -common_width(word.box, content.text));
            content.text = content.lines == 0 ? word.box : content.text | word.box;
            content.lines += new_line;
        }
    for (const Finding& icon : icons)
        if (int around = smallest_around(icon.box, -1); around >= 0) {
            Content& content = contents[around];
            if (content.lines == 0) {
                content.icon = icon.box;
                ++content.icons;
            }
            if (content.lines == 1 && common_height(icon.box, content.text) > 0 &&
                -common_width(icon.box, content.text) <= scale * GREATEST_ICON_GAP)
                content.text |= icon.box;
        }
    return contents;
}

bool is_centred(const cv::Rect& text, const cv::Rect& box, double scale)
{
    int left = text.x - box.x, right_side = right(box) - right(text);
    int top = text.y - box.y, below = bottom(box) - bottom(text);
    int tolerance = std::max(6, box.width / 12);
    if (left > scale * FIELD_PADDING)
        tolerance = std::max<int>(tolerance, scale * ARROW);
    return std::abs(left - right_side) <= tolerance && std::abs(top - below) <= std::max(6, box.height / 3);
}

// Fields are white, grey or black; coloured boxes with a text at the left are messages.
bool is_neutral(const cv::Vec3b& colour)
{
    auto [least, most] = std::minmax({colour[0], colour[1], colour[2]});
    return most - least <= 24;
}

std::optional<Label> kind(const Shape& shape, const Content& content, const cv::Vec3b& colour, double scale)
{
    const cv::Rect& box = shape.box;
    bool is_sign = shape.is_circle() && box.width <= scale * GREATEST_SIGN; // such as (i) or (?)
    if (box.height < LEAST_HEIGHT || 5 * box.width < 4 * box.height || content.has_shapes || is_sign)
        return {};
    bool framed = is_neutral(colour) && (shape.bordered || shape.radius > 2);
    int padding = content.text.x - box.x;
    bool is_scattered = content.widest_gap > 2 * content.text.height; // like the tabs of a bar
    if (box.height <= scale * GREATEST_LINE_HEIGHT && content.lines == 1 && !is_scattered &&
        box.width <= scale * GREATEST_BUTTON_WIDTH && is_centred(content.text, box, scale))
        return Label::BUTTON_ELEMENT;
    if (content.icons == 1 && shape.bordered && box.height <= scale * GREATEST_SIGN &&
        10 * box.width >= 9 * box.height && box.width <= 2 * box.height &&
        is_centred(content.icon, box, scale))
        return Label::BUTTON_ELEMENT; // a tool
    if (box.height <= scale * GREATEST_FIELD_HEIGHT && content.lines <= 1) {
        if (framed && box.width >= scale * LEAST_FIELD_WIDTH && 2 * box.width >= 3 * box.height &&
            (content.lines == 0 || padding <= scale * (FIELD_PADDING + FIELD_SIGN)))
            return Label::INPUT_ELEMENT;
        return {};
    }
    bool starts_in_corner = std::max(padding, content.text.y - box.y) <= scale * FIELD_PADDING;
    if (framed && shape.bordered && box.height <= scale * GREATEST_AREA_HEIGHT &&
        box.width >= LEAST_AREA_WIDTH && (content.lines == 0 || starts_in_corner))
        return Label::TEXT_AREA_ELEMENT;
    return {};
}

}

std::vector<Finding> find_controls(const FlatAreas& flat, const std::vector<Shape>& shapes,
                                   const std::vector<Finding>& words, const std::vector<Finding>& icons,
                                   const std::vector<Finding>& small, double scale)
{
    std::vector<Content> inside = contents(shapes, words, icons, small, scale);
    std::vector<Finding> found;
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        bool is_small = std::any_of(small.begin(), small.end(), [&](const Finding& control) {
            return (control.box & shapes[i].box).area() * 2 > shapes[i].box.area();
        });
        if (shapes[i].ground < 0 || is_small)
            continue;
        auto label = kind(shapes[i], inside[i], flat.areas[shapes[i].ground].colour, scale);
        if (!label)
            continue;
        // Cells have neighbours on both axes, the entries of a list and the heads of panels above or below.
        auto [beside, stacked] = neighbours(shapes[i], shapes);
        if (stacked && (beside || *label != Label::BUTTON_ELEMENT))
            continue;
        found.push_back({.label = *label, .box = shapes[i].box});
    }
    return found;
}

}
