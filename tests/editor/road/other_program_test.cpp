/*
 * Checks on a real desktop, by the window title that xdotool reports, that
 * activate_other_program() gives the keyboard back to the window of another process once a dialog
 * of the editor is hidden.
 */
#include "editor/ui/support/other_program.h"
#include "support/processes.h"
#include "support/real_mouse.h"
#include "support/support_folder.h"

namespace tarvik::editor {
namespace {

// Else a robot on this desktop would type into the editor.
TEST(OtherProgram, GetsTheKeysThatTheEditorHad)
{
    const WindowManager window_manager;
    const auto name_of_active = [] { return output_of("xdotool getactivewindow getwindowname"); };
    QProcess other;
    other.start("/usr/bin/python3", {QString::fromStdString(support_folder() / "form_window.py")});
    ASSERT_TRUE(shows([&] { return name_of_active() == "Customer\n"; }));
    QWidget editor, dialog(&editor, Qt::Dialog);
    editor.setWindowTitle("Editor");
    editor.show();
    dialog.setWindowTitle("Block");
    dialog.show();
    dialog.activateWindow();
    ASSERT_TRUE(shows([&] { return name_of_active() == "Block\n"; }));

    // The dialog's parent stays shown, so an editor window is still there that could take the
    // focus instead.
    dialog.hide();
    activate_other_program();
    EXPECT_TRUE(shows([&] { return name_of_active() == "Customer\n"; })) << name_of_active();
    other.kill();
    other.waitForFinished();
}

}
}
