#pragma once

#include "editor/core/assistant/records.h"

// How an answer names blocks; see ActionOperationsResponse.
namespace tarvik::editor {

// What stands in an id or a parent beside the id itself.
struct ReplyId
{
    std::string id;
    bool is_before = false, is_after = false; // ":id" and "id:"
    std::string branch;                       // "if", "else" or empty

    bool is_place() const { return is_before || is_after; }
};
ReplyId read_id(const std::optional<std::string>& id);
ReplyId read_parent(const std::optional<std::string>& parent); // its id is empty for the top of the scenario
std::string parent_text(const std::string& id, const ReplyId& parent); // the same branch of another one

void translate_ids(ActionOperationsResponse& answer, const PositionalIds& ids);

}
