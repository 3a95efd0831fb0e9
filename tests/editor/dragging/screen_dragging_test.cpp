/*
 * Draws, moves, resizes and marks an area box with the real mouse in a shown ScreenFrame.
 * Positions are given in scene coordinates and mapped to the display, and the effect is read from
 * the model behind the box.
 */
#include "editor/ui/screen/screen_element_view.h"
#include "editor/ui/screen/screen_frame.h"
#include "support/real_mouse.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// With the mouse of the display, which hovers before it pulls.
TEST(ScreenDragging, MovesAndResizesBoxes)
{
    const auto screenshots = std::make_shared<ScreenshotModel>();
    const auto elements = std::make_shared<ScreenElementListModel>();
    ScreenViewScene scene;
    scene.set_model({screenshots, elements});
    ScreenFrame frame;
    frame.set_scene(&scene);
    frame.resize(600, 400);
    frame.show();
    // cv::Mat takes rows first, so the image is 1000 wide and 600 high.
    screenshots->set_image(Screen(cv::Mat(600, 1000, CV_8UC3, cv::Scalar(230, 230, 230))));
    scene.add_area_box({500, 300});
    // A reference, so the box shows its new values after each drag.
    const BoundBox& box = AreaElementView::of(scene.items(QPointF(500, 300)).first())->model()->bound_box();
    const auto on_display = [&](int x, int y) {
        return frame.screen_view->viewport()->mapToGlobal(frame.screen_view->mapFromScene(x, y));
    };

    drag(on_display(500, 300), on_display(300, 200));
    // The box is 20 wide and is held at its centre: 300 - 10 = 290. The tolerance allows for
    // rounding between display and scene.
    EXPECT_NEAR(box.x_min, 290, 4);
    EXPECT_NEAR(box.y_min, 190, 4);
    EXPECT_EQ(box.width(), 20);

    const int left = box.x_min, top = box.y_min;
    drag(on_display(box.x_max, box.y_max), on_display(700, 500));
    EXPECT_EQ(box.x_min, left);
    EXPECT_EQ(box.y_min, top);
    EXPECT_NEAR(box.x_max, 700, 4);
    EXPECT_NEAR(box.y_max, 500, 4);
    take_picture(frame, "screen-dragged");

    // Moves from the dragged corner into the box before the click. "--" keeps the negative
    // distances from being read as options.
    with_mouse({"mousemove_relative", "--", "-30", "-30", "keydown", "ctrl", "click", "1", "keyup", "ctrl"});
    EXPECT_TRUE(AreaElementView::of(scene.items(QPointF(500, 300)).first())->model()->is_reference());
}

}
