/*
 * Decodes the pictures of requests, has them recognised and gives the findings the form of the
 * API. `detect` keeps its latest answers as finished JSON under a digest of the request's text, so
 * a repeated picture is neither decoded nor recognised again. The other two methods ask the
 * recogniser each time and remember nothing.
 */
#include "local_cloud/detection.h"

#include "local_cloud/pixels/boxes.h"
#include "tarvik/base/digest.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/pixels.h"

#include <fmt/format.h>

namespace tarvik::local_cloud {
namespace {

constexpr std::size_t REMEMBERED_PICTURES = 64;

BoundBox bound_box(const Finding& finding)
{
    const cv::Rect& area = finding.box;
    BoundBox box(area.x, area.y, right(area), bottom(area), finding.label, finding.score);
    box.text = finding.text;
    if (!finding.text.empty())
        box.text_type = "word";
    if (finding.icon)
        box.icon_info = IconInfo{*finding.icon, finding.score};
    return box;
}

std::vector<BoundBox> bound_boxes(const std::vector<Finding>& findings)
{
    std::vector<BoundBox> boxes;
    for (const Finding& finding : findings)
        boxes.push_back(bound_box(finding));
    return boxes;
}

}

cv::Mat read_picture(std::span<const std::uint8_t> file)
{
    cv::Size size = picture_size(file);
    // In 64 bits, because the product can exceed 32: 70000 x 70000 is 4.9 billion.
    auto pixels = static_cast<std::uint64_t>(size.width) * static_cast<std::uint64_t>(size.height);
    // Each pixel has three elements, one per channel. The size is checked before decoding, so that
    // a picture above the limit does not take up the memory first.
    if (pixels > MAX_IMAGE_ELEMENTS / 3)
        throw ValueError(
            fmt::format("The picture of {} x {} pixels is too large: at most {} million are read. "
                        "Make it smaller.",
                        size.width, size.height, MAX_IMAGE_ELEMENTS / 3'000'000));
    // A size of zero skips the decoder and ends in the same error as a file that cannot be
    // decoded.
    cv::Mat picture = pixels > 0 ? decode_image(file) : cv::Mat();
    if (picture.empty())
        throw ValueError("This is no PNG or JPEG picture that can be read.");
    return picture;
}

cloud::UIRecognition api_boxes(const Recognition& recognition)
{
    return {.ocr_boxes = bound_boxes(recognition.words), .ouir_boxes = bound_boxes(recognition.controls)};
}

Detection::Answer Detection::detect(const std::string& image_base64)
{
    std::string key = sha1_hex(image_base64);
    {
        // Held only for the search, so that known pictures do not wait while another one is being
        // recognised.
        std::lock_guard lock(mutex_);
        for (const auto& [known, answer] : latest_)
            if (known == key)
                return answer;
    }
    cv::Mat picture = read_picture(from_base64(image_base64));
    cloud::UIRecognition boxes = api_boxes(recogniser_.recognise(picture));
    auto json = [](const std::vector<BoundBox>& list) {
        return to_json(codec<std::vector<BoundBox>>().write(&list, {.json = true}));
    };
    Answer answer{json(boxes.ocr_boxes), json(boxes.ouir_boxes)};
    std::lock_guard lock(mutex_);
    latest_.emplace_front(key, answer);
    // New answers enter at the front, so the one added first goes. A repeated request does not
    // move its answer forward.
    if (latest_.size() > REMEMBERED_PICTURES)
        latest_.pop_back();
    return answer;
}

std::vector<BoundBox> Detection::words(const cv::Mat& page)
{
    return bound_boxes(recogniser_.read_page(page));
}

cloud::IconResponse Detection::icons(const std::string& image_base64,
                                     const std::vector<cloud::IconBox>& boxes)
{
    std::vector<cv::Rect> rectangles;
    // The maxima are exclusive: from 10 to 30 is a width of 20.
    for (const cloud::IconBox& box : boxes)
        rectangles.emplace_back(cv::Point(box.x_min, box.y_min), cv::Point(box.x_max, box.y_max));
    return {.predictions =
                bound_boxes(recogniser_.name_icons(read_picture(from_base64(image_base64)), rectangles))};
}

}
