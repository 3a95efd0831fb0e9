/*
 * Gives C++ enumerations two ways to combine their members: as bits in one integer, and as an
 * ordered chain. The flag macro makes an enum and its run-time table from one list, and the
 * CumulativeFlag concept finds that table through flag_type, which opens the operators and
 * conversions to the enum. CumulativeEnum stores enumerators of an ordinary enumeration and turns
 * them into positions when it needs the untemplated functions for printing. Those functions work
 * on EnumType alone, and the templates add the C++ type around them.
 */
#pragma once

#include "tarvik/record/enumeration.h"

#include <bit>
#include <initializer_list>
#include <string>
#include <vector>

namespace tarvik {

// Two kinds of enumeration whose members scripts combine by naming one after the other:
// `FindMethod.EQUAL.EXCLUSIVE`, `BaseKey.LEFT_CONTROL.KEY_C`.

// 1. Options that are on or off. Here: FindMethod::EQUAL | FindMethod::EXCLUSIVE.
//
//   #define TARVIK_EDGES(X) X(LEFT, 1) X(RIGHT, 2) X(BOTH, LEFT | RIGHT)
//   TARVIK_CUMULATIVE_FLAG(Edge, TARVIK_EDGES)
//
#define TARVIK_FLAG(Name, bits) Name = bits,
// Name is the member here, so the enum itself is reached through the alias Self that flag_type
// declares. The cast is needed because a scoped enum does not convert to an integer by itself.
#define TARVIK_FLAG_MEMBER(Name, bits) ::tarvik::enum_member(#Name, static_cast<int>(Self::Name)),
// LIST is expanded twice, once for the enumerators and once for the table rows, so the two cannot
// drift apart. Unlike with TARVIK_ENUMERATION, an enumerator is its bits and not its position in
// the table.
#define TARVIK_CUMULATIVE_FLAG(Name, LIST)                                                                   \
    enum class Name                                                                                          \
    {                                                                                                        \
        LIST(TARVIK_FLAG)                                                                                    \
    };                                                                                                       \
    TARVIK_ONE_TABLE inline const ::tarvik::EnumType& flag_type(Name)                                        \
    {                                                                                                        \
        using Self = Name;                                                                                   \
        static const ::tarvik::EnumType type{#Name, {LIST(TARVIK_FLAG_MEMBER)}};                             \
        return type;                                                                                         \
    }

// Requires a flag_type overload, which keeps the operators below away from other enums.
template <class F>
concept CumulativeFlag = std::is_enum_v<F> && requires(F flags)
{
    {
        flag_type(flags)
        } -> std::same_as<const EnumType&>;
};

int all_flags(const EnumType& type);
int flags_from(const EnumType& type, const Value& value); // throws ValueError for bits that no member has
std::string flags_text(const EnumType& type, int flags);

template <CumulativeFlag F>
constexpr F operator|(F a, F b)
{
    return static_cast<F>(static_cast<int>(a) | static_cast<int>(b));
}

template <CumulativeFlag F>
constexpr F operator&(F a, F b)
{
    return static_cast<F>(static_cast<int>(a) & static_cast<int>(b));
}

template <CumulativeFlag F>
constexpr F operator^(F a, F b)
{
    return static_cast<F>(static_cast<int>(a) ^ static_cast<int>(b));
}

// The complement stays within the declared bits, so flags_from accepts the result: with LEFT 1,
// RIGHT 2 and BOTH 3, ~LEFT is 3 & ~1 = 2, which is RIGHT. It reads the run-time table and so is
// not constexpr like the other operators.
template <CumulativeFlag F>
F operator~(F flags)
{
    return static_cast<F>(all_flags(flag_type(flags)) & ~static_cast<int>(flags));
}

template <CumulativeFlag F>
constexpr F& operator|=(F& a, F b)
{
    return a = a | b;
}

// Counts bits, not names: BOTH with the value 3 counts as 2.
template <CumulativeFlag F>
constexpr int flag_count(F flags)
{
    return std::popcount(static_cast<unsigned>(flags));
}

// All the bits asked for must be set: has(LEFT, BOTH) is false, since 1 & 3 is 1 and not 3. Asking
// for no bits gives true.
template <CumulativeFlag F>
constexpr bool has(F flags, F all_of_these)
{
    return (flags & all_of_these) == all_of_these;
}

// The options one by one, lowest bit first; never a named combination.
template <CumulativeFlag F>
std::vector<F> single_flags(F flags)
{
    std::vector<F> single;
    // rest & -rest isolates the lowest set bit, and rest & (rest - 1) clears it. For 6 this yields
    // 2, then 4, and stops at 0. The unsigned type keeps the negation well defined.
    for (auto rest = static_cast<unsigned>(flags); rest != 0; rest &= rest - 1)
        single.push_back(static_cast<F>(rest & -rest));
    return single;
}

template <CumulativeFlag F>
F flags_from(const Value& value)
{
    // F{} only selects the flag_type overload; its value is not used.
    return static_cast<F>(flags_from(flag_type(F{}), value));
}

template <CumulativeFlag F>
std::string printed(F flags)
{
    return flags_text(flag_type(flags), static_cast<int>(flags));
}

// 2. Members in an order, repeats included. Here: BaseKey::LEFT_CONTROL + BaseKey::KEY_C.
using Positions = std::vector<int>;
Positions chain_from_value(const EnumType& type, const Value& value);
Positions chain_from_names(const EnumType& type, const std::vector<std::string>& names);
std::string chain_text(const EnumType& type, const Positions& chain);
std::string chain_details(const EnumType& type, const Positions& chain);

// A sequence in which order and repeats count, so A + B differs from B + A. An enumerator must
// equal its position in the table, as TARVIK_ENUMERATION makes it, because of() and positions()
// convert by a plain cast.
template <Enumeration E>
class CumulativeEnum
{
public:
    CumulativeEnum() = default;
    CumulativeEnum(E member) : members_{member} {}
    CumulativeEnum(std::initializer_list<E> members) : members_(members) {}

    // A member's value, or a list of values that may hold further lists. Throws ValueError for others.
    static CumulativeEnum from_value(const Value& value) { return of(chain_from_value(type(), value)); }
    // How a chain travels to other processes and into files.
    static CumulativeEnum from_names(const std::vector<std::string>& names)
    {
        return of(chain_from_names(type(), names));
    }
    std::vector<std::string> names() const
    {
        std::vector<std::string> names;
        for (E member : members_)
            names.push_back(member_name(member));
        return names;
    }

    auto begin() const { return members_.begin(); }
    auto end() const { return members_.end(); }
    std::size_t size() const { return members_.size(); }
    // Throws std::out_of_range for an index past the end.
    E operator[](std::size_t index) const { return members_.at(index); }

    CumulativeEnum& operator+=(const CumulativeEnum& next)
    {
        members_.insert(members_.end(), next.members_.begin(), next.members_.end());
        return *this;
    }
    // The left operand is taken as a copy, so neither chain given to + is changed.
    friend CumulativeEnum operator+(CumulativeEnum first, const CumulativeEnum& next)
    {
        return first += next;
    }
    bool operator==(const CumulativeEnum&) const = default;

    std::string text() const { return chain_text(type(), positions()); }       // BaseKey.LEFT_CONTROL.KEY_C
    std::string details() const { return chain_details(type(), positions()); } // with the values, for logs

private:
    static const EnumType& type() { return enum_type(E{}); }
    // The cast is unchecked, so the positions must be places in this enum's own table, as
    // chain_from_value and chain_from_names return them.
    static CumulativeEnum of(const Positions& positions)
    {
        CumulativeEnum chain;
        for (int position : positions)
            chain.members_.push_back(static_cast<E>(position));
        return chain;
    }
    Positions positions() const
    {
        Positions positions;
        for (E member : members_)
            positions.push_back(static_cast<int>(member));
        return positions;
    }

    std::vector<E> members_;
};

template <Enumeration E>
std::string printed(const CumulativeEnum<E>& chain)
{
    return chain.text();
}

}

// Equal chains have equal texts and therefore equal hashes, as unordered containers require.
template <tarvik::Enumeration E>
struct std::hash<tarvik::CumulativeEnum<E>>
{
    std::size_t operator()(const tarvik::CumulativeEnum<E>& chain) const
    {
        return std::hash<std::string>()(chain.text());
    }
};
