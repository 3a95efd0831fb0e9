#pragma once

#include "tarvik/record/record.h"

namespace tarvik {

// A text that goes behind what its field holds, as far as the field was read before the click into it.
struct AddedText
{
    bool is_number = false;  // which belongs before a unit
    bool is_first = false;   // the field shows no letter or digit
    bool is_whole = false;   // the click was behind all that the field holds
    bool fills_area = false; // there may be more lines below

    static const RecordType& record_type();
};

}
