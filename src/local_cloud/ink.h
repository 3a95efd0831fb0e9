#pragma once

#include "local_cloud/flat_areas.h"

#include <vector>

namespace tarvik::local_cloud {

// A connected patch of what is drawn on the flat areas: a letter or several that touch, an icon, a frame.
struct Blot
{
    cv::Rect box;
    int size = 0;    // in pixels
    int ground = -1; // the flat area that it is drawn on; none on a photograph
};

struct Ink
{
    std::vector<Blot> blots;
    cv::Mat labels; // CV_32S: 1 + the index in `blots` of each pixel, 0 = no ink
};

// Whether something can be drawn on an area: panels and the insides of controls are thick and without
// gaps. What is thinner or smaller is itself drawn: strokes, solid icons, the ticks of check boxes.
inline bool is_ground(const FlatArea& area)
{
    constexpr int THICK = 7, GREATEST_ICON = 120, LEAST_CONTROL = 14, LEAST_SELECTION = 12;
    const cv::Rect& box = area.box;
    if (area.thickness >= THICK && std::max(box.width, box.height) > GREATEST_ICON)
        return true;
    if (area.thickness >= THICK && std::min(box.width, box.height) >= LEAST_CONTROL)
        return 10 * area.size >= 6 * box.area();
    // A selected text leaves little of the colour behind it, a frame that a cursor touches is still thinner.
    return area.corners == 4 && box.height >= LEAST_SELECTION && box.width >= 2 * box.height &&
           area.thickness >= 3 && 3 * area.size >= box.area();
}

// Strokes of letters are shorter than this, border lines and rules longer.
constexpr int RULE_LENGTH = 48;

inline bool is_rule(const FlatArea& area)
{
    return area.thickness <= 3 && std::max(area.box.width, area.box.height) >= RULE_LENGTH;
}

struct Ground
{
    int area = -1;    // none on a photograph
    double share = 0; // of the pixels asked
};

// The ground that most of the pixels along the inner edge of the box belong to.
Ground ground_of(const FlatAreas& flat, const cv::Rect& box);

// Whether others of about its height stand close to a piece of ink, as the letters of a word do.
bool is_within_word(const cv::Rect& piece, const Ink& ink);

// Without the rules, so that a text that touches its frame is a patch of its own.
Ink find_ink(const FlatAreas& flat);

}
