#include "tarvik/constants/ui.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"

namespace tarvik {

bool is_valid(FindMethod method)
{
    using enum FindMethod;
    if (has(method, CASE_INSENSITIVE))
        warn_deprecated(
            "Flag CASE_INSENSITIVE is deprecated and will be removed in future version. Every text is "
            "taken as case insensitive by default. In case of case-sensitive search use CASE_SENSITIVE "
            "flag.");

    int refinements_of_dynamic = has(method, DYNAMIC) ? flag_count(method & (EQUAL | SIMILAR)) : 0;
    int comparisons = flag_count(method & (EQUAL | SUBSTRING | SIMILAR | REGEX | AUTO | DYNAMIC));
    int scopes = flag_count(method & (EXCLUSIVE | GLOBAL));
    return refinements_of_dynamic <= 1 && comparisons - refinements_of_dynamic == 1 && scopes <= 1;
}

bool is_valid(BoundaryType type, bool raise_exception)
{
    using enum BoundaryType;
    static constexpr std::pair<BoundaryType, BoundaryType> INCOMPATIBLE[] = {
        {LEFT_EDGE, EXCLUDE_FIRST_WIDTH},
        {TOP_EDGE, EXCLUDE_FIRST_HEIGHT},
        {RIGHT_EDGE, EXCLUDE_SECOND_WIDTH},
        {BOTTOM_EDGE, EXCLUDE_SECOND_HEIGHT},
    };
    for (auto [edge, exclusion] : INCOMPATIBLE) {
        if (!has(type, edge | exclusion))
            continue;
        if (raise_exception)
            throw ValueError("Flags " + printed(edge) + ", " + printed(exclusion) +
                             " are not compatible with each other");
        return false;
    }
    return true;
}

BoundaryType deprecated_working_area_method(std::string_view member)
{
    warn_deprecated(
        "Variable 'tarvik.working_area_method' is deprecated and will be removed in future version. "
        "Please use instead 'tarvik.boundary_type' variable.");
    const auto* found = flag_type(BoundaryType{}).with_name(member);
    if (!found)
        throw AttributeError("BoundaryType has no member " + printed(member));
    return flags_from<BoundaryType>(found->value);
}

}
