/*
 * Finds codes in a picture with ZBar and answers with their text, type and place. The process loop
 * takes commands from its parent and hands the picture and the wanted types to the reader, which
 * turns the picture grey, scans it with a scanner made for those types and lists what was found.
 * Nothing is kept from one command to the next.
 */
#include "tarvik/base/text.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/ipc/helper_program.h"

#include <algorithm>
#include <memory>
#include <opencv2/imgproc.hpp>
#include <zbar.h>

namespace tarvik {

namespace {

// One deleter with an overload for each handle of ZBar, so that both are freed on every way out,
// exceptions included.
struct Release
{
    void operator()(zbar::zbar_image_scanner_t* scanner) const { zbar_image_scanner_destroy(scanner); }
    void operator()(zbar::zbar_image_t* image) const { zbar_image_destroy(image); }
};
using Scanner = std::unique_ptr<zbar::zbar_image_scanner_t, Release>;
using Image = std::unique_ptr<zbar::zbar_image_t, Release>;

Scanner scanner_for(const ValueList& types)
{
    Scanner scanner(zbar::zbar_image_scanner_create());
    // ZBAR_NONE addresses all types at once, so this must come before the loop: after it, it would
    // switch the wanted types off again. With an empty list no type stays on.
    zbar_image_scanner_set_config(scanner.get(), zbar::ZBAR_NONE, zbar::ZBAR_CFG_ENABLE, 0);
    // Of texts with accents ZBar often thinks that they are Japanese, and converts them.
    zbar_image_scanner_set_config(scanner.get(), zbar::ZBAR_QRCODE, zbar::ZBAR_CFG_BINARY, 1);
    for (const Value& type : types)
        zbar_image_scanner_set_config(scanner.get(), static_cast<zbar::zbar_symbol_type_t>(type.as_integer()),
                                      zbar::ZBAR_CFG_ENABLE, 1);
    return scanner;
}

ValueMap place_of(const zbar::zbar_symbol_t* symbol)
{
    std::vector<cv::Point> corners;
    for (unsigned i = 0; i < zbar_symbol_get_loc_size(symbol); ++i)
        corners.emplace_back(zbar_symbol_get_loc_x(symbol, i), zbar_symbol_get_loc_y(symbol, i));
    // Without corners a box of one pixel at the origin stands in, so the answer has the same form
    // for each code.
    cv::Rect place =
        corners.empty() ? cv::Rect(0, 0, 1, 1) : cv::boundingRect(corners); // bars may lie on one line
    // br() lies one past the last pixel, hence the -1. Corners that all have x = 10 give a width
    // of 1 and br().x = 11; max(10, 11) makes x_max 11, so the box is never flat.
    return {{"x_min", place.x},
            {"y_min", place.y},
            {"x_max", std::max(place.br().x - 1, place.x + 1)},
            {"y_max", std::max(place.br().y - 1, place.y + 1)},
            {"label", "enclosing-area"}};
}

Value read(const Screen& picture, const ValueList& types)
{
    cv::Mat grey;
    cv::cvtColor(picture.image(), grey, cv::COLOR_BGR2GRAY);
    Scanner scanner = scanner_for(types);
    Image image(zbar::zbar_image_create());
    zbar_image_set_format(image.get(), zbar_fourcc('Y', '8', '0', '0'));
    zbar_image_set_size(image.get(), static_cast<unsigned>(grey.cols), static_cast<unsigned>(grey.rows));
    // ZBar only borrows the pixels: without a cleanup handler it frees nothing, and `grey` has to
    // outlive `image`, which the order of declaration ensures. One byte per pixel makes total()
    // the size in bytes.
    zbar_image_set_data(image.get(), grey.data, grey.total(), nullptr);
    zbar_scan_image(scanner.get(), image.get());

    ValueList codes;
    for (auto* symbol = zbar_image_first_symbol(image.get()); symbol; symbol = zbar_symbol_next(symbol)) {
        // The length comes from ZBar, as binary data may hold zero bytes.
        std::string_view text(zbar_symbol_get_data(symbol), zbar_symbol_get_data_length(symbol));
        // Without hyphens, as scripts name the types: "CODE128".
        std::string type = replace_all(zbar_get_symbol_name(zbar_symbol_get_type(symbol)), "-", "");
        codes.push_back(
            ValueMap{{"text", valid_utf8(text)}, {"type", ascii_upper(type)}, {"box", place_of(symbol)}});
    }
    return codes;
}

}

// The whole life of a process that reads codes.
extern "C" void tarvik_read_codes(ParentProcess& parent)
{
    const SharedEvent nothing;
    // An empty result only leads back to the question whether to end. Argument 0 names the
    // picture, argument 1 lists the types as ZBar's integers.
    while (!parent.wants_end())
        if (auto command = parent.next_command(std::nullopt, nothing))
            parent.answer(*command,
                          read(*screen_in(command->arguments.at(0)), command->arguments.at(1).as_list()));
}

}
