#include "tarvik/robot/actions/mouse.h"

#include "tarvik/logging/image.h"
#include "tarvik/lookup/cross_validation.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/robot/actions/clicked_control.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/search/objects.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

void move_pointer_away(const char* name, const TarvikLoggerAdapter& logger, ServiceFactory& services)
{
    std::vector<BoundBox> masks;
    for (const ScreenMask& mask : services.mask_service()->iter_masks())
        masks.push_back(mask.box);
    auto [screen, box] = services.cross_validation_service()->find_and_validate_empty_space(masks);
    logger.info("-> Move away from elements");
    logger.info(fmt::format("move_away_action for {}", name),
                {.image = logging::Image(screen).draw_boxes({box})});
    services.device_service()->move_over(box, 0, 0);
    services.image_collector_service()->force_wait_for_screen();
}

// Where a list opens that can also be typed into.
std::optional<BoundBox> arrow_of(ServiceFactory& services, const Screen& screen, const BoundBox& field)
{
    if (field.label != TarvikCoreElementLabels::INPUT_ELEMENT)
        return {};
    std::vector<BoundBox> arrows = services.search_object_service()->find_elements_by_text(screen, Icon());
    std::erase_if(arrows, [&](const BoundBox& icon) {
        const int y = icon.center_point().y;
        return !icon.icon_info || y <= field.y_min || y >= field.y_max ||
               icon.x_min < field.x_max - field.height() || icon.x_max > field.x_max + field.height();
    });
    // A number field has another one above it.
    return arrows.size() == 1 && arrows[0].icon_info->category == IconCategory::V_DOWNWARD
               ? std::optional(arrows[0])
               : std::nullopt;
}

template <class Action, class Input>
void act_on(std::size_t i, const Action& action, const char* name, const TarvikLoggerAdapter& logger,
            ServiceFactory& services, DynamicWaitContext& waiting, Input input)
{
    const SearchTarget& element = action.elements[i];
    logger.debug(
        fmt::format("Processing {}/{}, obj: {}", i + 1, action.elements.size(), element.text_form()));
    logger.info(fmt::format("-> {} on {} wait={}", name, element.text_form(), waiting.text_form()));
    const Point offset(action.offset_x, action.offset_y);
    FoundTargets found = std::same_as<Action, MouseMove> ? find_for_pointer(services, {element}, offset)
                                                         : find_to_choose(services, {element}, offset);
    if constexpr (std::same_as<Action, MouseClick>)
        if (i + 1 < action.elements.size() && action.offset_x == 0 && action.offset_y == 0)
            if (auto arrow = arrow_of(services, found.screen, found.boxes.front()))
                found.boxes.front() = *arrow;
    const BoundBox& box = found.boxes.front();
    logger.info(fmt::format("\t-> {} on {}", name, box.text_form()));
    logger.info(fmt::format("{} on screen", name),
                {.image = logging::Image(found.screen)
                              .draw_boxes({box})
                              .draw_point(box.center_point().move(action.offset_x, action.offset_y))});
    std::optional<ClickedControl> control; // where an offset leads, only the caller knows
    if constexpr (std::same_as<Action, MouseClick>)
        if (waiting.is_waiting() && !action.hold_button && action.offset_x == 0 && action.offset_y == 0)
            control.emplace(services, element, found);
    if constexpr (std::same_as<Action, MouseDoubleClick>)
        if (waiting.is_waiting() && action.offset_x == 0 && action.offset_y == 0) {
            control.emplace(services, element, found);
            if (control->wants_switch()) // which is as before after two clicks
                control.reset();
        }
    if (control)
        control->bring_to_front();
    waiting.after([&] {
        if (control)
            control->look();
        input(*services.device_service(), box);
    });
    if (control)
        control->check();
}

template <class Action, class Input>
void act_on_each(const Action& action, const char* name, const TarvikLoggerAdapter& logger,
                 ServiceFactory& services, Input input)
{
    DynamicWaitContext waiting(services.image_collector_service(), action.skip_waiting, action.wait);
    for (std::size_t i = 0; i < action.elements.size(); ++i)
        try {
            act_on(i, action, name, logger, services, waiting, input);
        } catch (const Error&) {
            if (i > 0)
                close_opened_menus(services);
            throw;
        }
    if constexpr (requires { action.move_away; })
        if (action.move_away)
            move_pointer_away(name, logger, services);
}

}

void MouseClick::execute(ServiceFactory& services) const
{
    act_on_each(*this, "Click", logger(), services, [&](BaseDevice& device, const BoundBox& box) {
        device.click(box, offset_x, offset_y, hold_button);
    });
}

void MouseDoubleClick::execute(ServiceFactory& services) const
{
    act_on_each(*this, "Double-click", logger(), services, [&](BaseDevice& device, const BoundBox& box) {
        device.double_click(box, offset_x, offset_y);
    });
}

void MouseRightClick::execute(ServiceFactory& services) const
{
    act_on_each(*this, "Right-click", logger(), services, [&](BaseDevice& device, const BoundBox& box) {
        device.right_click(box, offset_x, offset_y);
    });
}

void MouseMove::execute(ServiceFactory& services) const
{
    act_on_each(*this, "Move", logger(), services,
                [&](BaseDevice& device, const BoundBox& box) { device.move_over(box, offset_x, offset_y); });
}

void MouseMoveAway::execute(ServiceFactory& services) const
{
    move_pointer_away("Moveaway", logger(), services);
}

TARVIK_PLAIN_RECORD(MouseClick, elements, offset_x, offset_y, hold_button, skip_waiting, wait, move_away)
TARVIK_PLAIN_RECORD(MouseDoubleClick, elements, offset_x, offset_y, skip_waiting, wait, move_away)
TARVIK_PLAIN_RECORD(MouseRightClick, elements, offset_x, offset_y, skip_waiting, wait, move_away)
TARVIK_PLAIN_RECORD(MouseMove, elements, offset_x, offset_y, skip_waiting, wait)
TARVIK_NO_ARGUMENTS(MouseMoveAway)

void MouseRelease::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info("-> Release mouse button " + waiting.text_form());
    waiting.after([&] { services.device_service()->release(); });
}

TARVIK_PLAIN_RECORD(MouseRelease, skip_waiting, wait)

void MouseDrag::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info(fmt::format("-> Drag from {} to {} {}", start.get().text_form(), end.get().text_form(),
                              waiting.text_form()));
    FoundTargets found = find_to_choose(services, {start, end});
    const BoundBox& from = found.boxes[0];
    const BoundBox& to = found.boxes[1];
    logger().info("drag", {.image = logging::Image(found.screen)
                                        .arrowed_line(from.center_point(), to.center_point(), {255, 0, 255},
                                                      {.thickness = 2})
                                        .draw_boxes(found.boxes, false)});
    waiting.after([&] { drag(*services.device_service(), {from}, {to}); });
}

TARVIK_PLAIN_RECORD(MouseDrag, start, end, skip_waiting, wait)

void drag(BaseDevice& device, const DragPoint& from, const DragPoint& to)
{
    try {
        device.click(from.box, from.offset_x, 0, true);
        device.move_over(to.box, to.offset_x, 0);
    } catch (...) {
        try {
            device.release();
        } catch (const std::exception&) {
            // The first failure says more.
        }
        throw;
    }
    device.release();
}

void ScrollUp::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info(fmt::format("-> Scroll up {} times {}", scroll_n_times, waiting.text_form()));
    waiting.after([&] { services.device_service()->scroll_up(scroll_n_times); });
}

void ScrollDown::execute(ServiceFactory& services) const
{
    DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
    logger().info(fmt::format("-> Scroll down {} times {}", scroll_n_times, waiting.text_form()));
    waiting.after([&] { services.device_service()->scroll_down(scroll_n_times); });
}

Area GetDisplayInfo::execute(ServiceFactory& services) const
{
    logger().info("-> Get display info");
    Screen screen = services.image_collector_service()->get_current_screen();
    return {0, 0, screen.width(), screen.height()};
}

TARVIK_NO_ARGUMENTS(GetDisplayInfo)
TARVIK_PLAIN_RECORD(ScrollUp, scroll_n_times, skip_waiting, wait)
TARVIK_PLAIN_RECORD(ScrollDown, scroll_n_times, skip_waiting, wait)

}
