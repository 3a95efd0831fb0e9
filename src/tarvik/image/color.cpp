/*
 * Refuses channels outside 0 to 255 at construction. As nothing changes a Color's channels one by
 * one later, the hash can pack them into 8 bits each without overlap.
 */
#include "tarvik/image/color.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"

#include <fmt/format.h>

namespace tarvik {

Color::Color(int r, int g, int b, double a) : r_(r), g_(g), b_(b), a_(a)
{
    // Checked in this order, so (300, -1, 0) complains about Red.
    for (auto [name, value] : {std::pair("Red", r), {"Green", g}, {"Blue", b}})
        if (value < 0 || value > 255)
            throw ValueError(
                fmt::format("Invalid value of {} channel, must be between 0 & 255 (included)", name));
}

std::string Color::text_form() const
{
    return fmt::format("<Color RGBA ({}, {}, {}, {})/>", r_, g_, b_, printed(a_));
}

}
