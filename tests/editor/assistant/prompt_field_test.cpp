/*
 * Checks two parts of the prompt dialog without a server: the text field that cuts input at a
 * limit and counts it, and the list of earlier prompts, which shortens what it shows but hands out
 * the full text.
 */
#include "editor/ui/assistant/ai_history_selector.h"
#include "editor/ui/assistant/prompt_editor.h"
#include "support/widgets.h"

#include <QTest>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

TEST(PromptEditor, KeepsTheLimit)
{
    PromptEditor editor;
    EXPECT_EQ(editor.char_count_label->text(), "0/60000");
    editor.set_text("<b>Log in</b>");
    EXPECT_EQ(editor.text(), "<b>Log in</b>");
    editor.edit->moveCursor(QTextCursor::End);
    // The limit counts code points. This character takes two units in a QString, so size() would
    // give nearly twice the 60,000 that toUcs4() counts.
    editor.edit->insertPlainText(QString("🟢").repeated(70'000));
    EXPECT_EQ(editor.text().toUcs4().size(), 60'000);
    EXPECT_EQ(editor.char_count_label->text(), "60000/60000");
    EXPECT_EQ(editor.edit->textCursor().position(), editor.text().size());
    editor.clear_button->click();
    EXPECT_EQ(editor.char_count_label->text(), "0/60000");
}

TEST(AIHistorySelector, KeepsTheNewestPromptsOnce)
{
    AIHistorySelector selector;
    selector.set_history({"An older one\nin two lines, " + std::string(60, 'x')});
    // The line break becomes a space. 27 characters of words and 20 of the x make 47, and the dots
    // fill up to 50.
    EXPECT_EQ(selector.combo->itemText(0), "An older one in two lines, " + QString(20, 'x') + "...");
    for (int i = 0; i < 25; ++i)
        selector.add_prompt(QString("Prompt %1, which is longer than the line that shows it").arg(i));
    // After the loop the 20 newest are left, 5 to 24. Number 20 is among them, so it moves to the
    // front instead of coming twice, and 24 is second.
    selector.add_prompt("Prompt 20, which is longer than the line that shows it");
    EXPECT_EQ(selector.history().size(), 20);
    EXPECT_EQ(selector.combo->currentIndex(), -1);
    EXPECT_TRUE(
        QRegularExpression(R"(^\[\d\d\.\d\d\.\d\d \d\d:\d\d:\d\d\] Prompt 20, which is longer than t\.\.\.$)")
            .match(selector.combo->itemText(0))
            .hasMatch())
        << selector.combo->itemText(0).toStdString();
    EXPECT_TRUE(selector.combo->itemText(1).contains("Prompt 24,"));

    std::vector<std::string> selected;
    QObject::connect(&selector, &AIHistorySelector::selected,
                     [&](const QString& prompt) { selected.push_back(prompt.toStdString()); });
    QTest::keyClick(selector.combo, Qt::Key_Down);
    EXPECT_THAT(selected, ElementsAre("Prompt 20, which is longer than the line that shows it"));
    // The first click removes the selected prompt; after it none is selected, so the second does
    // nothing and 20 become 19.
    selector.delete_item_button->click();
    selector.delete_item_button->click();
    EXPECT_EQ(selector.history().size(), 19) << "only the one that is shown";
    selector.clear_button->click();
    EXPECT_TRUE(selector.history().empty());
}

}
}
