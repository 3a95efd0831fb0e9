#pragma once

#include "tarvik/runner/working_area.h"
#include "tarvik/services/mask_service.h"

#include <functional>

namespace tarvik {

// Masks and a working area whose place is searched on the current screen when they are set.
struct MasksToSet
{
    std::string text; // for the log
    std::function<std::vector<ScreenMask>()> find;
};

struct WorkingAreaToSet
{
    std::string kind; // for the log
    std::function<std::optional<BoundBox>()> find;
    bool check_stability_outside = false;
};

// Sets masks and a working area together, once. Undoing it removes the masks that it added, not those that
// were there before.
class SetWorkingAreaAndMasksContext : public BaseContextSetter
{
public:
    struct Services
    {
        std::shared_ptr<WorkingAreaServiceProxy> working_area;
        std::shared_ptr<BaseMaskService> masks;
        std::shared_ptr<BaseImageCollector> image_collector;
    };

    // Gradually: each search sees the masks that were found before it.
    SetWorkingAreaAndMasksContext(Services services, std::vector<MasksToSet> masks,
                                  std::optional<WorkingAreaToSet> working_area,
                                  bool add_masks_gradually = true);

protected:
    void _setup() override; // leaves nothing behind when it fails
    void _cleanup() override;

private:
    void set_masks();
    void set_working_area();
    void add(const std::vector<ScreenMask>& masks);

    const Services services_;
    const std::vector<MasksToSet> masks_;
    const std::optional<WorkingAreaToSet> working_area_;
    const bool add_masks_gradually_;
    const WorkingAreaSettings former_;
    std::vector<ScreenMask> added_;
    bool is_set_ = false;
};

}
