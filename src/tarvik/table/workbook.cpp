#include "tarvik/table/workbook.h"

#include "tarvik/base/files.h"
#include "tarvik/base/number_text.h"
#include "tarvik/table/errors.h"
#include "tarvik/table/number_format.h"
#include "tarvik/table/sheet.h"

#include <algorithm>
#include <map>

namespace tarvik {

namespace {

using Archive = std::shared_ptr<const std::string>;

bool is_true(std::string_view flag)
{
    return flag == "1" || flag == "true";
}

// Where the parts stand that another part refers to.
class Relationships final : public XmlPart
{
public:
    Relationships(const Archive& archive, const std::string& folder, const std::string& file)
        : XmlPart(archive, folder + "_rels/" + file + ".rels"), folder_(folder)
    {
        read_all();
    }

    std::map<std::string, std::string, std::less<>> by_id, by_type;

private:
    void start(std::string_view element, const XmlAttributes& attributes) override
    {
        if (element != "Relationship")
            return;
        std::string_view type = attributes["Type"], target = attributes["Target"];
        keep(sizeof(std::string) * 4 + type.size() + 2 * target.size());
        std::string place =
            target.starts_with('/') ? std::string(target.substr(1)) : folder_ + std::string(target);
        by_id.emplace(attributes["Id"], place);
        by_type.emplace(type.substr(type.rfind('/') + 1), place);
    }

    const std::string folder_;
};

class Sheets final : public XmlPart
{
public:
    Sheets(const Archive& archive, const std::string& name) : XmlPart(archive, name) { read_all(); }

    std::vector<std::string> names, ids;
    std::size_t active = 0;
    bool since_1904 = false;

private:
    void start(std::string_view element, const XmlAttributes& attributes) override
    {
        if (element == "sheet") {
            keep(sizeof(std::string) * 2 + attributes["name"].size());
            names.emplace_back(attributes["name"]);
            ids.emplace_back(attributes["id"]);
        } else if (element == "workbookPr")
            since_1904 = is_true(attributes["date1904"]);
        else if (element == "workbookView")
            active = number_from<std::size_t>(attributes["activeTab"]).value_or(0);
    }
};

class DateStyles final : public XmlPart
{
public:
    DateStyles(const Archive& archive, const std::string& name) : XmlPart(archive, name) { read_all(); }

    std::vector<bool> styles;

private:
    void start(std::string_view element, const XmlAttributes& attributes) override
    {
        int format = number_from<int>(attributes["numFmtId"]).value_or(0);
        if (element == "numFmt")
            own_[format] = is_date_format(attributes["formatCode"]);
        else if (element == "cellXfs")
            in_cell_styles_ = true;
        else if (element == "xf" && in_cell_styles_)
            styles.push_back(own_.contains(format) ? own_[format] : is_date_format(format));
    }
    void end(std::string_view element) override { in_cell_styles_ &= element != "cellXfs"; }

    std::map<int, bool> own_;
    bool in_cell_styles_ = false;
};

class SharedTexts final : public XmlPart
{
public:
    SharedTexts(const Archive& archive, const std::string& name) : XmlPart(archive, name) { read_all(); }

    std::vector<std::string> texts;

private:
    void start(std::string_view element, const XmlAttributes&) override
    {
        if (element == "si") {
            keep(sizeof(std::string));
            texts.emplace_back();
        }
        in_pronunciation_ |= element == "rPh";
        reads_text_ = element == "t" && !in_pronunciation_ && !texts.empty();
    }
    void end(std::string_view element) override
    {
        in_pronunciation_ &= element != "rPh";
        reads_text_ = false;
        if (element == "si")
            texts.back() = unescape_cell(std::move(texts.back()));
    }
    void text(std::string_view text) override
    {
        if (!reads_text_)
            return;
        keep(text.size());
        texts.back() += text;
    }

    bool reads_text_ = false, in_pronunciation_ = false;
};

Archive read_archive(const std::filesystem::path& file)
{
    constexpr std::string_view OLD_FORMAT = "\xD0\xCF\x11\xE0";
    auto archive = std::make_shared<const std::string>(read_file(file));
    if (archive->starts_with(OLD_FORMAT))
        throw TablesException(
            "'" + file.string() +
            "' is protected by a password or in the old format of Excel. Save it as an xlsx "
            "file without a password.");
    constexpr std::string_view OPEN_DOCUMENT =
        "mimetypeapplication/vnd.oasis.opendocument"; // its first entry
    if (!archive->starts_with("PK") ||
        std::string_view(*archive).substr(0, 100).find(OPEN_DOCUMENT) != std::string_view::npos)
        throw TablesException("'" + file.string() +
                              "' is no Excel file (xlsx). Save it as one in your spreadsheet program.");
    return archive;
}

}

struct Workbook::Content
{
    Archive archive;
    std::vector<std::string> names, parts;
    std::size_t active = 0;
    std::shared_ptr<SharedCells> shared = std::make_shared<SharedCells>();
};

Workbook::Workbook(const std::filesystem::path& file)
{
    auto content = std::make_shared<Content>();
    content->archive = read_archive(file);
    std::string place = Relationships(content->archive, "", "").by_type["officeDocument"];
    auto slash = place.rfind('/') + 1;
    Relationships parts(content->archive, place.substr(0, slash), place.substr(slash));
    Sheets sheets(content->archive, place);
    if (sheets.names.empty())
        throw TablesException("'" + file.string() + "' has no sheet.");
    content->names = std::move(sheets.names);
    for (const std::string& id : sheets.ids)
        content->parts.push_back(parts.by_id[id]);
    content->active = std::min(sheets.active, content->names.size() - 1);
    content->shared->since_1904 = sheets.since_1904;
    if (auto styles = parts.by_type.find("styles"); styles != parts.by_type.end())
        content->shared->date_styles = DateStyles(content->archive, styles->second).styles;
    if (auto texts = parts.by_type.find("sharedStrings"); texts != parts.by_type.end())
        for (std::string& text : SharedTexts(content->archive, texts->second).texts)
            content->shared->texts.push_back(RowCells::for_many(std::move(text)));
    content_ = std::move(content);
}

const std::vector<std::string>& Workbook::sheet_names() const
{
    return content_->names;
}

std::size_t Workbook::active_sheet() const
{
    return content_->active;
}

namespace {

// Puts the rows of a file in their places and fills merged ranges.
class WindowRows
{
public:
    WindowRows(const Archive& archive, const std::string& part, std::shared_ptr<const SharedCells> shared,
               const SheetWindow& window)
        : extent_(archive, part), rows_(archive, part, std::move(shared)),
          first_column_(window.min_column.value_or(1)),
          last_column_(window.max_column.value_or(extent_.columns)), first_row_(window.min_row.value_or(1)),
          last_row_(window.max_row.value_or(extent_.rows)),
          width_(static_cast<std::size_t>(std::max(last_column_, extent_.columns))), in_file_(rows_.next())
    {
    }

    std::optional<RowCells> next()
    {
        while (number_ < last_row_) {
            ValueList cells = row(++number_);
            if (number_ < first_row_)
                continue;
            const int size = std::max(last_column_, 0), left_out = std::min(first_column_ - 1, size);
            cells.erase(cells.begin(), cells.begin() + std::min<std::ptrdiff_t>(left_out, std::ssize(cells)));
            return RowCells(std::move(cells), static_cast<std::size_t>(size - left_out));
        }
        return {};
    }

private:
    ValueList row(int number)
    {
        while (in_file_ && in_file_->number < number)
            in_file_ = rows_.next();
        ValueList cells;
        if (in_file_ && in_file_->number == number)
            cells = std::move(in_file_->cells);
        fill_merged(number, cells);
        return cells;
    }

    void fill_merged(int number, ValueList& cells)
    {
        std::erase_if(open_, [&](const Merged& merged) { return merged.range.bottom < number; });
        for (; next_merged_ < extent_.merged.size() && extent_.merged[next_merged_].top <= number;
             ++next_merged_)
            open(extent_.merged[next_merged_]);
        for (Merged& merged : open_) {
            const auto left = static_cast<std::size_t>(merged.range.left - 1);
            if (merged.range.top == number && left < cells.size())
                merged.value = cells[left] = RowCells::for_many(std::move(cells[left]));
            const std::size_t right = std::min(static_cast<std::size_t>(merged.range.right),
                                               merged.value.is_null() ? cells.size() : width_);
            if (left >= right)
                continue;
            cells.resize(std::max(cells.size(), right));
            std::fill(cells.begin() + static_cast<std::ptrdiff_t>(left),
                      cells.begin() + static_cast<std::ptrdiff_t>(right), merged.value);
        }
    }

    void open(const CellRange& range)
    {
        if (range.bottom < range.top)
            return;
        std::erase_if(open_, [&](const Merged& merged) { // those that it covers would only cost time
            return range.top == merged.range.top && range.bottom >= merged.range.bottom &&
                   range.left == merged.range.left && range.right >= merged.range.right;
        });
        open_.push_back({range, {}});
    }

    struct Merged
    {
        CellRange range;
        Value value; // of its first cell
    };

    const SheetExtent extent_;
    SheetRows rows_;
    const int first_column_, last_column_, first_row_, last_row_;
    const std::size_t width_;
    std::vector<Merged> open_; // that reach the present row
    std::size_t next_merged_ = 0;
    SheetRow* in_file_;
    int number_ = 0;
};

}

LazySequence<RowCells> Workbook::rows(std::size_t sheet, const SheetWindow& window) const
{
    return LazySequence<RowCells>(
        [content = content_, sheet, window, rows = std::shared_ptr<WindowRows>()]() mutable {
            if (!rows)
                rows = std::make_shared<WindowRows>(content->archive, content->parts.at(sheet),
                                                    content->shared, window);
            return rows->next();
        });
}

}
