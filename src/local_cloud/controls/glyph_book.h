#pragma once

#include "local_cloud/controls/icon_network.h"

#include <memory>
#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// Knows icons and signs by their looks.
class GlyphBook
{
public:
    GlyphBook(); // from the fonts of this machine; what has no font is not known

    static constexpr double ALIKE = 0.85; // from here on a drawing is that sign

    // `drawn` is white on black and has no margins.
    IconGuess icon(const cv::Mat& drawn) const { return icons_->name(drawn); }

    // How much it looks like that; 1 = the same picture.
    double mark(const cv::Mat& drawn, IconCategory category) const; // one of CHECK, X, MINUS, V_DOWNWARD
    double sign(const cv::Mat& drawn, char32_t sign) const;         // one of + = *

private:
    using Look = std::vector<float>;
    struct Mark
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

    const std::unique_ptr<IconNetwork> icons_ = std::make_unique<IconNetwork>();
    std::vector<Mark> marks_;
    std::vector<Sign> signs_;
};

}
