#pragma once

// Functions that several of the scripts for pages begin with.
namespace tarvik::page_scripts {

// What has the focus, also in frames and web components.
inline constexpr const char* FOCUSED = R"(
    const focused = () => {
        let focus = document.activeElement;
        for (let inner = focus; inner; inner = focus.shadowRoot?.activeElement ?? focus.contentDocument?.activeElement)
            focus = inner;
        return focus;
    };)";

// The field of which the browser itself shows a list, a calendar or colours. Older ones don't tell.
inline constexpr const char* OPEN_FIELD = R"(
    const openField = () => {
        const OPEN = 'select:open, input:open';
        return CSS.supports('selector(:open)') ? [focused(), document.querySelector(OPEN)].find(one => one?.matches(OPEN)) : null;
    };)";

// The element that shows at a place in the window, also in frames and web components.
inline constexpr const char* ELEMENT_AT = R"(
    const elementAt = (x, y) => {
        for (let root = document, found = null;;) {
            const inner = root.elementFromPoint(x, y);
            if (!inner || inner == found)
                return found;
            found = inner;
            root = found.contentDocument ?? found.shadowRoot;
            if (!root)
                return found;
            if (found.contentDocument) {
                const box = found.getBoundingClientRect();
                x -= box.left + found.clientLeft;
                y -= box.top + found.clientTop;
            }
        }
    };)";

// All that a selector matches, also in web components.
inline constexpr const char* ALL_IN = R"(
    const allIn = (root, wanted) => [...root.querySelectorAll('*')].flatMap(one =>
        [...one.matches(wanted) ? [one] : [], ...one.shadowRoot ? allIn(one.shadowRoot, wanted) : []]);)";

// Where to click on an element, in the window.
inline constexpr const char* MIDDLE_OF = R"(
    const middleOf = one => {
        let {left, top, width, height} = one.getBoundingClientRect();
        for (let frame = one.ownerDocument.defaultView.frameElement; frame; frame = frame.ownerDocument.defaultView.frameElement) {
            const around = frame.getBoundingClientRect();
            left += around.left + frame.clientLeft;
            top += around.top + frame.clientTop;
        }
        return [Math.round(left + width / 2), Math.round(top + height / 2)];
    };)";

// The small crosses that take something out, as each choice of a field for several has one. Some hold words
// for screen readers that nobody sees.
inline constexpr const char* CROSSES_IN = R"(
    const crossesIn = root => {
        const WIDEST = 30, LEAST_LETTER = 4, NAMES = ['remove', 'close', 'delete', 'clear'].map(name => `[class*=${name} i]`);
        const isCross = one => {
            const {width} = one.getBoundingClientRect(), text = one.textContent.trim();
            return width <= WIDEST && (!/[\p{L}\d]/u.test(text) || text.length * LEAST_LETTER > width);
        };
        const all = [...root.querySelectorAll(['a', 'button', '[role=button]', ...NAMES].join())].filter(isCross);
        return all.filter(one => !all.some(other => other != one && other.contains(one)));
    };)";

// Whether a name has more words than were typed, as "Frankfurt (Oder)" for Frankfurt. A part of a word or
// number would mean another entry: 120 is none for 12.
inline constexpr const char* BEGINS_WITH = R"(
    const beginsWith = (name, words) => name.startsWith(words) &&
        !/^[\p{L}\d]|^[.,:]\d/u.test(name.slice(words.length));)";

// Chooses an entry of a `<select>`, as its user would.
inline constexpr const char* TAKE_ENTRY = R"(
    const tellChange = list => {
        for (const name of ['input', 'change'])
            list.dispatchEvent(new Event(name, {bubbles: true, composed: true}));
    };
    const takeEntry = (entry, isAdded = false) => {
        const list = entry.closest('select');
        if (isAdded)
            entry.selected = true;
        else
            list.selectedIndex = entry.index;
        tellChange(list);
    };)";

// The key that closes the open entries of a list. That is no wish to leave the form around it, for which a
// page may take it.
inline constexpr const char* CLOSE_ENTRIES = R"(
    const closeEntries = (page, capture) => {
        const end = new AbortController(), take = event => {
            if (event.key != 'Escape')
                return;
            event.stopImmediatePropagation();
            event.preventDefault();
            event.type == 'keyup' && end.abort();
        };
        for (const name of ['keydown', 'keyup'])
            page.addEventListener(name, take, {capture, signal: end.signal});
        return '\uE00C';
    };)";

}
