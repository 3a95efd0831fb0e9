#pragma once

#include "tarvik/device/desktop/platform.h"
#include "tarvik/device/desktop/x11_connection.h"

#include <set>

namespace tarvik {

// The program that has the focus. Window managers ask programs whether they still react, and these answer
// once they have handled what came before the question (_NET_WM_PING). What it uses of the processor tells
// whether it works on.
class X11Program
{
public:
    X11Program();

    ProgramState state(double input); // since an input of this time

private:
    xcb_window_t find_asked_window(xcb_window_t window); // that takes the question: it, or one around it

    void look_at(xcb_window_t window);
    void ask();
    void take_answers();
    bool waits_for_answer();
    bool works();

    X11Connection connection_; // of its own: others throw events away
    const xcb_atom_t protocols_, ping_;

    double input_ = 0;
    xcb_window_t focused_ = 0, asked_ = 0; // 0 = none
    std::uint32_t question_ = 0, process_ = 0;
    int answers_ = 0;
    double asked_since_ = 0;
    double measured_ = 0, used_ = 0; // the processor's time, and when
    bool is_working_ = false;
    std::set<xcb_window_t> answering_, silent_; // as they have proved
};

}
