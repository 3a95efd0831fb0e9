/*
 * Publishes pictures through one store and reads them through a second one on the same descriptor,
 * to check how long pictures live, when they are copied, and that readers see them whole. Pictures
 * are painted in a single value, so one pixel tells which picture it is, and two different values
 * within one picture tell that it was caught half painted.
 */
#include "tarvik/ipc/frame_store.h"

#include <gtest/gtest.h>
#include <opencv2/core.hpp>
#include <thread>
#include <unistd.h>

namespace tarvik {

namespace {

Screen painted(cv::Mat pixels, int value)
{
    // Painting happens in place, so a matrix from new_frame is filled in the store's own memory
    // before it is published.
    pixels.setTo(cv::Scalar::all(value));
    return Screen(std::move(pixels));
}

int value(const Screen& screen)
{
    // An empty screen gives -1, which no painted picture can have, as its channels hold 0 to 255.
    return screen.empty() ? -1 : screen.image().at<cv::Vec3b>(0, 0)[0];
}

constexpr FramePlace LAST = FramePlace::last_image, STREAMING = FramePlace::streaming_image;

class FrameStoreTest : public testing::Test
{
protected:
    FrameStore store;
    // The duplicate gives the reader a descriptor of its own for the same open file.
    FrameStore reader{FileDescriptor(dup(store.descriptor()))}; // as in another process
};

}

TEST_F(FrameStoreTest, KeepsAPictureForAsLongAsSomebodyHoldsIt)
{
    EXPECT_TRUE(reader.latest(LAST).screen.empty());
    std::vector<Screen> held;
    for (int i = 0; i < 100; ++i) {
        store.publish(LAST, {painted(store.new_frame(20 + i, 30), i), i + 1.0});
        Frame frame = reader.latest(LAST);
        EXPECT_EQ(frame.time, i + 1.0);
        // Holds just a 5 by 5 cut-out, which must keep the whole picture from being used again.
        // The heights run from 20 to 119, so the pictures also differ in size.
        held.push_back(Screen(frame.screen.image()(cv::Rect(1, 1, 5, 5))));
    }
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(value(held[static_cast<std::size_t>(i)]), i);
}

TEST_F(FrameStoreTest, CopiesNoPictureTwice)
{
    Screen screen = painted(store.new_frame(20, 30), 7);
    store.publish(LAST, {screen, 1});
    Screen seen = reader.latest(LAST).screen;
    EXPECT_EQ(store.latest(LAST).screen.image().data, screen.image().data);

    store.publish(LAST, {screen, 2});
    store.publish(STREAMING, {screen, 2});
    EXPECT_EQ(reader.latest(LAST).time, 2);
    // Compared with what the reader saw before, not with the publisher's pointer, since two
    // mappings of one memory may lie at different addresses.
    EXPECT_EQ(reader.latest(LAST).screen.image().data, seen.image().data);
    EXPECT_EQ(reader.latest(STREAMING).screen.image().data, seen.image().data);
}

TEST_F(FrameStoreTest, TakesPicturesFromAnywhere)
{
    store.publish(LAST, {painted(cv::Mat(20, 30, CV_8UC3), 8), 1});
    EXPECT_EQ(value(reader.latest(LAST).screen), 8);
    // The second picture is a cut-out of a frame from the store: its rows don't follow each other
    // directly in memory, and it doesn't begin where the frame does.
    cv::Mat larger = store.new_frame(20, 30);
    larger.setTo(cv::Scalar::all(9));
    store.publish(LAST, {Screen(larger(cv::Rect(5, 5, 10, 10))), 2});
    EXPECT_EQ(reader.latest(LAST).screen.width(), 10);
    EXPECT_EQ(value(reader.latest(LAST).screen), 9);
}

TEST_F(FrameStoreTest, NeverShowsAPictureThatIsBeingMade)
{
    std::atomic<bool> done = false;
    std::vector<std::thread> threads;
    std::atomic<int> torn = 0;
    for (int i = 0; i < 3; ++i)
        threads.emplace_back([&] {
            while (!done) {
                Frame frame = reader.latest(LAST);
                double low = 0, high = 0;
                if (!frame.screen.empty())
                    cv::minMaxLoc(frame.screen.image().reshape(1), &low, &high);
                // reshape(1) puts the three channels side by side, so the lowest and highest value
                // cover them all. They are equal in a whole picture, and both stay 0 for an empty
                // screen.
                torn += low != high;
            }
        });
    for (int i = 0; i < 5000; ++i)
        store.publish(LAST, {painted(store.new_frame(100, 100), i % 250), 1.0 + i});
    // The readers loop until this is set, so it has to come before the joins.
    done = true;
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(torn, 0);
}

}
