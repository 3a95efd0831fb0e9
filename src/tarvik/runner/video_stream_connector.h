#pragma once

#include "tarvik/image/screen.h"

#include <functional>
#include <memory>
#include <string>
#include <thread>

namespace tarvik {

// Receives the live stream of a robot. The callbacks run on a thread of its own, one at a time.
class VideoStreamConnector
{
public:
    explicit VideoStreamConnector(std::string url);
    ~VideoStreamConnector(); // stops

    void set_image_receive_callback(std::function<void(const Screen&)> callback);
    void set_end_reached_callback(std::function<void()> callback); // also after a failure

    void start();
    void stop();
    bool is_end_reached() const;

private:
    struct Reader; // outlives this object when a callback destroys it
    const std::string url_;
    const std::shared_ptr<Reader> reader_;
    std::jthread thread_;
};

}
