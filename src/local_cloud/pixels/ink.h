#pragma once

#include "local_cloud/pixels/flat_areas.h"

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
    cv::Mat labels;                         // CV_32S: 1 + the index in `blots` of each pixel, 0 = no ink
    bool is_paper = false;                  // where nothing glows, and letters have the only round corners
    std::vector<cv::Rect> possible_cursors; // upright strokes that may also belong to a letter
};

// The connected patches of a mask, on no ground.
Ink blots_of(const cv::Mat& mask);

// The connected patches of the areas that are drawn, without their grounds.
Ink blots_of(const FlatAreas& flat, const std::vector<std::uint8_t>& drawn);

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
