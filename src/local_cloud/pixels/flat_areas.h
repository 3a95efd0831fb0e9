#pragma once

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// A connected piece of the picture whose colour changes nowhere abruptly: a page, a panel, the inside of
// a button or a field, a border line, the stroke of a letter.
struct FlatArea
{
    cv::Rect box;
    int size = 0;           // in pixels
    int thickness = 0;      // side of the largest square that fits in, counted up to 255
    int corners = 0;        // of its box that it fills
    cv::Vec3b colour;       // of its first pixel
    bool is_letter = false; // of a headline, as solid as a control
};

// Whether something can be drawn on an area: panels and the insides of controls are thick and without
// gaps. What is thinner or smaller is itself drawn: strokes, solid icons, the ticks of check boxes.
inline bool is_ground(const FlatArea& area)
{
    constexpr int THICK = 7, GREATEST_ICON = 120, LEAST_CONTROL = 14, LEAST_SELECTION = 12, LEAST_LIST = 50;
    const cv::Rect& box = area.box;
    if (area.is_letter)
        return false;
    if (area.thickness >= THICK && std::max(box.width, box.height) > GREATEST_ICON)
        return true;
    if (area.thickness >= THICK && std::min(box.width, box.height) >= LEAST_CONTROL &&
        10 * area.size >= 6 * box.area())
        return true;
    // One row of a short list is selected.
    if (area.thickness >= THICK && area.corners == 4 && std::min(box.width, box.height) >= LEAST_LIST &&
        2 * area.size >= box.area())
        return true;
    // A selected text leaves little of the colour behind it, as a text does that fills its cell. A frame that
    // a cursor touches is still thinner.
    return area.corners == 4 && box.height >= LEAST_SELECTION && box.width >= 2 * box.height &&
           area.thickness >= 3 && 3 * area.size >= box.area();
}

struct FlatAreas
{
    std::vector<FlatArea> areas;
    cv::Mat labels;        // CV_32S: the index in `areas` of each pixel
    bool is_paper = false; // on which no text cursor blinks

    int at(int x, int y) const { return labels.at<int>(y, x); }
};

FlatAreas find_flat_areas(const cv::Mat& picture);

}
