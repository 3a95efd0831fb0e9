#pragma once

#include "tarvik/device/web/browser_session.h"

#include <optional>
#include <string>

namespace tarvik {

// The drop-down list of a component library, whose field takes no text. Letters lead to an entry in some of
// them, and an Enter takes whichever is marked, also one that nobody typed: so the entry is clicked.
class DrawnList
{
public:
    explicit DrawnList(BrowserSession& session) : session_(session) {}

    bool has_focus();
    // Where its entry with that text lies, once it stands still; nothing where only letters lead to it.
    // Throws a RuntimeError when there is none.
    struct Entry
    {
        std::optional<Point> place;
        bool is_chosen = false; // already: a click would take it back
    };
    Entry entry(const std::string& text, bool secret);

    // What the last click has opened, and whether its field closes it again.
    struct Opened
    {
        bool is_open = false;
        std::optional<Point> field;
        bool is_in_dialog = false;
    };
    Opened opened();

private:
    BrowserSession& session_;
};

}
