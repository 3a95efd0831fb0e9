/*
 * Reads run states from stored values and gives them their translated texts.
 */
#include "editor/core/block/states.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/texts/translation.h"

#include <mutex>
#include <set>

namespace tarvik::editor {

ExecuteState execute_state_from(const Value& stored)
{
    if (auto* member = enum_type(ExecuteState{}).with_value(stored))
        return enum_from<ExecuteState>(member->value);
    // Shared by all callers, hence the lock. The set remembers each unknown value by its printed
    // form, so an archive with a thousand blocks in state 9 logs one warning, not a thousand.
    static std::mutex mutex;
    static std::set<std::string> warned_about;
    std::lock_guard lock(mutex);
    if (warned_about.insert(printed(stored)).second)
        get_editor_logger("ExecuteState")
            .warning("Unknown ExecuteState value " + printed(stored) + "; falling back to UNKNOWN");
    return ExecuteState::UNKNOWN;
}

std::string state_text(ExecuteState state)
{
    static constexpr std::array TEXTS{"Not executed",    "Running", "Success", "Error",
                                      "Error - skipped", "Skipped", "Stopped", "Unknown"};
    return T("ExecuteState", TEXTS[static_cast<std::size_t>(state)]).toStdString();
}

}
