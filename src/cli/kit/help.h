#pragma once

#include "cli/kit/parser.h"

namespace tarvik::cli {

// What `--help` shows. `name` is all that is typed before the options: "tarvik config login".
std::string help_text(const Command& command, const std::string& name);

// Of what is wrong with a command line, and how to learn more.
std::string usage_report(const Invocation& invocation, const UsageError& error);

// A command and all below it, for the docs. `level` is that of its title.
std::string markdown(const Command& command, const std::string& name, int level);

}
