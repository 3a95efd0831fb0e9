/*
 * Finds the controls that a page shows by running one script in it, and turns the answer into
 * boxes in screenshot pixels. The script walks through the document, its open shadow roots and the
 * frames whose document it can reach, and carries along the visible part and the offset of each
 * frame, so that its results are in the coordinates of the main window. It then drops small fields
 * that lie in others, and adds open lists that float over the page. `controls_shown_by` depends on
 * the order of the entries in each row of the answer.
 */
#include "tarvik/device/web/shown_controls.h"

#include <algorithm>
#include <cmath>

namespace tarvik {

namespace {

// Some libraries make a field too small to see, and others put its hint or the picture of a check box over
// it: what lies there belongs to the same small part of the page.
constexpr const char* CONTROLS = R"(
    const LEAST = 8, AROUND = 40;
    const SWITCH = 'input[type=checkbox], input[type=radio], [role=checkbox], [role=radio], [role=switch]';
    const FIELD = 'input, select, textarea, [contenteditable=""], [contenteditable=true], [role=textbox], ' +
                  '[role=searchbox], [role=combobox], [role=spinbutton]';
    const OTHER = ['hidden', 'button', 'submit', 'reset', 'image', 'file', 'range', 'color'];
    const PRESSED = 'button, [role=button], input[type=button], input[type=submit], input[type=reset]';
    // Captions of nothing but signs, such as "..." and "×", can hardly be read off a picture.
    const signsOn = one => {
        const caption = one.matches(PRESSED) ? (one.value || one.innerText || '').trim() : '';
        return /^[\p{P}\p{Sm}]{1,3}$/u.test(caption) ? caption : '';
    };
    const kindOf = one => {
        if (one.matches(SWITCH))
            return one.matches('[role=switch]') ? 'toggle' : one.matches('[type=radio], [role=radio]') ? 'radiobutton'
                                                                                                        : 'checkbox';
        if (one.matches('textarea'))
            return 'textarea';
        if (one.matches('select, input'))
            return OTHER.includes(one.type) || one.size > 1 && one.matches('select') || one.multiple ? null : 'input';
        return one.querySelector('input, textarea') ? null : one.clientHeight > 60 ? 'textarea' : 'input';
    };
    const parentOf = one => one.parentElement ?? one.getRootNode().host;
    const isSeen = (one, box, x, y) => {
        const hit = one.getRootNode().elementFromPoint(x, y);
        if (!hit || hit == one || one.contains(hit) || one.labels && [...one.labels].some(label => label.contains(hit)))
            return Boolean(hit);
        for (let other = parentOf(hit), step = 0; other && step < 3; other = parentOf(other), ++step)
            if (other.contains(one)) {
                const {height} = other.getBoundingClientRect();
                return box.height <= height && height <= box.height + AROUND;
            }
        return false;
    };
    // Fields for screen readers, in a part of the page that nobody can see.
    const hiderOf = one => {
        for (let around = parentOf(one), step = 0; around && step < 2; around = parentOf(around), ++step)
            if (Math.min(around.offsetWidth, around.offsetHeight) < LEAST && getComputedStyle(around).overflow != 'visible')
                return around;
        return null;
    };
    const labelsOf = one => {
        const named = (one.getAttribute('aria-labelledby') ?? '').split(/\s+/);
        return [...one.labels ?? [], ...named.map(id => id && one.getRootNode().getElementById(id))]
            .filter(label => label && !one.contains(label));
    };
    const shown = [], seen = new Set(), labels = [];
    const search = (root, view) => {
        const visiblePart = one => {
            const box = one.getBoundingClientRect();
            const part = [Math.max(box.left, view.left), Math.max(box.top, view.top), Math.min(box.right, view.right),
                          Math.min(box.bottom, view.bottom)];
            return part[2] - part[0] < LEAST || part[3] - part[1] < LEAST ? null : part;
        };
        const inWindow = ([left, top, right, bottom]) => [left + view.x, top + view.y, right + view.x, bottom + view.y];
        for (const one of root.querySelectorAll('*')) {
            if (one.shadowRoot)
                search(one.shadowRoot, view);
            const isFrame = one.matches('iframe, frame'), isLabel = one.matches('label'), signs = signsOn(one);
            if (!isFrame && !isLabel && !signs && !one.matches(`${SWITCH}, ${FIELD}`))
                continue;
            // A list that shows what was chosen may keep its own field too small to see.
            const hider = isFrame || isLabel ? null : hiderOf(one);
            if (hider && !one.matches('[role=combobox]'))
                continue;
            let drawn = hider ?? one;
            for (let step = 0; one.matches('[role=combobox]') && drawn && step < 3 && drawn.offsetWidth < 2 * LEAST; ++step)
                drawn = parentOf(drawn);
            const part = visiblePart(drawn ?? one);
            if (!part || one.matches(SWITCH) && [...one.querySelectorAll(SWITCH)].some(visiblePart))
                continue;
            const kind = signs ? 'button' : isFrame || isLabel ? null : kindOf(one), [left, top, right, bottom] = part;
            if (isFrame && one.contentDocument) {
                const box = one.getBoundingClientRect(), x = box.left + one.clientLeft, y = box.top + one.clientTop;
                search(one.contentDocument, {left: left - x, top: top - y, right: right - x, bottom: bottom - y,
                                             x: view.x + x, y: view.y + y});
            } else if (isLabel && one.control && kindOf(one.control)) {
                const {top, bottom, width, height} = one.control.getBoundingClientRect();
                const isOutside = bottom < view.top + LEAST || top > view.bottom - LEAST;
                if (width >= LEAST && height >= LEAST && isOutside)
                    shown.push(['text', inWindow(part), null, []]);
            } else if (kind && one.checkVisibility({visibilityProperty: true}) &&
                       isSeen(drawn ?? one, (drawn ?? one).getBoundingClientRect(), (left + right) / 2, (top + bottom) / 2)) {
                shown.push([kind, inWindow(part), one.checked ?? {true: true, false: false}[one.ariaChecked] ?? null,
                            labelsOf(one).map(visiblePart).filter(Boolean).map(inWindow), signs]);
            }
        }
    };
    search(document, {left: 0, top: 0, right: innerWidth, bottom: innerHeight, x: 0, y: 0});
    // Such as the list of countries at the beginning of a phone number.
    const isInOther = ([kind, [left, top, right, bottom]]) => kind == 'input' && shown.some(([other, box]) =>
        other == 'input' && box[0] <= left + 2 && box[1] <= top + 2 && box[2] >= right + LEAST && box[3] >= bottom - 2);
    for (const part of shown.filter(isInOther))
        shown.splice(shown.indexOf(part), 1);

    // The frame of an open list, and that of an entry, look like fields.
    const floats = one => ['absolute', 'fixed'].includes(getComputedStyle(one).position);
    const isOpenList = one => {
        const box = one.getBoundingClientRect(), isMarked = one.matches('[role]');
        if (box.width < LEAST || box.height < LEAST || box.height > 0.9 * innerHeight || !one.checkVisibility() ||
            one.querySelector(`${FIELD}, ${SWITCH}, iframe, canvas`))
            return false;
        let around = one;
        while (isMarked && around && !floats(around))
            around = around.parentElement;
        if (!around || !floats(around))
            return false;
        const entries = [...one.querySelectorAll('*')].filter(entry =>
            !entry.firstElementChild && entry.textContent.trim() && entry.offsetHeight > LEAST);
        return entries.length > 1 && entries.some(entry => {
            const {left, top, width, height} = entry.getBoundingClientRect();
            const [hit, ...others] = document.elementsFromPoint(left + width / 2, top + height / 2);
            return one.contains(hit) && others.some(other => !around.contains(other) && !other.contains(around) &&
                (other.matches(FIELD) || [...other.childNodes].some(node => node.nodeType == Node.TEXT_NODE && node.data.trim())));
        });
    };
    for (const one of document.querySelectorAll('body > *, [role=listbox], [role=menu]'))
        if (isOpenList(one)) {
            const {left, top, right, bottom} = one.getBoundingClientRect();
            shown.push(['window', [left, top, right, bottom], null, []]);
        }
    return shown;)";

}

// A row of the answer is, for instance, ['checkbox', [left, top, right, bottom], true, [], '']:
// kind, sides, state, boxes of labels, caption of signs. Rows of the kinds 'text' and 'window' end
// after the fourth entry, and the open lists come last.
std::vector<BoundBox> controls_shown_by(BrowserSession& session, const PageView& view, int screenshot_width)
{
    // Screenshot pixels for one pixel of the page: a screenshot 1600 wide of a view 800 wide gives
    // 2.
    const double scale = screenshot_width / view.width;
    std::vector<BoundBox> controls;
    // A control counts if at least 8 by 8 pixels of it are in view and the element hit in the
    // middle of that part belongs to it: itself, something inside it, or its label. Otherwise the
    // nearest common ancestor, at most three steps up from what was hit, must be as tall as the
    // control or up to 40 pixels taller, so 30 to 70 for a field 30 high.
    const Value shown = session.run_script(CONTROLS);
    // A page without controls answers with an empty list, which ends in the same empty result as
    // an answer that is no list.
    if (!shown.is_list())
        return controls;
    auto area_of = [&](const Value& told) {
        const ValueList& sides = told.as_list();
        auto pixel = [&](std::size_t side, double begin) {
            // The beginning of the view is taken off before scaling: a side at 110.3 in a view
            // that begins at 10, with a scale of 2, gives lround(200.6) = 201.
            return static_cast<int>(std::lround((sides.at(side).as_number() - begin) * scale));
        };
        // A part may begin before the view does: a left side at 5 in a view that begins at 20
        // would give -30 with a scale of 2, and becomes 0.
        return Area(std::max(pixel(0, view.left), 0), std::max(pixel(1, view.top), 0), pixel(2, view.left),
                    pixel(3, view.top));
    };
    // A field at the left in another has no row here: a list of countries from 100 to 150 in a
    // number field from 100 to 300 was dropped by the script, as 300 >= 150 + 8.
    for (const Value& told : shown.as_list()) {
        const ValueList& one = told.as_list();
        // The kinds in the script have to be names that `enum_from` knows for these labels, so a
        // new kind there needs a label here.
        BoundBox box =
            BoundBox::from_area(area_of(one.at(1)), enum_from<TarvikCoreElementLabels>(one.at(0).as_text()));
        // The label has to be tested, too, since every input element has the property `checked`,
        // and a plain text field answers false. Radio buttons and toggles also bring their state,
        // which is not used. Null stands for a state that is neither, such as aria-checked "mixed"
        // on an element with the role of a check box; it gets no icon.
        if (box.label == TarvikCoreElementLabels::CHECK_BOX_ELEMENT && !one.at(2).is_null())
            box.icon_info = IconInfo{one.at(2).as_bool() ? IconCategory::CHECK : IconCategory::SQUARE, 1.0};
        // Labels of fields out of view and open lists have no fifth entry. For a control without a
        // caption of signs it is an empty text.
        if (one.size() > 4)
            box.text = one.at(4).as_text();
        // The script has already cut each label to its visible part and left out those with less
        // than 8 by 8 pixels in view. Their sides are window coordinates like those of the
        // control, so the same conversion serves.
        for (const Value& label : one.at(3).as_list())
            box.text_boxes.push_back(BoundBox::from_area(area_of(label)));
        controls.push_back(std::move(box));
    }
    return controls;
}

}
