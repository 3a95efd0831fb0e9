/*
 * Checks the working area through its proxy and, on the other side, in the fake manager that the
 * proxy talks to. Setting an area returns an object that restores the previous state when cleaned,
 * while updating it changes the state with nothing to undo it. The area then decides which boxes
 * survive filtering and which part of a screen is cropped. Checkpoints and the plain geometry
 * functions are tested with small numbers that can be followed by hand.
 */
#include "tarvik/runner/working_area.h"

#include "support/fake_runner_manager.h"
#include "support/screens.h"
#include "tarvik/search/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WorkingArea : public testing::Test
{
protected:
    std::shared_ptr<FakeRunnerManager> manager = std::make_shared<FakeRunnerManager>();
    std::shared_ptr<WorkingAreaServiceProxy> area =
        std::make_shared<WorkingAreaServiceProxy>("fake-1", manager);
};

TEST_F(WorkingArea, IsRestoredOnBothSidesWhenAScopeEnds)
{
    BoundBox outer(0, 0, 100, 100), inner(10, 10, 50, 50), reference(20, 20, 30, 30);
    {
        SettingScope outer_scope(area->set_working_area(outer, true));
        {
            // The inner setting replaces the area, the stability flag and the box to filter
            // together, so its end must restore all three. The outer one had no reference, hence
            // the empty box to filter afterwards.
            SettingScope inner_scope(area->set_working_area(inner, false, reference));
            EXPECT_EQ(area->working_area(), inner);
            EXPECT_EQ(manager->working_area.working_area(), inner);
            EXPECT_EQ(manager->working_area.box_to_filter(), reference);
        }
        EXPECT_EQ(area->working_area(), outer);
        EXPECT_EQ(manager->working_area.working_area(), outer);
        EXPECT_TRUE(manager->working_area.check_stability_outside());
        EXPECT_EQ(area->box_to_filter(), std::nullopt);
    }
    EXPECT_EQ(manager->working_area.working_area(), std::nullopt);
}

TEST_F(WorkingArea, MayBeCleanedAfterItsServiceIsGone)
{
    auto setting = area->set_working_area(BoundBox(0, 0, 100, 100));
    // Dropping the fixture's pointer shows that a setting keeps whatever it needs for cleaning and
    // does not rely on its caller to hold the service.
    area.reset();
    setting->clean();
    EXPECT_EQ(manager->working_area.working_area(), std::nullopt);
}

TEST_F(WorkingArea, DropsBoxesOutsideAndTheReference)
{
    // The widths matter: against an area that ends at x 100, half_out has 10 of its 20 inside and
    // at_the_limit 30 of its 100.
    BoundBox inside(0, 0, 100, 100), half_out(90, 0, 110, 100), at_the_limit(70, 0, 170, 100),
        word(5, 5, 9, 9);
    BoundBox reference(40, 40, 60, 60);
    reference.text_boxes = {word};
    std::vector boxes{inside, half_out, at_the_limit, reference, word};
    // With no working area set, nothing is filtered and all five boxes stay.
    EXPECT_EQ(area->filter_boxes_by_working_area(boxes).size(), 5u);

    area->update_working_area(BoundBox(0, 0, 140, 100), false,
                              reference); // 0.7 of at_the_limit's width: 0.85
    // Up to x 140, half_out lies fully inside and at_the_limit has 70 of 100, which is still too
    // little. The word goes together with the reference because it is one of the reference's text
    // boxes.
    EXPECT_THAT(area->filter_boxes_by_working_area(boxes), ElementsAre(inside, half_out));
    // Updating without a reference also forgets the earlier one, so the reference and its word
    // come back, while half_out at 0.5 is dropped.
    area->update_working_area(BoundBox(0, 0, 100, 100));
    EXPECT_THAT(area->filter_boxes_by_working_area(boxes), ElementsAre(inside, reference, word));
}

TEST(WorkingAreaReference, IsKnownByWhatItIsWhenItsIdentifierIsNew)
{
    auto text = [](const char* content, int x_min, int x_max) {
        BoundBox box(x_min, 10, x_max, 20, TarvikCoreElementLabels::TEXT_ELEMENT);
        box.text = content;
        return box;
    };
    // The boxes compared below are built afresh, so only text, label and position can tie them to
    // this reference.
    BoundBox reference = text("Name :", 10, 60);
    reference.text_boxes = {text("Name", 10, 50), text(":", 55, 60)};
    EXPECT_TRUE(is_part_of(text("Name", 10, 50), reference));
    EXPECT_TRUE(is_part_of(text(":", 55, 60), reference));
    EXPECT_FALSE(is_part_of(text(":", 95, 100), reference)) << "the colon of another label";
    // Ann lies within the reference's box, but position alone does not make it a part.
    EXPECT_FALSE(is_part_of(text("Ann", 20, 50), reference));

    // A box without text must agree in label and in every coordinate; 61 instead of 60 already
    // makes it another element.
    BoundBox input(10, 10, 60, 30, TarvikCoreElementLabels::INPUT_ELEMENT);
    EXPECT_TRUE(is_part_of(BoundBox(10, 10, 60, 30, TarvikCoreElementLabels::INPUT_ELEMENT), input));
    EXPECT_FALSE(is_part_of(BoundBox(10, 10, 60, 30, TarvikCoreElementLabels::ICON_ELEMENT), input));
    EXPECT_FALSE(is_part_of(BoundBox(10, 10, 61, 30, TarvikCoreElementLabels::INPUT_ELEMENT), input));
}

TEST_F(WorkingArea, CropsAndShowsItself)
{
    Screen screen = plain_screen(60, 40, {0, 0, 0});
    EXPECT_EQ(area->crop_image(screen).width(), 60);
    // The area reaches below the 40 pixel high screen, so the crop is cut at the border: 30 - 10 =
    // 20 wide and 40 - 5 = 35 high.
    area->update_working_area(BoundBox(10, 5, 30, 100));
    EXPECT_EQ(area->crop_image(screen).image().size(), cv::Size(20, 35));

    area->update_working_area(BoundBox(10, 5, 30, 20));
    Screen drawn = manager->working_area.draw_working_area(screen);
    // The frame is green on the area's lower right corner and leaves the inside alone. It is drawn
    // on a copy, as the last check on the original screen shows.
    EXPECT_EQ(pixel(drawn, 30, 20), cv::Vec3b(0, 255, 0));
    EXPECT_EQ(pixel(drawn, 11, 6), cv::Vec3b(0, 0, 0));
    EXPECT_EQ(pixel(screen, 10, 5), cv::Vec3b(0, 0, 0));
}

TEST_F(WorkingArea, KeepsCheckpoints)
{
    area->add_checkpoint("form", plain_screen(31, 20, {}), {100, 50}, false);
    EXPECT_THROW(area->add_checkpoint("form", plain_screen(5, 5, {}), {0, 0}, false), WorkingAreaError);
    auto checkpoint = area->get_checkpoint("form");
    // The odd width is rounded down: 100 + 31 / 2 = 115, and 50 + 20 / 2 = 60.
    EXPECT_EQ(checkpoint.center_point(), (Point{115, 60}));
    EXPECT_EQ(checkpoint.as_bound_box(), BoundBox(100, 50, 131, 70, TarvikCoreElementLabels::WORKING_AREA));

    // The last argument permits replacing a checkpoint of the same name, which was refused above
    // when it was false.
    area->add_checkpoint("form", plain_screen(5, 5, {}), {0, 0}, true);
    EXPECT_EQ(area->get_checkpoint("form").image.width(), 5);
    EXPECT_THROW(area->get_checkpoint("menu"), KeyError);
}

TEST(WorkingAreaGeometry, EnclosesAndExpands)
{
    std::vector boxes{BoundBox(10, 20, 30, 40), BoundBox(50, 10, 70, 30), BoundBox(500, 500, 510, 510)};
    // The extremes of all boxes are 10 and 510 on both axes; 5 is added on the left and right, 1
    // at the top and bottom.
    EXPECT_EQ(get_min_enclosing_area(boxes, 5, 1),
              BoundBox(5, 9, 515, 511, TarvikCoreElementLabels::ENCLOSING_AREA));
    // The second box's centre is 40 and 10 away from the reference's, about 41.23, just under the
    // limit. The result encloses the near boxes only: its bottom is 40, not the reference's 50.
    EXPECT_EQ(get_min_area_from_reference(boxes, BoundBox(10, 10, 30, 50), 41.3),
              BoundBox(10, 10, 70, 40, TarvikCoreElementLabels::ENCLOSING_AREA));
    EXPECT_EQ(get_min_area_from_reference(boxes, BoundBox(900, 900, 910, 910), 10), std::nullopt);
    // Every side moves out by the same 100, which brings the left one exactly to 0.
    EXPECT_EQ(expand_area_to_border(BoundBox(100, 200, 300, 400)), BoundBox(0, 100, 400, 500));
}

}
}
