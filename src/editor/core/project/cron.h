#pragma once

#include <string>

namespace tarvik::editor {

// Whether Python's croniter, which finds the times of a schedule, takes the expression. The window asks that
// wherever it handles scenarios, and must not wait for Python.
bool is_valid_cron(const std::string& cron);

}
