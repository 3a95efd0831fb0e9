/*
 * Looks up entries of drop-down lists that a page draws itself, by scripts that run in the page.
 * The scripts share one prelude, which works out the focused element and the owner of its list, so
 * each call judges the page afresh and the object keeps nothing but the session. What the last
 * press recorded on the document tells lists that were there before from those it opened. A script
 * answers with a place, a yes, a message or nothing, and the C++ side turns that into a point, a
 * flag, an exception or an empty result. The click itself is left to the caller.
 */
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
    // Some lists keep copies for screen readers where nobody sees them.
    const isCutOff = one => {
        for (let part = one, isAbove = false; part?.getBoundingClientRect; part = parentOf(part)) {
            const {position, overflow} = getComputedStyle(part);
            if (isAbove && position == 'static')
                continue;
            if (part != one && Math.min(part.clientHeight, part.clientWidth) < 4 && /hidden|clip/.test(overflow))
                return true;
            if (position == 'fixed')
                return false;
            isAbove = position == 'absolute'; // of what is around it up to the next one with a position
        }
        return false;
    };
    const isShown = one => one.getBoundingClientRect().height > 4 && one.checkVisibility({visibilityProperty: true}) && !isCutOff(one);
    const focus = focused();
    const page = focus?.ownerDocument ?? document;
    const takesText = focus?.isContentEditable || (focus?.matches('input, textarea') && !focus.readOnly &&
                                                   focus.ariaReadOnly != 'true' && focus.inputMode != 'none');
    const pressed = document[Symbol.for('tarvik.pressed')] ?? {};
    const around = !focus || takesText || focus.localName == 'select' ? null
        : closest(focus, '[role=combobox], [role=listbox], [aria-haspopup=listbox]');
    const textsIn = root => allIn(root, '*').filter(one =>
        [...one.childNodes].some(part => part.nodeType == Node.TEXT_NODE && part.data.trim()) && isShown(one));
    // Some lists tell no screen reader what they are. They may still be opening.
    const isInFront = one => /absolute|fixed/.test(getComputedStyle(one).position);
    const listAt = focus => {
        const BORDER = 12, box = focus.getBoundingClientRect();
        const all = [box.bottom + BORDER, box.top - BORDER].map(y => {
            let part = page.elementFromPoint(box.left + BORDER, y);
            while (part && !isInFront(part))
                part = parentOf(part);
            return part;
        });
        return all.find(one => one && !one.contains(focus) && textsIn(one).length > 1 &&
                               Math.abs(one.getBoundingClientRect().left - box.left) < BORDER);
    };
    const untold = around || !focus || focus == page.body || takesText || focus.localName == 'select' ? null
        : allIn(focus, '*').find(one => one.childElementCount > 1 && isInFront(one)) ?? listAt(focus);
    const isAlwaysThere = pressed.lists?.has(around) && !around.ariaExpanded;
    const owner = isAlwaysThere ? null : around ?? (untold && focus);
)";

// The owner is the nearest combobox, listbox or element with a listbox popup around the focus.
// Where no role tells, a box in front of the page counts, inside the focused element or 12 pixels
// beyond its lower or upper edge: for a field with left 200 and bottom 300 the point (212, 312) is
// probed, and the box found must start between 188 and 212 and show at least two texts. Fields
// that take text and plain selects have no owner, nor has a list recorded at the last press that
// tells no expanded state.
const std::string HAS_FOCUS = FUNCTIONS + "return Boolean(owner);";

// Answers with a point, with true where a list for several has the entry marked already, with a
// message where no entry can be used, or with null where none shows or only letters lead on. An
// exact name goes before one that merely begins with the text. A list with option roles counts as
// partly drawn if it scrolls over more than 1.5 times the height of its entries: ten of 30 pixels
// in a scroll height of 3000 exceed 450, so a missing entry is not refused. Lists without roles
// are scrolled by half views instead, for 20 seconds at most.
const std::string ENTRY = FUNCTIONS + page_scripts::MIDDLE_OF + page_scripts::BEGINS_WITH + R"(
    const [text, isSecret] = arguments, OPTION = '[role=option]';
    const named = [focus, owner].flatMap(one => ['aria-controls', 'aria-owns'].map(name =>
        one?.getRootNode().getElementById?.(one.getAttribute(name)?.split(' ')[0])));
    const list = [closest(focus, '[role=listbox]'), ...named].find(one => one && isShown(one));
    const plain = words => words.trim().replace(/\s+/g, ' ').toLowerCase(), wanted = plain(text);
    if (!owner || !wanted || (!list && owner.ariaExpanded == 'false'))
        return null;
    const nameOf = one => plain(one.innerText || one.ariaLabel || one.getRootNode().host?.innerText || '');
    const copies = list ? null : named.find(one => one?.querySelector(OPTION));
    let front = untold ?? copies; // what shows in place of them
    while (front && !isShown(front))
        front = parentOf(front);
    const entriesNow = () => {
        const told = list ? allIn(list, OPTION).filter(isShown) : [];
        const all = told.length || untold ? told : allIn(page, OPTION).filter(isShown);
        return all.length || !front || front.contains(owner) ? all : textsIn(front);
    };
    const isOff = one => Boolean(closest(one, '[aria-disabled=true], [disabled], [data-disabled]:not([data-disabled=false])')) ||
        getComputedStyle(one).cursor == 'not-allowed';
    const isExact = one => nameOf(one) == wanted, isBegun = one => beginsWith(nameOf(one), wanted);
    const entries = entriesNow();
    if (!entries.length)
        return null;

    const choose = entry => {
        const takesSeveral = (closest(entry, '[role=listbox]') ?? copies)?.ariaMultiSelectable == 'true';
        if (takesSeveral && closest(entry, '[aria-selected=true], [aria-checked=true]'))
            return true;
        entry.scrollIntoView({block: 'nearest'});
        delete document[Symbol.for('tarvik.typing')];
        return middleOf(entry);
    };
    const refusal = meant => isSecret ? 'The list has no such entry.'
        : meant.length ? `The entry '${text}' of the list is disabled.` : `The list has no entry '${text}'.`;
    // Long lists hold only the entries that show.
    const isTold = entries[0].matches(OPTION);
    const scrolls = one => one.scrollHeight > one.clientHeight + 4 && (isTold ? /auto|scroll/ : /auto|scroll|hidden/).test(getComputedStyle(one).overflowY);
    let view = entries[0];
    for (let step = 0; view && step < 5 && !scrolls(view); ++step)
        view = parentOf(view);
    const height = entries.reduce((sum, one) => sum + one.offsetHeight, 0);
    const isPart = view && scrolls(view) && (!isTold || view.scrollHeight > 1.5 * height);
    const meant = (isPart && !isTold ? [isExact] : [isExact, isBegun]).map(isMeant => entries.filter(isMeant)).find(found => found.length) ?? [];
    const entry = meant.find(one => !isOff(one));
    if (entry)
        return choose(entry);
    if (meant.length || !isPart)
        return refusal(meant);
    if (isTold)
        return null; // letters lead to the others
    const PATIENCE = 20000, TIME_TO_DRAW = 60, end = Date.now() + PATIENCE; // milliseconds
    const look = async isMeant => {
        for (let top = 0; Date.now() < end; top += view.clientHeight / 2) {
            view.scrollTop = top;
            await new Promise(done => setTimeout(done, TIME_TO_DRAW));
            const found = entriesNow().filter(isMeant);
            if (found.length || top + view.clientHeight >= view.scrollHeight)
                return found;
        }
        return [];
    };
    return look(isExact).then(found => found.length ? found : look(isBegun)).then(found => {
        const free = found.find(one => !isOff(one));
        return free ? choose(free) : refusal(found);
    });)";

// A listbox or menu that shows now and was not recorded at the last press has been opened since.
// The point of that press is given only if the list does not cover it, as a click there would
// otherwise choose an entry. elementFromPoint stops at the host of a shadow tree, so the loop goes
// down until it finds nothing deeper.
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

// A closed list counts too: a combobox owns one whether or not its entries show.
bool DrawnList::has_focus()
{
    return session_.run_script(HAS_FOCUS) == Value(true);
}

// Asks until two looks in a row give the same place, because a click at the first one could miss
// in a list that still slides open. The places (100, 240), (100, 232), (100, 232) end it at the
// third look. An answer without a place ends it at once, so waiting for a list to open is up to
// the caller.
DrawnList::Entry DrawnList::entry(const std::string& text, bool secret)
{
    constexpr double PAUSE = 0.05, PATIENCE = 1; // seconds
    // The script's own time counts as well: a search that scrolled for longer than this returns
    // its first place without a second look.
    const double end = monotonic_time() + PATIENCE;
    for (std::optional<Point> last;; tarvik_sleep(PAUSE)) {
        const Value answer = session_.run_script(ENTRY, {text, secret});
        // A text is a refusal and is not tried again. For a secret the script leaves the wanted
        // text out of it, so that it does not get into the exception either.
        if (answer.is_text())
            throw RuntimeError(answer.as_text());
        const std::optional<Point> place = point_in(answer);
        // The first place never equals the empty last one, so a second look follows unless the
        // time is up.
        if (!place || place == last || monotonic_time() > end)
            return {place, answer == Value(true)};
        last = place;
    }
}

DrawnList::Opened DrawnList::opened()
{
    const Value answer = session_.run_script(OPENED);
    // Null means that no press was recorded or that nothing new shows.
    if (!answer.is_map())
        return {};
    // An open list may come without a field, namely when it covers the point of the press.
    return {true, point_in(answer["place"]), answer["isInDialog"] == Value(true)};
}

}
