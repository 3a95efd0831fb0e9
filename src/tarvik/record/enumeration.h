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

    bool is_text() const { return !members.empty() && members.front().value.is_text(); }
    const Member* with_value(const Value& value) const;
    const Member* with_name(std::string_view name) const;
    std::string choices() const; // 'stable', 'latest'
};

// One list makes the enumeration and its table:
//
//   #define TARVIK_MODELS(X) X(STABLE, "stable") X(LATEST, "latest")
//   TARVIK_ENUMERATION(Model, TARVIK_MODELS)
//
#define TARVIK_ENUMERATOR(Name, value) Name,
#define TARVIK_ENUM_MEMBER(Name, value) {#Name, ::tarvik::Value(value)},
#define TARVIK_ENUMERATION(Name, LIST)                                                                       \
    enum class Name                                                                                          \
    {                                                                                                        \
        LIST(TARVIK_ENUMERATOR)                                                                              \
    };                                                                                                       \
    inline const ::tarvik::EnumType& enum_type(Name)                                                         \
    {                                                                                                        \
        static const ::tarvik::EnumType type{#Name, {LIST(TARVIK_ENUM_MEMBER)}};                             \
        return type;                                                                                         \
    }

template <class E>
concept Enumeration = std::is_enum_v<E> && requires(E e) {
    { enum_type(e) } -> std::same_as<const EnumType&>;
};

const EnumType::Member& member_at(const EnumType& type, int position);

template <Enumeration E>
const std::string& member_name(E member) { return member_at(enum_type(member), static_cast<int>(member)).name; }

template <Enumeration E>
const Value& enum_value(E member) { return member_at(enum_type(member), static_cast<int>(member)).value; }

template <Enumeration E>
const std::string& enum_text(E member) { return enum_value(member).as_text(); }

int position_of(const EnumType& type, const Value& value); // throws ValueError that lists the choices

template <Enumeration E>
E enum_from(const Value& value) { return static_cast<E>(position_of(enum_type(E{}), value)); }

}
