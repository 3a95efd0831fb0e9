#pragma once

#include "local_cloud/pixels/ink.h"
#include "local_cloud/texts/finding.h"
#include "local_cloud/texts/line_reader.h"

namespace tarvik::local_cloud {

struct Texts
{
    std::vector<Finding> words;
    std::vector<Finding> icons; // single signs among the words, which may be icons just as well
    double scale = 1;           // of the display: 2 where every pixel was doubled
};

// `taken` marks blots that are known to be something else, and afterwards the words' too.
Texts find_texts(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink, LineReader& reader,
                 std::vector<bool>& taken);

}
