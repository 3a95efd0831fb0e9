/*
 * Finds out what a field or a list makes of a text, by scripts that run in the page and answer
 * with a plain value. begin() opens a record under `tarvik.typing` in the document and tells which
 * keys fit the field. choose(), check(), entry(), question() and check_when_left() work on that
 * record, so begin() has to come before them. Around an Enter the order is entry(), the key,
 * question(), then check_when_left(), as the later steps use what the former ones noted there. A
 * fault that a script words comes out as a RuntimeError.
 */
#include "tarvik/device/web/typed_text.h"

#include "tarvik/device/web/page_scripts.h"
#include "tarvik/device/web/pressed_element.h"

namespace tarvik {

namespace {

// The numbers that people read in digits with signs between them: "1.234" may be two.
const std::string NUMBERS_IN = R"(
    const numbersIn = digits => {
        const grouped = digits.match(/^([1-9]\d{0,2}(?:([.,'\u2019\s])\d{3})(?:\2\d{3})*)(?:(?!\2)[.,](\d+))?$/);
        const plain = digits.match(/^(0|[1-9]\d*)(?:[.,](\d+))?$/);
        return [grouped && [grouped[1].replace(/\D/g, ''), grouped[3]], plain && plain.slice(1)].filter(Boolean)
            .map(([whole, rest]) => rest ? `${whole}.${rest}` : whole);
    };)";

// A field for numbers knows a comma only in a browser whose language has one, and else makes 1250 of "12,50".
// A point is known to all of them.
const std::string AMOUNTS = R"(
    const amountsIn = text => {
        const [, before, digits, after] = text.replace(/[\u2212\u2013]/g, '-').match(
            /^((?:[-+\s]|\p{Sc}|[A-Z]{3}(?!\p{L}))*)([.,]?\d(?:[\d.,'\u2019\s]*\d)?)(-?)(?:[.,]-+)?[^-\d]*$/u) ?? [];
        if (!digits)
            return [];
        const sign = (before + after).includes('-') ? '-' : '', isFraction = /^[.,]/.test(digits);
        const numbers = numbersIn(isFraction ? '0' + digits : digits.replace(/^0+(?=\d+[.,])/, ''));
        return numbers.map(number => sign + number.slice(isFraction ? 1 : 0));
    };

    // 1.234 and 1,234 are one number to who writes a point before decimals, as the page's language tells. Where it
    // tells none, the field may take fewer decimals.
    const isClear = (text, field) => {
        const lang = field.closest('[lang]')?.lang || field.ownerDocument.documentElement.lang;
        const asTyped = field.cloneNode();
        asTyped.value = text;
        try {
            return (1.5).toLocaleString(lang?.replace('_', '-') || navigator.language).includes('.') &&
                (lang || !asTyped.validity.stepMismatch);
        } catch { // there is no such language
            return false;
        }
    };)";

// Where to click for the entry, or the keys that close the list for `CHOOSE`.
const std::string CLOSED_LIST =
    std::string(page_scripts::MIDDLE_OF) + page_scripts::CLOSE_ENTRIES + page_scripts::BEGINS_WITH + R"(
    const plain = words => words.trim().replace(/\s+/g, ' ').toLowerCase();
    const closedList = (list, text, focus) => {
        const isEntry = focus != list, wasClicked = document[Symbol.for('tarvik.pressed')]?.list == list;
        if (CSS.supports('selector(:open)') ? list.matches(':open') : wasClicked && !isEntry)
            return {isOpen: true, keys: closeEntries(list.ownerDocument.defaultView, true)};
        if (!wasClicked)
            return {keys: ''};
        // Some pages draw the entries themselves, elsewhere than the other texts that read like one of them.
        const names = [...list.options].map(one => plain(one.text));
        const entriesIn = root => [...root.querySelectorAll('*')].filter(one =>
            !one.childElementCount && !list.contains(one) && names.includes(plain(one.textContent)) &&
            one.getClientRects().length && one.checkVisibility());
        const isAll = entries => entries.length > 1 && 2 * entries.length >= names.length;
        const floats = one => !one.contains(list) && ['absolute', 'fixed'].includes(getComputedStyle(one).position);
        const places = [];
        if (isEntry)
            for (let one = focus.parentElement; one && !one.contains(list); one = one.parentElement)
                places.push(one);
        else
            places.push(...[...list.ownerDocument.querySelectorAll('*')].filter(floats));
        const drawn = places.map(entriesIn).find(isAll) ?? [];
        const entry = drawn.find(one => plain(one.textContent) == plain(text)) ??
                      drawn.find(one => beginsWith(plain(one.textContent), plain(text)));
        if (entry)
            entry.scrollIntoView({block: 'nearest'});
        let around = focus;
        while (!around.contains(list))
            around = around.parentElement;
        return entry ? {isOpen: true, entry: middleOf(entry)} : {isOpen: isEntry, keys: isEntry ? closeEntries(around, false) : ''};
    };)";

// Some pages draw the entries of a list themselves, each of which takes the focus. Letters jump among them.
const std::string LIST_OF = std::string(page_scripts::FOCUSED) + R"(
    const listOf = focus => {
        const {list} = document[Symbol.for('tarvik.pressed')] ?? {}, ENTRIES = 'a, li, [role=option], [role^=menuitem]';
        const isEntry = list?.isConnected && focus?.matches(ENTRIES) &&
            [...list.options].some(one => one.text.trim() == focus.innerText.trim());
        return isEntry ? list : focus?.localName == 'select' ? focus : null;
    };)";

// Some libraries hide a <select> and draw its list, with a search, right behind it. Some of them open the
// list elsewhere on the page, so that only what was clicked stands there.
const std::string REPLACED_BY = R"(
    const replacedBy = field => {
        const {element} = document[Symbol.for('tarvik.pressed')] ?? {}, front = field?.closest('[role=listbox]');
        const begin = front && element?.isConnected && !front.contains(element) ? element : field;
        for (let part = begin?.parentElement, step = 0; part && step < 3; part = part.parentElement, ++step) {
            const list = part.previousElementSibling;
            if (list?.localName != 'select')
                continue;
            const isHidden = !list.checkVisibility() || list.offsetWidth < 5 || getComputedStyle(list).opacity == 0;
            const isDrawn = front || [...part.querySelectorAll('*')].some(one =>
                ['absolute', 'fixed'].includes(getComputedStyle(one).position) &&
                [...one.querySelectorAll('*')].filter(entry => !entry.childElementCount && entry.textContent.trim()).length > 1);
            return list.disabled || !isHidden || !isDrawn ? null : list;
        }
        return null;
    };)";

// The page itself keeps what is known, so that nothing is left when another one comes. Some fields hand on
// what does not fit to the next one, and some pages empty a field as soon as they have taken all that they
// need: so it notes which fields got something, and the longest text that was seen in them.
const std::string BEGIN = NUMBERS_IN + AMOUNTS + CLOSED_LIST + REPLACED_BY + LISTS_IN + LIST_OF + R"(
    const [text, isSecret, goesOn] = arguments, KEY = Symbol.for('tarvik.typing'), former = document[KEY];
    former?.end.abort();
    const focus = focused(), list = listOf(focus), field = list ?? focus;
    const textOf = one => typeof one?.value == 'string' ? one.value : ''; // entries of lists have numbers
    const held = textOf(field), secrets = former?.secrets ?? new WeakSet(), typedInto = former?.typedInto ?? new WeakSet();
    let typing = former;
    if (!goesOn || former?.field != field || former.after !== held || former.caret != field.selectionStart) {
        const selected = field?.selectionStart == null ? String(getSelection())
                                                       : held.slice(field.selectionStart, field.selectionEnd);
        typing = {field, secrets, typedInto, wasInvalid: field?.ariaInvalid == 'true', replaced: replacedBy(field), text: '', rest: held.replace(selected, ''), seen: '', fields: new Set([field])};
    }
    typing.text += text;
    typing.entered = null;
    typing.lists = new Set(field ? listsIn(field.ownerDocument) : []); // before its proposals
    typing.end = new AbortController();
    if (!held)
        secrets.delete(field);
    if (isSecret && field)
        secrets.add(field);
    field?.ownerDocument.defaultView.addEventListener('input', event => {
        const changed = event.composedPath()[0];
        if (!event.isTrusted)
            return;
        typing.fields.add(changed);
        typedInto.add(changed);
        if (isSecret)
            secrets.add(changed);
        if (textOf(changed).length > typing.seen.length)
            typing.seen = changed.value;
    }, {capture: true, signal: typing.end.signal});
    document[KEY] = typing;
    typing.goesOn = goesOn;

    if (list)
        return closedList(list, text, focus);

    if (field?.type == 'number') {
        typing.numbers = amountsIn(typing.text);
        if (goesOn)
            return '';
        const [first, second] = typing.numbers, isNumber = /\d/.test(text) || !/\p{L}/u.test(text);
        if (!isNumber || (second && !isClear(text, field))) // before anything is typed, which might stay there
            return {refusal: isSecret ? 'The field does not hold the secret that was typed.'
                             : !isNumber ? `The field takes numbers, and '${text}' is none.`
                             : `'${text}' can be read in two ways. Type ${first} or ${second}0 instead.`};
        typing.numbers = first ? [second && text.includes('.') ? second : first] : [];
        return typing.numbers[0] ?? '';
    }

    // A field for dates or times has several parts. A click leads to any of them, but a whole date begins with the
    // first, to which arrows lead; without the focus for a moment, some pages would take the field away.
    const words = text.match(/[\p{L}\d]+/gu), parts = {date: 3, 'datetime-local': 5, month: 2, time: 2}[field?.type];
    typing.isWhole = !goesOn && words?.length >= parts;
    if (!typing.isWhole)
        return '';
    const LEFT = '\uE012', RIGHT = '\uE014', toFirst = LEFT.repeat(6);
    if (field.type == 'month')
        return toFirst + words.join(RIGHT);
    const iso = text.replace(/^(\d\d?)\.(\d\d?)\.(\d{4})/,
                             (_, day, month, year) => `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`);
    const [date] = iso.match(/^\d{4}-\d\d-\d\d/) ?? [], day = new Date(date);
    let shown = text;
    if (date && !isNaN(day) && day.toISOString().startsWith(date)) {
        typing.date = date;
        shown = day.toLocaleDateString(navigator.language, {day: '2-digit', month: '2-digit', year: 'numeric', timeZone: 'UTC'})
            + iso.slice(date.length).replace('T', ' ');
    } else if (date)
        typing.date = 'none';
    if (field.type != 'date') // a blank would open a list, and a year may have six digits
        shown = shown.replace(/(?<!\d)\d{4}(?!\d)/, '00$&').replace(/\s/g, '');
    return toFirst + shown;)";

// Fields may write a date in another order, and its month as a word.
const std::string DATES = R"(
    const isDate = text => /^\s*(\d{1,4}([./-])\s?\d{1,2}\2\s?\d{1,4}([ T,]+\d\d?:\d\d.*)?|\d\d?:\d\d(:\d\d)?)\s*$/.test(text);
    const holdsDate = (text, value) => {
        const numbersOf = words => (words.match(/\d+/g) ?? []).map(number => number % 100), rest = numbersOf(value);
        const missing = numbersOf(text).filter(number => {
            const place = rest.findIndex(one => one == number || (/[ap]\.?m/i.test(value) && one % 12 == number % 12));
            if (place >= 0)
                rest.splice(place, 1);
            return place < 0;
        });
        return /\d/.test(value) && rest.every(one => !one) && missing.length <= (/\p{L}{3}/u.test(value) ? 1 : 0);
    };
    // Behind an Enter a page may have taken the text to its server, and emptied the field.
    const hasSent = ({field, entered}) => {
        const {location, performance} = field.ownerDocument.defaultView;
        return Boolean(entered) && (entered.address != location.href || performance.getEntriesByType('resource').some(
            one => ['fetch', 'xmlhttprequest'].includes(one.initiatorType) && one.startTime >= entered.time));
    };)";

// Each letter would choose another entry, so none is typed. Some pages add what was chosen to others, and the
// list is as before.
const std::string CHOOSE = std::string(page_scripts::TAKE_ENTRY) + page_scripts::BEGINS_WITH + R"(
    const [replaces] = arguments, {field: list, text, secrets} = document[Symbol.for('tarvik.typing')] ?? {};
    if (!list?.isConnected)
        return '';
    const plain = words => words.trim().replace(/\s+/g, ' ').toLowerCase(), wanted = plain(text), isSecret = secrets.has(list);
    const entriesWith = isName => [...list.options].filter(one => [one.text, one.label].some(name => isName(plain(name))));
    const exact = entriesWith(name => name == wanted), meant = exact.length ? exact : entriesWith(name => beginsWith(name, wanted));
    const entry = meant.find(one => one.selected) ?? meant.find(one => !one.matches(':disabled'));
    if (!entry)
        return isSecret ? 'The list has no such entry.' : !meant.length ? `The list has no entry '${text}'.`
            : `The entry '${meant[0].label}' of the list is disabled.`;
    if (entry.selected && (!replaces || list.selectedOptions.length == 1))
        return '';
    const observer = new MutationObserver(() => {});
    observer.observe(list.getRootNode(), {subtree: true, childList: true});
    takeEntry(entry, list.multiple && !replaces);
    const added = observer.takeRecords().flatMap(({addedNodes}) => [...addedNodes]);
    observer.disconnect();
    return entry.selected || added.some(one => plain(one.textContent).includes(plain(entry.text))) ? ''
        : isSecret ? 'The list did not take its entry.' : `The list did not take its entry '${entry.label}'.`;)";

// Works on the list that has the focus, not on the record of begin(). A list for several entries
// loses its whole selection. A script that sets selectedIndex causes no event of its own, so
// tellChange has to follow. In a list for one entry, the first enabled entry with an empty value
// is taken, as a line like "Please choose" often has. If there is none, the former choice stays
// and the answer is a fault. A list whose value is empty already is left as it is.
const std::string CLEAR_LIST = LIST_OF + page_scripts::TAKE_ENTRY + R"(
    const list = listOf(focused());
    if (list.multiple && list.selectedIndex >= 0) {
        list.selectedIndex = -1;
        tellChange(list);
    }
    const entry = list.value ? [...list.options].find(one => !one.value && !one.matches(':disabled')) : null;
    if (entry)
        takeEntry(entry);
    return list.value ? 'The list has no empty entry. Choose another one in place of the former.' : '';)";

// Editors that draw their text themselves get it through a field that nobody sees.
const std::string FAULT = NUMBERS_IN + DATES + R"(
    const [key] = arguments, typing = document[Symbol.for('tarvik.typing')];
    if (!typing)
        return '';
    typing.end.abort();
    const {field, text, rest, seen, fields, secrets} = typing;
    if (!field?.isConnected || !['input', 'textarea'].includes(field.localName))
        return '';
    typing.after = field.value;
    typing.caret = field.selectionStart;
    const isSecret = secrets.has(field) || field.type == 'password', {type} = field, isLeft = key == 'left';
    const fault = advice => isSecret ? 'The field does not hold the secret that was typed.'
                                     : `The field made '${field.value}' of '${text}'.${advice ? ' ' + advice : ''}`;

    if (isLeft && typing.replaced?.isConnected) {
        const letters = words => words.normalize('NFD').replace(/[^\p{L}\d]/gu, '').toLowerCase();
        return [...typing.replaced.selectedOptions].some(one => letters(one.text).includes(letters(text))) ? ''
            : isSecret ? 'The list has no such entry.' : `The list has no entry '${text}'.`;
    }

    if (type == 'date') {
        const numbers = words => (words.match(/\d+/g) ?? []).map(Number).sort().join();
        if (numbers(text).split(',').length != 3 || field.value == typing.date)
            return '';
        if (field.validity.badInput || typing.date == 'none')
            return isSecret ? fault() : `The field takes no date '${text}'. Is there such a day?`;
        return !typing.date && numbers(text) == numbers(field.value) ? ''
               : fault('Type the date as the field shows it.');
    }

    if (typing.isWhole) { // 14:30 may stand there as 02:30 PM
        const numbers = words => (words.match(/\d+/g) ?? []).map(number => number % 12), held = numbers(field.value);
        const isDay = !typing.date || field.value.startsWith(typing.date);
        return isDay && held.length && numbers(text).every(number => held.includes(number)) ? ''
               : fault('Type it as the field shows it.');
    }

    if (!['text', 'textarea', 'search', 'tel', 'url', 'email', 'password', 'number'].includes(type) ||
        !/[\p{L}\d]/u.test(text) || (type == 'number' && typing.goesOn && /\D$/.test(text)))
        return '';
    const box = field.getBoundingClientRect();
    const isShown = isLeft ? box.width > 4 && box.height > 4 : getComputedStyle(field).opacity > 0 &&
        field.getRootNode().elementFromPoint(box.left + box.width / 2, box.top + box.height / 2) == field;
    if (!isShown || (field.readOnly && field.matches('[role=combobox], [aria-haspopup], [aria-expanded]')))
        return '';

    const amounts = words => {
        const isNegative = /^\D*[-\u2212]/.test(words);
        return numbersIn(words.replace(/^\D+|\D+$/g, '')).map(number => isNegative ? -number : +number);
    };
    const hasLetters = /\p{L}/u.test(text);
    const signs = words => words.toLowerCase().replace(hasLetters ? /\s/g : /[^\p{L}\d]/gu, '');
    const isIn = (part, whole) => {
        let found = 0;
        for (let i = 0; i < whole.length && found < part.length; ++i)
            found += whole[i] == part[found];
        return found == part.length;
    };
    // With and without the code of the country.
    const isSamePhone = (one, other) => /^\s*(\+|00)/.test(one) && !hasLetters &&
        signs(one).endsWith(signs(other).replace(/^0/, '')) && signs(one).length - signs(other).length < 5;
    const holds = value => {
        const wasEmpty = !/[\p{L}1-9]/u.test(rest);
        if (typing.numbers?.length)
            return typing.numbers.some(one => wasEmpty ? value && +one == value : value.includes(one));
        const all = amounts(value.replace(/^0+(?=\d)/, '')), wanted = hasLetters ? [] : amounts(text);
        if (wanted.some(one => all.includes(one)) && wasEmpty)
            return true;
        if (wanted.length && all.length && wasEmpty)
            return false;
        if (/^\d+([./-])\d+\1\d+$/.test(text) && value.match(/\d+/g)?.length < 3)
            return false; // a date without its points is none
        if (wanted.some(one => one < 0) && /^\d+$/.test(value))
            return false;
        return signs(value) == signs(text) || isSamePhone(value, text) || isSamePhone(text, value) ||
            (isIn(signs(text), signs(value)) && signs(value).length >= signs(rest).length + signs(text).length);
    };
    if (key == 'Enter' && /\p{L}|^$/u.test(field.value))
        return ''; // it has chosen an entry, or sent the text
    // Some fields show beside them what they have taken.
    let around = field;
    while (around.parentElement?.getBoundingClientRect().height < 4 * box.height)
        around = around.parentElement;
    const isShownBeside = () => [text, typing.entry, ...typing.numbers ?? []].some(one =>
        one && around.innerText.toLowerCase().includes(one.toLowerCase()));
    const isTaken = !field.value && (key ? isShownBeside() : holds(seen));
    if (isLeft && isDate(text)) {
        if (holdsDate(text, field.value))
            return '';
        if (!typing.entered && !typing.isInvalid && [typing.former, ''].includes(field.value))
            return {again: text};
        return !field.value && !isSecret ? `The field takes no date '${text}'. Is there such a day?`
                                         : fault('Type the date as the field shows it.');
    }
    const isRefused = isLeft && typing.isList && !typing.wasInvalid && field.ariaInvalid == 'true';
    if (isRefused || (isLeft && !isTaken && typing.isList && !holds(field.value)))
        return !isRefused && !field.value && (typing.entry || hasSent(typing)) ? ''
               : isSecret ? 'The list has no such entry.' : `The list has no entry '${text}'.`;
    if (isTaken || holds(fields.size > 1 ? [...fields].map(one => one.value).join('') : field.value))
        return '';
    if (field.maxLength > 0 && field.value.length >= field.maxLength)
        return `The field holds at most ${field.maxLength} characters, and what was typed is longer` +
            (isSecret ? '.' : `: '${field.value}' is left of '${text}'.`);
    if (typing.numbers?.length && typing.goesOn)
        return fault(`Type ${typing.numbers[0]} instead.`);
    return fault(amounts(text).length && signs(text) == signs(field.value).replace(/^0+/, '')
                 ? 'Type the number with as many decimals as the field shows.' : '');)";

// Some lists of proposals belong to their field only by their place, and some tell nobody that they are
// lists.
const std::string LIST_BESIDE = R"(
    const listBeside = field => {
        const DISTANCE = 12, box = field.getBoundingClientRect(), root = field.getRootNode();
        const isInFront = one => ['absolute', 'fixed'].includes(getComputedStyle(one).position);
        const told = [...root.querySelectorAll('[role=listbox]')].find(one => {
            const list = one.getBoundingClientRect();
            return list.height > 4 && one.checkVisibility() && !one.contains(field) && isInFront(one) &&
                list.left < box.right && box.left < list.right &&
                Math.min(Math.abs(list.top - box.bottom), Math.abs(box.top - list.bottom)) < DISTANCE;
        });
        const partAt = (x, y) => {
            let part = root.elementFromPoint(x, y);
            while (part && !isInFront(part))
                part = part.parentElement;
            return part?.childElementCount && !part.contains(field) ? part : null;
        };
        const places = [box.bottom + DISTANCE, box.top - DISTANCE].flatMap(y =>
            [box.left + DISTANCE, box.left + box.width / 2].map(x => [x, y]));
        return told ?? places.map(place => partAt(...place)).find(Boolean) ?? null;
    };)";

// The entries that show may be others than those that a screen reader gets.
const std::string ENTRY = page_scripts::MIDDLE_OF + LIST_BESIDE + page_scripts::BEGINS_WITH + R"(
    const typing = document[Symbol.for('tarvik.typing')], {field} = typing ?? {}, root = field?.getRootNode();
    if (!field?.isConnected)
        return null;
    const view = field.ownerDocument.defaultView, isEntry = field.matches('[role=option]');
    typing.entered = {time: view.performance.now(), address: view.location.href};
    if (!isEntry && (field.localName != 'input' || !field.value || field.readOnly || field.closest('[role=search]')))
        return null;
    const nameOf = one => (one?.innerText || one?.ariaLabel || '').trim().replace(/\s+/g, ' ').toLowerCase();
    const wanted = nameOf({innerText: isEntry ? typing.text : field.value});
    const byId = (one, name) => root.getElementById?.(one?.getAttribute(name)?.split(' ')[0]);
    const owner = field.closest('[role=combobox]');
    const parents = [];
    for (let one = field.parentElement; one && parents.length < 5; one = one.parentElement)
        parents.push(one);
    const near = field.matches('[aria-autocomplete=list]') && parents.find(one => one.querySelector('[role=listbox]'));
    const list = isEntry ? field.closest('[role=listbox]')
                         : byId(field, 'aria-controls') ?? byId(field, 'aria-owns') ?? byId(owner, 'aria-owns') ??
                           (near ? near.querySelector('[role=listbox]') : field.closest('[role=listbox]') ?? listBeside(field));
    const active = isEntry ? root.activeElement : byId(field, 'aria-activedescendant');
    typing.entry = nameOf(active);
    typing.hasList = Boolean(list);
    if (!list || !wanted || typing.entry == wanted)
        return null;
    const isShown = one => one.getBoundingClientRect().height > 4 && one.checkVisibility();
    let entries = [...list.querySelectorAll('[role=option]')].filter(isShown);
    const isEmpty = !entries.length;
    if (isEmpty && !isEntry)
        entries = [...(list.matches('[role]') ? list.parentElement : list).querySelectorAll('*')].filter(one =>
            !one.childElementCount && isShown(one));
    const entry = entries.find(one => nameOf(one) == wanted && !one.closest('[aria-disabled=true]'));
    // An Enter takes what is marked. In the search of a list that has opened, it does nothing else.
    const letters = words => words.normalize('NFD').replace(/[^\p{L}\d]/gu, ''), rest = [...letters(typing.entry)];
    const isLike = [...letters(wanted)].every(sign => rest.includes(sign) && rest.splice(0, rest.indexOf(sign) + 1));
    const {element} = document[Symbol.for('tarvik.pressed')] ?? {};
    const isSearch = parents.some(one => one.contains(list) && !one.contains(element) &&
                                         ['absolute', 'fixed'].includes(getComputedStyle(one).position));
    const isOther = isSearch && element && (typing.entry ? !isLike : isEmpty);
    if (!entry && (isEntry ? !beginsWith(typing.entry, wanted) : isOther))
        return typing.secrets.has(field) ? 'The list has no such entry.' : `The list has no entry '${typing.text}'.`;
    if (!entry || (!isEntry && entry.closest('[aria-selected=true]')))
        return null;
    entry.scrollIntoView({block: 'nearest'});
    typing.entry = wanted;
    return middleOf(entry);)";

// In fields that propose something for a free text, what stands there is no entry. Those have no arrow.
const std::string SELECT_FORMER = std::string(page_scripts::FOCUSED) + R"(
    const [text] = arguments, LIST = '[role=combobox], [aria-autocomplete=list], [aria-autocomplete=both]';
    const ARROW = 'button, [role~=button], [class*=arrow i], [class*=caret i], [class*=chevron i], [class*=indicator i]';
    const field = focused();
    const {field: last, after, entered} = document[Symbol.for('tarvik.typing')] ?? {};
    const goesOn = last == field && after === field.value && !entered;
    if (goesOn || !field?.matches('input[type=text], input:not([type])') || !field.matches(LIST) || field.readOnly ||
        field.closest('[role=search]') || field.selectionStart != field.selectionEnd ||
        !/(^|[\p{L}\d)])$/u.test(field.value) || !/^[\p{L}\d]/u.test(text))
        return false;
    if (!field.value) // the entry stands beside it, and keys that clear would take it out
        return true;
    let around = field;
    while (around.parentElement?.offsetHeight < 2 * field.offsetHeight)
        around = around.parentElement;
    const hasArrow = [...around.querySelectorAll(ARROW)].some(one => one != field && !one.contains(field) && one.getClientRects().length);
    if (hasArrow)
        field.select();
    return hasArrow;)";

// The cells of tables often take the focus that they lose for the end of an input.
const std::string QUESTION = DATES + R"(
    const typing = document[Symbol.for('tarvik.typing')], {field, text, entered} = typing ?? {};
    if (!field?.isConnected || field.localName != 'input' || field.readOnly || !field.getClientRects().length ||
        field.closest('[role=grid], [role=treegrid], [role=gridcell]') || !/[\p{L}\d]/u.test(text))
        return '';
    const LISTS = '[role=combobox], [aria-autocomplete=list], [aria-autocomplete=both], [aria-haspopup=listbox]';
    const NUMBERS = '[role=spinbutton], [type=number], [inputmode=numeric], [inputmode=decimal]';
    const opensCalendar = isDate(text) && field.matches('[aria-haspopup=dialog], [aria-haspopup=grid]');
    typing.isList = (typing.hasList || field.matches(LISTS)) && !field.list && !opensCalendar;
    const isQuestion = typing.replaced ? entered : typing.isList ? entered && !(field.value && hasSent(typing))
                     : (field.matches(NUMBERS) && !/\p{L}/u.test(text)) || (field.type == 'text' && isDate(text));
    return isQuestion ? entered ? 'behind Enter' : 'at once' : '';)";

// Where the list of proposals was closed, it stays so.
const std::string IS_LIST_OPEN = R"(
    const isListOpen = field => field.ariaExpanded == 'true' || Boolean(
        field.getRootNode().getElementById?.(field.getAttribute('aria-controls'))?.getClientRects().length);)";

// Takes the focus away, so that the page finishes what it does with the text, and notes before
// that what blur() may change: the former content, a new mark as invalid, the focus and whether a
// list was open. FAULT compares with the first two, RETURN restores by the others. The former
// content is what the field had when it was pressed, if it was this one, else what begin() found
// beside the selection. The promise keeps the script running for 150 ms, as pages often reformat
// with a delay.
const std::string LEAVE = IS_LIST_OPEN + R"(
    const typing = document[Symbol.for('tarvik.typing')], {field} = typing, root = field.getRootNode();
    const {element, value} = document[Symbol.for('tarvik.pressed')] ?? {};
    typing.former = element == field ? value : typing.rest;
    typing.isInvalid = !typing.wasInvalid && field.ariaInvalid == 'true';
    typing.hadFocus = root.activeElement == field;
    typing.hadList = isListOpen(field);
    field.blur();
    return new Promise(done => setTimeout(done, 150));)";

// Undoes the blur() of LEAVE, but only where the field had the focus before and nobody has it now:
// if the page has moved it on to another element, it stays there. Some fields open their list as
// soon as they get the focus. So 50 ms later, a list that is open now and was closed before makes
// the field lose the focus again, since an open list could cover what is clicked next.
const std::string RETURN = IS_LIST_OPEN + R"(
    const {field, hadFocus, hadList} = document[Symbol.for('tarvik.typing')] ?? {}, page = field?.ownerDocument;
    if (!hadFocus || !field.isConnected || ![page.body, null].includes(page.activeElement))
        return;
    field.focus({preventScroll: true});
    return new Promise(done => setTimeout(() => {
        if (!hadList && isListOpen(field))
            field.blur();
        done();
    }, 50));)";

}

// Has to run before the first key, since it reads what the field holds and starts to listen for
// its input. With `goes_on`, the text is added to the former one if field, content and caret are
// still as check() left them: "12" and then "34" are later compared as "1234". If something
// differs, a new record begins with "34" alone. `secret` marks the field, so that later messages
// don't quote its text; the mark lasts over further calls, until a call finds the field empty.
TypedText::Form TypedText::begin(const std::string& text, bool secret, bool goes_on)
{
    // Calls the session itself and not ask(), so a WebDriverError reaches the caller. Nothing is
    // typed yet that could have sent the page away, and the null of ask() would be neither the
    // text nor the map that is expected below.
    const Value answer = session_.run_script(BEGIN, {text, secret, goes_on});
    // A text is what to type in place of the given one, and an empty one means that the given one
    // fits. A number field gets "12.50" for "12,50". A date field gets "24.12.2024" as six arrows
    // to the left and then the date in the order of the browser's language, 12/24/2024 in American
    // English. 31.02.2024 is typed as it stands, but noted as no real day, which check() reports
    // later.
    if (answer.is_text())
        return {answer.as_text().empty() ? text : answer.as_text()};
    // What isn't a text is a map, of one of two kinds: a refusal, or what is to be done with a
    // list before choose() may set its entry.
    const ValueMap& known = answer.as_map();
    // A number field refuses before a key is sent, so its content is still the former one. Letters
    // without a digit are refused, and so is a number with two readings where neither the page's
    // language nor the steps of the field decide: for "1.234" the message proposes 1234 or 1.2340,
    // whose four decimals can't be taken for thousands. For a secret, the message quotes nothing.
    if (known.contains("refusal"))
        throw RuntimeError(answer["refusal"].as_text());
    // For a list that has the focus without having been clicked, the script answers with empty
    // `keys` and no `isOpen`. Comparing with true makes that a closed list.
    const bool is_open = answer["isOpen"] == Value(true);
    // The page draws the entries itself, and the one that was meant is among them. It has to be
    // clicked like a user would do it, so there is a point and no text to type. An entry of
    // exactly this text goes before one that merely begins with it.
    if (known.contains("entry"))
        return {"", point_in(answer["entry"]), true, is_open};
    // The keys close the entries that are open, so that they don't cover the page while choose()
    // sets the entry by script. They are empty where nothing is open. The text itself isn't among
    // them, because its letters would jump from entry to entry.
    return {answer["keys"].as_text(), {}, true, is_open};
}

// True for a <select> with the focus, and also for an entry that the page draws, if its text
// equals that of an option in the list that was pressed. This needs no record of begin(), so it
// may be asked before. If the page goes away meanwhile, the answer is false.
bool TypedText::is_in_list()
{
    // LIST_OF merely declares functions, so the question itself has to be added behind it. The
    // Boolean() turns the element into a plain true or false, as an element would come back as a
    // reference and not equal true.
    return ask(LIST_OF + "return Boolean(listOf(focused()));") == Value(true);
}

// Needs a list at the focus, so is_in_list() has to be true before: the script uses what listOf()
// finds without looking whether it is null. Throws if the list has no empty entry to go back to,
// and then its former choice still stands.
void TypedText::clear_list()
{
    // The change may make a page load anew at once. ask() then gives null, which counts as cleared
    // below.
    const Value fault = ask(CLEAR_LIST);
    // Three answers are possible: null from a page that went away, an empty text where it worked,
    // and a message. Just the last one is a fault.
    if (fault.is_text() && !fault.as_text().empty())
        throw RuntimeError(fault.as_text());
}

// Takes text and list from the record of begin(). Entries of exactly this text go first, and
// beginnings are tried only if there is none: with "10" and "100" in the list, "10" means the
// first. Among several that fit, one that is selected already is preferred, then the first that
// isn't disabled. In a list for several entries, `replaces` drops the others, and without it the
// entry is added to them.
void TypedText::choose(bool replaces)
{
    // Setting an entry isn't proof that the page keeps it. The script looks again right behind the
    // change: the entry has to be selected still, or an element with its text must have been added
    // meanwhile. Only what the page does at once counts, since the script doesn't wait. An entry
    // that is selected already is left alone, unless `replaces` has others to take out beside it.
    const Value fault = ask(CHOOSE, {replaces});
    // The messages tell a missing entry from a disabled one and from one that the page put back.
    // For a secret they name neither the text nor the entry.
    if (fault.is_text() && !fault.as_text().empty())
        throw RuntimeError(fault.as_text());
}

// Compares the content of the field with the text by its meaning rather than letter by letter.
// 1250 is found in "1.250,00", and "0170 1234567" in "+49 170 1234567". If the input went on into
// further fields, their contents are joined before, so a code of four digits may stand in four
// fields. It also ends the listening that begin() started, and notes content and caret, without
// which the next begin() couldn't go on with the text.
void TypedText::check(const std::string& key)
{
    // The key is the one that followed the text, or empty. It matters for a field that is empty
    // now: without a key, the longest content seen while typing has to fit, and behind one the
    // text has to show beside the field. Behind "Enter", an empty field or one with letters passes
    // anyway. The word "left" belongs to check_when_left() and changes what is compared.
    const Value fault = ask(FAULT, {key});
    // A field for at most 4 characters that keeps "abcd" of "abcdef" ends here, with a message
    // that tells the limit. Null, from a page that has gone on by itself, is no fault: there is
    // nothing left to compare.
    if (fault.is_text() && !fault.as_text().empty())
        throw RuntimeError(fault.as_text());
}

// Selects the entry that a field with proposals still holds, so that the new text replaces it.
// "Berlin" in a field with an arrow is selected before "Hamburg"; behind "Berlin," the text is
// added, because the comma tells that more may follow. This belongs before begin(), which takes
// what isn't selected for a part of the result and would expect "Berlin" to stay. True also comes
// for an empty field, where nothing is selected.
bool TypedText::select_former_entry(const std::string& text)
{
    // False leaves the field as it was. That is also the answer where the text goes on from the
    // last one, where something is selected already, and where the page has gone away.
    return ask(SELECT_FORMER, {text}) == Value(true);
}

// To be called right before an Enter. It notes time and address, by which question() and
// check_when_left() later tell whether the page has sent something since. An Enter takes the entry
// that is marked, which may be another than the typed one: if the field holds "Berlin" while
// "Bern" is marked, the result is the place of "Berlin" in the list, to be clicked instead. No
// point means that the Enter may be pressed.
std::optional<Point> TypedText::entry()
{
    // Besides its answer, the script leaves in the record whether there is a list and which entry
    // is marked or about to be clicked. question() needs the first, and check() accepts an emptied
    // field if that entry shows beside it.
    const Value answer = ask(ENTRY);
    // Here a text needs no look whether it is empty, since the script says null where it has no
    // objection. In the search of an opened list, the letters of the text have to occur in the
    // marked entry in their order: "Berln" passes for "Berlin", while "Bonn" throws, as the Enter
    // would choose a wrong one.
    if (answer.is_text())
        throw RuntimeError(answer.as_text());
    // The place is measured after the entry was scrolled into view, so it holds until the page
    // scrolls again.
    return point_in(answer);
}

// Tells whether the field has to be left before it shows what it made of the text, and when.
// Numbers and dates can be asked at once, such as "12,50" in a field with inputmode=decimal. A
// list of proposals is asked only behind an Enter, as until then the choice is still open. That
// depends on entry(), which notes the Enter. Cells of tables and fields that are read-only give
// none.
TypedText::Question TypedText::question()
{
    // The script also notes whether the field counts as a list. FAULT reads that once the field is
    // left, so question() has to come before check_when_left().
    const Value answer = ask(QUESTION);
    // The two words are those that QUESTION ends with. An empty text and the null of a lost page
    // both become none, so that nobody tries to leave a field that is gone.
    return answer == "behind Enter" ? Question::behind_enter
           : answer == "at once"    ? Question::at_once
                                    : Question::none;
}

// Judges the field once it has lost the focus, when many fields first turn their text into a value
// or throw it away. Returns a text that is to be typed again, or an empty one. A month may stand
// there as a word: "Dec 24, 2024" holds 24.12.2024, because one missing number is allowed beside a
// word of three letters. Needs a record with a field, which LEAVE takes for granted.
std::string TypedText::check_when_left()
{
    // A script of its own, with its wait, gives the page time to react before the content is read.
    // It answers nothing of use: what it saw lies in the record.
    ask(LEAVE);
    // "left" makes the script judge what can't be known earlier: whether a list has refused its
    // text or marked the field as invalid, and whether a date was understood.
    const Value answer = ask(FAULT, {"left"});
    // Stands before the throw, so that the focus comes back after a fault too. It stands behind
    // the check, because many fields show their content in another form once they have the focus
    // again.
    ask(RETURN);
    // A map isn't a text and passes here, as it is no fault but the wish to type once more.
    if (answer.is_text() && !answer.as_text().empty())
        throw RuntimeError(answer.as_text());
    // `again` comes for a date when the field is empty or back at its former content, and no Enter
    // was noted yet. If "24.12.2024" has vanished after the field was left, it is returned to be
    // typed anew. Once entry() has noted an Enter, the same state is a fault and throws above, so
    // this doesn't go on forever.
    return answer.is_map() ? answer["again"].as_text() : "";
}

// Runs a question in the page and gives null if the page is lost meanwhile. The callers have to
// read null as "nothing to object": check() and choose() pass, is_in_list() is false, question()
// is none. Errors of another type go on to the caller.
Value TypedText::ask(const std::string& question, ValueList arguments)
{
    try {
        return session_.run_script(question, std::move(arguments));
    } catch (const WebDriverError&) { // the page goes away, as behind a code that sends itself
        // An empty Value is neither a text nor a map, so it can't be mistaken for a message. The
        // price is that a lost page looks like a field without a fault, so who needs to know of it
        // has to ask the session.
        return {};
    }
}

}
