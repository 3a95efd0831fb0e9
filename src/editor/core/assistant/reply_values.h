#pragma once

#include "editor/core/values/parameter_value.h"
#include "tarvik/cloud/actions.h"

namespace tarvik::editor {

// The arguments of an answer as values (see typed_value.h), with what they refer to in their places.
class ReplyValues
{
public:
    explicit ReplyValues(const Mapping<cloud::Argument>& references) : references_(references) {}

    ValueList list(const std::vector<cloud::ArgumentValue>& arguments);
    ValueMap map(const Mapping<cloud::ArgumentValue>& arguments);

private:
    template <class... Kinds>
    Value value(const std::variant<Kinds...>& argument);
    Value value(const cloud::Ref& reference);
    Value value(const cloud::VarReference& variable);
    template <class T>
    Value value(const Mapping<T>& entries);
    template <class T>
    Value value(const std::vector<T>& items);
    Value value(std::monostate) { return {}; }
    template <class T>
    Value value(const T& plain)
    {
        return plain;
    }
    Value build(const cloud::Argument& argument);

    const Mapping<cloud::Argument>& references_;
    std::vector<std::string> followed_; // a reference that leads back to itself is null
    int left_ = 10'000; // to be followed; a few that name each other twice would grow without end
};

}
