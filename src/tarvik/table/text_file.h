#pragma once

#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

struct UConverter;

namespace tarvik {

// A text file in any encoding, read piece by piece as UTF-8. Every kind of line end becomes a line feed.
class TextFile
{
public:
    // The mark with which spreadsheets begin a file of UTF-8 is left out. Throws FileNotFoundError, and
    // ValueError for an encoding that nobody knows.
    TextFile(const std::filesystem::path& file, const std::string& encoding);

    // Adds the next piece; false when there was none left. Throws UnicodeError for bytes that are no text in
    // the encoding.
    bool read_more(std::string& text);

private:
    void decode(std::string_view bytes, bool is_last, std::string& text);

    const std::filesystem::path path_;
    std::ifstream file_;
    const std::string encoding_;
    const bool is_utf8_;
    std::unique_ptr<UConverter, void (*)(UConverter*)> from_, to_;
    bool skips_mark_, ends_in_return_ = false, is_clean_ = true;
};

}
