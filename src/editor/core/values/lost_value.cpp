#include "editor/core/values/lost_value.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"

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
    ParameterValue read(const Value& stored, const StoredReader& reader) const override
    {
        return lost_value(stored, reader);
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
    // One that was lost before, as files hold it: its own class stands beside its fields.
    if (const Value* path = kept.find("class_path")) {
        kept["__class__"] = Value(*path);
        kept.erase("class_path");
    }
    get_editor_logger("parameter").warning("Invalid parameter detected - " + printed(kept));
    return ParameterValue(values::lost(), std::move(kept));
}

bool is_lost(const ParameterValue& value)
{
    return &value.type() == &values::lost();
}

Value write_lost(const ParameterValue& value, StoredWriter& writer)
{
    return writer.object(values::lost().key(), [&] {
        ValueMap fields = value.value().as_map();
        Value path = fields["__class__"];
        fields.erase("__class__");
        fields["class_path"] = std::move(path);
        return writer.plain(fields).as_map();
    });
}

std::optional<ParameterValue> read_again(const ParameterValue& lost, const ValueType& type)
{
    try {
        return type.read(lost.value(), StoredReader());
    } catch (const ValueError&) {
    } catch (const KeyError&) {
    } catch (const TypeError&) {
    }
    return {};
}

}
