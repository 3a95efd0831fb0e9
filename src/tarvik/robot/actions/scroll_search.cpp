#include "tarvik/robot/actions/scroll_search.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/time_limit.h"
#include "tarvik/lookup/cross_validation.h"
#include "tarvik/robot/actions/keyboard.h"
#include "tarvik/robot/actions/mouse.h"
#include "tarvik/robot/actions/waits.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/robot/search_failure.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Without the ordinary wait, which would not end at the end of a page.
std::function<void()> scroll_by(ScrollOption option, int speed, ServiceFactory& services)
{
    switch (option) {
    case ScrollOption::MOUSE_UP:
        return [=, &services] { ScrollUp{.scroll_n_times = speed, .wait = false}(services); };
    case ScrollOption::MOUSE_DOWN:
        return [=, &services] { ScrollDown{.scroll_n_times = speed, .wait = false}(services); };
    case ScrollOption::PAGE_UP:
        return [&services] { KeyboardKeyPress{.key = BaseKey::PAGE_UP, .wait = false}(services); };
    case ScrollOption::PAGE_DOWN:
        break;
    }
    return [&services] { KeyboardKeyPress{.key = BaseKey::PAGE_DOWN, .wait = false}(services); };
}

// Lists and remote desktops follow the wheel with a delay. At the end of a page nothing moves.
void wait_for_reaction(BaseImageCollector& image_collector)
{
    constexpr double MAX_DELAY = 1; // seconds
    TimeLimit limit(MAX_DELAY);
    image_collector.wait_scene_stability_transition();
}

void check_scroll_function(Value& input, Problems& problems)
{
    ScrollFunction function;
    codec<ScrollFunction>().read(input, static_cast<void*>(&function), problems);
    auto* own = std::get_if<std::function<void()>>(&function);
    if (problems.count() > 0 || (own && !*own))
        throw ValueError("Supplied scroll function is of the wrong type");
}

}

ManyBoxes GetElementsByScroll::execute(ServiceFactory& services) const
{
    auto* option = std::get_if<ScrollOption>(&scroll_function);
    logger().info(fmt::format("-> Get elements by scroll: {}, {}", joined_forms(elements, " && "),
                              option ? printed(*option) : "own function"));
    if (!option)
        logger().info("\t-> Using user supplied scroll function");
    auto scroll = option ? scroll_by(*option, scroll_speed, services)
                         : std::get<std::function<void()>>(scroll_function);

    auto image_collector = services.image_collector_service();
    Screen last = image_collector->get_stable_screen();
    auto wait_for = [&](int timeout) {
        return WaitForElements{.elements = elements, .timeout = timeout, .ignore_timeout_exception = true}(
            services);
    };
    auto are_there = [&] {
        try {
            return found_all(services.cross_validation_service()
                                 ->find_and_validate_search_objects_as_list(
                                     elements, {.ignore_search_object_exceptions = true})
                                 .boxes);
        } catch (const ScreenNotStableError&) {
            return true; // but still moving, which is worth a wait
        }
    };

    if (ManyBoxes boxes = wait_for(0); found_all(boxes))
        return boxes;
    std::string reason = fmt::format("Couldn't find the element(s) after max_scroll={}.", max_scrolls);
    for (int attempt = 1; attempt <= max_scrolls; ++attempt) {
        logger().info(fmt::format("\t-> Scroll {}/{}", attempt, max_scrolls));
        image_collector->reset_scene_stability_transition();
        scroll();
        wait_for_reaction(*image_collector);
        Screen screen = image_collector->get_stable_screen();
        // As long as the page moves on, the user's time-out for searches would only hold it up at each
        // scroll.
        if (wait_between_scrolls > 0 || screen == last || are_there()) {
            if (ManyBoxes boxes = wait_for(wait_between_scrolls); found_all(boxes))
                return boxes;
            screen = image_collector->get_stable_screen();
        }
        if (screen == last) {
            reason = "Screens didn't change after scroll. Probably the end of page.";
            break;
        }
        last = screen;
    }
    fail_search(ScrollEndException(reason, elements, last), exception_to_raise, logger(), services,
                "get_by_scroll");
}

const RecordType& GetElementsByScroll::record_type()
{
    static const RecordType type = RecordBuilder<GetElementsByScroll>("GetElementsByScroll")
                                       .field("elements", &GetElementsByScroll::elements)
                                       .field("scroll_function", &GetElementsByScroll::scroll_function)
                                       .convert(check_scroll_function)
                                       .fields(TARVIK_MEMBERS(GetElementsByScroll, scroll_speed, max_scrolls,
                                                              wait_between_scrolls, exception_to_raise));
    return type;
}

}
