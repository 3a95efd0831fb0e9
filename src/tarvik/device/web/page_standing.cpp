/*
 * Asks the page, by scripts joined from the texts below, what lies in front at given places and
 * what a click there would meet. FUNCTIONS begins all three scripts, so a change there changes
 * each of them, and it must stay above them because the strings are built in the order of their
 * definition. standing_in_page sends all places in one call and turns the answers into Standing
 * entries. is_behind_veil and is_behind_list ask about one place and share is_true_of, which takes
 * a failed call for a no. Nothing is kept here between calls.
 */
#include "tarvik/device/web/page_standing.h"

#include "tarvik/device/web/page_scripts.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// A veil covers the whole window, and what is behind it shows through. Below the dialogs of the browser
// itself, and those of some libraries, the page is inert.
const std::string FUNCTIONS = R"(
    const lineOf = one => { // with all around it
        const line = [];
        for (; one; one = one.assignedSlot ?? one.parentElement ?? one.getRootNode().host)
            line.push(one);
        return line;
    };
    const topmost = (x, y) => {
        let found = document.elementFromPoint(x, y), inner;
        while ((inner = found?.shadowRoot?.elementFromPoint(x, y)) && inner != found)
            found = inner;
        return found;
    };
    const isIn = (box, x, y) => box.left <= x && x < box.right && box.top <= y && y < box.bottom;
    const fills = box => box.width >= 0.95 * innerWidth && box.height >= 0.95 * innerHeight;
    const floats = one => ['fixed', 'absolute'].includes(getComputedStyle(one).position) || one.matches('dialog');
    const showsText = (one, x, y) => one.matches('input, select, textarea, button, iframe') ||
        [...one.childNodes].some(node => {
            if (node.nodeType != Node.TEXT_NODE || !node.data.trim())
                return false;
            const range = document.createRange();
            range.selectNodeContents(node);
            return [...range.getClientRects()].some(box => isIn(box, x, y));
        });
    const passesClicks = getComputedStyle(document.body ?? document.documentElement).pointerEvents == 'none';
    const allAt = (x, y) => { // also behind dialogs and lists that let no click reach the page
        if (!passesClicks)
            return document.elementsFromPoint(x, y);
        const former = document.adoptedStyleSheets, sheet = new CSSStyleSheet();
        sheet.replaceSync('body { pointer-events: auto !important }');
        document.adoptedStyleSheets = [...former, sheet];
        const all = document.elementsFromPoint(x, y);
        document.adoptedStyleSheets = former;
        return all;
    };
    const isOverText = (one, x, y) => allAt(x, y).some(other =>
        showsText(other, x, y) && !lineOf(one).includes(other) && !lineOf(other).includes(one));
    const isSheer = colour => /^rgba.*, (0|0?\.\d+)\)$|\/ (0|0?\.\d+)\)$/.test(colour);
    const isClear = ({backgroundColor, backgroundImage, opacity}) =>
        backgroundImage == 'none' && (opacity < 1 || isSheer(backgroundColor));
    // What is behind shows through a gradient, or between the lines of a pattern.
    const isPattern = ({backgroundColor, backgroundImage, backgroundRepeat, backgroundSize, opacity}) =>
        backgroundImage != 'none' && (opacity < 1 || (isSheer(backgroundColor) &&
            (backgroundImage.match(/\w+\([^()]*\)/g)?.some(isSheer) ||
             (backgroundImage.startsWith('url') && backgroundRepeat == 'repeat' && backgroundSize == 'auto'))));
    const isLayer = one => floats(one) && fills(one.getBoundingClientRect());
    const dims = one => {
        const style = getComputedStyle(one);
        const density = style.opacity * (/^rgba.*, ([\d.]+)\)$/.exec(style.backgroundColor)?.[1] ?? 1);
        return (isPattern(style) || (density > 0.05 && density < 1)) && isLayer(one);
    };
    // Dialogs lie in what dims the page, or in a clear layer in front of it.
    const isDimmed = (one, x, y) => {
        const below = allAt(x, y).filter(other => !lineOf(one).includes(other));
        const veil = dims(one) ? -1 : below.findIndex(other => dims(other) && !other.firstElementChild);
        return (dims(one) || veil >= 0) && below.slice(veil + 1).some(other => !one.contains(other));
    };
    const isBehindVeil = (x, y) => {
        const line = lineOf(topmost(x, y));
        if (line[0]?.matches('dialog') && !isIn(line[0].getBoundingClientRect(), x, y))
            return true;
        let isEmpty = true; // so far
        for (const one of line) {
            const style = getComputedStyle(one);
            if (showsText(one, x, y) || one.matches('a, canvas, video, img, svg, svg *, object, embed') ||
                !(isClear(style) || (isEmpty && isPattern(style) && isLayer(one))))
                return false;
            if (isLayer(one))
                return isOverText(one, x, y) || (isEmpty && isDimmed(one, x, y)) ||
                    [...document.querySelectorAll('[inert]')].some(other =>
                        isIn(other.getBoundingClientRect(), x, y) && !line.includes(other));
            const {backgroundColor, boxShadow, borderStyle, cursor} = style;
            isEmpty &&= backgroundColor == 'rgba(0, 0, 0, 0)' && boxShadow == 'none' && borderStyle == 'none' &&
                        cursor != 'pointer' && /^(none|normal|"")$/.test(getComputedStyle(one, '::before').content);
        }
        return false;
    };
)";

// Few pages mark all their dialogs and lists as such. So whatever floats over other texts is one, except for
// bars, which always stay there, and small things such as the labels in fields.
const std::string STANDING = FUNCTIONS + page_scripts::ELEMENT_AT + R"(
    const [places, REST, texts] = arguments;
    const DIALOGS = 'dialog, [role=dialog], [role=alertdialog], [aria-modal=true], [popover]';
    const LISTS = '[role=menu], [role=listbox]';
    const ACTIVE = 'a, button, input, select, textarea, summary, [role=button], [role=link], [role=tab], ' +
        '[role^=menuitem], [role=option], [role=checkbox], [role=radio], [role=switch], [onclick], [tabindex="0"]';
    const PASSIVE = 'h1, h2, h3, h4, h5, h6, p, legend, caption, figcaption, th, td, dt, dd';
    const isBar = ({left, right, top, bottom, width, height}) =>
        (height > 0.6 * innerHeight && (left < 2 || right > innerWidth - 2)) ||
        (width > 0.6 * innerWidth && (top < 2 || bottom > innerHeight - 2));
    const isInFront = (one, isDialog, isList) => {
        const box = one.getBoundingClientRect();
        if (isDialog || (!fills(box) && isBar(box)))
            return isDialog;
        const steps = [0.1, 0.3, 0.5, 0.7, 0.9];
        return isList || (box.width > 100 && box.height > 50 && (getComputedStyle(one).zIndex >= 100 ||
            steps.some(down => steps.some(right =>
                isOverText(one, box.left + right * box.width, box.top + down * box.height)))));
    };
    const known = new Map();
    const frontOf = line => {
        let isDialog = false, isList = false;
        return line.find(one => {
            isDialog ||= one.matches(DIALOGS);
            isList ||= one.matches(LISTS);
            if (!known.has(one))
                known.set(one, floats(one) && isInFront(one, isDialog, isList));
            return known.get(one);
        });
    };
    const listens = one => { // what only the tools for developers of a browser know
        const events = typeof getEventListeners == 'function' ? getEventListeners(one) : {};
        const react = Object.keys(one).find(key => key.startsWith('__reactProps'));
        return Boolean(events.click || events.mousedown || events.pointerdown || one[react]?.onClick);
    };
    const isTitle = (one, line) => line.some(other => other.matches(DIALOGS) &&
        other.getAttribute('aria-labelledby')?.split(/\s+/).includes(one.id || null));
    const looksLikeButton = one => {
        const {backgroundColor, borderStyle} = getComputedStyle(one);
        return backgroundColor != 'rgba(0, 0, 0, 0)' || borderStyle != 'none';
    };
    const ownerOf = line => line.find(one => one.matches(ACTIVE + ', label'));
    const SWITCHES = '[type=checkbox], [type=radio], [role=checkbox], [role=radio], [role=switch]';
    const isSwitch = owner => Boolean((owner?.control ?? owner)?.matches(SWITCHES));
    const isSwitchLabel = owner => isSwitch(owner?.control) && !looksLikeButton(owner);
    const isValue = line => line[0].matches('input:not([type=button], [type=submit], [type=reset]), textarea') ||
        line.some(one => one.matches('select, option, [role=option]'));
    const takesClick = line => {
        const owner = ownerOf(line);
        if (owner?.control) // that of a field only leads to it
            return owner.control.matches('[type=checkbox], [type=radio], [type=file]');
        if (getComputedStyle(line[0]).cursor == 'pointer')
            return true;
        if (owner?.matches('label'))
            return false;
        if (owner)
            return true;
        const end = line.slice(0, 3).findIndex(one => one.matches(PASSIVE) || isTitle(one, line));
        return end < 0 ? null : line.slice(0, end + 1).some(listens);
    };
    // Another page may show the text again, in a field that looks for it. Some components draw around their fields.
    const {typedInto} = document[Symbol.for('tarvik.typing')] ?? {};
    const holdsTyped = one => one.isContentEditable ? typedInto?.has(one) : one.matches('input, textarea') &&
        (typedInto?.has(one) || texts.includes(one.value));
    const isTyped = (x, y) => {
        const hit = elementAt(x, y);
        return [...lineOf(hit), ...allAt(x, y).filter(one => lineOf(one).includes(hit))].some(holdsTyped);
    };
    const lines = places.map(([x, y]) => lineOf(topmost(x, y)));
    const fronts = places.map(([x, y], index) => isBehindVeil(x, y) ? null : frontOf(lines[index]));
    const level = one => Number(getComputedStyle(one).zIndex) || 0;
    const order = [...new Set(fronts.filter(Boolean))].sort((one, other) =>
        lineOf(one).includes(other) ? -1 : lineOf(other).includes(one) ? 1 : level(other) - level(one) ||
        (one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING ? 1 : -1));
    return lines.map((line, index) => [fronts[index] ? order.indexOf(fronts[index]) : REST,
                                       line.length ? takesClick(line) : null, isSwitchLabel(ownerOf(line)),
                                       isTyped(...places[index]), line.length > 0 && isValue(line), isSwitch(ownerOf(line))]);)";

// isBehindVeil goes outwards from the topmost element. It ends with no at the first one that shows
// text, is a link or a picture, or hides what is behind it: rgba(0, 0, 0, 0.5) lets it go on, a
// solid rgb(255, 255, 255) does not. The first that floats and fills 95 percent of the window both
// ways decides. It is a veil if unrelated text or an inert part lies at the place, or if it dims
// something and nothing drawn was met before. Without such a layer the answer is no. A dialog hit
// outside its own box counts at once, as its backdrop takes that click.
const std::string BEHIND_VEIL = FUNCTIONS + "return isBehindVeil(...arguments);";

// Some lists keep the clicks from what is beside them: by a veil that nobody sees, or by letting them pass
// through all the rest of the page. So does a dialog in front of the page, which a click beside it may close.
const std::string BEHIND_LIST = FUNCTIONS + page_scripts::ALL_IN + R"(
    const [x, y] = arguments, hit = topmost(x, y);
    const isVeil = Boolean(hit) && floats(hit) && fills(hit.getBoundingClientRect()) && !hit.firstElementChild &&
                   !hit.textContent.trim() && !hit.matches('canvas, video, img, iframe, object, embed, input, button, a');
    const isPassed = !isVeil && Boolean(hit) && ((passesClicks && hit.matches('html, body')) ||
        [...document.querySelectorAll('[inert]')].some(one => hit.contains(one) && isIn(one.getBoundingClientRect(), x, y)));
    if (!isVeil && !isPassed)
        return false;
    const steps = [0.1, 0.3, 0.5, 0.7, 0.9];
    const isInFront = one => { // of that veil
        const {left, top, width, height} = one.getBoundingClientRect();
        return width > 8 && height > 8 && steps.some(down => steps.some(right =>
            lineOf(topmost(left + right * width, top + down * height)).find(other => other == one || lists.includes(other)) == one));
    };
    const lists = [];
    lists.push(...allIn(document, '[role=menu], [role=listbox]').filter(isInFront));
    const isMereList = dialog => lists.some(list => lineOf(list).includes(dialog)) &&
        allIn(dialog, 'input, textarea, select, button, a').every(one =>
            one.offsetWidth < 4 || lists.some(list => lineOf(one).includes(list)));
    const dialogs = allIn(document, 'dialog, [role=dialog], [role=alertdialog], [aria-modal=true]').filter(one => !isMereList(one));
    return lists.some(list => !lineOf(list).some(one => dialogs.includes(one))) && !dialogs.some(isInFront);)";

// Hands x and y to the script as its two arguments. Only a plain true is a yes; null or another
// value is a no.
bool is_true_of(BrowserSession& session, const std::string& question, Point place)
{
    try {
        return session.run_script(question, {place.x, place.y}) == Value(true);
    } catch (const WebDriverError&) { // the page is going away
        // The caller cannot tell this from a real no, so a no does not prove that a click gets
        // through.
        return false;
    }
}

}

// The result has one entry for each place, in the same order. The script goes outwards from the
// element at a place to the nearest floating one that counts as in front; a place with none, or
// behind a veil, gets REST. The fronts are sorted: inner before outer, then the higher z-index,
// then the later in the document. A floating menu at z-index 1000, a separate dialog at 100 and
// the plain page give 0, 1 and REST. Depths compare only within one call, since they depend on
// which places were asked about.
std::vector<Standing> standing_in_page(BrowserSession& session, const std::vector<Point>& places,
                                       const ValueList& typed_texts)
{
    // Two places become "[10, 20],[30, 40],", and JavaScript ignores the last comma. Without
    // places the script gets an empty list and gives one back.
    std::string points;
    for (const Point& place : places)
        points += fmt::format("[{}, {}],", place.x, place.y);
    // STANDING reads its arguments object, which an arrow function would not have, so a plain
    // function is wrapped around it and called at once. Doubled braces come out single, while
    // those within STANDING stay as they are, because it is a value and not part of the format. As
    // JSON the texts are JavaScript literals, so a quotation mark in one does not end it.
    const std::string call = fmt::format("(function() {{ {} }})([{}], {}, {})", STANDING, points,
                                         Standing::REST, to_json(typed_texts));
    // The command line API lends the script getEventListeners, which finds click handlers on
    // headings, paragraphs and the like. Without it only those of React are seen. returnByValue
    // brings the list itself instead of a handle to an object in the page.
    Value answer = session.run_devtools(
        "Runtime.evaluate", {{"expression", call}, {"includeCommandLineAPI", true}, {"returnByValue", true}});
    // Null is taken for a browser without this command. The same call then runs as an ordinary
    // script, which is a function body and so needs the return in front.
    answer = answer.is_null() ? session.run_script("return " + call) : answer["result"]["value"];
    std::vector<Standing> all;
    // The positions must match the list at the end of STANDING: depth, takes_click,
    // is_switch_label, is_typed, is_value, is_switch. They are read out of sequence because
    // designated initialisers follow the order of the members. A null takes_click stays empty and
    // means undecided, as for a place with no element, or with no pointer cursor, no control or
    // label around it and no heading or paragraph among the three innermost elements. The label of
    // a text field gives false, that of a check box true.
    for (const Value& told : answer.as_list())
        all.push_back({.depth = static_cast<int>(told.as_list().at(0).as_integer()),
                       .takes_click = told.as_list().at(1).is_null()
                                          ? std::nullopt
                                          : std::optional(told.as_list().at(1).as_bool()),
                       .is_switch = told.as_list().at(5).as_bool(),
                       .is_switch_label = told.as_list().at(2).as_bool(),
                       .is_value = told.as_list().at(4).as_bool(),
                       .is_typed = told.as_list().at(3).as_bool()});
    return all;
}

// Whether a layer dims is its opacity times the alpha of its background: 0.8 with rgba(0, 0, 0,
// 0.5) gives 0.4, and anything above 0.05 and below 1 will do. One of 0.03 does not dim, but can
// still be a veil by the text behind it.
bool is_behind_veil(BrowserSession& session, Point place)
{
    return is_true_of(session, BEHIND_VEIL, place);
}

// The click must first meet an empty layer over the whole window, or fall through to the page
// behind. Then a menu or listbox must be in front, tested at 25 points: one 200 by 100 at (40,
// 300) is first tried at (60, 310). It must belong to no real dialog, and no such dialog may be in
// front, because the click might close that instead. A dialog whose controls all lie in lists
// counts as a mere list. The script's lists array is declared before it is filled, as isInFront
// reads it meanwhile.
bool is_behind_list(BrowserSession& session, Point place)
{
    return is_true_of(session, BEHIND_LIST, place);
}

}
