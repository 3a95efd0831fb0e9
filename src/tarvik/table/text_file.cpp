/*
 * Reads a text file in pieces of 64 KB and gives it out as UTF-8 with "\n" as the line end. Each
 * read_more appends one piece to the caller's text and returns false once the end of the file is
 * reached, possibly with text added by that same call. A letter or a "\r\n" may be split between
 * two pieces, so the converter and the flags carry over from call to call.
 */
#include "tarvik/table/text_file.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <array>
#include <unicode/ucnv.h>

namespace tarvik {

namespace {

constexpr std::string_view MARK = "\xEF\xBB\xBF";

std::string plain_name(const std::string& encoding)
{
    std::string name = ascii_lower(encoding);
    return name == "utf-8-sig" || name == "utf_8_sig" || name == "utf8" ? "utf-8" : name;
}

// In place, since this runs over every letter of a file.
void unite_line_ends(std::string& text, std::size_t start)
{
    std::size_t end = text.find('\r', start);
    if (end == text.npos)
        return;
    // Writing never overtakes reading: in "a\r\nb" the "\n" goes to place 1, the old one is
    // skipped, "b" moves to place 2 and the size becomes 3.
    for (std::size_t i = end; i < text.size(); ++i) {
        bool is_return = text[i] == '\r';
        text[end++] = is_return ? '\n' : text[i];
        if (is_return && i + 1 < text.size() && text[i + 1] == '\n')
            ++i;
    }
    text.resize(end);
}

UConverter* open_converter(const std::string& name)
{
    UErrorCode status = U_ZERO_ERROR;
    // ICU would take an empty name for the default encoding of the system, so it is refused here.
    UConverter* converter = name.empty() ? nullptr : ucnv_open(name.c_str(), &status);
    if (!converter || U_FAILURE(status))
        throw ValueError("Unknown encoding: '" + name + "'. Use for example utf-8, cp1250 or iso-8859-2.");
    // Makes wrong bytes an error; by default ICU would put a substitute letter in their place.
    ucnv_setToUCallBack(converter, UCNV_TO_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &status);
    return converter;
}

}

TextFile::TextFile(const std::filesystem::path& file, const std::string& encoding)
    : path_(file), file_(file, std::ios::binary), encoding_(plain_name(encoding)),
      is_utf8_(encoding_ == "utf-8"), from_(open_converter(encoding_), ucnv_close),
      to_(open_converter("utf-8"), ucnv_close), skips_mark_(is_utf8_)
{
    if (!file_)
        throw FileNotFoundError("The file '" + file.string() + "' cannot be opened.");
}

bool TextFile::read_more(std::string& text)
{
    std::array<char, 65'536> buffer;
    file_.read(buffer.data(), buffer.size());
    std::string_view bytes(buffer.data(), static_cast<std::size_t>(file_.gcount()));
    std::size_t start = text.size();
    // ASCII is the same in UTF-8 and can skip the converter, but not while that still holds the
    // first bytes of a letter.
    if (is_utf8_ && is_clean_ && is_ascii(bytes))
        text += bytes;
    else
        decode(bytes, !file_, text);
    if (skips_mark_ && text.size() >= start + MARK.size()) {
        if (std::string_view(text).substr(start).starts_with(MARK))
            text.erase(start, MARK.size());
        skips_mark_ = false;
    }
    // The "\r" at the end of the piece before has already become a line end, so this "\n" is its
    // second half.
    if (ends_in_return_ && text.size() > start && text[start] == '\n')
        text.erase(start, 1);
    // Must come before the line ends are united, which turns a "\r" at the end into "\n".
    if (text.size() > start)
        ends_in_return_ = text.back() == '\r';
    unite_line_ends(text, start);
    return static_cast<bool>(file_);
}

void TextFile::decode(std::string_view bytes, bool is_last, std::string& text)
{
    std::array<UChar, 8192> middle;
    UChar *middle_start = middle.data(), *middle_end = middle.data();
    std::array<char, 65'536> buffer;
    const char* source = bytes.data();
    // Goes on while the output buffer was too small; source and the middle pointers remember how
    // far it came.
    for (UErrorCode status = U_BUFFER_OVERFLOW_ERROR; status == U_BUFFER_OVERFLOW_ERROR;) {
        status = U_ZERO_ERROR;
        char* target = buffer.data();
        ucnv_convertEx(to_.get(), from_.get(), &target, buffer.data() + buffer.size(), &source,
                       bytes.data() + bytes.size(), middle.data(), &middle_start, &middle_end,
                       middle.data() + middle.size(), false, is_last, &status);
        text.append(buffer.data(), target);
        if (U_FAILURE(status) && status != U_BUFFER_OVERFLOW_ERROR)
            throw UnicodeError("'" + path_.string() + "' is not saved in the encoding " + encoding_ +
                               ". Save it in that one, or name its own where you can, such as cp1250.");
    }
    // Bytes of a longer UTF-8 letter have the high bit set, so an ASCII byte at the end means that
    // no letter is cut off.
    is_clean_ = is_last || !(static_cast<unsigned char>(bytes.empty() ? 0 : bytes.back()) & 0x80);
}

}
