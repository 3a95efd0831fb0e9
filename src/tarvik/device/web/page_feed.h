#pragma once

#include "tarvik/device/web/devtools_page.h"

namespace tarvik {

// The pictures of one window. While the page is still, Chromium watches it and sends a frame when something
// changes, so that looking costs next to nothing. Frames have the same pixels as screenshots.
class PageFeed
{
public:
    explicit PageFeed(DevtoolsPage& page) : page_(page) {}

    // A PNG file as Base64. Of a page that does not answer the last one: nothing changes there.
    const std::string& latest();
    void forget() { is_current_ = false; } // after a command, whose effect must be on the next picture
    // When the last screenshot was taken. What the browser sends by itself may come late.
    double last_screenshot() const { return last_screenshot_; }

private:
    void start_watching();
    bool is_still_watched();
    int take_frames();

    DevtoolsPage& page_;
    std::string picture_;
    bool is_current_ = false;
    bool is_watched_ = false;

    double watched_since_ = 0, last_screenshot_ = 0;
    int last_count_ = 0; // of frames that came until the look before
};

}
