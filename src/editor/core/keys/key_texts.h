#pragma once

#include "tarvik/constants/keys.h"

#include <optional>
#include <string>
#include <vector>

// Keys as the editor shows them, and how the user puts them together.
namespace tarvik::editor {

// "LCtrl + C"; for display "Ctrl + C".
std::string get_key_text(const std::optional<KeyChain>& keys, bool display = false);

// Keys are pressed group by group, so that a combination looks the same however it was held down.
enum class KeyGroup
{
    control,
    alt,
    meta,
    shift,
    other,
};
inline constexpr int NUM_KEY_GROUPS = 5;
KeyGroup key_group(BaseKey key);

std::vector<BaseKey> sort_key_combo(std::vector<BaseKey> keys); // within a group they keep their order
std::optional<KeyChain> join_key_combination(const std::vector<BaseKey>& keys); // nothing for no keys

}
