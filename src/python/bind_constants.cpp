#include "bind.h"

#include "tarvik/constants/icon_category.h"
#include "tarvik/constants/keys.h"
#include "tarvik/constants/ui.h"

namespace tarvik::python {

void bind_constants(py::module_& module)
{
    bind_enumerations<TarvikCoreElementLabels, UIElementType, SearchObjectType, ActiveElementType, LayoutAnchor,
                      LayoutComparisonMode, LayoutPositions, ScrollOption, WorkingAreaLimit, IconCategory>(module);
    bind_flags(module, flag_type(FindMethod{}));
    bind_flags(module, flag_type(BoundaryType{}));
    bind_chain(module, enum_type(BaseKey{}));
}

}
