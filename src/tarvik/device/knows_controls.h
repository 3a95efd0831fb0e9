#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// A device whose target tells what can be worked on its present screen.
class KnowsControls
{
public:
    virtual ~KnowsControls() = default;

    // Fields and switches, with the places of their labels as inner boxes, and buttons whose caption is hard
    // to read, with that text. A text is the label of one that is out of view.
    virtual std::vector<BoundBox> get_shown_controls() = 0;
};

}
