#include "damaged_answers.h"
#include "editor/assistant/small_scenario.h"
#include "editor/core/assistant/tree_operations.h"
#include "editor/core/block/content_hash.h"
#include "editor/core/blocks/ai.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/project/project_manager.h"
#include "editor/core/python/background_threads.h"
#include "editor/ui/assistant/ai_prompt_widget.h"
#include "editor/ui/assistant/block_editor.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/expression/llm_compact_widget.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "support/variables_test.h"
#include "support/widgets.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

// Every feature that asks the AI service gets hundreds of damaged answers. Whatever it makes of them, the
// user's blocks stay as they are until the user agrees, and are whole afterwards.
class DamagedAnswersTest : public VariablesTest
{
protected:
    DamagedAnswersTest()
    {
        server.answer("/v1/auth/token", {{.body = R"({"access_token": "t", "token_type": "Bearer",
                                                      "expiration": "2099-01-01T00:00:00Z"})"}});
        set_failure_reporter([this](std::exception_ptr) { ++surprises; });
        set("total", Value(12));
    }
    ~DamagedAnswersTest() override
    {
        set_failure_reporter({});
        EXPECT_EQ(surprises, 0) << "failures that no view was prepared for";
    }

    void answer(const std::string& path, std::string body)
    {
        server.answer(path, {{.body = std::move(body)}});
    }

    testing_support::ScriptedServer server;
    TemporaryFolder folder;
    std::shared_ptr<CloudClient> client =
        std::make_shared<CloudClient>(CloudClientOptions{server.url(), "ann", "key", folder.path()});
    int surprises = 0;
};

const std::string OPERATIONS = R"({"operations": [
    {"operation": "create", "references": {"a": {"data_type": "Button", "args": ["Save"]}}, "actions": [
        {"data_type": "LoopRepeatAction", "id": "n1", "kwargs": {"repeat": 3}},
        {"data_type": "ClickAction", "id": "n2", "parent_id": "n1", "kwargs": {"search_object": {"$ref": "a"}}},
        {"data_type": "ConditionAction", "id": "n3", "args": ["total > 100"]},
        {"data_type": "TypeText", "id": "n4", "parent_id": "n3:else", "kwargs": {"text": "********",
            "key": [{"name": "total"}]}}]},
    {"operation": "update", "actions": [{"data_type": "CommentAction", "id": "1", "kwargs": {"comment": "a"}}]}]})";

const std::string DESCRIPTIONS =
    R"({"descriptions": [{"high_level_description": "Say a", "low_level_description": "b"},
    {"high_level_description": "Repeat", "low_level_description": "c"}]})";

TEST_F(DamagedAnswersTest, LeaveThePromptOfABlockUsable)
{
    const BlockPtr prompt = block("prompt", "GenerateEditorAction", {}, {comment("mine")});
    const std::string hash = calculate_actions_hash({prompt});
    DamagedAnswers damaged(OPERATIONS);
    int successes = 0;
    for (int i = 0; i < 300 && !HasFailure(); ++i) {
        const std::string body = damaged.next();
        SCOPED_TRACE(body);
        AIPromptWidget field(client, {.variables = store.mapping()}, prompt);
        field.set_edit_value((*prompt)["prompt"].value());
        field.editor->set_text("Go on");
        answer("/v1/llm/actions/operations", body);
        field.generate_button->click();
        ASSERT_TRUE(shows([&] { return field.generate_button->isEnabled(); }));
        EXPECT_NE(field.message_label->text(), "");
        EXPECT_EQ(calculate_actions_hash({prompt}), hash);

        const BlockPtr saved = prompt->copy();
        saved->set("prompt", {(*prompt)["prompt"].type(), field.get_edit_value()});
        if (const auto actions = take_new_actions(*saved)) {
            saved->remove_child(*saved->children().front());
            saved->insert_children(0, *actions);
            EXPECT_TRUE(are_as_generated(*saved));
            ++successes;
        }
        EXPECT_FALSE(saved->children().empty());
        expect_sound(*saved);
    }
    EXPECT_GT(successes, 30);
    EXPECT_LT(successes, 280);
}

TEST_F(DamagedAnswersTest, GiveNoExpressionThatCannotBeRead)
{
    DamagedAnswers damaged(R"({"expression": {"function": "and", "arguments": [
        {"function": ">", "arguments": [{"name": "total", "path": "items[0].price"}, 100]},
        {"function": "map", "arguments": [{"name": "x"}, {"name": "total"}, {"function": "len", "arguments": ["a"]}]},
        {"function": "slice", "arguments": [{"name": "total"}, 1, null]}]}})");
    int successes = 0;
    for (int i = 0; i < 300 && !HasFailure(); ++i) {
        const std::string body = damaged.next();
        SCOPED_TRACE(body);
        LLMCompactWidget popup(client, store.mapping());
        popup.txtPrompt->setPlainText("Whether it is expensive");
        answer("/v1/llm/expressions", body);
        popup.btnRun->click();
        ASSERT_TRUE(shows([&] { return popup.btnRun->isEnabled(); }));
        const QString text = popup.txtResult->toPlainText();
        EXPECT_NE(text, "");
        if (!popup.btnUse->isEnabled())
            continue;
        ++successes;
        EXPECT_NO_THROW(PyRef::imported("ast", "parse").call({Value(to_python(text).toStdString())}))
            << text.toStdString();
    }
    EXPECT_GT(successes, 30);
    EXPECT_LT(successes, 280);
}

// The tab is asked for blocks, and asks by itself for descriptions.
TEST_F(DamagedAnswersTest, LeaveTheScenarioInWordsWhole)
{
    ProjectManager project(folder.path());
    std::unique_ptr<CommandTreeViewModel> model;
    ScenarioPromptWidget tab;
    on(&project, &ProjectManager::scenario_changed, &tab, [&] {
        auto shown = std::make_unique<CommandTreeViewModel>(project.scenario().root);
        on(shown.get(), &CommandTreeViewModel::model_changed, &project, &ProjectManager::notify_changes);
        tab.set_action_model(shown.get());
        model = std::move(shown);
    });
    tab.set_variables(store.mapping());
    tab.set_cloud_client(client);
    tab.show();
    const auto settle = [] {
        QCoreApplication::processEvents();
        background_threads().waitForDone();
        QCoreApplication::processEvents();
        // Only a running loop does so by itself, and thousands of cards are gone by now.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    };

    DamagedAnswers operations(OPERATIONS), descriptions(DESCRIPTIONS);
    int successes = 0;
    for (int i = 0; i < 200 && !HasFailure(); ++i) {
        const std::string body = operations.next();
        SCOPED_TRACE(body);
        answer("/v1/llm/actions/operations", body);
        answer("/v1/llm/actions/descriptions", descriptions.next());
        Project opened;
        opened.scenario.root = small_scenario();
        project.open(std::move(opened));
        const std::string before = to_text(project.scenario());
        Q_EMIT tab.findChild<BlockEditor*>()->requests().instruction_submitted("Go on", {TOP_ANCHOR_UID, {}});
        settle();
        EXPECT_EQ(to_text(project.scenario()), before) << "until the user agrees";

        auto* apply = tab.findChild<QPushButton*>("accept_button");
        if (!apply->isVisible())
            continue;
        ++successes;
        apply->click();
        settle();
        const Block& root = *project.scenario().root;
        expect_sound(root);
        const std::vector<std::string> ids = collect_tree_ids(root);
        for (const char* id : {"first", "loop", "inner", "condition", "yes", "no", "last"})
            EXPECT_EQ(std::ranges::count(ids, id), 1) << id;
        EXPECT_EQ(collect_tree_ids(*scenario_from(to_text(project.scenario()), false).root), ids);
        ASSERT_TRUE(project.history_back_available());
        project.history_back();
        settle();
        EXPECT_EQ(to_text(project.scenario()), before);
        EXPECT_FALSE(project.history_back_available()) << "one step takes back all of it";
    }
    EXPECT_GT(successes, 30);
    EXPECT_LT(successes, 190);
}

std::string nested(int depth, const std::string& begin, const std::string& end)
{
    std::string text;
    for (int i = 0; i < depth; ++i)
        text += begin;
    text += "1";
    for (int i = 0; i < depth; ++i)
        text += end;
    return text;
}

// One inside the other, more often than anything can follow.
TEST_F(DamagedAnswersTest, MayBeNestedWithoutEnd)
{
    for (int depth : {300, 300'000}) {
        SCOPED_TRACE(depth);
        LLMCompactWidget popup(client, store.mapping());
        popup.txtPrompt->setPlainText("Whether it is expensive");
        answer("/v1/llm/expressions",
               R"({"expression": )" + nested(depth, R"({"function": "not", "arguments": [)", "]}") + "}");
        popup.btnRun->click();
        ASSERT_TRUE(shows([&] { return popup.btnRun->isEnabled(); }));
        EXPECT_THAT(popup.txtResult->toPlainText().toStdString(), testing::HasSubstr("can't be used"));
    }

    // By the names of their parents and of their values.
    std::string actions, references;
    for (int i = 0; i < 3000; ++i) {
        const std::string here = std::to_string(i), next = std::to_string(i + 1);
        actions += R"(, {"data_type": "LoopRepeatAction", "id": "n)" + next + R"(", "parent_id": "n)" + here +
                   R"("})";
        references += (i ? ", \"" : "\"") + here + R"(": {"data_type": "Below", "args": [{"$ref": ")" + next +
                      R"("}, "a"]})";
    }
    answer("/v1/llm/actions/operations",
           R"({"operations": [{"operation": "create", "references": {)" + references +
               R"(}, "actions": [{"data_type": "ClickAction", "kwargs": {"search_object": {"$ref": "0"}}})" +
               actions + "]}]}");
    AIPromptWidget field(client, {.variables = store.mapping()}, nullptr);
    field.editor->set_text("Go on");
    field.generate_button->click();
    ASSERT_TRUE(shows([&] { return field.generate_button->isEnabled(); }));
    Scenario scenario;
    scenario.root->add_child(snapshot_in(field.get_edit_value()["actions"]));
    EXPECT_EQ(scenario_from(to_text(scenario), true).root->num_children_recursive(), 3002)
        << "the project can be opened again";
}

}
}
