#pragma once

#include "tarvik/constants/services.h"
#include "tarvik/image/screen.h"
#include "tarvik/recognition/ui_group.h"
#include "tarvik/services/service.h"

#include <functional>
#include <vector>

namespace tarvik {

// Pairs the texts of a screen with the controls that they label.
class ObjectTextMatchingService : public BaseService
{
public:
    explicit ObjectTextMatchingService(std::string robot_id) : BaseService("services", std::move(robot_id)) {}

    static std::vector<UIGroupPtr> convert_ocr_data_to_ui_groups(const std::vector<BoundBox>& ocr_data);
    static std::vector<UIGroupPtr>
    convert_prediction_data_to_ui_groups(const std::vector<BoundBox>& predictions);

    // Groups of controls with their texts, then one for each control that has none. A text inside a control
    // belongs to it; any other one to the nearest control, if that is within the threshold (as part of the
    // screen's size). A button without text becomes an input, unless it shows a picture: the recogniser
    // confuses the two.
    std::vector<UIGroupPtr> merge_ocr_data_with_prediction_data(
        const std::vector<BoundBox>& ocr_data, const std::vector<BoundBox>& prediction_data,
        const UiSize& screen, double dist_threshold = MappingServiceConstants::MAPPING_DISTANCE_THRESHOLD,
        bool return_matches = true, bool return_non_matches = true,
        const std::function<bool(const Area& control)>& shows_picture = {}) const;
    // Of a whole screen, which also tells what the buttons show.
    std::vector<UIGroupPtr> merge_ocr_data_with_prediction_data(const std::vector<BoundBox>& ocr_data,
                                                                const std::vector<BoundBox>& prediction_data,
                                                                const Screen& screen) const;
};

}
