/*
 * Builds text boxes of type "word" from a string and its edges, and reduces boxes to their texts,
 * in unchanged order, for comparison.
 */
#pragma once

#include "tarvik/geometry/bound_box.h"

namespace tarvik {

inline BoundBox word(std::string text, int x_min, int y_min, int x_max, int y_max)
{
    BoundBox box(x_min, y_min, x_max, y_max, TarvikCoreElementLabels::TEXT_ELEMENT);
    box.text = std::move(text);
    box.text_type = "word";
    return box;
}

inline std::vector<std::string> texts_of(const std::vector<BoundBox>& boxes)
{
    std::vector<std::string> texts;
    for (const BoundBox& box : boxes)
        texts.push_back(box.text);
    return texts;
}

}
