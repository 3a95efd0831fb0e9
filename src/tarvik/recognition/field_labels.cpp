#include "tarvik/recognition/field_labels.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <iterator>
#include <set>
#include <string_view>

namespace tarvik {

namespace {

constexpr int OVERLAP = 10; // pixels; recognised edges are not exact
constexpr int ALIGNED = 4;  // pixels between texts that line up, at most

bool is_letter(char sign)
{
    return std::isalpha(static_cast<unsigned char>(sign)) || static_cast<unsigned char>(sign) >= 0x80;
}

bool has_letter(const BoundBox& text)
{
    return std::ranges::any_of(text.text, is_letter);
}

// What values are counted in, or begin with. It names no field, though it stands in front of one.
bool is_unit(const std::string& text)
{
    static const std::set<std::string, std::less<>> UNITS{
        "aud", "bgn", "cad", "ca", "chf", "cny", "czk", "dkk", "eur", "ft",  "ftp", "gbp", "http", "https",
        "huf", "inr", "jpy", "kc", "kr",  "nok", "nzd", "pln", "ron", "sek", "try", "usd", "www",  "zl"};
    if (std::ranges::none_of(to_code_points(text), is_alphanumeric))
        return true;
    std::string word;
    for (char sign : to_ascii(text))
        if (ascii::is_letter(sign))
            word += static_cast<char>(std::tolower(sign));
    return UNITS.contains(word);
}

bool is_on_row(const Area& field, const Area& text)
{
    const int y = text.center_point().y;
    return field.y_min < y && y < field.y_max;
}

bool is_close_above(const Area& text, const Area& field)
{
    return text.y_max <= field.y_min + OVERLAP && field.y_min - text.y_max < 2 * text.height();
}

// How far a label above a field may begin behind it, when it stands in its border.
int inset(const Area& label)
{
    return std::max(OVERLAP, 2 * label.height());
}

// The height of its capitals, whichever letters it has.
double size_of(const BoundBox& text)
{
    constexpr double SMALL = 0.75, TAIL = 0.28;
    const auto has_any = [&](std::string_view letters) {
        return text.text.find_first_of(letters) != text.text.npos;
    };
    const bool is_tall = has_any("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789bdfhklt"),
               has_tail = has_any("gjpqy,;()");
    return text.height() / ((is_tall ? 1 : SMALL) + (has_tail ? TAIL : 0));
}

bool are_in_line(const Area& text, const Area& other)
{
    const int y = other.center_point().y;
    return text.y_min < y && y < text.y_max;
}

}

int shift_between(const Area& text, const Area& field)
{
    return std::min({std::abs(text.x_min - field.x_min), std::abs(text.x_max - field.x_max),
                     std::abs(text.center_point().x - field.center_point().x)});
}

bool is_last_cell(const Area& text, const std::vector<BoundBox>& texts)
{
    constexpr int LEAST_ROWS = 2; // above its own
    auto upper_cells = [&](const Area& cell) {
        std::vector<int> rows;
        for (const Area& other : texts) {
            const int way = cell.center_point().y - other.center_point().y;
            if (shift_between(cell, other) <= ALIGNED && way >= text.height() &&
                way <= LEAST_ROWS * 3 * text.height())
                rows.push_back(way);
        }
        return rows;
    };
    const std::vector<int> own = upper_cells(text);
    if (own.size() < LEAST_ROWS)
        return false;
    const int next = std::ranges::min(own);
    auto has_rows = [&](const std::vector<int>& ways) {
        for (int row = 1; row <= LEAST_ROWS; ++row)
            if (std::ranges::none_of(ways, [&](int way) { return std::abs(way - row * next) <= ALIGNED; }))
                return false;
        return true;
    };
    return has_rows(own) && std::ranges::any_of(texts, [&](const Area& other) {
               return are_in_line(text, other) && (other.x_min > text.x_max || other.x_max < text.x_min) &&
                      has_rows(upper_cells(other));
           });
}

FieldLabels::FieldLabels(std::vector<Area> fields, const std::vector<BoundBox>& texts)
    : fields_(std::move(fields))
{
    for (const BoundBox& text : texts)
        (has_letter(text) ? texts_ : numbers_).push_back(text);
    is_right_to_left_ = is_page_right_to_left();
}

// Whether more rows begin with a field and go on with a text, or have their label above its right end, than
// the other way round. Hints may follow a field on any page.
bool FieldLabels::is_page_right_to_left() const
{
    int votes = 0;
    for (const Area& field : fields_) {
        if (std::ranges::any_of(fields_, [&](const Area& other) {
                return is_on_row(other, field) && other.x_max <= field.x_min;
            }))
            continue;
        bool has_left = false, has_right = false;
        for (const Area& text : texts_) {
            const bool is_above = is_close_above(text, field) && text.width() < field.width();
            // A label may have been read as one line with what its field holds.
            has_left |= is_on_row(field, text) && text.x_min < field.x_min;
            has_left |= is_above && std::abs(text.x_min - field.x_min) < inset(text);
            // What stands farther away is no label, but perhaps a message over the page.
            has_right |= is_on_row(field, text) && text.x_min >= field.x_max &&
                         text.x_min - field.x_max < field.width();
            has_right |= is_above && std::abs(text.x_max - field.x_max) < inset(text);
        }
        votes += has_left ? -1 : has_right ? 1 : 0;
    }
    return votes > 0;
}

int FieldLabels::begin(const Area& area) const
{
    return is_right_to_left_ ? -area.x_max : area.x_min;
}

int FieldLabels::end(const Area& area) const
{
    return is_right_to_left_ ? -area.x_min : area.x_max;
}

bool FieldLabels::begins_above(const Area& label, const Area& field) const
{
    return is_close_above(label, field) && std::abs(begin(label) - begin(field)) < inset(label);
}

bool FieldLabels::is_right_above(const Area& label, const Area& field) const
{
    return begins_above(label, field) || (is_close_above(label, field) && has_prefix_below(label, field));
}

// Such as "+49", "https://" or a picture in front of the field.
bool FieldLabels::has_prefix_below(const Area& label, const Area& field) const
{
    auto is_prefix = [&](const BoundBox& text) {
        return is_on_row(field, text) && std::abs(begin(text) - begin(label)) < inset(label) &&
               std::abs(begin(field) - end(text)) < inset(label) && !is_own_label(text);
    };
    return std::ranges::any_of(texts_, is_prefix) || std::ranges::any_of(numbers_, is_prefix);
}

// The next row's, where the field beside the label above it was not recognised.
bool FieldLabels::is_own_label(const BoundBox& text) const
{
    constexpr int SHORTEST_WORD = 4;
    const std::string_view word = std::string_view(text.text).substr(0, text.text.find_last_not_of(" :") + 1);
    if (word.find_first_of("+/:@") == word.npos && std::ranges::count_if(word, is_letter) >= SHORTEST_WORD)
        return true;
    auto has_own_row = [&](const Area& other) {
        return std::ranges::any_of(fields_, [&](const Area& field) {
            return is_on_row(field, other) && begin(field) > begin(other);
        });
    };
    auto is_over_nearer_field = [&](const Area& other, const Area& beside) { // which is in the next column
        return std::ranges::any_of(fields_, [&](const Area& field) {
            return begins_above(other, field) && begin(field) < begin(beside);
        });
    };
    return std::ranges::any_of(texts_, [&](const BoundBox& other) {
        const Area* field = std::abs(begin(other) - begin(text)) <= ALIGNED ? field_of(other) : nullptr;
        return field && !is_on_row(*field, text) && !is_over_nearer_field(other, *field) &&
               std::ranges::none_of(texts_, [&](const Area& above) {
                   return is_close_above(above, *field) &&
                          std::abs(begin(above) - begin(other)) < inset(above) && !has_own_row(above);
               });
    });
}

const Area* FieldLabels::label_above(const Area& field) const
{
    const auto label = std::ranges::find_if(texts_, [&](const Area& text) {
        if (!is_right_above(text, field) || is_over_name(text, field))
            return false;
        const Area* beside = field_of(text); // for which it may be a prefix
        return !beside || begin(*beside) - end(text) >= text.height();
    });
    return label == texts_.end() ? nullptr : &*label;
}

// Above the field may stand what belongs to the label above this one: "Member since: 2019".
bool FieldLabels::is_below_value(const Area& field, const Area& label) const
{
    return std::ranges::any_of(texts_, [&](const Area& value) {
        return begins_above(value, field) && std::ranges::any_of(texts_, [&](const Area& name) {
                   return std::abs(begin(name) - begin(label)) <= ALIGNED && end(name) < begin(value) &&
                          are_in_line(value, name) && !field_below(name);
               });
    });
}

// Where labels stand above their fields, the field on the row of a label may be one of the next column, and
// the label an entry of a menu. Hints below fields look like labels of the next ones, but then the first one
// has none.
bool FieldLabels::is_in_next_column(const Area& field, const Area& label) const
{
    const Area* own = label_above(field);
    if (!own)
        return false;
    int above = 0, beside = 0;
    auto count = [&](bool is_above, bool is_beside) {
        above += is_above;
        beside += is_beside;
    };
    for (const Area& other : fields_) {
        const Area* its_own = label_above(other);
        if (std::abs(begin(other) - begin(field)) <= ALIGNED ||
            (its_own && std::abs(begin(*its_own) - begin(*own)) <= ALIGNED)) // behind prefixes
            count(its_own, std::ranges::any_of(texts_, [&](const Area& text) {
                      return is_on_row(other, text) && end(text) <= begin(other) + OVERLAP;
                  }));
    }
    if (above > 1 && above >= beside)
        return true;
    if (is_below_value(field, label))
        return false;
    for (const Area& other : texts_) {
        if (std::abs(begin(other) - begin(label)) > ALIGNED)
            continue;
        const Area* named = field_of(other);
        const bool is_beside = named && (begin(*named) - end(other) < label.height() || !label_above(*named));
        count(!is_beside && field_below(other), is_beside);
    }
    return above > beside;
}

const Area* FieldLabels::field_below(const Area& label) const
{
    auto below =
        std::ranges::find_if(fields_, [&](const Area& field) { return is_right_above(label, field); });
    return below == fields_.end() || is_cell(label) ? nullptr : &*below;
}

// The nearest one that is close to it.
const Area* FieldLabels::text_behind(const Area& field) const
{
    const Area* nearest = nullptr;
    for (const Area& text : texts_) {
        const int gap = begin(text) - end(field);
        if (is_on_row(field, text) && gap >= 0 && gap < 2 * text.height() &&
            (!nearest || begin(text) < begin(*nearest)))
            nearest = &text;
    }
    return nearest;
}

// The fields that stand close to each other, each with its text behind it, when the label is one of these.
std::vector<const Area*> FieldLabels::row_with_names_behind(const Area& label) const
{
    std::vector<const Area*> row;
    for (const Area& field : fields_) {
        const int off = std::abs(field.center_point().y - label.center_point().y);
        if (is_on_row(field, label) && 4 * off <= std::max(field.height(), label.height()))
            row.push_back(&field);
    }
    std::ranges::sort(row, {}, [&](const Area* field) { return begin(*field); });
    auto ends = [&](const Area* last, const Area* next) {
        constexpr int ALIKE = 3; // times as wide, at most: what stands in such a row is of one kind
        const auto [least, most] = std::minmax({last->width(), next->width()});
        const Area* text = text_behind(*last);
        return !text || most > ALIKE * least || end(*text) > begin(*next) + OVERLAP ||
               begin(*next) - end(*text) >= 2 * text->height();
    };
    for (auto first = row.begin(); first != row.end();) {
        auto last = std::ranges::adjacent_find(first, row.end(), ends);
        const auto next = last == row.end() ? last : std::next(last);
        if (begin(**first) < begin(label) && (next == row.end() || begin(label) < begin(**next)))
            return next - first > 1 && text_behind(**std::prev(next)) ? std::vector(first, next)
                                                                      : std::vector<const Area*>();
        first = next;
    }
    return {};
}

// No text stands in front of the first one.
const Area* FieldLabels::field_before(const Area& label) const
{
    constexpr int FAR = 20; // in heights of a text: what stands there is something else
    const std::vector<const Area*> row = row_with_names_behind(label);
    auto is_in_front = [&](const Area& text) {
        const int gap = begin(*row.front()) - end(text);
        return is_on_row(*row.front(), text) && gap >= -OVERLAP && gap < FAR * text.height();
    };
    if (row.empty() || std::ranges::any_of(texts_, is_in_front))
        return nullptr;
    const auto field = std::ranges::find_if(row, [&](const Area* one) {
        const Area* text = text_behind(*one);
        return begin(*text) <= begin(label) && end(label) <= end(*text);
    });
    return field == row.end() ? nullptr : *field;
}

const Area* FieldLabels::field_named_by(const Area& label) const
{
    if (const Area* before = field_before(label))
        return before;
    const Area *beside = field_of(label), *below = field_below(label);
    if (below && !is_over_name(label, *below))
        return beside && !label_above(*beside) ? beside : below;
    return beside && !is_in_next_column(*beside, label) ? beside : nullptr;
}

const Area* FieldLabels::field_clearly_beside(const Area& label) const
{
    auto field_without_other_label = [&](const Area& text) {
        const Area* field = field_of(text);
        return field && !label_above(*field) ? field : nullptr;
    };
    const Area* beside = field_without_other_label(label);
    if (!beside || begin(*beside) - end(label) <= 2 * label.height())
        return beside;
    auto has_field_there = [&](const Area& other) {
        const bool is_in_column = std::abs(begin(other) - begin(label)) <= ALIGNED;
        const Area* field =
            is_in_column && !are_in_line(label, other) ? field_without_other_label(other) : nullptr;
        return field && std::abs(begin(*field) - begin(*beside)) <= ALIGNED;
    };
    return std::ranges::any_of(texts_, has_field_there) ? beside : nullptr;
}

// A heading is larger than the labels of other fields, and what stands below it is none of the hints that
// follow a label, which are smaller.
bool FieldLabels::is_heading_over_label(const Area& text, const Area& field) const
{
    constexpr double LARGER = 1.15, ALIKE = 0.88;
    auto text_above = [&](const Area& place) {
        const BoundBox* nearest = nullptr;
        for (const BoundBox& above : texts_)
            if (above.y_min < place.y_min && begins_above(above, place) &&
                (!nearest || above.y_min > nearest->y_min))
                nearest = &above;
        return nearest;
    };
    const BoundBox *label = text_above(field), *heading = label ? text_above(*label) : nullptr;
    return heading && text.is_inside(*heading) && std::ranges::any_of(fields_, [&](const Area& other) {
               const BoundBox* alone = text_above(other);
               return alone && alone != label && !text_above(*alone) &&
                      size_of(*heading) >= LARGER * size_of(*alone) &&
                      size_of(*label) >= ALIKE * size_of(*alone);
           });
}

bool FieldLabels::is_over_name(const Area& text, const Area& field) const
{
    if (text.y_max > field.y_min + OVERLAP)
        return false;
    if (is_heading_over_label(text, field))
        return true;
    const bool is_unit = std::ranges::any_of(fields_, [&](const Area& other) {
        const int gap = begin(text) - end(other);
        return is_on_row(other, text) && gap >= 0 && gap < text.height();
    });
    const int shift = has_prefix_below(text, field) ? 0 : shift_between(text, field);
    if (is_unit && shift > ALIGNED)
        return true;
    const bool is_tab = shares_field(text, field);
    if (const BoundBox* name = name_beside(field, shift > text.height()))
        return is_tab || shift > ALIGNED || name->text.ends_with(':');
    return is_tab && std::ranges::any_of(texts_, [&](const Area& name) {
               return name.y_min >= text.y_max && is_right_above(name, field);
           });
}

const BoundBox* FieldLabels::name_beside(const Area& field, bool may_be_far) const
{
    constexpr int CLOSE = 4; // in heights of a text
    auto is_in_column_of_names = [&](const Area& name) {
        return std::ranges::any_of(texts_, [&](const Area& other) {
            const bool is_aligned =
                std::min(std::abs(other.x_min - name.x_min), std::abs(other.x_max - name.x_max)) <= ALIGNED;
            const Area* named = is_aligned && !(other == name) ? field_of(other) : nullptr;
            return named && std::ranges::none_of(
                                texts_, [&](const Area& above) { return is_right_above(above, *named); });
        });
    };
    const auto name = std::ranges::find_if(texts_, [&](const BoundBox& name) {
        if (!is_on_row(field, name) || !is_own_label(name))
            return false;
        if (begin(name) < begin(field) &&
            begin(field) < end(name)) // read as one line with what the field holds
            return true;
        const Area* named = field_of(name);
        return named && *named == field &&
               (may_be_far || begin(field) - end(name) <= CLOSE * name.height() ||
                is_in_column_of_names(name));
    });
    return name == texts_.end() ? nullptr : &*name;
}

// With something else on its row, as tabs and buttons do, unlike the headings of columns.
bool FieldLabels::shares_field(const Area& text, const Area& field) const
{
    auto is_over_field = [&](const Area& other) {
        return are_in_line(text, other) && !text.is_inside(other) && begin(other) < end(field) &&
               begin(field) < end(other);
    };
    return std::ranges::any_of(texts_, is_over_field) || std::ranges::any_of(numbers_, is_over_field);
}

bool FieldLabels::is_cell(const Area& text) const
{
    std::vector<BoundBox> all = texts_;
    std::ranges::copy(numbers_, std::back_inserter(all));
    return is_last_cell(text, all);
}

bool FieldLabels::is_mere_label(const Area& text) const
{
    constexpr int CLOSE = 3; // in heights of a text
    const Area* field = field_named_by(text);
    if (!field)
        return false;
    if (is_on_row(*field, text)) {
        auto is_tool_before = [&](const Area& other) {
            const int gap = begin(text) - end(other);
            return are_in_line(text, other) && gap >= 0 && gap < CLOSE * text.height();
        };
        auto is_label_behind = [&](const BoundBox& other) {
            return is_on_row(*field, other) && begin(other) >= end(text) && begin(other) < begin(*field) &&
                   !is_unit(other.text);
        };
        return field_clearly_beside(text) == field && std::ranges::none_of(texts_, is_label_behind) &&
               (std::ranges::none_of(texts_, is_tool_before) || is_among_labels(text));
    }
    auto is_next_cell = [&](const Area& other) {
        return is_on_row(*field, other) && std::min(std::abs(begin(other) - end(*field)),
                                                    std::abs(begin(*field) - end(other))) <= ALIGNED;
    };
    return !shares_field(text, *field) && std::ranges::none_of(fields_, is_next_cell);
}

bool FieldLabels::is_among_labels(const Area& text) const
{
    auto is_in_line = [&](const Area& label) {
        return std::abs(label.height() - text.height()) <= ALIGNED &&
               (std::abs(label.x_min - text.x_min) <= ALIGNED ||
                std::abs(label.x_max - text.x_max) <= ALIGNED);
    };
    return std::ranges::any_of(texts_, [&](const Area& label) {
        return is_in_line(label) && !(label == text) && field_named_by(label);
    });
}

const Area* FieldLabels::field_of(const Area& label) const
{
    const Area* nearest = nullptr;
    for (const Area& field : fields_)
        if (is_on_row(field, label) && begin(field) >= end(label) - OVERLAP &&
            (!nearest || begin(field) < begin(*nearest)))
            nearest = &field;
    if (!nearest)
        return nullptr;

    std::vector<const BoundBox*> between; // also the name of a field that is higher than both of them
    for (const BoundBox& text : texts_)
        if ((are_in_line(label, text) ? end(text) > end(label)
                                      : is_on_row(*nearest, text) && begin(text) >= end(label)) &&
            begin(text) < begin(*nearest))
            between.push_back(&text);
    std::ranges::sort(between, {}, [&](const BoundBox* text) { return begin(*text); });
    auto is_before_field = [&](const BoundBox& word) { return begin(word) < begin(*nearest); };
    auto is_mere_unit = [&](const BoundBox& text) { // perhaps read as one line with what the field holds
        return text.text_boxes.empty() ? is_unit(text.text)
                                       : std::ranges::all_of(text.text_boxes, [&](const BoundBox& word) {
                                             return !is_before_field(word) || is_unit(word.text);
                                         });
    };
    int end_of_words = end(label);
    for (const BoundBox* text : between) {
        if (begin(*text) - end_of_words > 2 * label.height() && !is_mere_unit(*text)) // room for a field
            return nullptr;
        end_of_words = std::max(end_of_words, end(*text));
    }
    return nearest;
}

}
