#include "tarvik/runner/fps_waiting_helper.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/logging/logger.h"

#include <algorithm>
#include <fmt/format.h>
#include <numeric>

namespace tarvik {

namespace {

using Time = FPSWaitingHelper::Time;
using Seconds = std::chrono::duration<double>;

Time now()
{
    return std::chrono::duration_cast<Time>(Seconds(monotonic_time()));
}

Logger& logger()
{
    static Logger& logger = get_logger("core.utils.common");
    return logger;
}

}

FPSWaitingHelper::FPSWaitingHelper(int target_fps, std::size_t max_time_samples)
    : max_time_samples_(std::max<std::size_t>(max_time_samples, 1))
{
    set_target_fps(target_fps);
    average_ = time_per_frame_;
}

void FPSWaitingHelper::set_target_fps(int target_fps)
{
    if (target_fps < 1)
        throw ValueError(fmt::format("The frame rate must be at least 1, not {}", target_fps));
    target_fps_ = target_fps;
    time_per_frame_ = Time(std::chrono::seconds(1)) / target_fps;
}

bool FPSWaitingHelper::check(Time frame_offset, bool wait)
{
    last_check_ = now();
    if (last_update_ > last_check_) {
        logger().warning(fmt::format("The clock went back: last update {} ns, last check {} ns",
                                     last_update_.count(), last_check_.count()));
        last_update_ = last_check_ = {};
    }
    Time left = time_per_frame_ - diff() - frame_offset;
    if (left <= Time::zero())
        return true;
    if (wait)
        tarvik_sleep(Seconds(left).count());
    return false;
}

void FPSWaitingHelper::update()
{
    last_update_ = now();
    Time work = last_update_ - last_check_;
    if (work < Time::zero())
        logger().warning(fmt::format("Wait diff is negative, this should not happen. l_update={} l_check={}",
                                     last_update_.count(), last_check_.count()));
    samples_.push_back(std::max(work, Time::zero()));
    if (samples_.size() > max_time_samples_)
        samples_.pop_front();
    average_ =
        std::accumulate(samples_.begin(), samples_.end(), Time::zero()) / static_cast<long>(samples_.size());

    if (++updates_ % (target_fps_ * 30) == 0) {
        logger().debug(fmt::format("Possible fps: {}, target fps: {}", fps(), target_fps_));
        updates_ = 0;
    }
}

int FPSWaitingHelper::fps() const
{
    return average_ == Time::zero() ? 0 : static_cast<int>(Time(std::chrono::seconds(1)) / average_);
}

}
