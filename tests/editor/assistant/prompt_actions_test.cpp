/*
 * Generates blocks from a prompt in the block dialog, with answers queued before a button is
 * pressed and a wait until the button or the proposal shows that the request is over. What is
 * generated stays in the dialog until "Save", so the tests compare the scenario before and after
 * closing it. One test follows a prompt through saving, undo, a manual change and a rewritten
 * text; the other checks that cancelling or failing keeps the children there were.
 */
#include "connected_editor.h"
#include "editor/core/blocks/ai.h"
#include "editor/ui/assistant/ai_prompt_widget.h"
#include "support/blocks.h"

namespace tarvik::editor {
namespace {

class PromptActions : public ConnectedEditor
{
protected:
    // The widget is a child of the dialog, so the reference holds only as long as that dialog, and
    // the event has to open one with a prompt in it.
    AIPromptWidget& open_prompt(const ActionEvent& event)
    {
        return *edit(event).findChild<AIPromptWidget*>();
    }
};

const std::string TWO_BLOCKS = R"({"operations": [{"operation": "create", "actions": [
    {"data_type": "CommentAction", "kwargs": {"comment": "Log in"}},
    {"data_type": "SleepAction", "kwargs": {"timeout": 3}}]}]})";

TEST_F(PromptActions, FromAPromptToBlocksAndBack)
{
    AIPromptWidget& prompt = open_prompt(CreateEventData{.action_class = &prompt_block()});
    prompt.editor->set_text("Log in and wait");
    answer(OPERATIONS, TWO_BLOCKS);
    prompt.generate_button->click();
    // The button is off while the request runs; its coming back is the sign that the answer was
    // handled.
    EXPECT_FALSE(prompt.generate_button->isEnabled());
    ASSERT_TRUE(shows([&] { return prompt.generate_button->isEnabled(); }));
    EXPECT_EQ(prompt.message_label->text(), "Successfully generated 2 action(s).");
    take_picture(*open_dialog<ActionEditWizard>(), "prompt-generated");
    EXPECT_TRUE(blocks().empty());
    close_dialog("Save");
    ASSERT_EQ(blocks().size(), 1);
    ASSERT_EQ(blocks()[0]->children().size(), 2);
    EXPECT_TRUE(are_as_generated(*blocks()[0]));
    window->action_undo->trigger();
    EXPECT_TRUE(blocks().empty()) << "all of it is one step";
    window->action_redo->trigger();
    EXPECT_TRUE(are_as_generated(*blocks()[0])) << "also out of a file";

    // Changes the block outside the dialog, from "Log in" to other words, so that reopening has to
    // notice the difference. The angle brackets must survive as plain text.
    blocks()[0]->children()[0]->set("comment", wrap_value("Log in as <admin>"));
    AIPromptWidget& again = open_prompt(EditEventData{.action = blocks()[0]});
    EXPECT_EQ(again.message_label->text(), "Note: Generated actions were manually modified in the tree.");
    answer(REFINE, R"({"generated_prompt": "Log in as <admin> and wait"})");
    again.regenerate_button->click();
    ASSERT_TRUE(shows([&] { return again.accept_button->isVisible(); }));
    take_picture(*open_dialog<ActionEditWizard>(), "prompt-rewritten");
    EXPECT_EQ(again.editor->text(), "Log in as <admin> and wait");
    EXPECT_EQ(again.get_edit_value()["prompt"], Value("Log in and wait")) << "not yet accepted";
    again.cancel_button->click();
    EXPECT_EQ(again.editor->text(), "Log in and wait");
    answer(REFINE, R"({"generated_prompt": "Log in as <admin> and wait"})");
    again.regenerate_button->click();
    ASSERT_TRUE(shows([&] { return again.accept_button->isVisible(); }));
    again.accept_button->click();
    close_dialog("Save");
    EXPECT_EQ((*blocks()[0])["prompt"].text(), "Log in as <admin> and wait");
    EXPECT_EQ((*blocks()[0])["prompt"].value()["history"].as_list().size(), 2);
    // Saving takes the present children as the generated state, although the comment still has the
    // user's words.
    EXPECT_TRUE(are_as_generated(*blocks()[0]));
    EXPECT_EQ(blocks()[0]->children()[0]->values()["comment"].text(), "Log in as <admin>")
        << "the user's own";
}

TEST_F(PromptActions, ChangesNothingWhenTheDialogIsCancelled)
{
    AIPromptWidget& prompt = open_prompt(CreateEventData{.action_class = &prompt_block()});
    prompt.editor->set_text("Log in");
    close_dialog("Save");
    // A child that no generation made, so that a replacement would show.
    blocks()[0]->add_child(block("CommentAction", {{"comment", "mine"}}));
    const std::string before = to_text(window->project().scenario);

    AIPromptWidget& again = open_prompt(EditEventData{.action = blocks()[0]});
    answer(OPERATIONS, TWO_BLOCKS);
    again.generate_button->click();
    ASSERT_TRUE(shows([&] { return again.generate_button->isEnabled(); }));
    close_dialog("Cancel");
    EXPECT_EQ(to_text(window->project().scenario), before);

    // One that fails leaves them alone too, also after one that did not.
    AIPromptWidget& third = open_prompt(EditEventData{.action = blocks()[0]});
    answer(OPERATIONS, TWO_BLOCKS);
    third.generate_button->click();
    ASSERT_TRUE(shows([&] { return third.generate_button->isEnabled(); }));
    // An answer without operations counts as a failure. It also drops the two blocks generated
    // just before, so "Save" finds nothing to put in place of "mine".
    answer(OPERATIONS, R"({"operations": []})");
    third.generate_button->click();
    ASSERT_TRUE(shows([&] { return third.generate_button->isEnabled(); }));
    EXPECT_EQ(third.message_label->text(), "Error: Generation failed: The answer is empty.");
    close_dialog("Save");
    ASSERT_EQ(blocks()[0]->children().size(), 1);
    EXPECT_EQ(blocks()[0]->children()[0]->values()["comment"].text(), "mine");
    // The prompt was sent twice from this dialog with the same text, and the history has it once.
    EXPECT_EQ((*blocks()[0])["prompt"].value()["history"].as_list().size(), 1);
}

}
}
