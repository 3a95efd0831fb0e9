/*
 * Checks how with_told_controls merges a list of told controls into a list of recognised ones. A
 * table gives both inputs and the exact result: recognised boxes that stay come first in their old
 * order, and the told ones that are taken over follow. Two further checks settle which list
 * decides whether a check box is ticked.
 */
#include "tarvik/recognition/told_controls.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using enum TarvikCoreElementLabels;
using testing::ElementsAreArray;

TEST(ToldControls, PutRightWhatWasRecognised)
{
    const BoundBox field(100, 100, 300, 130, INPUT_ELEMENT), area(100, 200, 500, 300, TEXT_AREA_ELEMENT),
        box(100, 400, 113, 413, CHECK_BOX_ELEMENT), button(320, 100, 400, 130, BUTTON_ELEMENT);
    BoundBox cross(100, 400, 113, 413, BUTTON_ELEMENT);
    cross.text = "×";
    // Reaches 20 beyond the box on the left and right and 2 above and below, so the box sits in
    // its middle.
    const BoundBox wide_box(80, 398, 133, 415, CHECK_BOX_ELEMENT);
    BoundBox drawn_box = box;
    // The merged box keeps the recognised coordinates, and the told place only goes along as a
    // text box.
    drawn_box.text_boxes = {BoundBox::from_area(wide_box)}; // whatever stands in there names it
    struct
    {
        const char* what;
        std::vector<BoundBox> recognised, told, expected;
    } const CASES[] = {
        {"nothing is told", {field, button}, {}, {field, button}},
        {"a field that was missed", {button}, {field}, {button, field}},
        {"one in a frame with more in it",
         {BoundBox(80, 95, 310, 135, INPUT_ELEMENT)},
         {field},
         {BoundBox(80, 95, 310, 135, INPUT_ELEMENT)}},
        {"a sign in the text of a field, which was missed",
         {BoundBox(120, 210, 124, 222, INPUT_ELEMENT), BoundBox(470, 210, 490, 230, BUTTON_ELEMENT)},
         {area},
         {BoundBox(470, 210, 490, 230, BUTTON_ELEMENT), area}},
        {"a check box that looks like a button", {BoundBox(99, 399, 114, 414, BUTTON_ELEMENT)}, {box}, {box}},
        {"a check box that is drawn in the middle of its place", {box}, {wide_box}, {drawn_box}},
        {"an open list, and an entry of it, that look like fields",
         {BoundBox(101, 201, 499, 299, TEXT_AREA_ELEMENT), BoundBox(102, 240, 498, 260, INPUT_ELEMENT),
          field},
         {BoundBox(100, 200, 500, 300, WINDOW)},
         {field}},
        {"a field for several lines that is as high as one",
         {BoundBox(100, 200, 500, 300, INPUT_ELEMENT)},
         {area},
         {area}},
        {"a small button that looks like a check box, with its icon",
         {BoundBox(99, 399, 114, 414, CHECK_BOX_ELEMENT), BoundBox(101, 401, 112, 412, ICON_ELEMENT)},
         {cross},
         {BoundBox(101, 401, 112, 412, ICON_ELEMENT), cross}},
        {"a row that was taken for one field",
         {BoundBox(90, 90, 620, 140, INPUT_ELEMENT)},
         {field, BoundBox(400, 100, 600, 130, INPUT_ELEMENT)},
         {field, BoundBox(400, 100, 600, 130, INPUT_ELEMENT)}},
    };
    // The order counts in this comparison. One told field (200 by 30) inside a larger recognised
    // one (230 by 40) leaves that one standing, but two told fields inside one box replace it. A
    // told WINDOW removes the fields within it and is not added itself.
    for (const auto& [what, recognised, told, expected] : CASES)
        EXPECT_THAT(with_told_controls(recognised, told), ElementsAreArray(expected)) << what;

    BoundBox ticked = box, empty = box; // some pages draw a pale tick in an empty box
    ticked.icon_info = IconInfo{IconCategory::CHECK, 0.9};
    empty.icon_info = IconInfo{IconCategory::SQUARE, 1};
    // The told icon outweighs the recognised tick.
    EXPECT_EQ(with_told_controls({ticked}, {empty}).at(0).checkbox_state(), false);
    // Without a told icon the recognised tick stands.
    EXPECT_EQ(with_told_controls({ticked}, {box}).at(0).checkbox_state(), true);
}

}
}
