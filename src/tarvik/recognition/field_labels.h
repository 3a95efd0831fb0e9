#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// How far a text above or below a field is from standing in line with one of its sides or its middle.
int shift_between(const Area& text, const Area& field);

// Whether a text ends a column of a table, and so is no label of a field below.
bool is_last_cell(const Area& text, const std::vector<BoundBox>& texts);

// Which label belongs to which field. Labels stand above their fields or left of them, on pages that are
// written from right to left on the other side.
class FieldLabels
{
public:
    // `texts` are those outside of all controls. Numbers among them, and boxes without a text, are no labels.
    FieldLabels(std::vector<Area> fields, const std::vector<BoundBox>& texts);

    bool is_right_to_left() const { return is_right_to_left_; }

    // On the row of the label. Null when another label comes first: what stands between the label and its
    // field may be a field that was not recognised.
    const Area* field_of(const Area& label) const;

    // In a row of fields that have their names or units behind them: "[ 0 ] hours, [ 0 ] minutes".
    const Area* field_before(const Area& label) const;

    // Also that one, and the one right below it. Null for a label at the lower edge whose own field is out of
    // view, though there is one beside it, in the next column.
    const Area* field_named_by(const Area& label) const;

    // The one beside it where that one must be meant, even if another one, which has no name, begins closer
    // below the label: it follows at once, or other labels of its column have their fields there too.
    const Area* field_clearly_beside(const Area& label) const;

    // Whether a text above a field that has a name beside it stands over both, as that of a group or a tab
    // does, or is the unit of another field.
    bool is_over_name(const Area& text, const Area& field) const;

    bool is_cell(const Area& text) const;

    // Whether a text does nothing but name a field. Tabs, tools and the headings of a table, which take
    // clicks, stand close to fields too.
    bool is_mere_label(const Area& text) const;

    // Whether a text stands in line with the labels of fields, so that it must be one too.
    bool is_among_labels(const Area& text) const;

private:
    bool is_page_right_to_left() const;
    bool begins_above(const Area& label, const Area& field) const;
    bool is_right_above(const Area& label, const Area& field) const;
    bool has_prefix_below(const Area& label, const Area& field) const;
    bool is_heading_over_label(const Area& text, const Area& field) const;
    const BoundBox* name_beside(const Area& field, bool may_be_far) const;
    bool shares_field(const Area& text, const Area& field) const;
    bool is_own_label(const BoundBox& text) const;
    const Area* label_above(const Area& field) const;
    bool is_below_value(const Area& field, const Area& label) const;
    bool is_in_next_column(const Area& field, const Area& label) const;
    const Area* field_below(const Area& label) const;
    const Area* text_behind(const Area& field) const;
    std::vector<const Area*> row_with_names_behind(const Area& label) const;
    // In reading direction.
    int begin(const Area& area) const;
    int end(const Area& area) const;

    std::vector<Area> fields_;
    std::vector<BoundBox> texts_, numbers_;
    bool is_right_to_left_ = false;
};

}
