/*
 * Describes record types as JSON Schema. The top record is written out in place, while records met
 * in its fields are collected once each in a shared map and referred to by name. That map is
 * passed through the codecs, which call back into reference_to for nested records, and json_schema
 * adds it as "$defs" at the end. Enumerations and simple types are described where they occur.
 */
#include "tarvik/record/json_schema.h"

#include "tarvik/record/record.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

namespace tarvik {

namespace {

Value schema_of_fields(const RecordType& type, ValueMap& records)
{
    ValueMap properties;
    ValueList required;
    for (const Field& field : type.fields()) {
        // Fields that are not written do not appear in the JSON form, so they are neither
        // described nor required.
        if (!field.written)
            continue;
        Value schema = field.codec->json_schema(records);
        if (!field.doc.empty())
            schema.as_map().set("description", field.doc);
        // The alias, if there is one, is the key in the JSON form, and "required" must use the
        // same name as "properties".
        const std::string& name = field.alias.empty() ? field.name : field.alias;
        properties.set(name, std::move(schema));
        if (field.required)
            required.push_back(name);
    }
    ValueMap schema{{"title", type.name()}, {"type", "object"}, {"properties", properties}};
    if (!type.doc().empty())
        schema.set("description", type.doc());
    if (!required.empty())
        schema.set("required", required);
    return schema;
}

Value reference_to(const RecordType& type, ValueMap& records)
{
    if (!records.contains(type.name())) {
        // The empty entry marks the record as begun, so a reference to it from its own fields
        // finds the name and ends the recursion. The next line replaces it with the full schema.
        records.set(type.name(), Value()); // a record may contain itself
        records.set(type.name(), schema_of_fields(type, records));
    }
    return ValueMap{{"$ref", "#/$defs/" + type.name()}};
}

}

Value json_schema(const RecordType& type)
{
    ValueMap records;
    Value schema = schema_of_fields(type, records);
    // Added last, since records fills up while the fields are described. If the top record
    // contains itself, it appears here as well as in place.
    if (!records.empty())
        schema.as_map().set("$defs", records);
    return schema;
}

Value RecordCodec::json_schema(ValueMap& records) const
{
    return reference_to(type_(), records);
}
Value SharedRecordCodec::json_schema(ValueMap& records) const
{
    return reference_to(type_(), records);
}

Value EnumCodec::json_schema(ValueMap&) const
{
    // Lists the members' values and not their names, as values are what files hold.
    ValueList values;
    std::ranges::transform(type_.members, std::back_inserter(values), &EnumType::Member::value);
    return ValueMap{{"enum", values}};
}

Value simple_json_schema(const std::type_info& type)
{
    static const std::unordered_map<std::type_index, ValueMap> SCHEMAS = {
        {typeid(bool), {{"type", "boolean"}}},
        {typeid(int), {{"type", "integer"}}},
        {typeid(std::int64_t), {{"type", "integer"}}},
        {typeid(double), {{"type", "number"}}},
        {typeid(Decimal), {{"type", "number"}}},
        {typeid(std::string), {{"type", "string"}}},
        {typeid(Bytes), {{"type", "string"}, {"contentEncoding", "base64"}}},
        {typeid(std::filesystem::path), {{"type", "string"}}},
        {typeid(Secret), {{"type", "string"}}},
        {typeid(TimeZone), {{"type", "string"}}},
        {typeid(Date), {{"type", "string"}, {"format", "date"}}},
        {typeid(DateTime), {{"type", "string"}, {"format", "date-time"}}},
        {typeid(Duration), {{"type", "string"}, {"format", "duration"}}},
        {typeid(std::monostate), {{"type", "null"}}},
        {typeid(ValueMap), {{"type", "object"}}},
        {typeid(ValueList), {{"type", "array"}}},
    };
    auto found = SCHEMAS.find(type);
    // An unlisted type gets the empty schema, which in JSON Schema accepts any value.
    return found == SCHEMAS.end() ? ValueMap() : found->second;
}

}
