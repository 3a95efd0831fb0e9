#pragma once

#include "editor/ui/diagram/node_painter.h"

namespace tarvik::editor {

// A diagram that changes no more, whatever happens to its scenario, so that any thread may draw it.
struct DiagramPicture
{
    DiagramLayout layout;
    std::vector<ActionNode> nodes; // by rows
    const Theme* theme;

    std::string to_png() const; // all of it, at 100 %
};

}
