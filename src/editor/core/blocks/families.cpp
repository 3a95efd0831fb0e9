/*
 * Gathers the block types of all families into one list and finds a type by its class key. The
 * list and the map are each built once, on first use, and the map is filled from the list. Both
 * hold pointers only; the types live in their families.
 */
#include "editor/core/block/block_type.h"

#include "editor/core/block/lost_block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/stored/class_aliases.h"

#include <map>

namespace tarvik::editor {

const std::vector<const BlockType*>& block_types()
{
    static const std::vector<const BlockType*> all = [] {
        std::vector<const BlockType*> all{&lost_block()};
        for (auto family : {flow_blocks, mouse_blocks, keyboard_blocks, input_blocks, waiting_blocks,
                            screen_blocks, tool_blocks, data_blocks, file_blocks, remote_blocks,
                            document_blocks, ai_blocks, message_blocks, mail_client_blocks, mail_blocks})
            for (const BlockType* type : family())
                all.push_back(type);
        return all;
    }();
    return all;
}

const BlockType* find_block_type(const ClassKey& key)
{
    static const std::map<ClassKey, const BlockType*> by_key = [] {
        std::map<ClassKey, const BlockType*> by_key;
        // `emplace` keeps the first type met for a key; a later one with the same key would be in
        // the list but not in the map.
        for (const BlockType* type : block_types())
            by_key.emplace(type->key, type);
        return by_key;
    }();
    return find_class(by_key, key);
}

}
