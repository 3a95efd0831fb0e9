#pragma once

#include "tarvik/geometry/bound_box.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

bool is_number(const std::string& text); // also a time or a price

// What a heading stands over, if that is more than one column, as the name of a month does over its days.
// `row` holds the texts beside it.
std::optional<Area> columns_under(const BoundBox& heading, const std::vector<BoundBox>& row,
                                  const std::vector<BoundBox>& texts);

// Whether rows of a table lie between its heading and a field, which is then that of something else.
bool is_below_table(const Area& field, const Area& heading, const std::vector<BoundBox>& row,
                    const std::vector<BoundBox>& texts, const std::vector<BoundBox>& fields);

}
