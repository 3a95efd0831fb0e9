/*
 * Loads every font listed in Rc_FontsPaths::ALL into Qt's database; the first failure throws, and
 * fonts loaded before it stay registered.
 */
#include "editor/ui/look/fonts.h"

#include "editor/core/resources/resource_paths.h"
#include "tarvik/base/errors.h"

#include <QFontDatabase>

#include <fmt/format.h>

namespace tarvik::editor {

void register_fonts()
{
    for (QLatin1StringView font : Rc_FontsPaths::ALL)
        if (QFontDatabase::addApplicationFont(font) == -1)
            throw RuntimeError(fmt::format("Font {} not registered", font.data()));
}

}
