/*
 * Calls the handler filed under the full name of the invocation, and turns what it throws into a
 * message and an exit status.
 */
#include "cli/kit/module.h"

#include "cli/kit/console.h"
#include "cli/kit/help.h"
#include "tarvik/base/errors.h"

#include <filesystem>
#include <iostream>

namespace tarvik::cli {

int run(const Handlers& handlers, const Invocation& invocation)
{
    enum Status
    {
        DONE = 0,
        FAILED = 1,
        WRONG_USE = 2
    };
    try {
        // A name missing from the table makes at() throw std::out_of_range, which ends below with
        // status 1.
        handlers.at(invocation.name())(invocation.arguments);
        return DONE;
    } catch (const UsageError& error) {
        std::cerr << usage_report(invocation, error);
        return WRONG_USE;
    } catch (const Aborted& aborted) {
        std::cerr << aborted.what() << std::endl;
    } catch (const std::filesystem::filesystem_error& error) {
        // Stays empty where the failed operation had one path only.
        const std::filesystem::path& other = error.path2(); // where a copy should go
        print_error("'" + error.path1().string() + (other.empty() ? "" : "' to '" + other.string()) +
                    "': " + error.code().message());
    } catch (const std::exception& error) {
        print_error(error.what());
    }
    return FAILED;
}

}
