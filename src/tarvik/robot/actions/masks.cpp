#include "tarvik/robot/actions/masks.h"

#include "tarvik/runner/mask_service.h"

#include <fmt/format.h>

namespace tarvik {

MaskGeneratorContext::MaskGeneratorContext(ServiceFactory& services, std::vector<ScreenMask> masks)
    : mask_service_(services.mask_service()), image_collector_(services.image_collector_service()),
      masks_(std::move(masks))
{
}

void MaskGeneratorContext::_setup()
{
    if (std::exchange(is_set_, true))
        return;
    masks_ = add_new_masks(*mask_service_, masks_);
    image_collector_->force_wait_for_screen();
}

void MaskGeneratorContext::_cleanup()
{
    mask_service_->remove_screen_mask(masks_);
    image_collector_->force_wait_for_screen();
}

std::shared_ptr<MaskGeneratorContext> AddMask::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Add mask: {}, {}", mask.get().text_form(), color.text_form()));
    Mask element{.element = mask, .color = color, .mask_group_name = mask_group};
    return make_setting<MaskGeneratorContext>(services, element.execute(services));
}

std::shared_ptr<MaskGeneratorContext> AddMaskByDisplay::execute(ServiceFactory& services) const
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
    return make_setting<MaskGeneratorContext>(services, element.execute(services));
}

std::shared_ptr<MaskGeneratorContext> AddMaskWindowsTaskbar::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Add mask over the task bar: {}, {}", position, DEFAULT_COLOR.text_form()));
    MaskWindowsTaskbar element{
        .mask_group_name = mask_group, .position = position, .size_pixels = size_pixels};
    return make_setting<MaskGeneratorContext>(services, element.execute(services));
}

TARVIK_PLAIN_RECORD(AddMask, mask, color, mask_group)
TARVIK_PLAIN_RECORD(AddMaskByDisplay, search_object, to_top, to_right, to_bottom, to_left, include_object,
                    color, mask_group)
TARVIK_PLAIN_RECORD(AddMaskWindowsTaskbar, size_pixels, position, mask_group)

ClearScreenMasksContext::ClearScreenMasksContext(ServiceFactory& services, std::vector<std::string> groups)
    : mask_service_(services.mask_service()), image_collector_(services.image_collector_service()),
      groups_(std::move(groups)), cleared_(mask_service_->get_masks(groups_))
{
}

void ClearScreenMasksContext::_setup()
{
    if (std::exchange(is_set_, true))
        return;
    mask_service_->clear_screen_masks(groups_);
    image_collector_->force_wait_for_screen();
}

void ClearScreenMasksContext::_cleanup()
{
    for (const auto& [group, masks] : cleared_)
        mask_service_->add_screen_mask(masks);
    image_collector_->force_wait_for_screen();
}

std::shared_ptr<ClearScreenMasksContext> ClearScreenMasks::execute(ServiceFactory& services) const
{
    logger().info("-> Clear screen masks");
    std::vector<std::string> groups = mask_groups;
    std::ranges::replace(groups, std::string(), std::string(MaskService::DEFAULT_GROUP));
    return make_setting<ClearScreenMasksContext>(services, groups);
}

TARVIK_PLAIN_RECORD(ClearScreenMasks, mask_groups)

}
