/*
 * Parses the command line, answers help and version by itself and leaves any other command to a
 * shared library that is loaded on demand. run_tool turns the outcome into an exit status, and
 * main corrects that status if the output could not be written.
 */
#include "cli/kit/console.h"
#include "cli/kit/help.h"
#include "cli/kit/module.h"
#include "cli/program/commands.h"
#include "tarvik/base/text.h"
#include "tarvik/base/version.h"

#include <dlfcn.h>
#include <iostream>

namespace tarvik::cli {

namespace {

int run_in_module(const Invocation& invocation)
{
    // The first word of the command picks the library: test-connection leads to
    // libtarvik_cli_test_connection.so.
    const std::string library =
        "libtarvik_cli_" + replace_all(invocation.path.front(), "-", "_") + ".so"; // found by the run path
    // RTLD_NOW makes a missing symbol fail here and not in the middle of a command. The library is
    // never closed, so it stays loaded until the program ends.
    void* module = dlopen(library.c_str(), RTLD_NOW | RTLD_LOCAL);
    void* entry = module ? dlsym(module, MODULE_ENTRY) : nullptr;
    if (!entry) {
        print_error(std::string("This command cannot be loaded; reinstall tarvik. ") + dlerror());
        return 1;
    }
    return reinterpret_cast<ModuleEntry>(entry)(invocation);
}

int run_tool(const std::vector<std::string>& words)
{
    // Declared outside the try block, because the usage report needs what was parsed before the
    // error.
    Invocation invocation;
    try {
        parse(root_command(), words, invocation);
    } catch (const UsageError& error) {
        std::cerr << usage_report(invocation, error);
        return 2;
    } catch (const Aborted& aborted) {
        std::cerr << aborted.what() << std::endl;
        return 1;
    }
    if (invocation.wants_help) {
        // For the tool itself the name is empty, and trim removes the blank left behind.
        std::cout << help_text(*invocation.command, trim("tarvik " + invocation.name()));
        return 0;
    }
    if (invocation.name() == "version") {
        print(VERSION);
        return 0;
    }
    return run_in_module(invocation);
}

}

}

int main(int count, char** words)
{
    using namespace tarvik::cli;
    const int status = run_tool({words + 1, words + count});
    if (is_output_whole())
        return status;
    print_error("The standard output cannot be written, so what was printed is incomplete.");
    // A failure keeps its own status, such as 2 for wrong usage; a success becomes 1.
    return status ? status : 1;
}
