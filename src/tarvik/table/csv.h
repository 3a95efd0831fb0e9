#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/record/value.h"
#include "tarvik/table/text_file.h"

#include <array>
#include <optional>
#include <string>

namespace tarvik {

// A CSV file and how it separates its fields. The signs are single characters.
struct CsvFile
{
    Required<std::filesystem::path> file_path;
    std::string delimiter = ",", encoding = "utf-8";
    std::optional<std::string> quotechar = "\""; // nothing = there is none
    std::optional<std::string> escapechar;       // takes the meaning from the next character
    bool doublequote = true;                     // two quotes inside quotes are one
    bool skipinitialspace = false;
    int quoting = 0;     // see below
    bool strict = false; // refuses what other programs overlook

    // The numbers that scripts know from their own CSV module:
    static constexpr int QUOTE_NONNUMERIC = 2; // what stands without quotes is a number
    static constexpr int QUOTE_NONE = 3;       // quotes are letters like others

    void check() const; // throws FileNotFoundError, TypeError
};

// The lines of a CSV file, each a list of texts. An empty line has none.
class CsvReader
{
public:
    explicit CsvReader(const CsvFile& file);

    // Nothing behind the last line. Throws CSVError, UnicodeError, and ValueError for a number that is none.
    std::optional<ValueList> next();

private:
    bool read_field(ValueList& fields); // whether another one follows on the line
    void read_letters();                // up to one that may have a meaning
    void read_quote_end();
    Value value(bool was_quoted) const;
    bool has_more(std::size_t bytes = 1);
    bool comes(const std::string& sign);
    bool take(const std::string& sign);

    const CsvFile dialect_;
    const std::string quotechar_, escapechar_; // empty = there is none
    TextFile text_file_;
    std::array<bool, 256> may_mean_{}; // by the first byte

    std::string text_; // what was read of the file
    std::size_t at_ = 0;
    bool is_all_read_ = false;
    std::string field_;
    std::size_t columns_ = 0; // of the last line
};

}
