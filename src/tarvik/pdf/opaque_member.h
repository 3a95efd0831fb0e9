#pragma once

#include "tarvik/record/codec.h"

#include <memory>
#include <opencv2/core.hpp>
#include <typeinfo>

namespace tarvik {

// The form in which contents reach other processes.
Value sent_content(const std::string& bytes);
Value sent_content(const cv::Mat& image);
bool receive_content(const Value& sent, std::string& bytes); // false for anything else
bool receive_content(const Value& sent, cv::Mat& image);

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
        if (T received; !opaque && receive_content(input, received))
            member = std::move(received);
        else if (!opaque || *opaque->type != typeid(T))
            problems.expected(type_text(), input);
        else
            member.content = std::static_pointer_cast<const T>(opaque->object);
    }
    Value write(const OpaqueMember<T>& member, const WriteStyle& style) const override
    {
        return style.json    ? Value()
               : style.whole ? sent_content(*member)
                             : Value(Opaque{member.content, &typeid(T)});
    }
    bool equal(const OpaqueMember<T>& a, const OpaqueMember<T>& b) const override
    {
        return a.content == b.content;
    }
    std::string type_text() const override { return "the content itself"; }
};

}
