#pragma once

#include "tarvik/record/value.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::editor {

class ValueType;

inline const std::string ADVANCED_OPTIONS = "Advanced options";
inline const std::string ACTION_STATE = "Action state";

// One thing that can be set on a block, or on a value with fields: its label, what it may hold, how it is
// edited. The texts are keys of the translations.
struct Parameter
{
    std::string name; // in stored files
    std::string label;
    const ValueType* type = nullptr;     // what a new value is; null: whatever the default is
    std::vector<Parameter> choices = {}; // each a kind of value that it may hold, with a label of its own
    std::optional<Value> default_value = {};
    bool optional = false; // may be null
    bool variable = false; // may be an expression
    std::string group = {};
    bool is_advanced = false; // shown with the advanced options, whatever its group
    ValueMap hints = {};      // for the widget that edits it
    std::string tooltip = {};
};

// The parameters of one class, those of its base first. Redefining one keeps its place.
//
//   ParameterTable(base_parameters())
//       .add("text", "Label", values::text()).variable()
//       .add("element_index", "Element index", values::integer()).by_default(nullptr).optional().advanced()
//
class ParameterTable
{
public:
    ParameterTable() = default;

    ParameterTable& add(std::string name, std::string label, const ValueType& type);
    ParameterTable& add(Parameter parameter);
    ParameterTable& add(const ParameterTable& several);

    // Of the parameter added last:
    ParameterTable& by_default(Value value);
    ParameterTable& optional();
    ParameterTable& variable();
    ParameterTable& group(std::string name);
    ParameterTable& advanced() { return group(ADVANCED_OPTIONS); }
    ParameterTable& hint(std::string name, Value value);
    ParameterTable& widget(std::string name) { return hint("widget", std::move(name)); }
    ParameterTable& placeholder(std::string text) { return hint("placeholder", std::move(text)); }
    ParameterTable& file(std::vector<std::string> extensions = {}); // a path; no extensions: any file
    ParameterTable& folder() { return file().hint("directory", true); }
    ParameterTable& secret(); // may be typed hidden, and is at first
    ParameterTable& tooltip(std::string text);

    const Parameter* find(std::string_view name) const;
    auto begin() const { return parameters_.begin(); }
    auto end() const { return parameters_.end(); }
    bool empty() const { return parameters_.empty(); }

private:
    Parameter& last() { return parameters_[last_]; }

    std::vector<Parameter> parameters_;
    std::size_t last_ = 0;
};

}
