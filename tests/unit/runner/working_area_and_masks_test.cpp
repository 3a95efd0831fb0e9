/*
 * Checks that masks and a working area set together live exactly as long as their setting. Each
 * test builds a setting through three services that share one fake manager, then reads the
 * manager's state or the collector's screen to see what took effect. Cleaning a setting, by hand
 * or at the end of a scope, must bring back the state from before it.
 */
#include "tarvik/runner/working_area_and_masks.h"

#include "support/screens.h"
#include "support/fake_runner_manager.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/search/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WorkingAreaAndMasks : public testing::Test
{
protected:
    // The one screen is a uniform 9, 9, 9 while the masks paint 0, 0, 0, so a single pixel tells
    // whether a mask was applied.
    std::shared_ptr<FakeRunnerManager> manager =
        std::make_shared<FakeRunnerManager>(std::vector{plain_screen(100, 100, {9, 9, 9})});
    std::shared_ptr<ImageCollectorProxy> collector = std::make_shared<ImageCollectorProxy>("fake-1", manager);
    SetWorkingAreaAndMasksContext::Services services{
        std::make_shared<WorkingAreaServiceProxy>("fake-1", manager),
        std::make_shared<MaskServiceProxy>("fake-1", manager), collector};
    ScreenMask clock{BoundBox(0, 0, 10, 10), Color(0, 0, 0), ""},
        bar{BoundBox(0, 90, 100, 100), Color(0, 0, 0), ""};
    BoundBox form{20, 20, 80, 80};

    static MasksToSet found(ScreenMask mask)
    {
        return {"mask", [mask] { return std::vector{mask}; }};
    }
    WorkingAreaToSet area() const
    {
        // The box is read through this only when the search runs, so the fixture must outlive the
        // setting's creation.
        return {"WorkingArea", [this] { return form; }, true};
    }
    std::shared_ptr<BaseContextSetter> set(std::vector<MasksToSet> masks,
                                           std::optional<WorkingAreaToSet> area = {}, bool gradually = true)
    {
        return make_setting<SetWorkingAreaAndMasksContext>(services, std::move(masks), std::move(area),
                                                           gradually);
    }
};

TEST_F(WorkingAreaAndMasks, EndWithTheirScopeAndLeaveWhatWasThereBefore)
{
    auto outer = set({found(clock)});
    {
        // The clock is set a second time here, yet the manager must list it once, and ending this
        // scope must not take away the outer setting's clock.
        SettingScope inner(set({found(clock), found(bar)}, area()));
        EXPECT_THAT(manager->masks.iter_masks(), ElementsAre(clock, bar));
        EXPECT_EQ(manager->working_area.working_area(), form);
        EXPECT_TRUE(manager->working_area.check_stability_outside());
    }
    EXPECT_THAT(manager->masks.iter_masks(), ElementsAre(clock));
    EXPECT_EQ(manager->working_area.working_area(), std::nullopt);
    outer->clean();
    EXPECT_THAT(manager->masks.iter_masks(), IsEmpty());
}

TEST_F(WorkingAreaAndMasks, ShowEachSearchTheMasksBeforeItWhenAddedGradually)
{
    for (bool gradually : {true, false}) {
        std::optional<bool> is_masked;
        MasksToSet search{"search", [&] {
                              is_masked = pixel(collector->get_current_screen(), 0, 0) == cv::Vec3b(0, 0, 0);
                              return std::vector{bar};
                          }};
        // A picture is fetched before any mask exists, so the checks below also cover a collector
        // that has already delivered an unmasked one.
        collector->get_current_screen();
        auto setting = set({found(clock), search}, {}, gradually);
        // The clock covers 0, 0. Added gradually, it is already painted when the second search
        // looks; otherwise that search still sees 9, 9, 9.
        EXPECT_EQ(is_masked, gradually);
        EXPECT_EQ(pixel(collector->get_current_screen(), 0, 95), cv::Vec3b(0, 0, 0));
        setting->clean();
        EXPECT_EQ(pixel(collector->get_current_screen(), 0, 95), cv::Vec3b(9, 9, 9));
    }
}

TEST_F(WorkingAreaAndMasks, LeaveNothingBehindWhenASearchFails)
{
    MasksToSet lost{"lost", []() -> std::vector<ScreenMask> { throw SearchObjectError("not found"); }};
    // The clock is found before the second search throws, so neither it nor the area may stay
    // behind on the manager.
    EXPECT_THROW(set({found(clock), lost}, area()), SearchObjectError);
    EXPECT_THAT(manager->masks.iter_masks(), IsEmpty());
    EXPECT_EQ(manager->working_area.working_area(), std::nullopt);
}

}
}
