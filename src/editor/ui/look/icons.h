#pragma once

#include "editor/core/resources/resource_paths.h"

#include <QIcon>

namespace tarvik::editor {

// The icon of a file, read when it is first asked for and kept until the application ends.
const QIcon& stored_icon(QLatin1StringView path);

// The same by name, as drawn in the file: Rc_Icons::GEAR().
namespace Rc_Icons {
#define ICON(name, path)                                                                                     \
    inline const QIcon& name()                                                                               \
    {                                                                                                        \
        return stored_icon(Rc_IconsPaths::name);                                                             \
    }
EDITOR_ICONS(ICON)
#undef ICON
}

}
