#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"
#include "tarvik/services/service.h"

#include <vector>

namespace tarvik {

// Finds a small picture on a screen, also when it was taken at another display scale.
class SubImageSearchService : public BaseService
{
public:
    explicit SubImageSearchService(std::string robot_id) : BaseService("services", std::move(robot_id)) {}

    // Every place that looks at least so much like the picture (1 = exactly), the best first. Throws
    // ImageError when the picture is larger than the screen, and TooManyElementsError when it fits in too
    // many places to mean anything.
    std::vector<BoundBox> find_k_best_matches_of_subimage(const Screen& image, const Screen& sub_image,
                                                          double match_threshold = 0.85) const;
};

}
