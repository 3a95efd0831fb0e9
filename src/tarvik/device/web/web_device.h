#pragma once

#include "tarvik/device/device.h"
#include "tarvik/device/has_doubts.h"
#include "tarvik/device/keyboard.h"
#include "tarvik/device/knows_controls.h"
#include "tarvik/device/specs.h"
#include "tarvik/device/web/drawn_list.h"
#include "tarvik/device/web/driver_program.h"
#include "tarvik/device/web/page_feed.h"
#include "tarvik/device/web/text_focus.h"
#include "tarvik/device/web/web_mouse.h"

#include <deque>
#include <memory>

namespace tarvik {

// Works the page that a browser shows. What lies outside of the page, menus and address line, is not on its
// pictures.
class BaseWebDevice : public BaseDevice, public HasDoubts, public KnowsControls
{
public:
    using BaseDevice::BaseDevice;

    bool is_running() override
    {
        return session_ && session_->is_alive() && !(page_ && page_->has_lost_browser());
    }
    bool is_reconnecting() override { return false; }
    Screen get_screen() override;
    bool has_dealt_with_input(const VisibleEffect& effect) override;
    std::string take_doubt() override;
    std::optional<ControlState> control_at(const BoundBox& box, bool wants_switch) override;
    bool has_control_reacted() override;

    void click(const BoundBox& box, int offset_x, int offset_y, bool hold) override;
    void release() override;
    void double_click(const BoundBox& box, int offset_x, int offset_y) override;
    void right_click(const BoundBox& box, int offset_x, int offset_y) override;
    void move_over(const BoundBox& box, int offset_x, int offset_y) override;
    void scroll_up(int count) override;
    void scroll_down(int count) override;

    void click_into(const BoundBox& place, const BoundBox& element) override;
    void clear_element(const std::optional<BoundBox>& element) override;
    void type_text(const std::optional<BoundBox>& element, const std::string& text, bool secret) override;
    void go_to_end(const AddedText& text) override;
    void type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret) override;
    bool is_typing_into_list() override;
    bool replaces_former(const std::string& text) override;
    void type_line(const std::string& text, bool secret) override;
    std::string end_line(bool goes_on, bool may_send) override;
    void close_menus() override;
    void check_kept_text() override;
    std::vector<Standing> get_standing(const std::vector<Area>& places) override;
    bool close_menus_before(const BoundBox& target, int offset_x, int offset_y) override;
    std::vector<BoundBox> get_shown_controls() override;
    void press_key(const KeyChain& key) override;
    void key_down(const KeyChain& key) override;
    void key_up(const KeyChain& key) override;
    void hot_key(const KeyChain& keys) override;

    void open_website(const std::string& url) override;
    std::string get_current_website() override;
    Value execute_script(const std::string& script) override;
    int open_new_tab() override;
    void close_tab() override;
    void switch_tab(int tab_id) override;
    int get_tab_id() override;

protected:
    // Takes the browser over once it has answered. Chromium also speaks at the address of its own protocol.
    void begin(std::unique_ptr<BrowserSession> session, std::string devtools = {});
    std::unique_ptr<BrowserSession> end(); // nothing when the device did not run
    std::vector<BaseKey> supported_modifier_keys() const override;

private:
    // For a command, whose effect will be on the next screen. ValueError before the start.
    BrowserSession& browser();
    WebMouse& mouse();
    void wait_until_loaded();
    void wait_for_page(); // until it has dealt with the last keys
    void join_page();
    void leave_hung_page();
    std::string take_picture();
    PageView view();
    void go_to_tab(int tab_id, const std::vector<std::string>& windows); // to the last one where it is gone
    Point find(const BoundBox& box, int offset_x = 0, int offset_y = 0); // in the window
    void click_at(Point point);
    // Of what the browser itself draws over the page.
    std::optional<Area> browser_list();
    bool is_in_browser_list(const BoundBox& box, Point point);
    bool choose_in_browser_list(const BoundBox& box, int offset_x, int offset_y);
    Point find_to_click(const BoundBox& box, int offset_x = 0,
                        int offset_y = 0); // RuntimeError behind a dialog
    void type(const std::optional<BoundBox>& element, const std::string& text, bool secret, bool by_key);
    // False where only letters lead to it.
    bool choose_entry(DrawnList& list, const std::string& text, bool secret);
    void take_out(const std::vector<std::string>& choices);
    void check_choices();
    void close_list_of_choices();
    void check_typed_text();
    void type_to_page(TextFocus& focus, const std::string& text, TextFocus::Taker taker);
    void scroll(int steps); // what is below the pointer
    Point middle();         // of the window

    struct LineInChoices
    {
        std::string text;
        bool is_secret;
        std::vector<std::string> before;
    };

    const WebKeyboard keyboard_;
    std::unique_ptr<BrowserSession> session_;
    std::string devtools_;
    std::unique_ptr<DevtoolsPage> page_; // of the current tab, where the browser is Chromium
    std::unique_ptr<PageFeed> feed_;     // its pictures
    std::unique_ptr<WebMouse> mouse_;
    std::vector<BaseKey> held_keys_;
    std::deque<Value> typed_texts_;           // without secrets
    std::optional<bool> has_typed_number_;    // nothing when the last command typed no text
    bool has_closed_list_ = false;            // to type the name of its entry, as the last command
    bool has_cleared_ = false;                // a field, as the last command
    std::vector<std::string> former_choices_; // that shall go when the text was taken
    bool replaces_choices_ = false;           // the next entry of a list does
    std::optional<LineInChoices> line_;       // the last one into a field for several choices
    int tab_id_ = 0;
    std::string picture_; // the file of the last screen
    Screen screen_;
    std::optional<std::optional<Area>> browser_list_; // nothing before it is asked for on this screen
    std::optional<BoundBox> place_for_wheel_;
};

// Starts a browser of its own.
class WebDevice : public BaseWebDevice
{
public:
    WebDevice(std::string robot_id, WebDeviceSpecs specs);

    void start() override;
    void close() override; // does nothing when the browser is to stay open

private:
    const WebDeviceSpecs specs_;
    std::unique_ptr<DriverProgram> driver_;
};

// Joins a browser session that somebody else started, and leaves it open.
class RemoteWebDevice : public BaseWebDevice
{
public:
    RemoteWebDevice(std::string robot_id, RemoteWebDeviceSpecs specs);

    void start() override;
    void close() override;

private:
    const RemoteWebDeviceSpecs specs_;
};

}
