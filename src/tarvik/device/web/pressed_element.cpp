/*
 * Notes in the page which element lies under a point about to be pressed, and tells later where it
 * has moved. The constructor runs BEGIN, which leaves a record on the document, and `new_place`
 * compares that record with the page as it is then, so the object must be made before the mouse
 * goes down. The scripts of `TextFocus` read the same record.
 */
#include "tarvik/device/web/pressed_element.h"

#include "tarvik/device/web/page_scripts.h"

namespace tarvik {

namespace {

const std::string BEGIN =
    std::string(page_scripts::FOCUSED) + page_scripts::ALL_IN + page_scripts::ELEMENT_AT + R"(
    const [x, y] = arguments, field = document.activeElement;
    let element = document.elementFromPoint(x, y), inner;
    while ((inner = element?.shadowRoot?.elementFromPoint(x, y)) && inner != element)
        element = inner;
    const former = focused();
    const look = () => [element, element?.parentElement, element?.parentElement?.parentElement]
        .map(one => one?.cloneNode(false).outerHTML).join(), before = look();
    const lists = allIn(document, '[role=listbox], [role=menu]').filter(one =>
        one.getBoundingClientRect().height > 4 && one.checkVisibility());
    document[Symbol.for('tarvik.pressed')] =
        {element, former, x, y, value: element?.value, list: elementAt(x, y)?.closest('select'), box: element?.getBoundingClientRect(),
         lists: new Set(lists), isMarked: () => look() != before};
    return Boolean(element && field && field != document.body && !field.contains(element));)";

// An element noted at top 200 with the pointer at y 210, now at top 260, gives y = 210 + 260 - 200
// = 270. The answer is null while the pointer is still inside the element's box, or when the new
// point is outside the window.
constexpr const char* NEW_PLACE = R"(
    const {element, x, y, box} = document[Symbol.for('tarvik.pressed')] ?? {};
    if (!element?.isConnected)
        return null;
    const now = element.getBoundingClientRect(), left = x + now.left - box.left, top = y + now.top - box.top;
    const isBelowPointer = now.left <= x && x < now.right && now.top <= y && y < now.bottom;
    const isShown = now.width > 0 && 0 <= left && left < innerWidth && 0 <= top && top < innerHeight;
    return isBelowPointer || !isShown ? null : [Math.round(left), Math.round(top)];)";

}

std::optional<Point> point_in(const Value& answer)
{
    if (!answer.is_list())
        return {};
    return Point(static_cast<int>(answer.as_list().at(0).as_integer()),
                 static_cast<int>(answer.as_list().at(1).as_integer()));
}

PressedElement::PressedElement(BrowserSession& session, Point point) : session_(session)
{
    leaves_field_ = session_.run_script(BEGIN, {point.x, point.y}) == Value(true);
}

std::optional<Point> PressedElement::new_place()
{
    // Only a focused field outside the pressed element can lose the cursor; otherwise the page is
    // not asked again.
    if (!leaves_field_)
        return {};
    try {
        return point_in(session_.run_script(NEW_PLACE));
    } catch (const WebDriverError&) { // the page goes away as soon as the mouse is pressed
        return {};
    }
}

}
