#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// While one lives, this thread prints boxes that touch one of these places without their texts.
class HiddenTexts
{
public:
    explicit HiddenTexts(std::vector<Area> places);
    ~HiddenTexts();
    HiddenTexts(const HiddenTexts&) = delete;
    HiddenTexts& operator=(const HiddenTexts&) = delete;

private:
    const std::vector<Area> former_;
};

// The boxes without these texts.
BoundBox without_texts(BoundBox box, const std::vector<Area>& places);
std::vector<BoundBox> without_texts(std::vector<BoundBox> boxes, const std::vector<Area>& places);

}
