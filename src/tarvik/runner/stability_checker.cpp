#include "tarvik/runner/stability_checker.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

void blacken_outside(cv::Mat& image, const Area& area)
{
    int left = std::clamp(area.x_min, 0, image.cols), right = std::clamp(area.x_max, 0, image.cols);
    int top = std::clamp(area.y_min, 0, image.rows), bottom = std::clamp(area.y_max, 0, image.rows);
    for (const cv::Rect& strip :
         {cv::Rect(0, 0, image.cols, top), cv::Rect(0, bottom, image.cols, image.rows - bottom),
          cv::Rect(0, top, left, bottom - top), cv::Rect(right, top, image.cols - right, bottom - top)})
        if (!strip.empty())
            image(strip).setTo(0);
}

// Half as large, in grey.
cv::Mat reduce(const Screen& screen, const std::optional<Area>& working_area)
{
    cv::Mat grey;
    cv::cvtColor(screen.image(), grey, cv::COLOR_BGR2GRAY);
    if (working_area)
        blacken_outside(grey, *working_area);
    cv::Mat reduced;
    cv::resize(grey, reduced, {std::max(grey.cols / 2, 1), std::max(grey.rows / 2, 1)}, 0, 0, cv::INTER_AREA);
    return reduced;
}

// Whether anything changed that is at least 3 pixels wide and 2 high.
bool differs(const cv::Mat& before, const cv::Mat& now)
{
    cv::Mat changed = before != now;
    if (cv::countNonZero(changed) == 0)
        return false;
    // Beyond the border nothing changes.
    cv::erode(changed, changed, cv::Mat::ones(2, 3, CV_8U), {-1, -1}, 1, cv::BORDER_CONSTANT, cv::Scalar(0));
    return cv::countNonZero(changed) > 0;
}

// Every pixel counts.
bool differs_at_all(const cv::Mat& before, const cv::Mat& now, const std::optional<Area>& working_area)
{
    cv::Rect watched({}, now.size());
    if (working_area)
        watched &=
            cv::Rect(working_area->x_min, working_area->y_min, working_area->width(), working_area->height());
    std::size_t row_size = now.elemSize() * static_cast<std::size_t>(watched.width);
    for (int y = watched.y; y < watched.y + watched.height; ++y)
        if (std::memcmp(before.ptr(y, watched.x), now.ptr(y, watched.x), row_size) != 0)
            return true;
    return false;
}

}

bool StabilityChecker::add_next(const Screen& screen, const std::optional<Area>& working_area,
                                bool any_change_counts)
{
    // A capture that saw no change hands out the same screen again.
    bool is_same = !screen_.empty() && screen.image().data == screen_.image().data &&
                   screen.image().size() == screen_.image().size() && working_area == working_area_;
    cv::Mat reduced = is_same ? reduced_ : reduce(screen, working_area);
    bool has_changed = false;
    if (reduced.size() != reduced_.size()) {
        changes_.clear();
    } else {
        bool is_comparable = any_change_counts && screen.image().size() == screen_.image().size();
        has_changed =
            !is_same && (differs(reduced_, reduced) ||
                         (is_comparable && differs_at_all(screen_.image(), screen.image(), working_area)));
        changes_.push_front(has_changed);
    }
    if (changes_.size() > DEPTH)
        changes_.pop_back();
    screen_ = screen;
    working_area_ = working_area;
    reduced_ = reduced;
    return has_changed;
}

bool StabilityChecker::is_stable(std::optional<std::size_t> count) const
{
    std::size_t needed = std::min(count.value_or(DEPTH), DEPTH);
    return changes_.size() >= needed &&
           std::none_of(changes_.begin(), changes_.begin() + static_cast<std::ptrdiff_t>(needed),
                        std::identity());
}

}
