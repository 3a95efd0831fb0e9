#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/services/service.h"

#include <opencv2/core/mat.hpp>
#include <optional>
#include <vector>

namespace tarvik {

// Makes lines of the single words that text recognition gives, so that phrases can be found.
class LineGroupingService : public BaseService
{
public:
    explicit LineGroupingService(std::string robot_id) : BaseService("services", std::move(robot_id)) {}

    // Words in one row and close to each other make a line, unless they lie in different recognised elements
    // (`ouir_data`, which needs the screen's size) or in different columns of a list. Who gives only a part
    // of the words has the columns found among those of the `whole_screen`. On the `picture` that the words
    // were read on, the borders between the cells of a table part them, too. A line's text boxes are its
    // words and the phrases between its punctuation. Behind the lines come the words that stand alone,
    // without the boxes that are no text at all. Throws RuntimeError when a box has no text.
    static std::vector<BoundBox>
    create_lines(const std::vector<BoundBox>& ocr_data, const std::vector<BoundBox>& ouir_data = {},
                 bool return_unmatched_words = true, const std::optional<UiSize>& ui_size = {},
                 const std::vector<BoundBox>& whole_screen = {}, const cv::Mat& picture = {});
};

}
