/*
 * Looks up members of an enumeration's run-time table by value, by name or by position. The
 * finders return a pointer into the members vector or null, and position_of turns that pointer
 * into an index or throws with the list of choices.
 */
#include "tarvik/record/enumeration.h"

#include "tarvik/base/errors.h"

#include <algorithm>

namespace tarvik {

const EnumType::Member* EnumType::with_value(const Value& value) const
{
    auto found = std::ranges::find(members, value, &Member::value);
    return found == members.end() ? nullptr : &*found;
}

const EnumType::Member* EnumType::with_name(std::string_view name) const
{
    // Second names are tried first, and the name they stand for is looked up again, so it may
    // itself be a second name.
    for (const auto& [alias, meant] : aliases)
        if (alias == name)
            return with_name(meant);
    auto found = std::ranges::find(members, name, &Member::name);
    return found == members.end() ? nullptr : &*found;
}

std::string EnumType::choices() const
{
    std::string text;
    for (const Member& member : members)
        text += (text.empty() ? "" : ", ") + printed(member.value) +
                (member.value.is_text() ? "" : " (" + member.name + ")");
    return text;
}

const EnumType::Member& member_at(const EnumType& type, int position)
{
    // A negative position becomes a huge index in the cast, so at() throws for it too.
    return type.members.at(static_cast<std::size_t>(position));
}

int position_of(const EnumType& type, const Value& value)
{
    const EnumType::Member* found = type.with_value(value);
    if (!found)
        throw ValueError(printed(value) + " is not a valid " + type.name + ". Choose one of " +
                         type.choices() + ".");
    return static_cast<int>(found - type.members.data());
}

}
