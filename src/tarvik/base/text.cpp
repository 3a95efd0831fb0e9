/*
 * Converts between UTF-8, code points, hexadecimal and Base64, and holds small helpers for
 * strings. Decoding goes through next_code_point, so to_code_points and valid_utf8 agree on what
 * is broken, and encoding goes through append_utf8. Both Base64 writers share one routine and
 * differ in their alphabet. Random bytes come from OpenSSL.
 */
#include "tarvik/base/text.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"

#include <algorithm>
#include <array>
#include <openssl/rand.h>

namespace tarvik {

namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;

// Reads one code point and moves `at` behind it; one bad byte is one replacement character.
char32_t next_code_point(std::string_view text, std::size_t& at)
{
    auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char lead = byte(at++);
    if (lead < 0x80)
        return lead;
    // The number of bytes that must follow. Continuation bytes get 0, and so do 0xC0 and 0xC1,
    // which could only begin overlong forms. Leads from 0xF5 on get 2 here and are turned away by
    // the next check.
    int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC2 ? 1 : 0;
    // `at` is already behind the lead, so each failure here or below skips that one byte and the
    // next call starts at the following one: E2 82 at the end of the text gives two replacement
    // characters.
    if (more == 0 || lead >= 0xF5 || at + more > text.size())
        return REPLACEMENT;
    // The mask keeps the payload of the lead: 0x1F, 0x0F or 0x07 for one, two or three more bytes.
    // C3 A9 gives 3, then 3 << 6 | 0x29 = 0xE9.
    char32_t point = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80)
            return REPLACEMENT;
        point = point << 6 | (byte(at + i) & 0x3F);
    }
    static constexpr char32_t SMALLEST[] = {0, 0x80, 0x800, 0x10000};
    // Turns away overlong forms, such as E0 80 AF for a slash, as well as surrogates and what lies
    // beyond Unicode.
    if (point < SMALLEST[more] || point > 0x10FFFF || (point >= 0xD800 && point < 0xE000))
        return REPLACEMENT;
    at += more;
    return point;
}

std::string base64(std::span<const std::uint8_t> bytes, const char* alphabet)
{
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
        // Three bytes fill 24 bits, read as four digits of six bits; bytes missing at the end
        // count as zero.
        std::uint32_t group = bytes[i] << 16;
        group |= count > 1 ? bytes[i + 1] << 8 : 0;
        group |= count > 2 ? bytes[i + 2] : 0;
        // `count` bytes need count + 1 digits and padding fills the rest: the single byte 0x4D
        // gives TQ==.
        for (std::size_t digit = 0; digit < 4; ++digit)
            text += digit <= count ? alphabet[group >> (18 - 6 * digit) & 0x3F] : '=';
    }
    return text;
}

}

std::u32string to_code_points(std::string_view text)
{
    std::u32string points;
    // Enough in all cases, since a code point takes at least one byte.
    points.reserve(text.size());
    for (std::size_t at = 0; at < text.size();)
        points += next_code_point(text, at);
    return points;
}

void append_utf8(std::string& text, char32_t point)
{
    if (point < 0x80) {
        text += static_cast<char>(point);
        return;
    }
    // The code point is not checked here; it must not exceed 0x10FFFF.
    int more = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    static constexpr unsigned char LEADS[] = {0, 0xC0, 0xE0, 0xF0};
    // U+20AC has two more bytes: the lead is 0xE0 | 2 = E2, and the loop adds 82 and AC, highest
    // bits first.
    text += static_cast<char>(LEADS[more] | point >> (6 * more));
    for (int i = more - 1; i >= 0; --i)
        text += static_cast<char>(0x80 | (point >> (6 * i) & 0x3F));
}

std::string to_utf8(std::u32string_view points)
{
    std::string text;
    text.reserve(points.size());
    for (char32_t point : points)
        append_utf8(text, point);
    return text;
}

std::string valid_utf8(std::string_view text)
{
    std::string valid;
    // Only a first guess: a bad byte grows to the three bytes of U+FFFD.
    valid.reserve(text.size());
    for (std::size_t at = 0; at < text.size();)
        append_utf8(valid, next_code_point(text, at));
    return valid;
}

bool is_ascii(std::string_view text)
{
    return std::ranges::none_of(text, [](char c) { return static_cast<unsigned char>(c) >= 0x80; });
}

// Gives one part more than there are separators, so "a,,b" has an empty part in the middle and an
// empty text gives one empty part. The separator must not be empty, or the loop would not move on.
std::vector<std::string> split(std::string_view text, std::string_view separator)
{
    std::vector<std::string> parts;
    std::size_t start = 0;
    for (auto end = text.find(separator); end != text.npos; end = text.find(separator, start)) {
        parts.emplace_back(text.substr(start, end - start));
        start = end + separator.size();
    }
    parts.emplace_back(text.substr(start));
    return parts;
}

std::string join(const std::vector<std::string>& parts, std::string_view separator)
{
    std::string text;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (i > 0)
            text += separator;
        text += parts[i];
    }
    return text;
}

std::string replace_all(std::string text, std::string_view from, std::string_view to)
{
    // An empty `from` would match everywhere; the text then comes back unchanged.
    auto at = from.empty() ? text.npos : text.find(from);
    if (at == text.npos)
        return text;
    std::string replaced;
    std::size_t done = 0;
    // The search goes on in the old text behind the last match, so what a replacement creates is
    // not replaced again: aa to a turns aaaa into aa.
    for (; at != text.npos; at = text.find(from, done)) {
        replaced.append(text, done, at - done).append(to);
        done = at + from.size();
    }
    return replaced.append(text, done);
}

std::string trim(std::string_view text)
{
    constexpr std::string_view SPACE = " \t\n\r\f\v";
    auto first = text.find_first_not_of(SPACE);
    // Once a first character is found, there is a last one too, so the second search cannot fail.
    return first == text.npos ? ""
                              : std::string(text.substr(first, text.find_last_not_of(SPACE) - first + 1));
}

std::string ascii_lower(std::string text)
{
    for (char& c : text)
        c = ascii::is_capital(c) ? static_cast<char>(c + 32) : c;
    return text;
}

std::string ascii_upper(std::string text)
{
    for (char& c : text)
        c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
    return text;
}

std::string to_hex(std::span<const std::uint8_t> bytes)
{
    std::string text;
    text.reserve(bytes.size() * 2);
    for (std::uint8_t byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string to_base64(std::span<const std::uint8_t> bytes)
{
    return base64(bytes, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/");
}

std::string to_url_safe_base64(std::span<const std::uint8_t> bytes)
{
    return base64(bytes, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_");
}

std::vector<std::uint8_t> from_base64(std::string_view text)
{
    static const auto digits = [] {
        std::array<std::int8_t, 256> table;
        table.fill(-1);
        for (int i = 0; i < 26; ++i) {
            table['A' + i] = static_cast<std::int8_t>(i);
            table['a' + i] = static_cast<std::int8_t>(26 + i);
        }
        for (int i = 0; i < 10; ++i)
            table['0' + i] = static_cast<std::int8_t>(52 + i);
        table['+'] = table['-'] = 62;
        table['/'] = table['_'] = 63;
        return table;
    }();
    // Cuts padding and line ends at the end. If nothing else is there, npos + 1 wraps to 0 and the
    // text becomes empty. A = further inside is refused below.
    text = text.substr(0, text.find_last_not_of("=\r\n") + 1);
    std::vector<std::uint8_t> bytes;
    bytes.reserve(text.size() * 3 / 4);
    std::uint32_t group = 0;
    int bits = 0;
    for (unsigned char c : text) {
        if (c == '\n' || c == '\r')
            continue;
        if (digits[c] < 0)
            throw ValueError("The text is not Base64.");
        group = group << 6 | static_cast<std::uint32_t>(digits[c]);
        bits += 6;
        // A byte is due as soon as eight bits are there; the cast drops higher bits that were
        // written before. TQ gives 19 << 6 | 16 = 1232, and 1232 >> 4 = 0x4D. The four bits left
        // over are dropped.
        if (bits >= 8) {
            bits -= 8;
            bytes.push_back(static_cast<std::uint8_t>(group >> bits));
        }
    }
    return bytes;
}

std::vector<std::uint8_t> random_bytes(std::size_t count)
{
    std::vector<std::uint8_t> bytes(count);
    // RAND_bytes takes an int, so `count` must fit into one.
    if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1)
        throw RuntimeError("The system gave no random numbers.");
    return bytes;
}

std::vector<std::uint8_t> uuid4_bytes()
{
    auto bytes = random_bytes(16);
    // The upper half of byte 6 holds the version, 4, and the top two bits of byte 8 the variant,
    // binary 10. The other 122 bits stay random.
    bytes[6] = (bytes[6] & 0x0F) | 0x40;
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    return bytes;
}

std::string uuid4()
{
    std::string text = to_hex(uuid4_bytes());
    // From the back, so that a dash put in does not shift the positions still to come.
    for (std::size_t at : {20, 16, 12, 8})
        text.insert(at, "-");
    return text;
}

// Only a view: the text must outlive it and stay unchanged meanwhile.
std::span<const std::uint8_t> as_bytes(std::string_view text)
{
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

}
