#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/ipc/file_descriptor.h"

#include <array>
#include <memory>
#include <mutex>

namespace tarvik {

struct Frame
{
    Screen screen;
    double time = 0; // of the capture, by monotonic_time(); 0 = outdated
};

enum class FramePlace
{
    last_image,      // what the robot sees: masked
    streaming_image, // what viewers see
};

// The pictures of one robot, in memory that several processes map. One process publishes, any may look. A
// picture stays as it is for as long as anybody holds it; nothing is copied. The system takes the memory back
// when the last process lets go of it, however that process ends.
class FrameStore
{
public:
    class Memory;

    FrameStore();
    explicit FrameStore(FileDescriptor received); // the memory of another process's store
    int descriptor() const;

    // Pixels that need no copy when they are published.
    cv::Mat new_frame(int height, int width) const;
    void publish(FramePlace place, const Frame& frame);

    Frame latest(FramePlace place) const; // an empty screen before the first one

private:
    struct Known // the picture that this process knows to be in a place
    {
        std::uint64_t number = 0;
        Screen screen;
    };

    std::uint64_t store(const Screen& screen);

    std::shared_ptr<const Memory> memory_;
    mutable std::mutex mutex_; // guards the known pictures
    mutable std::array<Known, 2> known_;
};

// New pixels for a capture. In a capture process they lie where the scenario looks at them.
cv::Mat new_frame(int height, int width);
cv::Mat copied_frame(const Screen& screen); // to draw on
void set_capture_store(std::shared_ptr<FrameStore> store);

}
