#include "tarvik/robot/actions/masks.h"

#include "tarvik/runner/mask_service.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

using MasksByGroup = std::map<std::string, std::vector<ScreenMask>>;

void add_back(BaseMaskService& mask_service, const MasksByGroup& masks)
{
    for (const auto& [group, of_group] : masks)
        mask_service.add_screen_mask(of_group);
}

}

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
    add_back(*mask_service_, cleared_);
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

ClearWorkingAreaMasksContext::ClearWorkingAreaMasksContext(ServiceFactory& services)
    : mask_service_(services.mask_service()), image_collector_(services.image_collector_service()),
      working_area_service_(services.working_area_service()),
      former_masks_(mask_service_->get_masks({}, true)), former_area_(working_area_service_->settings())
{
}

void ClearWorkingAreaMasksContext::_setup()
{
    working_area_service_->update_working_area({});
    std::vector<std::string> groups;
    for (const auto& [group, masks] : former_masks_)
        groups.push_back(group);
    if (!groups.empty())
        mask_service_->clear_screen_masks(groups);
    image_collector_->force_wait_for_screen();
}

void ClearWorkingAreaMasksContext::_cleanup()
{
    add_back(*mask_service_, former_masks_);
    working_area_service_->update_working_area(
        former_area_.working_area, former_area_.check_stability_outside, former_area_.box_to_filter);
    image_collector_->force_wait_for_screen();
}

std::shared_ptr<ClearWorkingAreaMasksContext>
ClearWorkingAreaAndMasks::execute(ServiceFactory& services) const
{
    logger().info("-> Clear working-area and masks");
    return make_setting<ClearWorkingAreaMasksContext>(services);
}

TARVIK_NO_ARGUMENTS(ClearWorkingAreaAndMasks)

void SetWorkingAreaAndMask::check() const
{
    if (masks.empty() && !working_area)
        throw ValueError("Neither masks nor working area provided, nothing to set");
}

std::shared_ptr<SetWorkingAreaAndMasksContext> SetWorkingAreaAndMask::execute(ServiceFactory& services) const
{
    logger().info("-> Set working-area and mask");
    std::vector<MasksToSet> masks_to_set;
    for (const MaskElement& mask : masks)
        std::visit(
            [&](const auto& element) {
                masks_to_set.push_back(
                    {printed(element), [element, &services] { return element.execute(services); }});
            },
            mask);
    std::optional<WorkingAreaToSet> area_to_set;
    if (working_area)
        std::visit(
            [&](const auto& element) {
                area_to_set = {element.record_type().name(),
                               [element, &services] { return element.execute(services); },
                               element.check_stability_outside};
            },
            *working_area);
    return make_setting<SetWorkingAreaAndMasksContext>(
        SetWorkingAreaAndMasksContext::Services{services.working_area_service(), services.mask_service(),
                                                services.image_collector_service()},
        std::move(masks_to_set), std::move(area_to_set), add_masks_gradually);
}

namespace {

template <class Element>
bool is_a(const Value& value)
{
    auto* record = value.get_if<AnyRecord>();
    for (const RecordType* type = record ? record->type : nullptr; type; type = type->base())
        if (type == &Element::record_type())
            return true;
    return false;
}

void check_masks(Value& input, Problems&)
{
    if (input.is_null())
        return;
    for (const Value& mask : input.is_list() ? input.as_list() : ValueList{input})
        if (!is_a<BaseMaskElement>(mask))
            throw TypeError("All masks must be of type Mask, got type " + mask.type_name());
}

void check_working_area(Value& input, Problems&)
{
    if (!input.is_null() && !is_a<BaseWorkingAreaElement>(input))
        throw TypeError("Working area must be of type BaseWorkingAreaElement, got type " + input.type_name());
}

}

const RecordType& SetWorkingAreaAndMask::record_type()
{
    static const RecordType type =
        RecordBuilder<SetWorkingAreaAndMask>("SetWorkingAreaAndMask")
            .field("masks", &SetWorkingAreaAndMask::masks)
            .convert(check_masks)
            .field("working_area", &SetWorkingAreaAndMask::working_area)
            .convert(check_working_area)
            .field("add_masks_gradually", &SetWorkingAreaAndMask::add_masks_gradually);
    return type;
}

}
