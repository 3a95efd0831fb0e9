/*
 * Checks a parameter's own marks, then the fields of its type, then its choices, and stops at the
 * first advanced one.
 */
#include "editor/core/values/advanced_options.h"

#include "editor/core/values/parameter_value.h"

#include <algorithm>
#include <set>

namespace tarvik::editor {

namespace {

// Search objects hold search objects: `seen` ends the circle.
bool has_advanced(const Parameter& parameter, std::set<const ValueType*>& seen)
{
    auto inner = [&](const Parameter& one) { return has_advanced(one, seen); };
    if (parameter.group == ADVANCED_OPTIONS || parameter.is_advanced)
        return true;
    // insert tells whether the type is new to the search, so its fields are walked once even where
    // a type contains itself.
    if (parameter.type && seen.insert(parameter.type).second &&
        std::ranges::any_of(parameter.type->fields(), inner))
        return true;
    return std::ranges::any_of(parameter.choices, inner);
}

}

bool has_advanced_options(const Parameter& parameter)
{
    std::set<const ValueType*> seen;
    return has_advanced(parameter, seen);
}

}
