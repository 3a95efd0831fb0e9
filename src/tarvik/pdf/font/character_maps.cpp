/*
 * Reads the two kinds of maps that fonts use: from codes to texts, and from the bytes of a string
 * to codes and on to characters of the font. Both constructors run through the file operator by
 * operator and act on the operands gathered before each "end..." operator. A CharacterMap may rest
 * on a base map, which it asks for whatever it does not list itself. Maps and collections found on
 * disk are kept for the life of the program and shared between threads behind locks.
 */
#include "tarvik/pdf/font/character_maps.h"

#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/operators.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <mutex>

namespace tarvik::pdf {

namespace {

const std::filesystem::path POPPLER_DATA = "/usr/share/poppler";
constexpr std::size_t MAX_CODES = 0x40000; // of one font, those that are listed again included

// Only the first four bytes count, and an empty string gives 0.
std::uint32_t big_endian(std::string_view bytes)
{
    std::uint32_t number = 0;
    for (char byte : bytes.substr(0, 4))
        number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

// Joins surrogate pairs: D83D DE00 gives 0x10000 + (0x3D << 10) + 0x200 = 0x1F600. Zeros and
// halves without a partner are dropped, so the result can be empty, which add() takes as no text.
std::string from_utf16(std::string_view bytes)
{
    std::string text;
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
        std::uint32_t unit = big_endian(bytes.substr(i, 2));
        if (unit >= 0xD800 && unit < 0xDC00 && i + 3 < bytes.size()) {
            std::uint32_t low = big_endian(bytes.substr(i + 2, 2));
            if (low >= 0xDC00 && low < 0xE000) {
                append_utf8(text, 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00));
                i += 2;
                continue;
            }
        }
        if (unit != 0 && (unit < 0xD800 || unit >= 0xE000))
            append_utf8(text, unit);
    }
    // A single byte is no UTF-16 unit, so it is taken as the number of the character itself.
    if (bytes.size() == 1 && bytes[0] != 0)
        append_utf8(text, static_cast<unsigned char>(bytes[0]));
    return text;
}

// Clamped before the conversion, which would be undefined for a negative or huge double.
std::uint32_t character_in(const Operand& operand)
{
    return static_cast<std::uint32_t>(std::clamp(operand.value, 0.0, 65535.0));
}

}

UnicodeMap::UnicodeMap(std::string_view file)
{
    OperatorReader reader(file);
    while (reader.next()) {
        const auto& operands = reader.operands();
        if (reader.name() == "endbfchar") {
            for (std::size_t i = 0; i + 1 < operands.size(); i += 2)
                add(big_endian(operands[i].text), from_utf16(operands[i + 1].text));
        } else if (reader.name() == "endbfrange") {
            // Each range is first, last and either the text of its first code or a list with one
            // text per code.
            for (std::size_t i = 0; i + 2 < operands.size(); i += 3) {
                std::uint32_t first = big_endian(operands[i].text), last = big_endian(operands[i + 1].text);
                if (operands[i + 2].kind != Operand::array) {
                    add_range(first, last, operands[i + 2].text);
                    continue;
                }
                // The list decides how many codes get a text; `last` is not looked at here.
                for (i += 3; i < operands.size() && operands[i].kind != Operand::array_end; ++i)
                    add(first++, from_utf16(operands[i].text));
                i -= 2; // the next range begins behind the end of the list
            }
        }
    }
}

// Codes listed again count towards the limit too, so it bounds the work as well as the memory.
void UnicodeMap::add(std::uint32_t code, std::string text)
{
    if (!text.empty() && ++listed_ <= MAX_CODES)
        texts_.try_emplace(code, std::move(text));
}

void UnicodeMap::add_range(std::uint32_t first, std::uint32_t last, std::string_view utf16)
{
    if (utf16.empty())
        return; // or the loop would end only behind the last of four billion codes
    std::string next(utf16);
    // Counts in 64 bits, since a 32-bit code could never get past a `last` of 0xFFFFFFFF.
    for (std::uint64_t code = first; code <= last && listed_ < MAX_CODES; ++code) {
        add(static_cast<std::uint32_t>(code), from_utf16(next));
        // Adds one to the text as a big-endian number, carrying to the left while a byte wraps to
        // 0: 00 FF becomes 01 00.
        for (std::size_t i = next.size(); i-- > 0 && ++next[i] == 0;) {
        }
    }
}

const std::string* UnicodeMap::find(std::uint32_t code) const
{
    auto found = texts_.find(code);
    return found == texts_.end() ? nullptr : &found->second;
}

CharacterMap::CharacterMap(std::string_view file)
{
    OperatorReader reader(file);
    while (reader.next()) {
        const auto& operands = reader.operands();
        auto length = [&](std::size_t i) {
            return static_cast<int>(std::min<std::size_t>(operands[i].text.size(), 4));
        };
        if (reader.name() == "usecmap" && !operands.empty()) {
            // Loads the base map now, through named(), which may in turn construct further maps.
            // An unknown name leaves `base_` null.
            base_ = named(std::string(operands.back().text));
        } else if (reader.name() == "def" && operands.size() == 2 && operands[0].text == "WMode") {
            is_vertical_ = operands[1].value == 1;
        } else if (reader.name() == "endcodespacerange") {
            for (std::size_t i = 0; i + 1 < operands.size(); i += 2)
                codes_.push_back(
                    {length(i), big_endian(operands[i].text), big_endian(operands[i + 1].text), 0});
        } else if (reader.name() == "endcidchar") {
            for (std::size_t i = 0; i + 1 < operands.size(); i += 2) {
                std::uint32_t code = big_endian(operands[i].text);
                characters_.push_back({length(i), code, code, character_in(operands[i + 1])});
            }
        } else if (reader.name() == "endcidrange") {
            for (std::size_t i = 0; i + 2 < operands.size(); i += 3)
                characters_.push_back({length(i), big_endian(operands[i].text),
                                       big_endian(operands[i + 1].text), character_in(operands[i + 2])});
        }
    }
    // A range of length 0 would make shortest_code() 0, and next_code() could then return a code
    // that uses up no bytes.
    std::erase_if(codes_, [](const Range& range) { return range.length == 0; });
    // Two-byte codes are assumed when nothing is declared. This also keeps the rule
    // shortest_code() needs: without codes of its own, a map has a base.
    if (codes_.empty() && !base_)
        codes_.push_back({2, 0, 0xFFFF, 0});
    // character() searches by this same key. The sort is stable, so of ranges with the same start
    // the one listed last is found.
    std::ranges::stable_sort(characters_, {},
                             [](const Range& range) { return std::pair(range.length, range.first); });
}

// Unknown names are not remembered, so they are looked for again at each call.
std::shared_ptr<const CharacterMap> CharacterMap::named(const std::string& name)
{
    static std::recursive_mutex mutex; // a map may be built on another one
    static std::map<std::string, std::shared_ptr<const CharacterMap>> known;
    std::scoped_lock lock(mutex);
    if (auto found = known.find(name); found != known.end())
        return found->second;

    std::shared_ptr<CharacterMap> map;
    if (name == "Identity-H" || name == "Identity-V") {
        map.reset(new CharacterMap);
        // One range from 0 to 0xFFFF that starts at character 0, so each two-byte code is its own
        // character.
        map->codes_ = map->characters_ = {{2, 0, 0xFFFF, 0}};
        map->is_vertical_ = name.back() == 'V';
    } else if (std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '-'; })) {
        // With an error code, a missing directory gives an empty loop instead of an exception.
        std::error_code ignored;
        for (const auto& collection : std::filesystem::directory_iterator(POPPLER_DATA / "cMap", ignored))
            if (auto file = collection.path() / name;
                !name.empty() && std::filesystem::is_regular_file(file, ignored))
                map = std::make_shared<CharacterMap>(read_file(file));
    }
    return map ? known.emplace(name, map).first->second : nullptr;
}

// Every byte must lie between the bytes at the same place, not just the whole number between the
// ends. In 8140 to 9FFC, 8200 is not a code, because its second byte 00 is below 40.
bool CharacterMap::knows(CharacterCode code) const
{
    return std::ranges::any_of(
               codes_,
               [&](const Range& range) {
                   if (range.length != code.length)
                       return false;
                   for (int shift = 0; shift < 8 * range.length; shift += 8) {
                       auto byte = [&](std::uint32_t number) { return number >> shift & 0xFF; };
                       if (byte(code.code) < byte(range.first) || byte(code.code) > byte(range.last))
                           return false;
                   }
                   return true;
               }) ||
           (base_ && base_->knows(code));
}

int CharacterMap::shortest_code() const
{
    return codes_.empty() ? base_->shortest_code() : std::ranges::min(codes_, {}, &Range::length).length;
}

// The shortest known code wins. If none fits, as many bytes are taken as the shortest code has, or
// what is left of the string, so a string that is not empty always gets shorter.
CharacterCode CharacterMap::next_code(std::string_view bytes) const
{
    for (int length = 1; length <= 4 && length <= static_cast<int>(bytes.size()); ++length)
        if (CharacterCode code{big_endian(bytes.substr(0, static_cast<std::size_t>(length))), length};
            knows(code))
            return code;
    int length = std::min(shortest_code(), static_cast<int>(bytes.size()));
    return {big_endian(bytes.substr(0, static_cast<std::size_t>(length))), length};
}

std::uint32_t CharacterMap::character(CharacterCode code) const
{
    // Finds the last range that starts at or before the code. With 0x20 to 0x7E starting at
    // character 1, code 0x41 gives 1 + 0x21 = 34.
    auto after =
        std::ranges::upper_bound(characters_, std::pair(code.length, code.code), {},
                                 [](const Range& range) { return std::pair(range.length, range.first); });
    if (after != characters_.begin()) {
        const Range& range = *std::prev(after);
        if (range.length == code.length && code.code <= range.last)
            return range.character + (code.code - range.first);
    }
    return base_ ? base_->character(code) : 0;
}

// Turns the map round: the code is the text and the character becomes the key. Surrogates are left
// out, since one half alone is no character.
void CharacterMap::add_texts(UnicodeMap& texts) const
{
    for (const Range& range : characters_)
        for (std::uint32_t code = range.first; range.length == 2 && code <= range.last; ++code)
            if (char32_t same = code; code < 0xD800 || code >= 0xE000)
                texts.add(range.character + (code - range.first), to_utf8({&same, 1}));
}

std::shared_ptr<const UnicodeMap> texts_of_collection(const std::string& name)
{
    // The maps of the second column know a few characters that the lists of texts leave out.
    static const std::map<std::string, std::string> COLLECTIONS{{"Adobe-CNS1", "UniCNS-UCS2-H"},
                                                                {"Adobe-GB1", "UniGB-UCS2-H"},
                                                                {"Adobe-Japan1", "UniJIS-UCS2-H"},
                                                                {"Adobe-Korea1", "UniKS-UCS2-H"}};
    static std::mutex mutex;
    static std::map<std::string, std::shared_ptr<const UnicodeMap>> known;
    // Held while CharacterMap::named() takes its own lock below. That is no deadlock, as named()
    // never calls back into this function.
    std::scoped_lock lock(mutex);
    if (auto found = known.find(name); found != known.end())
        return found->second;
    auto collection = COLLECTIONS.find(name);
    if (collection == COLLECTIONS.end())
        return nullptr;
    auto texts = std::make_shared<UnicodeMap>();
    std::uint32_t character = 0;
    // The line number, from 0, is the character, and the line holds its code point in hexadecimal.
    // A line without one must still be counted, or all later characters would shift.
    for (const std::string& line : split(read_file(POPPLER_DATA / "cidToUnicode" / name), "\n")) {
        if (auto code = static_cast<char32_t>(std::strtoul(line.c_str(), nullptr, 16)))
            texts->add(character, to_utf8({&code, 1}));
        ++character;
    }
    // Comes after the list because add() keeps the first text: the map only fills gaps.
    if (auto map = CharacterMap::named(collection->second))
        map->add_texts(*texts);
    return known.emplace(name, std::move(texts)).first->second;
}

}
