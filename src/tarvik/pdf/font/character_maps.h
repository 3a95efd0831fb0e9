#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace tarvik::pdf {

// What the codes of a font mean as text. Where a file lists a code twice, its first text counts.
class UnicodeMap
{
public:
    UnicodeMap() = default;
    explicit UnicodeMap(std::string_view file); // the contents of a ToUnicode stream

    void add(std::uint32_t code, std::string text); // does nothing for a code that has a text already
    const std::string* find(std::uint32_t code) const;
    bool empty() const { return texts_.empty(); }

private:
    void add_range(std::uint32_t first, std::uint32_t last, std::string_view utf16);

    std::unordered_map<std::uint32_t, std::string> texts_;
    std::size_t listed_ = 0;
};

struct CharacterCode
{
    std::uint32_t code;
    int length; // in bytes
};

// Takes strings apart into codes, and tells which character of the font each of them shows.
class CharacterMap
{
public:
    explicit CharacterMap(std::string_view file);

    // One that every program must know, or that Debian's poppler-data has; null for an unknown name.
    static std::shared_ptr<const CharacterMap> named(const std::string& name);

    bool is_vertical() const { return is_vertical_; }
    CharacterCode next_code(std::string_view bytes) const; // of a string that is not empty
    std::uint32_t character(CharacterCode code) const;     // 0 when there is none
    void add_texts(UnicodeMap& texts) const;               // of its characters, where the codes are UTF-16

private:
    struct Range
    {
        int length;
        std::uint32_t first, last, character;
    };

    CharacterMap() = default;
    bool knows(CharacterCode code) const;
    int shortest_code() const;

    std::shared_ptr<const CharacterMap> base_;
    std::vector<Range> codes_;      // which codes there are; only their length and ends count
    std::vector<Range> characters_; // sorted
    bool is_vertical_ = false;
};

// The texts of a collection's characters, such as Adobe-Japan1; null for one that poppler-data does not have.
std::shared_ptr<const UnicodeMap> texts_of_collection(const std::string& name);

}
