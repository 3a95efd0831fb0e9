#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/logging/image_methods.h"

#include <mutex>
#include <optional>

namespace tarvik::logging {

struct ArrowOptions
{
    std::optional<int> thickness = {};
    std::optional<int> line_type = {};
    std::optional<int> shift = {};
    std::optional<double> tip_length = {};
};

// A screenshot for the log with what is to be drawn on it:
//
//   logger.info("-> click", {.image = logging::Image(screen).draw_boxes(boxes).draw_point(position)});
class Image
{
public:
    explicit Image(Screen screen, std::vector<ImageMethod> metadata = {})
        : screen_(std::move(screen)), metadata_(std::move(metadata))
    {
    }

    Image& draw_point(const Point& point, const BgrColor& color = {0, 0, 255});
    Image& draw_boxes(std::vector<BoundBox> boxes, bool draw_text = true, bool no_text = false,
                      bool normalized_text = true);
    Image& arrowed_line(const Point& start_point, const Point& end_point, const BgrColor& color = {0, 0, 0},
                        const ArrowOptions& options = {});

    const Screen& screen() const { return screen_; }
    const cv::Mat& image() const { return screen_.image(); }
    const std::vector<ImageMethod>& metadata() const { return metadata_; }

    // With the drawings, made on the first call: what is added later is not on it.
    const cv::Mat& processed_image() const;

    bool operator==(const Image& other) const; // same pixels, same drawings

private:
    struct Drawn // each copy of an image draws its own
    {
        Drawn() = default;
        Drawn(const Drawn&) {}
        Drawn& operator=(const Drawn&) { return *this; }

        std::once_flag once;
        cv::Mat image;
    };

    Screen screen_;
    std::vector<ImageMethod> metadata_;
    mutable Drawn drawn_;
};

}
