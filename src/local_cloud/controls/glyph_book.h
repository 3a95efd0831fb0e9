#pragma once

#include "tarvik/constants/icon_category.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// Knows icons and signs by their looks.
class GlyphBook
{
public:
    GlyphBook(); // from the fonts of this machine; what has no font is not known

    struct Likeness
    {
        IconCategory category = IconCategory::UNKNOWN;
        double score = 0; // 1 = the same picture
    };

    static constexpr double ALIKE = 0.85; // from here on a drawing is that sign

    // `drawn` is white on black and has no margins.
    Likeness icon(const cv::Mat& drawn) const;
    double icon(const cv::Mat& drawn, IconCategory category) const;
    double sign(const cv::Mat& drawn, char32_t sign) const; // one of + = *

private:
    using Look = std::vector<float>;
    struct Icon
    {
        IconCategory category;
        Look look;
    };
    struct Sign
    {
        char32_t sign;
        Look look;
    };

    static Look look(const cv::Mat& drawn);

    std::vector<Icon> icons_;
    std::vector<Sign> signs_;
};

}
