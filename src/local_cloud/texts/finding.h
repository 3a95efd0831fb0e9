#pragma once

#include "tarvik/constants/icon_category.h"
#include "tarvik/constants/ui.h"

#include <opencv2/core/types.hpp>
#include <optional>
#include <string>
#include <vector>

namespace tarvik::local_cloud {

// One thing that was recognised: a word or a control.
struct Finding
{
    TarvikCoreElementLabels label;
    cv::Rect box;
    double score = 1;
    std::string text;                 // of a word
    std::optional<IconCategory> icon; // of icons, and whether a check box is checked
};

}
