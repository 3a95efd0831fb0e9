/*
 * Brings texts into an ASCII form in which they can be compared. normalize_string drops wide signs
 * at the ends, looks up the ASCII form of what is left and sets signs apart as words; an ASCII
 * text needs only the last step. normalize_string_for_regex keeps the characters and only adds
 * blanks around signs. The whitelist decides which wide signs survive alone, and each access to it
 * takes its mutex.
 */
#include "tarvik/text/normalize.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"
#include "tarvik/text/transliteration_table.h"

#include <mutex>

namespace tarvik {

namespace {

bool is_wide(char32_t c) // three bytes or more in UTF-8
{
    return c >= 0x800;
}

std::string_view ascii_form(char32_t c)
{
    // The places are offsets into one long text of forms that end with a null, and start at 0x80,
    // so c must not be below that. Characters beyond 0xFFFF have no entry and become nothing.
    return c < 0x10000 ? ASCII_FORMS + ASCII_FORM_PLACES[c - 0x80] : "";
}

std::string to_ascii(std::u32string_view text)
{
    std::string ascii;
    ascii.reserve(text.size());
    for (char32_t c : text) {
        if (c < 0x80)
            ascii += static_cast<char>(c);
        else
            ascii += ascii_form(c);
    }
    return ascii;
}

std::u32string_view without_wide_ends(std::u32string_view text)
{
    // White space goes first, so that a lone sign with blanks around it is recognised as alone.
    while (!text.empty() && is_white_space(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && is_white_space(text.back()))
        text.remove_suffix(1);
    constexpr char32_t ELLIPSIS = 0x2026; // as a caption it is the same as three points
    // "€" alone stays because its form "EUR" is in the whitelist, but "€5" becomes "5" further
    // down.
    if (text.size() == 1) {
        const bool is_kept = !is_wide(text.front()) || text.front() == ELLIPSIS ||
                             is_unidecoded_char(ascii_form(text.front()));
        return is_kept ? text : std::u32string_view();
    }
    while (!text.empty() && is_wide(text.front()))
        text.remove_prefix(1);
    if (!text.empty() && is_wide(text.back()))
        text.remove_suffix(1);
    return text;
}

std::string with_signs_as_words(std::string_view ascii)
{
    std::string words;
    words.reserve(ascii.size() + 8);
    // Set after a blank and after a sign, so the next character starts a new word: "12.5  kg"
    // becomes "12 . 5 kg". A blank is written only with the character after it, so none is left at
    // the end.
    bool new_word = false;
    for (char c : ascii) {
        bool in_word = ascii::is_letter_or_digit(c);
        if (!in_word && is_white_space(static_cast<unsigned char>(c))) {
            new_word = true;
            continue;
        }
        if ((new_word || !in_word) && !words.empty())
            words += ' ';
        words += c;
        new_word = !in_word;
    }
    return words;
}

struct Whitelist
{
    std::mutex mutex;
    // Holds ASCII forms, not the signs themselves. std::less<> allows a lookup by string_view
    // without making a string.
    std::set<std::string, std::less<>> symbols{"_", "EUR", "$", "%", "-", "/", "@", "\\"};
    std::string added;
};

Whitelist& whitelist()
{
    static Whitelist instance;
    return instance;
}

}

std::string to_ascii(std::string_view text)
{
    return is_ascii(text) ? std::string(text) : to_ascii(to_code_points(text));
}

std::string normalize_string(std::string_view text)
{
    if (is_ascii(text))
        return with_signs_as_words(text);
    return with_signs_as_words(to_ascii(without_wide_ends(to_code_points(text))));
}

std::set<std::string> unidecoded_chars()
{
    std::scoped_lock lock(whitelist().mutex);
    // A copy, so the caller can walk through it without the lock.
    return {whitelist().symbols.begin(), whitelist().symbols.end()};
}

bool is_unidecoded_char(std::string_view ascii_form)
{
    std::scoped_lock lock(whitelist().mutex);
    return whitelist().symbols.contains(ascii_form);
}

void add_whitelist_unidecode_symbol(std::string_view symbol)
{
    if (!is_ascii(symbol))
        throw UnicodeError("The symbol '" + std::string(symbol) +
                           "' is not ASCII. Add its ASCII form instead, here '" + to_ascii(symbol) + "'.");
    std::scoped_lock lock(whitelist().mutex);
    // A symbol that is already there is not listed as added again.
    if (whitelist().symbols.emplace(symbol).second)
        whitelist().added += " " + std::string(symbol);
}

std::string added_unidecode_symbols()
{
    std::scoped_lock lock(whitelist().mutex);
    return whitelist().added;
}

std::string normalize_string_for_regex(std::string_view text)
{
    std::string spaced;
    spaced.reserve(text.size() + 16);
    // Lets two signs each have their own blanks: "a+-b" becomes "a +  - b" with two blanks in the
    // middle, just as two patterns " \+ " and " - " in a row need them. A blank in the text
    // between the signs changes nothing.
    bool after_sign = false; // nothing but one blank since the last sign
    for (char32_t c : to_code_points(text)) {
        bool after_blank = spaced.ends_with(' ');
        if (c == ' ') {
            if (!after_blank)
                spaced += ' ';
            continue;
        }
        bool sign = is_special(c);
        if (sign && (after_sign || !after_blank))
            spaced += ' ';
        append_utf8(spaced, c);
        if (sign)
            spaced += ' ';
        after_sign = sign;
    }
    return spaced;
}

}
