#pragma once

#include <QString>

#include <exception>

namespace tarvik::editor {

// Why the AI service gave no answer, and the way out, for users who know nothing of addresses and status
// codes. Those are told to the log, as an error if anybody asked for what failed.
QString failure_text(std::exception_ptr failure, bool is_wanted = true);

}
