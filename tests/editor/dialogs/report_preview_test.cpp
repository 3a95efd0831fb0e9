/*
 * Opens the report dialog on Python variables, first without any notifications and then with some,
 * and reads the text back from the second text browser in it.
 */
#include "editor/ui/dialogs/report_preview_dialog.h"
#include "support/python.h"
#include "support/widgets.h"

#include <QTextBrowser>

#include <gtest/gtest.h>

namespace tarvik::editor {

namespace {

TEST(ReportPreviewDialog, ShowsWhatTheRunReported)
{
    need_python();
    const PyRef variables = PyRef::imported("tarvik_editor.support", "generate_default_variables").call();
    {
        ReportPreviewDialog empty(variables, "Report");
        EXPECT_TRUE(empty.findChildren<QTextBrowser*>()[1]->toPlainText().startsWith("No notifications yet"));
    }
    const PyRef pair =
        PyRef::imported("builtins", "tuple").call({Value(ValueList{"<b>42</b> orders", "success"})});
    // The 7 is no pair of text and kind; such an entry must not keep the valid one from being
    // shown.
    variables.set_item(Value("TARVIK_NOTIFICATIONS"), list_of({pair, Value(7)}));
    ReportPreviewDialog dialog(variables, "Night <i>");
    auto* text = dialog.findChildren<QTextBrowser*>()[1];
    // The text may arrive after the constructor, hence the wait. The tags have to be readable as
    // plain text.
    EXPECT_TRUE(shows([&] { return text->toPlainText().contains("<b>42</b> orders"); }));
    EXPECT_TRUE(text->toPlainText().startsWith("Night <i>"));
    take_picture(dialog, "report");
}

}

}
