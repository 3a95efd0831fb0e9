#include "tarvik/runner/static_runner_manager.h"

#include "support/screens.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/runner/proxy_device.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

class RecordingStream : public BaseStreamingManager
{
public:
    std::vector<std::string> events;
    std::shared_ptr<const FrameStore> frames;

    bool is_enabled() const override { return true; }
    std::string url() const override { return {}; }
    void activate_robot(const std::string& id, std::shared_ptr<const FrameStore> shown,
                        const std::optional<std::filesystem::path>&) override
    {
        frames = shown;
        events.push_back("activate " + id);
    }
    void deactivate_robot(const std::string& id) override { events.push_back("deactivate " + id); }
    void switch_streaming_source(const std::string& id) override { events.push_back("switch " + id); }
};

class StaticRobot : public testing::Test
{
protected:
    std::shared_ptr<RecordingStream> stream = std::make_shared<RecordingStream>();
    std::shared_ptr<StaticRunnerManager> manager = std::make_shared<StaticRunnerManager>("static-1", stream);
    ImageCollectorProxy collector{"static-1", manager};
    MaskServiceProxy masks{"static-1", manager};
    ScreenMask mask{BoundBox(0, 0, 5, 5), Color(1, 2, 3), ""};
};

TEST_F(StaticRobot, ShowsItsImageWithMasks)
{
    manager->start();
    EXPECT_THROW(collector.get_current_screen(), ImageNotSetError);
    manager->set_image(plain_screen(20, 10, {}));
    EXPECT_EQ(pixel(collector.get_current_screen(), 0, 0), cv::Vec3b(0, 0, 0));
    masks.add_screen_mask({mask});
    EXPECT_EQ(pixel(collector.get_stable_screen(), 0, 0), cv::Vec3b(3, 2, 1));
    EXPECT_EQ(pixel(collector.get_current_screen(), 0, 0), cv::Vec3b(3, 2, 1)); // the same again

    std::make_shared<WorkingAreaServiceProxy>("static-1", manager)
        ->update_working_area(BoundBox(8, 2, 15, 8));
    EXPECT_EQ(pixel(stream->frames->latest(FramePlace::streaming_image).screen, 8, 2), cv::Vec3b(0, 255, 0));
    EXPECT_EQ(pixel(collector.get_current_screen(), 8, 2), cv::Vec3b(0, 0, 0));

    manager->delete_image();
    EXPECT_THROW(collector.get_current_screen(), ImageNotSetError);
    masks.clear_screen_masks({});
    EXPECT_EQ(pixel(collector.get_current_screen(), 0, 0), cv::Vec3b(0, 0, 0));
}

TEST_F(StaticRobot, KeepsAMaskThatCameBeforeTheImage)
{
    EXPECT_THROW(masks.add_screen_mask({mask}), ImageNotSetError);
    manager->set_image(plain_screen(20, 10, {}));
    EXPECT_EQ(pixel(collector.get_current_screen(), 0, 0), cv::Vec3b(3, 2, 1));
}

TEST_F(StaticRobot, HoldsNoPixelsOnceItIsClosed)
{
    cv::Mat pixels(20, 10, CV_8UC3, cv::Scalar());
    StaticRunnerManager unwatched("static-2");
    unwatched.start();
    unwatched.set_image(Screen(pixels));
    unwatched.close();
    EXPECT_EQ(pixels.u->refcount, 1);
}

TEST_F(StaticRobot, RefusesWhatNeedsADevice)
{
    ProxyDevice device("static-1", manager);
    EXPECT_THROW(device.click(BoundBox(0, 0, 5, 5), 0, 0, false), RuntimeError);
    EXPECT_THROW(device.close(), RuntimeError);
    collector.force_wait_for_screen();
    EXPECT_EQ(collector.get_target_fps(), std::nullopt);
}

TEST_F(StaticRobot, StartsOnceAndForgetsItsScreenWhenClosed)
{
    manager->start();
    EXPECT_THROW(manager->start(), RuntimeError);
    manager->set_image(plain_screen(20, 10, {}));
    manager->set_as_streaming_source();
    manager->close();
    manager->close();
    EXPECT_FALSE(manager->is_started());
    EXPECT_THROW(manager->last_image(), ImageNotSetError);
    EXPECT_THAT(stream->events, ElementsAre("activate static-1", "switch static-1", "deactivate static-1"));
}

}
}
