#pragma once

#include "tarvik/geometry/bound_box.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

bool is_number(const std::string& text); // also a time or a price

// The heading with its part of a table, if that has more than one column, as the days below the name of a
// month do. `row` holds the texts beside it.
std::optional<Area> columns_under(const BoundBox& heading, const std::vector<BoundBox>& row,
                                  const std::vector<BoundBox>& texts);

// Whether rows of a table lie between its heading and a field, which is then that of something else.
bool is_below_table(const Area& field, const Area& heading, const std::vector<BoundBox>& row,
                    const std::vector<BoundBox>& texts, const std::vector<BoundBox>& fields);

}
