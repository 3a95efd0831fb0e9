/*
 * Reads, writes and compares a variant of records, choosing the alternative by the text under
 * `kind`. Reading takes a finished record as it stands, or else hands the whole mapping to the
 * codec of the alternative whose default `kind` matches; problems go to the caller's list, which
 * of_kind turns into an exception. The other operations on a value follow the alternative the
 * variant currently holds.
 */
#pragma once

#include "tarvik/record/record.h"

#include <string>
#include <variant>

namespace tarvik {

// One of several records, told apart by the text in their field `kind`. Its default is the record's own text.
template <RecordStruct... T>
struct OneOfKind : std::variant<T...>
{
    using std::variant<T...>::variant;
};

// Reads it from a mapping; throws ValidationError.
template <class Union>
Union of_kind(const Value& input, const std::string& subject)
{
    Union content;
    Problems problems;
    codec<Union>().read(input, static_cast<void*>(&content), problems);
    if (!problems.empty())
        throw ValidationError(subject, problems.take());
    return content;
}

// For the field `kind` itself:  .field("kind", &Circle::kind).check(record_rules::always("circle"))
namespace record_rules {
inline auto always(std::string text)
{
    return [text](const std::string& member, Problems& problems) {
        if (member != text)
            problems.expected("'" + text + "'", member);
    };
}
}

template <class... T>
struct CodecOf<OneOfKind<T...>> final : ContainerCodec<OneOfKind<T...>>
{
    using Union = OneOfKind<T...>;

    void read(const Value& input, Union& member, Problems& problems) const override
    {
        // The fold stops at the first alternative that takes the input, so the mapping is looked
        // at only if none did.
        if ((take_ready<T>(input, member) || ...))
            return;
        if (!input.is_map())
            return problems.expected(type_text(), input);
        const Value& kind = input["kind"];
        if ((read_kind<T>(kind, input, member, problems) || ...))
            return;
        Problems::Inside inside(problems, "kind");
        // Default records supply the names, so two alternatives may give: must be one of 'circle',
        // 'square'.
        std::string kinds;
        ((kinds += (kinds.empty() ? "'" : ", '") + T().kind + "'"), ...);
        problems.expected("one of " + kinds, kind);
    }
    Value write(const Union& member, const WriteStyle& style) const override
    {
        return std::visit(
            [&]<class A>(const A& content) {
                return codec<A>().write(static_cast<const void*>(&content), style);
            },
            member);
    }
    bool equal(const Union& left, const Union& right) const override
    {
        // The index is compared first because std::get throws when `right` holds another
        // alternative.
        return left.index() == right.index() &&
               std::visit([&]<class A>(const A& content) { return content == std::get<A>(right); }, left);
    }
    std::string type_text() const override
    {
        std::string text;
        ((text += (text.empty() ? "" : " or ") + codec<T>().type_text()), ...);
        return text;
    }
    Value json_schema(ValueMap& records) const override
    {
        return ValueMap{{"anyOf", ValueList{codec<T>().json_schema(records)...}}};
    }

private:
    template <class A>
    static bool take_ready(const Value& input, Union& member)
    {
        auto* record = input.get_if<AnyRecord>();
        if (!record || record->type != &A::record_type())
            return false;
        member = *static_cast<const A*>(record->object.get());
        return true;
    }
    template <class A>
    static bool read_kind(const Value& kind, const Value& input, Union& member, Problems& problems)
    {
        // The default record serves twice: its `kind` is the text to match, and then the mapping
        // is read over it.
        A content;
        if (!kind.is_text() || kind.as_text() != content.kind)
            return false;
        codec<A>().read(input, static_cast<void*>(&content), problems);
        member = std::move(content);
        // True means that the kind matched, even if reading the fields found problems; the caller
        // then adds no second complaint about `kind`.
        return true;
    }
};

}
