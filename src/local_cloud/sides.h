#pragma once

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// The straight lines of a picture along which its colour changes abruptly: the sides of all that has a frame.
class Sides
{
public:
    struct Level // between the rows y - 1 and y
    {
        int y, begin, end;
    };

    explicit Sides(const cv::Mat& picture);

    const std::vector<Level>& level() const { return level_; } // in the order of their rows

    // Whether an upright side stands at this column or right beside it, without any gap.
    bool stands(int x, int top, int bottom) const;

    // How far outside of the column an upright side joins a top and a bottom that end there. It is as far as
    // a round corner takes. -1 for none.
    int corner(int x, int outwards, int top, int bottom) const;

private:
    int count(int x, int top, int bottom) const;
    bool joins(int x, int top, int bottom) const;
    bool runs_on(int x, int top, int bottom) const; // beyond these
    bool has_arc(cv::Point corner, cv::Point inwards, int missing) const;

    std::vector<Level> level_;
    cv::Mat counts_; // of the steps in a column from the top, so that any part of it is known at once
    cv::Mat near_;   // whether there is a step in any direction at a pixel or beside it
};

}
