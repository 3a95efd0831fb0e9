/*
 * Works out from the positions of texts alone which part of a table belongs to a heading, and
 * whether a field lies below a table instead of belonging to its heading. For the first, the texts
 * below are merged into columns, borders to the neighbouring headings divide these, and a search
 * for the next heading of the same kind finds the lower end. For the second, it looks for two
 * cells side by side between heading and field. Nothing is kept between calls.
 */
#include "tarvik/lookup/table_headings.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <functional>
#include <limits>

namespace tarvik {

namespace {

struct Span // from left to right
{
    int begin, end;
    int width() const { return end - begin; }
    int middle() const { return (begin + end) / 2; }
};

// A text below a table that reaches over several of its columns is in none of them.
std::vector<Span> columns_below(const Area& heading, std::vector<BoundBox> texts)
{
    constexpr int FAR = 20; // in heights of the heading
    // Keeps what starts below the heading and near it: under a heading 10 high, gaps of 0 to 199
    // pixels.
    std::erase_if(texts, [&](const Area& text) {
        const int gap = text.y_min - heading.y_max;
        return gap < 0 || gap >= FAR * heading.height();
    });
    // The order from top to bottom matters, since the upper rows form the columns. With columns 0
    // to 20 and 30 to 50, a later text from 0 to 50 touches both and is ignored. If it came first,
    // it would swallow them into one column.
    std::ranges::stable_sort(texts, {}, &Area::y_min);
    std::vector<Span> columns;
    auto add = [&](const Area& cell) {
        auto shares = [&](const Span& column) {
            return cell.x_min < column.end && column.begin < cell.x_max;
        };
        // A cell that touches no column starts one, and a cell that touches exactly one widens it.
        // So the columns never overlap.
        const auto column = std::ranges::find_if(columns, shares);
        if (column == columns.end())
            columns.push_back({cell.x_min, cell.x_max});
        else if (std::ranges::count_if(columns, shares) == 1)
            *column = {std::min(column->begin, cell.x_min), std::max(column->end, cell.x_max)};
    };
    // A line of numbers that was read as one text, like a week of days, is taken apart into its
    // cells.
    for (const BoundBox& text : texts)
        if (!text.text_boxes.empty() && std::ranges::all_of(text.text_boxes, is_number, &BoundBox::text))
            std::ranges::for_each(text.text_boxes, add);
        else
            add(text);
    std::ranges::sort(columns, {}, &Span::begin);
    return columns;
}

// Where the columns of one heading end and those of the next one begin: at the widest gap. Where all are
// alike, the headings tell, which stand at one end of their columns or over their middle.
int border_between(const Area& heading, const Area& next, const std::vector<Span>& columns)
{
    constexpr int ALIGNED = 4; // pixels
    const Span between{heading.center_point().x, next.center_point().x};
    std::vector<Span> gaps;
    // Only gaps that reach in between the middles of the two headings can divide them. The columns
    // must be sorted for this.
    for (std::size_t i = 1; i < columns.size(); ++i)
        if (columns[i - 1].end < between.end && columns[i].begin > between.begin)
            gaps.push_back({columns[i - 1].end, columns[i].begin});
    std::ranges::sort(gaps, std::greater(), &Span::width);
    // The widest gap decides if it is more than one and a half times the second: 40 against 20
    // does, 40 against 30 does not.
    if (gaps.size() == 1 || (gaps.size() > 1 && 2 * gaps[0].width() > 3 * gaps[1].width()))
        return gaps[0].middle();
    auto has_any = [&](int Span::*end, int x) {
        return std::ranges::any_of(columns,
                                   [&](const Span& column) { return std::abs(column.*end - x) <= ALIGNED; });
    };
    // Headings at the left end of their columns: the border is just before the next heading.
    // Below, those at the right end put it just behind this one, and otherwise it is halfway
    // between the middles.
    if (has_any(&Span::begin, heading.x_min) && has_any(&Span::begin, next.x_min))
        return next.x_min - ALIGNED;
    if (has_any(&Span::end, heading.x_max) && has_any(&Span::end, next.x_max))
        return heading.x_max + ALIGNED;
    return between.middle();
}

// Not symmetric: a text from 60 to 70 is beside a field from 0 to 100, but the middle of that
// field, 50, misses the text.
bool is_beside(const Area& one, const Area& other)
{
    const int y = one.center_point().y;
    return other.y_min < y && y < other.y_max;
}

// Where the next table begins, as in a calendar of several rows of months: its heading stands alone over the
// same columns, and so does the one beside it.
int end_of_table(const Area& heading, const Area& neighbour, const Span& columns,
                 const std::vector<BoundBox>& texts)
{
    constexpr int ALIGNED = 4; // pixels
    auto is_below = [](const BoundBox& text, const Area& other) {
        return text.y_min >= other.y_max && !is_number(text.text) &&
               (std::abs(text.center_point().x - other.center_point().x) <= ALIGNED ||
                std::abs(text.x_min - other.x_min) <= ALIGNED);
    };
    // Stays at the largest int if no further table follows, which means that the area is open
    // downwards.
    int end = std::numeric_limits<int>::max();
    for (const BoundBox& text : texts) {
        // Skips what is not above the end found so far, so the uppermost heading wins whatever the
        // order of the texts.
        if (text.y_min >= end || !is_below(text, heading))
            continue;
        bool is_alone = true, has_neighbour = false;
        for (const BoundBox& other : texts) {
            if (&other == &text || !is_beside(other, text))
                continue;
            // Another text on the row that reaches into the columns makes this one a cell or part
            // of a line, not a heading.
            is_alone &= other.x_max <= columns.begin || other.x_min >= columns.end;
            has_neighbour |= is_below(other, neighbour);
        }
        if (is_alone && has_neighbour)
            end = text.y_min;
    }
    return end;
}

}

bool is_number(const std::string& text)
{
    auto count = [&](auto is_counted) {
        return std::ranges::count_if(text,
                                     [&](char sign) { return is_counted(static_cast<unsigned char>(sign)); });
    };
    auto digits = count([](int sign) { return std::isdigit(sign); });
    // Needs a digit, and no more letters than digits: "10 am" is a number with 2 of each, "5 pm"
    // is not.
    return digits > 0 && digits >= count([](int sign) { return std::isalpha(sign); });
}

std::optional<Area> columns_under(const BoundBox& heading, const std::vector<BoundBox>& row,
                                  const std::vector<BoundBox>& texts)
{
    const Area *before = nullptr, *next = nullptr;
    for (const BoundBox& other : row)
        if (other.x_max <= heading.x_min && (!before || other.x_max > before->x_max))
            before = &other;
        else if (other.x_min >= heading.x_max && (!next || other.x_min < next->x_min))
            next = &other;
    // Without a neighbour there is no border to find, and end_of_table below needs one of the two
    // to compare with.
    if (!before && !next)
        return {};
    std::vector<Span> columns = columns_below(heading, texts);
    // A side without a neighbour stays open.
    const int begin = before ? border_between(*before, heading, columns) : 0,
              end = next ? border_between(heading, *next, columns) : std::numeric_limits<int>::max();
    // A column belongs to the heading on whose side its middle lies. One exactly on a border goes
    // to the right.
    std::erase_if(columns,
                  [&](const Span& column) { return column.middle() < begin || column.middle() >= end; });
    if (columns.size() < 2)
        return {};
    const Span own{columns.front().begin, columns.back().end};
    // The width comes from the columns and not from the heading, which may be narrower or stand
    // out at a side.
    return Area(own.begin, heading.y_min, own.end,
                end_of_table(heading, before ? *before : *next, own, texts));
}

bool is_below_table(const Area& field, const Area& heading, const std::vector<BoundBox>& row,
                    const std::vector<BoundBox>& texts, const std::vector<BoundBox>& fields)
{
    // Cards side by side have a field each.
    if (row.empty() || std::ranges::any_of(fields, [&](const Area& other) {
            return !(other == field) && is_beside(other, field);
        }))
        return false;
    auto is_cell = [&](const Area& text) {
        const int gap = field.y_min - text.y_max;
        // A text close above the field with nearly the same left edge is its label and no cell.
        // With a height of 10, that means a gap under 20 and left edges less than 10 apart.
        const bool is_label = gap < 2 * text.height() && std::abs(text.x_min - field.x_min) < text.height();
        return text.y_min >= heading.y_max && gap >= 0 && !is_label &&
               std::ranges::none_of(fields, [&](const Area& other) { return is_beside(text, other); });
    };
    // One text alone proves no row: a second cell must be beside it.
    return std::ranges::any_of(texts, [&](const Area& text) {
        return is_cell(text) && std::ranges::any_of(texts, [&](const Area& other) {
                   return !(other == text) && is_beside(text, other) && is_cell(other);
               });
    });
}

}
