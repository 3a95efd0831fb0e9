#pragma once

#include "editor/core/python/reference.h"
#include "tarvik/base/errors.h"
#include "tarvik/cloud/cloud_client.h"

namespace tarvik::editor {

// The service can't write the expression; its text says why.
TARVIK_ERROR(ExpressionInvalidException, public virtual ValueError);

// The expression that the AI service writes for a sentence, as scripts have it: `total > 100`. What the user
// sees of it comes from to_display. Waits for the service and for scripts, so it is for a thread of its own.
std::string generate_expression(CloudClient& client, const std::string& prompt, const PyRef& variables);

std::string render_expression(const cloud::Expression& expression, const PyRef& variables);

}
