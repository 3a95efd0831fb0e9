#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/actions/find.h"

#include <functional>
#include <variant>

namespace tarvik {

// A scroll option or a script's own way to scroll.
using ScrollFunction = std::variant<ScrollOption, std::function<void()>>;

// Scrolls until all elements are on the screen. ScrollEndException when the screen doesn't change any more.
struct GetElementsByScroll : BaseRobotAction<GetElementsByScroll, "core.combo">
{
    AnyNumber<SearchTarget> elements;
    ScrollFunction scroll_function = ScrollOption::MOUSE_DOWN;
    int scroll_speed = 4;
    int max_scrolls = 20;
    int wait_between_scrolls = 0; // seconds that the elements have to appear
    CustomException exception_to_raise;

    ManyBoxes execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
