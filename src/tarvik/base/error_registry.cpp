/*
 * Keeps one process-wide list of error types, so that an error can be matched to its entry and a
 * name turned back into a throw. The first call of registry() fills in the standard errors and the
 * runtime's own, and add() appends more. Lookups work on a snapshot of pointers: by name from the
 * front, by type from the back.
 */
#include "tarvik/base/error_registry.h"

#include "tarvik/base/exceptions.h"

#include <list>
#include <mutex>
#include <ranges>

namespace tarvik {

namespace {

struct Registry
{
    std::mutex mutex;
    std::list<ErrorType> types; // stay where they are

    // Other topics add theirs while the library loads, in any order, but always after these.
    Registry()
    {
#define TARVIK_ADD(Name) add(error_registry::entries<Name>());
        TARVIK_STANDARD_ERRORS(TARVIK_ADD)
#undef TARVIK_ADD
        add(error_registry::entries<TarvikException, ScreenNotStableError, ImageError, ReconnectingError,
                                    ClipboardException, StepWarningException, ImageNotSetError, PDFError,
                                    PDFSyntaxError, PDFTextExtractionError, PDFIndexPageError,
                                    PDFTimeoutError, PDFEncryptionError, ChildProcessNotAliveError,
                                    ChildProcessConnectionError, ChildProcessRunnerError>());
    }

    void add(std::vector<ErrorType> more)
    {
        // The constructor comes through here too, so no caller may already hold the mutex.
        std::lock_guard lock(mutex);
        types.insert(types.end(), more.begin(), more.end());
    }
};

Registry& registry()
{
    static auto* registry = new Registry; // errors are translated until the process ends
    return *registry;
}

}

void error_registry::add(std::vector<ErrorType> types)
{
    registry().add(std::move(types));
}

std::vector<const ErrorType*> error_types()
{
    // The pointers stay valid after the lock is gone, because a list never moves its elements and
    // none is removed.
    std::lock_guard lock(registry().mutex);
    std::vector<const ErrorType*> types;
    for (const ErrorType& type : registry().types)
        types.push_back(&type);
    return types;
}

const ErrorType* error_type_named(std::string_view name)
{
    for (const ErrorType* type : error_types())
        if (type->name == name)
            return type;
    return nullptr;
}

const ErrorType& error_type_of(const std::exception& error)
{
    // Bases stand before derived types, so the backward search meets the most special match first:
    // a PDFIndexPageError also matches PDFError and IndexError, but its own entry comes up before
    // them.
    for (const ErrorType* type : error_types() | std::views::reverse)
        if (type->matches(error))
            return *type;
    return *error_type_named("RuntimeError");
}

void raise_error(std::string_view name, const std::string& message)
{
    // Both branches behind raise throw, so the line below is reached only for an unknown name:
    // "Foo" with "bar" gives "Foo: bar".
    if (const ErrorType* type = error_type_named(name))
        type->raise(message);
    throw RuntimeError(std::string(name) + ": " + message);
}

}
