#pragma once

#include "tarvik/constants/icon_category.h"

#include <mutex>
#include <opencv2/dnn.hpp>
#include <vector>

namespace tarvik::local_cloud {

struct IconGuess
{
    IconCategory category = IconCategory::UNKNOWN;
    double odds = 0;
};

// The network that has learnt what icons of all kinds of programs look like (tools/icons). May be used by
// several threads.
class IconNetwork
{
public:
    IconNetwork();

    // `drawn` is white on black and has no margins. Of what looks like no category the odds are low.
    IconGuess name(const cv::Mat& drawn);

private:
    std::mutex busy_;
    cv::dnn::Net net_;
    std::vector<IconCategory> categories_; // the first one is that of everything else
};

}
