#pragma once

#include "local_cloud/controls/glyph_book.h"
#include "local_cloud/texts/finding.h"
#include "local_cloud/texts/page_texts.h"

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

    // The words of a page as `clean_scan` gives it.
    std::vector<Finding> read_page(const cv::Mat& page) { return local_cloud::read_page(page, reader()); }

    // One finding for each box of an icon, in the same order.
    std::vector<Finding> name_icons(const cv::Mat& picture, const std::vector<cv::Rect>& boxes);

private:
    Recognition recognise(const cv::Mat& picture, bool is_paper);

    // Made when they are first needed: the server starts without them.
    LineReader& reader();
    const GlyphBook& book();

    std::once_flag reader_made_, book_written_;
    std::optional<LineReader> reader_;
    std::optional<GlyphBook> book_;
};

}
