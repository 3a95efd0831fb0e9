#include "editor/core/assistant/operations.h"

#include "editor/core/assistant/seen.h"
#include "editor/core/assistant/tree_operations.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/image.h"
#include "small_scenario.h"
#include "support/memory_vault.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// {"operation": "create", "actions": [...]}, one or more
ActionOperationsResponse proposal(const std::string& operations)
{
    return from_json<ActionOperationsResponse>(R"({"operations": [)" + operations + "]}");
}

ActionOperationsResponse create(const std::string& actions)
{
    return proposal(R"({"operation": "create", "actions": [)" + actions + "]}");
}

ActionOperationsResponse update(const std::string& action)
{
    return proposal(R"({"operation": "update", "actions": [)" + action + "]}");
}

std::string note(const std::string& id, const std::string& text, const std::string& parent = "root")
{
    return R"({"data_type": "CommentAction", "id": ")" + id + R"(", "parent_id": ")" + parent +
           R"(", "kwargs": {"comment": ")" + text + R"("}})";
}

TEST(Operations, PutBlocksWhereTheServiceNamesThem)
{
    const std::string loop = R"({"data_type": "LoopRepeatAction", "id": "n", "kwargs": {"x": "3"}})";
    const std::string before = "first, loop(inner), condition(yes | no), last";
    const struct
    {
        const char* what;
        ActionOperationsResponse answer;
        std::string after;
    } cases[]{
        {"nothing", {}, before},
        {"at the end", create(note("n", "new")), before + ", new"},
        {"behind a block", create(note("first:", "new")),
         "first, new, loop(inner), condition(yes | no), last"},
        {"before a block", create(note(":first", "new")), "new, " + before},
        {"several behind a block keep their order", create(note("first:", "a") + "," + note("first:", "b")),
         "first, a, b, loop(inner), condition(yes | no), last"},
        {"inside a loop", create(note("n", "new", "loop")),
         "first, loop(inner, new), condition(yes | no), last"},
        {"behind the loop, inside the loop", create(note("loop:", "new", "loop")),
         "first, loop(inner, new), condition(yes | no), last"},
        {"inside a branch", create(note("n", "new", "condition:ELSE ")),
         "first, loop(inner), condition(yes | no, new), last"},
        {"inside what holds nothing", create(note("n", "new", "first")), before + ", new"},
        {"inside a condition but no branch", create(note("n", "new", "condition")), before + ", new"},
        {"behind what is not there", create(note("gone:", "new")), before + ", new"},
        {"a child before its parent", create(note("c", "child", "n") + "," + loop),
         before + ", LoopRepeatAction(child)"},
        {"a new loop with the id of its neighbour",
         create(R"({"data_type": "LoopRepeatAction", "id": "first:", "kwargs": {"x": "3"}},)" +
                note("c", "child", "first")),
         "first, LoopRepeatAction(child), loop(inner), condition(yes | no), last"},
        {"inside and behind what another operation made",
         proposal(R"({"operation": "create", "actions": [)" + loop +
                  R"(]}, {"operation": "create", "actions": [)" + note("c", "child", "n") + "," +
                  note("n:", "next") + "]}"),
         before + ", LoopRepeatAction(child), next"},
        {"parents in a circle", create(note("a", "a", "b") + "," + note("b", "b", "a")), before + ", b, a"},
        {"its own parent", create(note("a", "a", "a")), before + ", a"},
        {"without an id", create(R"({"data_type": "CommentAction", "kwargs": {"comment": "new"}})"),
         before + ", new"},
        {"a block of the scenario repeated with a new one inside",
         create(R"({"data_type": "LoopRepeatAction", "id": "loop"},)" + note("n", "new", "loop")),
         "first, loop(inner, new), condition(yes | no), last"},
        {"the id of a block that stands elsewhere", create(note("first", "again", "loop")),
         "first, loop(inner, again), condition(yes | no), last"},
        {"a condition with branches in every form",
         create(R"({"data_type": "ConditionAction", "id": "c", "kwargs": {"condition": "True"}},)" +
                note("1", "plain", "c") + "," + note("2", "else", "c:else") +
                R"(,{"data_type": "FalsyBlock", "id": "f", "parent_id": "c"},)" + note("3", "shown", "f")),
         before + ", ConditionAction(plain | else, shown)"},
        {"a class that nobody knows",
         create(R"({"data_type": "Juggle", "args": [3], "kwargs": {"explanation": "fun"}})"),
         before + ", Unknown Action: Juggle(3)\nExplanation: fun"},
        {"another class in the place of a loop",
         update(R"({"data_type": "CommentAction", "id": "loop", "kwargs": {"comment": "done"}})"),
         "first, done, inner, condition(yes | no), last"},
        {"another class in the place of a condition",
         update(R"({"data_type": "Section", "id": "condition", "kwargs": {"title": "T"}})"),
         "first, loop(inner), condition(yes, no), last"},
        {"another class in the place of a branch",
         update(R"({"data_type": "CommentAction", "id": "condition", "kwargs": {"comment": "x"}})"),
         "first, loop(inner), x, yes, no, last"},
        {"an unknown class in the place of a block", update(R"({"data_type": "Juggle", "id": "first"})"),
         before},
        {"a block deleted, and what is inside it too",
         proposal(
             R"({"operation": "delete", "actions": [{"data_type": "", "id": "loop"}, {"data_type": "", "id": "inner"}]})"),
         "first, condition(yes | no), last"},
        {"a new one in the place of a deleted one",
         proposal(R"({"operation": "delete", "actions": [{"data_type": "", "id": "first"}]},
                     {"operation": "create", "actions": [)" +
                  note("first:", "new") + "]}"),
         "new, loop(inner), condition(yes | no), last"},
        {"the scenario itself deleted",
         proposal(R"({"operation": "delete", "actions": [{"data_type": "", "id": "top"}]})"), before},
        {"no answer",
         proposal(
             R"({"operation": "unknown", "reasoning": "?", "actions": [{"data_type": "CommentAction"}]})"),
         before},
    };
    for (const auto& [what, answer, after] : cases) {
        SCOPED_TRACE(what);
        BlockPtr root = small_scenario();
        const OperationsPreview preview = preview_operations(answer, *root);
        EXPECT_EQ(shape(root->children()), before) << "a preview changes nothing";
        for (const BlockPtr& deleted : preview.result.deleted)
            deleted->parent()->remove_child(*deleted);
        EXPECT_EQ(shape(preview.root->children()), after) << "but for what it deletes, which still stands";
        apply_operations(answer, *root);
        EXPECT_EQ(shape(root->children()), after);
        EXPECT_EQ(root->children()[0]->parent(), root.get());
    }
}

TEST(Operations, LeaveTheBranchesOfAConditionAlone)
{
    BlockPtr root = small_scenario();
    const std::string branch = root->find_unique_id("condition")->children()[0]->unique_id();
    for (const std::string operation : {"delete", "update"}) {
        auto result = apply_operations(proposal(R"({"operation": ")" + operation +
                                                R"(", "actions": [{"data_type": "CommentAction", "id": ")" +
                                                branch + R"(", "kwargs": {"comment": "x"}}]})"),
                                       *root);
        EXPECT_EQ(result.warnings.size(), 1) << operation;
    }
    EXPECT_EQ(shape(root->children()), "first, loop(inner), condition(yes | no), last");
}

TEST(Operations, TellWhatTheyDidAndWhatNot)
{
    BlockPtr root = small_scenario();
    auto answer = proposal(R"(
        {"operation": "create", "actions": [
            {"data_type": "CommentAction", "id": "no", "kwargs": {"comment": "no"}},
            {"data_type": "CommentAction", "id": "last", "high_level_description": "lost"},
            {"data_type": "LoopRepeatAction", "id": "first:", "kwargs": {"x": "2"}, "high_level_description": "Twice"},
            {"data_type": "CommentAction", "id": "n", "parent_id": "first", "kwargs": {"comment": "new"}}]},
        {"operation": "update", "actions": [
            {"data_type": "CommentAction", "id": "yes", "kwargs": {"comment": "other"}, "high_level_description": "Says other"},
            {"data_type": "CommentAction", "id": "gone"}, {"data_type": "CommentAction"}]},
        {"operation": "delete", "actions": [{"data_type": "", "id": "loop"}, {"data_type": "", "id": "gone"}]},
        {"operation": "unknown"})");
    const OperationResult result = apply_operations(answer, *root);

    using enum cloud::ActionsOperation;
    EXPECT_THAT(count_operations(result),
                ElementsAre(std::pair(CREATE, 2), std::pair(UPDATE, 1), std::pair(DELETE, 2)));
    EXPECT_EQ(result.updated.front()->unique_id(), "yes");
    EXPECT_EQ(shape(result.deleted), "loop(inner)");
    EXPECT_THAT(result.unknown_reasoning, ElementsAre("(no reasoning provided)"));
    EXPECT_THAT(result.warnings, ElementsAre("UPDATE: target id=gone not found in tree; skipping.",
                                             "UPDATE operation contains an action without an id; skipping.",
                                             "DELETE: target id=gone not found in tree; skipping."));
    const std::string loop = result.created.front()->unique_id();
    EXPECT_EQ(result.descriptions, (Descriptions{{"yes", {"Says other", ""}}, {loop, {"Twice", ""}}}));
}

// The service repeats what it read in the outline. It never saw the secret, the picture and the expression.
TEST(Operations, KeepWhatTheServiceOnlyRepeats)
{
    MemoryVault vault;
    const ParameterValue secret = values::hidden_text(Secret("hunter2"));
    ParameterValue account(*email_client_parameter({}, {}).choices.front().type);
    account.fields().set("password", secret);
    account.fields().set("server", wrap_value("old.example.com"));

    BlockPtr sql = block("sql", "ExecuteSQLAction"), type = block("type", "TypeText"),
             loop = block("loop", "LoopRepeatAction");
    sql->set("password", secret);
    type->set("text", secret);
    type->set("search_object", button("Name"));
    BlockPtr root = block("top", "ActionBlock", {}, {sql, type, loop});

    auto result = apply_operations(proposal(R"({"operation": "update", "actions": [
        {"data_type": "ExecuteSQLAction", "id": "sql", "kwargs": {"password": "********", "server": "db"}},
        {"data_type": "SetClipboardDesktopAction", "id": "type", "kwargs": {"text": "********"}}]})"),
                                   *root);
    EXPECT_THAT(result.warnings, IsEmpty());
    EXPECT_EQ((*sql)["password"], secret);
    EXPECT_EQ((*sql)["server"].text(), "db");

    // In another block, or put elsewhere, it is the same secret; where there is none, nothing stands.
    result = apply_operations(create(R"(
        {"data_type": "ExecuteSQLAction", "id": "sql", "parent_id": "loop", "kwargs": {"password": "********"}},
        {"data_type": "ExecuteSQLAction", "id": "n", "kwargs": {"password": "********"}})"),
                              *root);
    EXPECT_EQ((*loop->children().front())["password"], secret);
    EXPECT_EQ((*result.created.back())["password"].content(), Value(""));
    EXPECT_EQ(result.warnings.size(), 1);
}

TEST(Operations, ChangeOnlyWhatTheAnswerNames)
{
    BlockPtr click = block("click", "ClickAction");
    click->set("search_object", button("Save"));
    BlockPtr root = block("top", "ActionBlock", {}, {click});
    const auto change = [&](const std::string& kwargs) {
        return apply_operations(
            update(R"({"data_type": "ClickAction", "id": "click", "kwargs": {)" + kwargs + "}}"), *root);
    };

    EXPECT_EQ(change(R"("search_object": {"text": 1})").warnings.size(), 1) << "no search object";
    EXPECT_EQ((*click)["search_object"], button("Save"));
    EXPECT_THAT(change(R"("search_object": {}, "nonsense": 7)").updated, IsEmpty());
    EXPECT_EQ((*click)["search_object"], button("Save"));
    click->set("enable_execution", wrap_value("Disabled"));
    for (const char* kwargs : {R"("enable_execution": "sometimes")", R"("offset_x": 3)"}) {
        change(kwargs);
        EXPECT_EQ((*click)["enable_execution"].text(), "Disabled") << kwargs;
    }
    EXPECT_EQ((*click)["offset_x"].text(), "3");
}

TEST(Operations, TurnTextsIntoVariablesAndElementsIntoOthers)
{
    BlockPtr type = block("type", "TypeText");
    type->set("text", wrap_value("name"));
    type->set("search_object", button("Save"));
    BlockPtr root = block("top", "ActionBlock", {}, {type});
    const auto change = [&](const std::string& kwargs) {
        apply_operations(
            proposal(R"({"operation": "update", "actions": [{"data_type": "TypeText", "id": "type",
                "kwargs": {)" +
                     kwargs + R"(}}], "references": {"input": {"data_type": "Input", "args": ["Save"]}}})"),
            *root);
    };
    change(R"("text": {"name": "name"}, "search_object": {"$ref": "input"})");
    EXPECT_EQ((*type)["text"], values::variable("name"));
    EXPECT_EQ((*type)["search_object"].type().key().name, "InputElementValue");
    change(R"("text": "name")"); // as the outline shows the variable
    EXPECT_EQ((*type)["text"], values::variable("name"));
}

// The service repeats them like all others, though it can't make them.
TEST(Operations, KeepBlocksThatOnlyTheEditorMakes)
{
    BlockPtr import = block("import", "ImportScenarioAction");
    BlockPtr root = block("top", "ActionBlock", {}, {import, small_scenario()->find_unique_id("condition")});
    const std::string branch = root->children()[1]->children()[0]->unique_id();
    for (const char* operation : {"create", "update"}) {
        auto result = apply_operations(
            proposal(R"({"operation": ")" + std::string(operation) + R"(", "actions": [
            {"data_type": "ImportScenarioAction", "id": "import", "kwargs": {"file_path": ""}},
            {"data_type": "TruthyBlock", "id": ")" +
                     branch + R"(", "parent_id": "condition", "kwargs": {"enable_execution": "Enabled"}}]})"),
            *root);
        EXPECT_THAT(result.warnings, IsEmpty());
        EXPECT_THAT(count_operations(result), IsEmpty());
    }
}

TEST(Operations, PutTheFirstBlockAtTheTop)
{
    BlockPtr root = small_scenario();
    auto answer = create(note("first", "first") +
                         R"(,{"data_type": "LoopRepeatAction", "id": "n", "kwargs": {"x": "2"}},)" +
                         note("c", "child", "n"));
    EXPECT_TRUE(reposition_new_actions_before(answer, "first", collect_tree_ids(*root)));
    apply_operations(answer, *root);
    EXPECT_EQ(shape(root->children()),
              "LoopRepeatAction(child), first, loop(inner), condition(yes | no), last");

    auto no_new_one = update(note("first", "x"));
    EXPECT_FALSE(reposition_new_actions_before(no_new_one, "first", collect_tree_ids(*root)));
}

TEST(TreeOperations, MoveBlocks)
{
    const struct
    {
        const char *id, *target;
        DropPosition position;
        const char* after; // null when it is refused
    } cases[]{
        {"first", "last", DropPosition::AFTER, "loop(inner), condition(yes | no), last, first"},
        {"last", "inner", DropPosition::BEFORE, "first, loop(last, inner), condition(yes | no)"},
        {"first", "loop", DropPosition::INSIDE, "loop(inner, first), condition(yes | no), last"},
        {"loop", "inner", DropPosition::AFTER, nullptr},
        {"first", "last", DropPosition::INSIDE, nullptr},
        {"first", "condition", DropPosition::INSIDE, nullptr},
        {"first", "top", DropPosition::BEFORE, nullptr},
        {"first", "gone", DropPosition::BEFORE, nullptr},
    };
    for (const auto& [id, target, position, after] : cases) {
        SCOPED_TRACE(std::string(id) + " to " + target);
        BlockPtr root = small_scenario();
        EXPECT_EQ(move_in_tree(*root, id, target, position), after != nullptr);
        EXPECT_EQ(shape(root->children()), after ? after : "first, loop(inner), condition(yes | no), last");
    }
}

}
