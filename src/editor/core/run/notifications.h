#pragma once

#include "editor/core/python/reference.h"

namespace tarvik::editor {

// A message for the report of a run.
struct Notification
{
    std::string message, type; // "info"
    std::string block_id;      // messages with the same one stand together
    std::string section_title, title;

    bool operator==(const Notification&) const = default;
};

// Those that the variables of a run hold.
std::vector<Notification> notifications_in(const PyRef& variables);

struct RenderedReport
{
    std::string html, plain_text;
};
// The failure of the run, where it has one, is an error of its report.
RenderedReport render_report(const std::string& title, const PyRef& variables, const std::string& failure);

}
