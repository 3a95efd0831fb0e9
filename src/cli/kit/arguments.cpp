#include "cli/kit/arguments.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

namespace tarvik::cli {

UsageError bad_value(const std::string& names, const std::string& reason)
{
    return UsageError("Invalid value for '" + join(split(names, ", "), "' / '") + "': " + reason);
}

const std::vector<std::string>& Arguments::of(std::string_view name) const
{
    auto found = values.find(name);
    if (found == values.end())
        throw std::logic_error("The command has no option '" + std::string(name) + "'.");
    return found->second;
}

bool Arguments::has(std::string_view name) const
{
    return !of(name).empty();
}

bool Arguments::flag(std::string_view name) const
{
    return has(name);
}

std::string Arguments::text(std::string_view name) const
{
    const auto& given = of(name);
    return given.empty() ? "" : given.back();
}

std::filesystem::path Arguments::path(std::string_view name) const
{
    return text(name);
}

std::optional<int> Arguments::integer(std::string_view name) const
{
    return has(name) ? number_from<int>(text(name)) : std::nullopt;
}

std::vector<std::string> Arguments::texts(std::string_view name) const
{
    return of(name);
}

std::vector<std::filesystem::path> Arguments::paths(std::string_view name) const
{
    const auto& given = of(name);
    return {given.begin(), given.end()};
}

}
