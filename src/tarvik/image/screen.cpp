/*
 * Keeps the picture of a screen and its SHA-1 together behind one shared pointer. The pointer
 * stays null for an empty picture, and the accessors then return empty values. The hash is
 * computed on first request, while equality compares the pixels themselves.
 */
#include "tarvik/image/screen.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/errors.h"

#include <array>
#include <cstring>
#include <mutex>

namespace tarvik {

struct Screen::Shared
{
    cv::Mat image;
    // Mutable, because the const sha1() fills in the hash later.
    mutable std::once_flag hashed;
    mutable std::string sha1;
};

Screen::Screen(cv::Mat image)
{
    if (image.empty())
        return;
    if (image.type() != CV_8UC3)
        throw ValueError("A screen needs an image with three 8-bit channels.");
    auto shared = std::make_shared<Shared>();
    shared->image = std::move(image);
    shared_ = std::move(shared);
}

const cv::Mat& Screen::image() const
{
    static const cv::Mat NOTHING;
    return shared_ ? shared_->image : NOTHING;
}

const std::string& Screen::sha1() const
{
    static const std::string NOTHING;
    if (!shared_)
        return NOTHING;
    // Threads asking at once wait for a single computation. The pixels must not change afterwards,
    // as the hash is kept.
    std::call_once(shared_->hashed, [&] { shared_->sha1 = sha1_hash_img(shared_->image); });
    return shared_->sha1;
}

bool operator==(const Screen& a, const Screen& b)
{
    const cv::Mat &first = a.image(), &second = b.image();
    if (first.size() != second.size())
        return false;
    // The same memory, size and step mean the same pixels; two empty screens also end here.
    if (first.data == second.data && first.step == second.step)
        return true;
    // Compares row by row without the padding that may follow each row.
    std::size_t row_size = first.elemSize() * static_cast<std::size_t>(first.cols);
    for (int y = 0; y < first.rows; ++y)
        if (std::memcmp(first.ptr(y), second.ptr(y), row_size) != 0)
            return false;
    return true;
}

std::string sha1_hash_img(const cv::Mat& image)
{
    Sha1 sha1;
    auto add_size = [&](std::uint64_t size) {
        std::array<std::uint8_t, 8> bytes;
        // Lowest byte first on every machine: 258 gives 2, 1 and six zeros.
        for (int i = 0; i < 8; ++i)
            bytes[i] = static_cast<std::uint8_t>(size >> (8 * i));
        sha1.add(bytes);
    };
    // The sizes go in first, so 2 x 3 and 3 x 2 pictures with equal bytes hash differently.
    add_size(static_cast<std::uint64_t>(image.rows));
    add_size(static_cast<std::uint64_t>(image.cols));
    if (image.channels() > 1)
        add_size(static_cast<std::uint64_t>(image.channels()));
    std::size_t row_size = image.elemSize() * static_cast<std::size_t>(image.cols);
    // Both branches feed the same bytes, so a cropped view hashes like its compact copy.
    if (image.isContinuous())
        sha1.add({image.data, row_size * static_cast<std::size_t>(image.rows)});
    else
        for (int y = 0; y < image.rows; ++y)
            sha1.add({image.ptr(y), row_size});
    return sha1.hex();
}

}
