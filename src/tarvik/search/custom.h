#pragma once

#include "tarvik/search/search_object.h"

#include <optional>
#include <string>

namespace tarvik {

// The box of an element, grown or shrunk.
struct CustomBox : SearchObject
{
    SearchTarget element_to_find;
    std::optional<int> x_min_offset, y_min_offset, x_max_offset, y_max_offset; // added to that coordinate

    explicit CustomBox(SearchTarget element, std::optional<int> x_min_offset = {},
                       std::optional<int> y_min_offset = {}, std::optional<int> x_max_offset = {},
                       std::optional<int> y_max_offset = {});

    std::string text_form() const override; // <CustomBox <Text 'Name' .../> [-10, 30], [None, 30]/>
    TARVIK_EQUAL_BY(CustomBox, element_to_find, x_min_offset, y_min_offset, x_max_offset, y_max_offset)
};

// Base of the search objects that scripts name themselves: what they build finds what `object_to_find` finds.
struct CustomSearchObject : SearchObject
{
    SearchTarget object_to_find;

    // The name under which it appears in logs; empty = that of the C++ type. A script's type has none.
    explicit CustomSearchObject(SearchTarget object_to_find, std::string name = {});

    std::string text_form() const override; // <LoginForm <Text 'Log in' FindMethod.AUTO/>/>

private:
    std::string name_;
};

// Of several boxes the largest, and those hardly smaller.
struct BaseLargestSize : SearchObject
{
    SearchTarget object_to_find;
    std::string comparison_method;    // "area", "width" or "height"
    int tolerance;                    // in pixels, for areas in square pixels
    std::optional<int> element_index; // the largest comes first

    explicit BaseLargestSize(SearchTarget object_to_find, std::string comparison_method = "area",
                             int tolerance = 0, std::optional<int> element_index = {});

    std::string text_form() const override; // <Area cmp=area tl=0 <Button 'OK' FindMethod.AUTO/>/>
};

struct LargestSize
{
    struct Area : BaseLargestSize
    {
        explicit Area(SearchTarget object_to_find, int tolerance = 0, std::optional<int> element_index = {})
            : BaseLargestSize(std::move(object_to_find), "area", tolerance, element_index)
        {
        }
    };

    struct Width : BaseLargestSize
    {
        explicit Width(SearchTarget object_to_find, int tolerance = 0, std::optional<int> element_index = {})
            : BaseLargestSize(std::move(object_to_find), "width", tolerance, element_index)
        {
        }
    };

    struct Height : BaseLargestSize
    {
        explicit Height(SearchTarget object_to_find, int tolerance = 0, std::optional<int> element_index = {})
            : BaseLargestSize(std::move(object_to_find), "height", tolerance, element_index)
        {
        }
    };
};

}
