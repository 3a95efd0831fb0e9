#pragma once

#include <memory>
#include <opencv2/core/mat.hpp>
#include <string>

namespace tarvik {

// A picture that nobody changes any more: 8-bit, height x width x 3, blue-green-red. Copies share the
// pixels and the fingerprint, which is computed once, on the first use.
class Screen
{
public:
    Screen() = default;
    // Takes the pixels over; the caller must not write to them afterwards. Throws ValueError for another
    // layout.
    explicit Screen(cv::Mat image);

    const cv::Mat& image() const;
    int width() const { return image().cols; }
    int height() const { return image().rows; }
    bool empty() const { return !shared_; }

    const std::string& sha1() const; // see sha1_hash_img

private:
    struct Shared;
    std::shared_ptr<const Shared> shared_;
};

bool operator==(const Screen& a, const Screen& b); // same size, same pixels

// SHA-1 over the sizes (rows, columns, channels, each as a little-endian 64-bit integer) and the pixel bytes.
// Caches on disk are keyed by it.
std::string sha1_hash_img(const cv::Mat& image);

}
