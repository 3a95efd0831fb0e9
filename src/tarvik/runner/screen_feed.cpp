#include "tarvik/runner/screen_feed.h"

#include <cstring>

namespace tarvik {

namespace {

bool has_same_pixels(const Screen& a, const Screen& b)
{
    const cv::Mat &first = a.image(), &second = b.image();
    if (first.size() != second.size())
        return false;
    std::size_t row_size = first.elemSize() * static_cast<std::size_t>(first.cols);
    for (int y = 0; y < first.rows && first.data != second.data; ++y)
        if (std::memcmp(first.ptr(y), second.ptr(y), row_size) != 0)
            return false;
    return true;
}

}

ScreenFeed::ScreenFeed(const std::string& robot_id, std::shared_ptr<FrameStore> frames,
                       const RunnerEvents& events, bool is_streamed)
    : frames_(std::move(frames)), events_(events), is_streamed_(is_streamed), masks_(robot_id),
      working_area_(robot_id), collector_(robot_id, *this, working_area_)
{
}

void ScreenFeed::show(const Screen& screen, double time)
{
    if (!has_same_pixels(screen, shown_.captured)) {
        shown_.masked = masks_.apply_masks(screen);
        shown_.streamed = is_streamed_ ? working_area_.draw_working_area(shown_.masked) : Screen();
    }
    shown_.captured = screen; // a device that saw no change hands this very one out again
    if (is_streamed_)
        frames_->publish(FramePlace::streaming_image, {shown_.streamed, time});
    collector_.update({shown_.masked, time});
}

std::vector<OfferedService> ScreenFeed::services()
{
    return {{masks_, mask_operations()},
            {collector_, image_collector_operations()},
            {working_area_, working_area_operations()}};
}

void ScreenFeed::set_last_image(const CapturedScreen& image)
{
    frames_->publish(FramePlace::last_image, {image.screen, image.time});
}

void ScreenFeed::notify_stable()
{
    is_stable_ = true;
    events_.stable.set();
    events_.stable_transition.set();
}

void ScreenFeed::notify_unstable()
{
    is_stable_ = false;
    events_.stable.clear();
}

void ScreenFeed::notify_new_screen()
{
    events_.new_screen.set();
}

}
