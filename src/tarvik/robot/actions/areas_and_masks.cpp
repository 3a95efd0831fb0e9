#include "tarvik/robot/actions/areas_and_masks.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/type_name.h"
#include "tarvik/runner/mask_service.h"

#include <fmt/format.h>

namespace tarvik {

std::shared_ptr<BaseContextSetter> ClearWorkingAreaAndMasks::execute(ServiceFactory& services) const
{
    logger().info("-> Clear working-area and masks");
    auto masks = services.mask_service();
    auto area = services.working_area_service();
    auto screens = services.image_collector_service();
    const auto former_masks = masks->get_masks({}, true);
    auto apply = [=] {
        area->update_working_area({});
        std::vector<std::string> groups;
        for (const auto& group : former_masks)
            groups.push_back(group.first);
        if (!groups.empty())
            masks->clear_screen_masks(groups);
        screens->force_wait_for_screen();
    };
    auto undo = [=, former = area->settings()] {
        for (const auto& group : former_masks)
            masks->add_screen_mask(group.second);
        area->update_working_area(former.working_area, former.check_stability_outside, former.box_to_filter);
        screens->force_wait_for_screen();
    };
    return make_setting("ClearWorkingAreaMasksContext", apply, undo);
}

TARVIK_NO_ARGUMENTS(ClearWorkingAreaAndMasks)

void SetWorkingAreaAndMask::check() const
{
    if (masks.empty() && !working_area)
        throw ValueError("Neither masks nor working area provided, nothing to set");
}

std::shared_ptr<BaseContextSetter> SetWorkingAreaAndMask::execute(ServiceFactory& services) const
{
    logger().info("-> Set working-area and mask");
    auto added = std::make_shared<std::vector<ScreenMask>>();
    auto undo = [added, masks = services.mask_service(), screens = services.image_collector_service(),
                 area = services.working_area_service(),
                 former = services.working_area_service()->settings()] {
        if (!added->empty()) {
            masks->remove_screen_mask(*added);
            screens->force_wait_for_screen();
        }
        area->update_working_area(former.working_area, former.check_stability_outside);
    };
    auto searched_once = [] {}; // not again when a scope starts
    auto setting = make_setting("SetWorkingAreaAndMasksContext", searched_once, undo);
    try {
        set_masks(*added, services);
        set_working_area(services);
    } catch (...) {
        SettingScope undone(setting);
        throw;
    }
    return setting;
}

void SetWorkingAreaAndMask::set_masks(std::vector<ScreenMask>& added, ServiceFactory& services) const
{
    auto add = [&](const std::vector<ScreenMask>& found) {
        std::ranges::copy(add_new_masks(*services.mask_service(), found), std::back_inserter(added));
        services.image_collector_service()->force_wait_for_screen();
    };
    std::vector<ScreenMask> all;
    std::string texts;
    for (const MaskElement& mask : masks) {
        auto [text, found] = std::visit(
            [&](const auto& element) { return std::pair(printed(element), element.execute(services)); },
            mask);
        if (add_masks_gradually) {
            logger().info(fmt::format("-> Added '{}'", text));
            add(found);
        } else {
            texts += "\n" + text;
            all.insert(all.end(), found.begin(), found.end());
        }
    }
    if (!texts.empty()) {
        logger().info("-> Added all masks at once:" + texts);
        add(all);
    }
}

void SetWorkingAreaAndMask::set_working_area(ServiceFactory& services) const
{
    if (!working_area)
        return;
    std::visit(
        [&](const auto& element) {
            std::optional<BoundBox> area = element.execute(services);
            services.working_area_service()->update_working_area(area, element.check_stability_outside);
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
