#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

#include <cstddef>
#include <deque>
#include <optional>

namespace tarvik {

// Tells from the frames of a screen whether it has settled. Changes as narrow as a text cursor do not count.
class StabilityChecker
{
public:
    static constexpr std::size_t DEPTH = 16; // frames that are remembered

    // Whether it changed. With an area, changes outside it do not count.
    bool add_next(const Screen& screen, const std::optional<Area>& working_area = {},
                  bool any_change_counts = false);

    // Whether the last frames were all like the one before them; at most DEPTH frames, and all for nothing.
    bool is_stable(std::optional<std::size_t> count = {}) const;

private:
    Screen screen_;
    std::optional<Area> working_area_;
    cv::Mat reduced_;          // the last frame, see `reduce`
    std::deque<bool> changes_; // newest first
};

}
