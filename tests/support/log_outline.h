#pragma once

#include "editor/core/run_log/log_tree.h"
#include "tarvik/base/text.h"

// The tree of a run's log in one line, with the beginnings of the messages: loop([0 click(clicked)] [1
// click()])
inline std::string outline(const tarvik::editor::LogRecordNode& node)
{
    using namespace tarvik::editor;
    std::vector<std::string> parts;
    if (node.type == LogNodeType::ITERATION)
        parts.push_back(printed(node.idx));
    for (const auto& child : node.children)
        parts.push_back(std::holds_alternative<LogMsg>(child)
                            ? tarvik::split(std::get<LogMsg>(child).msg, ":").front()
                            : outline(*std::get<1>(child)));
    const std::string inside = tarvik::join(parts, " ");
    return node.type == LogNodeType::ROOT     ? inside
           : node.type == LogNodeType::ACTION ? node.idx.as_text() + "(" + inside + ")"
                                              : "[" + inside + "]";
}
