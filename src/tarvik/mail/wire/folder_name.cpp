/*
 * Translates folder names between UTF-8 and the alphabet of IMAP, in which printable ASCII stands
 * for itself and other characters go as runs of base64 over UTF-16 between "&" and "-". Both
 * directions walk through the name and leave the runs to `encoded_run` and `decoded_run`.
 */
#include "tarvik/mail/wire/folder_name.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik {

namespace {

// "ü" is U+00FC, so the bytes 00 FC, in base64 "APw=", and the result is "&APw-".
std::string encoded_run(std::u32string_view run)
{
    std::vector<std::uint8_t> bytes; // UTF-16, most significant byte first
    auto add = [&](char32_t unit) {
        bytes.push_back(static_cast<std::uint8_t>(unit >> 8));
        bytes.push_back(static_cast<std::uint8_t>(unit));
    };
    for (char32_t c : run) {
        if (c >= 0x10000) {
            // U+1F600 becomes the halves D83D and DE00.
            add(0xD800 + ((c - 0x10000) >> 10));
            add(0xDC00 + ((c - 0x10000) & 0x3FF));
        } else {
            add(c);
        }
    }
    std::string text = to_base64(bytes);
    text.erase(std::min(text.find('='), text.size()));
    std::ranges::replace(text, '/', ',');
    return "&" + text + "-";
}

std::u32string decoded_run(std::string run)
{
    std::ranges::replace(run, ',', '/');
    // Puts back the padding that the name goes without: "APw" lacks one "=", and a length
    // divisible by four gets none.
    run.append((4 - run.size() % 4) % 4, '=');
    std::vector<std::uint8_t> bytes = from_base64(run);
    std::u32string text;
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
        char32_t unit = static_cast<char32_t>(bytes[i] << 8 | bytes[i + 1]);
        bool is_second_half =
            unit >= 0xDC00 && unit < 0xE000 && !text.empty() && text.back() >= 0xD800 && text.back() < 0xDC00;
        if (is_second_half)
            text.back() = 0x10000 + ((text.back() - 0xD800) << 10) + (unit - 0xDC00);
        else
            text += unit;
    }
    return text;
}

}

std::string to_imap_name(std::string_view name)
{
    std::string encoded;
    std::u32string run;
    auto end_run = [&] {
        if (!run.empty())
            encoded += encoded_run(run);
        run.clear();
    };
    for (char32_t c : to_code_points(name)) {
        if (c < ' ' || c > '~') {
            run += c;
            continue;
        }
        // The run has to end before the plain character, or the two would change places.
        end_run();
        encoded += static_cast<char>(c);
        if (c == '&')
            encoded += '-';
    }
    end_run();
    return encoded;
}

std::string from_imap_name(std::string_view name)
{
    std::string text;
    while (!name.empty()) {
        auto start = std::min(name.find('&'), name.size());
        text += name.substr(0, start);
        name.remove_prefix(start);
        auto end = name.find('-');
        if (end == name.npos)
            break;
        try {
            // "&-" is the sign "&" itself, with nothing between to decode.
            text += end == 1 ? "&" : to_utf8(decoded_run(std::string(name.substr(1, end - 1))));
        } catch (const ValueError&) {
            // A run that is no base64 stays as it came, with its "&" and "-".
            text += name.substr(0, end + 1);
        }
        name.remove_prefix(end + 1);
    }
    // `name` still holds something when an "&" had no "-" behind it; that rest is kept too.
    return valid_utf8(text + std::string(name));
}

}
