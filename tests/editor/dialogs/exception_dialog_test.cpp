/*
 * Checks two ways to show an error: a dialog with a trace that can be unfolded and whose result
 * tells the button that closed it, and a message box that blocks until it is confirmed.
 */
#include "editor/ui/dialogs/exception_dialog.h"

#include "support/widgets.h"

#include <QPushButton>
#include <QTimer>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

const QString TRACE =
    QString("  File \"/home/ann/scenario.py\", line 7, in click_through_all_of_the_invoices_of_this_month\n")
        .repeated(9);

TEST(ExceptionDialogs, TellWhichButtonClosedThem)
{
    ExceptionDialog dialog("<b>No element</b> 'Save'", TRACE, nullptr, true);
    dialog.show();
    // The message contains tags, which have to appear as they are and not as formatting.
    EXPECT_EQ(dialog.error_text->textFormat(), Qt::PlainText);
    EXPECT_FALSE(dialog.textarea->isVisible());
    take_picture(dialog, "exception-folded");
    // Size and text position are noted while the trace is folded; unfolding may add height only,
    // and folding again must restore the size exactly.
    const QSize size = dialog.size();
    const QPoint text = dialog.error_text->mapTo(&dialog, QPoint());
    dialog.additional_info->click();
    QCoreApplication::processEvents();
    EXPECT_TRUE(dialog.textarea->isVisible());
    EXPECT_EQ(dialog.width(), size.width());
    EXPECT_EQ(dialog.error_text->mapTo(&dialog, QPoint()), text) << "what is being read stays where it is";
    take_picture(dialog, "exception");
    dialog.additional_info->click();
    EXPECT_EQ(dialog.size(), size);
    dialog.reject();
    // Closing without a button gives 0, which is both QDialog::Rejected and NoButton.
    EXPECT_EQ(dialog.result(), QDialogButtonBox::NoButton);
    dialog.buttons->button(QDialogButtonBox::Retry)->click();
    EXPECT_EQ(dialog.result(), QDialogButtonBox::Retry);

    const ExceptionDialog other("error", "");
    EXPECT_EQ(other.buttons->standardButtons(), QDialogButtonBox::Ok);
}

TEST(ExceptionDialogs, ShowATraceUntilTheUserHasSeenIt)
{
    bool is_shown = false;
    // Has to be queued before the box is created, because its constructor returns only after the
    // box was closed. The timer fires in the event loop of the box and presses Ok there.
    QTimer::singleShot(0, [&] {
        auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
        ASSERT_TRUE(box);
        take_picture(*box, "exception-box");
        is_shown = true;
        box->button(QMessageBox::Ok)->click();
    });
    ExceptionBox box(TRACE);
    EXPECT_TRUE(is_shown);
}

}
}
