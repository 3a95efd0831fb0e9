#include "tarvik/runner/effect_watch.h"

#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

// Around all pixels that differ; empty where none does.
cv::Rect difference(const Screen& before, const Screen& now, const std::optional<Area>& watched)
{
    cv::Rect part({}, now.image().size());
    if (watched)
        part &= cv::Rect(watched->x_min, watched->y_min, watched->width(), watched->height());
    if (part.empty())
        return {};
    cv::Mat changed, any;
    cv::compare(before.image()(part), now.image()(part), changed, cv::CMP_NE);
    cv::transform(changed, any, cv::Matx13f(1, 1, 1));
    return cv::boundingRect(any);
}

}

void EffectWatch::begin(double time, bool is_restless)
{
    effect_ = {.begun = time, .sent = time, .was_restless = is_restless};
}

void EffectWatch::finish(double time, double time_to_appear)
{
    effect_.sent = time;
    effect_.time_to_appear = time_to_appear;
}

void EffectWatch::add(const Screen& screen, double time, const std::optional<Area>& watched, bool has_moved)
{
    if (has_changed(screen, watched, has_moved))
        effect_.last_change = time;
    effect_.last_picture = time;
    last_ = screen;
}

bool EffectWatch::has_changed(const Screen& screen, const std::optional<Area>& watched, bool has_moved)
{
    if (last_.empty() || screen.image().data == last_.image().data)
        return false;
    if (has_moved || screen.image().size() != last_.image().size())
        return true;
    cv::Rect small = difference(last_, screen, watched);
    return !small.empty() && std::exchange(blinking_, small) != small;
}

}
