/*
 * Reads the XML of an Excel sheet in two passes. SheetExtent goes through the whole sheet in its
 * constructor and keeps its size and merged ranges. SheetRows gives the rows one by one: start
 * notes the place, type and style of a cell, text gathers its content, end puts the value into the
 * row, and next hands finished rows out. Rows and cells without a reference follow the one before
 * them, so both classes carry the last row and column along.
 */
#include "tarvik/table/sheet.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/content_limit.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/table/errors.h"
#include "tarvik/table/number_format.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr int LAST_ROW = 1'048'576, LAST_COLUMN = 16'384; // of Excel

struct Place
{
    int row = 0, column = 0;
};

// "AB12"; a row or column that is missing stays 0.
Place place_of(std::string_view reference)
{
    Place place;
    for (char letter : reference) {
        // "AB" gives 1, then 1 * 26 + 2 = 28. The cap at each step keeps a long reference from
        // overflowing the int.
        if (ascii::is_capital(letter))
            place.column = std::min(place.column * 26 + letter - 'A' + 1, LAST_COLUMN);
        else if (ascii::is_digit(letter))
            place.row = std::min(place.row * 10 + letter - '0', LAST_ROW);
    }
    return place;
}

int number_or(std::string_view text, int otherwise)
{
    // A missing number falls back to the given one, but that one has to lie within the limits too.
    int number = number_from<int>(text).value_or(otherwise);
    if (number < 0 || number > LAST_ROW)
        throw TablesException("The Excel file cannot be read: it has a row " + std::string(text) + ".");
    return number;
}

Value number_or_date(const std::string& text, bool is_date, bool since_1904)
{
    constexpr double LAST_DAY = 2'958'466; // behind the year 9999
    auto number = number_from<double>(text);
    // A date style on a negative or too large number is ignored, and the plain number is kept.
    if (number && is_date && *number >= 0 && *number < LAST_DAY)
        return excel_date(*number, since_1904);
    // Integers are tried before the double is used, so that whole numbers stay exact. What is no
    // number at all remains a text.
    if (auto integer = number_from<std::int64_t>(text))
        return *integer;
    return number ? Value(*number) : Value(text);
}

}

std::string unescape_cell(std::string text)
{
    // The search goes on behind the replaced letter, so that an escaped underscore is not read
    // twice: "_x005F_x000D_" becomes "_x000D_" and stays that way.
    for (auto at = text.find("_x"); at != text.npos; at = text.find("_x", at + 1)) {
        std::string_view code = std::string_view(text).substr(at + 2, 4);
        unsigned letter = 0;
        auto [stop, error] = std::from_chars(code.data(), code.data() + code.size(), letter, 16);
        if (error == std::errc() && stop == code.data() + 4 && at + 6 < text.size() && text[at + 6] == '_')
            text.replace(at, 7, to_utf8(std::u32string(1, letter)));
    }
    return text;
}

SheetExtent::SheetExtent(std::shared_ptr<const std::string> archive, const std::string& name)
    : XmlPart(std::move(archive), name)
{
    read_all();
    std::ranges::stable_sort(merged, {}, &CellRange::top);
    // One cell that got a format far away would make billions of empty ones.
    const std::uint64_t cells =
        static_cast<std::uint64_t>(used_.rows) * static_cast<std::uint64_t>(used_.columns);
    const Size& size = ContentLimit::allows(cells * sizeof(Value)) ? used_ : filled_;
    rows = size.rows;
    columns = size.columns;
}

void SheetExtent::Size::include(int row, int column)
{
    rows = std::max(rows, row);
    columns = std::max(columns, column);
}

void SheetExtent::start(std::string_view element, const XmlAttributes& attributes)
{
    if (element == "row") {
        row_ = number_or(attributes["r"], row_ + 1);
        column_ = 0;
    } else if (element == "c") {
        int column = place_of(attributes["r"]).column;
        column_ = column ? column : column_ + 1;
        used_.include(row_, column_);
    } else if (element == "v" || element == "is") {
        // Counts for the cell whose "c" element came last, as that one set the row and column.
        filled_.include(row_, column_);
    } else if (element == "mergeCell") {
        add_merged(attributes["ref"]);
    }
}

void SheetExtent::add_merged(std::string_view reference)
{
    auto colon = reference.find(':');
    Place first = place_of(reference.substr(0, colon));
    Place last = colon == reference.npos ? first : place_of(reference.substr(colon + 1));
    // A reference without a row, such as "A:C", has row 0 and is left out.
    if (first.row < 1 || first.column < 1)
        return;
    keep(sizeof(CellRange) + sizeof(Value));
    merged.push_back({first.row, first.column, last.row, last.column});
    if (last.row == LAST_ROW || last.column == LAST_COLUMN) // whole columns do not end anywhere
        return;
    used_.include(last.row, last.column);
    // Needs the final filled size, so it relies on the merged cells coming after the rows. With 5
    // rows and 3 columns filled, C4:D9 makes it 9 rows and 4 columns.
    if (first.row <= filled_.rows && first.column <= filled_.columns) // otherwise it is empty
        filled_.include(last.row, last.column);
}

SheetRow* SheetRows::next()
{
    // The last read may still deliver rows while it reports the end, so the queue is looked at
    // once more.
    while (ready_.empty())
        if (!read_more() && ready_.empty())
            return nullptr;
    last_ = std::move(ready_.front());
    ready_.pop_front();
    return &last_;
}

void SheetRows::start(std::string_view element, const XmlAttributes& attributes)
{
    if (element == "c") {
        int column = place_of(attributes["r"]).column;
        column_ = column ? column : column_ + 1;
        type_ = attributes["t"];
        style_ = number_from<std::size_t>(attributes["s"]).value_or(0);
        // Cleared per cell and not per "t", so that a text in several pieces is joined.
        text_.clear();
        // Tells a cell without content, which becomes null, from one whose content is empty.
        has_text_ = false;
    } else if (element == "v" || (element == "t" && !in_pronunciation_)) {
        reads_text_ = has_text_ = true;
    } else if (element == "row") {
        row_ = {number_or(attributes["r"], row_.number + 1), {}};
        column_ = 0;
    } else if (element == "rPh") {
        in_pronunciation_ = true;
    }
}

void SheetRows::end(std::string_view element)
{
    if (element == "v" || element == "t") {
        reads_text_ = false;
    } else if (element == "c") {
        auto place = static_cast<std::size_t>(column_);
        Value read = value();
        // An empty cell does not lengthen the row, so the list ends at the last one with a value.
        if (read.is_null())
            return;
        // Grows only when needed, so cells may come in any order. The place is at least 1, as
        // start counts from there.
        if (row_.cells.size() < place)
            row_.cells.resize(place);
        row_.cells[place - 1] = std::move(read);
    } else if (element == "row") {
        // The number outlives the move, because a following row without a reference counts on from
        // it.
        int number = row_.number;
        ready_.push_back(std::move(row_));
        row_ = {number, {}};
    } else if (element == "rPh") {
        in_pronunciation_ = false;
    }
}

void SheetRows::text(std::string_view text)
{
    if (!reads_text_)
        return;
    // The content may come in several calls, so the limit is checked on the sum.
    text_ += text;
    if (!ContentLimit::allows(text_.size()))
        throw TablesException(std::string("The Excel file cannot be read: ") + ContentLimit::REASON + ".");
}

Value SheetRows::value() const
{
    if (!has_text_)
        return {};
    if (type_ == "s") {
        auto number = number_from<std::size_t>(text_);
        if (!number || *number >= shared_->texts.size())
            throw TablesException("The Excel file cannot be read: a cell refers to a text that is missing.");
        return shared_->texts[*number];
    }
    if (type_ == "inlineStr" || type_ == "str")
        return text_.empty() ? Value() : Value(unescape_cell(text_));
    if (type_ == "b")
        return text_ == "1" || text_ == "true";
    if (type_ == "d")
        return parse_date_time(text_);
    if (type_ == "e")
        return text_;
    // A style number beyond the list counts as no date.
    bool is_date = style_ < shared_->date_styles.size() && shared_->date_styles[style_];
    return text_.empty() ? Value() : number_or_date(text_, is_date, shared_->since_1904);
}

}
