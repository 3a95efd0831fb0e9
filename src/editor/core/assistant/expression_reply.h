#pragma once

#include "editor/core/python/reference.h"
#include "tarvik/cloud/cloud_client.h"

namespace tarvik::editor {

// The expression that the AI service writes for a sentence, as scripts have it: `total > 100`. What the user
// sees of it comes from to_display. Blocks, so it is for a thread of its own.
std::string generate_expression(CloudClient& client, const std::string& prompt, const PyRef& variables);

}
