#include "local_cloud/controls/icons.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/texts/line_picture.h"

#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_SIDE = 8;
constexpr int LEAST_UNKNOWN_SIDE = 12;
constexpr int GREATEST_SIDE = 72;
constexpr double PLAIN_SURROUNDINGS = 0.7; // what lies between areas is no icon but their edge
constexpr double SURE_LIKENESS = 0.6;      // below, the icon has no category

struct Part
{
    cv::Rect box;
    int ground;
};

// Round corners and crossings of border lines are ink where the lines themselves are rules.
bool continues_rule(const FlatAreas& flat, const cv::Rect& box)
{
    cv::Rect around = grown(box, 1) & cv::Rect({0, 0}, flat.labels.size());
    auto on_rule = [&](int x, int y) { return is_rule(flat.areas[flat.at(x, y)]); };
    for (int x = around.x; x < right(around); ++x)
        if (on_rule(x, around.y) || on_rule(x, bottom(around) - 1))
            return true;
    for (int y = around.y; y < bottom(around); ++y)
        if (on_rule(around.x, y) || on_rule(right(around) - 1, y))
            return true;
    return false;
}

// The bars of a menu, the dots of an ellipsis, the pieces of a drawing. Two pieces that could each be an icon
// must be closer.
bool belong_together(const Part& a, const Part& b, double scale)
{
    constexpr int LEAST_ICON = 10;
    cv::Rect both = a.box | b.box;
    bool are_icons = std::min({a.box.width, a.box.height, b.box.width, b.box.height}) >= scale * LEAST_ICON;
    int reach =
        std::max<int>((are_icons ? 2 : 4) * scale, std::max(both.width, both.height) / (are_icons ? 12 : 6));
    int apart = std::max(-common_width(a.box, b.box), -common_height(a.box, b.box));
    if (std::max(both.width, both.height) > scale * GREATEST_SIDE)
        return false;
    return contains(a.box, b.box) || contains(b.box, a.box) || (a.ground == b.ground && apart <= reach) ||
           apart <= 0;
}

void join(std::vector<Part>& parts, double scale)
{
    for (bool joined = true; joined;) {
        joined = false;
        for (std::size_t i = 0; i < parts.size(); ++i)
            for (std::size_t j = i + 1; j < parts.size();) {
                if (!belong_together(parts[i], parts[j], scale)) {
                    ++j;
                    continue;
                }
                if (parts[j].box.area() > parts[i].box.area())
                    parts[i].ground = parts[j].ground;
                parts[i].box |= parts[j].box;
                parts.erase(parts.begin() + j);
                joined = true;
            }
    }
}

Finding named(const cv::Mat& picture, const FlatAreas& flat, const Part& part, const GlyphBook& book)
{
    GlyphBook::Likeness likeness = book.icon(drawing(picture, flat, part.box, part.ground));
    bool sure = likeness.score >= SURE_LIKENESS;
    return {.label = TarvikCoreElementLabels::ICON_ELEMENT,
            .box = part.box,
            .score = std::clamp(likeness.score, 0.0, 1.0),
            .icon = sure ? likeness.category : IconCategory::UNKNOWN};
}

}

Finding name_icon(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& box, const GlyphBook& book)
{
    cv::Rect piece = box & cv::Rect(0, 0, picture.cols, picture.rows);
    if (piece.empty())
        return {.label = TarvikCoreElementLabels::ICON_ELEMENT,
                .box = box,
                .score = 0,
                .icon = IconCategory::UNKNOWN};
    int ground = ground_of(flat, piece).area;
    cv::Mat drawn = drawing(picture, flat, piece, ground) > 100;
    cv::Rect tight = cv::boundingRect(drawn);
    Finding icon = named(picture, flat, {tight.empty() ? piece : tight + piece.tl(), ground}, book);
    icon.box = box;
    return icon;
}

std::vector<Finding> find_icons(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                                const std::vector<bool>& taken, const std::vector<Finding>& known,
                                const GlyphBook& book, double scale)
{
    auto is_known = [&](const cv::Rect& box) {
        return std::any_of(known.begin(), known.end(), [&](const Finding& finding) {
            return 2 * (finding.box & box).area() > std::min(finding.box.area(), box.area());
        });
    };
    std::vector<Part> parts;
    for (std::size_t i = 0; i < ink.blots.size(); ++i)
        if (!taken[i] && std::max(ink.blots[i].box.width, ink.blots[i].box.height) <= scale * GREATEST_SIDE &&
            !continues_rule(flat, ink.blots[i].box))
            parts.push_back({ink.blots[i].box, ink.blots[i].ground});
    join(parts, scale);

    std::vector<Finding> icons;
    for (const Part& part : parts) {
        const cv::Rect& box = part.box;
        if (std::max(box.width, box.height) < LEAST_SIDE || std::min(box.width, box.height) < 2 ||
            is_known(box) || ground_of(flat, grown(box, 1)).share < PLAIN_SURROUNDINGS)
            continue;
        Finding icon = named(picture, flat, part, book);
        // Thin and tiny pieces are leftovers of lines, unless they look like dots or a dash.
        bool is_leftover = 4 * std::min(box.width, box.height) < std::max(box.width, box.height) ||
                           std::max(box.width, box.height) < scale * LEAST_UNKNOWN_SIDE;
        if (icon.icon != IconCategory::UNKNOWN || !is_leftover)
            icons.push_back(std::move(icon));
    }
    return icons;
}

}
