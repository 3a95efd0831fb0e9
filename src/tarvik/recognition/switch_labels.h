#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/recognition/field_labels.h"

#include <vector>

namespace tarvik {

struct SwitchLabel
{
    BoundBox text;
    Area control;
};

// Which text names which check box, radio button or toggle. All names of a row are on the same side of their
// switches: behind them, in front, above or below, where several may have been read as one line. None stands
// beyond one of the `others`, and in one, as which the cell of a table may have been recognised, only above
// or below.
std::vector<SwitchLabel> labels_of_switches(std::vector<BoundBox> switches, const std::vector<Area>& others,
                                            std::vector<BoundBox> texts, const FieldLabels& fields);

}
