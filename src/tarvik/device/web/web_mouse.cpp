/*
 * Carries out pointer moves, clicks and wheel turns in a browser page, either as WebDriver actions
 * or as DevTools mouse events. The shared move records each position and hands it to the
 * subclass's own step; while a button is pressed it first passes through a series of small steps.
 * The pressed button ties press, move and release together and turns a plain move into a drag.
 */
#include "tarvik/device/web/web_mouse.h"

#include "tarvik/base/sleep.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

// Left and right variants share one bit, so the caller can OR the keys: Control with Shift gives 2
// | 8 = 10, and other keys add nothing.
int modifier_of(BaseKey key)
{
    switch (key) {
    case BaseKey::LEFT_ALT:
    case BaseKey::RIGHT_ALT:
        return 1;
    case BaseKey::LEFT_CONTROL:
    case BaseKey::RIGHT_CONTROL:
        return 2;
    case BaseKey::LEFT_WINDOW:
    case BaseKey::RIGHT_WINDOW:
        return 4;
    case BaseKey::LEFT_SHIFT:
    case BaseKey::RIGHT_SHIFT:
        return 8;
    default:
        return 0;
    }
}

}

void WebMouse::move_to(Point point)
{
    constexpr int STEPS = 15;
    constexpr double PAUSE = 0.02; // seconds, so that each step gets a picture of its own
    if (pressed_ && point_) {
        const Point start = *point_, way = point - start;
        // Some lists make room only when the pointer has passed the middle of an entry.
        const double end = 1 + static_cast<double>(too_far_) / std::max(point.distance_to(start), 1);
        // From x=0 to x=100 with too_far_ 4, end is 1.04, so the steps run from 6 to 104 and the
        // jump after the loop returns to 100.
        for (int step = 1; step <= STEPS; ++step) {
            jump_to(start + way * (end * step / STEPS));
            tarvik_sleep(PAUSE);
        }
    }
    jump_to(point);
    if (pressed_)
        tarvik_sleep(PAUSE);
}

void WebMouse::jump_to(Point point)
{
    // Stored first, because DevtoolsMouse reads the position back from here when it sends the
    // move.
    point_ = point;
    go_to(point);
}

void DriverMouse::go_to(Point point)
{
    if (pressed_)
        session_.drag_to(point);
    else
        session_.perform(InputActions().move_to(point));
}

void DriverMouse::press(Button button, int)
{
    session_.perform(InputActions().press(button));
    pressed_ = button;
}

void DriverMouse::release()
{
    session_.perform(InputActions().release(pressed_.value_or(Button::left)));
    pressed_.reset();
}

// Older drivers know no wheel.
void DriverMouse::turn_wheel(Point point, int pixels)
{
    try {
        session_.perform(InputActions().turn_wheel(point, pixels));
    } catch (const WebDriverError& error) {
        // Only these two codes lead to the script, which scrolls the window wherever the point is;
        // other errors go on to the caller.
        if (error.code() != "invalid argument" && error.code() != "unsupported operation")
            throw;
        session_.run_script(fmt::format("window.scrollBy(0, {})", pixels));
    }
}

void DevtoolsMouse::go_to(Point)
{
    // A release after a drag thus carries a click count of 0.
    clicks_ = 0;
    send("mouseMoved");
}

void DevtoolsMouse::press(Button button, int clicks)
{
    pressed_ = button;
    clicks_ = clicks;
    send("mousePressed");
}

void DevtoolsMouse::release()
{
    send("mouseReleased");
    // Cleared only now, because the release event must still name its button.
    pressed_.reset();
}

void DevtoolsMouse::turn_wheel(Point point, int pixels)
{
    page_.send_input("Input.dispatchMouseEvent", {{"type", "mouseWheel"},
                                                  {"x", point.x},
                                                  {"y", point.y},
                                                  {"deltaX", 0},
                                                  {"deltaY", pixels},
                                                  {"modifiers", modifiers()},
                                                  {"pointerType", "mouse"}});
}

int DevtoolsMouse::modifiers() const
{
    int modifiers = 0;
    for (BaseKey key : held_keys_)
        modifiers |= modifier_of(key);
    return modifiers;
}

void DevtoolsMouse::send(std::string_view event)
{
    const Point point = this->point().value_or(Point{});
    // A left press sends button left with buttons 1, its release button left with buttons 0.
    const bool is_left = pressed_ == Button::left, is_down = pressed_ && event != "mouseReleased";
    const char* button = is_left ? "left" : "right";
    page_.send_input("Input.dispatchMouseEvent", {{"type", event},
                                                  {"x", point.x},
                                                  {"y", point.y},
                                                  {"button", pressed_ ? button : "none"},
                                                  {"buttons", is_down ? is_left ? 1 : 2 : 0},
                                                  {"clickCount", clicks_},
                                                  {"modifiers", modifiers()},
                                                  {"pointerType", "mouse"}});
}

}
