/*
 * Types into the two wait-time boxes and steps through one of them by key, then checks the number
 * that get_value reports.
 */
#include "editor/ui/widgets/wait_time_combo.h"

#include <QLineEdit>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik::editor;

namespace {

TEST(WaitTimes, StayAsTheyAreTyped)
{
    WaitTimeCombo seconds;
    WaitAfterCombo pause;
    for (QComboBox* combo : std::initializer_list<QComboBox*>{&seconds, &pause}) {
        combo->show();
        combo->activateWindow();
        combo->setFocus();
        ASSERT_TRUE(QTest::qWaitFor([&] { return combo->lineEdit()->hasFocus(); }));
        // What is typed replaces the selected text; otherwise the digits would join what the box
        // already shows.
        combo->lineEdit()->selectAll();
        QTest::keyClicks(combo->lineEdit(), "12");
    }
    EXPECT_EQ(seconds.get_value(), 12);
    EXPECT_EQ(pause.get_value(), 12);
}

TEST(WaitTimes, LetTheArrowKeysGoOnFromThem)
{
    WaitTimeCombo seconds;
    seconds.set_value(30);
    QTest::keyClick(&seconds, Qt::Key_Down);
    EXPECT_EQ(seconds.get_value(), 60);
    seconds.set_default_allowed(true);
    seconds.set_value(120);
    // With the default allowed, Up from 120 still stops at 60.
    QTest::keyClick(&seconds, Qt::Key_Up);
    EXPECT_EQ(seconds.get_value(), 60);
    seconds.set_value({});
    EXPECT_EQ(seconds.get_value(), std::nullopt);
}

}
