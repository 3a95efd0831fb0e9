#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <vector>

namespace tarvik {

// Calendars fill the first and the last week of a month with pale days of its neighbours. Of equal days in
// one table, the one of the month that is shown comes first; all else stays in its order.
std::vector<BoundBox> shown_month_first(std::vector<BoundBox> found, const std::vector<BoundBox>& texts,
                                        const Screen& screen);

}
