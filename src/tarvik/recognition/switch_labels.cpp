/*
 * Switches are paired with the texts that name them, row by row from the top. `labels_of_switches`
 * gathers each row and passes it to Labelling, which lays out its switches, texts and other
 * controls in reading order. If several switches have no text between them, names above or below
 * are tried first; otherwise the row falls into stretches in which switches and texts take turns,
 * and names are sought beside the switches. The order of rows matters, since both `labels` and the
 * parted `texts_` carry over from one row to the next.
 */
#include "tarvik/recognition/switch_labels.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <limits>
#include <span>

namespace tarvik {

namespace {

constexpr int ALIGNED = 4; // pixels; recognised edges are not exact
constexpr int CLOSE = 2;   // in heights of a switch

int rows_between(const Area& one, const Area& other)
{
    return std::abs(one.center_point().y - other.center_point().y);
}

// Of a row, in reading direction.
struct Part
{
    enum Kind
    {
        control,
        text,
        other,
    } kind;
    BoundBox place;
    // Along the reading direction: from right to left, a place from x 10 to 30 becomes -30 to -10,
    // so that smaller still means earlier.
    int begin, end;

    bool ends_with_colon() const { return place.text.ends_with(':'); }
};

using Row = std::span<const Part>;

// Reads the neighbour straight from memory, so the part must lie in a row and not be its first;
// for `gap_behind` it must not be the last.
int gap_before(const Part& part)
{
    return part.begin - std::prev(&part)->end;
}

int gap_behind(const Part& part)
{
    return gap_before(*std::next(&part));
}

struct Gaps
{
    int least = std::numeric_limits<int>::max(), most = 0;

    void add(int gap)
    {
        least = std::min(least, gap);
        most = std::max(most, gap);
    }
    int spread() const { return most - least; }
};

// What stands far away from the ends of a row doesn't belong to it.
Row without_strangers(Row row)
{
    // The measure is the widest inner gap, or the taller of the first two parts if that is more;
    // the outer gaps are the ones in question. With heights up to 20 and inner gaps of 8 and 30 it
    // is 30, and a text at an end goes if its gap is over 60. The row needs at least three parts,
    // or the count for subspan would wrap around.
    int widest = std::max(row[0].place.height(), row[1].place.height());
    for (const Part& part : row.subspan(2, row.size() - 3))
        widest = std::max(widest, gap_before(part));
    auto is_far = [&](const Part& text, int gap) { return text.kind == Part::text && gap > CLOSE * widest; };
    if (is_far(row.front(), gap_behind(row.front())))
        row = row.subspan(1);
    if (is_far(row.back(), gap_before(row.back())))
        row = row.first(row.size() - 1);
    return row;
}

// Switches and texts take turns in `row`. Where a text stands at both ends, one of these names no switch:
// colons tell which, or that names keep the same distance from their switches.
bool are_names_in_front(Row row)
{
    const bool is_text_first = row.front().kind == Part::text, is_text_last = row.back().kind == Part::text;
    if (is_text_first != is_text_last)
        return is_text_first;
    Gaps in_front, behind;
    bool have_colons = true;
    for (const Part& part : row.subspan(1)) {
        (part.kind == Part::control ? in_front : behind).add(gap_before(part));
        // The last text is let off, since with names in front it is the one that names no switch.
        have_colons &= part.kind == Part::control || &part == &row.back() || part.ends_with_colon();
    }
    // With texts at both ends, gaps of 6 and 7 before the switches and of 20 and 45 behind them
    // spread by 1 and 25; as 25 is more than 1 + 4, the names are in front. With switches at both
    // ends the smallest gap decides, and a tie means behind.
    return is_text_first ? have_colons || behind.spread() > in_front.spread() + ALIGNED
                         : in_front.least < behind.least;
}

bool has_text_between_controls(Row row)
{
    auto is_control = [](const Part& part) { return part.kind == Part::control; };
    const auto first = std::find_if(row.begin(), row.end(), is_control);
    const auto last = std::find_if(row.rbegin(), row.rend(), is_control).base();
    return std::any_of(first, last, [](const Part& part) { return part.kind == Part::text; });
}

bool is_close_to(const Area& control, const Area& text, bool is_above)
{
    const int gap = is_above ? control.y_min - text.y_max : text.y_min - control.y_max;
    // Edges may overlap by up to 3 pixels. A switch 16 high takes texts up to 31 pixels away.
    return gap > -ALIGNED && gap < CLOSE * control.height();
}

std::vector<BoundBox> cut_at_gaps(const std::vector<BoundBox>& words, int least)
{
    std::vector<std::vector<BoundBox>> pieces;
    for (const BoundBox& word : words) {
        if (pieces.empty() || word.x_min - pieces.back().back().x_max >= least)
            pieces.emplace_back();
        pieces.back().push_back(word);
    }
    std::vector<BoundBox> texts;
    for (const std::vector<BoundBox>& piece : pieces)
        texts.push_back(piece.size() == 1 ? piece.front() : merge_bboxes(piece));
    return texts;
}

// Those of the switches above or below it, if the line holds nothing else but the name of their row.
std::vector<BoundBox> names_in_line(const BoundBox& line, std::span<const BoundBox> controls)
{
    std::vector<BoundBox> words;
    std::ranges::copy_if(line.text_boxes, std::back_inserter(words), [](const BoundBox& part) {
        return part.text_type == BBoxExtraConstants::TEXT_TYPE_WORD;
    });
    std::ranges::sort(words, {}, &Area::x_min);
    std::vector<Area> columns;
    std::ranges::copy_if(controls, std::back_inserter(columns), [&](const Area& control) {
        return control.x_min < line.x_max && line.x_min < control.x_max;
    });
    if (columns.size() < 2)
        return {};
    std::vector<int> gaps;
    for (std::size_t i = 1; i < words.size(); ++i)
        gaps.push_back(words[i].x_min - words[i - 1].x_max);
    std::ranges::sort(gaps, std::greater());
    // Pieces are tried for the switches alone, then with one more for the name of the row. To get
    // `count` pieces the cut is at the (count - 1)th widest gap: for three switches and gaps of
    // 40, 38, 6 and 5 it is 38. Equal gaps may cut more often than that, hence the check of the
    // size.
    for (std::size_t count : {columns.size(), columns.size() + 1}) {
        if (count > words.size())
            break;
        std::vector<BoundBox> names = cut_at_gaps(words, gaps[count - 2]);
        auto has_name = [&](const Area& control) {
            return std::ranges::any_of(
                names, [&](const Area& name) { return shift_between(name, control) <= ALIGNED; });
        };
        if (names.size() == count && std::ranges::all_of(columns, has_name))
            return names;
    }
    return {};
}

class Labelling
{
public:
    Labelling(const std::vector<BoundBox>& switches, const std::vector<Area>& others,
              std::vector<BoundBox> texts, const FieldLabels& fields)
        : switches_(switches), others_(others), texts_(std::move(texts)), fields_(fields)
    {
    }

    void add_row(std::span<const BoundBox> controls)
    {
        const std::vector<Part> row = row_of(controls);
        if (controls.size() > 1 && !has_text_between_controls(row) && add_columns(controls))
            return;
        auto are_apart = [](const Part& part, const Part& next) {
            return part.kind == next.kind || part.kind == Part::other || next.kind == Part::other;
        };
        for (auto first = row.begin(); first != row.end();) {
            // A stretch ends between two parts of one kind and on either side of an `other`: text,
            // switch, switch, text falls into two pairs. Since adjacent_find gives the first of
            // the two parts, `next` has to go one further.
            auto next = std::adjacent_find(first, row.end(), are_apart);
            if (next != row.end())
                ++next;
            if (next - first > 3)
                add_beside({first, next});
            else if (next - first > 1)
                add_single({first, next}, next != row.end() && next->kind == Part::control);
            first = next;
        }
    }

    std::vector<SwitchLabel> labels;

private:
    std::vector<Part> row_of(std::span<const BoundBox> controls) const
    {
        const BoundBox& first = controls.front();
        std::vector<Part> row;
        auto add = [&](Part::Kind kind, const BoundBox& place) {
            const bool is_mirrored = fields_.is_right_to_left();
            row.push_back({kind, place, is_mirrored ? -place.x_max : place.x_min,
                           is_mirrored ? -place.x_min : place.x_max});
        };
        // Tested against the row as it is at the time of the call: first against the switches
        // alone, later also against other controls and the texts already added.
        auto is_free = [&](const Area& text) {
            return std::ranges::none_of(row, [&](const Part& part) {
                return text.x_min < part.place.x_max && part.place.x_min < text.x_max;
            });
        };
        for (const BoundBox& control : controls)
            add(Part::control, control);
        std::vector<const BoundBox*> texts;
        for (const BoundBox& text : texts_)
            if (rows_between(first, text) < std::max(first.height(), text.height()) && is_free(text))
                texts.push_back(&text);
        auto is_on_row = [&](const Area& other) { return 2 * rows_between(first, other) < other.height(); };
        auto has_text = [&](const Area& other) {
            return std::ranges::any_of(texts, [&](const Area* text) { return text->is_inside(other); });
        };
        const auto [left, right] = std::ranges::minmax_element(controls, {}, &Area::x_min);
        // If a control strictly between the outermost switches holds a text of the row, those with
        // texts are taken for cells of a table. They are then left out, as they would part the
        // switches from the names inside them and make these texts count as not free.
        const bool has_cells =
            std::ranges::any_of(others_, [&](const Area& other) { // unlike a row with a button
                return left->x_min < other.x_min && other.x_max < right->x_max && has_text(other);
            });
        for (const BoundBox& other : switches_)
            if (other.label != first.label && is_on_row(other))
                add(Part::other, other);
        for (const Area& other : others_)
            if (is_on_row(other) && !(has_cells && has_text(other)))
                add(Part::other, BoundBox::from_area(other));
        for (const BoundBox* text : texts)
            if (is_free(*text))
                add(Part::text, *text);
        std::ranges::sort(row, {}, &Part::begin);
        return row;
    }

    // Of a row whose names stand above or below it.
    bool add_columns(std::span<const BoundBox> controls)
    {
        // Has to come before the search, which needs a text of its own for each switch. The parted
        // texts stay so even if no names are found.
        part_names(controls);
        const std::vector<SwitchLabel> above = names_in_columns(controls, true),
                                       below = names_in_columns(controls, false);
        if (above.empty() && below.empty())
            return false;
        auto way = [](const SwitchLabel& label) { return rows_between(label.text, label.control); };
        const bool is_above = below.empty() || (!above.empty() && way(above[0]) <= way(below[0]));
        std::ranges::copy(is_above ? above : below, std::back_inserter(labels));
        return true;
    }

    // Short ones may stand as close to each other as words.
    void part_names(std::span<const BoundBox> controls)
    {
        std::vector<BoundBox> parted;
        std::erase_if(texts_, [&](const BoundBox& text) {
            const std::vector<BoundBox> names =
                is_close_to(controls.front(), text, true) || is_close_to(controls.front(), text, false)
                    ? names_in_line(text, controls)
                    : std::vector<BoundBox>();
            std::ranges::copy(names, std::back_inserter(parted));
            return !names.empty();
        });
        std::ranges::move(parted, std::back_inserter(texts_));
    }

    // All or none. The headings of a table with several rows name no single switch.
    std::vector<SwitchLabel> names_in_columns(std::span<const BoundBox> controls, bool is_above) const
    {
        constexpr int NEXT_ROW = 4; // in heights of a switch
        std::vector<SwitchLabel> names;
        // A text nearest to two switches is entered once, which leaves fewer names than switches
        // and so discards them all.
        for (const BoundBox& control : controls)
            if (const BoundBox* text = text_in_column(control, is_above);
                text && std::ranges::find(names, *text, &SwitchLabel::text) == names.end())
                names.push_back({*text, control});
        // Looks for a switch with the same label in a row on the side away from the names,
        // aligned, with no text of its own on the side of the names and not yet named. Switches 16
        // high need less than 64 pixels between them. If all have one, the texts are headings.
        auto has_next = [&](const BoundBox& control) {
            return std::ranges::any_of(switches_, [&](const BoundBox& other) {
                const int way = is_above ? other.y_min - control.y_max : control.y_min - other.y_max;
                return other.label == control.label && way >= 0 && way < NEXT_ROW * control.height() &&
                       shift_between(other, control) <= ALIGNED && !text_in_column(other, is_above) &&
                       std::ranges::find(labels, other, &SwitchLabel::control) == labels.end();
            });
        };
        if (names.size() < controls.size() || std::ranges::all_of(controls, has_next))
            names.clear();
        return names;
    }

    const BoundBox* text_in_column(const Area& control, bool is_above) const
    {
        const BoundBox* nearest = nullptr;
        for (const BoundBox& text : texts_)
            if (std::ranges::find(labels, text, &SwitchLabel::text) == labels.end() &&
                is_close_to(control, text, is_above) && shift_between(text, control) <= ALIGNED &&
                (!nearest || rows_between(control, text) < rows_between(control, *nearest)))
                nearest = &text;
        return nearest;
    }

    void add_beside(Row row)
    {
        row = without_strangers(row);
        const bool is_in_front = are_names_in_front(row);
        // Of text, switch, text, switch with names in front, the pairs 0-1 and 2-3 give labels.
        // The pair 1-2 joins a switch with the name of the next one and fails the check of the
        // kind.
        for (std::size_t i = 1; i < row.size(); ++i) {
            const Part &text = row[is_in_front ? i - 1 : i], &control = row[is_in_front ? i : i - 1];
            if (text.kind == Part::text)
                labels.push_back({text.place, control.place});
        }
    }

    // What stands in front of several switches names their row.
    void add_single(Row row, bool is_first_of_several)
    {
        const Part& control = row[row.front().kind == Part::text];
        auto is_name = [&](const Part& text, int gap) {
            return text.kind == Part::text && gap < CLOSE * control.place.height();
        };
        const Part &first = row.front(), &last = row.back();
        const bool is_first_name = !is_first_of_several && is_name(first, gap_behind(first)),
                   is_last_name =
                       is_name(last, gap_before(last)) && !(is_first_name && last.ends_with_colon());
        // Both texts may become labels of the one switch: gaps of 6 in front and 10 behind give
        // two, while 10 and 6 give just the last, unless the first has a colon or is among the
        // labels of fields.
        if (is_last_name)
            labels.push_back({last.place, control.place});
        // Otherwise it may be that of another switch, which was not recognised.
        if (is_first_name && (!is_last_name || first.ends_with_colon() ||
                              gap_behind(first) <= gap_before(last) || fields_.is_among_labels(first.place)))
            labels.push_back({first.place, control.place});
    }

    const std::vector<BoundBox>& switches_;
    const std::vector<Area>& others_;
    std::vector<BoundBox> texts_;
    const FieldLabels& fields_;
};

}

std::vector<SwitchLabel> labels_of_switches(std::vector<BoundBox> switches, const std::vector<Area>& others,
                                            std::vector<BoundBox> texts, const FieldLabels& fields)
{
    std::ranges::stable_sort(switches, {}, &Area::y_min);
    // Labelling refers to this copy, so that the partitions below don't move what it reads.
    const std::vector<BoundBox> all = switches;
    Labelling labelling(all, others, std::move(texts), fields);
    for (auto first = switches.begin(); first != switches.end();) {
        // Brings the row to the front and keeps the rest ordered from the top. `one` is a copy, as
        // the elements change places meanwhile. If the first switch is 16 high, centres up to 7
        // pixels from its own belong to the row.
        auto next = std::stable_partition(first, switches.end(), [one = *first](const BoundBox& other) {
            return other.label == one.label && 2 * rows_between(one, other) < one.height();
        });
        labelling.add_row({first, next});
        first = next;
    }
    return std::move(labelling.labels);
}

}
