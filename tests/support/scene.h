/*
 * Collects boxes through chained calls and then draws them, so that the boxes and the pixels of a
 * test agree. Words and elements stay in separate lists, and a button adds to both. Drawing only
 * reads the lists, so a scene can grow further afterwards.
 */
#pragma once

#include "tarvik/base/text.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <opencv2/imgproc.hpp>

namespace tarvik {

// What recognition finds on a screen, and a picture that looks like it.
struct Scene
{
    using enum TarvikCoreElementLabels;

    std::vector<BoundBox> words, elements;
    UiSize size{1000, 600};

    // Words of 8 x 16 pixels a letter, in one line with ordinary gaps.
    Scene& text(int x, int y, const std::string& line)
    {
        for (const std::string& content : split(line, " ")) {
            // The size counts bytes, so a letter of two bytes in UTF-8 is 16 pixels wide. "Save"
            // at 110 ends at 110 + 32 = 142, and a next word would begin at 148.
            int end = x + 8 * static_cast<int>(content.size());
            BoundBox word(x, y, end, y + 16, TEXT_ELEMENT, 0.9);
            word.text = content;
            word.text_type = "word";
            words.push_back(word);
            x = end + 6;
        }
        return *this;
    }
    Scene& element(TarvikCoreElementLabels label, int x, int y, int width = 200, int height = 30)
    {
        elements.emplace_back(x, y, x + width, y + height, label, 0.9);
        return *this;
    }
    Scene& check_box(int x, int y, bool is_checked)
    {
        element(CHECK_BOX_ELEMENT, x, y, 16, 16);
        // This relies on element() having just appended the box.
        elements.back().icon_info = IconInfo{is_checked ? IconCategory::CHECK : IconCategory::SQUARE, 0.9};
        return *this;
    }
    Scene& button(int x, int y, const std::string& caption)
    {
        return element(BUTTON_ELEMENT, x, y, 100, 30).text(x + 10, y + 7, caption);
    }

    Screen screen() const
    {
        cv::Mat image(size.height, size.width, CV_8UC3, cv::Scalar(250, 250, 250));
        // OpenCV draws both corners, so the 1 less keeps the outline inside the box.
        for (const BoundBox& box : elements)
            cv::rectangle(image, {box.x_min, box.y_min}, {box.x_max - 1, box.y_max - 1}, {120, 90, 60});
        for (const BoundBox& box : words)
            cv::putText(image, box.text, {box.x_min, box.y_max - 3}, cv::FONT_HERSHEY_PLAIN, 0.9,
                        {30, 20, 10});
        return Screen(image);
    }
};

}
