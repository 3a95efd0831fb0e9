#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/active_elements.h"

namespace tarvik {

// Neither masks nor a working area until the setting is undone.
struct ClearWorkingAreaAndMasks : BaseRobotAction<ClearWorkingAreaAndMasks, "core.combo">
{
    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// What it sets lasts until the setting is undone; masks that were there before stay.
// Leaves nothing behind when one of the elements is not there.
struct SetWorkingAreaAndMask : BaseRobotAction<SetWorkingAreaAndMask, "core.combo">
{
    OneOrMany<MaskElement> masks;
    std::optional<WorkingAreaElement> working_area;
    bool add_masks_gradually = true; // each element is searched with the masks before it in place

    void check() const; // throws ValueError when there is nothing to set
    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();

private:
    void set_masks(std::vector<ScreenMask>& added, ServiceFactory& services) const;
    void set_working_area(ServiceFactory& services) const;
};

}
