#include "support/fake_robot.h"
#include "support/recorded_warnings.h"
#include "support/recording_handler.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

const Area ELEMENT(100, 100, 200, 150); // on a screen of 1000 x 600

std::vector<Area> areas(const std::vector<ScreenMask>& masks)
{
    std::vector<Area> areas;
    for (const ScreenMask& mask : masks)
        areas.push_back(mask.box);
    return areas;
}

TEST(Masks, CoverAnElementOrWhatLiesAroundIt)
{
    const std::vector<Area> AROUND{
        {0, 0, 1000, 100}, {0, 100, 100, 150}, {200, 100, 1000, 150}, {0, 150, 1000, 600}};
    struct Case
    {
        MaskElement mask;
        std::vector<Area> areas;
    };
    for (const Case& c : std::vector<Case>{
             {Mask{.element = ELEMENT}, {ELEMENT}},
             {Mask{.element = ELEMENT, .inverted = true}, AROUND},
             {Mask{.element = Area(0, 0, 10, 10), .inverted = true}, {}}, // touches the edge of the screen
             {MaskByDisplay{.element = ELEMENT, .include_object = false}, {ELEMENT}},
             {MaskByDisplay{.element = ELEMENT, .to_top = true}, {{100, 0, 200, 150}}},
             {MaskByDisplay{.element = ELEMENT, .include_object = false, .to_top = true},
              {{100, 0, 200, 100}}},
             {MaskByDisplay{.element = ELEMENT, .include_object = false, .to_right = true, .to_left = true},
              {{0, 100, 1000, 150}}},
             {MaskByDisplay{.element = ELEMENT,
             .include_object = false,
             .to_top = true,
             .to_right = true,
             .to_bottom = true,
             .to_left = true},
              AROUND},
             {MaskWindowsTaskbar{}, {{0, 560, 1000, 600}}},
             {MaskWindowsTaskbar{.position = "left", .size_pixels = 50}, {{0, 0, 50, 600}}},
         }) {
        SCOPED_TRACE(std::visit([](const auto& mask) { return printed(mask); }, c.mask));
        FakeServices services;
        EXPECT_EQ(areas(std::visit([&](const auto& mask) { return mask.execute(services); }, c.mask)),
                  c.areas);
    }
    FakeServices services;
    EXPECT_THAT([&] { MaskWindowsTaskbar{.position = "middle"}.execute(services); },
                ThrowsMessage<ValueError>("Invalid type of position argument - 'middle'"));
}

TEST(Masks, AreRemovedByWhoeverAddedThem)
{
    RecordedWarnings warnings;
    FakeRobot robot;
    MaskService& masks = robot.services->manager().masks;
    auto outer = robot->add_mask({.mask = ELEMENT});
    {
        SettingScope inner(robot->add_mask({.mask = ELEMENT}));
        SettingScope by_display(
            robot->add_mask_by_display({.search_object = ELEMENT, .to_top = true, .mask_group = "top"}));
        EXPECT_THAT(masks.iter_masks(), testing::SizeIs(2));
        {
            SettingScope cleared(robot->clear_screen_masks({}));
            EXPECT_THAT(masks.get_masks({}), IsEmpty());
            EXPECT_THAT(masks.iter_masks(), testing::SizeIs(1)); // another group's
        }
    }
    EXPECT_EQ(areas(masks.iter_masks()), std::vector{ELEMENT});
    outer->clean();
    EXPECT_THAT(masks.iter_masks(), IsEmpty());
    EXPECT_THAT(warnings.take().front(), HasSubstr("use instead `set()` method with `Mask`"));
}

TEST(Masks, AndWorkingAreaEndWithTheirScope)
{
    FakeRobot robot;
    MaskService& masks = robot.services->manager().masks;
    auto outer = robot->set({.masks = Mask{.element = ELEMENT}});
    {
        SettingScope inner(
            robot->set({.masks = {Mask{.element = ELEMENT}, MaskWindowsTaskbar{}},
                        .working_area = WorkingArea{.element = ELEMENT, .check_stability_outside = true}}));
        EXPECT_THAT(masks.iter_masks(), testing::SizeIs(2));
        EXPECT_EQ(*robot->get_working_area(), ELEMENT);
        EXPECT_TRUE(robot.services->manager().working_area.check_stability_outside());
    }
    EXPECT_EQ(areas(masks.iter_masks()), std::vector{ELEMENT}); // was there before
    EXPECT_EQ(robot->get_working_area(), std::nullopt);
    outer->clean();
    EXPECT_THAT(masks.iter_masks(), IsEmpty());
}

TEST(Masks, HideWhatTheNextOneCoversWhenTheyAreAddedGradually)
{
    FakeRobot robot;
    Screen form = robot.services->show(Scene().button(100, 100, "Save"));
    cv::Mat covered = form.image().clone();
    covered(cv::Rect(100, 100, 100, 50)).setTo(0);
    robot.services->know(Scene(), Screen(covered));

    SetWorkingAreaAndMask set{.masks = {Mask{.element = ELEMENT}, Mask{.element = Button("Save")}},
                              .working_area = WorkingArea{.element = ELEMENT}};
    EXPECT_THROW(robot->set(set), SearchObjectError);
    EXPECT_THAT(robot.services->manager().masks.iter_masks(), IsEmpty()); // nor does a part stay
    EXPECT_EQ(robot->get_working_area(), std::nullopt);

    set.add_masks_gradually = false;
    robot->set(set);
    EXPECT_THAT(robot.services->manager().masks.iter_masks(), testing::SizeIs(2));
}

TEST(Masks, AndWorkingAreaAreBackAfterTheyWereCleared)
{
    FakeRobot robot;
    robot->set({.masks = Mask{.element = ELEMENT},
                .working_area = WorkingArea{.element = ELEMENT, .check_stability_outside = true}});
    auto area = robot.services->working_area_service();
    {
        robot.services->manager().commands.clear();
        SettingScope cleared(robot->clear_working_area_and_screen_masks({}));
        EXPECT_EQ(robot.services->manager().commands.back(), "force_wait_for_screen");
        EXPECT_THAT(robot.services->manager().masks.iter_masks(), IsEmpty());
        EXPECT_FALSE(area->working_area());
    }
    EXPECT_THAT(robot.services->manager().masks.iter_masks(), testing::SizeIs(1));
    EXPECT_EQ(*area->working_area(), ELEMENT);
    EXPECT_TRUE(area->check_stability_outside());
    EXPECT_THROW(robot->set({}), ValueError);
}

TEST(WorkingAreas, AreLimitedByElements)
{
    FakeRobot robot;
    EXPECT_THROW(robot->limit_working_area({.limit_element = ELEMENT}), WorkingAreaError);
    robot->set({.working_area = WorkingArea{.element = Area(0, 0, 500, 400)}});
    {
        SettingScope limited(robot->limit_working_area(
            {.limit_element = ELEMENT, .top = WorkingAreaLimit::MAX, .right = WorkingAreaLimit::MIN}));
        EXPECT_EQ(*robot->get_working_area(), (Area{0, 150, 100, 400}));
        EXPECT_EQ(robot->get_working_area()->label, TarvikCoreElementLabels::WORKING_AREA);
    }
    EXPECT_THAT(
        [&] {
            robot->limit_working_area({.limit_element = Area(0, 450, 10, 500), .top = WorkingAreaLimit::MAX});
        },
        ThrowsMessage<WorkingAreaError>("Invalid options to limit working-area."));
    EXPECT_EQ(*robot->get_working_area(), (Area{0, 0, 500, 400}));
}

TEST(WorkingAreas, AreCellsAndIntersections)
{
    FakeRobot robot;
    cv::Mat table(600, 1000, CV_8UC3, cv::Scalar(250, 250, 250));
    for (int x = 0; x <= 800; x += 200)
        cv::line(table, {x, 0}, {x, 400}, {0, 0, 0});
    for (int y = 0; y <= 400; y += 100)
        cv::line(table, {0, y}, {800, y}, {0, 0, 0});
    robot.device().screens = {Screen(table)};
    const Area in_row(20, 130, 60, 150), in_column(420, 20, 480, 40);
    auto grid = [&](int max_width, int max_height) {
        return *WorkingAreaByGrid{
            .row_area = in_row, .column_area = in_column, .max_width = max_width, .max_height = max_height}
                    .execute(*robot.services);
    };
    EXPECT_EQ(grid(0, 0), (Area{401, 101, 600, 200}));
    EXPECT_EQ(grid(100, 40), (Area{401, 120, 501, 160}));

    auto common = [&](const Area& second) {
        return WorkingAreaAsIntersection{.first_area = Area(0, 0, 100, 100), .second_area = second}.execute(
            *robot.services);
    };
    EXPECT_EQ(*common({50, 50, 200, 200}), (Area{50, 50, 100, 100}));
    EXPECT_THROW(common({150, 50, 200, 200}), WorkingAreaError);
}

TEST(WorkingAreas, AreWhereTheScreenHasChangedSinceACheckpoint)
{
    FakeRobot robot;
    robot.services->show(Scene());
    robot->add_working_area_checkpoint({.checkpoint_name = "before"});
    EXPECT_THROW(robot->add_working_area_checkpoint({.checkpoint_name = "before", .overwrite = false}),
                 WorkingAreaError);
    EXPECT_THROW(robot->set_working_area_by_checkpoint({.checkpoint_name = "after"}), KeyError);
    {
        RecordingHandler log;
        robot->set_working_area_by_checkpoint({.checkpoint_name = "before"});
        EXPECT_THAT(log.messages(), testing::Contains("No working area was detected, using whole screen."));
        EXPECT_EQ(*robot->get_working_area(), (Area{0, 0, 1000, 600}));
    }
    cv::Mat window = Scene().screen().image().clone();
    cv::rectangle(window, cv::Rect(300, 200, 400, 250), {90, 60, 30}, cv::FILLED);
    robot.device().screens = {Screen(window)};
    robot->set_working_area_by_checkpoint({.checkpoint_name = "before"});
    EXPECT_GT(robot->get_working_area()->iou(Area(300, 200, 700, 450)), 0.9);
}

TEST(WorkingAreas, AreTheWindowWhenOnlyOneWayOfComparingSawIt)
{
    auto checkpoint = [](int width) {
        return WorkingAreaCheckpoint{Screen(cv::Mat(100, width, CV_8UC3)), {10, 0}};
    };
    const std::vector<BoundBox> window{{0, 0, 300, 100}}, most{{0, 0, 1000, 100}};
    EXPECT_EQ(select_working_area(checkpoint(1050), window, most), (Area{10, 0, 310, 100}));
    EXPECT_EQ(select_working_area(checkpoint(2000), window, most), (Area{10, 0, 1010, 100}));
}

}
}
