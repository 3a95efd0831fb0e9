/*
 * Checks which secrets a run finds missing before it starts, and what follows when nobody supplies
 * them. The fixture plays the user: has_secrets() leads to ask(), which records the requested
 * names in "asked" and, if "given" holds a text, stores it in the vault under each requested key.
 * An empty "given" is a refusal. The tests build blocks whose secrets are gone and compare the
 * recorded names, or start the run and look at the robot's calls.
 */
#include "scenario_test.h"

#include "editor/core/blocks/families.h"
#include "editor/core/run/missing_secrets.h"
#include "editor/core/values/options.h"
#include "editor/core/values/primitive.h"

namespace tarvik::editor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Names = std::vector<std::string>;

// Blocks whose secrets stayed on another machine.
class MissingSecrets : public ScenarioTest
{
protected:
    static BlockPtr types(const ParameterValue& text, const char* mode = "Enabled")
    {
        return block("keyboard_actions", "TypeText",
                     {{"text", text}, {"wait", wrap_value(false)}, {"enable_execution", wrap_value(mode)}});
    }
    BlockPtr types_hidden(const char* mode = "Enabled")
    {
        const BlockPtr typing = types(values::hidden_text(Secret("hunter2")), mode);
        // Has to come after the block is built, which leaves the block pointing at an entry that
        // is gone. It empties the whole vault, so entries of blocks built earlier go as well.
        vault.entries.clear();
        return typing;
    }

    // What a run asks for before it begins.
    Names asked_for(const BlocksToRun& blocks, RunOptions options = {}, const PyRef& variables = dict_of({}))
    {
        asked.clear();
        options.asks_for_secrets = true;
        options.vault_entries = {"portal"};
        ActionContext context(PyRef(), variables, options, *this);
        const bool has_all = context.has_secrets(blocks);
        // Holds only while "given" is empty: ask() then answers false, so a run that had to ask
        // lacks its secrets and counts as failed.
        EXPECT_EQ(has_all, asked.empty());
        EXPECT_EQ(context.has_failed(), !asked.empty());
        return asked;
    }

    Value ask(const std::string& what, const Value& missing) override
    {
        EXPECT_EQ(what, SECRETS_REQUEST);
        asked.clear();
        for (const Value& secret : missing.as_list()) {
            asked.push_back(secret["name"].as_text());
            // The answer is stored under the key, not the name that is shown, because the block
            // finds its secret by the key.
            if (!given.empty())
                vault.entries[secret["key"].as_text()] = given;
        }
        return !given.empty();
    }

    MemoryVault vault;
    std::string given; // by the user; nothing: "Cancel"
    Names asked;
};

TEST_F(MissingSecrets, AreThoseOfBlocksThatMayRun)
{
    ParameterValue by_account(values::account_delivery());
    by_account.fields().set("account", wrap_value("work"));
    // A name counts where an expression reads it as a variable: sentence('Pin ', portal) needs the
    // entry, while 'the portal' is mere text and x.portal an attribute. A mode that keeps a block
    // from running also covers the blocks nested in it.
    const struct
    {
        const char* what;
        BlockPtr block;
        Names asked;
    } cases[]{
        {"a hidden text", types_hidden(), {"Type Text: Text to type"}},
        {"an entry", types(ParameterValue(values::vault_entry(), "door")), {"door"}},
        {"an entry among the variables", types(values::variable("sentence('Pin ', portal)")), {"portal"}},
        {"only a word", types(values::variable("'the portal' + x.portal")), {}},
        {"an account", block("email_v2", "FetchEmails", {{"account", wrap_value("'home'")}}), {"home"}},
        {"an account inside an option",
         block("message", "NotifierSendReportAction", {{"delivery", by_account}}),
         {"work"}},
        {"a block that is switched off", types_hidden("Disabled"), {}},
        {"one for the real run", types_hidden("Enabled (Prod)"), {}},
        {"one inside others", group({group({types_hidden()})}), {"Type Text: Text to type"}},
        {"one inside a switched-off one", group({group({types_hidden()}, "Disabled")}), {}},
    };
    for (const auto& [what, block, names] : cases)
        EXPECT_EQ(asked_for({block}), names) << what;

    const BlockPtr off = types_hidden("Disabled");
    // A forced id outweighs "Disabled", so the same block that asked for nothing in the table now
    // needs its secret.
    EXPECT_EQ(asked_for({off}, {.forced_ids = {off->unique_id()}}).size(), 1) << "the user wants this one";
    EXPECT_THAT(asked_for({types(values::variable("portal"))}, {}, dict_of({{Value("portal"), Value("x")}})),
                IsEmpty())
        << "a variable by now";
}

TEST_F(MissingSecrets, OfPartsThatAreOverAreNotNeeded)
{
    const auto door = [](const char* key) { return types(ParameterValue(values::vault_entry(), key)); };
    const BlockPtr first = door("in loop 2"),
                   loop = block("loop", "LoopRepeatAction", {}, {door("in loop 1"), first}),
                   root = group({door("before"), loop, door("behind")});
    // Going on from the second block of the loop still needs "in loop 1", since a later pass comes
    // back to it. "before" is over for good.
    EXPECT_THAT(asked_for(BlocksToRun::from(first, true)),
                testing::UnorderedElementsAre("in loop 1", "in loop 2", "behind"));
    EXPECT_THAT(asked_for(BlocksToRun::from(loop->children()[1], false)), ElementsAre("in loop 2"));
}

TEST_F(MissingSecrets, EndARunBeforeItsFirstStep)
{
    const BlockPtr click = types(wrap_value("Ann")), typing = types_hidden(), root = group({click, typing});
    const PyRef robot = helper("RecordingRobot").call();
    const auto run = [&](bool asks) {
        // The robot is shared by the runs while each gets a new context, so failures do not carry
        // over but recorded calls do.
        ActionContext context(robot, helper("new_variables").call(), {.asks_for_secrets = asks}, *this);
        if (context.has_secrets({root}))
            context.start(*root);
        return context.failures_summary();
    };
    EXPECT_THAT(run(false),
                testing::HasSubstr("Type Text: The hidden text in \"Text to type\" is not on this machine"));
    EXPECT_THAT(asked, IsEmpty()) << "nobody is there";
    EXPECT_EQ(typing->state(), ExecuteState::ERROR);
    EXPECT_THAT(robot.attribute("calls").value().as_list(), IsEmpty());

    given = "hunter2";
    EXPECT_EQ(run(true), "");
    // One call for each typing block. The refused run before added none, not even for "Ann", which
    // needs no secret.
    EXPECT_EQ(robot.attribute("calls").value().as_list().size(), 2);
    // Relies on the entry that ask() stored during the run above. A stored empty text is there, so
    // it is not missing.
    vault.entries.begin()->second = "";
    EXPECT_EQ(run(false), "") << "an empty text that somebody stored";
}

}
}
