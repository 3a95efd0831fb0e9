#pragma once

#include "editor/core/python/reference.h"

#include <optional>

namespace tarvik::editor {

// How an expression reaches what the AI service calls "items[0].total" of the variable "invoice":
// invoice['items'][0]['total'], or invoice.items[0].total, as its value has it. Nothing is run to find out.
// Without a value the type's name tells, if there is one.
std::string variable_path(const std::string& name, const std::string& path, std::string type = {},
                          std::optional<PyRef> value = {});
// The same for one of the variables. Waits for scripts.
std::string path_in(const PyRef& variables, const std::string& name, const std::string& path,
                    const std::string& type = {});

}
