/*
 * Collects descriptions of drawings for a screenshot and paints them only on request. The drawing
 * methods append to metadata_ and return the image itself, so that calls can be chained; the
 * screenshot's own pixels stay as they are.
 */
#include "tarvik/logging/image.h"

namespace tarvik::logging {

namespace {

Pixel pixel(const Point& point)
{
    return {point.x, point.y};
}

}

Image& Image::draw_point(const Point& point, const BgrColor& color)
{
    metadata_.push_back(MethodDrawPoint{.point = pixel(point), .color = color});
    return *this;
}

Image& Image::draw_boxes(std::vector<BoundBox> boxes, bool draw_text, bool no_text, bool normalized_text)
{
    if (!boxes.empty())
        metadata_.push_back(MethodDrawBoxes{.boxes = std::move(boxes),
                                            .draw_text = draw_text,
                                            .no_text = no_text,
                                            .normalized_text = normalized_text});
    return *this;
}

Image& Image::arrowed_line(const Point& start_point, const Point& end_point, const BgrColor& color,
                           const ArrowOptions& options)
{
    MethodArrowedLine arrow{.start_point = pixel(start_point), .end_point = pixel(end_point), .color = color};
    // Stores only the options that were given. The names must match those that
    // MethodArrowedLine::execute looks up, which fills in the rest.
    auto add = [&](const char* name, const auto& option) {
        if (option)
            arrow.kwargs[name] = *option;
    };
    add("thickness", options.thickness);
    add("line_type", options.line_type);
    add("shift", options.shift);
    add("tipLength", options.tip_length);
    metadata_.push_back(std::move(arrow));
    return *this;
}

const cv::Mat& Image::processed_image() const
{
    std::call_once(drawn_.once, [&] {
        // Copying a cv::Mat shares its pixels, so without clone() the drawings would end up in the
        // screenshot. Should drawing throw, call_once lets the next call start again from a new
        // clone.
        drawn_.image = image().clone();
        draw(drawn_.image, metadata_);
    });
    return drawn_.image;
}

bool Image::operator==(const Image& other) const
{
    return screen_.sha1() == other.screen_.sha1() &&
           codec<std::vector<ImageMethod>>().equal(&metadata_, &other.metadata_);
}

}
