#pragma once

#include "local_cloud/pixels/shapes.h"

namespace tarvik::local_cloud {

// A rectangle with four straight sides, whatever is drawn inside it and however little it differs from what
// is around it. Corners may be round.
struct Frame
{
    cv::Rect box;            // with its border
    int corner = 0;          // how much of each side is missing beside a round corner
    int border = 0;          // at most so thick
    bool is_filled = false;  // found by what fills it, not by its sides
    bool bordered = false;   // by lines, not only by its colour
    bool underlined = false; // by a line at the bottom, whatever is at the other sides
    bool outlined = false;   // the same, and so clearly that nobody overlooks the lines
    bool goes_on = false; // its upright sides do, above or below, as those of cells, rows and heads of panels
    bool in_row = false;  // its top and bottom go on at the left or right, as those of columns
    bool divided = false; // by lines from side to side, as lists and panels with a head are
    bool notched = false; // its top has a gap, in which the name of the field stands
    bool striped = false; // by a thick line at the left only, as notes are
    bool even = false;    // has one colour along all sides, inside of the border
    cv::Vec3b colour;     // there
    int contrast = 0;     // of this colour to what is around the frame
    bool is_dark_on_light = false; // much darker than what is around it
    bool is_sunken = false;        // a little darker than the dark ground around it, as fields are there
    bool stands_out = false;       // from what is at its left and right
    bool is_gap = false; // has no border and no other colour: a cell, or what is between other frames

    int radius() const; // of its corners
};

std::vector<Frame> find_frames(const cv::Mat& picture, const std::vector<Shape>& shapes);

// Tells of each blot whether it is a border, so that it is not read as a part of a text.
std::vector<bool> ink_of_borders(const std::vector<Frame>& frames, const std::vector<Shape>& shapes,
                                 const Ink& ink);

}
