#pragma once

#include "tarvik/constants/keys.h"

#include <string>
#include <utility>
#include <vector>

namespace tarvik {

// The codes by which one driver knows the keys: texts or numbers.
template <class Code>
class BaseDeviceKeyboard
{
public:
    using KeyMap = std::vector<std::pair<BaseKey, Code>>;

    virtual ~BaseDeviceKeyboard() = default;

    virtual Code operator[](const KeyChain& key) const = 0; // one key; ValueError for several
    std::vector<Code> translate(const KeyChain& keys) const
    {
        std::vector<Code> codes;
        for (BaseKey key : keys)
            codes.push_back((*this)[key]);
        return codes;
    }
    virtual std::vector<BaseKey> supported_modifier_keys() const
    {
        return {MODIFIER_KEYS.begin(), MODIFIER_KEYS.end()};
    }
    std::string dump_info() const; // the whole map, for logs

protected:
    explicit BaseDeviceKeyboard(const KeyMap& key_map) : key_map_(key_map) {}
    const Code* find(BaseKey key) const
    {
        for (const auto& [mapped, code] : key_map_)
            if (mapped == key)
                return &code;
        return nullptr;
    }

private:
    const KeyMap& key_map_; // a constant
};

// Keys without a code of their own go by their value: "a", "f5", "ctrlleft".
class TextKeyboard : public BaseDeviceKeyboard<std::string>
{
public:
    std::string operator[](const KeyChain& key) const override;

protected:
    using BaseDeviceKeyboard::BaseDeviceKeyboard;
};

class DesktopKeyboard : public TextKeyboard
{
public:
    DesktopKeyboard();
};

// The special characters of WebDriver.
class WebKeyboard : public TextKeyboard
{
public:
    WebKeyboard();
    std::vector<BaseKey> supported_modifier_keys() const override;
};

// The scan codes of a PC keyboard; extended ones have 0x100 added.
class RDPKeyboard : public BaseDeviceKeyboard<int>
{
public:
    RDPKeyboard();
    int operator[](const KeyChain& key) const override;
};

}
