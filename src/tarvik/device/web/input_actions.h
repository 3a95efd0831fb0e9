#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik {

// What mouse and keyboard do one after the other. The browser gets it as one command.
class InputActions
{
public:
    enum class Button // of the mouse, by the protocol's numbers
    {
        left = 0,
        right = 2,
    };

    InputActions& move_to(Point point); // in the window, in the page's pixels
    InputActions& press(Button button = Button::left);
    InputActions& release(Button button = Button::left);
    InputActions& click(Button button = Button::left) { return press(button).release(button); }

    InputActions& turn_wheel(Point point, int pixels); // of the page; below 0 = up

    // Keys go by their character; WebKeyboard has those of the special keys. ValueError for anything longer.
    InputActions& key_down(std::string_view key);
    InputActions& key_up(std::string_view key);
    InputActions& strike(std::string_view key) { return key_down(key).key_up(key); }
    InputActions& type(std::string_view text);

    Value body() const;

private:
    InputActions& add_pointer(ValueMap action);
    InputActions& add_key(std::string_view type, std::string_view key);

    ValueList pointer_, keys_, wheel_;
};

}
