/*
 * Looks up operations by name in the lists that services offer and runs them. Lists are searched
 * in the order given, so an earlier service hides a later one's operation of the same name.
 */
#include "tarvik/device/operation.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

const Operation* find_operation(const std::vector<Operation>& operations, std::string_view name)
{
    auto found = std::ranges::find(operations, name, &Operation::name);
    // Points into the caller's list and holds only while that list is unchanged.
    return found == operations.end() ? nullptr : &*found;
}

std::optional<Value> find_and_run(const std::vector<OfferedService>& services, std::string_view name,
                                  const ValueList& arguments)
{
    for (const auto& [service, operations] : services)
        if (const Operation* operation = find_operation(operations, name))
            return operation->run(service, arguments);
    return std::nullopt;
}

Value run_operation(const std::vector<OfferedService>& services, std::string_view name,
                    const ValueList& arguments)
{
    // Tests whether an operation was found, not what it returned: a void one gives an empty Value,
    // which still counts.
    if (auto result = find_and_run(services, name, arguments))
        return *std::move(result);
    throw AttributeError(fmt::format("Method `{}` was not found.", name));
}

void operations::check_count(const ValueList& arguments, std::size_t expected)
{
    // `call` relies on this before it indexes the arguments by parameter position.
    if (arguments.size() != expected)
        throw TypeError(fmt::format("The operation takes {} arguments, not {}.", expected, arguments.size()));
}

}
