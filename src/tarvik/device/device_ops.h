#pragma once

// What a device can do, and so what a robot can ask of its capture process. BaseDevice, ProxyDevice and the
// calls by name follow from this list: OPERATION(result, name, (parameters), (arguments)).
//
// Boxes are in pixels of the picture that get_screen gives; a click goes to the box's centre moved by the
// offset.
// clang-format off
#define TARVIK_DEVICE_OPERATIONS(OPERATION)                                                                  \
    /* Opens the target or connects to it. */                                                                \
    OPERATION(void, start, (), ())                                                                           \
    OPERATION(bool, is_running, (), ())                                                                      \
    OPERATION(bool, is_reconnecting, (), ())                                                                 \
    OPERATION(Screen, get_screen, (), ())                                                                    \
                                                                                                             \
    /* `hold` keeps the button down until `release`. */                                                      \
    OPERATION(void, click, (const BoundBox& box, int offset_x, int offset_y, bool hold),                     \
                           (box, offset_x, offset_y, hold))                                                  \
    OPERATION(void, release, (), ())                                                                         \
    OPERATION(void, double_click, (const BoundBox& box, int offset_x, int offset_y), (box, offset_x, offset_y)) \
    OPERATION(void, right_click, (const BoundBox& box, int offset_x, int offset_y), (box, offset_x, offset_y)) \
    OPERATION(void, move_over, (const BoundBox& box, int offset_x, int offset_y), (box, offset_x, offset_y)) \
    OPERATION(void, scroll_up, (int count), (count))                                                         \
    OPERATION(void, scroll_down, (int count), (count))                                                       \
                                                                                                             \
    /* Clicks a place inside an element that shall get a text next. Throws where it wouldn't get it. */       \
    OPERATION(void, click_into, (const BoundBox& place, const BoundBox& element), (place, element))          \
    /* Both click into the element first, when one is given. A secret text must not stay on a clipboard. */       \
    OPERATION(void, clear_element, (const std::optional<BoundBox>& element), (element))                      \
    OPERATION(void, type_text, (const std::optional<BoundBox>& element, const std::string& text, bool secret), \
                               (element, text, secret))                                                      \
    /* One key; ValueError for several. */                                                                   \
    OPERATION(void, press_key, (const KeyChain& key), (key))                                                 \
    OPERATION(void, key_down, (const KeyChain& key), (key))                                                  \
    OPERATION(void, key_up, (const KeyChain& key), (key))                                                    \
    /* Presses the keys in order and releases them in reverse order. */                                      \
    OPERATION(void, hot_key, (const KeyChain& keys), (keys))                                                 \
                                                                                                             \
    OPERATION(void, open_website, (const std::string& url), (url))                                           \
    OPERATION(std::string, get_current_website, (), ())                                                      \
    OPERATION(Value, execute_script, (const std::string& script), (script))                                  \
    /* Tabs are numbered from 0 by their position. A new one does not become the current one. */             \
    OPERATION(int, open_new_tab, (), ())                                                                     \
    OPERATION(void, close_tab, (), ())                                                                       \
    OPERATION(void, switch_tab, (int tab_id), (tab_id))                                                      \
    OPERATION(int, get_tab_id, (), ())                                                                       \
                                                                                                             \
    OPERATION(void, switch_display, (int display_id), (display_id))                                          \
    OPERATION(int, get_display_id, (), ())                                                                   \
                                                                                                             \
    OPERATION(std::string, get_clipboard_value, (), ())                                                      \
    OPERATION(void, set_clipboard_value, (const std::string& text), (text))                                  \
    /* Files between the clipboard of a remote machine and a folder here. */                                 \
    OPERATION(std::vector<std::filesystem::path>, transfer_files_from_guests_clipboard,                      \
              (const std::filesystem::path& folder), (folder))                                               \
    OPERATION(void, transfer_files_to_guests_clipboard, (const std::filesystem::path& path), (path))         \
    OPERATION(bool, get_clipboard_transfer_finished, (), ())
// clang-format on
