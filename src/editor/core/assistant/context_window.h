#pragma once

#include "editor/core/assistant/view_text.h"

namespace tarvik::editor {

// What of a scenario the AI service needs to carry out an edit of its text: up to `limit` blocks on both
// sides of it, with those that they stand in. Copies under the same ids, or the blocks themselves when all
// are needed, as for edits all over the text. With a limit of 0 all are.
std::vector<BlockPtr> resolve_context_scope(const std::vector<BlockPtr>& blocks, std::size_t limit,
                                            const ViewText& before, const QStringList& after);

}
