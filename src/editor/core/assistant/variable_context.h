#pragma once

#include "editor/core/assistant/records.h"
#include "editor/core/python/reference.h"

// Both may wait for a script that runs, so they are for other threads than that of the window.
namespace tarvik::editor {

enum class VaultEntries
{
    BY_NAME, // so that blocks can use them
    LEFT_OUT,
};
// The variables that the AI service may know.
Mapping<cloud::Variable> convert_variables(const PyRef& variables, VaultEntries entries);

// Writes the paths of an answer as expressions, which depends on the values that the variables have, and
// keeps their names with it.
void translate_paths(ActionOperationsResponse& answer, const PyRef& variables);

}
