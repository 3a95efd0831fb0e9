#include "tarvik/table/errors.h"
#include "tarvik/table/readers.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

const Workbook& ExcelFile::workbook() const
{
    if (!workbook_)
        workbook_ = std::make_shared<Workbook>(path_);
    return *workbook_;
}

std::size_t ExcelFile::sheet(const Value& sheet) const
{
    const std::vector<std::string>& names = workbook().sheet_names();
    if (sheet.is_null())
        return workbook().active_sheet();
    if (sheet.is(Value::Kind::integer)) {
        std::int64_t index =
            sheet.as_integer() < 0 ? sheet.as_integer() + std::ssize(names) : sheet.as_integer();
        if (index < 0 || index >= std::ssize(names))
            throw ExcelInvalidSheet(
                fmt::format("Provided sheet index '{}' is out of range. Please provide an "
                            "existing sheet index and try again.",
                            sheet.as_integer()));
        return static_cast<std::size_t>(index);
    }
    if (!sheet.is_text())
        throw TypeError("Invalid type of sheet_id=" + sheet.type_name());
    auto name = std::ranges::find(names, sheet.as_text());
    if (name == names.end())
        throw ExcelInvalidSheet(
            fmt::format("sheet={} not found in the provided Excel file. Please provide an "
                        "existing sheet name and try again.",
                        printed(sheet)));
    return static_cast<std::size_t>(name - names.begin());
}

void CodecOf<ExcelFile>::read(const Value& input, ExcelFile& member, Problems& problems) const
{
    std::filesystem::path path;
    codec<std::filesystem::path>().read(input, static_cast<void*>(&path), problems);
    member = ExcelFile(path);
}
Value CodecOf<ExcelFile>::write(const ExcelFile& member, const WriteStyle& style) const
{
    return codec<std::filesystem::path>().write(static_cast<const void*>(&member.path()), style);
}
std::string CodecOf<ExcelFile>::type_text() const
{
    return "path";
}

}
