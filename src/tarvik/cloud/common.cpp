/*
 * Defines how token counts, variable references and typed values are read from records and written
 * back. On the way in, read_by_data_type rewrites a variable before its fields are read: typed and
 * unpacked turn texts and nested envelopes back into typed values, and check_kind then refuses
 * kinds that can't travel. On the way out, written and packed call each other to wrap nested items
 * again. Apart from secrets, the two directions have to mirror each other, or a value loses its
 * type on the way.
 */
#include "tarvik/cloud/common.h"

#include <algorithm>

namespace tarvik::cloud {

namespace {

// Where a mapping may stand too, one with other entries is data: {"name": "Anna", "age": 30}.
void require_reference(Value& input, Problems& problems)
{
    // Returns at once, because the loop below can only go through a mapping.
    if (!input.is_map())
        return problems.add("Invalid type of values, expected dict, got " + input.type_name());
    for (const auto& [key, value] : input.as_map())
        if (key != Value("name") && key != Value("variable_name") && key != Value("path") &&
            key != Value("data_type"))
            problems.add("A reference to a variable has no " + printed(key) + ".");
}

// An item as the other side writes it. A script's own mapping may stand there as well and stays as it is.
Value unpacked(const Value& item, Problems::Step place, Problems& problems)
{
    static const auto is_ours = [](const ValueEntry& entry) {
        return entry.first == Value("value") || entry.first == Value("data_type");
    };
    // An envelope has "value" and no key besides "value" and "data_type": {"value": 5,
    // "data_type": "int"} gives 5, while {"value": 5, "unit": "kg"} stays whole. A script's own
    // {"value": 5} gives 5 as well.
    if (!item.is_map() || !item.as_map().contains("value") || !std::ranges::all_of(item.as_map(), is_ours))
        return item;
    Problems::Inside inside(problems, place);
    Variable variable;
    // Reading through the record runs read_by_data_type again, which is how lists within lists are
    // unpacked level by level.
    Variable::record_type().read(item, &variable, problems);
    return variable.value;
}

template <class T>
Value parsed(const Value& text, Problems& problems)
{
    T content;
    codec<T>().read(text, &content, problems);
    return content;
}

// A data_type without a case here, or one that doesn't fit the kind of the value, such as "date"
// with a number, leaves the value as it is and adds no problem.
Value typed(const Value& value, const std::string& data_type, Problems& problems)
{
    if (data_type == "list" && value.is_list()) {
        ValueList items;
        for (const Value& item : value.as_list())
            items.push_back(unpacked(item, items.size(), problems));
        return items;
    }
    if (data_type == "dict" && value.is_map()) {
        ValueMap entries;
        for (const auto& [key, entry] : value.as_map())
            entries.set(key, unpacked(entry, key.is_text() ? std::string_view(key.as_text()) : "", problems));
        return entries;
    }
    if (value.is_text() && data_type == "date")
        return parsed<Date>(value, problems);
    if (value.is_text() && data_type == "datetime")
        return parsed<DateTime>(value, problems);
    if (value.is_text() && data_type == "ZoneInfo")
        return parsed<TimeZone>(value, problems);
    return value;
}

void read_by_data_type(Value& input, Problems& problems)
{
    if (!input.is_map())
        return;
    ValueMap& map = input.as_map();
    if (input["data_type"].is_text())
        map["value"] = typed(input["value"], input["data_type"].as_text(), problems);
    // Without a data_type the value names its own type, so both entries are set before the fields
    // are read.
    if (!input["data_type"].truth())
        map["data_type"] = input["value"].type_name();
}

void check_kind(const Value& value, Problems& problems)
{
    switch (value.kind()) {
    case Value::Kind::null:
    case Value::Kind::boolean:
    case Value::Kind::integer:
    case Value::Kind::real:
    case Value::Kind::text:
    case Value::Kind::secret:
    case Value::Kind::time_zone:
    case Value::Kind::date:
    case Value::Kind::date_time:
        return;
    case Value::Kind::list:
        for (const Value& item : value.as_list())
            check_kind(item, problems);
        return;
    case Value::Kind::map:
        for (const auto& [key, entry] : value.as_map()) {
            // Checked at every depth, since the entries go through check_kind in turn.
            if (!key.is_text() && !key.is(Value::Kind::integer))
                problems.expected("a mapping with texts or integers as keys", key);
            check_kind(entry, problems);
        }
        return;
    default:
        if (value.type_name() != "int") // a long one
            problems.add("must not hold a value of type " + value.type_name());
    }
}

// Declared ahead because written and packed call each other.
Value packed(const Value& value);

Value written(const Value& value)
{
    switch (value.kind()) {
    // The content is dropped for good: typed has no case that turns the placeholder back into a
    // secret.
    case Value::Kind::secret:
        return Variable::SECRET_PLACEHOLDER;
    case Value::Kind::time_zone:
        return value.get_if<TimeZone>()->name;
    case Value::Kind::date:
        return iso_text(*value.get_if<Date>());
    case Value::Kind::date_time:
        return iso_text(*value.get_if<DateTime>());
    case Value::Kind::list: {
        ValueList items;
        std::ranges::transform(value.as_list(), std::back_inserter(items), packed);
        return items;
    }
    case Value::Kind::map: {
        ValueMap entries;
        for (const auto& [key, entry] : value.as_map())
            entries.set(key, packed(entry));
        return entries;
    }
    default:
        return value;
    }
}

Value packed(const Value& value)
{
    // The type comes from the original value, not from the written one. A date becomes a text
    // here, and only the "date" beside it lets typed restore it.
    return ValueMap{{"value", written(value)}, {"data_type", value.type_name()}};
}

}

// clang-format off
const RecordType& LLMUsage::record_type()
{
    static const RecordType type = RecordBuilder<LLMUsage>("LLMUsage")
        .fields(TARVIK_MEMBERS(LLMUsage, tokens_in, tokens_out)).required().min(0);
    return type;
}

const RecordType& VarReference::record_type()
{
    // A data_type gets past require_reference but has no field here, so it isn't kept.
    static const RecordType type = RecordBuilder<VarReference>("VarReference")
        .before(require_reference)
        .field("name", &VarReference::name).required().also("variable_name")
        .field("path", &VarReference::path);
    return type;
}

const RecordType& Variable::record_type()
{
    static const RecordType type = RecordBuilder<Variable>("Variable")
        .before(read_by_data_type)
        .field("value", &Variable::value).check(check_kind)
            .written_as([](const Value& value, const WriteStyle& style) {
                // With style.objects the value stays as it is, secrets included; only the other
                // style goes through written.
                return style.objects ? value : written(value);
            })
        .field("data_type", &Variable::data_type);
    return type;
}
// clang-format on

}
