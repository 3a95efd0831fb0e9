#pragma once

#include "tarvik/device/web/browser_session.h"

namespace tarvik {

// The pictures of one window. While the page is still, Chromium watches it and sends a frame when something
// changes, so that looking costs next to nothing. Frames have the same pixels as screenshots.
class PageFeed
{
public:
    explicit PageFeed(BrowserSession& session) : session_(session), window_(session.window()) {}

    const std::string& latest();           // a PNG file as Base64
    void forget() { is_current_ = false; } // after a command, whose effect must be on the next picture

private:
    void start_watching();
    void stop_watching();
    bool is_still_watched();
    int take_frames();

    BrowserSession& session_;
    const std::string window_;
    std::string picture_;
    bool is_current_ = false;
    bool is_watched_ = true; // perhaps, since an earlier visit to this window

    double watched_since_ = 0, seen_ = 0; // times
    int last_count_ = 0;                  // of frames that came until the look before
};

}
