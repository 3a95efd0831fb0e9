#pragma once

#include "tarvik/device/web/browser_session.h"

#include <optional>

namespace tarvik {

// Asks the page who would get a text, before the first letter. All throw a RuntimeError where nobody would,
// or somebody else than was clicked.
class TextFocus
{
public:
    explicit TextFocus(BrowserSession& session) : session_(session) {}

    // Recognition may take an icon or a unit beside a field for a part of it, and a click there leads
    // nowhere.
    std::optional<Point> field_beside_click();
    // In a field that shows several choices, each with a cross that takes it out; else the point itself.
    Point place_beside_choices(Point point, const Area& field);
    // Gives the focus to a list that always shows its entries, if one is there.
    bool enter_shown_list(Point point);
    void check_target(Point point); // before the click: a link would lead away
    void check_click();             // behind one that shall lead to a text, see PressedElement
    // Who would get a text: a field, or an element that takes keys by a script of its own, as the cells of
    // many tables do, and games. Whether such a script cares for a text shows only with the first keys: they
    // change something at once, or nothing at all.
    enum class Taker
    {
        field,
        hidden_field, // for the keys of something that the page draws
        list,         // whose entries the letters lead to
        picture,      // it may be drawn by the page
        unknown,
    };
    Taker check(const std::string& text = {}); // what has the focus
    bool has_taken_key();
    void check_taken(const std::string& text); // the first keys: they may have led into another field
    void check_entry(const std::string& text, bool secret); // of a list, behind its letters

    // Behind the text of the field, which may be longer than what it shows. Tells whether that takes a key.
    bool go_to_end(bool is_number);
    // Around an Enter. What has the focus:
    enum class Line
    {
        one,     // a field of one line, or a list of proposals below it
        several, // a field of several lines
        other,
    };
    // Where the text goes on, a form isn't sent unless it `may_send`. Without that, only looks what there is.
    Line begin_line(bool goes_on, std::optional<bool> may_send);
    // In a field of several lines. Editors go on with a list or an indentation; that is selected then.
    bool has_begun_line_by_itself();
    // In one of one line: why the rest of the text can't go on there, see `line_break`.
    std::string fault_of_enter();

private:
    Value ask(const std::string& question, ValueList arguments = {});

    BrowserSession& session_;
    Value line_; // what is known of the field, also behind another page
};

}
