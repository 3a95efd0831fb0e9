/*
 * Keeps a copy of the field table with each type, and gathers arguments from a value's fields in
 * table order, leaving out null ones so that calls name just what is set.
 */
#include "editor/core/values/fields_type.h"

namespace tarvik::editor {

FieldsType::FieldsType(std::string module, std::string name, const ParameterTable& fields, ToTerm term)
    : ValueType(std::move(module), std::move(name)), fields_(fields), term_(std::move(term))
{
}

std::vector<Term::Argument> fields_given(const ParameterValue& value)
{
    std::vector<Term::Argument> arguments;
    for (const Parameter& field : value.type().fields())
        if (const ParameterValue& given = value[field.name]; !given.is_null())
            arguments.emplace_back(field.name, given.term());
    return arguments;
}

}
