#pragma once

#include "tarvik/device/web/browser_session.h"

#include <string>

namespace tarvik {

// Compares a text that is typed with what the page's field holds afterwards. A field may write it in its own
// way, as phone numbers and amounts are written, but not lose any of it.
class TypedText
{
public:
    explicit TypedText(BrowserSession& session) : session_(session) {}

    // Before a text is typed into what has the focus. Gives what to type in its place, if anything: fields
    // for dates take "3.11.2026" in their own order, and those for numbers "2.895,30 €" as 2895.30. Throws a
    // RuntimeError for what can't be a number, or two. A text that `goes_on` is typed letter by letter.
    std::string begin(const std::string& text, bool secret, bool goes_on);
    // Throws a RuntimeError that never tells a secret. Behind a Tab or Enter the field may have changed the
    // text again.
    void check(const std::string& key = {});

private:
    BrowserSession& session_;
};

}
