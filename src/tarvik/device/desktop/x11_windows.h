#pragma once

#include "tarvik/device/desktop/x11_hidden_windows.h"
#include "tarvik/device/standing.h"
#include "tarvik/geometry/area.h"

#include <optional>
#include <string>

namespace tarvik {

std::string title_of(X11Connection& connection, xcb_window_t window);

// How the windows of the desktop lie over each other at one moment.
class X11Windows
{
public:
    X11Windows(X11Connection& connection, X11HiddenWindows* hidden);

    int count() const { return static_cast<int>(windows_.size()); }
    bool have_menu() const { return have_menu_; }      // or a list that drops down, but no mere proposals
    std::uint64_t window_at(const Point& place) const; // a number that no other one ever gets; 0 = none
    std::vector<Standing> standing_of(const std::vector<Point>& places) const;
    std::size_t menus_before(const Point& place) const;
    std::size_t menus_at(const Point& place) const; // 0 in a list that drops down
    std::optional<std::string> dialog_before(const Point& place) const;
    std::vector<xcb_window_t> windows_after(const Point& place) const; // of the same program, opened later
    // The dialog of the window there that has the focus, where that window would take it with a click.
    xcb_window_t focused_before(const Point& place) const;
    bool bring_to_front(const Point& place) const; // the window there; tells whether another one was
    std::vector<Area> tooltips() const;            // and notifications

private:
    struct Window
    {
        xcb_window_t id = XCB_NONE;
        xcb_window_t parent = XCB_NONE; // of a dialog
        Area place;                     // with its title
        int title_end = 0;              // y
        int depth = Standing::REST;
        bool is_usual = false;         // no panel, for instance
        bool takes_all_clicks = false; // away from other windows of its program
    };

    void add_menus();
    void add_managed(X11HiddenWindows* hidden);
    Window read(xcb_window_t id) const;
    bool is_shown_aside(xcb_window_t id) const; // by no window manager, as menus are
    bool may_be_menu(xcb_window_t id) const;    // by its looks
    bool is(xcb_window_t id, std::string_view property, std::initializer_list<std::string_view> values) const;
    const Window* topmost_at(const Point& place) const;
    const Window* find(xcb_window_t id) const;
    bool is_in_corner(const Window& window, const Point& place) const; // where it draws its title itself
    bool is_menu(const Window* window) const;                          // one of `windows_`, or none
    std::vector<xcb_window_t> with_owners(const Window& window) const; // itself first
    bool are_of_one_program(const Window& one, const Window& other) const;
    bool is_pointer_grabbed() const;

    X11Connection& connection_;
    std::vector<Window> windows_; // the topmost first
    std::size_t menus_ = 0;       // the first ones
    bool have_menu_ = false;
};

}
