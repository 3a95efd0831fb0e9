#include "tarvik/pdf/common.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <set>

namespace tarvik {

namespace {

constexpr int MAX_PAGE_NUMBER = 1'000'000; // no document has more; "1-2000000000" is a slip of the finger

int page_number(std::string_view text)
{
    std::string digits = trim(text);
    auto number = number_from<int>(digits);
    if (!number)
        throw ValueError("'" + digits + "' is no page number");
    if (*number > MAX_PAGE_NUMBER)
        throw ValueError("There is no page " + digits);
    return *number;
}

void add_pages(const std::string& item, std::optional<int> max_page, std::set<int>& numbers)
{
    auto ends = split(item, "-");
    int first = page_number(ends[0]);
    if (ends.size() == 1) {
        numbers.insert(first);
        return;
    }
    if (trim(ends[1]).empty() && !max_page)
        throw ValueError("Max page is not defined, cannot parse endless range");
    int last = trim(ends[1]).empty() ? *max_page : page_number(ends[1]);
    for (int number = first; number <= last; ++number)
        numbers.insert(number);
}

}

const RecordType& PageInfo::record_type()
{
    static const RecordType type = RecordBuilder<PageInfo>("PageInfo")
                                       .fields(TARVIK_MEMBERS(PageInfo, width, height))
                                       .required()
                                       .min(0)
                                       .field("rotation", &PageInfo::rotation)
                                       .min(0)
                                       .max(360);
    return type;
}

int calculate_dynamic_dpi(double size, double max_size, int max_dpi)
{
    if (size <= 0)
        return max_dpi;
    return static_cast<int>(
        std::min<double>(std::floor(std::sqrt(max_size / size) * DEFAULT_PDF_DPI), max_dpi));
}

int to_points(double pixels, int dpi)
{
    return static_cast<int>(pixels / dpi * DEFAULT_PDF_DPI);
}

std::vector<int> parse_page_ranges(const PageSelection& pages, std::optional<int> max_page)
{
    if (auto* index = std::get_if<int>(&pages))
        return {*index};
    std::set<int> numbers;
    for (const std::string& item : split(std::get<std::string>(pages), ",")) {
        if (trim(item).empty())
            continue;
        try {
            add_pages(item, max_page, numbers);
        } catch (const ValueError& error) {
            throw ValueError(fmt::format("Invalid page range '{}'. {}", item, error.message()));
        }
    }
    std::vector<int> indexes;
    for (int number : numbers)
        indexes.push_back(number - 1);
    return indexes;
}

int checked_page(int index, int number_of_pages)
{
    if (index < 0 || index >= number_of_pages)
        throw PDFIndexPageError(
            fmt::format("Page index {} out of range (PDF has {} page(s))", index, number_of_pages));
    return index;
}

std::filesystem::path generate_modified_pdf_name(const std::filesystem::path& output_path,
                                                 const std::filesystem::path& pdf_path,
                                                 const std::string& suffix)
{
    if (!std::filesystem::is_directory(output_path))
        return output_path;
    std::string stem = pdf_path.stem().string() + "_modified_" + (suffix.empty() ? "" : suffix + "_");
    std::filesystem::path target;
    do
        target = output_path / (stem + uuid4().substr(0, 5) + ".pdf");
    while (std::filesystem::exists(target));
    return target;
}

const TemporaryFileStorage& tmp_file_storage()
{
    static const TemporaryFileStorage storage;
    return storage;
}

}
