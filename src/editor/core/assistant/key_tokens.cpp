#include "editor/core/assistant/key_tokens.h"

#include "editor/core/assistant/typed_value.h"
#include "editor/core/values/choices.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <map>

namespace tarvik::editor {

namespace {

using Names = std::vector<std::string>;

// What a key may be called, in lower case and without blanks.
const std::map<std::string, std::string>& known_keys()
{
    static const std::map<std::string, std::string> keys = [] {
        std::map<std::string, std::string> keys{
            {"ctrl", "LEFT_CONTROL"}, {"control", "LEFT_CONTROL"}, {"shift", "LEFT_SHIFT"},
            {"alt", "LEFT_ALT"},      {"cmd", "LEFT_WINDOW"},      {"command", "LEFT_WINDOW"},
            {"win", "LEFT_WINDOW"},   {"windows", "LEFT_WINDOW"},  {"meta", "LEFT_WINDOW"},
            {"super", "LEFT_WINDOW"}, {"esc", "ESCAPE"},           {"return", "ENTER"}};
        for (const EnumType::Member& key : enum_type(BaseKey{}).members) {
            keys.emplace(ascii_lower(key.name), key.name);
            keys.emplace(key.value.as_text(), key.name);
        }
        return keys;
    }();
    return keys;
}

Names words(const std::string& text)
{
    Names words;
    if (text.find('+') != text.npos) {
        for (const std::string& part : split(text, "+"))
            words.push_back(replace_all(trim(part), " ", ""));
    } else
        words = split(replace_all(replace_all(text, "\t", " "), "\n", " "), " ");
    std::erase(words, "");
    return words;
}

bool add_keys(const Value& value, Names& keys)
{
    if (const ParameterValue* typed = typed_in(value))
        return &typed->type() == &values::keys() && typed->content() && add_keys(*typed->content(), keys);
    if (value.is_null())
        return true;
    if (value.is_list())
        return std::ranges::all_of(value.as_list(), [&](const Value& part) { return add_keys(part, keys); });
    const std::string text = value.is_text() ? value.as_text() : printed(value);
    for (const std::string& whole : {text, ascii_lower(replace_all(text, " ", ""))}) // " ", "Page Up"
        if (auto key = known_keys().find(whole); key != known_keys().end()) {
            keys.push_back(key->second);
            return true;
        }
    for (const std::string& word : words(text)) {
        auto key = known_keys().find(ascii_lower(word));
        if (key == known_keys().end())
            return false;
        keys.push_back(key->second);
    }
    return true;
}

}

std::optional<Names> extract_keys(const Value& value)
{
    Names keys;
    return add_keys(value, keys) ? std::optional(std::move(keys)) : std::nullopt;
}

}
