/*
 * Joins the parts that see and steer an X11 desktop into one DesktopPlatform, which open_desktop
 * hands out. Capture, input, focus and window calls share one connection, and each question about
 * windows builds a short-lived X11Windows from it and the hidden windows. What lasts between calls
 * here is mostly about the last click: watch_click notes the state before it, and
 * dialog_that_took_click and dialog_that_keeps_focus compare that with the state after it. So
 * watch_click has to come before the click and the other two after it.
 */
#include "tarvik/base/errors.h"
#include "tarvik/constants/beside_editor.h"
#include "tarvik/device/desktop/clipboard_holder.h"
#include "tarvik/device/desktop/platform.h"
#include "tarvik/device/desktop/x11_capture.h"
#include "tarvik/device/desktop/x11_focus.h"
#include "tarvik/device/desktop/x11_hidden_windows.h"
#include "tarvik/device/desktop/x11_input.h"
#include "tarvik/device/desktop/x11_program.h"
#include "tarvik/device/desktop/x11_taken_click.h"
#include "tarvik/device/desktop/x11_windows.h"

#include <algorithm>
#include <cstdlib>
#include <unistd.h>
#include <xcb/randr.h>

namespace tarvik {

namespace {

// The core X protocol has no wheel; a notch is a press and release of one of these.
constexpr std::uint8_t WHEEL_UP = 4, WHEEL_DOWN = 5; // buttons

using MonitorList = XMessage<xcb_randr_get_monitors_reply_t>;

MonitorList monitor_list(X11Connection& connection) // nothing from a server that knows only one screen
{
    // Without this test the request would go to a server that does not know it. Callers must
    // therefore expect null.
    if (!connection.has(xcb_randr_id))
        return nullptr;
    return connection.answer(xcb_randr_get_monitors_reply,
                             xcb_randr_get_monitors(connection, connection.root(), true));
}

// The X server of a Wayland session shows nothing of the desktop. The newer ones tell what they are, the
// older ones name their monitors so.
bool is_wayland(X11Connection& connection)
{
    constexpr std::string_view NAME = "XWAYLAND";
    // Asked by name, since has needs an extension object of the library.
    auto extension = xcb_query_extension(connection, NAME.size(), NAME.data());
    if (connection.answer(xcb_query_extension_reply, extension)->present)
        return true;
    MonitorList list = monitor_list(connection);
    // The count is tested first because the iterator of an empty list has no monitor to point at.
    return list && list->nMonitors > 0 &&
           connection.name_of(xcb_randr_get_monitors_monitors_iterator(list.get()).data->name)
               .starts_with(NAME);
}

std::unique_ptr<X11HiddenWindows> hidden_windows(X11Connection& connection) // nothing when there are none
{
    // The variable counts as soon as it is set, whatever its value.
    const bool is_beside_editor = std::getenv(BESIDE_EDITOR_KEY);
    const xcb_window_t terminal = terminal_of(connection, static_cast<std::uint32_t>(getpid()));
    // Either reason is enough. With neither, hidden_ stays null, so each use has to test it or
    // pass it on as a pointer that may be null.
    return is_beside_editor || terminal ? std::make_unique<X11HiddenWindows>(is_beside_editor, terminal)
                                        : nullptr;
}

class X11Desktop : public DesktopPlatform
{
public:
    X11Desktop()
    {
        // The members are already built at this point, since the test needs the connection; the
        // exception destroys them again.
        if (is_wayland(connection_))
            throw ConnectionError(
                "This is a Wayland session, which shows its screen to no robot. Log in to one on "
                "Xorg, or start the robot with xvfb-run.");
    }

    bool is_connected() const override { return connection_.is_alive(); }

    std::vector<Monitor> monitors() override
    {
        std::vector<Monitor> monitors;
        // The list is held for the whole loop because the iterator points into its memory.
        if (MonitorList list = monitor_list(connection_))
            for (auto all = xcb_randr_get_monitors_monitors_iterator(list.get()); all.rem;
                 xcb_randr_monitor_info_next(&all))
                monitors.push_back({all.data->x, all.data->y, all.data->width, all.data->height});
        if (monitors.empty()) { // a screen without a monitor is still there
            // Asked anew rather than read from connection_.screen(), which keeps the size from the
            // time of connecting.
            auto screen =
                connection_.answer(xcb_get_geometry_reply, xcb_get_geometry(connection_, connection_.root()));
            monitors.push_back({0, 0, screen->width, screen->height});
        }
        return monitors;
    }
    Screen capture(const Monitor& monitor) override { return capture_.capture(monitor); }
    bool is_under_hidden_window(const Point& place) override { return hidden_ && hidden_->cover(place); }
    void leave_focus() override
    {
        if (hidden_)
            hidden_->leave_focus();
    }

    Point pointer() override { return input_.pointer(); }
    void move_pointer(const Point& position) override { input_.move_pointer(position); }
    // The value of the enumeration goes out unchanged as the X button number, so the two must
    // agree.
    void press_button(MouseButton button) override { input_.press_button(static_cast<std::uint8_t>(button)); }
    void release_button(MouseButton button) override
    {
        input_.release_button(static_cast<std::uint8_t>(button));
    }
    void turn_wheel(int steps) override
    {
        // The sign gives the direction and the amount the number of notches: -3 presses and
        // releases button 5 three times, and 0 does nothing.
        for (int step = 0; step < std::abs(steps); ++step) {
            input_.press_button(steps > 0 ? WHEEL_UP : WHEEL_DOWN);
            input_.release_button(steps > 0 ? WHEEL_UP : WHEEL_DOWN);
        }
    }
    void press_key(std::string_view name) override { input_.press_key(name); }
    void release_key(std::string_view name) override { input_.release_key(name); }
    bool is_holding_keys() const override { return input_.is_holding_keys(); }
    void type(const std::string& text, double pause) override { input_.type(text, pause); }

    std::string clipboard_text() override { return clipboard_.text(); }
    void set_clipboard_text(const std::string& text, bool secret) override
    {
        clipboard_.set_text(text, secret);
    }
    void withhold_clipboard_text() override { clipboard_.withhold_text(); }
    int clipboard_readings() override { return clipboard_.readings(); }
    // This may be a window inside another one, whereas window() climbs from it to the outermost,
    // frame included, and gives 0 when there is none.
    std::uint32_t focus() override { return window_with_focus(connection_); }
    std::uint32_t window() override { return whole_window_with_focus(connection_); }
    // Also true when no visible window has the focus but another program has grabbed the keyboard,
    // as open menus often do.
    bool has_focus() override { return has_any_focus(connection_); }
    bool is_in_terminal() override { return is_terminal_in_focus(connection_); }
    bool marks_all_by_slash() override { return is_slash_for_all(connection_); }
    bool bring_to_front(const Point& place) override
    {
        // Built for this one call, so nothing learnt about the windows is carried over to the
        // next.
        return X11Windows(connection_, hidden_.get()).bring_to_front(place);
    }
    int count_windows() override { return X11Windows(connection_, hidden_.get()).count(); }
    std::vector<Area> tooltips() override { return X11Windows(connection_, hidden_.get()).tooltips(); }
    bool has_open_menu() override { return X11Windows(connection_, hidden_.get()).have_menu(); }
    std::vector<Standing> standing_of(const std::vector<Point>& places) override
    {
        return X11Windows(connection_, hidden_.get()).standing_of(places);
    }
    std::size_t menus_before(const Point& place) override
    {
        return X11Windows(connection_, hidden_.get()).menus_before(place);
    }
    std::size_t menus_at(const Point& place) override
    {
        return X11Windows(connection_, hidden_.get()).menus_at(place);
    }
    std::optional<std::string> dialog_before(const Point& place) override
    {
        return X11Windows(connection_, hidden_.get()).dialog_before(place);
    }
    bool watch_click(const Point& place) override
    {
        // One object serves both questions. Their results replace those of the click before.
        const X11Windows windows(connection_, hidden_.get());
        taken_click_.watch(windows.windows_after(place));
        focused_before_ = windows.focused_before(place);
        return taken_click_.is_watching();
    }
    std::optional<std::string> dialog_that_took_click() override
    {
        // Zero means that no window took the click.
        const xcb_window_t dialog = taken_click_.taker();
        if (!dialog)
            return {};
        activate(connection_, dialog); // the click may have put the window over it
        return title_of(connection_, dialog);
    }
    std::optional<std::string> dialog_that_keeps_focus() override
    {
        // The window manager keeps this property on the root window. Without one the list is empty
        // and the answer is nothing.
        const auto active =
            numbers_of(connection_, connection_.root(), connection_.atom("_NET_ACTIVE_WINDOW"));
        // Only an unchanged window counts: if A was noted before the click and A is still active,
        // its title is returned; if B is active now, nothing is. The note stays until the next
        // watch_click, so asking again is possible.
        if (!focused_before_ || active.empty() || active.front() != focused_before_)
            return {};
        return title_of(connection_, focused_before_);
    }
    ProgramState program_state(double input) override { return program_.state(input); }

private:
    // Must stay the first member: the initialisers of hidden_, capture_ and input_ use it, and
    // being destroyed last it outlives them.
    X11Connection connection_;
    // Has to stand before capture_, which keeps the bare pointer and does not own the windows.
    const std::unique_ptr<X11HiddenWindows> hidden_ = hidden_windows(connection_);
    X11Capture capture_{connection_, hidden_.get()};
    X11Input input_{connection_};
    ClipboardHolder clipboard_;
    X11Program program_;
    X11TakenClick taken_click_;
    xcb_window_t focused_before_ = XCB_NONE; // the last click
};

}

std::unique_ptr<DesktopPlatform> open_desktop()
{
    // The ConnectionError of a missing display or a Wayland session passes through to the caller,
    // who otherwise owns the desktop.
    return std::make_unique<X11Desktop>();
}

}
