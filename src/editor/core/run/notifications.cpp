/*
 * Hands the variables of a run to Python functions and turns their results into C++ structs, so
 * that picking out the messages and laying out the report both happen in Python.
 */
#include "editor/core/run/notifications.h"

namespace tarvik::editor {

namespace {

PyRef function(const char* name)
{
    return PyRef::imported("tarvik_editor.notifications", name);
}

}

std::vector<Notification> notifications_in(const PyRef& variables)
{
    std::vector<Notification> found;
    const Value all = function("as_data").call({variables}).value();
    for (const Value& one : all.as_list()) {
        auto text = [&](const char* name) { return one[name].as_text(); };
        found.push_back(
            {text("message"), text("msg_type"), text("block_id"), text("section_title"), text("title")});
    }
    return found;
}

RenderedReport render_report(const std::string& title, const PyRef& variables, const std::string& failure)
{
    // An empty failure becomes an empty list, since a list with an empty text would still hold one
    // failure.
    const Value failures = failure.empty() ? ValueList() : ValueList{failure};
    const Value rendered = function("render").call({Value(title), variables, failures}).value();
    return {rendered["html"].as_text(), rendered["plain_text"].as_text()};
}

}
