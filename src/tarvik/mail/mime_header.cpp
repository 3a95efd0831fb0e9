#include "tarvik/mail/mime_header.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/http/url.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr std::size_t LONGEST_WORD = 75 - std::string_view("=?utf-8?q?"
                                                           "?=")
                                              .size();
constexpr std::size_t LINE_LENGTH = 78;

using ascii::is_letter_or_digit;

std::string quoted_printable(std::string_view text)
{
    std::string encoded;
    for (char c : text) {
        if (is_letter_or_digit(c) || (c && std::string_view("!*+-/").find(c) != std::string_view::npos))
            encoded += c;
        else if (c == ' ')
            encoded += '_';
        else
            encoded += fmt::format("={:02X}", static_cast<unsigned char>(c));
    }
    return encoded;
}

std::string base64(std::string_view text)
{
    return to_base64(as_bytes(text));
}

std::string quoted(std::string_view text)
{
    return "\"" + replace_all(replace_all(std::string(text), "\\", "\\\\"), "\"", "\\\"") + "\"";
}

}

void require_one_line(std::string_view what, std::string_view text)
{
    if (text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos)
        throw ValueError(fmt::format("The {} {} must not contain a line break.", what, printed(text)));
}

std::string encoded_words(std::string_view text)
{
    bool is_mostly_letters = quoted_printable(text).size() <= base64(text).size();
    auto encode = is_mostly_letters ? quoted_printable : base64;
    std::vector<std::string> words;
    std::string piece; // as much as one word holds
    auto finish = [&] {
        words.push_back(fmt::format("=?utf-8?{}?{}?=", is_mostly_letters ? 'q' : 'b', encode(piece)));
        piece.clear();
    };
    for (char32_t point : to_code_points(text)) {
        std::string longer = piece;
        append_utf8(longer, point);
        if (encode(longer).size() > LONGEST_WORD) {
            finish();
            append_utf8(piece, point);
        } else {
            piece = std::move(longer);
        }
    }
    if (!piece.empty())
        finish();
    return join(words, " ");
}

std::string display_form(std::string_view name, std::string_view address)
{
    require_one_line("name", name);
    require_one_line("address", address);
    if (name.empty())
        return std::string(address);
    bool is_plain =
        std::ranges::all_of(name, [](char c) { return is_letter_or_digit(c) || c == ' ' || c == '-'; });
    std::string form = !is_ascii(name) ? encoded_words(name) : is_plain ? std::string(name) : quoted(name);
    return fmt::format("{} <{}>", form, address);
}

std::string header_line(std::string_view name, std::string_view value)
{
    require_one_line(name, value);
    std::string text = fmt::format("{}:", name);
    std::size_t length = text.size();
    for (const std::string& word : split(value, " ")) {
        bool fits = length + 1 + word.size() <= LINE_LENGTH || word.empty() || length == name.size() + 1;
        text += fits ? " " : "\r\n ";
        text += word;
        length = (fits ? length : 0) + 1 + word.size();
    }
    return text + "\r\n";
}

bool is_token(std::string_view text)
{
    constexpr std::string_view SPECIALS = "()<>@,;:\\\"/[]?= \t'%*";
    return !text.empty() && std::ranges::all_of(text, [&](char c) {
        return c > ' ' && c < 0x7f && SPECIALS.find(c) == SPECIALS.npos;
    });
}

std::string header_parameter(std::string_view name, std::string_view value)
{
    require_one_line(name, value);
    if (!is_ascii(value))
        return fmt::format("{}*=utf-8''{}", name, url_encoded(value));
    return fmt::format("{}={}", name, quoted(value));
}

}
