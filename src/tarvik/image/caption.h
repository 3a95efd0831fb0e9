#pragma once

#include <opencv2/core/mat.hpp>
#include <string_view>

namespace tarvik {

// A line of text in the serif font, as high as the size says in pixels. Characters that the font lacks show
// as boxes.
cv::Size caption_size(std::string_view text, int font_size);

// In black; the parts of the text outside the picture are cut off.
void write_caption(cv::Mat& image, std::string_view text, int font_size, cv::Point top_left);

}
