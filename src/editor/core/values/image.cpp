/*
 * Wraps pixels in generic values and defines the image type on top of them. A Screen is copied
 * into a PixelArray, which files hold as a NumPy file in base64 text. A value may still lack a
 * picture: it is written as an empty map, but asking for its text throws ValueError.
 */
#include "editor/core/values/image.h"

#include "tarvik/actions/arguments.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/image/screen.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <opencv2/core/mat.hpp>

namespace tarvik::editor {

Value picture_value(const PixelArray& pixels)
{
    return value_of_object(pixels);
}

Value picture_value(const Screen& picture)
{
    const cv::Mat& image = picture.image();
    // Rows come first: a picture 640 wide and 480 high with three channels has the shape {480,
    // 640, 3}.
    PixelArray pixels{.shape = {static_cast<std::size_t>(image.rows), static_cast<std::size_t>(image.cols),
                                static_cast<std::size_t>(image.channels())}};
    // OpenCV may leave gaps between rows, so each is copied by itself, without its padding.
    for (int row = 0; row < image.rows; ++row)
        pixels.bytes.append(image.ptr<char>(row), static_cast<std::size_t>(image.cols) * image.elemSize());
    return picture_value(pixels);
}

const PixelArray* picture_in(const Value& value)
{
    return object_in<PixelArray>(value);
}

namespace {

class ImageType final : public ValueType
{
public:
    ImageType() : ValueType("image", "ImageValue") {}

    bool accepts(const Value& content) const override { return picture_in(content) != nullptr; }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("img({})", fmt::join(pixels(value).shape, ", "));
    }
    Term term(const ParameterValue& value) const override { return value.value(); }
    ValueMap write(const ParameterValue& value, StoredWriter&) const override
    {
        // Has to come before pixels(), which throws where there is no picture.
        if (!value.content())
            return {};
        return {{"value", to_base64(as_bytes(to_npy(pixels(value))))}};
    }
    ParameterValue read(const Value& stored, const StoredReader&) const override
    {
        ParameterValue value(*this);
        // Anything but text leaves the value without a picture.
        if (stored["value"].is_text()) {
            std::vector<std::uint8_t> file = from_base64(stored["value"].as_text());
            value.set_content(
                picture_value(from_npy({reinterpret_cast<const char*>(file.data()), file.size()})));
        }
        return value;
    }

private:
    static const PixelArray& pixels(const ParameterValue& value)
    {
        auto* pixels = picture_in(value.value());
        if (!pixels)
            throw ValueError("There is no picture yet.");
        return *pixels;
    }
};

}

const ValueType& values::image()
{
    static const ImageType type;
    return type;
}

}
