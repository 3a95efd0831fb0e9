/*
 * Answers searches on a given screenshot by setting up a short-lived ObjectSearch for each target,
 * over one lasting ElementSearch and the working area's settings as they are at that moment.
 * Searches for whole search objects end in find, which settles what becomes of missing parts and
 * of several boxes. Those for bare texts, images, counts and free space pass by that step and hand
 * on what the lower layer gives.
 */
#include "tarvik/lookup/objects.h"

#include "tarvik/lookup/object_tree.h"
#include "tarvik/lookup/search_hints.h"
#include "tarvik/search/errors.h"

#include <algorithm>

namespace tarvik {

// recognition_ copies the pointer before elements_ takes it by move, so both share one service.
// Members are initialised in the order of their declaration, so recognition_ must stay declared
// before elements_.
SearchObjectService::SearchObjectService(std::string robot_id, SearchServices services,
                                         const UserConfig& user_config)
    : BaseService("services", std::move(robot_id)), working_area_(std::move(services.working_area)),
      positional_(std::move(services.positional)), standing_of_(std::move(services.standing_of)),
      shown_controls_(std::move(services.shown_controls)), recognition_(services.recognition),
      elements_(std::move(services.recognition), std::move(services.cache), std::move(services.text_search),
                std::move(services.sub_image_search), user_config)
{
}

namespace {

// Only the outermost object is looked at, so a combined one counts even if all its parts are
// texts. A target without an object does not count.
bool asks_for_controls(const SearchTarget& target)
{
    const SearchObjectPtr object = target.object();
    auto* element = dynamic_cast<const InternalElement*>(object.get());
    return object && !dynamic_cast<const Image*>(object.get()) &&
           !(element && element->ui_element_type == UIElementType::TEXT_ELEMENT);
}

}

std::vector<std::vector<BoundBox>>
SearchObjectService::process_list_search_objects(const Screen& screen,
                                                 const std::vector<SearchTarget>& objects,
                                                 bool allow_many_boxes, bool ignore_search_object_exceptions)
{
    logger().info("Using image", {.image = screen});
    // Once for all objects and before the first search, because elements_ recognises through the
    // same service.
    if (shown_controls_ && std::ranges::any_of(objects, asks_for_controls))
        recognition_->tell_controls(screen, shown_controls_());
    std::vector<std::vector<BoundBox>> found;
    // One entry for each object, in the same order, so callers can match them by position. A
    // target that is an area becomes its own box without a search.
    for (const SearchTarget& object : objects)
        found.push_back(object.area()
                            ? std::vector{BoundBox::from_area(*object.area())}
                            : find(screen, object, allow_many_boxes, ignore_search_object_exceptions,
                                   allow_many_boxes ? standing_of_ : StandingOf()));
    return found;
}

std::vector<BoundBox> SearchObjectService::process_search_object(const Screen& screen,
                                                                 const SearchTarget& object,
                                                                 bool allow_many_boxes,
                                                                 bool ignore_search_object_exceptions)
{
    return find(screen, object, allow_many_boxes, ignore_search_object_exceptions, {});
}

std::vector<BoundBox> SearchObjectService::find(const Screen& screen, const SearchTarget& object,
                                                bool allow_many_boxes, bool ignore_search_object_exceptions,
                                                const StandingOf& standing_of)
{
    std::vector<BoundBox> boxes;
    try {
        boxes = ObjectSearch(elements_, *positional_, screen, logger(), stand_ins, standing_of)
                    .find(object, working_area_->settings());
    } catch (const IgnorableSearchObjectError&) {
        // When the error is ignored, boxes is still empty and reads as not found. Errors of other
        // types pass through either way.
        if (!ignore_search_object_exceptions)
            throw;
    }
    // This stands outside the try, so ignoring errors does not hide that several boxes were found.
    if (!allow_many_boxes && boxes.size() > 1)
        refuse_many(logger(), object, std::move(boxes), screen);
    return boxes;
}

std::vector<BoundBox> SearchObjectService::find_elements_by_text(const Screen& screen,
                                                                 const InternalElement& element)
{
    return ObjectSearch(elements_, *positional_, screen, logger())
        .find_by_text(element, working_area_->settings());
}

std::vector<BoundBox> SearchObjectService::find_elements_by_image(const Screen& screen, const Image& element)
{
    return elements_.find_by_image(screen, element, working_area_->settings());
}

// The working area is not handed on here, unlike in the searches.
int SearchObjectService::get_number_of_elements_on_screen(
    const Screen& screen, const std::optional<std::vector<UIElementType>>& element_types,
    const std::vector<std::string>& exclude_texts)
{
    return elements_.count(screen, element_types, exclude_texts);
}

std::vector<BoundBox> SearchObjectService::find_non_occupied_space(const Screen& stable_screen,
                                                                   const std::vector<BoundBox>& masks,
                                                                   int lod, int margin)
{
    return {elements_.find_free_space(stable_screen, masks, working_area_->working_area(), lod, margin)};
}

}
