/*
 * Marks this program's X11 windows with a property, and sets an environment variable that
 * processes started later inherit. The filter sits on the application, so Marker sees the events
 * of its windows and hands each new native window to mark. A window whose surface exists before
 * the filter is installed gets no mark, so hide_windows_from_robots has to run first.
 */
#include "editor/ui/support/robots_view.h"

#include "tarvik/constants/beside_editor.h"

#include <QPlatformSurfaceEvent>
#include <QWindow>

#include <cstdlib>
#include <memory>
#include <xcb/xcb.h>

namespace tarvik::editor {

namespace {

void mark(xcb_connection_t* connection, xcb_window_t window)
{
    constexpr std::string_view NAME = EDITOR_WINDOW;
    constexpr std::uint32_t YES = 1;
    const auto request = xcb_intern_atom(connection, false, NAME.size(), NAME.data());
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> name(
        xcb_intern_atom_reply(connection, request, nullptr), &std::free);
    if (name)
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, window, name->atom, XCB_ATOM_CARDINAL, 32, 1,
                            &YES);
}

// Menus and hints are windows too.
class Marker : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override
    {
        const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
        if (event->type() == QEvent::PlatformSurface && x11 && x11->connection()) // not without a screen
            if (auto* window = qobject_cast<QWindow*>(object);
                window && static_cast<QPlatformSurfaceEvent*>(event)->surfaceEventType() ==
                              QPlatformSurfaceEvent::SurfaceCreated)
                mark(x11->connection(), static_cast<xcb_window_t>(window->winId()));
        // The event is only watched; true would keep it from its window.
        return false;
    }
};

}

void hide_windows_from_robots(QGuiApplication& application)
{
    qputenv(BESIDE_EDITOR_KEY, "1");
    // The application owns the filter as its parent and deletes it.
    application.installEventFilter(new Marker(&application));
}

}
