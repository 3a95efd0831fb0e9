#include "tarvik/device/web/pressed_element.h"

namespace tarvik {

namespace {

constexpr const char* BEGIN = R"(
    const [x, y] = arguments, field = document.activeElement;
    let element = document.elementFromPoint(x, y), inner;
    while ((inner = element?.shadowRoot?.elementFromPoint(x, y)) && inner != element)
        element = inner;
    const leavesField = Boolean(element && field && field != document.body && !field.contains(element));
    document[Symbol.for('tarvik.pressed')] = leavesField && {element, x, y, box: element.getBoundingClientRect()};
    return leavesField;)";

constexpr const char* NEW_PLACE = R"(
    const KEY = Symbol.for('tarvik.pressed'), {element, x, y, box} = document[KEY] || {};
    delete document[KEY];
    if (!element?.isConnected)
        return null;
    const now = element.getBoundingClientRect(), left = x + now.left - box.left, top = y + now.top - box.top;
    const isBelowPointer = now.left <= x && x < now.right && now.top <= y && y < now.bottom;
    const isShown = now.width > 0 && 0 <= left && left < innerWidth && 0 <= top && top < innerHeight;
    return isBelowPointer || !isShown ? null : [Math.round(left), Math.round(top)];)";

}

PressedElement::PressedElement(BrowserSession& session, Point point) : session_(session)
{
    leaves_field_ = session_.run_script(BEGIN, {point.x, point.y}) == Value(true);
}

std::optional<Point> PressedElement::new_place()
{
    if (!leaves_field_)
        return {};
    try {
        Value place = session_.run_script(NEW_PLACE);
        if (place.is_list())
            return Point(static_cast<int>(place.as_list().at(0).as_integer()),
                         static_cast<int>(place.as_list().at(1).as_integer()));
    } catch (const WebDriverError&) { // the page goes away as soon as the mouse is pressed
    }
    return {};
}

}
