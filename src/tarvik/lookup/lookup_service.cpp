#include "tarvik/lookup/lookup_service.h"

#include <algorithm>

namespace tarvik {

LookUpService::LookUpService(std::string robot_id, std::shared_ptr<BaseImageCollector> image_collector,
                             std::shared_ptr<CrossValidationService> cross_validation,
                             const UserConfig& user_config)
    : BaseService("services", std::move(robot_id)), image_collector_(std::move(image_collector)),
      cross_validation_(std::move(cross_validation)), user_config_(user_config)
{
}

FoundBoxes LookUpService::lookup_as_list(const std::vector<SearchTarget>& objects, int timeout,
                                         bool ignore_search_object_exceptions)
{
    int seconds = timeout != 0 ? timeout : user_config_.implicit_wait();
    bool can_appear =
        std::ranges::any_of(objects, [](const SearchTarget& object) { return object.area() == nullptr; });
    if (seconds <= 0 || !can_appear)
        return cross_validation_->find_and_validate_search_objects_as_list(
            objects, {.ignore_search_object_exceptions = ignore_search_object_exceptions});

    auto condition = see_condition(objects);
    ConditionResult result = condition->evaluate_in_cycle(seconds);
    return {result.screen, result.boxes.value_or(condition->last_found())};
}

std::pair<Screen, std::vector<std::optional<BoundBox>>>
LookUpService::lookup(const std::vector<SearchTarget>& objects, int timeout)
{
    FoundBoxes found = lookup_as_list(objects, timeout);
    std::vector<std::optional<BoundBox>> first;
    for (const std::vector<BoundBox>& boxes : found.boxes)
        first.push_back(boxes.empty() ? std::nullopt : std::optional(boxes.front()));
    log_other_texts(logger(), objects, found.boxes, true);
    return {found.screen, std::move(first)};
}

std::unique_ptr<BaseCondition> LookUpService::see_condition(const std::vector<SearchTarget>& objects) const
{
    return std::make_unique<SeeElementCondition>(robot_id(), image_collector_, cross_validation_, objects);
}

}
