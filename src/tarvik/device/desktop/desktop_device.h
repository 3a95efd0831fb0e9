#pragma once

#include "tarvik/device/desktop/platform.h"
#include "tarvik/device/device.h"
#include "tarvik/device/keyboard.h"
#include "tarvik/device/specs.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/device/typed_fields.h"

namespace tarvik {

// Works one monitor of this machine with the real pointer, keyboard and clipboard.
class DesktopDevice : public BaseDevice
{
public:
    DesktopDevice(std::string robot_id, const DesktopDeviceSpecs& specs);

    void start() override; // ValueError when there is no such monitor
    void close() override;
    bool is_running() override { return platform_ && platform_->is_connected(); }
    bool is_reconnecting() override { return false; }

    void switch_display(int display_id) override;
    int get_display_id() override { return display_id_; }
    Screen get_screen() override;
    bool has_dealt_with_input(const VisibleEffect& effect) override;

    void move_over(const BoundBox& box, int offset_x, int offset_y) override;
    void click(const BoundBox& box, int offset_x, int offset_y, bool hold) override;
    void release() override;
    void double_click(const BoundBox& box, int offset_x, int offset_y) override;
    void right_click(const BoundBox& box, int offset_x, int offset_y) override;
    void scroll_up(int count) override;
    void scroll_down(int count) override;

    void click_into(const BoundBox& place, const BoundBox& element) override;
    void clear_element(const std::optional<BoundBox>& element) override;
    void type_text(const std::optional<BoundBox>& element, const std::string& text, bool secret) override;
    void go_to_end(const AddedText& text) override;
    void type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret) override;
    void type_line(const std::string& text, bool secret) override;
    std::string end_line(bool goes_on, bool may_send) override;
    bool close_menus_before(const BoundBox& target, int offset_x, int offset_y) override;
    void close_menus() override;
    bool bring_to_front(const BoundBox& target) override;
    std::optional<int> count_windows() override;
    std::vector<Area> get_tooltips() override;
    std::string copy_line() override;
    std::vector<Standing> get_standing(const std::vector<Area>& places) override;
    void press_key(const KeyChain& key) override;
    void key_down(const KeyChain& key) override;
    void key_up(const KeyChain& key) override;
    void hot_key(const KeyChain& keys) override;

    std::string get_clipboard_value() override;
    void set_clipboard_value(const std::string& text) override;

private:
    // What is known of the place that takes a text, until another key or a click may lead elsewhere.
    struct TextPlace
    {
        std::uint32_t window = 0;                     // another one may come by itself
        std::optional<BoundBox> line;                 // a field of one line
        std::optional<std::uint32_t> focus_with_keys; // which has shown what was typed there
        std::optional<std::uint32_t> steady_window;   // which was there behind a line break
        bool is_cleared = false;                      // so that it may look as before with its new text
        bool is_pasted = false;                       // what was typed last
        bool is_behind_paste = false;                 // and behind its line break
    };

    DesktopPlatform& platform() const;                                 // ValueError before the start
    void check_free(const Point& place) const;                         // RuntimeError under a hidden window
    void go_to_click(const BoundBox& box, int offset_x, int offset_y); // RuntimeError behind a modal dialog
    void press_and_release(MouseButton button);
    void click_button(MouseButton button); // RuntimeError where a dialog has taken the click
    // With the pointer alone. `menus` were open before.
    bool opens_next_menu(const Point& entry, std::size_t menus);
    void scroll(int count); // below 0 = down
    void press_together(const KeyChain& keys, double pause);
    TextPlace text_place(); // as far as it still holds
    bool paste(const std::string& text, bool secret);
    void wait_for_focus(); // RuntimeError when nothing gets it
    void type(const std::string& text);
    bool is_in_unedited_cell();
    bool has_text_cursor();                     // RuntimeError where a table has the focus
    bool has_marked_line(const Screen& before); // RuntimeError where more is marked
    void mark_rest(const BoundBox& line, const Screen& before);
    bool shows_text(const Screen& before, double typed);
    void type_visibly(const std::string& text); // RuntimeError when nothing comes of it
    void type_and_look(const std::string& text);

    const DesktopDeviceSpecs specs_;
    const DesktopKeyboard keyboard_;
    std::unique_ptr<DesktopPlatform> platform_;
    std::vector<Monitor> monitors_;
    int display_id_;
    MonitorView view_;
    bool is_holding_ = false; // the left button
    std::optional<BoundBox> place_for_wheel_;
    std::optional<std::uint32_t> focus_without_paste_; // until the next click
    std::optional<BoundBox> clicked_;                  // to type into it; until the next input
    FoundCursor cursor_ = FoundCursor::none;           // behind `click_into`
    TextPlace place_;
    TypedFields typed_fields_{[this](const Area& place) {
        return platform().window_at(view_.pointer_position(place.center_point()));
    }};
};

}
