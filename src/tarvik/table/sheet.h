#pragma once

#include "tarvik/record/value.h"
#include "tarvik/table/xml_part.h"

#include <deque>
#include <vector>

namespace tarvik {

// What the cells of all sheets refer to.
struct SharedCells
{
    ValueList texts;               // RowCells::for_many
    std::vector<bool> date_styles; // whether a style shows numbers as dates
    bool since_1904 = false;
};

struct CellRange // from 1 on, both ends included
{
    int top = 0, left = 0, bottom = 0, right = 0;
};

// A first look at a sheet: its merged cells stand behind all others in the file.
class SheetExtent final : public XmlPart
{
public:
    SheetExtent(std::shared_ptr<const std::string> archive, const std::string& name);

    int rows = 1, columns = 1;     // that are used
    std::vector<CellRange> merged; // the upper ones first

private:
    void start(std::string_view element, const XmlAttributes& attributes) override;
    void add_merged(std::string_view reference);

    struct Size
    {
        int rows = 1, columns = 1;
        void include(int row, int column);
    };
    Size used_, filled_; // a cell with a format is used too
    int row_ = 0, column_ = 0;
};

struct SheetRow
{
    int number = 0;
    ValueList cells; // up to the last used one
};

// The rows that stand in the file; empty ones may be missing there.
class SheetRows final : public XmlPart
{
public:
    SheetRows(std::shared_ptr<const std::string> archive, const std::string& name,
              std::shared_ptr<const SharedCells> shared)
        : XmlPart(std::move(archive), name), shared_(std::move(shared))
    {
    }

    SheetRow* next(); // null behind the last one; valid until the next call

private:
    void start(std::string_view element, const XmlAttributes& attributes) override;
    void end(std::string_view element) override;
    void text(std::string_view text) override;
    Value value() const;

    const std::shared_ptr<const SharedCells> shared_;
    std::deque<SheetRow> ready_;
    SheetRow row_, last_;
    int column_ = 0;
    bool reads_text_ = false, has_text_ = false, in_pronunciation_ = false;
    std::string type_, text_;
    std::size_t style_ = 0;
};

// Excel writes characters that XML cannot hold as _x000D_.
std::string unescape_cell(std::string text);

}
