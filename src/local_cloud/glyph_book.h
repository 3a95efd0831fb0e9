#pragma once

#include "tarvik/constants/icon_category.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// Knows icons and letters by their looks.
class GlyphBook
{
public:
    GlyphBook(); // from the fonts of this machine; what has no font is not known

    struct Likeness
    {
        IconCategory category = IconCategory::UNKNOWN;
        double score = 0; // 1 = the same picture
    };

    static constexpr double ALIKE = 0.85; // from here on a drawing is that letter

    // `drawn` is white on black and has no margins.
    Likeness icon(const cv::Mat& drawn) const;
    double icon(const cv::Mat& drawn, IconCategory category) const;
    double letter(const cv::Mat& drawn, char32_t letter) const; // 1 for letters that it does not know
    std::vector<double> letter_by_font(const cv::Mat& drawn, char32_t letter) const;

private:
    using Look = std::vector<float>;
    struct Icon
    {
        IconCategory category;
        Look look;
    };
    struct Letter
    {
        char32_t letter;
        std::size_t font;
        Look look;
    };

    static Look look(const cv::Mat& drawn);

    std::vector<Icon> icons_;
    std::vector<Letter> letters_;
};

}
