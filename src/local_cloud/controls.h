#pragma once

#include "local_cloud/finding.h"
#include "local_cloud/shapes.h"

namespace tarvik::local_cloud {

// Buttons, input fields and text areas: shapes told apart by where their texts and icons stand. `small` are
// the controls that were found before.
std::vector<Finding> find_controls(const FlatAreas& flat, const std::vector<Shape>& shapes,
                                   const std::vector<Finding>& words, const std::vector<Finding>& icons,
                                   const std::vector<Finding>& small, double scale);

}
