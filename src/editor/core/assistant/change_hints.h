#pragma once

#include "editor/core/assistant/view_text.h"

#include <optional>

// What the user changed in a text of the scenario, told to the AI service in a few lines:
//
//   Requested changes:
//   - UPDATE id=2: changed to "Type the number and press Enter"
//   - INSERT new action after_id=2: "Print the invoice"
//
// The numbers are those of the outline that travels with them; see operations_request.
namespace tarvik::editor {

// Empty when nothing has changed that the service could carry out. Without blocks it is the text itself.
std::string build_llm_prompt(const std::vector<BlockPtr>& context, const ViewText& before,
                             const QStringList& after);

using BlockNumbers = std::map<std::string, std::string>; // in the outline, by the ids of the blocks
QStringList detect_change_hints(const ViewText& before, const QStringList& after,
                                const BlockNumbers& numbers);

// What a line says of its block; nothing for blank lines and details.
std::optional<QString> extract_bullet_label(const QString& line);

}
