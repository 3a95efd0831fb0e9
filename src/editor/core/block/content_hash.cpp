/*
 * Computes an MD5 fingerprint of what blocks contain. The blocks are written as for a file,
 * content() strips ids and status from the result, and its JSON text is hashed. Blocks left out of
 * files don't count.
 */
#include "editor/core/block/content_hash.h"

#include "tarvik/record/json.h"

#include <QCryptographicHash>

namespace tarvik::editor {

namespace {

Value content(const Value& stored)
{
    if (auto* list = stored.get_if<ValueList>()) {
        ValueList items;
        // The order of a list is kept, so moving a block among its siblings changes the hash.
        for (const Value& item : *list)
            items.push_back(content(item));
        return items;
    }
    auto* map = stored.get_if<ValueMap>();
    if (!map)
        return stored.is_text() ? stored : Value(printed(stored));
    std::vector<ValueEntry> entries;
    // Dropped at every depth, so a copy with new ids can match its original.
    for (const auto& [name, value] : *map)
        if (name != Value("unique_id") && name != Value("execution_status") && name != Value("__class__"))
            entries.emplace_back(name, content(value));
    return ValueMap(std::move(entries));
}

}

std::string calculate_actions_hash(const std::vector<BlockPtr>& blocks)
{
    ValueList stored;
    StoredWriter writer;
    for (const BlockPtr& block : blocks)
        if (block->type().include_in_serialization)
            stored.push_back(block->write(writer));
    // Sorted keys make the hash independent of the order in which fields were set.
    const std::string json = to_json(content(stored), {.ascii = true, .sort_keys = true});
    return QCryptographicHash::hash(QByteArrayView(json), QCryptographicHash::Md5).toHex().toStdString();
}

}
