#pragma once

#include "tarvik/record/record.h"

namespace tarvik {

// What a page tells of the place of a click. Nobody else knows.
struct ControlState
{
    bool is_switch = false; // a check box, a radio button or a switch, whatever it is made of
    bool is_chosen = false; // a radio button that a click leaves as it is
    bool is_disabled = false;
    bool is_heading = false;

    static const RecordType& record_type();
};

}
