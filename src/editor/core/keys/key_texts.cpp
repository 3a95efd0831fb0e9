/*
 * Turns keys into the text that the editor shows, and keys held together into one chain:
 * sort_key_combo puts them in order, join_key_combination adds them up.
 */
#include "editor/core/keys/key_texts.h"

#include "editor/core/keys/key_table.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik::editor {

std::string get_key_text(const std::optional<KeyChain>& keys, bool display)
{
    std::vector<std::string> texts;
    for (BaseKey key : keys.value_or(KeyChain())) {
        // The key's value is its index in the table, with no check of the range, so a key added to
        // BaseKey needs its row at the same place.
        const KeyInfo& info = key_table()[static_cast<std::size_t>(key)];
        texts.emplace_back(display ? info.display : info.text);
    }
    return join(texts, " + ");
}

KeyGroup key_group(BaseKey key)
{
    switch (key) {
    case BaseKey::LEFT_CONTROL:
    case BaseKey::RIGHT_CONTROL:
        return KeyGroup::control;
    case BaseKey::LEFT_ALT:
    case BaseKey::RIGHT_ALT:
        return KeyGroup::alt;
    case BaseKey::LEFT_WINDOW:
    case BaseKey::RIGHT_WINDOW:
        return KeyGroup::meta;
    case BaseKey::LEFT_SHIFT:
    case BaseKey::RIGHT_SHIFT:
        return KeyGroup::shift;
    default:
        return KeyGroup::other;
    }
}

std::vector<BaseKey> sort_key_combo(std::vector<BaseKey> keys)
{
    // Groups compare by their order in KeyGroup: a letter, left shift, left control comes out as
    // left control, left shift, letter.
    std::ranges::stable_sort(keys, {}, key_group);
    return keys;
}

std::optional<KeyChain> join_key_combination(const std::vector<BaseKey>& keys)
{
    if (keys.empty())
        return {};
    KeyChain chain;
    for (BaseKey key : keys)
        chain += key;
    return chain;
}

}
