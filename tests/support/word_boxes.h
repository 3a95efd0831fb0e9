/*
 * Lays out words as boxes for tests and turns boxes back into their texts, so that a test can
 * state input and result as plain strings.
 */
#pragma once

#include "tarvik/base/text.h"
#include "tarvik/geometry/bound_box.h"

namespace tarvik {

inline BoundBox word(std::string text, int x_min, int y_min, int x_max, int y_max)
{
    BoundBox box(x_min, y_min, x_max, y_max, TarvikCoreElementLabels::TEXT_ELEMENT);
    box.text = std::move(text);
    box.text_type = "word";
    return box;
}

// One row of words of the height 20, 10 pixels apart.
inline std::vector<BoundBox> words_in_row(const std::string& text, int x = 10, int y = 10)
{
    std::vector<BoundBox> words;
    for (const std::string& part : split(text, " ")) {
        // The width counts code points, not bytes: "ab c" from x = 10 gives one box from 10 to 30
        // and one from 40 to 50.
        int width = 10 * static_cast<int>(to_code_points(part).size());
        words.push_back(word(part, x, y, x + width, y + 20));
        x += width + 10;
    }
    return words;
}

inline std::vector<std::string> texts_of(const std::vector<BoundBox>& boxes)
{
    std::vector<std::string> texts;
    for (const BoundBox& box : boxes)
        texts.push_back(box.text);
    return texts;
}

}
