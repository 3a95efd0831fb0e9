#pragma once

#include "tarvik/device/desktop/monitor.h"
#include "tarvik/device/standing.h"
#include "tarvik/image/screen.h"

#include <memory>
#include <optional>
#include <string>

namespace tarvik {

enum class MouseButton
{
    left = 1,
    right = 3,
};

// Of the program that has the focus.
enum class ProgramState
{
    unknown, // it does not tell, and does nothing that one could see
    busy,    // with the last input, or with something else
    idle,    // it has taken that input, and waits for the next
};

// The desktop of this machine, as the system offers it. Points and monitors are in the pointer's coordinates.
// When it is let go, also by the violent end of this process, the clipboard gets its former text back.
class DesktopPlatform
{
public:
    virtual ~DesktopPlatform() = default;

    virtual bool is_connected() const = 0;
    virtual std::vector<Monitor> monitors() = 0;
    virtual Screen capture(const Monitor& monitor) = 0; // in the monitor's size, also on a zoomed display

    // The windows of the editor and the terminal that started the robot are no part of the desktop: captures
    // show a plain grey there, and `leave_focus` gives the keys to the window below, if they have them.
    virtual bool is_under_hidden_window(const Point& place) = 0;
    virtual void leave_focus() = 0;

    virtual Point pointer() = 0;
    virtual void move_pointer(const Point& position) = 0;
    virtual void press_button(MouseButton button) = 0;
    virtual void release_button(MouseButton button) = 0;
    virtual void turn_wheel(int steps) = 0; // below 0 = towards the user

    // By the names that DesktopKeyboard gives; ValueError for any other.
    virtual void press_key(std::string_view name) = 0;
    virtual void release_key(std::string_view name) = 0;
    virtual bool is_holding_keys() const = 0;

    // The keys of the text, whatever the layout and Caps Lock, with seconds between them.
    virtual void type(const std::string& text, double pause) = 0;

    virtual std::string clipboard_text() = 0; // empty when there is none
    // Programs that keep a history of the clipboard are told to leave a secret out.
    virtual void set_clipboard_text(const std::string& text, bool secret) = 0;
    // The program with the focus finds nothing there until there is another text.
    virtual void withhold_clipboard_text() = 0;
    // How often the program with the focus has taken the text. One that keeps a history takes it, too.
    virtual int clipboard_readings() = 0;
    virtual std::uint32_t focus() = 0;     // a number for the window that gets the keys
    virtual std::uint32_t window() = 0;    // the same for the whole window around it; 0 = none
    virtual bool has_focus() = 0;          // whether any window gets them
    virtual bool is_in_terminal() = 0;     // the focus, so that Ctrl+V doesn't paste
    virtual bool marks_all_by_slash() = 0; // with Ctrl, where Ctrl+A leads to the start of the line

    // The window at the place gets the focus; tells whether another one had it.
    virtual bool bring_to_front(const Point& place) = 0;
    virtual int count_windows() = 0;          // with menus and lists
    virtual std::vector<Area> tooltips() = 0; // and notifications
    virtual bool has_open_menu() = 0;
    virtual std::vector<Standing> standing_of(const std::vector<Point>& places) = 0;
    // How many open menus and lists take a click at the place only as the wish to close them.
    virtual std::size_t menus_before(const Point& place) = 0;
    // How many are open where an entry of a menu, which may open another one, lies at the place; else 0.
    virtual std::size_t menus_at(const Point& place) = 0;
    // The title of the dialog that must be closed before a window takes clicks at the place; nothing when it
    // takes them.
    virtual std::optional<std::string> dialog_before(const Point& place) = 0;
    // The same for dialogs that tell nobody: whether there may be one is asked before the click, which one
    // has taken it afterwards.
    virtual bool watch_click(const Point& place) = 0;
    virtual std::optional<std::string> dialog_that_took_click() = 0;
    // One that has kept the focus, which the window behind it would have taken soon.
    virtual std::optional<std::string> dialog_that_keeps_focus() = 0;

    virtual ProgramState program_state(double input) = 0; // after the input of this time
};

// ConnectionError where there is no desktop.
std::unique_ptr<DesktopPlatform> open_desktop();

}
