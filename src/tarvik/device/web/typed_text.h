#pragma once

#include "tarvik/device/web/browser_session.h"

#include <optional>
#include <string>

namespace tarvik {

// For scripts: the lists and menus that lie in front of a page, as proposals do.
inline constexpr const char* LISTS_IN = R"(
    const listsIn = page => [...page.querySelectorAll('ul, ol, [role=listbox], [role=menu]')].filter(one => {
        if (one.getBoundingClientRect().height < 5 || !one.checkVisibility({visibilityProperty: true}))
            return false;
        for (let step = 0; one && step < 4; one = one.parentElement, ++step)
            if (['absolute', 'fixed'].includes(getComputedStyle(one).position))
                return true;
        return false;
    });)";

// Compares a text that is typed with what the page's field holds afterwards. A field may write it in its own
// way, as phone numbers and amounts are written, but not lose any of it.
class TypedText
{
public:
    explicit TypedText(BrowserSession& session) : session_(session) {}

    bool is_in_list(); // what has the focus, as a `<select>` or one of its entries
    void clear_list(); // chooses its empty entry, or throws a RuntimeError where it has none
    // Before a text is typed into what has the focus. Gives what to type for it: fields for dates take
    // "3.11.2026" in their own order, and those for numbers "2.895,30 €" as 2895.30. Throws a RuntimeError
    // for what can't be a number, or two. A text that `goes_on` is typed letter by letter.
    struct Form
    {
        std::string keys;
        std::optional<Point> entry = {}; // to click, in place of all keys
        bool is_list = false;            // to `choose` from behind that
        bool was_open = false;           // the list: it needs no Enter
    };
    Form begin(const std::string& text, bool secret, bool goes_on);
    // The entry of a list, if it hasn't that yet. Throws as `check` does, and then keeps the former one.
    // One of several is added to the others, or `replaces` them.
    void choose(bool replaces);
    // Throws a RuntimeError that never tells a secret. Behind a Tab or Enter the field may have changed the
    // text again.
    void check(const std::string& key = {});

    // The former entry of a drop-down list gives way to the text, if it has one.
    bool select_former_entry(const std::string& text);
    // Before an Enter: where to click for the entry that was typed, when the list of proposals below the
    // field shows it, and an Enter would choose another one, or none. Throws where an open list has no such
    // entry.
    std::optional<Point> entry();

    // Whether the field may tell only when it is left what it has taken.
    enum class Question
    {
        none,
        at_once,
        behind_enter, // which the page may still have to deal with
    };
    Question question();
    // Leaves the field for a moment, and checks it again. Gives the text where it has to be typed anew: the
    // field waits for an Enter behind it.
    std::string check_when_left();

private:
    Value ask(const std::string& question, ValueList arguments = {});

    BrowserSession& session_;
};

}
