#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/active_elements.h"

namespace tarvik {

// The masks are on the screen until the setting is undone. What was masked before stays so.
struct AddMask : BaseRobotAction<AddMask, "core.mask">
{
    static constexpr const char* DEPRECATED =
        "This method is deprecated, and will be removed in future version. Please use instead `set()` method "
        "with `Mask` and with provided `SearchObjectArea`as Mask's argument.";

    Required<SearchTarget> mask;
    Color color = DEFAULT_COLOR;
    std::string mask_group;

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct AddMaskByDisplay : BaseRobotAction<AddMaskByDisplay, "core.mask">
{
    static constexpr const char* DEPRECATED =
        "This method is deprecated, and will be removed in future version. Please use instead `set()` method "
        "with `MaskByDisplay` as argument.";

    Required<SearchTarget> search_object;
    bool to_top = false;
    bool to_right = false;
    bool to_bottom = false;
    bool to_left = false;
    bool include_object = true;
    Color color = DEFAULT_COLOR;
    std::string mask_group;

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct AddMaskWindowsTaskbar : BaseRobotAction<AddMaskWindowsTaskbar, "core.mask">
{
    static constexpr const char* DEPRECATED =
        "This method is deprecated, and will be removed in future version. Please use instead `set()` method "
        "with `MaskWindowsTaskbar` as argument.";

    int size_pixels = 40;
    std::string position = "bottom";
    std::string mask_group = "_windows";

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The masks of some groups are off until the setting is undone.
struct ClearScreenMasks : BaseRobotAction<ClearScreenMasks, "core.mask">
{
    OneOrMany<std::string> mask_groups = std::string(); // "" = the default group

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
