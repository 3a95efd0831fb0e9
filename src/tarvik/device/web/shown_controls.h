#pragma once

#include "tarvik/device/web/browser_session.h"
#include "tarvik/geometry/bound_box.h"

namespace tarvik {

// The fields, lists and switches of the page, and buttons whose caption is nothing but signs, that can be
// seen in the window now, also in frames of the same site, in the pixels of a screenshot of that width. Not
// what scripts alone make behave like one. The boxes in a control's box are those of its labels. A label
// whose field is out of view comes as a text.
std::vector<BoundBox> controls_shown_by(BrowserSession& session, const PageView& view, int screenshot_width);

}
