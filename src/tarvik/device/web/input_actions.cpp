#include "tarvik/device/web/input_actions.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr std::string_view TAB = "\uE004", RETURN = "\uE006";

// The browser runs the steps of both devices side by side, so one waits until the other is done.
void add(ValueList& steps, const ValueList& other, ValueMap action)
{
    while (steps.size() < other.size())
        steps.push_back(ValueMap{{"type", "pause"}});
    steps.push_back(std::move(action));
}

}

InputActions& InputActions::add_pointer(ValueMap action)
{
    add(pointer_, keys_, std::move(action));
    return *this;
}

InputActions& InputActions::add_key(std::string_view type, std::string_view key)
{
    if (to_code_points(key).size() != 1)
        throw ValueError(fmt::format("A browser cannot be sent the key '{}'.", key));
    add(keys_, pointer_, {{"type", type}, {"value", key}});
    return *this;
}

InputActions& InputActions::move_to(Point point)
{
    return add_pointer(
        {{"type", "pointerMove"}, {"duration", 0}, {"origin", "viewport"}, {"x", point.x}, {"y", point.y}});
}

InputActions& InputActions::press(Button button)
{
    return add_pointer({{"type", "pointerDown"}, {"button", static_cast<int>(button)}});
}

InputActions& InputActions::release(Button button)
{
    return add_pointer({{"type", "pointerUp"}, {"button", static_cast<int>(button)}});
}

InputActions& InputActions::turn_wheel(Point point, int pixels)
{
    wheel_.push_back(ValueMap{{"type", "scroll"},
                              {"duration", 0},
                              {"origin", "viewport"},
                              {"x", point.x},
                              {"y", point.y},
                              {"deltaX", 0},
                              {"deltaY", pixels}});
    return *this;
}

InputActions& InputActions::key_down(std::string_view key)
{
    return add_key("keyDown", key);
}

InputActions& InputActions::key_up(std::string_view key)
{
    return add_key("keyUp", key);
}

InputActions& InputActions::type(std::string_view text)
{
    for (char32_t sign : to_code_points(text))
        if (sign == '\n')
            strike(RETURN);
        else if (sign == '\t')
            strike(TAB);
        else if (sign != '\r')
            strike(to_utf8({&sign, 1}));
    return *this;
}

// The names stay the same, so that the browser knows a key or button that is still held.
Value InputActions::body() const
{
    ValueList devices;
    if (!pointer_.empty())
        devices.push_back(ValueMap{{"type", "pointer"},
                                   {"id", "mouse"},
                                   {"parameters", ValueMap{{"pointerType", "mouse"}}},
                                   {"actions", pointer_}});
    if (!keys_.empty())
        devices.push_back(ValueMap{{"type", "key"}, {"id", "keyboard"}, {"actions", keys_}});
    if (!wheel_.empty())
        devices.push_back(ValueMap{{"type", "wheel"}, {"id", "wheel"}, {"actions", wheel_}});
    return ValueMap{{"actions", devices}};
}

}
