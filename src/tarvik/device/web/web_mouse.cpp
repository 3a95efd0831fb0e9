#include "tarvik/device/web/web_mouse.h"

namespace tarvik {

namespace {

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

void DriverMouse::move_to(Point point)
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

void DevtoolsMouse::move_to(Point point)
{
    point_ = point;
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
    pressed_.reset();
}

void DevtoolsMouse::send(std::string_view event)
{
    int modifiers = 0;
    for (BaseKey key : held_keys_)
        modifiers |= modifier_of(key);
    const bool is_left = pressed_ == Button::left, is_down = pressed_ && event != "mouseReleased";
    const char* button = is_left ? "left" : "right";
    page_.send_input("Input.dispatchMouseEvent", {{"type", event},
                                                  {"x", point_.x},
                                                  {"y", point_.y},
                                                  {"button", pressed_ ? button : "none"},
                                                  {"buttons", is_down ? is_left ? 1 : 2 : 0},
                                                  {"clickCount", clicks_},
                                                  {"modifiers", modifiers},
                                                  {"pointerType", "mouse"}});
}

}
