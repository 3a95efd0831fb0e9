#pragma once

#include "cli/kit/parser.h"

#include <map>

// The commands of a group stand in a module, libtarvik_cli_<group>.so, which the tool opens when one of them
// is called: help and mistyped options load nothing of the runtime.
namespace tarvik::cli {

// By all that was typed before the options, such as "config login". What they throw ends the tool with its
// text.
using Handlers = std::map<std::string, void (*)(const Arguments&)>;

int run(const Handlers& handlers, const Invocation& invocation); // the exit status

inline constexpr const char* MODULE_ENTRY = "tarvik_run_command";
using ModuleEntry = int (*)(const Invocation&);

}

#define TARVIK_COMMANDS(...)                                                                                 \
    extern "C" int tarvik_run_command(const tarvik::cli::Invocation& invocation)                             \
    {                                                                                                        \
        return tarvik::cli::run({__VA_ARGS__}, invocation);                                                  \
    }
