#include "editor/core/values/parameter_value.h"

#include "editor/core/stored/class_aliases.h"
#include "editor/core/values/lost_value.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

#include <algorithm>
#include <map>

namespace tarvik::editor {

namespace {

std::map<ClassKey, const ValueType*>& value_types()
{
    static std::map<ClassKey, const ValueType*> types;
    return types;
}

// The value of a parameter that has none.
ParameterValue default_of(const Parameter& parameter)
{
    if (!parameter.type)
        return parameter.default_value ? wrap_value(*parameter.default_value) : ParameterValue();
    ParameterValue value(*parameter.type);
    if (parameter.default_value)
        value.set_content(parameter.default_value);
    return value;
}

}

const ParameterValue* ParameterValues::find(std::string_view name) const
{
    auto found = std::ranges::find(entries_, name, &Entry::first);
    return found == entries_.end() ? nullptr : &found->second;
}

ParameterValue* ParameterValues::find(std::string_view name)
{
    return const_cast<ParameterValue*>(std::as_const(*this).find(name));
}

const ParameterValue& ParameterValues::operator[](std::string_view name) const
{
    if (auto* value = find(name))
        return *value;
    throw KeyError("There is no parameter '" + std::string(name) + "'.");
}

void ParameterValues::set(std::string_view name, ParameterValue value)
{
    if (auto* present = find(name))
        *present = std::move(value);
    else
        entries_.emplace_back(name, std::move(value));
}

void ParameterValues::erase(std::string_view name)
{
    std::erase_if(entries_, [&](const Entry& entry) { return entry.first == name; });
}

void ParameterValues::complete(const ParameterTable& parameters)
{
    for (const Parameter& parameter : parameters) {
        const ParameterValue* present = find(parameter.name);
        if (!present)
            set(parameter.name, default_of(parameter));
        else if (values::is_blank_expression(*present) && parameter.type == &values::text())
            set(parameter.name, ParameterValue(values::text(), "")); // as a field that was cleared gives it
        else if (is_lost(*present) && parameter.type)
            if (auto again = read_again(*present, *parameter.type))
                set(parameter.name, *std::move(again));
    }
}

bool ParameterValues::has_lost(const ParameterTable& parameters) const
{
    return std::ranges::any_of(parameters, [&](const Parameter& parameter) {
        const ParameterValue* value = find(parameter.name);
        return value && editor::has_lost(*value);
    });
}

Value ParameterValues::write(StoredWriter& writer) const
{
    ValueMap written;
    for (const auto& [name, value] : entries_)
        written.set(name, value.write(writer));
    return written;
}

ParameterValues ParameterValues::read(const Value& stored, const StoredReader& reader)
{
    ParameterValues values;
    if (!stored.is_null())
        for (const auto& [name, value] : stored.as_map())
            if (!value.is_null())
                values.entries_.emplace_back(name.as_text(), ParameterValue::read(value, reader));
    return values;
}

std::vector<ParameterValues::Entry>::const_iterator ParameterValues::begin() const
{
    return entries_.begin();
}

std::vector<ParameterValues::Entry>::const_iterator ParameterValues::end() const
{
    return entries_.end();
}

bool ParameterValues::operator==(const ParameterValues& other) const
{
    return entries_.size() == other.entries_.size() && std::ranges::all_of(entries_, [&](const Entry& entry) {
               const ParameterValue* twin = other.find(entry.first);
               return twin && *twin == entry.second;
           });
}

ParameterValue::ParameterValue() : ParameterValue(values::none(), nullptr) {}

ParameterValue::ParameterValue(const ValueType& type) : type_(&type)
{
    fields_.complete(type.fields());
}

ParameterValue::ParameterValue(const ValueType& type, Value content) : ParameterValue(type)
{
    content_ = std::move(content);
}

const Value& ParameterValue::value() const
{
    if (!content_)
        throw ValueNotSetError("Value is not set");
    return *content_;
}

bool ParameterValue::is_set() const
{
    return content_ || fields_.begin() != fields_.end() || type_ == &values::implicit_wait();
}

std::string ParameterValue::text() const
{
    return type_->text(*this);
}

Term ParameterValue::term() const
{
    return type_->term(*this);
}

Value ParameterValue::write(StoredWriter& writer) const
{
    return is_lost(*this) ? write_lost(*this, writer)
                          : writer.object(type_->key(), [&] { return type_->write(*this, writer); });
}

ParameterValue ParameterValue::read(const Value& stored, const StoredReader& reader)
{
    auto key = reader.class_of(stored);
    if (!key)
        throw ValueError("A stored value doesn't name its class.");
    const ValueType* type = find_value_type(*key);
    std::optional<ParameterValue> value = type ? type->read_if_known(stored, reader) : std::nullopt;
    return value ? *std::move(value) : lost_value(stored, reader);
}

bool ParameterValue::operator==(const ParameterValue&) const = default;

ValueType::ValueType(std::string module, std::string name)
    : key_{"tarvik_editor.parameters." + module, std::move(name)}
{
    value_types()[key_] = this;
}

const ParameterTable& ValueType::fields() const
{
    static const ParameterTable none;
    return none;
}

ValueMap ValueType::write(const ParameterValue& value, StoredWriter& writer) const
{
    if (!fields().empty())
        return {{"values", value.fields().write(writer)}};
    return value.content() ? ValueMap{{"value", writer.plain(*value.content())}} : ValueMap();
}

ParameterValue ValueType::read(const Value& stored, const StoredReader& reader) const
{
    ParameterValue value(*this);
    if (!fields().empty()) {
        value.fields() = ParameterValues::read(stored["values"], reader);
        value.fields().complete(fields());
    } else if (const Value* content = stored.as_map().find("value")) {
        Value plain = reader.plain(*content);
        if (!plain.is_null() && !accepts(plain))
            throw ValueError("Value " + printed(plain) + " is not valid");
        value.set_content(std::move(plain));
    }
    return value;
}

std::optional<ParameterValue> ValueType::read_if_known(const Value& stored, const StoredReader& reader) const
{
    try {
        return read(stored, reader);
    } catch (const ValueError&) {
    } catch (const KeyError&) {
    } catch (const TypeError&) {
    }
    return {};
}

const ValueType* find_value_type(const ClassKey& key)
{
    load_value_types();
    return find_class(value_types(), key);
}

}
