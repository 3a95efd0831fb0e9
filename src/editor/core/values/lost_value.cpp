/*
 * Keeps stored objects that could not be read, so that they survive loading and saving. lost_value
 * wraps and logs the plain map, write_lost gives it back, and read_again later tries a type on it.
 * The address of the one static type marks a value as lost.
 */
#include "editor/core/values/lost_value.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

// Its content is the stored object, with its class written out.
class LostType final : public ValueType
{
public:
    LostType() : ValueType("misc", "InvalidParameter") {}

    bool accepts(const Value&) const override { return true; }
    std::string text(const ParameterValue&) const override { return {}; }
    Term term(const ParameterValue&) const override
    {
        throw RuntimeError("This value comes from another version of the editor. Set it again.");
    }
    // Files have held it so: the fields it had, and its own class beside them.
    ParameterValue read(const Value& stored, const StoredReader& reader) const override
    {
        ValueMap kept = reader.plain(stored).as_map();
        const Value* path = kept.find("class_path");
        if (!path)
            return ParameterValue(*this, std::move(kept));
        // Value(*path) is copied before the new key goes in, which could move the entry that path
        // points to. With its class back in place, the object is read as if it had been stored
        // directly.
        kept["__class__"] = Value(*path);
        kept.erase("class_path");
        return ParameterValue::read(kept, StoredReader());
    }
};

}

const ValueType& values::lost()
{
    static const LostType type;
    return type;
}

ParameterValue lost_value(const Value& stored, const StoredReader& reader)
{
    ValueMap kept = reader.plain(stored).as_map();
    get_editor_logger("parameter").warning("Invalid parameter detected - " + printed(kept));
    return ParameterValue(values::lost(), std::move(kept));
}

bool is_lost(const ParameterValue& value)
{
    return &value.type() == &values::lost();
}

bool has_lost(const ParameterValue& value)
{
    // Lost values may sit deeper, so the fields are asked as well.
    return is_lost(value) || value.fields().has_lost(value.type().fields());
}

Value write_lost(const ParameterValue& value, StoredWriter& writer)
{
    return writer.plain(value.value());
}

std::optional<ParameterValue> read_again(const ParameterValue& lost, const ValueType& type)
{
    const Value& stored = lost.value();
    std::optional<ParameterValue> value = type.read_if_known(stored, StoredReader());
    if (!value)
        return {};
    StoredWriter writer;
    // Writing the result back shows what the type understood. If the stored keys are a and b but
    // only a is written, the value stays lost. Just the names at the top level are compared, not
    // their contents.
    const ValueMap written = value->write(writer).as_map();
    const bool is_whole = std::ranges::all_of(
        stored.as_map(), [&](const ValueEntry& field) { return written.find_key(field.first); });
    return is_whole ? value : std::nullopt;
}

}
