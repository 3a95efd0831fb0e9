#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// UTF-8 to code points and back. Bytes that are no UTF-8 become U+FFFD.
std::u32string to_code_points(std::string_view text);
std::string to_utf8(std::u32string_view code_points);
void append_utf8(std::string& text, char32_t code_point);
std::string valid_utf8(std::string_view text);
bool is_ascii(std::string_view text);

std::vector<std::string> split(std::string_view text, std::string_view separator);
std::string join(const std::vector<std::string>& parts, std::string_view separator);
std::string replace_all(std::string text, std::string_view from, std::string_view to);
std::string trim(std::string_view text); // ASCII white space at both ends
std::string ascii_lower(std::string text);
std::string ascii_upper(std::string text);

std::string to_hex(std::span<const std::uint8_t> bytes);
std::string to_base64(std::span<const std::uint8_t> bytes);
std::string to_url_safe_base64(std::span<const std::uint8_t> bytes); // with padding
// Accepts both alphabets; throws ValueError for anything else.
std::vector<std::uint8_t> from_base64(std::string_view text);

std::vector<std::uint8_t> random_bytes(std::size_t count);
std::vector<std::uint8_t> uuid4_bytes();
std::string uuid4(); // 8-4-4-4-12 lower-case hexadecimal

std::span<const std::uint8_t> as_bytes(std::string_view text);

}
