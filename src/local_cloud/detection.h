#pragma once

#include "local_cloud/recogniser.h"
#include "tarvik/cloud/recognition.h"

#include <list>
#include <mutex>
#include <span>

namespace tarvik::local_cloud {

// A picture that can be recognised. Throws ValueError for one that is too large, and for what is none.
cv::Mat read_picture(std::span<const std::uint8_t> file);

// The boxes of a picture as the API tells them.
cloud::UIRecognition api_boxes(const Recognition& recognition);

// Recognises the pictures of requests and remembers the latest answers.
class Detection
{
public:
    struct Answer // JSON lists of boxes
    {
        std::string words, controls;
    };

    // Throws ValueError when the text holds no picture.
    Answer detect(const std::string& image_base64);
    std::vector<BoundBox> words(const cv::Mat& page); // as `clean_scan` gives it
    cloud::IconResponse icons(const std::string& image_base64, const std::vector<cloud::IconBox>& boxes);

private:
    Recogniser recogniser_;
    std::mutex mutex_;
    std::list<std::pair<std::string, Answer>> latest_;
};

}
