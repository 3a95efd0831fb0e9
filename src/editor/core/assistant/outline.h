#pragma once

#include "editor/core/assistant/records.h"

namespace tarvik::editor {

// Blocks as the AI service reads them, one line for each:
//
//   2. ConditionAction (id=2, condition='total > 100', enable_execution='Enabled')
//     2.1. TruthyBlock (id=3, parent_id=2, enable_execution='Enabled')
//
struct Outline
{
    std::string text;
    PositionalIds ids;
};
Outline get_action_list_text_with_id_map(const std::vector<BlockPtr>& blocks);
std::string get_action_list_text(const std::vector<BlockPtr>& blocks); // without the numbers behind "id="

// One line for each block, without those inside it.
std::vector<std::string> serialize_actions_for_descriptions(const std::vector<BlockPtr>& blocks);

}
