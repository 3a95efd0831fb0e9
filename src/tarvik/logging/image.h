#pragma once

#include "tarvik/image/screen.h"

namespace tarvik::logging {

// A screenshot for the log.
class Image
{
public:
    explicit Image(Screen screen) : screen_(std::move(screen)) {}

    const Screen& screen() const { return screen_; }

private:
    Screen screen_;
};

}
