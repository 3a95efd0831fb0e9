#include "tarvik/device/web/page_feed.h"

#include "tarvik/base/sleep.h"
#include "tarvik/record/json.h"

#include <chrono>

namespace tarvik {

namespace {

constexpr double VIEW_PERIOD = 0.25; // seconds between two looks whether the window is there and in front
constexpr double PICTURE_PERIOD = 5; // seconds until a screenshot checks what came by itself
constexpr double QUIET_TIME = 0.1;   // seconds without a frame after which an animation is over

double seconds_since_1970()
{
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}

PageFeed::PageFeed(BrowserSession& session) : session_(session), window_(session.window())
{
    start();
}

void PageFeed::start()
{
    session_.run_devtools("Page.stopScreencast"); // it may run already
    session_.run_devtools("Page.startScreencast", {{"format", "png"}});
}

const std::string& PageFeed::latest()
{
    double now = monotonic_time();
    if (now - view_time_ > VIEW_PERIOD) {
        view_ = session_.view();
        view_time_ = now;
    }

    // The browser drops a frame while two others wait for their acknowledgement. Those were found in one
    // look, or in two that followed each other.
    bool is_forgotten = picture_.empty();
    int count = take_frames();
    is_in_doubt_ |= count + last_count_ > 1;
    last_count_ = count;
    if (count > 0)
        picture_time_ = now;

    double age = now - picture_time_;
    if (is_forgotten || !view_.is_visible || (is_in_doubt_ && age > QUIET_TIME))
        take_picture();
    else if (age > PICTURE_PERIOD && take_picture())
        start(); // it had stopped
    return picture_;
}

int PageFeed::take_frames()
{
    std::vector<Value> frames;
    for (const Value& entry : session_.take_log("performance")) {
        Value event = parse_json(entry["message"].as_text());
        if (event["webview"] == window_ && event["message"]["method"] == "Page.screencastFrame")
            frames.push_back(event["message"]["params"]);
    }
    for (const Value& frame : frames)
        session_.run_devtools("Page.screencastFrameAck", {{"sessionId", frame["sessionId"]}});
    if (frames.empty())
        return 0;
    const std::string& newest = frames.back()["data"].as_text();
    if (frames.back()["metadata"]["timestamp"].as_number() > screenshot_time_)
        picture_ = newest;
    else
        is_in_doubt_ |= newest != picture_; // which of the two is newer
    return static_cast<int>(frames.size());
}

bool PageFeed::take_picture()
{
    std::string picture = session_.take_picture(view_);
    screenshot_time_ = seconds_since_1970();
    std::swap(picture, picture_);
    picture_time_ = monotonic_time();
    is_in_doubt_ = false;
    if (!view_.is_visible) // it came to the front for the picture
        view_time_ = 0;
    return picture != picture_;
}

}
