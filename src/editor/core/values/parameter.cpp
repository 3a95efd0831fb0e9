#include "editor/core/values/parameter.h"

#include <algorithm>

namespace tarvik::editor {

ParameterTable& ParameterTable::add(Parameter parameter)
{
    auto inherited = std::ranges::find(parameters_, parameter.name, &Parameter::name);
    last_ = static_cast<std::size_t>(inherited - parameters_.begin());
    if (inherited == parameters_.end())
        parameters_.push_back(std::move(parameter));
    else
        *inherited = std::move(parameter);
    return *this;
}

ParameterTable& ParameterTable::add(std::string name, std::string label, const ValueType& type)
{
    return add({.name = std::move(name), .label = std::move(label), .type = &type});
}

ParameterTable& ParameterTable::add(const ParameterTable& several)
{
    for (const Parameter& parameter : several)
        add(parameter);
    return *this;
}

ParameterTable& ParameterTable::by_default(Value value)
{
    last().default_value = std::move(value);
    return *this;
}

ParameterTable& ParameterTable::optional()
{
    last().optional = true;
    return *this;
}

ParameterTable& ParameterTable::variable()
{
    last().variable = true;
    return *this;
}

ParameterTable& ParameterTable::group(std::string name)
{
    last().group = std::move(name);
    return *this;
}

ParameterTable& ParameterTable::hint(std::string name, Value value)
{
    last().hints.set(std::move(name), std::move(value));
    return *this;
}

ParameterTable& ParameterTable::file(std::vector<std::string> extensions)
{
    if (!extensions.empty())
        hint("file_type", ValueList(extensions.begin(), extensions.end()));
    return widget("filepath");
}

ParameterTable& ParameterTable::secret()
{
    return hint("can_be_secret", true).hint("default_secret_state", true);
}

ParameterTable& ParameterTable::tooltip(std::string text)
{
    last().tooltip = std::move(text);
    return *this;
}

const Parameter* ParameterTable::find(std::string_view name) const
{
    auto found = std::ranges::find(parameters_, name, &Parameter::name);
    return found == parameters_.end() ? nullptr : &*found;
}

}
