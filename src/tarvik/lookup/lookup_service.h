#pragma once

#include "tarvik/lookup/lookup_conditions.h"

namespace tarvik {

// Finds what an action needs before it acts: at once, or as soon as it appears.
class LookUpService : public BaseService
{
public:
    LookUpService(std::string robot_id, std::shared_ptr<BaseImageCollector> image_collector,
                  std::shared_ptr<CrossValidationService> cross_validation,
                  const UserConfig& user_config = get_user_config());

    // Waits until all objects are there, at most so many seconds, with 0 as many as the user's implicit wait.
    // One list of boxes for each object, empty for what is still missing when the time runs out. Without any
    // wait the failures of the one search are thrown unless they are to be ignored.
    FoundBoxes lookup_as_list(const std::vector<SearchTarget>& objects, int timeout,
                              bool ignore_search_object_exceptions = false);

    // The first box of each object.
    std::pair<Screen, std::vector<std::optional<BoundBox>>> lookup(const std::vector<SearchTarget>& objects,
                                                                   int timeout = 0);

protected:
    // What a derived service replaces to wait in its own way.
    virtual std::unique_ptr<BaseCondition> see_condition(const std::vector<SearchTarget>& objects) const;

    const std::shared_ptr<BaseImageCollector> image_collector_;
    const std::shared_ptr<CrossValidationService> cross_validation_;

private:
    const UserConfig& user_config_;
};

}
