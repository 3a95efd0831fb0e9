/*
 * Draws a table with a title line, a heading line and the rows, each cell padded to its column.
 * All widths are measured first, since the lines are built from them.
 */
#include "tarvik/base/text_table.h"

#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik {

namespace {

// Counts code points, not bytes, so that ü takes one column.
std::size_t width(const std::string& text)
{
    return to_code_points(text).size();
}

// `total` must be at least the width of the text, or the unsigned difference wraps; the maxima in
// framed_table see to that.
std::string blanks(std::size_t total, const std::string& text)
{
    return std::string(total - width(text), ' ');
}

}

std::string framed_table(const std::string& title, const std::pair<std::string, std::string>& headings,
                         const std::vector<std::pair<std::string, std::string>>& rows)
{
    std::size_t left = width(headings.first), right = width(headings.second);
    for (const auto& [key, value] : rows) {
        left = std::max(left, width(key));
        right = std::max(right, width(value));
    }
    // The 3 is the " | " between the columns. A long title widens the right one: with widths 3 and
    // 4 and a title of 20, it becomes 20 - 3 - 3 = 14.
    right = std::max(right + left + 3, width(title)) - left - 3;

    auto line = [&](const auto& row) {
        return "| " + row.first + blanks(left, row.first) + " | " + blanks(right, row.second) + row.second +
               " |\n";
    };
    std::size_t inside = left + right + 3;
    std::string title_blanks = blanks(inside, title);
    // Centres the title; an odd blank goes behind it.
    std::string before = title_blanks.substr(0, title_blanks.size() / 2),
                after = title_blanks.substr(before.size());
    std::string rule = "+" + std::string(left + 2, '-') + "+" + std::string(right + 2, '-') + "+";

    std::string table = "+" + std::string(inside + 2, '-') + "+\n";
    table += "| " + before + title + after + " |\n" + rule + "\n" + line(headings) + rule + "\n";
    for (const auto& row : rows)
        table += line(row);
    return table + rule;
}

}
