#pragma once

#include "tarvik/record/codec.h"

#include <memory>
#include <typeinfo>

namespace tarvik {

// A member of a record that has no form in files, such as the bytes of an attachment. Copies share it.
template <class T>
struct OpaqueMember
{
    std::shared_ptr<const T> content = std::make_shared<const T>();

    OpaqueMember() = default;
    OpaqueMember(T content) : content(std::make_shared<const T>(std::move(content))) {}
    const T& operator*() const { return *content; }
};

template <class T>
struct CodecOf<OpaqueMember<T>> final : ContainerCodec<OpaqueMember<T>>
{
    void read(const Value& input, OpaqueMember<T>& member, Problems& problems) const override
    {
        auto* opaque = input.get_if<Opaque>();
        if (!opaque || *opaque->type != typeid(T))
            return problems.expected(type_text(), input);
        member.content = std::static_pointer_cast<const T>(opaque->object);
    }
    Value write(const OpaqueMember<T>& member, const WriteStyle& style) const override
    {
        return style.json ? Value() : Value(Opaque{member.content, &typeid(T)});
    }
    bool equal(const OpaqueMember<T>& a, const OpaqueMember<T>& b) const override
    {
        return a.content == b.content;
    }
    std::string type_text() const override { return "the content itself"; }
};

}
