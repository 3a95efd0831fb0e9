#pragma once

#include "tarvik/device/visible_effect.h"
#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

#include <opencv2/core/types.hpp>

namespace tarvik {

// Notes on the frames of a screen what comes of an input. The smallest change counts, such as one narrow
// letter; only a text cursor that blinks where it did before is none.
class EffectWatch
{
public:
    void begin(double time, bool is_restless);
    void finish(double time, double time_to_appear); // the input is sent

    // Every frame, also between inputs. `has_moved`: it differs by more than a text cursor. With an area,
    // changes outside it do not count.
    void add(const Screen& screen, double time, const std::optional<Area>& watched, bool has_moved);

    const VisibleEffect& effect() const { return effect_; }

private:
    bool has_changed(const Screen& screen, const std::optional<Area>& watched, bool has_moved);

    VisibleEffect effect_;
    Screen last_;
    cv::Rect blinking_; // where the last small change was
};

}
