/*
 * Checks with the real mouse that a button under a closing dialog isn't lit by the closing itself,
 * and that it still reacts to the next movement.
 */
#include "support/real_mouse.h"

#include <QDialog>
#include <QToolButton>

namespace tarvik::editor {

TEST(HoverFilter, LightsNoButtonForADialogThatCloses)
{
    QWidget window;
    window.resize(400, 300);
    QToolButton button(&window);
    button.setGeometry(100, 100, 80, 40);
    window.show();
    QDialog dialog(&window);
    dialog.resize(300, 200);
    dialog.show();
    // The dialog now covers the button, so the mouse is over the dialog first.
    dialog.move(window.pos() + QPoint(50, 50));
    const QPoint place = button.mapToGlobal(button.rect().center());
    with_mouse({"mousemove", QString::number(place.x()), QString::number(place.y())});
    ASSERT_TRUE(shows([&] { return dialog.underMouse(); }));

    dialog.close();
    with_mouse({"sleep", "0.1"});
    EXPECT_FALSE(button.underMouse());
    with_mouse({"mousemove_relative", "5", "0"});
    EXPECT_TRUE(shows([&] { return button.underMouse(); }));
    // 80 pixels down from the centre leaves the button, which is 40 high.
    with_mouse({"mousemove_relative", "0", "80"});
    EXPECT_TRUE(shows([&] { return !button.underMouse(); }));
}

}
