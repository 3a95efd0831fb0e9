#pragma once

#include "tarvik/lookup/elements.h"
#include "tarvik/lookup/labelled_fields.h"

#include <optional>
#include <vector>

namespace tarvik {

// What looks like a field, was not recognised, and stands nearer to the reference on its row than the first
// one that was `found`.
std::optional<BoundBox> missed_field(const ElementSearch& elements, const Screen& screen,
                                     const BoundBox& reference, bool leftwards,
                                     const std::vector<BoundBox>& found, const WorkingAreaSettings& area);

// "Surname [Prefix][          ]": the large field is meant, not the small one before it whose hint names it
// otherwise.
BoundBox main_field(const BoundBox& first, const BoundBox& label, const FieldsOnScreen& seen,
                    const Screen& screen);

// For labels that name no recognised field in one of the usual places: one or none.
std::vector<BoundBox> unusual_field(const ElementSearch& elements, const Screen& screen,
                                    const std::vector<BoundBox>& labels, const FieldsOnScreen& seen,
                                    const WorkingAreaSettings& area);

}
