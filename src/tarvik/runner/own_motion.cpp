#include "tarvik/runner/own_motion.h"

#include "tarvik/image/pixels.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr int TILE = 16;         // pixels
constexpr double LONG = 3;       // seconds; who moves for longer may do so for ever
constexpr double VERY_LONG = 10; // seconds; the same for what began after the last input
constexpr int LEAST_CHANGES = 3; // that no input can have caused
constexpr int CURSOR_WIDTH = 14,
              CURSOR_HEIGHT = 8;    // pixels, at most and at least; some are as broad as a letter
constexpr double MAX_PERIOD = 2;    // seconds, on average; a slow network leaves out some ticks of a clock
constexpr int CLOCK_WIDTH = 8;      // of its seconds
constexpr int SMALL_PART = 20;      // of the screen, at most one in so many pixels
constexpr double MAX_PAUSE = 5;     // of such a place, seconds
constexpr double EARLY = 0.6;       // of the usual time between two changes
constexpr int CHANGES_TO_TRUST = 2; // after a larger one at the same place

bool differs(const cv::Mat& before, const cv::Mat& now, const cv::Rect& part)
{
    const std::size_t row_size = now.elemSize() * static_cast<std::size_t>(part.width);
    for (int y = part.y; y < part.y + part.height; ++y)
        if (std::memcmp(before.ptr(y, part.x), now.ptr(y, part.x), row_size) != 0)
            return true;
    return false;
}

// A text cursor that has come or gone, and nothing else.
bool is_cursor(const cv::Mat& before, const cv::Mat& now)
{
    cv::Mat change, any;
    cv::absdiff(before, now, change);
    cv::transform(change > 0, any, cv::Matx13f(1, 1, 1));
    const cv::Rect place = cv::boundingRect(any);
    return place.width <= CURSOR_WIDTH && place.height >= std::max(CURSOR_HEIGHT, place.width);
}

// Whole tiles, those side by side as one.
std::vector<cv::Rect> changes_between(const cv::Mat& before, const cv::Mat& now, const cv::Rect& watched)
{
    cv::Mat changed((now.rows + TILE - 1) / TILE, (now.cols + TILE - 1) / TILE, CV_8U, cv::Scalar(0));
    for (int row = 0; row < changed.rows; ++row)
        for (int column = 0; column < changed.cols; ++column) {
            const cv::Rect tile = cv::Rect(column * TILE, row * TILE, TILE, TILE) & watched;
            if (!tile.empty() && differs(before, now, tile))
                changed.at<std::uint8_t>(row, column) = 1;
        }
    std::vector<cv::Rect> found = connected_parts(changed);
    for (cv::Rect& part : found)
        part = {part.x * TILE, part.y * TILE, part.width * TILE, part.height * TILE};
    return found;
}

bool holds(const cv::Rect& outer, const cv::Rect& inner)
{
    return (outer & inner) == inner;
}

cv::Rect with_margin(const cv::Rect& area)
{
    return {area.x - TILE, area.y - TILE, area.width + 2 * TILE, area.height + 2 * TILE};
}

}

Screen OwnMotion::calmed(const Screen& screen, double time, const std::optional<Area>& watched,
                         bool awaits_effect)
{
    awaits_effect_ = awaits_effect;
    const cv::Mat& now = screen.image();
    const Screen before = std::exchange(last_, screen);
    pause_ = time - std::exchange(last_time_, time);
    if (before.empty() || before.image().size() != now.size()) {
        places_.clear();
        return calmed_ = screen;
    }
    if (now.data == before.image().data)
        return calmed_;
    cv::Rect part({}, now.size());
    if (watched)
        part &= cv::Rect(watched->x_min, watched->y_min, watched->width(), watched->height());

    std::erase_if(places_, [&](const Place& place) { return time - place.last > MAX_PAUSE + pause_; });
    std::vector<cv::Rect> others = changes_between(before.image(), now, part);
    const bool has_changed = !others.empty();
    std::erase_if(others, [&](const cv::Rect& change) { return is_own(change, before.image(), now, time); });
    if (has_changed && others.empty())
        return calmed_;

    cv::Mat still;
    for (const Place& place : places_) {
        auto is_hit = [&](const cv::Rect& change) { return !(change & place.area).empty(); };
        if (!is_known(place) || std::ranges::any_of(others, is_hit))
            continue;
        if (still.empty())
            still = now.clone();
        const cv::Rect area = place.area & cv::Rect({}, now.size());
        calmed_.image()(area).copyTo(still(area));
    }
    return calmed_ = still.empty() ? screen : Screen(still);
}

// Notes each change for later, too.
bool OwnMotion::is_own(const cv::Rect& change, const cv::Mat& before, const cv::Mat& now, double time)
{
    auto is_alike = [&](const Place& place) {
        return holds(with_margin(place.area), change) && holds(with_margin(with_margin(change)), place.area);
    };
    auto found = std::ranges::find_if(places_, is_alike);
    if (found == places_.end()) {
        // The minutes of a clock turn with its seconds.
        auto turns = std::ranges::find_if(places_, [&](const Place& place) {
            return is_known(place) && place.returns == 0 && holds(change, place.area) &&
                   change.height <= place.area.height && change.width <= CLOCK_WIDTH * place.area.width &&
                   !is_early(place, time);
        });
        if (turns != places_.end()) {
            turns->last = time;
            ++turns->changes;
            return true;
        }
        for (Place& place : places_)
            if (holds(change, place.area))
                place.doubts = CHANGES_TO_TRUST;
        if (SMALL_PART * change.area() <= now.rows * now.cols)
            places_.push_back({.area = change,
                               .first = time,
                               .last = time,
                               .without_input = !awaits_effect_,
                               .former = before(change & cv::Rect({}, now.size())).clone()});
        return false;
    }
    Place& place = *found;
    const bool was_known = is_known(place), has_blinked = place.returns >= LEAST_CHANGES;
    const bool is_too_early = was_known && is_early(place, time);
    if (place.changes > 1 && !awaits_effect_)
        place.spread = std::max(std::abs(time - place.last - place.period()), 0.9 * place.spread);
    if (is_too_early)
        return false;
    if (!holds(place.area, change)) {
        place.area |= change;
        place.former.release();
    }
    const cv::Rect part = place.area & cv::Rect({}, now.size());
    const bool blinks = is_cursor(before(part), now(part));
    const bool returns = !place.former.empty() && !differs(place.former, now(part), {{}, part.size()});
    place.former = before(part).clone();
    place.returns = returns ? place.returns + 1 : 0;
    place.last = time;
    ++place.changes;
    place.without_input += !awaits_effect_;
    place.doubts = std::max(place.doubts - 1, 0);
    return returns ? was_known || blinks : was_known && !has_blinked; // a letter beside a text cursor is none
}

bool OwnMotion::is_early(const Place& place, double time) const
{
    return time - place.last < EARLY * place.period() - place.spread - pause_;
}

bool OwnMotion::is_known(const Place& place) const
{
    return place.doubts == 0 && place.without_input >= LEAST_CHANGES && place.period() <= MAX_PERIOD &&
           (place.first + LONG <= last_input_ ||
            std::max(place.first, last_input_) + VERY_LONG <= last_time_) &&
           SMALL_PART * place.area.area() <= last_.width() * last_.height();
}

}
