#pragma once

#include "editor/core/settings/app_config.h"

#include <Qt>

namespace tarvik::editor {

// How the buttons of a tool bar look, and those outside of one, which are like a horizontal bar's.
inline Qt::ToolButtonStyle button_style(ToolbarIconTextVisibility visibility,
                                        Qt::Orientation tool_bar = Qt::Horizontal)
{
    switch (visibility) {
    case ToolbarIconTextVisibility::ICON_ONLY:
        return Qt::ToolButtonIconOnly;
    case ToolbarIconTextVisibility::TEXT_ONLY:
        return Qt::ToolButtonTextOnly;
    default:
        return tool_bar == Qt::Horizontal ? Qt::ToolButtonTextBesideIcon : Qt::ToolButtonTextUnderIcon;
    }
}

}
