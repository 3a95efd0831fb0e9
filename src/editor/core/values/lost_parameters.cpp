/*
 * Carries a block's parameters in the fields of a single value and stores them as an object under
 * "value". The type accepts no content and gives null as its term, so the parameters live in
 * fields() alone, and read and write must both go through there.
 */
#include "editor/core/values/lost_parameters.h"

namespace tarvik::editor::values {

namespace {

class LostParametersType final : public ValueType
{
public:
    LostParametersType() : ValueType("misc", "ActionParametersValue") {}

    bool accepts(const Value&) const override { return false; }
    std::string text(const ParameterValue&) const override { return {}; }
    Term term(const ParameterValue&) const override { return nullptr; }
    ValueMap write(const ParameterValue& value, StoredWriter& writer) const override
    {
        return {{"value", value.fields().write(writer)}};
    }
    ParameterValue read(const Value& stored, const StoredReader& reader) const override
    {
        return lost_parameters(ParameterValues::read(stored["value"], reader));
    }
};

}

const ValueType& lost_parameters()
{
    static const LostParametersType type;
    return type;
}

ParameterValue lost_parameters(ParameterValues parameters)
{
    ParameterValue value(lost_parameters());
    value.fields() = std::move(parameters);
    return value;
}

}
