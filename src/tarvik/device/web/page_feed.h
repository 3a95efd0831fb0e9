#pragma once

#include "tarvik/device/web/browser_session.h"

namespace tarvik {

// The pictures of a page as the browser draws them. Chromium sends one for each change, with the same pixels
// as a screenshot, so that looking at a still page costs next to nothing.
class PageFeed
{
public:
    explicit PageFeed(BrowserSession& session); // of the current window

    const std::string& latest();        // a PNG file as Base64
    void forget() { picture_.clear(); } // after a command, whose effect must be on the next picture

private:
    void start();
    int take_frames();
    bool take_picture(); // whether it differs from the one before

    BrowserSession& session_;
    const std::string window_;
    PageView view_;
    std::string picture_;
    double picture_time_ = 0, view_time_ = 0;
    double screenshot_time_ = 0; // in seconds since 1970, as the browser counts

    int last_count_ = 0; // of frames that came since the look before
    bool is_in_doubt_ = false;
};

}
