#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/record/record.h"

#include <array>
#include <opencv2/core/mat.hpp>
#include <string>
#include <variant>
#include <vector>

// What can be drawn on a log screenshot. The log keeps these descriptions; pictures are drawn after the run.
namespace tarvik::logging {

using Pixel = std::array<int, 2>;
using BgrColor = std::array<int, 3>;

struct MethodDrawPoint
{
    static constexpr const char* NAME = "draw_point";

    std::string method_name = NAME;
    Pixel point{};
    BgrColor color{};

    void execute(cv::Mat& image) const;
    static const RecordType& record_type();
};

struct MethodDrawBoxes
{
    static constexpr const char* NAME = "draw_boxes";

    std::string method_name = NAME;
    std::vector<BoundBox> boxes;
    bool draw_text = true;
    bool no_text = false;
    bool normalized_text = true;

    void execute(cv::Mat& image) const;
    static const RecordType& record_type();
};

struct MethodArrowedLine
{
    static constexpr const char* NAME = "arrowed_line";

    std::string method_name = NAME;
    Pixel start_point{};
    Pixel end_point{};
    BgrColor color{};
    ValueMap kwargs; // what was given of "thickness", "line_type", "shift" and "tipLength"

    void execute(cv::Mat& image) const;
    static const RecordType& record_type();
};

using ImageMethod = std::variant<MethodDrawPoint, MethodDrawBoxes, MethodArrowedLine>;

void draw(cv::Mat& image, const std::vector<ImageMethod>& methods);

}
