#include "tarvik/device/web/drawn_list.h"

#include "tarvik/base/sleep.h"
#include "tarvik/device/web/page_scripts.h"
#include "tarvik/device/web/pressed_element.h"

namespace tarvik {

namespace {

// Web components hide theirs in trees of their own.
const std::string FUNCTIONS = std::string(page_scripts::FOCUSED) + page_scripts::ALL_IN + R"(
    const parentOf = one => one.assignedSlot ?? one.parentElement ?? one.getRootNode().host;
    const closest = (one, wanted) => {
        while (one && !one.matches(wanted))
            one = parentOf(one);
        return one;
    };
    const isShown = one => one.getBoundingClientRect().height > 4 && one.checkVisibility({visibilityProperty: true});
    const focus = focused();
    const page = focus?.ownerDocument ?? document;
    const takesText = focus?.isContentEditable || (focus?.matches('input, textarea') && !focus.readOnly &&
                                                   focus.ariaReadOnly != 'true' && focus.inputMode != 'none');
    const pressed = document[Symbol.for('tarvik.pressed')] ?? {};
    const around = !focus || takesText || focus.localName == 'select' ? null
        : closest(focus, '[role=combobox], [role=listbox], [aria-haspopup=listbox]');
    const owner = pressed.lists?.has(around) ? null : around; // a list that is always there
)";

const std::string HAS_FOCUS = FUNCTIONS + "return Boolean(owner);";

const std::string ENTRY = FUNCTIONS + page_scripts::MIDDLE_OF + R"(
    const [text, isSecret] = arguments, OPTION = '[role=option]';
    const named = [focus, owner].flatMap(one => ['aria-controls', 'aria-owns'].map(name =>
        one?.getRootNode().getElementById?.(one.getAttribute(name)?.split(' ')[0])));
    const list = [closest(focus, '[role=listbox]'), ...named].find(one => one && isShown(one));
    if (!owner || (!list && owner.ariaExpanded == 'false'))
        return null;
    let entries = list ? allIn(list, OPTION).filter(isShown) : [];
    if (!entries.length)
        entries = allIn(page, OPTION).filter(isShown);
    if (!entries.length)
        return null;

    const plain = words => words.trim().replace(/\s+/g, ' ').toLowerCase(), wanted = plain(text);
    const nameOf = one => plain(one.innerText || one.ariaLabel || one.getRootNode().host?.innerText || '');
    const isOff = one => Boolean(closest(one, '[aria-disabled=true], [disabled], [data-disabled]:not([data-disabled=false])'));
    const meant = [one => nameOf(one) == wanted, one => nameOf(one).startsWith(wanted)]
        .map(isMeant => entries.filter(isMeant)).find(found => found.length) ?? [];
    const entry = meant.find(one => !isOff(one));
    if (!entry) {
        // Long lists hold only the entries that show; letters lead to the others.
        const scrolls = one => one.scrollHeight > one.clientHeight + 4 && /auto|scroll/.test(getComputedStyle(one).overflowY);
        let view = entries[0];
        for (let step = 0; view && step < 5 && !scrolls(view); ++step)
            view = parentOf(view);
        const height = entries.reduce((sum, one) => sum + one.offsetHeight, 0);
        if (!meant.length && view && scrolls(view) && view.scrollHeight > 1.5 * height)
            return null;
        return isSecret ? 'The list has no such entry.'
                        : meant.length ? `The entry '${text}' of the list is disabled.` : `The list has no entry '${text}'.`;
    }
    const takesSeveral = closest(entry, '[role=listbox]')?.ariaMultiSelectable == 'true';
    if (takesSeveral && (entry.ariaSelected == 'true' || entry.ariaChecked == 'true'))
        return true;
    entry.scrollIntoView({block: 'nearest'});
    delete document[Symbol.for('tarvik.typing')];
    return middleOf(entry);)";

const std::string OPENED = FUNCTIONS + R"(
    const {element, x, y, lists} = pressed;
    const opened = !lists ? [] : allIn(document, '[role=listbox], [role=menu]').filter(one => isShown(one) && !lists.has(one));
    if (!opened.length)
        return null;
    let hit = document.elementFromPoint(x, y), inner;
    while ((inner = hit?.shadowRoot?.elementFromPoint(x, y)) && inner != hit)
        hit = inner;
    const isCovered = opened.some(one => one.contains(hit)) || closest(hit, '[role=option], [role^=menuitem]');
    return {place: isCovered ? null : [x, y],
            isInDialog: Boolean(closest(element, 'dialog, [role=dialog], [role=alertdialog]'))};)";

}

bool DrawnList::has_focus()
{
    return session_.run_script(HAS_FOCUS) == Value(true);
}

DrawnList::Entry DrawnList::entry(const std::string& text, bool secret)
{
    constexpr double PAUSE = 0.05, PATIENCE = 1; // seconds
    const double end = monotonic_time() + PATIENCE;
    for (std::optional<Point> last;; tarvik_sleep(PAUSE)) {
        const Value answer = session_.run_script(ENTRY, {text, secret});
        if (answer.is_text())
            throw RuntimeError(answer.as_text());
        const std::optional<Point> place = point_in(answer);
        if (!place || place == last || monotonic_time() > end)
            return {place, answer == Value(true)};
        last = place;
    }
}

DrawnList::Opened DrawnList::opened()
{
    const Value answer = session_.run_script(OPENED);
    if (!answer.is_map())
        return {};
    return {true, point_in(answer["place"]), answer["isInDialog"] == Value(true)};
}

}
