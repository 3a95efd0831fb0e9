#include "tarvik/device/web/page_feed.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"

#include <utility>

namespace tarvik {

namespace {

constexpr double WATCH_TIME = 10; // seconds until screenshots check what the browser told

}

const std::string& PageFeed::latest()
{
    try {
        if (is_watched_) {
            if (is_current_ && is_still_watched())
                return picture_;
            page_.stop_pictures();
            is_watched_ = false;
        }
        const double now = monotonic_time();
        std::string before = std::exchange(picture_, page_.take_picture());
        last_screenshot_ = now;
        is_current_ = true;
        if (picture_ == before && !page_.is_below_list()) // which only screenshots show
            start_watching();
    } catch (const TimeoutError&) {
        if (picture_.empty())
            throw;
    }
    return picture_;
}

void PageFeed::start_watching()
{
    is_watched_ = page_.start_pictures();
    watched_since_ = monotonic_time();
    last_count_ = 0;
}

bool PageFeed::is_still_watched()
{
    page_.silence(); // a page may hang while it looks still
    if (!page_.is_in_front() || monotonic_time() - watched_since_ > WATCH_TIME)
        return false;
    // The browser drops a frame while others wait for their acknowledgement. Then two were found in one look,
    // or in two looks that followed each other.
    int count = take_frames();
    return count + std::exchange(last_count_, count) < 2;
}

int PageFeed::take_frames()
{
    std::vector<std::string> pictures = page_.new_pictures();
    if (!pictures.empty())
        picture_ = std::move(pictures.back());
    return static_cast<int>(pictures.size());
}

}
