/*
 * Turns search targets into boxes for the mouse, in layers that each add one condition. find_boxes
 * looks all targets up on one screen, for_pointer refuses points outside it, and
 * without_menus_before closes what is in the way and searches again. find_to_choose also passes
 * over texts that the robot has typed itself, for which it asks the device how each box stands.
 * Boxes keep the order of the targets throughout, so an index means the same target in every list.
 */
#include "tarvik/robot/find_boxes.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/lookup/lookup_service.h"
#include "tarvik/lookup/whole_text.h"
#include "tarvik/search/elements.h"
#include "tarvik/search/errors.h"
#include "tarvik/services/image_collector.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

// The first is a lower limit: an implicit wait of 10 gives 10 seconds, one of 1 still gives 3.
constexpr double PATIENCE_WITH_LIST = 3, PAUSE = 0.2; // seconds

}

// True for an outer list without entries too, as there is then no empty list in it.
bool found_all(const ManyBoxes& boxes)
{
    return std::ranges::none_of(boxes, [](const auto& list) { return list.empty(); });
}

FoundTargets find_boxes(ServiceFactory& services, const std::vector<SearchTarget>& targets)
{
    // One call for all targets, so that their boxes belong to the same screen.
    auto [screen, found] = services.lookup_service()->lookup(targets);
    std::vector<BoundBox> boxes;
    for (std::size_t i = 0; i < targets.size(); ++i) {
        // Targets are checked in their order, so the error names the first missing one and takes
        // along the screen that was searched.
        if (!found[i])
            throw SearchObjectError("", targets[i], screen);
        boxes.push_back(*std::move(found[i]));
    }
    return {screen, std::move(boxes)};
}

namespace {

// Only checks: the boxes come back without the offset, so whoever moves the pointer has to add it
// again. On a screen 1920 wide, a centre at x = 1900 with an offset of 30 gives 1930 and throws;
// 1919 is the last column allowed.
FoundTargets for_pointer(FoundTargets found, const std::vector<SearchTarget>& targets, const Point& offset)
{
    const int width = found.screen.width(), height = found.screen.height();
    for (std::size_t i = 0; i < targets.size(); ++i) {
        Point point = found.boxes[i].center_point().move(offset.x, offset.y);
        if (point.x < 0 || point.y < 0 || point.x >= width || point.y >= height)
            throw ValueError(fmt::format("The pointer cannot go to {} for {}: the screen has {} x {} pixels",
                                         point.text_form(), targets[i].text_form(), width, height));
    }
    return found;
}

}

FoundTargets find_for_pointer(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                              const Point& offset)
{
    return for_pointer(find_boxes(services, targets), targets, offset);
}

namespace {

// Runs the search a second time only if a menu was closed. Needs at least one target, since
// front() of an empty list is undefined.
FoundTargets without_menus_before(ServiceFactory& services, const Point& offset,
                                  const std::function<FoundTargets()>& find)
{
    FoundTargets found = find();
    if (!services.device_service()->close_menus_before(found.boxes.front(), offset.x, offset.y))
        return found;
    // The boxes from before were found with the menu still open, so they are dropped, and a new
    // screen is awaited for the second search.
    services.image_collector_service()->force_wait_for_screen();
    return find();
}

// With an element_index the caller has already said which of several equal texts is meant, so such
// a target is not questioned.
bool is_any_such_text(const SearchTarget& target)
{
    const SearchObjectPtr object = target.object();
    auto* text = dynamic_cast<const Text*>(object.get());
    return text && !text->text.empty() && !text->element_index;
}

// A field may complete what the robot has typed, or show it in another way. But a text that has no word of it
// stands where a field was before.
bool is_typed(const BoundBox& box, const Standing& standing)
{
    // Typed text that is not known leaves nothing to compare, so the box then counts as typed.
    if (!standing.is_typed || standing.typed_text.empty())
        return standing.is_typed;
    constexpr double SAME_WORD = 0.85; // recognition errs
    const auto words_of = [](const std::string& text) {
        std::vector<std::string> words = split(ascii_lower(normalize_string(text)), " ");
        // This also removes empty pieces. They must go, because find() of an empty string succeeds
        // in every word and would make any box look typed.
        std::erase_if(words, [](const std::string& word) {
            return std::ranges::none_of(word, ascii::is_letter_or_digit);
        });
        return words;
    };
    const std::vector<std::string> typed = words_of(standing.typed_text), shown = words_of(box.text);
    // One matching pair is enough. Typed "ber" matches a completed "berlin" because one contains
    // the other; "berlln" matches "berlin" because 5 of 6 letters agree, which gives (5/6 + 5/6 +
    // 1) / 3 = 0.89.
    return typed.empty() || std::ranges::any_of(shown, [&](const std::string& word) {
               return std::ranges::any_of(typed, [&](const std::string& other) {
                   return word.find(other) != word.npos || other.find(word) != other.npos ||
                          get_jaro_sim(word, other) >= SAME_WORD;
               });
           });
}

// The one that is meant of those which the robot has not typed.
std::optional<BoundBox> not_typed(ServiceFactory& services, const SearchTarget& target,
                                  const std::vector<BoundBox>& boxes)
{
    // Targets other than plain texts take the first box without a question to the device.
    if (!boxes.empty() && !is_any_such_text(target))
        return boxes.front();
    const std::vector<Standing> standing =
        services.device_service()->get_standing({boxes.begin(), boxes.end()});
    std::optional<std::size_t> best;
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        if (is_typed(boxes[i], standing[i]))
            continue;
        if (!best)
            best = i;
        // A later box can replace the best one only at the same depth and when both are whole or
        // both are not; otherwise the order of the search decides.
        const bool is_as_good =
            standing[i].depth == standing[*best].depth && is_whole(boxes[i]) == is_whole(boxes[*best]);
        // With takes_click false, false, true on equal boxes, the third wins; a fourth that is
        // true changes nothing, since the best one is no longer false.
        if (is_as_good && standing[*best].takes_click == false && standing[i].takes_click != false)
            best = i;
    }
    return best ? std::optional(boxes[*best]) : std::nullopt;
}

}

FoundTargets find_for_click(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                            const Point& offset)
{
    return without_menus_before(services, offset,
                                [&] { return find_for_pointer(services, targets, offset); });
}

// Prefers boxes that the robot has not typed, but does not insist on them: when the time is up,
// the plain search decides, even if it gives the typed text again.
FoundTargets find_to_choose(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                            const Point& offset)
{
    // All or nothing: one target without a suitable box makes the whole choice empty.
    const auto choose = [&](const ManyBoxes& found) -> std::optional<std::vector<BoundBox>> {
        std::vector<BoundBox> chosen;
        for (std::size_t i = 0; i < targets.size(); ++i)
            if (auto box = not_typed(services, targets[i], found[i]))
                chosen.push_back(*std::move(box));
            else
                return {};
        return chosen;
    };
    return without_menus_before(services, offset, [&] {
        FoundTargets found = find_for_pointer(services, targets, offset);
        // Each box found goes in as the only candidate for its target, so this asks just whether
        // the usual result will do.
        ManyBoxes first;
        for (const BoundBox& box : found.boxes)
            first.push_back({box});
        if (choose(first))
            return found;
        const double end =
            monotonic_time() + std::max<double>(PATIENCE_WITH_LIST, get_user_config().implicit_wait());
        while (true) {
            const FoundBoxes all = services.lookup_service()->lookup_as_list(targets, 0);
            // These boxes may be others than those checked above, so their points are tested
            // again, on their own screen.
            if (auto others = choose(all.boxes))
                return for_pointer({all.screen, *std::move(others)}, targets, offset);
            // Searches again only once the screen shows new text, as the same text would lead to
            // the same choice.
            while (!has_new_text(all.screen, services.image_collector_service()->get_current_screen())) {
                if (monotonic_time() > end)
                    return find_for_pointer(services, targets, offset);
                tarvik_sleep(PAUSE);
            }
            // A screen whose text changes all the time never enters the loop above, so the
            // deadline has to be tested here too.
            if (monotonic_time() > end)
                return find_for_pointer(services, targets, offset);
        }
    });
}

void close_opened_menus(ServiceFactory& services)
{
    try {
        services.device_service()->close_menus();
    } catch (const Error&) { // they stay open, and the failure before says more
    }
}

}
