/*
 * Checks that to_qimage uses the pixels of a screen without copying them, and that drawing on the
 * image leaves the screen alone.
 */
#include "support/scene.h"

#include "editor/ui/look/pictures.h"

#include <gtest/gtest.h>

namespace tarvik::editor {
namespace {

TEST(Pictures, ShareTheScreenUntilSomebodyDrawsOnThem)
{
    Screen screen = Scene().button(100, 50, "Save").screen();
    // The clone has pixels of its own, so a change to the screen would show.
    const Screen same(screen.image().clone());
    QImage image = to_qimage(screen);
    EXPECT_EQ(image.constBits(), screen.image().data);
    EXPECT_EQ(image.pixelColor(100, 50), QColor(60, 90, 120)); // blue stands first in a screen

    image.setPixelColor(0, 0, Qt::red);
    EXPECT_EQ(screen, same);
    const QImage copy = to_qimage(Screen(screen.image().clone())); // outlives its screen
    EXPECT_EQ(copy.pixelColor(100, 50), QColor(60, 90, 120));
}

}
}
