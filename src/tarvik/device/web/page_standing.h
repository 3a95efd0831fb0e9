#pragma once

#include "tarvik/device/standing.h"
#include "tarvik/device/web/browser_session.h"

namespace tarvik {

// Of places in the window. The robot has typed these texts, also into former pages.
std::vector<Standing> standing_in_page(BrowserSession& session, const std::vector<Point>& places,
                                       const ValueList& typed_texts = {});

// Whether something else takes a click on what is seen there, as the veil behind a dialog does.
bool is_behind_veil(BrowserSession& session, Point place);

// Whether a click there would only close an open list or menu.
bool is_behind_list(BrowserSession& session, Point place);

}
