#include "tarvik/robot/actions/areas_and_masks.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/type_name.h"
#include "tarvik/runner/mask_service.h"

#include <fmt/format.h>

namespace tarvik {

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
    for (const auto& [group, masks] : former_masks_)
        mask_service_->add_screen_mask(masks);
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

SetWorkingAreaAndMasksContext::SetWorkingAreaAndMasksContext(ServiceFactory& services)
    : mask_service_(services.mask_service()), image_collector_(services.image_collector_service()),
      working_area_service_(services.working_area_service()), former_area_(working_area_service_->settings())
{
}

void SetWorkingAreaAndMasksContext::add_masks(const std::vector<ScreenMask>& masks)
{
    std::ranges::copy(add_new_masks(*mask_service_, masks), std::back_inserter(added_));
    image_collector_->force_wait_for_screen();
}

void SetWorkingAreaAndMasksContext::set_working_area(const std::optional<BoundBox>& area,
                                                     bool check_stability_outside)
{
    working_area_service_->update_working_area(area, check_stability_outside);
}

void SetWorkingAreaAndMasksContext::_cleanup()
{
    if (!added_.empty()) {
        mask_service_->remove_screen_mask(added_);
        image_collector_->force_wait_for_screen();
    }
    working_area_service_->update_working_area(former_area_.working_area,
                                               former_area_.check_stability_outside);
}

void SetWorkingAreaAndMask::check() const
{
    if (masks.empty() && !working_area)
        throw ValueError("Neither masks nor working area provided, nothing to set");
}

std::shared_ptr<SetWorkingAreaAndMasksContext> SetWorkingAreaAndMask::execute(ServiceFactory& services) const
{
    logger().info("-> Set working-area and mask");
    auto setting = make_setting<SetWorkingAreaAndMasksContext>(services);
    try {
        set_masks(*setting, services);
        set_working_area(*setting, services);
    } catch (...) {
        SettingScope undone(setting);
        throw;
    }
    return setting;
}

void SetWorkingAreaAndMask::set_masks(SetWorkingAreaAndMasksContext& setting, ServiceFactory& services) const
{
    std::vector<ScreenMask> all;
    std::string texts;
    for (const MaskElement& mask : masks) {
        auto [text, found] = std::visit(
            [&](const auto& element) { return std::pair(printed(element), element.execute(services)); },
            mask);
        if (add_masks_gradually) {
            logger().info(fmt::format("-> Added '{}'", text));
            setting.add_masks(found);
        } else {
            texts += "\n" + text;
            all.insert(all.end(), found.begin(), found.end());
        }
    }
    if (!texts.empty()) {
        logger().info("-> Added all masks at once:" + texts);
        setting.add_masks(all);
    }
}

void SetWorkingAreaAndMask::set_working_area(SetWorkingAreaAndMasksContext& setting,
                                             ServiceFactory& services) const
{
    if (!working_area)
        return;
    std::visit(
        [&](const auto& element) {
            std::optional<BoundBox> area = element.execute(services);
            setting.set_working_area(area, element.check_stability_outside);
            logger().info(
                fmt::format("-> Set working area '{}': {}", element.record_type().name(), printed(area)));
        },
        *working_area);
}

namespace {

template <class Base>
bool is_kind_of(const Value& value)
{
    auto* record = value.get_if<AnyRecord>();
    return record && record->type->base() == &Base::record_type();
}

std::string type_of(const Value& value)
{
    auto* object =
        object_in<SearchObjectPtr>(value); // the likely mistake: Text("a") in place of Mask(Text("a"))
    return object ? type_name(typeid(**object)) : value.type_name();
}

void check_masks(Value& input, Problems&)
{
    if (input.is_null())
        return;
    for (const Value& mask : input.is_list() ? input.as_list() : ValueList{input})
        if (!is_kind_of<BaseMaskElement>(mask))
            throw TypeError("All masks must be of type Mask, got type " + type_of(mask));
}

void check_working_area(Value& input, Problems&)
{
    if (!input.is_null() && !is_kind_of<BaseWorkingAreaElement>(input))
        throw TypeError("Working area must be of type BaseWorkingAreaElement, got type " + type_of(input));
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
