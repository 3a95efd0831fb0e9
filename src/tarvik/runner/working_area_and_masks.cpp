/*
 * Searches masks and a working area and sets them in one step, the masks first, so that the area
 * is searched after they are in place. A failure on the way undoes what was set and is thrown on.
 * The undoing relies on added_, which holds just the masks that this context brought in, and on
 * the settings read at construction.
 */
#include "tarvik/runner/working_area_and_masks.h"

#include "tarvik/logging/logger.h"
#include "tarvik/runner/mask_service.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

SetWorkingAreaAndMasksContext::SetWorkingAreaAndMasksContext(Services services, std::vector<MasksToSet> masks,
                                                             std::optional<WorkingAreaToSet> working_area,
                                                             bool add_masks_gradually)
    : services_(std::move(services)), masks_(std::move(masks)), working_area_(std::move(working_area)),
      add_masks_gradually_(add_masks_gradually), former_(services_.working_area->settings())
{
}

void SetWorkingAreaAndMasksContext::_setup()
{
    // The flag is raised before the searches and not lowered again, so a further call does
    // nothing, even after a failure.
    if (is_set_)
        return;
    is_set_ = true;
    try {
        set_masks();
        set_working_area();
    } catch (...) {
        // A failure of the undoing is only logged, so that the caller gets the one that came
        // first.
        try {
            clean();
        } catch (const std::exception& error) {
            logger().exception("Masks and working area could not be undone", error);
        }
        throw;
    }
}

void SetWorkingAreaAndMasksContext::set_masks()
{
    std::vector<ScreenMask> found_together;
    std::string texts;
    for (const MasksToSet& masks : masks_) {
        std::vector<ScreenMask> found = masks.find();
        if (add_masks_gradually_) {
            logger().info(fmt::format("-> Added '{}'", masks.text));
            add(found);
        } else {
            // Here all searches run before a mask is added, so none of them sees the masks of
            // another.
            texts += "\n" + masks.text;
            found_together.insert(found_together.end(), found.begin(), found.end());
        }
    }
    // Each collected entry begins with a line break, so this is empty only when masks are added
    // gradually or there are none.
    if (!texts.empty()) {
        logger().info("-> Added all masks at once:" + texts);
        add(found_together);
    }
}

void SetWorkingAreaAndMasksContext::add(const std::vector<ScreenMask>& masks)
{
    std::ranges::copy(add_new_masks(*services_.masks, masks), std::back_inserter(added_));
    // The next search must not work on a picture taken before these masks.
    services_.image_collector->force_wait_for_screen();
}

void SetWorkingAreaAndMasksContext::set_working_area()
{
    if (!working_area_)
        return;
    std::optional<BoundBox> box = working_area_->find();
    // A search without a result lifts the limit to the whole screen. The omitted third argument
    // also clears the box to filter.
    services_.working_area->update_working_area(box, working_area_->check_stability_outside);
    logger().info(
        fmt::format("-> Set working area '{}': {}", working_area_->kind, box ? box->text_form() : "None"));
}

void SetWorkingAreaAndMasksContext::_cleanup()
{
    if (!added_.empty()) {
        services_.masks->remove_screen_mask(added_);
        services_.image_collector->force_wait_for_screen();
    }
    services_.working_area->update_working_area(former_.working_area, former_.check_stability_outside);
}

}
