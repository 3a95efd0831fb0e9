#pragma once

#include "tarvik/constants/keys.h"
#include "tarvik/device/standing.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <deque>

namespace tarvik {

// The fields into which a robot has typed, where only pictures tell of its target.
class TypedFields
{
public:
    void click(const BoundBox& element, const Screen& before); // which may get the next text
    void press(const KeyChain& keys);                          // one of which may lead elsewhere
    void type();                                               // into what was clicked

    bool is_empty() const { return fields_.empty(); }
    // Notes it of the places that lie in one of them, as long as it is still there.
    void tell(const Screen& now, const std::vector<Area>& places, std::vector<Standing>& standing) const;

private:
    struct Field
    {
        Area place;
        cv::Mat frame;
    };

    std::optional<Field> clicked_;
    std::deque<Field> fields_;
};

}
