#pragma once

#include "tarvik/image/tilt.h"
#include "tarvik/lookup/candidates.h"
#include "tarvik/search/positional.h"
#include "tarvik/services/service.h"

namespace tarvik {

// Where to look for an element that stands in some place relative to another one.
struct PositionalArea
{
    std::optional<BoundBox> working_area; // nothing = the whole screen
    BoundBox reference;
};

// The geometry of searches like "the input right of the text Name".
class PositionalSearchObjectService : public BaseService
{
public:
    explicit PositionalSearchObjectService(std::string robot_id)
        : BaseService("services", std::move(robot_id))
    {
    }

    // `reference_boxes` is what was found for the object's reference: exactly one box, or
    // ReferenceElementError or TooManyElementsError is thrown. Throws WorkingAreaError when the working area
    // holds no part of the side in question.
    PositionalArea setup_working_area_by_reference_box(
        const Screen& screen, const std::shared_ptr<const PositionalSearchObject>& object,
        const std::vector<BoundBox>& reference_boxes, const std::optional<BoundBox>& working_area) const;

    // Of the first list that holds any, the boxes in the row or column of the reference, the nearest first.
    // `texts`: of a column, other texts on the reference's row; of a row, lines that may belong to the same
    // entry as the reference. `tilt`: how the page lies, when it is a scan.
    std::vector<BoundBox>
    process_positional_object(const Screen& screen,
                              const std::shared_ptr<const PositionalSearchObject>& object,
                              const BoundBox& reference, const Candidates& candidates,
                              const std::vector<BoundBox>& texts = {}, const Tilt& tilt = {}) const;
};

}
