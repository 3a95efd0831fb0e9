#pragma once

#include "tarvik/device/web/browser_session.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

bool is_choice(const std::string& name, const std::string& text); // which may have other capitals

// What the field with the focus shows beside its text: the choices of one for several, each with a cross that
// takes it out, or only the entries that its list has marked.
class HeldChoices
{
public:
    // Of the `same` field as the last time, which may have lost the focus.
    explicit HeldChoices(BrowserSession& session, bool same = false);

    const std::vector<std::string>& names() const { return names_; }
    bool holds(const std::string& text) const;
    std::optional<Point> cross_of(const std::string& name) const; // where to click
    bool takes_escape() const { return takes_escape_; } // a dialog around the field would close with its list

private:
    std::vector<std::string> names_;
    std::vector<std::optional<Point>> crosses_;
    bool takes_escape_ = false;
};

}
