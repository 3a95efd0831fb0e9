#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace tarvik {

// What is known of an enumeration at run time: files, messages, Python and the editor read it from here.
struct EnumType
{
    struct Member
    {
        std::string name;
        Value value; // what files and scripts hold; the C++ enumerator is the member's position
    };

    std::string name;
    std::vector<Member> members;
    bool is_text = false; // scripts may use a member wherever they use its text, and compare the two
    std::vector<std::pair<std::string, std::string>> aliases = {}; // second names, with the member's own
    const Member* with_value(const Value& value) const;
    const Member* with_name(std::string_view name) const;
    std::string choices() const; // 'stable', 'latest'
};

// One list makes the enumeration and its table. A member without a value has its name as value.
//
//   #define TARVIK_MODELS(X) X(STABLE, "stable") X(LATEST, "latest")
//   TARVIK_ENUMERATION(Model, TARVIK_MODELS)
//
// The table is known by its address, so that libraries which hide their names share it too.
#define TARVIK_ONE_TABLE [[gnu::visibility("default")]]
#define TARVIK_ENUMERATOR(Name, ...) Name,
#define TARVIK_ENUM_MEMBER(Name, ...) ::tarvik::enum_member(#Name __VA_OPT__(, ) __VA_ARGS__),
#define TARVIK_ENUMERATION(Name, LIST) TARVIK_ENUMERATION_OF_KIND(Name, LIST, false)
#define TARVIK_TEXT_ENUMERATION(Name, LIST) TARVIK_ENUMERATION_OF_KIND(Name, LIST, true)
#define TARVIK_ENUMERATION_OF_KIND(Name, LIST, is_text)                                                      \
    enum class Name                                                                                          \
    {                                                                                                        \
        LIST(TARVIK_ENUMERATOR)                                                                              \
    };                                                                                                       \
    TARVIK_ONE_TABLE inline const ::tarvik::EnumType& enum_type(Name)                                        \
    {                                                                                                        \
        static const ::tarvik::EnumType type{#Name, {LIST(TARVIK_ENUM_MEMBER)}, is_text};                    \
        return type;                                                                                         \
    }

inline EnumType::Member enum_member(std::string name, Value value)
{
    return {std::move(name), std::move(value)};
}
inline EnumType::Member enum_member(std::string name)
{
    return {name, name};
}

// clang-format off
template <class E>
concept Enumeration = std::is_enum_v<E> && requires(E e) {
    { enum_type(e) } -> std::same_as<const EnumType&>;
};
// clang-format on

const EnumType::Member& member_at(const EnumType& type, int position);

template <Enumeration E>
const std::string& member_name(E member)
{
    return member_at(enum_type(member), static_cast<int>(member)).name;
}

template <Enumeration E>
const Value& enum_value(E member)
{
    return member_at(enum_type(member), static_cast<int>(member)).value;
}

template <Enumeration E>
const std::string& enum_text(E member)
{
    return enum_value(member).as_text();
}

template <Enumeration E>
std::string printed(E member)
{
    return enum_type(member).name + "." + member_name(member);
}

int position_of(const EnumType& type, const Value& value); // throws ValueError that lists the choices

template <Enumeration E>
E enum_from(const Value& value)
{
    return static_cast<E>(position_of(enum_type(E{}), value));
}

}
