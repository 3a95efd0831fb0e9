#pragma once

#include <opencv2/core/mat.hpp>
#include <optional>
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

    struct Upright
    {
        int x;
        int corner; // how much of the level sides is missing beside it, where the corners are round
    };

    // The side that joins a top and a bottom which end at these points, or some pixels outwards of them.
    std::optional<Upright> between(cv::Point top, cv::Point bottom, int outwards) const;

private:
    int count(int x, int top, int bottom) const;
    bool joins(int x, int top, int bottom) const;
    bool has_corner(cv::Point corner, cv::Point inwards, int missing) const;

    std::vector<Level> level_;
    cv::Mat counts_; // of the steps in a column from the top, so that any part of it is known at once
    cv::Mat near_;   // whether there is a step in any direction at a pixel or beside it
};

}
