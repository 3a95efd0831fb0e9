#pragma once

#include "tarvik/device/control_state.h"
#include "tarvik/device/web/browser_session.h"

#include <optional>

namespace tarvik {

// What a click is about to do something to: a check box, a radio button, a switch, or a button that is
// disabled. The page itself keeps what is known, so that nothing is left when another one comes.
class PageControl
{
public:
    explicit PageControl(BrowserSession& session) : session_(session) {}

    // Where a switch is wanted, also the one whose label or wrapper stands there. Nothing in frames of other
    // sites and on canvases.
    std::optional<ControlState> look(Point point, bool wants_switch);
    // Since the last look; true also when nobody can tell any more.
    bool has_reacted();

private:
    BrowserSession& session_;
};

}
