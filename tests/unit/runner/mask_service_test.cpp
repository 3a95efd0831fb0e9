#include "tarvik/runner/mask_service.h"

#include "support/fake_runner_manager.h"
#include "support/screens.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;

ScreenMask mask(BoundBox box, Color color, std::string group = {})
{
    return {box, color, std::move(group)};
}

// The same behaviour is expected of the masks themselves and of their proxy.
class Masks : public testing::TestWithParam<bool>
{
protected:
    std::shared_ptr<FakeRunnerManager> manager = std::make_shared<FakeRunnerManager>();
    MaskServiceProxy proxy{"fake-1", manager};
    BaseMaskService& masks = GetParam() ? static_cast<BaseMaskService&>(proxy) : manager->masks;
};
INSTANTIATE_TEST_SUITE_P(, Masks, testing::Bool(),
                         [](const auto& info) { return info.param ? "Proxy" : "Service"; });

TEST_P(Masks, AreKeptInGroups)
{
    ScreenMask clock = mask({0, 0, 10, 10}, {0, 0, 0});
    ScreenMask bar = mask({0, 90, 100, 100}, {0, 0, 0}, "bars");
    masks.add_screen_mask({clock, bar, clock, mask(clock.box, {0, 0, 0, 0.5})}); // alpha tells no masks apart
    EXPECT_THAT(masks.iter_masks(), ElementsAre(clock, bar));
    EXPECT_THAT(masks.get_masks({}), ElementsAre(Key("__default_group")));
    EXPECT_THAT(masks.get_masks({"bars", "unknown"}), ElementsAre(Key("bars")));

    masks.remove_screen_mask({bar, bar});
    EXPECT_THAT(masks.get_masks({}, true), ElementsAre(Key("__default_group")));
    masks.clear_screen_masks({"bars"});
    EXPECT_THAT(masks.iter_masks(), ElementsAre(clock));
    masks.clear_screen_masks({});
    EXPECT_THAT(masks.iter_masks(), IsEmpty());
}

TEST_P(Masks, ArePaintedOnACopy)
{
    Screen screen = plain_screen(40, 30, {200, 100, 50});
    EXPECT_EQ(masks.apply_masks(screen).image().data, screen.image().data);

    masks.add_screen_mask({mask({0, 0, 10, 10}, {0, 0, 0, 0.5}), mask({10, 0, 20, 10}, {255, 255, 255, 0.5}),
                           mask({30, 20, 400, 300}, {1, 2, 3}), mask({-10, -10, -5, -5}, {9, 9, 9})});
    Screen painted = masks.apply_masks(screen);
    EXPECT_EQ(pixel(painted, 9, 9), cv::Vec3b(100, 50, 25));
    EXPECT_EQ(pixel(painted, 10, 0), cv::Vec3b(227, 177, 152));
    EXPECT_EQ(pixel(painted, 20, 0), cv::Vec3b(200, 100, 50));
    EXPECT_EQ(pixel(painted, 39, 29), cv::Vec3b(3, 2, 1));
    EXPECT_EQ(pixel(screen, 0, 0), cv::Vec3b(200, 100, 50));
}

}
}
