#pragma once

namespace tarvik {

// While it lives, this thread only looks at the pictures of robots, as for a live view. What has happened to
// a target meanwhile is then left for the thread that works with it, whose step has to fail.
class OnlyLooking
{
public:
    OnlyLooking();
    ~OnlyLooking();
    OnlyLooking(const OnlyLooking&) = delete;
    OnlyLooking& operator=(const OnlyLooking&) = delete;

    static bool is_so();

private:
    const bool former_;
};

}
