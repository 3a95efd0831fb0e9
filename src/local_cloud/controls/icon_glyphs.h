#pragma once

#include "tarvik/constants/icon_category.h"

#include <vector>

namespace tarvik::local_cloud {

// What icons of a category look like: glyphs of the common icon fonts, by the names they have there.
struct IconGlyphs
{
    IconCategory category;
    std::vector<const char*> names;
};

const std::vector<IconGlyphs>& icon_glyphs();

}
