#include "editor/core/blocks/shortcuts.h"

namespace tarvik::editor {

std::span<const BlockShortcut> ALL_ACTION_SHORTCUTS()
{
    auto type = [](const char* module, const char* name) {
        return find_block_type({std::string("tarvik_editor.actions.") + module, name});
    };
    static const BlockShortcut SHORTCUTS[]{
        {"Ctrl+Shift+X", type("mouse_actions", "ClickAction"), true},
        {"Ctrl+Shift+D", type("mouse_actions", "DoubleClick"), true},
        {"Ctrl+Shift+R", type("mouse_actions", "RightClick"), true},
        {"Ctrl+Shift+T", type("keyboard_actions", "TypeText"), true},
        {"Ctrl+Shift+G", type("input_actions", "GetAction"), true},
        {"Ctrl+Shift+S", type("mouse_actions", "ScrollAction"), true},
        {"Ctrl+Shift+K", type("keyboard_actions", "KeyShortcut"), false},
        {"Ctrl+Shift+V", type("other", "AssignAction"), false},
    };
    return SHORTCUTS;
}

const char* shortcut_of(const BlockType& action_class)
{
    for (const BlockShortcut& shortcut : ALL_ACTION_SHORTCUTS())
        if (shortcut.action_class == &action_class)
            return shortcut.keys;
    return "";
}

}
