#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

#include <opencv2/core/types.hpp>
#include <vector>

namespace tarvik {

// Small places that change by themselves again and again, such as a clock, a light that pulses or a counter.
// They tell nothing of an input, unless one of them changes before its time.
class OwnMotion
{
public:
    // The screen as if such places stood still. What has not moved for long when the last input began may
    // belong to its effect, and moves on. Nothing is learnt while an effect is awaited.
    Screen calmed(const Screen& screen, double time, const std::optional<Area>& watched, bool awaits_effect);
    void begin_input(double time) { last_input_ = time; }

private:
    struct Place
    {
        cv::Rect area;
        double first = 0, last = 0; // changes
        int changes = 1, without_input = 0;
        double spread = 0; // seconds that its last changes came too soon or late, as on a slow network
        int doubts = 0;    // something larger has changed there; it has to move on as before
        cv::Mat former;    // what it showed before its last change
        int returns = 0;   // to that, as a text cursor does
        double period() const { return changes > 1 ? (last - first) / (changes - 1) : 0; }
    };

    bool is_own(const cv::Rect& change, const cv::Mat& before, const cv::Mat& now, double time);
    bool is_known(const Place& place) const;
    bool is_early(const Place& place, double time) const;

    Screen last_, calmed_;
    double last_time_ = 0,
           pause_ = 0; // between the last two screens; a change may have come that much earlier
    double last_input_ = 0;
    bool awaits_effect_ = false;
    std::vector<Place> places_;
};

}
