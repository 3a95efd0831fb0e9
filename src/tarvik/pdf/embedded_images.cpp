/*
 * Collects the pictures that resources refer to and unpacks one of them into an 8 bit matrix.
 * Collecting walks nested forms depth first and returns stream objects without decoding them.
 * Decoding leaves JPEG 2000 to the image library; other pictures are unfiltered, their colour
 * space gives the number of channels, and the packed samples are spread out, through a palette if
 * there is one. Colours are not converted between spaces, so the caller has to look at the number
 * of channels.
 */
#include "tarvik/pdf/embedded_images.h"

#include "tarvik/image/encoding.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>
#include <set>

namespace tarvik::pdf {

namespace {

// Limits the sides of a picture in pixels, and also the number of pictures after which no more
// forms are entered.
constexpr double MAX_SIDE = 1 << 16;

void collect_images(QPDFObjectHandle resources, std::set<QPDFObjGen>& open_forms,
                    std::vector<QPDFObjectHandle>& images)
{
    QPDFObjectHandle objects = resources.getKeyIfDict("/XObject");
    if (!objects.isDictionary())
        return;
    for (const std::string& key : objects.getKeys()) {
        QPDFObjectHandle object = objects.getKey(key);
        if (!object.isStream())
            continue;
        std::string kind = name_in(object.getDict().getKey("/Subtype"));
        if (kind == "Image")
            images.push_back(object);
        // The set holds only the forms on the current path, which stops a form that contains
        // itself. Insertion comes last in the condition, so that only a form really entered is
        // marked. It is taken out again afterwards, so a form listed under two names is walked
        // twice and its pictures appear twice. As nesting can multiply them, the limit on the
        // count is needed too.
        if (kind != "Form" || images.size() >= MAX_SIDE || !open_forms.insert(object.getObjGen()).second)
            continue;
        collect_images(object.getDict().getKey("/Resources"), open_forms, images);
        open_forms.erase(object.getObjGen());
    }
}

struct Colors
{
    // With a palette this counts the channels of a palette entry, not the samples of a pixel, of
    // which there is then one.
    int channels;
    std::string palette = {}; // for pictures whose samples are positions in it
};

// A space is either a plain name or an array that begins with its name, such as [/Indexed
// /DeviceRGB 255 <...>], which gives 3 channels and the bytes of the last item. An ICC profile
// counts by its /N, and only 1 to 4 is accepted; otherwise it ends in the error below.
Colors colors_of(QPDFObjectHandle space, bool is_palette = false)
{
    std::string name = name_in(space.isArray() && space.getArrayNItems() > 0 ? space.getArrayItem(0) : space);
    if (name == "DeviceGray" || name == "CalGray" || name == "G" || name == "Separation")
        return {1};
    if (name == "DeviceRGB" || name == "CalRGB" || name == "RGB" || name == "Lab")
        return {3};
    if (name == "DeviceCMYK" || name == "CMYK")
        return {4};
    if (name == "ICCBased" && space.getArrayNItems() > 1 && space.getArrayItem(1).isStream())
        if (double channels = number_in(space.getArrayItem(1).getDict().getKey("/N"));
            channels >= 1 && channels <= 4)
            return {static_cast<int>(channels)};
    if ((name == "Indexed" || name == "I") && space.getArrayNItems() > 3 && !is_palette) {
        // The flag makes a palette based on another palette fail, so this recursion goes one level
        // deep at most.
        Colors colors = colors_of(space.getArrayItem(1), true);
        QPDFObjectHandle palette = space.getArrayItem(3);
        colors.palette = palette.isString() ? palette.getStringValue() : stream_bytes(palette);
        return colors;
    }
    throw NotImplementedError("Pictures in the colours " + (name.empty() ? "of no name" : name) +
                              " cannot be read.");
}

// Samples of 1, 2, 4, 8 or 16 bits, each row beginning with a byte of its own.
cv::Mat unpacked(const std::string& bytes, int width, int height, int samples, int bits, bool scaled)
{
    // Rounds up to whole bytes: 10 pixels of one 1 bit sample take (10 + 7) / 8 = 2 bytes. The
    // length is compared before any row is read, since the loop below relies on it.
    std::size_t row = (static_cast<std::size_t>(width) * static_cast<std::size_t>(samples * bits) + 7) / 8;
    if (bytes.size() < row * static_cast<std::size_t>(height))
        throw ValueError("A picture is shorter than its size says.");
    cv::Mat image(height, width, CV_8UC(samples));
    // Stretches small samples over the full range: the factor is 255 for 1 bit, 85 for 2 and 17
    // for 4, so the highest value becomes 255. Palette positions must stay as they are, or they
    // would point at other entries.
    int most = bits >= 8 || !scaled ? 1 : 255 / ((1 << bits) - 1);
    for (int y = 0; y < height; ++y) {
        const char* from = bytes.data() + row * static_cast<std::size_t>(y);
        std::uint8_t* to = image.ptr(y);
        for (int i = 0; i < width * samples; ++i) {
            int bit = i * bits;
            auto byte = static_cast<std::uint8_t>(from[bit / 8]); // the upper half of 16 bits
            // The first sample sits in the highest bits. For 2 bits and the byte 0x1B, sample 1 is
            // shifted right by 8 - 2 - 2 = 4 and masked with 3, which gives 1, or 85 when scaled.
            to[i] = static_cast<std::uint8_t>(
                bits >= 8 ? byte : ((byte >> (8 - bits - bit % 8)) & ((1 << bits) - 1)) * most);
        }
    }
    return image;
}

cv::Mat with_palette(const cv::Mat& positions, const Colors& colors)
{
    cv::Mat image(positions.size(), CV_8UC(colors.channels), cv::Scalar::all(0));
    auto channels = static_cast<std::size_t>(colors.channels);
    for (int y = 0; y < positions.rows; ++y)
        for (int x = 0; x < positions.cols; ++x)
            if (std::size_t entry = positions.at<std::uint8_t>(y, x) * channels;
                entry + channels <= colors.palette.size())
                std::copy_n(colors.palette.data() + entry, channels, image.ptr(y, x));
    return image;
}

}

std::vector<QPDFObjectHandle> get_images_recursive(QPDFObjectHandle resources)
{
    std::vector<QPDFObjectHandle> images;
    std::set<QPDFObjGen> open_forms;
    collect_images(resources, open_forms, images);
    return images;
}

cv::Mat decode_image(QPDFObjectHandle image)
{
    QPDFObjectHandle entries = image.getDict(), filter = entries.getKey("/Filter");
    // Filters are listed in the order in which they are undone, so the last one tells how the
    // picture itself is packed.
    std::string packing = name_in(filter.isArray() && filter.getArrayNItems() > 0
                                      ? filter.getArrayItem(filter.getArrayNItems() - 1)
                                      : filter);
    // This comes before the checks of size and colours because a JPEG 2000 file carries its own.
    // The raw stream is passed on, for the image library does the decoding.
    if (packing == "JPXDecode") {
        auto file = image.getRawStreamData();
        cv::Mat picture = tarvik::decode_image({file->getBuffer(), file->getSize()});
        if (picture.empty())
            throw ValueError("A JPEG 2000 picture is damaged.");
        cv::cvtColor(picture, picture, cv::COLOR_BGR2RGB);
        return picture;
    }
    double width = number_in(entries.getKey("/Width")), height = number_in(entries.getKey("/Height"));
    // The comparison is made on doubles, before the conversion to int, so an enormous number is
    // refused instead of overflowing.
    if (width < 1 || height < 1 || width > MAX_SIDE || height > MAX_SIDE)
        throw ValueError("A picture has no size that can be.");
    // A mask has 1 bit per sample and no colour space, so neither entry is looked up for it.
    bool is_mask = entries.getKey("/ImageMask").isBool() && entries.getKey("/ImageMask").getBoolValue();
    int bits = is_mask ? 1 : static_cast<int>(number_in(entries.getKey("/BitsPerComponent"), 8));
    if (bits != 1 && bits != 2 && bits != 4 && bits != 8 && bits != 16)
        throw ValueError("A picture has colours of an unknown size.");
    // The level also undoes lossy filters such as DCT. An empty result is taken to mean a filter
    // that could not be undone.
    std::string bytes = stream_bytes(image, qpdf_dl_all);
    if (bytes.empty())
        throw NotImplementedError("Pictures packed with " + packing + " cannot be read.");
    Colors colors = is_mask ? Colors{1} : colors_of(entries.getKey("/ColorSpace"));
    bool has_palette = !colors.palette.empty();
    cv::Mat samples = unpacked(bytes, static_cast<int>(width), static_cast<int>(height),
                               has_palette ? 1 : colors.channels, bits, !has_palette);
    return has_palette ? with_palette(samples, colors) : samples;
}

}
