#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/active_elements.h"

namespace tarvik {

// Neither masks nor a working area until the setting is undone.
class ClearWorkingAreaMasksContext : public BaseContextSetter
{
public:
    explicit ClearWorkingAreaMasksContext(ServiceFactory& services);

protected:
    void _setup() override;
    void _cleanup() override;

private:
    const std::shared_ptr<BaseMaskService> mask_service_;
    const std::shared_ptr<BaseImageCollector> image_collector_;
    const std::shared_ptr<WorkingAreaServiceProxy> working_area_service_;
    const std::map<std::string, std::vector<ScreenMask>> former_masks_;
    const WorkingAreaSettings former_area_;
};

struct ClearWorkingAreaAndMasks : BaseRobotAction<ClearWorkingAreaAndMasks, "core.combo">
{
    std::shared_ptr<ClearWorkingAreaMasksContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// What is set through it lasts until it is undone. Masks that were there before stay.
class SetWorkingAreaAndMasksContext : public BaseContextSetter
{
public:
    explicit SetWorkingAreaAndMasksContext(ServiceFactory& services);

    void add_masks(const std::vector<ScreenMask>& masks);
    void set_working_area(const std::optional<BoundBox>& area, bool check_stability_outside);

protected:
    void _setup() override {} // searches are not repeated when a scope starts
    void _cleanup() override;

private:
    const std::shared_ptr<BaseMaskService> mask_service_;
    const std::shared_ptr<BaseImageCollector> image_collector_;
    const std::shared_ptr<WorkingAreaServiceProxy> working_area_service_;
    const WorkingAreaSettings former_area_;
    std::vector<ScreenMask> added_;
};

// Leaves nothing behind when one of the elements is not there.
struct SetWorkingAreaAndMask : BaseRobotAction<SetWorkingAreaAndMask, "core.combo">
{
    OneOrMany<MaskElement> masks;
    std::optional<WorkingAreaElement> working_area;
    bool add_masks_gradually = true; // each element is searched with the masks before it in place

    void check() const; // throws ValueError when there is nothing to set
    std::shared_ptr<SetWorkingAreaAndMasksContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();

private:
    void set_masks(SetWorkingAreaAndMasksContext& setting, ServiceFactory& services) const;
    void set_working_area(SetWorkingAreaAndMasksContext& setting, ServiceFactory& services) const;
};

}
