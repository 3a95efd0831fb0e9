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
void scroll_by(ScrollOption option, int speed, ServiceFactory& services)
{
    switch (option) {
    case ScrollOption::MOUSE_UP:
        return ScrollUp{.scroll_n_times = speed, .wait = false}(services);
    case ScrollOption::MOUSE_DOWN:
        return ScrollDown{.scroll_n_times = speed, .wait = false}(services);
    case ScrollOption::PAGE_UP:
        return KeyboardKeyPress{.key = BaseKey::PAGE_UP, .wait = false}(services);
    case ScrollOption::PAGE_DOWN:
        return KeyboardKeyPress{.key = BaseKey::PAGE_DOWN, .wait = false}(services);
    }
}

ScrollOption opposite(ScrollOption option)
{
    switch (option) {
    case ScrollOption::MOUSE_UP:
        return ScrollOption::MOUSE_DOWN;
    case ScrollOption::MOUSE_DOWN:
        return ScrollOption::MOUSE_UP;
    case ScrollOption::PAGE_UP:
        return ScrollOption::PAGE_DOWN;
    case ScrollOption::PAGE_DOWN:
        break;
    }
    return ScrollOption::PAGE_UP;
}

// Lists and remote desktops follow the wheel with a delay. At the end of a page nothing moves.
void wait_for_reaction(BaseImageCollector& image_collector)
{
    constexpr double MAX_DELAY = 1; // seconds
    TimeLimit limit(MAX_DELAY);
    image_collector.wait_scene_stability_transition();
}

class StandInScope
{
public:
    StandInScope(SearchObjectService& search, StandIns allowed)
        : search_(search), former_(std::exchange(search.stand_ins, allowed))
    {
    }
    ~StandInScope() { search_.stand_ins = former_; }
    StandInScope(const StandInScope&) = delete;
    StandInScope& operator=(const StandInScope&) = delete;

private:
    SearchObjectService& search_;
    const StandIns former_;
};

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
    auto image_collector = services.image_collector_service();
    auto scroll = [&](const std::function<void()>& by) {
        image_collector->reset_scene_stability_transition();
        by();
        wait_for_reaction(*image_collector);
    };
    auto onwards = option ? [&] { scroll_by(*option, scroll_speed, services); }
                          : std::get<std::function<void()>>(scroll_function);
    Screen last = image_collector->get_stable_screen();
    auto wait_for = [&](int timeout) {
        return WaitForElements{.elements = elements, .timeout = timeout, .ignore_timeout_exception = true}(
            services);
    };
    auto are_there = [&](bool while_moving) {
        try {
            return found_all(services.cross_validation_service()
                                 ->find_and_validate_search_objects_as_list(
                                     elements, {.ignore_search_object_exceptions = true})
                                 .boxes);
        } catch (const ScreenNotStableError&) {
            return while_moving;
        }
    };

    // As long as there is more to see, a mere text is no button: the button may come further on.
    auto search = services.search_object_service();
    StandInScope only_controls(*search, StandIns::none);
    int captions_seen_at = -1;
    auto look_for_captions = [&](int attempt) {
        StandInScope with_captions(*search, StandIns::captions);
        if (captions_seen_at < 0 && are_there(false))
            captions_seen_at = attempt;
    };

    if (ManyBoxes boxes = wait_for(0); found_all(boxes))
        return boxes;
    look_for_captions(0);
    int attempt = 1;
    std::string reason = fmt::format("Couldn't find the element(s) after max_scroll={}.", max_scrolls);
    for (; attempt <= max_scrolls; ++attempt) {
        logger().info(fmt::format("\t-> Scroll {}/{}", attempt, max_scrolls));
        scroll(onwards);
        Screen screen = image_collector->get_stable_screen();
        // As long as the page moves on, the user's time-out for searches would only hold it up at each
        // scroll.
        if (wait_between_scrolls > 0 || screen == last ||
            are_there(true)) { // what still moves is worth a wait

            if (ManyBoxes boxes = wait_for(wait_between_scrolls); found_all(boxes))
                return boxes;
            screen = image_collector->get_stable_screen();
        }
        if (screen == last) {
            reason = "Screens didn't change after scroll. Probably the end of page.";
            break;
        }
        last = screen;
        look_for_captions(attempt);
    }
    if (captions_seen_at >= 0) {
        StandInScope with_captions(*search, StandIns::captions);
        logger().info("\t-> Going back to where only the text of the element was seen");
        for (; option && attempt > captions_seen_at && !are_there(false); --attempt)
            scroll([&] { scroll_by(opposite(*option), scroll_speed, services); });
        if (ManyBoxes boxes = wait_for(0); found_all(boxes))
            return boxes;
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
