#include "tarvik/robot/actions/masks.h"

#include "tarvik/runner/mask_service.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Changes the masks, once, and waits for a screen that shows it; undoing it does the same.
std::shared_ptr<BaseContextSetter> change_masks(ServiceFactory& services, std::string name,
                                                const std::function<void()>& change,
                                                std::function<void()> undo)
{
    auto screens = services.image_collector_service();
    change();
    screens->force_wait_for_screen();
    return make_setting(
        std::move(name), [] {},
        [undo, screens] {
            undo();
            screens->force_wait_for_screen();
        });
}

std::shared_ptr<BaseContextSetter> add_masks(ServiceFactory& services, const std::vector<ScreenMask>& masks)
{
    auto service = services.mask_service();
    auto added = std::make_shared<std::vector<ScreenMask>>();
    return change_masks(
        services, "MaskGeneratorContext", [&] { *added = add_new_masks(*service, masks); },
        [=] { service->remove_screen_mask(*added); });
}

}

std::shared_ptr<BaseContextSetter> AddMask::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Add mask: {}, {}", mask.get().text_form(), color.text_form()));
    Mask element{.element = mask, .color = color, .mask_group_name = mask_group};
    return add_masks(services, element.execute(services));
}

std::shared_ptr<BaseContextSetter> AddMaskByDisplay::execute(ServiceFactory& services) const
{
    logger().info(
        fmt::format("-> Add mask by display: {}, {}", search_object.get().text_form(), color.text_form()));
    MaskByDisplay element{.element = search_object,
                          .color = color,
                          .mask_group_name = mask_group,
                          .include_object = include_object,
                          .to_top = to_top,
                          .to_right = to_right,
                          .to_bottom = to_bottom,
                          .to_left = to_left};
    return add_masks(services, element.execute(services));
}

std::shared_ptr<BaseContextSetter> AddMaskWindowsTaskbar::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Add mask over the task bar: {}, {}", position, DEFAULT_COLOR.text_form()));
    MaskWindowsTaskbar element{
        .mask_group_name = mask_group, .position = position, .size_pixels = size_pixels};
    return add_masks(services, element.execute(services));
}

TARVIK_PLAIN_RECORD(AddMask, mask, color, mask_group)
TARVIK_PLAIN_RECORD(AddMaskByDisplay, search_object, to_top, to_right, to_bottom, to_left, include_object,
                    color, mask_group)
TARVIK_PLAIN_RECORD(AddMaskWindowsTaskbar, size_pixels, position, mask_group)

std::shared_ptr<BaseContextSetter> ClearScreenMasks::execute(ServiceFactory& services) const
{
    logger().info("-> Clear screen masks");
    std::vector<std::string> groups = mask_groups;
    std::ranges::replace(groups, std::string(), std::string(MaskService::DEFAULT_GROUP));
    auto service = services.mask_service();
    return change_masks(
        services, "ClearScreenMasksContext", [&] { service->clear_screen_masks(groups); },
        [service, cleared = service->get_masks(groups)] {
            for (const auto& [group, masks] : cleared)
                service->add_screen_mask(masks);
        });
}

TARVIK_PLAIN_RECORD(ClearScreenMasks, mask_groups)

}
