#include "editor/assistant/small_scenario.h"
#include "editor/ui/assistant/action_descriptions_panel.h"
#include "editor/ui/support/guarded.h"
#include "support/widgets.h"

#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScrollBar>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct DescriptionsPanel : testing::Test
{
    DescriptionsPanel()
    {
        on(&panel, &ActionDescriptionsPanel::description_changed, &panel,
           [this](const std::string& uid, const QString& high, const QString& low) {
               told.push_back(uid + ": " + high.toStdString() + "|" + low.toStdString());
           });
        on(&panel, &ActionDescriptionsPanel::sync_action_requested, &panel,
           [this](const std::string& uid) { told.push_back("sync " + uid); });
        panel.resize(300, 600);
        panel.show();
        panel.set_active_action(*first, {"Greet", "text=hello"}, "3");
        QCoreApplication::processEvents();
    }

    void type(const QString& text) { QTest::keyClicks(&high, text); }
    bool has_told() const
    {
        return shows([&] { return !told.empty(); });
    }

    BlockPtr first = comment("first"), second = comment("second");
    ActionDescriptionsPanel panel;
    QPlainTextEdit &high = *panel.findChildren<QPlainTextEdit*>()[0],
                   &low = *panel.findChildren<QPlainTextEdit*>()[1];
    std::vector<std::string> told;
};

TEST_F(DescriptionsPanel, TellsAnEditWhenTheUserPauses)
{
    take_picture(panel, "inspector");
    panel.set_active_action(*first, {"Say hello", "text=hello"}, "3");
    EXPECT_EQ(high.toPlainText(), "Say hello");
    high.moveCursor(QTextCursor::End);
    type(" to all");
    panel.set_active_action(*first, {"Something else", "text=hi"}, "3");
    EXPECT_EQ(high.toPlainText(), "Say hello to all") << "an answer takes nothing from who types";
    EXPECT_EQ(low.toPlainText(), "text=hi");
    EXPECT_THAT(told, IsEmpty());
    EXPECT_TRUE(has_told());
    EXPECT_THAT(told, ElementsAre("first: Say hello to all|text=hi"));
}

TEST_F(DescriptionsPanel, LosesNoEditWhenAnotherBlockIsShown)
{
    type("X");
    panel.set_active_action(*second, {});
    EXPECT_THAT(told, ElementsAre("first: XGreet|text=hello"));
    EXPECT_EQ(high.toPlainText() + low.toPlainText(), "");
    type("Y");
    panel.clear();
    EXPECT_FALSE(high.isVisible());
    QTest::qWait(700);
    EXPECT_EQ(told.size(), 1) << "the scenario is another one";
}

TEST_F(DescriptionsPanel, ShowsLongTextsInPart)
{
    const std::string long_text(5000, 'x');
    panel.set_active_action(*first, {"Greet", long_text});
    EXPECT_EQ(low.toPlainText().size(), 4000);
    type("X");
    panel.tell_edit();
    EXPECT_THAT(told, ElementsAre("first: XGreet|" + long_text));
    EXPECT_EQ(high.height(), 80);
    high.setPlainText(QString("line\n").repeated(200));
    EXPECT_EQ(high.height(), 600);
    EXPECT_TRUE(shows([&] { return high.verticalScrollBar()->isVisible(); }));
    high.setPlainText(QString("many words ").repeated(40));
    EXPECT_GT(high.height(), 100) << "lines that are broken count too";
    EXPECT_FALSE(high.verticalScrollBar()->isVisible());
}

TEST_F(DescriptionsPanel, OffersToSynchroniseOneBlock)
{
    auto* sync = panel.findChild<QPushButton*>();
    sync->click();
    EXPECT_THAT(told, IsEmpty()) << "there is no service";
    panel.set_sync_enabled(true);
    sync->click();
    EXPECT_THAT(told, ElementsAre("sync first"));
}

}
