#pragma once

#include "tarvik/lookup/elements.h"
#include "tarvik/lookup/labelled_fields.h"

#include <optional>
#include <vector>

namespace tarvik {

// "Surname [Prefix][          ]": the large field is meant, not the small one before it whose hint names it
// otherwise.
BoundBox main_field(const BoundBox& first, const BoundBox& label, const FieldsOnScreen& seen,
                    const Screen& screen);

// For labels that name no recognised field in one of the usual places: one or none.
std::vector<BoundBox> unusual_field(const ElementSearch& elements, const Screen& screen,
                                    const std::vector<BoundBox>& labels, const FieldsOnScreen& seen,
                                    const WorkingAreaSettings& area);

}
