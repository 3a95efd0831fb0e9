#include "tarvik/robot/actions/find.h"

#include "tarvik/base/printed.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/logging/image.h"
#include "tarvik/lookup/cross_validation.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/robot/search_failure.h"
#include "tarvik/runner/static_runner_manager.h"

#include <fmt/format.h>

namespace tarvik {

void SetImage::execute(ServiceFactory& services) const
{
    logger().info("-> Set image");
    auto manager = std::dynamic_pointer_cast<StaticRunnerManager>(services.runner_manager());
    if (!manager)
        throw TypeError("Using static command on dynamic robot.");
    manager->set_image(screen);
}

ManyBoxes GetElements::execute(ServiceFactory& services) const
{
    logger().info("-> Get elements: " + joined_forms(elements, " && "));
    if (screen && std::dynamic_pointer_cast<StaticRunnerManager>(services.runner_manager()))
        SetImage{.screen = *screen}(services);
    try {
        auto [found_on, boxes] =
            services.cross_validation_service()->find_and_validate_search_objects_as_list(
                elements, {.input_stable_screen = screen.value_or(Screen()),
                           .ignore_search_object_exceptions = ignore_exception});
        logger().info(
            "[result] get_elements",
            {.image = logging::Image(found_on).draw_boxes(convert_get_result_to_list(boxes)), .data = boxes});
        log_other_texts(logger(), elements, boxes);
        return boxes;
    } catch (const SearchObjectError& failure) {
        if (!exception_to_raise)
            throw;
        log_search_failure(logger(), services, "get", failure);
        exception_to_raise.raise({}, std::current_exception());
    }
}

std::array<std::vector<BoundBox>, 2> GetRawElements::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Get raw elements, text_elements={}, ui_elements={}", printed(text_elements),
                              printed(ui_elements)));
    if (!text_elements && !ui_elements)
        return {};
    Screen searched = screen ? *screen : services.image_collector_service()->get_current_screen();
    auto raw = services.recognition_service()->get_raw_data(searched, text_elements, ui_elements);
    return {in_reading_order(raw.data->ocr_data), in_reading_order(raw.data->ouir_data)};
}

ManyBoxes SeeElements::execute(ServiceFactory& services) const
{
    logger().info("-> See elements: " + joined_forms(elements, " && "));
    auto [screen, boxes] = services.cross_validation_service()->find_and_validate_search_objects_as_list(
        elements, {.ignore_search_object_exceptions = true});
    logger().info(
        "[result] see_elements, assert_not=" + printed(assert_not),
        {.image = logging::Image(screen).draw_boxes(convert_get_result_to_list(boxes)), .data = boxes});
    for (std::size_t i = 0; i < elements.size(); ++i)
        if (boxes[i].empty() != assert_not)
            throw CheckCommandError((assert_not ? "See " : "Can't see ") + elements[i].text_form(),
                                    elements[i], screen);
    log_other_texts(logger(), elements, boxes);
    return boxes;
}

bool SeeAnyElement::execute(ServiceFactory& services) const
{
    std::vector<std::string> names;
    for (UIElementType type : types)
        names.push_back(printed(type));
    logger().info(fmt::format("-> See any element, types=[{}], exclude_texts=[{}]", fmt::join(names, ", "),
                              fmt::join(exclude_texts.value_or(std::vector<std::string>()), ", ")));
    Screen screen = services.image_collector_service()->get_stable_screen();
    int count = services.search_object_service()->get_number_of_elements_on_screen(
        screen, types.empty() ? std::nullopt : std::optional<std::vector<UIElementType>>(types),
        exclude_texts.value_or(std::vector<std::string>()));
    logger().debug(fmt::format("[result] See any element: {}, {} elements", printed(count > 0), count));
    return count > 0;
}

std::shared_ptr<BaseContextSetter> DisableCrossValidation::execute(ServiceFactory& services) const
{
    logger().info("-> Disable Cross-Validation: " + printed(enable));
    auto service = services.cross_validation_service();
    return make_setting(
        "CrossValidationContext", [service, next = enable] { service->enabled = next; },
        [service, former = service->enabled.load()] { service->enabled = former; });
}

TARVIK_PLAIN_RECORD(SetImage, screen)
TARVIK_PLAIN_RECORD(GetElements, elements, screen, ignore_exception, exception_to_raise)
TARVIK_PLAIN_RECORD(GetRawElements, text_elements, ui_elements, screen)
TARVIK_PLAIN_RECORD(SeeElements, elements, assert_not)
TARVIK_PLAIN_RECORD(SeeAnyElement, types, exclude_texts)
TARVIK_PLAIN_RECORD(DisableCrossValidation, enable)

}
