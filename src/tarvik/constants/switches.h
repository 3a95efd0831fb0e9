#pragma once

#include "tarvik/constants/ui.h"

namespace tarvik {

// Check boxes, radio buttons and switches: they stand beside their texts, and show what a click did.
constexpr bool is_switch(UIElementType type)
{
    using enum UIElementType;
    return type == CHECK_BOX_ELEMENT || type == RADIO_BUTTON_ELEMENT || type == TOGGLE_ELEMENT;
}

}
