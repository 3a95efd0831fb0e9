/*
 * Looks up the sort number of a menu caption and the place and icon of a menu path, both in tables
 * indexed by the enumerator.
 */
#include "editor/core/block/menu.h"

#include <array>

namespace tarvik::editor {

int menu_order(ActionMenuName name)
{
    // One number for each caption, in the order of EDITOR_MENU_NAMES. LOOP is seventh and gets
    // 2100, between Flow Control at 2000 and Tools at 3000.
    static constexpr std::array ORDERS{1100, 1200, 1300, 1400, 1500, 2000, 2100, 3000, 4000,
                                       4100, 4200, 4300, 5000, 6000, 7000, 8000, 9000};
    return ORDERS.at(static_cast<std::size_t>(name));
}

const MenuPlace& menu_place(ActionMenuPath path)
{
    using enum ActionMenuName;
    // Follows the order of EDITOR_MENU_PATHS; a path inserted there without a row here shifts the
    // places behind it.
    static const std::array<MenuPlace, 17> PLACES{{
        {{KEYBOARD}, ":/icons/key-cap.svg"},
        {{MOUSE}, ":/icons/mouse-no-button.svg"},
        {{WAIT}, ":/icons/clock2.svg"},
        {{SCREEN}, ":/icons/screen-desktop.svg"},
        {{START_PROCESS}, ":/icons/command-prompt.svg"},
        {{FLOW_CONTROL}, ":/icons/branch.svg"},
        {{FLOW_CONTROL, LOOP}, ":/icons/repeat-alt.svg"},
        {{TOOLS}, ":/icons/tool-02.svg"},
        {{FILES}, ":/icons/file-zipper.svg"},
        {{FILES, EXCEL}, ":/icons/excel2.svg"},
        {{FILES, PDF}, ":/icons/pdf-file.svg"},
        {{FILES, RDP}, ":/icons/rdp-remoteing-file.svg"},
        {{AI}, ":/icons/ai.svg"},
        {{PROJECT}, ":/icons/notepad.svg"},
        {{NOTIFICATION}, ":/icons/notification.svg"},
        {{EMAIL}, ":/icons/email.svg"},
        {{BOX}, {}},
    }};
    return PLACES.at(static_cast<std::size_t>(path));
}

}
