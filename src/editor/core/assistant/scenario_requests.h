#pragma once

#include "editor/core/assistant/client.h"
#include "editor/core/assistant/tree_operations.h"

// What users want changed in a scenario that they see in words, as the AI service is asked for it. An empty
// prompt means that there is nothing to ask.
namespace tarvik::editor {

// A new block, or several, as the instruction says. The service sees the whole scenario.
OperationsRequest insertion_request(const Block& root, const InsertionPlace& place,
                                    const std::string& instruction, Surroundings surroundings);

// Blocks that do what their descriptions say now. The service sees these blocks and up to `limit` others on
// both sides of them, or all with a limit of 0.
OperationsRequest edits_request(const Block& root, const Descriptions& descriptions,
                                const Descriptions& before_edits, std::size_t limit,
                                Surroundings surroundings);

}
