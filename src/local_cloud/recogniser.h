#pragma once

#include "local_cloud/finding.h"
#include "local_cloud/glyph_book.h"
#include "local_cloud/line_reader.h"

#include <mutex>
#include <optional>

namespace tarvik::local_cloud {

struct Recognition
{
    std::vector<Finding> words, controls;
};

// Finds everything on a picture of a screen. May be used by several threads.
class Recogniser
{
public:
    Recognition recognise(const cv::Mat& picture);

    // One finding for each box of an icon, in the same order.
    std::vector<Finding> name_icons(const cv::Mat& picture, const std::vector<cv::Rect>& boxes);

private:
    const GlyphBook& book(); // written when it is first needed

    LineReader reader_;
    std::once_flag book_written_;
    std::optional<GlyphBook> book_;
};

}
