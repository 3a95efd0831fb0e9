#pragma once

#include "tarvik/robot/actions/find.h"
#include "tarvik/robot/actions/keyboard.h"
#include "tarvik/robot/actions/mouse.h"

// What each kind of robot can do. The methods of the C++ classes, the Python classes with their help texts
// and the editor's calls follow from these lists: METHOD(name, action, "what it does"). The arguments and
// their defaults are the members of the action, what each argument means stands in argument_docs.cpp.
// clang-format off

// Every robot.
#define TARVIK_BASE_ROBOT_METHODS(METHOD)

#define TARVIK_STATIC_ROBOT_METHODS(METHOD)                                                                  \
    METHOD(set_image, SetImage, "Makes a picture the robot's screen, until the next one.")

// Every robot on a live target.
#define TARVIK_DYNAMIC_ROBOT_METHODS(METHOD)                                                                 \
    METHOD(release, MouseRelease, "Releases the left mouse button.")                                         \
    METHOD(key_press, KeyboardKeyPress, "Presses and releases one key.")                                     \
    METHOD(key_hold_down, KeyboardKeyDown, "Presses one key and keeps it down.")                             \
    METHOD(key_release, KeyboardKeyUp, "Releases a key that is held down.")                                  \
    METHOD(key_shortcut, KeyboardKeyShortcut,                                                                \
           "Presses the keys of a shortcut in order and releases them in reverse order.")                    \
    METHOD(scroll_up, ScrollUp, "Turns the mouse wheel up, where the pointer is.")                           \
    METHOD(scroll_down, ScrollDown, "Turns the mouse wheel down, where the pointer is.")

#define TARVIK_DESKTOP_ROBOT_METHODS(METHOD)

#define TARVIK_WEB_ROBOT_METHODS(METHOD)

#define TARVIK_RDP_ROBOT_METHODS(METHOD)

// clang-format on
