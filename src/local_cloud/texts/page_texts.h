#pragma once

#include "local_cloud/texts/finding.h"
#include "local_cloud/texts/line_reader.h"

namespace tarvik::local_cloud {

// The words of a printed page, which holds no controls: whatever is drawn on it may be a letter. `page` has
// one channel and dark letters on white, as `clean_scan` gives it.
std::vector<Finding> read_page(const cv::Mat& page, LineReader& reader);

}
