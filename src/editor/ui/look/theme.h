#pragma once

#include "editor/core/block/menu.h"
#include "editor/core/settings/app_config.h"

#include <QColor>

namespace tarvik::editor {

// The colours of what the editor paints itself. Widgets have theirs from the palette.
struct Theme
{
    StyleTheme name; // light or dark
    QColor bg, border;
    QColor text_primary, text_secondary, text_tertiary;
    QColor selected_bg, selected_text, selected_text_secondary, selected_text_tertiary;
    QColor icon_default, icon_selected;
    QColor disabled_text, disabled_border;
    QColor link;                                                 // and whatever stands out
    QColor progress, success, failure;                           // texts that tell how something goes
    QColor flow_blocks, tool_blocks, robot_blocks, other_blocks; // laid over a block
    const char* code_style_name;

    const QColor& action_menu_color(ActionMenuName top_menu) const;
};

// Gives the application the palette of a theme, and with it all of its widgets, which hear of it as a
// QEvent::PaletteChange. The theme "system" gives the desktop's palette back, and follows it.
void apply_color_scheme(StyleTheme theme);

// What the application looks like now.
const Theme& current_theme();

}
