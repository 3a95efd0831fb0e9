/*
 * Converts pictures to and from file bytes, with PNG going through libpng and other formats
 * through the media library. Before anything is decoded, the size is read straight from the header
 * and held against the content limit, so an oversized picture is refused before memory for its
 * pixels is taken. The header readers check the bounds of the bytes themselves, so a file cut
 * short yields wrong or zero sizes but no read past its end. Bytes of an unknown kind give an
 * empty picture, not an exception.
 */
#include "tarvik/image/encoding.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/image/media.h"

#include <fmt/format.h>
#include <opencv2/imgproc.hpp>
#include <png.h>
#include <string_view>

namespace tarvik {

namespace {

png_uint_32 png_format(const cv::Mat& image)
{
    switch (image.type()) {
    case CV_8UC1:
        return PNG_FORMAT_GRAY;
    case CV_8UC3:
        return PNG_FORMAT_BGR;
    case CV_8UC4:
        return PNG_FORMAT_BGRA;
    default:
        throw ImageError("Only pictures with 1, 3 or 4 channels of 8 bits can be written as PNG.");
    }
}

bool is_png(std::span<const std::uint8_t> file)
{
    // The length is tested first because png_sig_cmp reads 8 bytes.
    return file.size() > 8 && png_sig_cmp(file.data(), 0, 8) == 0;
}

bool is_jpeg(std::span<const std::uint8_t> file)
{
    return file.size() > 2 && file[0] == 0xFF && file[1] == 0xD8 && file[2] == 0xFF;
}

// A number whose greatest byte comes first.
int number_at(std::span<const std::uint8_t> file, std::size_t place, std::size_t bytes)
{
    std::uint32_t number = 0;
    // Bytes past the end are left out, so a number wholly outside is 0. The bytes 02 80 give 2 *
    // 256 + 128 = 640.
    for (std::size_t i = place; i < place + bytes && i < file.size(); ++i)
        number = number << 8 | file[i];
    return static_cast<int>(number);
}

// One whose smallest byte comes first.
int reversed_number_at(std::span<const std::uint8_t> file, std::size_t place, std::size_t bytes)
{
    std::uint32_t number = 0;
    // Runs from the last byte, the greatest, down to the first; bytes past the end count as 0.
    // Here 80 02 gives 640.
    for (std::size_t i = place + bytes; i-- > place;)
        number = number << 8 | (i < file.size() ? file[i] : 0u);
    return static_cast<int>(number);
}

// It stands in one of the segments, of which each tells its length.
cv::Size jpeg_size(std::span<const std::uint8_t> file)
{
    // Starts behind the two bytes that open every JPEG.
    for (std::size_t place = 2; place < file.size();) {
        int marker = number_at(file, place, 2);
        // These three lie in the range of the frame headers but carry no size.
        bool is_table = marker == 0xFFC4 || marker == 0xFFC8 || marker == 0xFFCC;
        // After the marker come two bytes of length and one of precision, then the height at 5 and
        // the width at 7.
        if (marker >= 0xFFC0 && marker <= 0xFFCF && !is_table)
            return {number_at(file, place + 7, 2), number_at(file, place + 5, 2)};
        // The length counts its own two bytes but not the marker: a segment at 2 with length 16 is
        // followed by one at 20. The step is at least 2, so the loop ends on any input.
        place += 2 + static_cast<std::size_t>(number_at(file, place + 2, 2));
    }
    return {};
}

bool is_bmp(std::span<const std::uint8_t> file)
{
    return file.size() > 2 && file[0] == 'B' && file[1] == 'M';
}

bool is_tiff(std::span<const std::uint8_t> file)
{
    // The lengths are given because both marks contain a zero byte, at which a plain literal would
    // end.
    constexpr std::string_view TIFF{"II*\0", 4}, REVERSED{"MM\0*", 4};
    std::string_view bytes(reinterpret_cast<const char*>(file.data()), file.size());
    return bytes.starts_with(TIFF) || bytes.starts_with(REVERSED);
}

// It stands in a list of entries of 12 bytes: what it is, the type of the number, how many, and the number.
cv::Size tiff_size(std::span<const std::uint8_t> file)
{
    // Only for files that passed is_tiff, as the first byte is read unchecked; it also tells the
    // byte order of all numbers.
    constexpr int WIDTH = 256, HEIGHT = 257, SHORT = 3;
    const auto number = file[0] == 'I' ? reversed_number_at : number_at;
    const auto list = static_cast<std::uint32_t>(number(file, 4, 4));
    cv::Size size;
    for (std::size_t i = 0; i < static_cast<std::size_t>(number(file, list, 2)); ++i) {
        const std::size_t entry = list + 2 + 12 * i;
        const int name = number(file, entry, 2);
        // A short number fills only the first two of its four bytes. Read as four with the
        // greatest first, 640 would come out as 640 * 65536.
        const int value = number(file, entry + 8, number(file, entry + 2, 2) == SHORT ? 2 : 4);
        if (name == WIDTH)
            size.width = value;
        if (name == HEIGHT)
            size.height = value;
    }
    return size;
}

// OpenCV reads these itself. Anything else it hands to a library of geographic formats, some of which make it
// open files and addresses that the bytes name.
bool is_common_picture(std::span<const std::uint8_t> file)
{
    return is_jpeg(file) || is_bmp(file) || is_tiff(file);
}

cv::Mat decode_png(std::span<const std::uint8_t> file)
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    // Fills in the size and format of the file; the format set below is what libpng then converts
    // the pixels to, so grey and palette pictures also arrive in colour.
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size()))
        return {};
    // The alpha is read along if there is one, because libpng would blend it into a background if
    // asked for three channels.
    bool has_alpha = (png.format & PNG_FORMAT_FLAG_ALPHA) != 0;
    png.format = has_alpha ? PNG_FORMAT_BGRA : PNG_FORMAT_BGR;
    cv::Mat image(static_cast<int>(png.height), static_cast<int>(png.width), has_alpha ? CV_8UC4 : CV_8UC3);
    if (!png_image_finish_read(&png, nullptr, image.data, static_cast<int>(image.step), nullptr))
        return {};
    if (has_alpha) // dropped, not blended: a template must match the pixels as they are
        cv::cvtColor(image, image, cv::COLOR_BGRA2BGR);
    return image;
}

}

std::vector<std::uint8_t> encode_png(const cv::Mat& image)
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.cols);
    png.height = static_cast<png_uint_32>(image.rows);
    png.format = png_format(image);
    png.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the finished file; libpng then sets size to what it used, and the rest is
    // cut off.
    std::vector<std::uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(png));
    png_alloc_size_t size = file.size();
    // The distance between rows in bytes, which is more than the width needs when the picture is a
    // part of a larger one.
    auto row_size = static_cast<png_int_32>(image.step);
    if (image.empty() ||
        !png_image_write_to_memory(&png, file.data(), &size, 0, image.data, row_size, nullptr))
        throw ImageError(std::string("The picture cannot be written as PNG: ") +
                         (image.empty() ? "it is empty" : png.message));
    file.resize(size);
    return file;
}

std::vector<std::uint8_t> encode_image(const cv::Mat& image, const std::string& extension)
{
    // ".PNG" also goes to libpng.
    return ascii_lower(extension) == ".png" ? encode_png(image) : media_files().encode(image, extension);
}

cv::Mat decode_image(std::span<const std::uint8_t> file)
{
    const cv::Size size = picture_size(file);
    // A size from 2^31 up is negative as an int; the cast makes it large again, so that it counts
    // as large.
    const auto width = static_cast<std::uint32_t>(size.width),
               height = static_cast<std::uint32_t>(size.height);
    // Three bytes a pixel, multiplied in 64 bits: 65536 x 65536 pixels would already overflow 32.
    if (!ContentLimit::allows(std::uint64_t(width) * height * 3))
        throw ImageError(fmt::format("A picture of {} x {} pixels cannot be read: {}.", width, height,
                                     ContentLimit::REASON));
    if (is_png(file))
        return decode_png(file);
    return is_common_picture(file) ? media_files().decode(file) : cv::Mat();
}

cv::Size picture_size(std::span<const std::uint8_t> file)
{
    // The first chunk of a PNG holds the size: 8 bytes of signature, 4 of length and 4 of name
    // come before it.
    if (is_png(file))
        return {number_at(file, 16, 4), number_at(file, 20, 4)};
    if (is_bmp(file)) // rows from top to bottom have a negative height
        return {reversed_number_at(file, 18, 4), std::abs(reversed_number_at(file, 22, 4))};
    return is_jpeg(file) ? jpeg_size(file) : is_tiff(file) ? tiff_size(file) : cv::Size();
}

}
