#pragma once

#include <chrono>
#include <cstddef>
#include <deque>

namespace tarvik {

// Paces a loop that makes frames:
//
//   if (!pacer.check(pacer.average_time_per_frame()))
//       continue;
//   publish(capture());
//   pacer.update();
//
class FPSWaitingHelper
{
public:
    using Time = std::chrono::nanoseconds;

    explicit FPSWaitingHelper(int target_fps = 30, std::size_t max_time_samples = 60);

    void set_target_fps(int target_fps);

    // Whether the next frame is due, this much early. Otherwise sleeps until it is, or not at all without
    // `wait`.
    bool check(Time frame_offset = {}, bool wait = true);
    void update(); // a frame is ready

    int target_fps() const { return target_fps_; }
    int fps() const; // the rate that the loop could reach without waiting
    Time average_time_per_frame() const { return average_; } // the work between check and update
    Time diff() const { return last_check_ - last_update_; }

private:
    int target_fps_ = 0;
    Time time_per_frame_{}, average_{};
    Time last_update_{}, last_check_{};
    std::size_t max_time_samples_;
    std::deque<Time> samples_;
    int updates_ = 0;
};

}
