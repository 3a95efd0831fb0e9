#include "tarvik/device/web/page_feed.h"

#include "tarvik/base/sleep.h"
#include "tarvik/record/json.h"

namespace tarvik {

namespace {

constexpr double WATCH_TIME = 10;    // seconds until screenshots check what the browser told
constexpr double VIEW_PERIOD = 0.25; // seconds between two looks whether the window is there and in front

}

const std::string& PageFeed::latest()
{
    if (is_watched_) {
        if (is_current_ && is_still_watched())
            return picture_;
        stop_watching();
    }
    std::string before = std::exchange(picture_, session_.take_picture(session_.view()));
    is_current_ = true;
    if (picture_ == before)
        start_watching();
    return picture_;
}

void PageFeed::start_watching()
{
    session_.take_log("performance"); // forgets frames from before the screenshot
    session_.run_devtools("Page.startScreencast", {{"format", "png"}});
    is_watched_ = true;
    watched_since_ = seen_ = monotonic_time();
    last_count_ = 0;
}

void PageFeed::stop_watching()
{
    session_.run_devtools("Page.stopScreencast");
    is_watched_ = false;
}

bool PageFeed::is_still_watched()
{
    double now = monotonic_time();
    if (now - watched_since_ > WATCH_TIME)
        return false;
    if (now - seen_ > VIEW_PERIOD) {
        if (!session_.view().is_visible)
            return false;
        seen_ = now;
    }

    // The browser drops a frame while others wait for their acknowledgement. Then two were found in one look,
    // or in two looks that followed each other.
    int count = take_frames();
    return count + std::exchange(last_count_, count) < 2;
}

int PageFeed::take_frames()
{
    int count = 0;
    for (const Value& entry : session_.take_log("performance")) {
        Value event = parse_json(entry["message"].as_text());
        if (event["webview"] != window_ || event["message"]["method"] != "Page.screencastFrame")
            continue;
        const Value& frame = event["message"]["params"];
        picture_ = frame["data"].as_text();
        session_.run_devtools("Page.screencastFrameAck", {{"sessionId", frame["sessionId"]}});
        ++count;
    }
    return count;
}

}
