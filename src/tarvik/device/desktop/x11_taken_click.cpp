/*
 * Finds out which of several dialogs reacted to a click, from the pointer grabs and focus changes
 * that X reports for them. watch() has to come before the click, as it drops older events and
 * selects the new ones; taker() then reads the queue up to the first telling event.
 */
#include "tarvik/device/desktop/x11_taken_click.h"

#include "tarvik/base/errors.h"
#include "tarvik/device/desktop/x11_focus.h"

namespace tarvik {

void X11TakenClick::watch(const std::vector<xcb_window_t>& dialogs)
{
    const auto select = [&](xcb_window_t dialog, std::uint32_t events) {
        try {
            connection_.check(
                xcb_change_window_attributes_checked(connection_, dialog, XCB_CW_EVENT_MASK, &events));
        } catch (const RuntimeError&) { // it was closed
        }
    };
    // Old dialogs are silenced before the queue is emptied, and the new ones selected after it, so
    // nothing from before counts.
    for (const xcb_window_t dialog : dialogs_)
        select(dialog, XCB_EVENT_MASK_NO_EVENT);
    dialogs_ = dialogs;
    left_by_focus_ = XCB_NONE;
    while (connection_.next_event()) {
        // of an earlier click
    }
    for (const xcb_window_t dialog : dialogs_)
        select(dialog,
               XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW | XCB_EVENT_MASK_FOCUS_CHANGE);
}

bool X11TakenClick::has_owner(xcb_window_t window)
{
    try {
        return !numbers_of(connection_, window, XCB_ATOM_WM_TRANSIENT_FOR).empty();
    } catch (const RuntimeError&) { // it was closed
        return false;
    }
}

xcb_window_t X11TakenClick::taker()
{
    while (auto event = connection_.next_event()) {
        const int type = event->response_type & 0x7f;
        const auto* crossing = reinterpret_cast<const xcb_enter_notify_event_t*>(event.get());
        // X reports a grab as if the pointer entered the grabbing window, and its end as if it
        // left.
        if ((type == XCB_ENTER_NOTIFY && crossing->mode == XCB_NOTIFY_MODE_GRAB) ||
            (type == XCB_LEAVE_NOTIFY && crossing->mode == XCB_NOTIFY_MODE_UNGRAB))
            return crossing->event;
        const auto* focus = reinterpret_cast<const xcb_focus_in_event_t*>(event.get());
        // Moves of the focus between a dialog and its own children, or due to the pointer alone,
        // say nothing.
        if ((type != XCB_FOCUS_IN && type != XCB_FOCUS_OUT) || focus->mode != XCB_NOTIFY_MODE_NORMAL ||
            focus->detail == XCB_NOTIFY_DETAIL_INFERIOR || focus->detail == XCB_NOTIFY_DETAIL_POINTER)
            continue;
        // A dialog with an owner that loses the focus and is the next to get it back has taken the
        // click.
        if (type == XCB_FOCUS_OUT)
            left_by_focus_ = focus->event;
        else if (focus->event == left_by_focus_ && has_owner(focus->event))
            return focus->event;
    }
    return XCB_NONE;
}

}
