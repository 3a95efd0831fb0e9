#include "editor/core/stored/stored_document.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

const ClassKey DATE{"datetime", "date"};
const ClassKey DATE_TIME{"datetime", "datetime"};

// Files of the first versions.
std::string module_today(const std::string& module)
{
    return module.starts_with("src") ? "tarvik_editor" + module.substr(3) : module;
}

std::optional<ClassKey> written_out(const Value& key)
{
    auto* parts = key.get_if<ValueList>();
    if (!parts || parts->size() != 2 || !(*parts)[0].is_text() || !(*parts)[1].is_text())
        return {};
    return ClassKey{module_today((*parts)[0].as_text()), (*parts)[1].as_text()};
}

}

std::string StoredWriter::number_of(const ClassKey& key)
{
    auto [known, is_new] = numbers_.try_emplace(key, classes_.size());
    if (is_new)
        classes_.push_back(key);
    return fmt::format("0x{:x}", known->second);
}

Value StoredWriter::plain(const Value& data)
{
    auto dated = [&](const ClassKey& key, const auto& time) {
        return object(key, [&] { return ValueMap{{"isoformat", iso_text(time)}}; });
    };
    if (auto* date = data.get_if<Date>())
        return dated(DATE, *date);
    if (auto* time = data.get_if<DateTime>())
        return dated(DATE_TIME, *time);
    if (auto* list = data.get_if<ValueList>()) {
        ValueList written;
        for (const Value& item : *list)
            written.push_back(plain(item));
        return written;
    }
    auto* map = data.get_if<ValueMap>();
    if (!map)
        return data;
    auto fields = [&] {
        std::vector<ValueEntry> entries;
        for (const auto& [name, value] : *map)
            if (name != Value("__class__"))
                entries.emplace_back(name, plain(value));
        return ValueMap(std::move(entries));
    };
    auto key = written_out(data["__class__"]);
    return key ? object(*key, fields) : Value(fields());
}

std::string StoredWriter::document(const Value& root) const
{
    return to_json(document_value(root), {.ascii = true});
}

Value StoredWriter::document_value(Value root) const
{
    if (classes_.empty())
        return root;
    ValueMap mapping;
    for (std::size_t number = 0; number < classes_.size(); ++number)
        mapping.set(fmt::format("0x{:x}", number), ValueList{classes_[number].module, classes_[number].name});
    ValueMap document; // not from a list, which would copy them
    document.set("obj", std::move(root));
    document.set("__mapping__", std::move(mapping));
    return document;
}

StoredReader::StoredReader(std::string_view json) : StoredReader(parse_json(json)) {}

StoredReader::StoredReader(Value json) : root_(std::move(json))
{
    ValueMap* document = root_.is(Value::Kind::map) ? &root_.as_map() : nullptr;
    const Value* mapping = document ? document->find("__mapping__") : nullptr;
    if (!mapping)
        return;
    for (const auto& [number, key] : mapping->as_map())
        if (auto known = written_out(key))
            classes_[number.as_text()] = *std::move(known);
    Value* object = document->find("obj");
    if (!object)
        throw ValueError("The document names its classes, but holds no object.");
    Value inside = std::move(*object);
    root_ = std::move(inside);
}

std::optional<ClassKey> StoredReader::class_of(const Value& object) const
{
    const Value& tag = object["__class__"];
    if (!tag.is_text())
        return written_out(tag);
    auto known = classes_.find(tag.as_text());
    if (known == classes_.end())
        throw KeyError("The document doesn't explain its class '" + tag.as_text() + "'.");
    return known->second;
}

Value StoredReader::plain(const Value& stored) const
{
    if (auto* list = stored.get_if<ValueList>()) {
        ValueList read;
        for (const Value& item : *list)
            read.push_back(plain(item));
        return read;
    }
    auto* map = stored.get_if<ValueMap>();
    if (!map)
        return stored;
    auto key = class_of(stored);
    if (key == DATE)
        return parse_date(stored["isoformat"].as_text());
    if (key == DATE_TIME)
        return parse_date_time(stored["isoformat"].as_text());
    std::vector<ValueEntry> entries;
    for (const auto& [name, value] : *map)
        entries.emplace_back(name, key && name == Value("__class__")
                                       ? Value(ValueList{key->module, key->name})
                                       : plain(value));
    return ValueMap(std::move(entries));
}

}
