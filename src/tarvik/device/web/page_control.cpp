#include "tarvik/device/web/page_control.h"

namespace tarvik {

namespace {

// Component libraries hide the check box that they are made of, and draw another one beside it. What none of
// the usual marks tells of is judged by whether anything of it changes.
constexpr const char* LOOK = R"(
    const [x, y, wantsSwitch] = arguments, KEY = Symbol.for('tarvik.control');
    document[KEY]?.end.abort();
    delete document[KEY];
    const SWITCH = 'input[type=checkbox], input[type=radio], [role=checkbox], [role=radio], [role=switch], ' +
                   '[role=menuitemcheckbox], [role=menuitemradio], [aria-pressed]';
    const FIELD = 'input:not([type=hidden]), select, textarea, [role=textbox], [role=combobox]';
    const BUTTON = 'button, summary, a, input, [role=button], [role=link], [role=tab], [role=menuitem], [role=option]';
    const DIALOG = 'dialog, [role=dialog], [role=alertdialog]';
    const HEADING = 'th, [role=columnheader], h1, h2, h3, h4, h5, h6, [role=heading]';

    let left = x, top = y, hit = null;
    for (let root = document, next; (next = root?.elementFromPoint(left, top)) && next != hit;) {
        hit = next;
        root = hit.contentDocument ?? hit.shadowRoot;
        if (hit.contentDocument) {
            const box = hit.getBoundingClientRect();
            left -= box.left + hit.clientLeft;
            top -= box.top + hit.clientTop;
        }
    }
    if (!hit || hit.matches('iframe, frame, object, embed, canvas, video'))
        return null;
    const parentOf = one => one.parentElement ?? one.getRootNode().host;
    const closest = (one, wanted) => {
        while (one && !one.matches(wanted))
            one = parentOf(one);
        return one;
    };
    const isMarked = one => /(?<!not-|non-|un)\bdisabled(?!\S)/.test(one?.getAttribute('class') ?? '');
    const isDisabled = one => one.matches(':disabled') || Boolean(closest(one, '[aria-disabled=true]')) ||
                              isMarked(one) || isMarked(one.parentElement);

    const switchAt = () => {
        for (let one = hit; one && one.getBoundingClientRect().height < 80; one = parentOf(one)) {
            if (one.matches(SWITCH))
                return one;
            const fields = one.localName == 'label' && one.control ? [one.control]
                : [...one.querySelectorAll(`${SWITCH}, ${FIELD}`)].filter(other => // one to rename it may be hidden there
                    other.matches(SWITCH) || other.getClientRects().length);
            if (fields.length)
                return fields.length == 1 && fields[0].matches(SWITCH) ? fields[0] : null;
            if (one.matches('td, th, li, [role=cell], [role=gridcell], [role=row]'))
                return null;
        }
    };
    // Menus and lists are made of anything. The mouse passes through some of what is disabled in them, so it is
    // looked for by its place.
    const drawnAt = () => {
        let one = hit, inner;
        const isThere = child => {
            const box = child.getBoundingClientRect();
            return box.left <= left && left < box.right && box.top <= top && top < box.bottom && child.checkVisibility();
        };
        const partsOf = one => one.localName == 'slot' ? one.assignedElements() : [...(one.shadowRoot ?? one).children];
        while ((inner = partsOf(one).findLast(child => isThere(child) || (child.localName == 'slot' && partsOf(child).some(isThere)))))
            one = inner;
        return one;
    };
    const contrastOf = one => {
        const brightnessOf = colour => {
            const [red, green, blue] = colour.match(/[\d.]+/g).map(Number);
            return 0.3 * red + 0.6 * green + 0.1 * blue;
        };
        let around = one;
        while (around && /^rgba.*, 0\)$/.test(getComputedStyle(around).backgroundColor))
            around = parentOf(around);
        const {color, opacity} = getComputedStyle(one);
        const behind = around ? brightnessOf(getComputedStyle(around).backgroundColor) : 255;
        return opacity * Math.abs(brightnessOf(color) - behind);
    };
    const isPale = one => { // beside others that can be clicked: nothing else may tell
        const others = [...one.parentElement?.children ?? []].filter(other => other.localName == one.localName && other != one);
        const active = others.filter(other => getComputedStyle(other).cursor == 'pointer'), {cursor} = getComputedStyle(one);
        return cursor == 'not-allowed' || (cursor != 'pointer' && active.length > 0 && 2 * active.length >= others.length &&
                                           contrastOf(one) < 0.7 * contrastOf(active[0]));
    };
    const isOffEntry = one => one.matches('[disabled]:not([disabled=false]), [aria-disabled=true], [data-disabled]:not([data-disabled=false])') ||
                              isMarked(one) || isPale(one) || Boolean(one.localName == 'label' && one.control?.matches(SWITCH) && one.control.disabled);
    const offEntryAt = () => {
        for (let one = drawnAt(); one && one.getBoundingClientRect().height < 80; one = parentOf(one))
            if (isOffEntry(one))
                return one;
    };
    // The mouse passes through some disabled buttons, and through all that is inert.
    const isPassed = one => !one.contains(hit) && (getComputedStyle(one).pointerEvents == 'none' ||
                                                   Boolean(closest(one, '[inert]')));
    const buttonAt = () => {
        const passed = [...hit.querySelectorAll(`${BUTTON}, [inert]`)].find(one => {
            const box = one.getBoundingClientRect();
            return box.left <= left && left < box.right && box.top <= top && top < box.bottom && box.height < 80 &&
                   isPassed(one);
        });
        return passed && isDisabled(passed) ? passed // though the entry of a menu or toolbar is around it
                                            : closest(hit, BUTTON) ?? passed ?? offEntryAt();
    };
    // Unless what lies behind it takes the click in its place.
    const isOff = one => isDisabled(one) || isOffEntry(one) || (isPassed(one) && getComputedStyle(hit).cursor != 'pointer' &&
                                             !closest(hit, 'label'));
    const found = wantsSwitch ? switchAt() : buttonAt(), known = {
        is_switch: Boolean(wantsSwitch && found),
        is_chosen: Boolean(found?.matches('[type=radio], [role=radio], [role=menuitemradio]') &&
                           (found.checked || found.ariaChecked == 'true')),
        is_disabled: Boolean(found && (wantsSwitch ? isDisabled(found) : isOff(found))),
        is_heading: !found && Boolean(closest(hit, HEADING)),
    };
    if (!wantsSwitch && !known.is_disabled)
        return known;

    const stateOf = one => {
        let state = '';
        for (; one; one = closest(parentOf(one), SWITCH))
            state += [one.checked, one.indeterminate, one.ariaChecked, one.ariaPressed];
        return state;
    };
    const own = found ?? hit, before = stateOf(known.is_switch ? found : null), end = new AbortController();
    const former = document.activeElement, isNative = own.matches(':disabled') && !(own.matches(FIELD) && isPassed(own));
    let isClicked = false, isPassedOn = false, hasChanged = false, hasAnswered = false, hasAsked = false;
    let isOtherMarked = false; // which the mere focus does to the entries of a menu
    const isElement = node => node.nodeType == 1 && !node.matches('style, script, link');
    // Not what tells of the row that is selected now, or why nothing is done.
    const isQuestion = one => isElement(one) && !one.matches('[role=alert], [role=status]') &&
                              (one.matches(`${DIALOG}, ${BUTTON}`) || Boolean(one.querySelector(BUTTON)));
    const floats = one => one.matches(DIALOG) || ['absolute', 'fixed'].includes(getComputedStyle(one).position);
    const added = new WeakSet(); // some libraries add something for a moment to measure it
    const take = records => {
        for (const {target, type, attributeName, oldValue, addedNodes, removedNodes} of records) {
            const isSame = type == 'attributes' && target.getAttribute(attributeName) == oldValue;
            if (isSame || !target.isConnected)
                continue;
            const isOwn = own.contains(target) || target.contains(own);
            hasChanged ||= isOwn;
            const isFocusDrawn = node => known.is_disabled && !node.textContent && closest(target, BUTTON);
            const lasting = [...addedNodes].filter(node => node.isConnected)
                .concat([...removedNodes].filter(node => !added.has(node))).filter(node => !isFocusDrawn(node));
            addedNodes.forEach(node => added.add(node));
            const isOtherChanged = type == 'attributes' && !isOwn && !target.contains(former);
            isOtherMarked ||= isOtherChanged && attributeName == 'class';
            hasAsked ||= !own.contains(target) && [...addedNodes].some(node => node.isConnected && isQuestion(node)) ||
                         isOtherChanged && floats(target) && isQuestion(target);
            hasAnswered ||= lasting.some(isElement) && !own.contains(target) ||
                            isOtherChanged && (attributeName != 'class' || !known.is_disabled);
        }
    };
    const observer = new MutationObserver(take);
    for (const root of new Set([document, own.ownerDocument, own.getRootNode()]))
        observer.observe(root, {subtree: true, childList: true, attributes: true, attributeOldValue: true,
                                attributeFilter: ['class', 'style', 'hidden', 'open', 'src', 'aria-expanded']});
    const {signal} = end, view = own.ownerDocument.defaultView;
    signal.addEventListener('abort', () => observer.disconnect());
    view.addEventListener('pointerdown', () => { // what came before is the answer to the pointer above it
        observer.takeRecords();
        hasAnswered &&= !known.is_disabled;
    }, {capture: true, signal});
    view.addEventListener('click', event => {
        take(observer.takeRecords());
        isOtherMarked = false;
        isClicked ||= event.composedPath().includes(own);
        isPassedOn ||= event.composedPath().includes(hit);
    }, {capture: true, signal});
    for (const name of ['input', 'change'])
        view.addEventListener(name, event => hasChanged ||= event.target != former, {capture: true, signal});

    document[KEY] = {end, hasReacted() {
        take(observer.takeRecords());
        if (!own.isConnected)
            return true;
        if (known.is_switch)
            return stateOf(found) != before || (!known.is_disabled && hasAsked);
        if (found) // a button that was disabled; one that the browser knows as such gets no click
            return isNative ? isClicked : isPassedOn && (hasAnswered || isOtherMarked || !isOff(found));
        return hasChanged || hasAnswered;
    }};
    return known;)";

constexpr const char* HAS_REACTED = R"(
    const control = document[Symbol.for('tarvik.control')], hasReacted = !control || control.hasReacted();
    if (hasReacted)
        control?.end.abort();
    return hasReacted;)";

}

std::optional<ControlState> PageControl::look(Point point, bool wants_switch)
{
    try {
        const Value state = session_.run_script(LOOK, {point.x, point.y, wants_switch});
        if (state.is_map())
            return from_value<ControlState>(state);
    } catch (const WebDriverError&) { // the page goes away, or has broken what the script needs
    }
    return {};
}

bool PageControl::has_reacted()
{
    try {
        return session_.run_script(HAS_REACTED) != Value(false);
    } catch (const WebDriverError&) { // the page goes away
        return true;
    }
}

}
