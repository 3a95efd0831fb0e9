/*
 * Shows a plain window and a menu after hide_windows_from_robots() and reads with xprop, from
 * outside the process, that both carry the property with the value 1.
 */
#include "editor/ui/support/robots_view.h"
#include "support/processes.h"
#include "support/real_mouse.h"
#include "tarvik/constants/beside_editor.h"

#include <QMenu>

namespace tarvik::editor {
namespace {

// By this property their driver knows what it must neither show nor touch.
TEST(WindowsBesideRobots, CarryTheirMark)
{
    // Called before either widget has a native window, so the mark must reach windows that are
    // shown later.
    hide_windows_from_robots(*qGuiApp);
    EXPECT_TRUE(std::getenv(BESIDE_EDITOR_KEY));
    QWidget window;
    QMenu menu;
    menu.addAction("Copy");
    for (QWidget* shown : {&window, static_cast<QWidget*>(&menu)}) {
        shown->show();
        const std::string name(EDITOR_WINDOW), number = std::to_string(shown->winId());
        EXPECT_TRUE(shows([&] {
            return output_of("xprop -id " + number + " " + name) == name + "(CARDINAL) = 1\n";
        })) << number;
    }
}

}
}
