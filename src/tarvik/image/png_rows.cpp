/*
 * Feeds a picture to libpng row by row and collects the compressed file in a string, so the pixels
 * need not be in memory together.
 */
#include "tarvik/image/png_rows.h"

#include "tarvik/base/exceptions.h"

#include <memory>
#include <png.h>

namespace tarvik {

std::string encode_png_rows(int width, int height, const std::function<const std::uint8_t*(int)>& row)
{
    constexpr int QUICK = 3, NO_LIMIT = 0x7fffffff;
    struct Png
    {
        png_structp file = png_create_write_struct(
            PNG_LIBPNG_VER_STRING, nullptr,
            [](png_structp, png_const_charp reason) {
                // libpng does not allow this handler to return, so the exception leaves through
                // its calls.
                throw ImageError(std::string("The picture can't be written as PNG: ") + reason);
            },
            [](png_structp, png_const_charp) {});
        // Declared after `file`, because members are initialised in order and this one needs it.
        png_infop info = png_create_info_struct(file);
        ~Png() { png_destroy_write_struct(&file, &info); }
    } png;

    std::string written;
    png_set_write_fn(
        png.file, &written,
        [](png_structp file, png_bytep bytes, std::size_t count) {
            static_cast<std::string*>(png_get_io_ptr(file))->append(reinterpret_cast<char*>(bytes), count);
        },
        nullptr);
    // Must precede png_set_IHDR, which checks the size; by default libpng refuses sides above a
    // million.
    png_set_user_limits(png.file, NO_LIMIT, NO_LIMIT);
    png_set_compression_level(png.file, QUICK);
    png_set_IHDR(png.file, png.info, static_cast<png_uint_32>(width), static_cast<png_uint_32>(height), 8,
                 PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                 PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png.file, png.info);
    // libpng copies each row during the call, so `row` may reuse one buffer.
    for (int y = 0; y < height; ++y)
        png_write_row(png.file, row(y));
    png_write_end(png.file, png.info);
    return written;
}

}
