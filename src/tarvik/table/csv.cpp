#include "tarvik/table/csv.h"

#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/table/errors.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

const std::string LINE_END = "\n";
constexpr std::size_t LONGEST_FIELD = 131'072; // a quote that nobody closed would swallow the whole file

}

void CsvFile::check() const
{
    if (!std::filesystem::is_regular_file(file_path.get()))
        throw FileNotFoundError("Invalid file provided for processing: " + file_path.get().string());
    for (const auto& [name, sign] : {std::pair("delimiter", std::optional(delimiter)),
                                     {"quotechar", quotechar},
                                     {"escapechar", escapechar}})
        if (sign && to_code_points(*sign).size() != 1)
            throw TypeError(fmt::format("\"{}\" must be a 1-character string", name));
}

CsvReader::CsvReader(const CsvFile& file)
    : dialect_(file), quotechar_(file.quotechar.value_or("")), escapechar_(file.escapechar.value_or("")),
      text_file_(file.file_path.get(), file.encoding)
{
    for (const std::string& sign : {dialect_.delimiter, quotechar_, escapechar_, LINE_END, std::string(" ")})
        if (!sign.empty() && (sign != " " || dialect_.skipinitialspace || dialect_.delimiter == " "))
            may_mean_[static_cast<unsigned char>(sign.front())] = true;
}

std::optional<ValueList> CsvReader::next()
{
    if (!has_more())
        return {};
    ValueList fields;
    if (take(LINE_END))
        return fields;
    fields.reserve(columns_);
    while (read_field(fields))
        ;
    columns_ = fields.size();
    return fields;
}

bool CsvReader::read_field(ValueList& fields)
{
    field_.clear();
    bool is_empty = true, in_quotes = false, was_quoted = false;
    for (;;) {
        read_letters();
        is_empty &= field_.empty();
        if (!has_more()) {
            if (in_quotes && dialect_.strict)
                throw CSVError("unexpected end of data");
            fields.push_back(value(was_quoted));
            return false;
        }
        if (take(escapechar_)) {
            field_ += has_more() ? text_[at_++] : '\n'; // as other readers see the end of a file
            is_empty = false;
        } else if (in_quotes) {
            if (!take(quotechar_))
                field_ += text_[at_++];
            else if (dialect_.doublequote && take(quotechar_))
                field_ += quotechar_;
            else {
                in_quotes = false;
                read_quote_end();
            }
        } else if (take(LINE_END)) {
            fields.push_back(value(was_quoted));
            return false;
        } else if (take(dialect_.delimiter)) {
            fields.push_back(value(was_quoted));
            return true;
        } else if (is_empty && dialect_.quoting != CsvFile::QUOTE_NONE && take(quotechar_)) {
            in_quotes = was_quoted = true;
            is_empty = false;
        } else if (is_empty && dialect_.skipinitialspace && text_[at_] == ' ') {
            ++at_;
        } else {
            field_ += text_[at_++];
            is_empty = false;
        }
    }
}

void CsvReader::read_letters()
{
    std::size_t start = at_;
    while (at_ < text_.size() && !may_mean_[static_cast<unsigned char>(text_[at_])])
        ++at_;
    field_.append(text_, start, at_ - start);
    if (field_.size() > LONGEST_FIELD)
        throw CSVError(fmt::format("field larger than field limit ({})", LONGEST_FIELD));
}

// What follows the quotes belongs to the field, and has no meaning at first.
void CsvReader::read_quote_end()
{
    if (!dialect_.doublequote || !has_more() || comes(LINE_END) || comes(dialect_.delimiter))
        return;
    if (dialect_.strict)
        throw CSVError(fmt::format("'{}' expected after '{}'", dialect_.delimiter, quotechar_));
    field_ += text_[at_++];
}

Value CsvReader::value(bool was_quoted) const
{
    if (dialect_.quoting != CsvFile::QUOTE_NONNUMERIC || was_quoted || field_.empty())
        return field_;
    if (auto number = number_from<double>(trim(field_)))
        return *number;
    throw ValueError("could not convert string to float: " + printed(field_));
}

bool CsvReader::has_more(std::size_t bytes)
{
    if (text_.size() - at_ >= bytes)
        return true;
    while (text_.size() - at_ < bytes && !is_all_read_) {
        text_.erase(0, std::exchange(at_, 0));
        is_all_read_ = !text_file_.read_more(text_);
    }
    return text_.size() - at_ >= bytes;
}

bool CsvReader::comes(const std::string& sign)
{
    if (sign.empty() || !has_more() || text_[at_] != sign.front())
        return false;
    return sign.size() == 1 || (has_more(sign.size()) && text_.compare(at_, sign.size(), sign) == 0);
}

bool CsvReader::take(const std::string& sign)
{
    bool is_there = comes(sign);
    if (is_there)
        at_ += sign.size();
    return is_there;
}

}
