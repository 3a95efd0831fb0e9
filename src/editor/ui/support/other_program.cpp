/*
 * Brings the topmost usable window of another program to the front over X11, if none of them is
 * active already. What it knows comes from properties that the window manager keeps on the root
 * window and on the windows themselves. An OpenWindows serves for one run, since it reads the
 * current desktop only when it is made. Failed reads count as empty lists, so that they end in a
 * default and not in an error.
 */
#include "editor/ui/support/other_program.h"

#include <QGuiApplication>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <ranges>
#include <string_view>
#include <vector>
#include <xcb/xcb.h>

namespace tarvik::editor {

namespace {

// What the window manager tells of all windows, and takes as a request.
class OpenWindows
{
public:
    using Numbers = std::vector<std::uint32_t>;

    explicit OpenWindows(xcb_connection_t* connection)
        : connection_(connection), root_(xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root),
          desktop_(read(root_, "_NET_CURRENT_DESKTOP"))
    {
    }

    bool is_other_program_active() const
    {
        const Numbers active = read(root_, "_NET_ACTIVE_WINDOW");
        // Window 0 stands for no active window, as does a missing property; another one is then
        // activated too.
        return !active.empty() && active[0] && !is_own(active[0]);
    }

    xcb_window_t topmost_of_others() const
    {
        // This list runs from the bottom to the top, hence the reversed walk.
        const Numbers windows = read(root_, "_NET_CLIENT_LIST_STACKING");
        for (const xcb_window_t window : std::views::reverse(windows))
            if (!is_own(window) && takes_keys(window))
                return window;
        return XCB_NONE;
    }

    void activate(xcb_window_t window) const
    {
        constexpr std::uint32_t ASKED_BY_USER = 2;
        xcb_client_message_event_t request{.response_type = XCB_CLIENT_MESSAGE,
                                           .format = 32,
                                           .window = window,
                                           .type = atom("_NET_ACTIVE_WINDOW")};
        request.data.data32[0] = ASKED_BY_USER;
        // The request goes to the root window with these masks because the window manager listens
        // there.
        xcb_send_event(connection_, false, root_,
                       XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                       reinterpret_cast<const char*>(&request));
        // No reply is awaited that would push the request out, so without this it could stay in
        // the buffer.
        xcb_flush(connection_);
    }

private:
    // Replies of xcb are allocated with malloc and belong to the caller.
    template <class Answer>
    static std::unique_ptr<Answer, decltype(&std::free)> owned(Answer* answer)
    {
        return {answer, &std::free};
    }

    xcb_atom_t atom(std::string_view name) const
    {
        const auto request =
            xcb_intern_atom(connection_, false, static_cast<std::uint16_t>(name.size()), name.data());
        const auto answer = owned(xcb_intern_atom_reply(connection_, request, nullptr));
        return answer ? answer->atom : XCB_NONE;
    }

    Numbers read(xcb_window_t window, std::string_view property) const
    {
        constexpr std::uint32_t MOST = 4096;
        const auto request =
            xcb_get_property(connection_, false, window, atom(property), XCB_GET_PROPERTY_TYPE_ANY, 0, MOST);
        const auto answer = owned(xcb_get_property_reply(connection_, request, nullptr));
        // Only 32-bit items may be read as numbers below; value_len counts items of the property's
        // own format.
        if (!answer || answer->format != 32)
            return {};
        const auto* numbers = static_cast<const std::uint32_t*>(xcb_get_property_value(answer.get()));
        return {numbers, numbers + answer->value_len};
    }

    // By its number: a dialog that has just closed has no properties any more.
    bool is_own(xcb_window_t window) const
    {
        const xcb_setup_t* own = xcb_get_setup(connection_);
        // The server gives a client one range of numbers. With base 0x02a00000 and mask
        // 0x001fffff, window 0x02a00007 is own, but 0x02c00003 leaves 0x02c00000 and is not.
        return (window & ~own->resource_id_mask) == own->resource_id_base;
    }

    // No panel, and nothing that would have to be opened first or stands on another desktop.
    bool takes_keys(xcb_window_t window) const
    {
        const Numbers kinds = read(window, "_NET_WM_WINDOW_TYPE"), desktop = read(window, "_NET_WM_DESKTOP");
        const auto is = [&](std::string_view kind) { return std::ranges::count(kinds, atom(kind)) > 0; };
        // The value ~0u means on all desktops. A window that names no desktop counts as here.
        const bool is_here = desktop.empty() || desktop[0] == ~0u || desktop == desktop_;
        const bool is_hidden =
            std::ranges::count(read(window, "_NET_WM_STATE"), atom("_NET_WM_STATE_HIDDEN")) > 0;
        return is_here && !is_hidden &&
               (kinds.empty() || is("_NET_WM_WINDOW_TYPE_NORMAL") || is("_NET_WM_WINDOW_TYPE_DIALOG"));
    }

    // The order matters: reading desktop_ in the constructor needs connection_ and root_ to be set
    // before.
    xcb_connection_t* const connection_;
    const xcb_window_t root_;
    const Numbers desktop_;
};

}

void activate_other_program()
{
    const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11 || !x11->connection()) // without a screen there is the one but not the other
        return;
    const OpenWindows windows(x11->connection());
    if (windows.is_other_program_active())
        return;
    if (const xcb_window_t other = windows.topmost_of_others())
        windows.activate(other);
}

}
