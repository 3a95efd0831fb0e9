#pragma once

#include "tarvik/logging/logger.h"

#include <string>

namespace tarvik::editor {

// The editor's own diagnostic log: get_editor_logger("vault") is "tarvik_editor.vault".
inline Logger& get_editor_logger(const std::string& part = {})
{
    return logger_named(part.empty() ? "tarvik_editor" : "tarvik_editor." + part);
}

}
