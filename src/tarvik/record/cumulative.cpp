/*
 * Works on enumerations known only by their run-time table and handles two combined forms: sets of
 * bits and ordered chains. Flags are checked against the mask of all members and printed with
 * member names. Chains are lists of positions in the member table, built from values or from names
 * and turned back into text through member_at.
 */
#include "tarvik/record/cumulative.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

namespace tarvik {

int all_flags(const EnumType& type)
{
    int all = 0;
    for (const auto& member : type.members)
        all |= static_cast<int>(member.value.as_integer());
    return all;
}

int flags_from(const EnumType& type, const Value& value)
{
    // Zero passes, as it sets no foreign bit. With members 1, 2 and 3 the mask is 3, so 4 is
    // refused because 4 & ~3 is 4.
    if (!value.is(Value::Kind::integer) || (value.as_integer() & ~std::int64_t(all_flags(type))) != 0)
        throw ValueError(printed(value) + " is not a valid " + type.name);
    return static_cast<int>(value.as_integer());
}

std::string flags_text(const EnumType& type, int flags)
{
    // An exact match comes first, so 3 is printed as BOTH where LEFT is 1, RIGHT 2 and BOTH 3;
    // otherwise the single-bit members are joined.
    if (const auto* named = type.with_value(flags))
        return type.name + "." + named->name;
    std::vector<std::string> names;
    for (const auto& member : type.members) {
        auto bits = static_cast<unsigned>(member.value.as_integer());
        if (std::has_single_bit(bits) && (static_cast<unsigned>(flags) & bits) != 0)
            names.push_back(member.name);
    }
    return names.empty() ? type.name + "(0)" : type.name + "." + join(names, "|");
}

Positions chain_from_value(const EnumType& type, const Value& value)
{
    if (!value.is_list())
        return {position_of(type, value)};
    Positions chain;
    // Nested lists are flattened depth first, so [a, [b, c]] gives a, b, c, and an empty list adds
    // nothing.
    for (const Value& element : value.as_list()) {
        Positions part = chain_from_value(type, element);
        chain.insert(chain.end(), part.begin(), part.end());
    }
    return chain;
}

Positions chain_from_names(const EnumType& type, const std::vector<std::string>& names)
{
    Positions chain;
    for (const std::string& name : names) {
        const auto* member = type.with_name(name);
        if (!member)
            throw ValueError(type.name + " has no member " + printed(name));
        chain.push_back(static_cast<int>(member - type.members.data()));
    }
    return chain;
}

std::string chain_text(const EnumType& type, const Positions& chain)
{
    std::string text = type.name;
    for (int position : chain)
        text += "." + member_at(type, position).name;
    return text;
}

std::string chain_details(const EnumType& type, const Positions& chain)
{
    std::vector<std::string> values;
    for (int position : chain)
        values.push_back(printed(member_at(type, position).value));
    return "<" + chain_text(type, chain) + ": " + join(values, ".") + ">";
}

}
