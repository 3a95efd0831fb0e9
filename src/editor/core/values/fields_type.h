#pragma once

#include "editor/core/values/parameter_value.h"

#include <functional>

namespace tarvik::editor {

// A kind of value that is nothing but its fields. A function tells what runs and scripts take for it.
class FieldsType final : public ValueType
{
public:
    using ToTerm = std::function<Term(const ParameterValue& value)>;

    FieldsType(std::string module, std::string name, const ParameterTable& fields, ToTerm term);

    const ParameterTable& fields() const override { return fields_; }
    bool accepts(const Value&) const override { return false; }
    std::string text(const ParameterValue&) const override { return {}; }
    Term term(const ParameterValue& value) const override { return term_(value); }

private:
    const ParameterTable fields_;
    const ToTerm term_;
};

// The terms of fields that are set, as arguments of the same names.
std::vector<Term::Argument> fields_given(const ParameterValue& value);

}
