#pragma once

#include "cli/kit/arguments.h"
#include "cli/kit/command.h"

namespace tarvik::cli {

struct Invocation
{
    std::vector<std::string> path; // "config", "login"
    const Command* command = nullptr;
    bool wants_help = false; // also for a group without a command
    Arguments arguments;

    std::string name() const; // "config login"
};

// Where the user is, also when what follows is wrong: fills `invocation` as far as it gets. Throws
// UsageError.
void parse(const Command& root, const std::vector<std::string>& words, Invocation& invocation);

}
