#pragma once

#include "tarvik/lookup/objects.h"
#include "tarvik/services/image_collector.h"

#include <atomic>

namespace tarvik {

// What a search found, one list for each search object, and the screen on which it was found.
struct FoundBoxes
{
    Screen screen;
    std::vector<std::vector<BoundBox>> boxes;
};

struct SearchOptions
{
    bool allow_list_of_boxes = true; // otherwise an object with several boxes is a TooManyElementsError
    Screen input_stable_screen = {}; // where to search first; none = the next stable screen
    std::optional<int> cross_validation_retries = {}; // nothing and 0 = as configured
    bool ignore_search_object_exceptions = false;
};

// Finds elements that still stand where they were found: whatever moves meanwhile is searched again.
class CrossValidationService : public BaseService
{
public:
    CrossValidationService(std::string robot_id, int max_cv_retries,
                           std::shared_ptr<BaseImageCollector> image_collector,
                           std::shared_ptr<SearchObjectService> search_object_service)
        : BaseService("services", std::move(robot_id)), max_cv_retries_(max_cv_retries),
          image_collector_(std::move(image_collector)),
          search_object_service_(std::move(search_object_service))
    {
    }

    // Throws ScreenNotStableError when something has moved on every try.
    FoundBoxes find_and_validate_search_objects_as_list(const std::vector<SearchTarget>& objects,
                                                        const SearchOptions& options = {});
    std::pair<Screen, BoundBox>
    find_and_validate_empty_space(const std::vector<BoundBox>& masks,
                                  std::optional<int> cross_validation_retries = {});

    std::atomic<bool> enabled = true; // otherwise the first result counts

private:
    int tries(std::optional<int> wanted) const;

    const int max_cv_retries_;
    const std::shared_ptr<BaseImageCollector> image_collector_;
    const std::shared_ptr<SearchObjectService> search_object_service_;
};

}
