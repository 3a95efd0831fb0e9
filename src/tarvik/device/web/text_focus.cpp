/*
 * Asks the page whether typed text will arrive where it should, and throws a RuntimeError with the
 * reason where it will not. Each question is a script that `ask` runs behind the common beginning
 * FOCUS. The steps hand over to each other through records on the document: one of the click, one
 * of the line that `begin_line` starts and `fault_of_enter` ends, and one of the keys, which
 * `check` creates for `has_taken_key`, `check_taken` and `check_entry`. So `begin_line` belongs
 * before the Enter, and `check` before the first key. A new page has none of these records, and
 * the scripts have to cope with that.
 */
#include "tarvik/device/web/text_focus.h"

#include "tarvik/base/sleep.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/web/page_scripts.h"
#include "tarvik/device/web/pressed_element.h"
#include "tarvik/device/web/typed_text.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Its constants are in scope in each question, which therefore cannot declare the same names
// again. A read-only input that opens a list, say one with aria-haspopup, is neither `isFixed` nor
// `takesText`: it is not refused as read-only, and `check` goes on to watch what its keys do.
const std::string FOCUS = std::string(page_scripts::FOCUSED) + R"(
    const FIELDS = 'input:not([type=hidden]), textarea, select, [contenteditable]:not([contenteditable=false])';
    const TEXTS = ['text', 'search', 'tel', 'url', 'email', 'password', 'number', 'date', 'time', 'datetime-local',
                   'month', 'week', 'textarea', 'select-one', 'select-multiple'];
    const focus = focused();
    const isPage = !focus || focus == focus.ownerDocument.body || focus == focus.ownerDocument.documentElement;
    const isField = Boolean(focus?.matches('input, textarea, select'));
    const isEditor = Boolean(focus?.isContentEditable || focus?.ownerDocument.designMode == 'on');
    const isList = focus?.matches('[role=combobox], [aria-haspopup], [aria-expanded], [list]');
    const isFixed = isField && focus.readOnly && !isList;
    const takesText = isEditor || (isField && TEXTS.includes(focus.type) && !focus.readOnly && !focus.matches(':disabled'));
    const nameOf = one => {
        const name = one.labels?.[0]?.innerText || one.ariaLabel || one.placeholder || one.innerText || '';
        return name.trim() ? `'${name.trim().split('\n')[0].slice(0, 60)}'` : 'what was clicked';
    };)";

// A click on a label or on any part of a component may lead into its field. Where the focus stayed as it was,
// the field must be that of the clicked element.
constexpr const char* FAULT_OF_CLICK = R"(
    const {element, former, isMarked} = document[Symbol.for('tarvik.pressed')] ?? {};
    if (!element?.isConnected)
        return '';
    const parentOf = one => one.parentElement ?? one.getRootNode().host ?? one.ownerDocument.defaultView?.frameElement;
    const around = one => { const all = []; for (; one; one = parentOf(one)) all.push(one); return all; };
    const control = element.closest('label')?.control ?? element.closest('input, textarea, select, button');
    if (control?.matches(':disabled'))
        return `${nameOf(control)} is disabled.`;
    const blocked = element.closest('[aria-disabled=true]'); // it may take the focus, though
    if (blocked && !(takesText && blocked.contains(focus)))
        return `${nameOf(blocked)} is disabled.`;
    if (isPage && !isEditor && !isMarked() && !element.closest('canvas, svg, iframe, frame, object, embed'))
        return `${nameOf(element)} takes no text.`;
    if (focus != former || isPage)
        return isFixed ? `${nameOf(focus)} is read-only.` : '';
    const parents = around(focus), common = around(element).find(one => parents.includes(one));
    const box = focus.getBoundingClientRect(), isShown = box.width > 4 && box.height > 4 &&
        getComputedStyle(focus).opacity > 0 && box.right > 0 && box.bottom > 0;
    const others = [...common?.querySelectorAll(FIELDS) ?? []].filter(one =>
        one != focus && !one.contains(focus) && one.checkVisibility?.() !== false && one.offsetWidth > 4);
    if (common != focus && isShown && others.length)
        return `The click on ${nameOf(element)} left the focus in ${nameOf(focus)}.`;
    return isFixed ? `${nameOf(focus)} is read-only.` : '';)";

// Climbs at most four levels from the pressed element to the first ancestor with fields, and
// accepts it only if it holds exactly one. The click has to be at the height of that field and
// less than 60 pixels from its sides. The answer lies at 80% of the width, so x = 260 for a field
// from 100 to 300, and keeps the y of the click. If something else covers the field there, the
// answer is null.
constexpr const char* FIELD_BESIDE_CLICK = R"(
    const {element, x, y} = document[Symbol.for('tarvik.pressed')] ?? {}, DISTANCE = 60;
    if (!isPage || isEditor || !element?.isConnected || element.closest('button, a, [role=button]'))
        return null;
    for (let around = element.parentElement, level = 0; around && level < 4; around = around.parentElement, ++level) {
        const fields = [...around.querySelectorAll(FIELDS)].filter(one => one.offsetWidth > 4);
        if (!fields.length)
            continue;
        const {left, right, top, bottom} = fields[0].getBoundingClientRect(), inside = left + 0.8 * (right - left);
        const isBeside = fields.length == 1 && top <= y && y < bottom && left - DISTANCE < x && x < right + DISTANCE;
        return isBeside && document.elementFromPoint(inside, y) == fields[0] ? [Math.round(inside), y] : null;
    }
    return null;)";

// A field for several choices shows each with a cross behind it, which reads like the end of a text. A click
// on a choice may mark it, so that letters change nothing.
const std::string FIELD_BESIDE_CHOICE =
    std::string(page_scripts::ELEMENT_AT) + page_scripts::MIDDLE_OF + page_scripts::CROSSES_IN + R"(
    const MARGIN = 3, [x, y, left, top, right, bottom] = arguments;
    const hit = elementAt(x, y);
    if (!hit || hit.closest(FIELDS))
        return null;
    let part = hit; // of the cross or of the choice
    for (let level = 0; part && level < 4 && !crossesIn(part).length; ++level)
        part = part.parentElement;
    const isSeveral = one => [one?.previousElementSibling, ...one?.children ?? []].some(list => list?.matches('select[multiple]'));
    const isChoice = part && crossesIn(part).length == 1;
    if (!isChoice && ![hit.parentElement, hit.parentElement?.parentElement, hit.parentElement?.parentElement?.parentElement].some(isSeveral))
        return null;
    const choice = (isChoice ? part : hit).getBoundingClientRect(), isAlone = choice.left - MARGIN < left && right < choice.right + MARGIN; // taken for the field
    for (let around = hit.parentElement, level = 0; around && level < 4; around = around.parentElement, ++level) {
        const fields = [...around.querySelectorAll(FIELDS)].filter(one => one.offsetWidth > 0 && one.checkVisibility());
        const [inside, height] = fields.length == 1 && TEXTS.includes(fields[0].type) ? middleOf(fields[0]) : [];
        if (isAlone ? inside : left < inside && inside < right && top < height && height < bottom)
            return [inside, height];
    }
    return [left + MARGIN, Math.round((top + bottom) / 2)];)";

// A click on a list that shows its entries would choose one.
const std::string ENTER_SHOWN_LIST = std::string(page_scripts::ELEMENT_AT) + R"(
    const list = elementAt(...arguments)?.closest('select');
    if (!list || (!list.multiple && list.size < 2) || list.matches(':disabled'))
        return false;
    document[Symbol.for('tarvik.pressed')] = {element: list, former: focus, isMarked: () => true, lists: new Set()};
    list.focus();
    return true;)";

// Links that open a list pass, and so do those whose address is empty, "#" or a script, since
// pages use them as buttons. "#top" still counts as a link.
constexpr const char* LINK_AT = R"(
    const [x, y] = arguments, link = document.elementFromPoint(x, y)?.closest('a[href]');
    const opensList = link?.matches('[role]:not([role=link]), [aria-haspopup], [aria-expanded]');
    return link && !opensList && !/^(#?$|javascript:)/.test(link.getAttribute('href')) ? nameOf(link) : '';)";

// A number belongs before its unit, and any text behind what a mask already holds. What the page itself has
// marked gives way to the text. Fields for numbers and addresses of mail keep it to themselves where their
// cursor is.
constexpr const char* GO_TO_END = R"(
    const [isNumber] = arguments;
    if (!takesText)
        return false;
    const selection = focus.ownerDocument.getSelection(), isMarked = Boolean(String(selection));
    if (isEditor) {
        if (!isMarked)
            selection.modify('move', 'forward', 'lineboundary');
        return false;
    }
    const {value, selectionStart, selectionEnd} = focus, isArea = focus.localName == 'textarea';
    if (selectionStart === null)
        return !isMarked && ['number', 'email'].includes(focus.type);
    if (selectionStart != selectionEnd || (isArea && !/\S/.test(value.slice(selectionEnd))))
        return false;
    const filled = value.match(/.*[\p{L}\d]/su)?.[0].length ?? 0, free = isArea ? -1 : value.indexOf('_', filled);
    const amount = isNumber && !isArea && value.match(/^([-+]?\d[\d\s.,']*?)\s?[^\d\s.,]{1,5}\.?$/)?.[1];
    const end = amount ? amount.length : free < 0 ? value.length : free;
    if (end != selectionEnd)
        focus.setSelectionRange(end, end);
    if (isArea)
        focus.scrollTop = focus.scrollHeight;
    return false;)";

// Pages that take one entry after the other may make a new field for each, or come anew.
constexpr const char* NAME_OF_LINE = R"(
    const nameOfLine = one => [one.name, one.id, one.placeholder, one.ariaLabel, one.labels?.[0]?.innerText].join('|');
)";

// An editor may have come up with proposals, the first of which an Enter takes. In a text it ends a line,
// unless its last word asks for them, as "@an" does.
const std::string KEEP_LINE = std::string(LISTS_IN) + R"(
    const keepLine = (goesOn, signal) => {
        const {lists, text} = document[Symbol.for('tarvik.typing')] ?? {}, page = focus.ownerDocument;
        if (!lists || focus.matches('[role=combobox]:not([aria-multiline=true])') || (!goesOn && /(^|\s)[@#:\/]\S*$/.test(text)))
            return;
        page.defaultView.addEventListener('keydown', event => {
            if (event.key != 'Enter' || !listsIn(page).some(one => !lists.has(one)))
                return;
            event.preventDefault();
            event.stopImmediatePropagation();
            if (isEditor)
                page.execCommand('insertParagraph');
            else
                page.execCommand('insertText', false, '\n');
        }, {capture: true, once: true, signal});
    };)";

// A form that its page sends by a script adds an entry, for instance. Any other leads to another page, or
// closes its dialog; so does one whose fields are not all as they should be, but later.
constexpr const char* BEGIN_LINE = R"(
    const [goesOn, maySend] = arguments, isOne = focus?.localName == 'input' && takesText;
    const isArea = focus?.localName == 'textarea', proposes = isOne || focus?.matches('[role=combobox], [aria-autocomplete]');
    document[Symbol.for('tarvik.line')]?.end.abort();
    const line = document[Symbol.for('tarvik.line')] = {focus, end: new AbortController()};
    if (isEditor || isArea)
        keepLine(goesOn, line.end.signal);
    if (isArea)
        line.text = focus.value.slice(0, focus.selectionStart).trimEnd();
    else if (isOne)
        [line.value, line.caret] = [focus.value, focus.selectionStart];
    if (isOne && goesOn && maySend !== null) {
        const {signal} = line.end, hold = event => {
            if (!event.defaultPrevented && event.isTrusted) {
                event.preventDefault();
                line.isHeld = true;
            }
        };
        focus.ownerDocument.defaultView.addEventListener('submit', event => maySend || hold(event), {signal});
        focus.ownerDocument.defaultView.addEventListener('invalid', hold, {capture: true, signal});
    }
    return [isArea && !proposes ? 'several' : proposes ? 'one' : '', isOne ? nameOfLine(focus) : ''];)";

// The abort comes first, since it takes off the listeners of `begin_line`, which would otherwise
// hold back later forms, too. 'held' is tested before 'same', because a form held back leaves its
// field unchanged. Where the old field is gone, a focused one with the same name, id, placeholder
// and label is taken for its successor; a name of nothing but bars identifies none.
constexpr const char* FAULT_OF_ENTER = R"(
    const [name] = arguments, line = document[Symbol.for('tarvik.line')];
    line?.end.abort();
    if (line?.isHeld)
        return 'held';
    if (!name)
        return '';
    if (!line?.focus.isConnected || !line.focus.getClientRects().length)
        return isField && nameOfLine(focus) == name && /[^|]/.test(name) ? '' : 'left';
    const isSame = focus == line.focus && focus.value && focus.value == line.value &&
        focus.selectionStart == line.caret && focus.selectionEnd == line.caret;
    return isSame ? 'same' : '';)";

// Marks what a text area has put at the beginning of a new line by itself, so that typing replaces
// it. After "a" and an Enter, the value "a\n- " with the cursor at 4 gives begin = 2, and "- " is
// marked. A cursor at the very beginning of the line, or a change in the text before it, gives
// false.
constexpr const char* OWN_BEGIN = R"(
    const line = document[Symbol.for('tarvik.line')], {selectionStart: end, value} = focus ?? {};
    const begin = value?.lastIndexOf('\n', end - 1) + 1;
    if (line?.focus != focus || begin >= end || value.slice(0, begin).trimEnd() != line.text)
        return false;
    focus.setSelectionRange(begin, end);
    return true;)";

// The entry that a list shows, without its other entries, which lie in front of the page.
constexpr const char* CHOSEN_IN = R"(
    const partsInFront = one => [...one.querySelectorAll('*')].filter(part =>
        part.innerText?.trim() && /absolute|fixed/.test(getComputedStyle(part).position));
    const chosenIn = one => {
        const others = partsInFront(one), texts = one.ownerDocument.createTreeWalker(one, NodeFilter.SHOW_TEXT);
        let chosen = '';
        while (texts.nextNode())
            if (texts.currentNode.parentElement.checkVisibility() && !others.some(part => part.contains(texts.currentNode)))
                chosen += texts.currentNode.data + ' ';
        return chosen.trim().replace(/\s+/g, ' ');
    };)";

// What a blank would press, and marks that are drawn: they take none.
constexpr const char* FAULT = R"(
    const [hasBlank] = arguments;
    const PRESSED = 'button, summary, input, [role=button], [role=checkbox], [role=radio], [role=switch], [role=tab]';
    if (isFixed)
        return `${nameOf(focus)} is read-only.`;
    const isMark = one => one.offsetWidth < 48 && one.offsetHeight < 48 && !one.innerText.trim() &&
        !one.closest('td, th, [role*=cell], [contenteditable]') && Boolean(one.querySelector('svg, img, i'));
    if (hasBlank && !takesText && !isPage && (focus.matches(PRESSED) || isMark(focus)))
        return `${nameOf(focus).replace(/^what was clicked$/, 'What has the focus')} takes no text.`;
    const KEY = Symbol.for('tarvik.taken'), page = focus?.ownerDocument ?? document, view = page.defaultView;
    document[KEY]?.end.abort();
    delete document[KEY];
    if (takesText || focus?.matches('iframe, frame, object, embed'))
        return isField && focus.offsetWidth < 2 ? 'hidden' : '';
    // Until `check_taken`, notes whether a key has changed anything before the page could do something else.
    const witness = document[KEY] = {focus, end: new AbortController(), isTaken: false};
    const {signal} = witness.end, take = () => { witness.isTaken = true; };
    // Some pages mark what has the focus with any key, and some draw what was typed a moment later.
    const isMarked = ({type, target, attributeName}) => type == 'attributes' && !attributeName.startsWith('aria-') &&
        [focus, page.body, page.documentElement].includes(target);
    const showsLetter = ({addedNodes, target, type}) => Boolean(witness.letter) && (type == 'characterData' ? [target] : [...addedNodes])
        .some(node => node.textContent.toLowerCase().includes(witness.letter));
    const look = records => records.some(one => witness.isKeyDown ? !isMarked(one) : showsLetter(one)) && take();
    const observer = new view.MutationObserver(look);
    observer.observe(page, {subtree: true, childList: true, attributes: true, characterData: true});
    signal.addEventListener('abort', () => observer.disconnect());
    let seen = 0, passed = 0;
    view.addEventListener('keydown', event => {
        look(observer.takeRecords());
        witness.isKeyDown = true;
        witness.letter = event.key.length == 1 ? event.key.toLowerCase() : '';
        ++seen;
    }, {capture: true, signal});
    view.addEventListener('keydown', event => { ++passed; event.defaultPrevented && take(); }, {signal});
    view.addEventListener('keypress', event => event.defaultPrevented && take(), {signal});
    view.addEventListener('keyup', () => {
        look(observer.takeRecords());
        seen == passed || take();
        witness.isKeyDown = false;
    }, {capture: true, signal});
    view.addEventListener('input', take, {capture: true, signal});
    view.addEventListener('focusin', take, {capture: true, signal});
    const hasEntries = focus?.closest('[role=combobox], [aria-haspopup=listbox], [role=listbox], [role=menu], [role=tree]');
    if (!isPage && (hasEntries || partsInFront(focus).length))
        witness.chosen = chosenIn(focus);
    const isDrawn = [...page.querySelectorAll('canvas')].some(one => one.offsetWidth > 100 && one.offsetHeight > 50);
    return hasEntries ? 'list' : isDrawn ? 'drawn' : 'uncertain';)";

// Each letter may lead to another entry.
constexpr const char* FAULT_OF_ENTRY = R"(
    const [text] = arguments, {focus: list, chosen} = document[Symbol.for('tarvik.taken')] ?? {};
    if (chosen == null || focus != list)
        return '';
    const plain = words => words.trim().replace(/\s+/g, ' ').toLowerCase(), now = chosenIn(list);
    return now == chosen || plain(now).includes(plain(text)) ? '' : now;)";

// Without a record there is nothing to prove: `check` makes none for a field that takes text or
// for a frame. A handler that stops the event counts as taking the key, since the event then
// reaches only the first of two listeners on the window, and `seen` is 1 but `passed` 0.
constexpr const char* HAS_TAKEN = R"(
    const witness = document[Symbol.for('tarvik.taken')];
    return !witness || witness.isTaken;)";

// A key may also be a command of the page, such as one that leads into its search.
constexpr const char* FAULT_OF_KEYS = R"(
    const [text] = arguments, witness = document[Symbol.for('tarvik.taken')];
    witness?.end.abort();
    const takesLetters = ['text', 'search', 'textarea'].includes(focus?.type) && takesText && /^\p{L}/u.test(text);
    return witness && focus != witness.focus && takesLetters && !focus.value.toLowerCase().includes(text.toLowerCase())
        ? `The first key is a command of the page, and has led into ${nameOf(focus)}.` : '';)";

// An answer that is no text, such as the empty one of `ask` for a page that goes away, reads as no
// fault.
std::string text_in(const Value& answer)
{
    return answer.is_text() ? answer.as_text() : "";
}

// Together they allow about ten more questions after the first, and fewer if the page answers
// slowly.
constexpr double PATIENCE = 0.5, PAUSE = 0.05; // seconds for a page that moves the focus a little later

}

// Needs the record of a click. Gives nothing if the click has already led into an element, or was
// on a button or a link.
std::optional<Point> TextFocus::field_beside_click()
{
    return point_in(ask(FIELD_BESIDE_CLICK));
}

// `field` is the area taken for the whole field. The input among the choices is used if its middle
// lies in that area, or wherever it is if the area is no more than the choice itself. Without such
// an input the place is 3 pixels inside the left side: an area from 100 to 300 and from 40 to 80
// gives (103, 60). The point stays as it is if it hits a field or no choice at all.
Point TextFocus::place_beside_choices(Point point, const Area& field)
{
    return point_in(ask(FIELD_BESIDE_CHOICE,
                        {point.x, point.y, field.x_min, field.y_min, field.x_max, field.y_max}))
        .value_or(point);
}

// Focuses the list by script and writes a record as a click would, so that `check_click` then
// judges this list and not an earlier click. False for a list that only drops down, for a disabled
// one, and where there is none.
bool TextFocus::enter_shown_list(Point point)
{
    return ask(ENTER_SHOWN_LIST, {point.x, point.y}) == Value(true);
}

// Goes by the point and not by the record of a click, so it can be asked before a click would
// follow the link.
void TextFocus::check_target(Point point)
{
    // A link without any caption still gives a text, since `nameOf` falls back to 'what was
    // clicked'.
    if (const std::string link = text_in(ask(LINK_AT, {point.x, point.y})); !link.empty())
        throw RuntimeError(link + " is a link and takes no text. Nothing was typed.");
}

// True if the page does not tell where the cursor is, as in a field of the type number, and
// nothing is marked there: the script has then moved nothing. With `is_number`, "12 kg" puts the
// cursor at 2, before the unit. In the mask "+49 ___" it goes to 4, the first free place.
bool TextFocus::go_to_end(bool is_number)
{
    return ask(GO_TO_END, {is_number}) == Value(true);
}

// Ends the watch over the line before, then notes the field, its value and its cursor for
// `fault_of_enter`. Forms are watched only if `goes_on` is true and `may_send` has a value. False
// holds back a form that the page has not handled itself; true lets it go. In both cases a field
// that the browser finds invalid counts as held.
TextFocus::Line TextFocus::begin_line(bool goes_on, std::optional<bool> may_send)
{
    // The order matters: BEGIN_LINE calls functions that the two scripts before it define. An
    // empty Value arrives as null, which the script tells apart from false.
    const Value answer =
        ask(KEEP_LINE + NAME_OF_LINE + BEGIN_LINE, {goes_on, may_send ? Value(*may_send) : Value()});
    if (!answer.is_list())
        return Line::other;
    const auto& known = answer.as_list();
    // Empty unless the focus is in an input that takes text; `fault_of_enter` then finds no fault.
    line_ = known.at(1);
    // A text area that proposes entries counts as `one`, since an Enter there may take a proposal.
    return known.at(0) == "several" ? Line::several : known.at(0) == "one" ? Line::one : Line::other;
}

// To be asked after the Enter, with the name that `begin_line` has kept, as the page may have
// replaced the field by then.
std::string TextFocus::fault_of_enter()
{
    const std::string fault = text_in(ask(std::string(NAME_OF_LINE) + FAULT_OF_ENTER, {line_}));
    return fault == "held"   ? line_break::WOULD_SEND
           : fault == "left" ? line_break::HAS_LEFT
           : fault == "same" ? line_break::HAS_NO_EFFECT
                             : "";
}

// Compares with the text that `begin_line` noted before the Enter, which it does for text areas
// only.
bool TextFocus::has_begun_line_by_itself()
{
    return ask(OWN_BEGIN) == Value(true);
}

void TextFocus::check_click()
{
    std::string fault = text_in(ask(FAULT_OF_CLICK));
    // The time starts after the first answer, so a slow page does not use up its patience with
    // that. The last reason is the one reported, as it may change while the focus moves.
    for (const double end = monotonic_time() + PATIENCE; !fault.empty() && monotonic_time() < end;) {
        tarvik_sleep(PAUSE);
        fault = text_in(ask(FAULT_OF_CLICK));
    }
    if (!fault.empty())
        throw RuntimeError(fault + " Nothing was typed.");
}

// Finds out what will take the keys. Where that is no plain field, it also starts the watch that
// `has_taken_key` relies on, so it has to run before the first key. A new call ends the watch of
// the one before.
TextFocus::Taker TextFocus::check(const std::string& text)
{
    // A blank presses a focused button or switch: "a b" is refused there, while "ab" is not.
    const std::string fault = text_in(ask(std::string(CHOSEN_IN) + FAULT, {text.find(' ') != text.npos}));
    // Frames and embedded objects come here, too: the script does not look into them.
    if (fault.empty())
        return Taker::field;
    // These words are answers and not messages. A new one in FAULT has to be added here, or it
    // would be thrown as a reason. 'list' goes before 'drawn', so a list on a page with a large
    // canvas is still a list.
    for (const auto& [name, taker] : {std::pair("hidden", Taker::hidden_field),
                                      {"list", Taker::list},
                                      {"drawn", Taker::picture},
                                      {"uncertain", Taker::unknown}})
        if (fault == name)
            return taker;
    throw RuntimeError(fault + " Nothing was typed. Name the field, or click into it first.");
}

// Any WebDriverError becomes an empty Value, which the callers read as no fault, no point or
// false.
Value TextFocus::ask(const std::string& question, ValueList arguments)
{
    try {
        return session_.run_script(FOCUS + question, std::move(arguments));
    } catch (const WebDriverError&) { // the page goes away
        return {};
    }
}

// Belongs before `check_taken`, which ends the watch over the keys.
bool TextFocus::has_taken_key()
{
    return ask(HAS_TAKEN) != Value(false); // a page that goes away has, too
}

// If "s" of "sam" leads into a search field, that field holds only "am", which does not contain
// "sam": this is the fault. A text that does not begin with a letter is not judged. Keys have
// already been pressed here, so the message does not say that nothing was typed.
void TextFocus::check_taken(const std::string& text)
{
    const std::string fault = text_in(ask(FAULT_OF_KEYS, {text}));
    if (!fault.empty())
        throw RuntimeError(fault + " Name the field, or click into it first.");
}

// Compares the entry shown now with the one that `check` noted. It may be the same, or contain the
// text regardless of case: "nor" may lead to "Norway", but not to "Denmark". Nothing is judged
// once the focus has moved on.
void TextFocus::check_entry(const std::string& text, bool secret)
{
    const std::string chosen = text_in(ask(std::string(CHOSEN_IN) + FAULT_OF_ENTRY, {text}));
    // For a secret, neither the text nor the entry it led to may appear in the message.
    if (!chosen.empty())
        throw RuntimeError(secret
                               ? "The letters have led to another entry of the list."
                               : fmt::format("The letters have led to the entry '{}' of the list, and not to "
                                             "'{}'. Type the whole entry and an Enter.",
                                             chosen, text));
}

}
