/*
 * Reads from the page which choices a field for several holds, and where to click to take one out.
 * One script run in the constructor gathers everything, and the methods then only search that
 * snapshot, so a change in the page needs a new object. The script remembers on the document which
 * field it began from, and a later run for the same field starts there again even if the focus has
 * moved. Names and crosses lie in two vectors with matching indexes.
 */
#include "tarvik/device/web/held_choices.h"

#include "tarvik/base/text.h"
#include "tarvik/device/web/page_scripts.h"
#include "tarvik/device/web/pressed_element.h"

#include <algorithm>

namespace tarvik {

namespace {

// A choice stands in the frame of its field. Libraries draw that around the field, or over all of it.
const std::string HELD =
    std::string(page_scripts::FOCUSED) + page_scripts::MIDDLE_OF + page_scripts::CROSSES_IN + R"(
    const LEVELS = 8, TEXT = 'input:not([type=hidden]), textarea, select';
    const parentsOf = one => { const all = []; for (; one && all.length < LEVELS; one = one.parentElement) all.push(one); return all; };
    const isShown = one => one.getClientRects().length > 0 && one.checkVisibility();
    const isHidden = one => one.offsetWidth < 5 || !one.checkVisibility({opacityProperty: true});
    const floats = one => ['absolute', 'fixed'].includes(getComputedStyle(one).position);
    const isDrawn = (one, part) => {
        const {content, borderBottomStyle, borderBottomWidth, borderBottomColor, boxShadow} = getComputedStyle(one, part);
        const hasBorder = borderBottomStyle != 'none' && parseFloat(borderBottomWidth) > 0 && !/^rgba.*, 0\)$/.test(borderBottomColor);
        return (!part || content != 'none') && (hasBorder || boxShadow != 'none');
    };
    const isFrame = one => {
        const drawn = [...one.children].filter(part => !part.innerText?.trim() && floats(part) && part.offsetWidth > 0.9 * one.clientWidth);
        return [one, ...drawn.flatMap(part => [part, ...part.querySelectorAll('*')])].some(part =>
            [null, '::before', '::after'].some(name => isDrawn(part, name)));
    };
    const choiceOf = cross => {
        for (let one = cross, step = 0; one.parentElement && step < 4; one = one.parentElement, ++step) {
            const name = [...one.parentElement.childNodes].filter(part => part != one).map(part => part.textContent).join(' ').trim();
            if (name)
                return {name: name.replace(/\s+/g, ' '), cross, box: one.parentElement};
        }
        return null;
    };

    const [isSame] = arguments, KEY = Symbol.for('tarvik.choices'), {element, lists: former} = document[Symbol.for('tarvik.pressed')] ?? {};
    const focus = focused(), isField = focus && focus != focus.ownerDocument.body && focus.localName != 'select';
    // The search of a list may lie in front of the page, away from its field.
    const front = isField && parentsOf(focus).find(floats);
    const isAway = front && element?.isConnected && !front.contains(element) && !element.contains(front);
    const begin = document[KEY] = isSame ? document[KEY] : !isField ? null : isAway ? element : focus;
    if (!begin?.isConnected || (begin.matches(TEXT) && isFrame(begin)))
        return null;
    const parents = parentsOf(begin), isInDialog = Boolean(begin.closest('dialog, [role=dialog], [role=alertdialog]'));
    const choicesIn = frame => crossesIn(frame).filter(isShown).map(choiceOf).filter(choice => choice && choice.box != frame &&
        frame.contains(choice.box) && !choice.box.querySelector(TEXT) && crossesIn(choice.box).length == 1);
    const frame = parents.find(isFrame);
    const hasOthers = frame && [...frame.querySelectorAll(TEXT)].some(one => one != begin && one != focus && !isHidden(one));
    const choices = frame && !hasOthers ? choicesIn(frame) : [];
    if (choices.length)
        return [isInDialog, choices.map(({name, cross}) => [name, middleOf(cross)])];

    const around = parentsOf(frame ?? begin).slice(0, 3).flatMap(one => [one.previousElementSibling, ...one.children]);
    const list = [...frame?.querySelectorAll('select') ?? [], ...around].find(one => one?.matches('select[multiple]') && isHidden(one));
    const opened = [...document.querySelectorAll('[role=listbox][aria-multiselectable=true]')].filter(one => isShown(one) && !former?.has(one));
    const marked = list ? [...list.selectedOptions] : opened.flatMap(one => [...one.querySelectorAll('[role=option][aria-selected=true]')]);
    return [isInDialog, marked.map(one => [(one.text || one.value || one.innerText).trim().replace(/\s+/g, ' '), null])];)";

}

// Only ASCII letters may differ in case, and only the text is trimmed, as the script has trimmed
// the names: ' red ' matches 'Red'.
bool is_choice(const std::string& name, const std::string& text)
{
    return ascii_lower(name) == ascii_lower(trim(text));
}

// The script climbs from the field through at most eight elements, itself included, to the first
// with a drawn border or shadow. Each cross in that frame is a choice, named by the text beside
// it, unless the frame shows other text fields too. Without such choices it takes the marked
// options of a hidden select for several or of a newly opened listbox, which have no crosses. With
// is_same an earlier run without it must have stored the field in this document; otherwise nothing
// is held.
HeldChoices::HeldChoices(BrowserSession& session, bool is_same)
{
    Value answer;
    try {
        // If the page goes away meanwhile, the answer stays empty and the object holds no names;
        // other kinds of errors reach the caller.
        answer = session.run_script(HELD, {is_same});
    } catch (const WebDriverError&) { // the page goes away
    }
    if (!answer.is_list())
        return;
    // The first item tells whether the field lies in a dialog. Without a list as answer the flag
    // stays false, so no Escape is allowed by mistake.
    takes_escape_ = answer.as_list().at(0) == Value(false);
    for (const Value& choice : answer.as_list().at(1).as_list()) {
        names_.push_back(choice.as_list().at(0).as_text());
        // A marked option brings null in place of a point. The empty entry is still stored, to
        // keep both vectors in step: 'Red' and 'Blue' without crosses give two names and two empty
        // places.
        crosses_.push_back(point_in(choice.as_list().at(1)));
    }
}

bool HeldChoices::holds(const std::string& text) const
{
    return std::ranges::any_of(names_, [&](const std::string& name) { return is_choice(name, text); });
}

// Unlike holds, this compares exactly, so the name should come from names(). Of equal names the
// first one's cross is given. An empty result means either that the name is unknown or that it has
// no cross.
std::optional<Point> HeldChoices::cross_of(const std::string& name) const
{
    const auto found = std::ranges::find(names_, name);
    return found == names_.end() ? std::nullopt : crosses_[found - names_.begin()];
}

}
