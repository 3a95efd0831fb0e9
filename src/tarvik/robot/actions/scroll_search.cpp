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
#include <opencv2/imgproc.hpp>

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
bool has_reacted(BaseImageCollector& image_collector)
{
    constexpr double MAX_DELAY = 1; // seconds
    TimeLimit limit(MAX_DELAY);
    image_collector.wait_scene_stability_transition();
    return TimeLimit::left() > 0.0;
}

// Where nothing has reacted to a scroll, what still differs moves by itself, such as a dot that pulses.
bool is_same_page(const Screen& before, const Screen& now)
{
    constexpr double MOST = 0.01; // of all pixels
    const cv::Mat &first = before.image(), &second = now.image();
    if (first.size() != second.size())
        return false;
    cv::Mat change, any;
    cv::absdiff(first, second, change);
    cv::transform(change > 0, any, cv::Matx13f(1, 1, 1));
    return cv::countNonZero(any) <= MOST * static_cast<double>(any.total());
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

// As long as there is more to see, a mere text is no button, because the button may come further on. Where
// none came, the search goes back to the text.
class ScrollSearch
{
public:
    ScrollSearch(const GetElementsByScroll& wanted, ServiceFactory& services, TarvikLoggerAdapter logger)
        : wanted_(wanted), option_(std::get_if<ScrollOption>(&wanted.scroll_function)), services_(services),
          logger_(std::move(logger)), screens_(services.image_collector_service()),
          search_(services.search_object_service()), last_(screens_->get_stable_screen())
    {
    }

    ManyBoxes run()
    {
        ManyBoxes boxes = find_onwards();
        return !found_all(boxes) && scrolls_to_captions_ ? find_captions() : boxes;
    }
    const std::string& reason() const { return reason_; }
    const Screen& last_screen() const { return last_; }

private:
    ManyBoxes find_onwards();
    ManyBoxes find_captions();
    ManyBoxes wait_for_elements(int timeout);
    bool are_there(const Screen& screen, bool while_moving);
    void note_captions();
    void warn_of_pointer() const;
    bool scroll(const std::function<void()>& by); // whether anything has reacted

    const GetElementsByScroll& wanted_;
    const ScrollOption* const option_; // null = the user's own function
    ServiceFactory& services_;
    const TarvikLoggerAdapter logger_;
    const std::shared_ptr<BaseImageCollector> screens_;
    const std::shared_ptr<SearchObjectService> search_;
    Screen last_;
    int scrolls_ = 0;
    std::optional<int> scrolls_to_captions_;
    std::string reason_;
};

ManyBoxes ScrollSearch::find_onwards()
{
    StandInScope only_controls(*search_, StandIns::none);
    auto onwards = option_ ? [this] { scroll_by(*option_, wanted_.scroll_speed, services_); }
                           : std::get<std::function<void()>>(wanted_.scroll_function);
    ManyBoxes boxes = wait_for_elements(0);
    if (found_all(boxes))
        return boxes;
    note_captions();
    while (scrolls_ < wanted_.max_scrolls) {
        logger_.info(fmt::format("\t-> Scroll {}/{}", ++scrolls_, wanted_.max_scrolls));
        const bool has_moved = scroll(onwards);
        Screen screen = screens_->get_stable_screen();
        auto is_end = [&] { return screen == last_ || (!has_moved && is_same_page(last_, screen)); };
        // As long as the page moves on, the user's time-out for searches would only hold it up at each
        // scroll. What is still moving is worth a wait.
        if (wanted_.wait_between_scrolls > 0 || is_end() || are_there(screen, true)) {
            boxes = wait_for_elements(wanted_.wait_between_scrolls);
            if (found_all(boxes))
                return boxes;
            screen = screens_->get_stable_screen();
        }
        if (is_end()) {
            warn_of_pointer();
            reason_ = "Screens didn't change after scroll. Probably the end of page.";
            return boxes;
        }
        last_ = screen;
        note_captions();
    }
    reason_ = fmt::format("Couldn't find the element(s) after max_scroll={}.", wanted_.max_scrolls);
    return boxes;
}

ManyBoxes ScrollSearch::find_captions()
{
    logger_.info("\t-> Only the text of the element was seen");
    StandInScope with_captions(*search_, StandIns::captions);
    for (; option_ && scrolls_ >= *scrolls_to_captions_ && !are_there(screens_->get_stable_screen(), false);
         --scrolls_)
        scroll([this] { scroll_by(opposite(*option_), wanted_.scroll_speed, services_); });
    return wait_for_elements(0);
}

ManyBoxes ScrollSearch::wait_for_elements(int timeout)
{
    return WaitForElements{
        .elements = wanted_.elements, .timeout = timeout, .ignore_timeout_exception = true}(services_);
}

// Each new picture has to be recognised, so the one at hand is searched.
bool ScrollSearch::are_there(const Screen& screen, bool while_moving)
{
    try {
        return found_all(services_.cross_validation_service()
                             ->find_and_validate_search_objects_as_list(
                                 wanted_.elements,
                                 {.input_stable_screen = screen, .ignore_search_object_exceptions = true})
                             .boxes);
    } catch (const ScreenNotStableError&) {
        return while_moving;
    }
}

void ScrollSearch::note_captions()
{
    StandInScope with_captions(*search_, StandIns::captions);
    if (!scrolls_to_captions_ && are_there(last_, false))
        scrolls_to_captions_ = scrolls_;
}

void ScrollSearch::warn_of_pointer() const
{
    const bool is_wheel =
        option_ && (*option_ == ScrollOption::MOUSE_DOWN || *option_ == ScrollOption::MOUSE_UP);
    if (scrolls_ == 1 && is_wheel)
        logger_.warning("\t-> The wheel moves what is below the pointer, and nothing moved there. Move the "
                        "pointer over the page or list first, if there is more to see.");
}

bool ScrollSearch::scroll(const std::function<void()>& by)
{
    screens_->reset_scene_stability_transition();
    by();
    return has_reacted(*screens_);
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
    ScrollSearch search(*this, services, logger());
    if (ManyBoxes boxes = search.run(); found_all(boxes))
        return boxes;
    fail_search(ScrollEndException(search.reason(), elements, search.last_screen()), exception_to_raise,
                logger(), services, "get_by_scroll");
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
