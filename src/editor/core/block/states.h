/*
 * Defines two unrelated states of a block: ExecuteState tells how its run went, and EnableState
 * tells when it is to run at all. The first is read from stored numbers through
 * execute_state_from, and the second has texts as its values.
 */
#pragma once

#include "tarvik/record/enumeration.h"

namespace tarvik::editor {

// What became of a block in a run; archives hold the numbers.
#define EDITOR_EXECUTE_STATES(X)                                                                             \
    X(NOT_EXECUTED, 0)                                                                                       \
    X(RUNNING, 1)                                                                                            \
    X(SUCCESS, 2)                                                                                            \
    X(ERROR, 3)                                                                                              \
    X(WARNING, 4) /* failed, and the run went on */                                                          \
    X(SKIPPED, 5)                                                                                            \
    X(STOPPED, 6)                                                                                            \
    X(UNKNOWN, -1) /* another version's */
// Archives refer to these numbers, so a state keeps its number for good, and a new one takes a
// number that is not in use. WARNING is what users see as "Error - skipped", which is not the same
// as SKIPPED.
TARVIK_ENUMERATION(ExecuteState, EDITOR_EXECUTE_STATES)

ExecuteState execute_state_from(const Value& stored); // UNKNOWN for what it does not know, with a warning
std::string state_text(ExecuteState state);

// When a block runs.
#define EDITOR_ENABLE_STATES(X)                                                                              \
    X(ENABLED, "Enabled")                                                                                    \
    X(DISABLED, "Disabled")                                                                                  \
    X(ENABLED_TEST, "Enabled (Test)")                                                                        \
    X(ENABLED_PROD, "Enabled (Prod)")                                                                        \
    X(RUN_ALWAYS, "Run Always")                                                                              \
    X(RUN_ON_FAILURE, "Run on Failure")
// The texts are the values of the members, so rewording one changes the value and not just what is
// shown.
TARVIK_TEXT_ENUMERATION(EnableState, EDITOR_ENABLE_STATES)

}
